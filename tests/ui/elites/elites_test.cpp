/*
 * Checks the elites season from its bare rules up to the screens: which window is open, how many
 * tickets are due, and what the hub, the news, the badge, the league page and the closing ceremony
 * make of it. A screen test typically opens the menu on a chosen day, lets game time pass or moves
 * the clock, answers requests through FakeServers and then reads the widgets' text. Rules and
 * widgets share Storage, so a day has to be set before either is asked.
 */
#include <gmock/gmock.h>

#include "app/online/authentication.h"
#include "elites_players.h"
#include "model/remote_config.h"
#include "model/social/friends_state.h"
#include "support/log_capture.h"
#include "support/screens/previews.h"
#include "ui/elites/elites_rules.h"
#include "ui/elites/league_info.h"
#include "ui/leaderboards/leaderboards.h"
#include "widgets/popups/float_message.h"

namespace Vantrell::Game {

namespace {

using testing::HasSubstr;
using testing::Not;

constexpr int anHour = 3600;

// The third number of a standing separates BEFORE_SEASON from DURING_SEASON: with 0 it is still
// before, even with four windows closed. Once all seven are closed, 0 means AFTER_SEASON. A window
// lasts four hours with its end included, so 4 hours after opening it is open with 0 left, and
// after 5 hours the next one is 24 - 5 = 19 away.
TEST(ElitesRules, FollowTheWindowAndTheSeason) {
    using enum ElitesHUBState;
    const struct {
        ElitesDay day;
        ElitesHUBState state;
        bool showsTickets;
        std::string headline;
        // Before a window opens, nextTickets is what is due by then: with 4 windows closed 5 + 4 *
        // 3 = 17, less the 5 received, makes 12. With 11 received and only 8 due it is 0 and not
        // negative. From the last window on it is the 5 of a new week.
        int hoursLeft, nextTickets, playableTickets;
    } cases[] = {
        {{2 * anHour, 0, {}}, BEFORE_SEASON, false, "WINDOW_STARTS_IN", 2, 5, 0},
        {{0, 0, {}}, BEFORE_SEASON, true, "WINDOW_IS_OPEN", 4, 3, 5},
        {{-4 * anHour, 2, {0, 11, 1}}, DURING_SEASON, true, "WINDOW_IS_OPEN", 0, 3, 0},
        {{-5 * anHour, 2, {0, 8, 1}}, DURING_SEASON, true, "WINDOW_STARTS_IN", 19, 3, 0},
        {{anHour, 4, {0, 5, 0}}, BEFORE_SEASON, true, "WINDOW_STARTS_IN", 1, 12, 0},  // missed tickets add up
        {{anHour, 1, {0, 11, 0}}, BEFORE_SEASON, true, "WINDOW_STARTS_IN", 1, 0, 0},
        {{-1 * anHour, 6, {2, 23, 40}}, DURING_SEASON, true, "WINDOW_IS_OPEN", 3, 5, 2},
        {{-5 * anHour, 7, {2, 23, 40}}, DURING_SEASON, false, "REWARDS_IN", 5, 5, 2},
        {{9 * anHour, 7, {2, 23, 40}}, DURING_SEASON, false, "REWARDS_IN", 5, 5, 2},
        {{9 * anHour, 7, {23, 23, 0}}, AFTER_SEASON, false, "NEW_SEASON_IN", 5, 5, 23},
    };
    TestGame game;
    Storage::Animals->Set(1000, {AnimalWith(1000, 10, 10, 1240)});
    for (const auto& one : cases) {
        // The row's index is a pointer distance, which works only as long as one is a reference
        // and not a copy.
        SCOPED_TRACE(&one - cases);
        const GameModeStorage& elites = SetElitesDay(one.day);
        EXPECT_EQ(GetHubState(elites), one.state);
        EXPECT_EQ(AreTicketsShown(elites), one.showsTickets);
        EXPECT_EQ(GetWindowHeadline(elites).Term, "GAME_MODE/ELITES_" + one.headline);
        EXPECT_EQ(GetWindowHeadline(elites).GetSecondsLeft(), one.hoursLeft * anHour);
        EXPECT_EQ(CountNextTickets(), one.nextTickets);
        EXPECT_EQ(CountPlayableTickets(elites), one.playableTickets);
        const std::string_view isTold = one.day.OpensIn > 0         ? "GAIN"
                                        : one.day.WindowsClosed < 6 ? "GAIN_TOMORROW"
                                                                    : "NEW_WEEK";
        EXPECT_EQ(GetTimeUntilNextTickets(elites).Term, Format("MENU/ELITES_HUB_TICKETS_{0}", isTold));
    }
}

TEST(ElitesRules, AWindowThatClosesIsCountedOnce) {
    TestGame game;
    // The server may or may not have counted the window that closed an hour ago. From 2 the
    // counter has to add one, from 3 nothing, and the second look must change neither.
    for (const int closedByTheServer : {2, 3}) {
        ClosedWindowCounter counter;
        counter.Look(SetElitesDay({}));
        GameModeStorage& elites = SetElitesDay({-5 * anHour, closedByTheServer});
        counter.Look(elites);
        counter.Look(elites);
        EXPECT_EQ(elites.ElitesCycleTimeData.NumberOfWindowsClosed, 3);
    }
}

TEST(ElitesNews, InviteToAnOpenWindowWhoHasChosenAnotherMode) {
    for (const auto mode : {Qelm::GameMode::Elites, Qelm::GameMode::QuickPlay}) {
        TestGame game;
        // 13 is the running week, since the rollover further down leads to week 14. The player has
        // joined it in both passes, which differ only in the chosen mode.
        WritePreference<int>(LastElitesCycleJoinedKey, 13);
        OpenElitesMenu(game, {}, mode);
        game.RunFor(1);
        EXPECT_EQ(game.Find("SocialNews/ElitesOpen")->IsActive(), mode != Qelm::GameMode::Elites);
    }
}

TEST(ElitesNews, WaitUntilAQuestionInTheirPlaceIsGone) {
    TestGame game;
    OpenElitesMenu(game, {}, Qelm::GameMode::QuickPlay);
    // The request is there before the news may come, so its question gets the place first. The
    // news follows once the question has timed out.
    Storage::Friends->FriendRequests.Add(std::make_shared<Friend>(Friend{.PlayerId = "ann", .Username = "Ann"}));
    WritePreference<int>(LastElitesCycleJoinedKey, 13);
    game.RunFor(1);
    EXPECT_FALSE(game.Find("SocialNews/ElitesOpen")->IsActive());
    game.RunFor(10);
    EXPECT_TRUE(game.Find("SocialNews/ElitesOpen")->IsActive());
}

TEST(ElitesHub, ShowsTheNeighboursInOrderAndLeadsToTheirBoard) {
    TestGame game;
    ShowPreview("Elites/Hub/Division", game);
    EXPECT_EQ(game.TextOf("ElitesHub/Places"), "Your division\n6\nBramble\n94\n7\nTansy\n87\n8\nClementine\n79");
    // Tansy is the player. Place 7 lies in the range 4 - 10, for which the league page lists 60.
    EXPECT_EQ(game.TextOf("ElitesHub/Prize"), "Your prize\n60");
    game.TapAndSettle("ElitesHub/Prize");
    EXPECT_THAT(game.TextOf("During/Bubble"), HasSubstr("ends in 5d"));
    game.Tap("ElitesHub/Rankings");
    game.RunFrames(2);
    EXPECT_EQ(BaseScene::TryGetScene<Leaderboards>()->GetCurrentContext(), LeaderboardContext::Division);
}

TEST(ElitesHub, AsksAtMostOnceASecond) {
    // Taken literally, a refresh time of 0 would leave no pause at all. In two seconds the hub may
    // still send just three requests, at about 0, 1 and 2 seconds. The struct is declared before
    // the game and so outlives it.
    struct : RemoteConfigSource {
        std::optional<int> GetInt(std::string_view key) override {
            return key == "refresh_time_HUB" ? std::optional(0) : std::nullopt;
        }
    } impatient;
    TestGame game;
    const Use<RemoteConfigSource> use(impatient);
    FakeServers& server = OpenElitesMenu(game);
    game.RunFor(2);
    EXPECT_EQ(server.Count(GetElitesHUBPlayersRequest::RequestType), 3);
}

TEST(ElitesHub, FollowsTheLastWindowAndTheNextSeason) {
    TestGame game;
    // The window opened 2 seconds short of four hours ago, so it closes while the test runs and
    // becomes the seventh.
    FakeServers& server = OpenElitesMenu(game, {2 - 4 * anHour, 6, {3, 23, 0}});
    ConnectWidgetsToModel(game.Hooks);
    EXPECT_THAT(game.TextOf("ElitesHub/Window"), HasSubstr("Open for"));
    game.RunFor(5);
    EXPECT_EQ(game.TextOf("ElitesHub/Window"), "New week in 1d 4h");
    EXPECT_THAT(game.TextOf("ElitesHub/Season"), HasSubstr("The races are over"));
    game.TapAndSettle("PlayButton");
    EXPECT_THAT(game.TextOf("FloatMessage"), HasSubstr("races are over"));

    server.Push(RequestTypes::Normal::ElitesCycleRolloverNotification, ElitesCycleRolloverNotification());
    game.RunFor(5);
    EXPECT_THAT(game.TextOf("ElitesHub/Season"), testing::AllOf(HasSubstr("Week 14"), HasSubstr("Take your place!")));
    // A few seconds after closing, the next opening is slightly less than 20 hours away, and the
    // minutes are rounded down.
    EXPECT_EQ(game.TextOf("ElitesHub/Window"), "Opens in 19h 59m");
    server.Account.reset();  // no login helps
    game.Clock.Set(game.Clock.UtcNow() + TimeSpan::FromHours(20));
    game.RunFor(1.5);
    EXPECT_EQ(game.TextOf("ElitesHub/Window"), "Open for 3h 59m");
    EXPECT_EQ(server.Count(ClaimElitesTicketsRequest::RequestType), 2);
}

TEST(ElitesHub, GoesOnFromDayToDayWithoutALogin) {
    TestGame game;
    FakeServers& server = OpenElitesMenu(game, {2 - 4 * anHour, 2});
    server.Account.reset();
    game.RunFor(5);
    // Each jump counts from the one before: 12 hours turn 19h 59m into 7h 59m, 8 more end a few
    // seconds inside the next window, and 24 lead to the same point a day later. Each new window
    // brings one more claim, though no login refreshes the data.
    const std::tuple<int, std::string, int> hours[] = {
        {0, "Opens in 19h 59m", 1}, {12, "Opens in 7h 59m", 1}, {8, "Open for 3h 59m", 2}, {24, "Open for 3h 59m", 3}};
    for (const auto& [later, headline, claims] : hours) {
        game.Clock.Set(game.Clock.UtcNow() + TimeSpan::FromHours(later));
        game.RunFor(1.5);
        EXPECT_EQ(game.TextOf("ElitesHub/Window"), headline);
        EXPECT_EQ(server.Count(ClaimElitesTicketsRequest::RequestType), claims);
    }
}

TEST(ElitesTickets, AreClaimedOnceAndOnlyInSight) {
    TestGame game;
    // The window opens after 2 seconds, but behind the info page. The 4 seconds spent there must
    // bring no claim; the first goes out when Escape has uncovered the hub.
    FakeServers& server = OpenElitesMenu(game, {2, 2, {1, 8, 0}});
    const auto claims = [&] { return server.Count(ClaimElitesTicketsRequest::RequestType); };
    game.Tap("ElitesHub/ElitesInfo");
    game.RunFor(4);
    EXPECT_EQ(claims(), 0);
    game.Press(Key::Escape);
    game.RunFor(4);
    EXPECT_EQ(claims(), 1);
    // A lost claim has to be sent again, or the tickets would not come.
    SocialServer::OnRequestLost.Raise(ClaimElitesTicketsRequest());
    game.RunFor(4);
    EXPECT_EQ(claims(), 2);
    server.Answer<ClaimElitesTicketsRequest>(ClaimElitesTicketsResponse{3, 214});
    game.RunFor(0.5);
    // Half a second after the answer the number is still climbing from 1 to 1 + 3 = 4.
    EXPECT_EQ(game.TextOf("ElitesHub/Tickets"), "2\n+3");
    game.RunFor(2);
    EXPECT_EQ(game.TextOf("ElitesHub/Tickets"), "4");
    Storage::GameModeStorage->ElitesPlayerCycleState.CurrentElitesTickets = 3;  // as a login may do
    game.RunFrames(2);
    EXPECT_EQ(game.TextOf("ElitesHub/Tickets"), "3");
}

TEST(ElitesTickets, TheLastOneComesBackWhenNoRaceIsFound) {
    TestGame game;
    FakeServers& server = OpenElitesMenu(game, {.Standing = {1, 11, 0}});
    game.Tap("PlayButton");
    game.TapAndSettle("PlayButton");
    // The widget runs ahead of the model: it shows the ticket as spent while storage still holds
    // 1. When the search fails, only the display has to go back.
    EXPECT_EQ(game.TextOf("ElitesHub/Tickets"), "0\n-1");
    EXPECT_EQ(Storage::GameModeStorage->ElitesPlayerCycleState.CurrentElitesTickets, 1);
    game.RunFor(2);
    EXPECT_EQ(server.Count(CreateMatchTicketRequest::RequestType), 1);

    server.Answer<CreateMatchTicketRequest>(CreateMatchTicketResponse{{"t1"}});
    ReportTicket(game, server, TicketWith(TicketStatus::NoGameServerFound));
    game.Press(Key::Escape);
    game.RunFor(1.5);
    EXPECT_EQ(game.TextOf("ElitesHub/Tickets"), "1");
    BeginSearch(game, server);
}

TEST(ElitesBadge, CallsUntilTheModeWasClaimedAndChosen) {
    TestGame game;
    OpenElitesMenu(game, {}, Qelm::GameMode::QuickPlay);
    // Changes the mode before it looks, so the order of the calls below matters: having chosen
    // Elites once is what keeps the mark off on the return to QuickPlay.
    const auto showsAfterChoosing = [&](Qelm::GameMode mode) {
        Storage::GameSettings->SetGameMode(mode);
        return game.Find("ModeButton/ElitesBadge/Mark")->IsActive();
    };
    EXPECT_TRUE(showsAfterChoosing(Qelm::GameMode::TwoVsTwo));
    WritePreference("HAS_CLAIMED_ELITES_GAME_MODE", 1);
    EXPECT_TRUE(showsAfterChoosing(Qelm::GameMode::QuickPlay)) << "the window is open";
    EXPECT_FALSE(showsAfterChoosing(Qelm::GameMode::Elites));
    EXPECT_FALSE(showsAfterChoosing(Qelm::GameMode::QuickPlay));
}

TEST(LeaguePage, TellsTheConfiguredRulesForOneOpening) {
    TestGame game;
    ShowPreview("Elites/Info/Elites", game);
    for (const char* words : {"600 trophies", "7 days", "12 hours", "5 on the first day, then 3", "12, 8, 5 and 3"})
        EXPECT_THAT(game.TextOf("LeagueInfo/Elites/Rules"), HasSubstr(words));
    EXPECT_THAT(game.TextOf("LeagueInfo/Division"), HasSubstr("\n1\n120\n2 - 3\n90\n4 - 10\n60\n"));
    game.Press(Key::Escape);
    game.RunFor(0.5);

    // Loaded without a mode, the page must not remember the one from the preview and shows the
    // trophies.
    SceneManager::Load(Scene::LeagueInfo);
    game.RunFor(0.5);
    EXPECT_THAT(game.TextOf("LeagueInfo"), HasSubstr("The Trophy League"));
}

// The server is made from the game and therefore has to be declared after it. Grant answers under
// the id "prize", which is also that of the season's letter.
struct ElitesCeremony : testing::Test {
    bool IsOpen() { return SceneManager::IsSceneLoaded(Scene::ElitesEndOfSeason); }
    void Grant(ItemCounts prizes) {
        server.Answer<ClaimDirectMessageRewardRequest>(ClaimDirectMessageResponse{"prize", std::move(prizes)});
    }

    TestGame game;
    FakeServers& server = OpenElitesMenu(game);
};

TEST_F(ElitesCeremony, RevealsPlaceAndPrizesInTurnAndClaimsOnce) {
    SendSeasonPrize(game, server, ElitesLeagueType::Division, 3);
    Storage::DirectMessages->ProcessMessagesForActions();  // queues it a second time
    Grant({{Items::Gems, 15}, {105, 12}});
    // Each pass looks once before and once after a reveal. The first words have to appear between
    // 0.5 and 1.1 seconds, the next between 1.6 and 2.2, then between 2.7 and 3.3, and the last
    // between 3.8 and 4.4.
    for (const char* words : {"Elites Week 12", "4th in your division", "+15\nGems\n+12", "Go on"}) {
        game.RunFor(0.5);
        EXPECT_THAT(game.TextOf("ElitesEndOfSeason"), Not(HasSubstr(words)));
        game.RunFor(0.6);
        EXPECT_THAT(game.TextOf("ElitesEndOfSeason"), HasSubstr(words));
    }
    EXPECT_THAT(game.TextOf("ElitesEndOfSeason"), Not(HasSubstr("Shield")));
    game.Tap("ElitesEndOfSeason/Continue");
    // Coming back to the menu must neither reopen the ceremony nor claim again.
    OpenMenu(game);
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(server.Count(ClaimDirectMessageRewardRequest::RequestType), 1);
}

TEST_F(ElitesCeremony, TakesOnlyItsOwnAnswerAndCanBeLeftWithoutPrizes) {
    SocialServer::Instance().SendRequest(ClaimDirectMessageRewardRequest{"letter"});
    SendSeasonPrize(game, server, ElitesLeagueType::Global, 0, 7);
    // The claim of another letter is answered first. Had the ceremony taken that answer, its words
    // would all be there after 4.5 seconds.
    server.Answer<ClaimDirectMessageRewardRequest>(ClaimDirectMessageResponse{"letter", {}});
    game.RunFor(4.5);
    EXPECT_EQ(game.TextOf("ElitesEndOfSeason"), "");
    Grant({});
    game.RunFor(4.5);
    EXPECT_THAT(game.TextOf("ElitesEndOfSeason"), HasSubstr("Champion's Shield"));
    EXPECT_THAT(game.TextOf("ElitesEndOfSeason"), HasSubstr("Elites Week 7")) << "which was some weeks ago";
    game.Press(Key::Escape);
    game.RunFrames(2);
    EXPECT_FALSE(IsOpen());
}

TEST_F(ElitesCeremony, ClosesWithoutArgumentsOrWhenTheClaimFails) {
    SceneManager::Load(Scene::ElitesEndOfSeason);
    game.RunFor(0.2);
    EXPECT_FALSE(IsOpen());

    LogCapture log;
    SendSeasonPrize(game, server, ElitesLeagueType::Global, 4);
    // Without this, the check for a closed scene below would pass even if none had opened.
    ASSERT_TRUE(IsOpen());
    // A refusal closes the ceremony but leaves the letter in storage, so the prize is not lost
    // with it.
    server.Refuse<ClaimDirectMessageRewardRequest>(7);
    game.RunFrames(2);
    EXPECT_FALSE(IsOpen());
    EXPECT_THAT(log.Lines(), testing::Contains(HasSubstr("when claiming elites rewards. Error code: 7.")));
    EXPECT_TRUE(Storage::DirectMessages->TryFind("prize"));
}

}  // namespace

}  // namespace Vantrell::Game
