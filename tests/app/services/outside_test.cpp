// Reminders, push messages and links.
#include <gmock/gmock.h>

#include "app/party/party_module.h"
#include "app/screens/open_screen.h"
#include "app/services/outside/dynamic_link.h"
#include "app/services/outside/notifications.h"
#include "app/services/outside/reminders.h"
#include "app/services/outside/scene_requests.h"
#include "foundation/time/clock.h"
#include "model/account/app_state.h"
#include "model/account/link_contents.h"
#include "model/account/progression.h"
#include "model/config/award_configuration.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/messages/friends.h"
#include "model/season/battle_pass_state.h"
#include "model/season/game_mode_storage.h"
#include "model/social/friends_state.h"
#include "support/fake_servers.h"
#include "support/log_capture.h"
#include "support/screens/started_services.h"
#include "support/screens/test_game.h"

namespace Vantrell::Game {

namespace {

using namespace testing;

// Each test starts with the services running. Open and Push take the part of the phone and raise
// the events that a link or a push message would raise. log is declared before phone and game and
// so outlives them.
class FromOutside : public Test {
protected:
    FromOutside() {
        StartServices(phone, game);
        DynamicLink::Instance().Init();
        game.Files["scenes/shop.json"] = R"({"objects": []})";
    }
    // Such as "7day 604800".
    static std::vector<std::string> Planned(std::string_view kindBegins) {
        std::vector<std::string> found;
        for (const Reminder& one : PlanReminders()) {
            if (one.Kind.starts_with(kindBegins)) found.push_back(Format("{0} {1}", one.Kind, one.Seconds));
        }
        return found;
    }
    static void Open(const std::string& query) { Current<Links>().OnReceived.Raise("https://a.example/b?" + query); }
    static void Push(NamedTexts data, bool wasTapped) { Current<PushMessages>().OnMessage.Raise({data, wasTapped}); }

    static constexpr const char* invitation = R"({"m": 18, "p": "pip", "n": "Pip", "a": "party.example", "i": "7"})";
    LogCapture log;
    RecordedPhone phone;
    TestGame game;  // at noon
};

TEST_F(FromOutside, RemindersSleepThroughTheNightAndKeepTheirMinutes) {
    // Twelve hours behind noon it is midnight for the player, so a delay in seconds is also the
    // local time of day.
    game.Clock.Zone = TimeSpan::FromHours(-12);
    const auto at = [](int hour, int minute) { return int64_t{hour} * 3600 + minute * 60; };
    // What falls between 22:00 and 8:00 moves to the hour of 8 and keeps its minute: 23:40 becomes
    // 32:40, which is 8:40 the next day, and 3:15 becomes 8:15. 21:59 and 8:00 stay as they are.
    const std::pair<int64_t, int64_t> cases[] = {
        {at(21, 59), at(21, 59)}, {at(22, 0), at(32, 0)}, {at(23, 40), at(32, 40)},
        {at(3, 15), at(8, 15)},   {at(7, 59), at(8, 59)}, {at(8, 0), at(8, 0)},
    };
    for (const auto& [wanted, moved] : cases) EXPECT_EQ(GetNotificationTime(wanted), moved);
}

TEST_F(FromOutside, PawTokensAreAnnouncedWhenTheyAreFullAlsoIfTheyNeverRise) {
    Storage::Progression->SetPawTokenTimer((game.Clock.UtcNow() + TimeSpan::FromSeconds(600.5)).UnixMilliseconds());
    // The timer brings the first bump and each further hour another, up to the cap of 5: (5 - 1) /
    // 1 is 4 hours, (5 - 2) / 2 is 1.5 and rounds up to 2, and a bump of 5 needs none. With 0 or
    // -1 the buffer would never fill, and no hours are added.
    for (const auto& [bump, hours] : {std::pair{1, 4}, {2, 2}, {5, 0}, {0, 0}, {-1, 0}}) {
        game.Configure("Static/gameConfig", Format(R"({{"PawTokensBufferCap": 5, "PawTokensBufferBumpValue": {0},
                                                       "PawTokensBufferBumpIntervalInMin": 60}})",
                                                   bump));
        // 900 is the timer's 600 whole seconds plus 300.
        EXPECT_THAT(Planned("paw"), ElementsAre(Format("pawBufferRefreshed {0}", 900 + hours * 3600))) << bump;
    }
}

TEST_F(FromOutside, TheElitesAreRemindedOfTheNextTwoWindows) {
    Qelm::AnimalState elite;
    elite.rank = GameConfiguration::GetEliteRank()->Id;
    Storage::Animals->Set(elite.id, {elite});
    const int total = Config::Awards().GameModes.ElitesConfig.NumberOfPlayWindows;
    const std::string window = "elitesWindowOpen ", season = "elitesWindowOpenFirstTimeSeason ";
    // Reminders come 60 seconds after a window opens, and windows lie a day apart. A start in 100
    // seconds thus gives 160 and 86560, and one 100 seconds ago gives 86360 and 172760. The window
    // after the last of a cycle counts as the first of a new season, and nothing is planned beyond
    // it. Without points the player is reminded of a season's first window, but not of a later
    // one.
    const struct {
        int closed, startsIn, points;
        std::vector<std::string> reminders;
    } cases[] = {
        {0, 100, 0, {season + "160"}},
        {0, -100, 1, {window + "86360", window + "172760"}},
        {1, 100, 1, {window + "160", window + "86560"}},
        {1, 100, 0, {}},
        {total - 1, 100, 1, {window + "160", season + "86560"}},
        {total - 1, -100, 1, {season + "86360"}},
        {total, 100, 1, {season + "160"}},
        {total + 1, 100, 1, {}},
    };
    GameModeStorage& elites = *Storage::GameModeStorage;
    const int64_t now = UnixNow();
    for (const auto& [closed, startsIn, points, reminders] : cases) {
        elites.ElitesCycleTimeData.NumberOfWindowsClosed = closed;
        elites.ElitesPlayerCycleState.ElitesPoints = points;
        elites.ElitesPlayWindow = {now + startsIn * 1000, now + 9'000'000, now};
        // This has to follow the assignment, which replaces the whole window.
        elites.ElitesPlayWindow.SetReceivedTime();
        EXPECT_EQ(Planned("elites"), reminders) << closed << " " << startsIn;
    }
    // Opting out stops every kind of reminder, not just those of the elites.
    Storage::Account->ReplaceNotificationSettings(NotificationSetting::GeneralUpdatesOptOut);
    EXPECT_THAT(PlanReminders(), IsEmpty());
}

TEST_F(FromOutside, APauseReplacesTheRemindersUnlessThePlayerWatchesAVideo) {
    Notifications::Init();
    phone.Calls.clear();
    Notifications::OnPause();
    EXPECT_EQ(phone.Calls.front(), "cancel notifications");
    EXPECT_THAT(phone.Calls, Contains(StartsWith("notify LN:7day at 2024-05-24T12:00")));
    // One call cancels the old reminders, which has to come first, and each planned reminder makes
    // one more.
    EXPECT_EQ(phone.Calls.size(), PlanReminders().size() + 1);

    phone.Calls.clear();
    // During a video not even the cancelling happens, so reminders planned earlier stay in place.
    Storage::AppState->AddUserState(UserState::WatchingVideo);
    Notifications::OnPause();
    EXPECT_THAT(phone.Calls, IsEmpty());
}

TEST_F(FromOutside, ATappedReminderWaitsUntilTheMainMenuIsAloneAndCountsOnce) {
    phone.LastTap = {4, "LN:newOffers"};
    SceneManager::MarkSceneAsLoaded(Scene::Loading);
    Notifications::Init();
    EXPECT_FALSE(Notifications::HasNotificationToActOn() || Notifications::CheckClickedNotification());

    SceneManager::Reset();
    SceneManager::MarkSceneAsLoaded(Scene::MainMenu);
    EXPECT_TRUE(Notifications::HasNotificationToActOn() && Notifications::CheckClickedNotification());
    EXPECT_EQ(ArgumentsOf<ShopArguments>().ScrollTarget, ShopScrollTarget::DailyDeal);
    // LastTap is still the same, and resuming must not count it a second time.
    Notifications::OnResume();
    EXPECT_THAT(phone.Calls, Contains("event open_app_from_notification text=LN:newOffers").Times(1));
}

TEST_F(FromOutside, ATappedInvitationJoinsAndIsNotListedAgainButNeverInterruptsARace) {
    SignIn();
    Notifications::Init();
    SceneManager::MarkSceneAsLoaded(Scene::InGame);
    // This tap is dropped rather than kept for later: the log below shows one click for the two
    // taps.
    Push({{"custom", invitation}}, true);
    EXPECT_FALSE(Notifications::HasNotificationToActOn());

    SceneManager::Reset();
    SceneManager::MarkSceneAsLoaded(Scene::MainMenu);
    Push({{"custom", invitation}}, true);
    EXPECT_THAT(log.Lines(), Contains(HasSubstr("clicked push notification. party.example 7")).Times(1));
    // The player has just joined by this invitation, so its next untapped arrival is swallowed.
    // That happens once; the one after it is listed.
    Push({{"custom", invitation}}, false);
    EXPECT_FALSE(Storage::Party->HasInviteFrom("pip"));
    Push({{"custom", invitation}}, false);
    EXPECT_TRUE(Storage::Party->HasInviteFrom("pip"));
}

TEST_F(FromOutside, BrokenPushDataCountsAsAbsent) {
    Notifications::Init();
    phone.Calls.clear();
    // The five texts give three warnings and two events. The last is still reported by its number
    // 5, although its "p" is a list just as in the third.
    for (const char* custom : {"{", R"({"m": "x"})", R"({"m": 18, "p": []})", "{}", R"({"m": 5, "p": []})"})
        Push({{"custom", custom}}, true);
    EXPECT_THAT(phone.Calls, ElementsAre(EndsWith("server_push_without_message"), EndsWith("server_push_message_5")));
    EXPECT_THAT(log.Lines(), Contains(StartsWith("warning")).Times(3));
}

TEST(LinkContents, TakesWhatLooksLikeAKeyAndAValue) {
    // A key has to follow ? or &, and its value runs up to the next &, ? or #, with %20 left as it
    // is. The first x wins over a later one. An empty key or value, a key that starts with a dot
    // or holds a hyphen, and a part without = are passed over. recoveryCode is left out although
    // it is well formed.
    const std::pair<const char*, const char*> cases[] = {
        {"https://a.example/b?x=1&y.z=a%20b=c#w=2", R"({"x":"1","y.z":"a%20b=c"})"},
        {"app://b&x=1?y=2&x=3", R"({"x":"1","y":"2"})"},
        {"?=1&x=&.y=2&a-b=3&&z", "{}"},
        {"x=1", "{}"},
        {"?recoveryCode=secret", "{}"},
    };
    for (const auto& [link, json] : cases) EXPECT_EQ(LinkContents::ParseQueryString(link).ToString(), json) << link;
}

TEST_F(FromOutside, LinksAskForScreensInTurnButNeverForThoseOfDevelopers) {
    // The first six are refused at once, the other three wait in the queue. Running it opens Shop
    // and, for 17, Credits. Pass opens nothing here, unlike in the next test, which sets up the
    // unlock and a season.
    for (const char* name : {"DevMenu", "46", "50", "27", "-1", "Nowhere", "shop_gemvault", "Pass", "17"})
        Open(std::string("kv9_os=") + name);
    EXPECT_THAT(log.Lines(), Contains(HasSubstr("Failed to open scene from a Dynamic Link")).Times(6));
    EXPECT_THAT(SceneManager::GetLoadedScenes(), IsEmpty());

    for (const auto& action : ExternalOpenSceneResolver::ActionQueue()) action();
    EXPECT_THAT(SceneManager::GetLoadedScenes(), ElementsAre(Scene::Shop, Scene::Credits));
    EXPECT_EQ(ArgumentsOf<ShopArguments>().ScrollTarget, ShopScrollTarget::Gems);
}

TEST_F(FromOutside, ALinkToAPartOfAScreenOpensTheScreen) {
    Storage::Account->HasUnlockedClans = Storage::Account->HasUnlockedRunnerPass = true;
    game.Clock.Set(DateTime(2027, 1, 1));  // there is a season
    Storage::BattlePass->SetActiveBattlePass();
    const std::pair<const char*, Scene> cases[] = {{"Social", Scene::Friends},
                                                   {"inbox", Scene::Friends},
                                                   {"Clans_Info", Scene::Clans},
                                                   {"PawTokenChest", Scene::Pass}};
    for (const auto& [name, screen] : cases) {
        SceneManager::Reset();
        ExternalOpenSceneResolver::SceneIdToAction(name)();
        EXPECT_THAT(SceneManager::GetLoadedScenes(), ElementsAre(screen)) << name;
    }
    EXPECT_EQ(ArgumentsOf<SocialArguments>().Category, SocialCategory::Inbox);
}

TEST_F(FromOutside, AReferralIsRegisteredOnceThePlayerIsOnline) {
    // An unreadable share version becomes -1, as does a missing one, and a kv9_r too large for 32
    // bits must do no harm.
    Open("kv9_i=pip&kv9_r=1&kv9_stv=x");
    Open("kv9_i=pip&kv9_r=99999999999");
    EXPECT_THAT(phone.Calls, Contains("event referral_open_by_link shareTextVersion=-1").Times(2));
    game.RunFor(1);

    FakeServers& server = SignIn();
    game.RunFor(0.4);
    EXPECT_EQ(server.Last<AddReferralFriendRequest>().FriendId, "pip");
    // Neither the player's own id nor, once ReferredToGameBy is set, that of another friend may
    // lead to a request, so the count stays at one.
    Open(Format("kv9_r=1&kv9_i={0}", FakeServers::PlayerId));
    Storage::Friends->ReferredToGameBy.Set("pip");
    Open("kv9_r=1&kv9_i=moss");
    EXPECT_EQ(server.Sent<AddReferralFriendRequest>().size(), 1u);
}

TEST_F(FromOutside, AnInvitationIsShortenedOnceForEachAccount) {
    // pip asks twice but the phone is called once. moss needs a new link, because the player's id
    // is part of it.
    for (const char* player : {"pip", "pip", "moss"}) {
        Storage::Account->SetPlayerId(player);
        const auto link = DynamicLink::Instance().GetDownloadLink("friendsShare", 1, 0);
        game.RunFrames(1);
        EXPECT_THAT(link.Result(), Optional(EndsWith("/short")));
    }
    EXPECT_THAT(phone.Calls, ElementsAre(EndsWith("?kv9_r=1&kv9_i=pip&kv9_stv=0"), HasSubstr("kv9_i=moss")));
}

}  // namespace

}  // namespace Vantrell::Game
