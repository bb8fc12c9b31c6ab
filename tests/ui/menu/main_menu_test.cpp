/*
 * Drives the main menu of a signed-in player and checks where its buttons lead, when a race may
 * start and which offers, news and reminders appear. The OnTheMenu fixture joins a recorded phone,
 * a game and a fake server; a test arranges stored state, opens the menu, and then reads the
 * loaded scenes, the requests sent or the calls the phone has noted. Blank screens stand in for
 * scenes whose content does not matter to the test.
 */
#include <gmock/gmock.h>

#include "app/screens/modal_dialogue.h"
#include "app/services/videos/ad_interface.h"
#include "menu_players.h"
#include "model/account/app_state.h"
#include "model/config/application_config.h"
#include "model/messages/friends.h"
#include "model/messages/purchases.h"
#include "model/messages/rewards.h"
#include "model/social/friends_state.h"
#include "support/screens/started_services.h"
#include "ui/account/settings/connect_game_service.h"
#include "widgets/button/qelm_button.h"
#include "widgets/screens/screen_arguments.h"

namespace Vantrell::Game {

namespace {

using namespace testing;

class OnTheMenu : public Test {
protected:
    // Members are built before this body runs, so the player is already signed in when the
    // services start.
    OnTheMenu() { StartServices(phone, game); }
    static MainMenu& Menu() { return *BaseScene::TryGetScene<MainMenu>(); }
    static bool IsSearching() { return SceneManager::IsSceneLoaded(Scene::PreGame); }
    int CountEvents(const std::string& name) { return std::ranges::count(phone.Calls, "event " + name); }

    // Declared before game and therefore destroyed after it, so the phone is still there while the
    // game shuts down.
    RecordedPhone phone;
    TestGame game;
    FakeServers& server = SignInRegular(game);
};

TEST_F(OnTheMenu, EachWayOpensItsScreen) {
    const std::pair<const char*, Scene> ways[] = {
        {"Top/Profile", Scene::PlayerProfile},
        {"Top/Road", Scene::RunnersRoad},
        {"Top/Settings", Scene::Settings},
        {"Left/Animals", Scene::Animals},
        {"Left/Shop", Scene::Shop},
        {"Left/Leaderboards", Scene::Leaderboards},
        {"Right/Friends", Scene::Friends},
        {"Right/Clan", Scene::Clans},
        {"Right/Chat", Scene::Chat},
        {"Right/Inbox", Scene::Friends},
        {"Season/Pass", Scene::Pass},
    };
    Storage::BattlePass->SetHasSeenBattlePass(PassProgress().BattlePassId, true);
    OpenMenu(game);
    for (const auto& [way, screen] : ways) {
        AddBlankScreen(game, screen);
        game.Tap(way);
        EXPECT_THAT(SceneManager::GetLoadedScenes(), ElementsAre(Scene::MainMenu, screen)) << way;
        SceneManager::Unload(screen);
        game.RunFrames(2);
    }
    EXPECT_EQ(ArgumentsOf<PlayerProfileArguments>().PlayerId, FakeServers::PlayerId);
    // Friends and Inbox open the same scene, so the scene alone cannot tell them apart. Inbox
    // comes later in the table, and the category left at the end must be its own.
    EXPECT_EQ(ArgumentsOf<SocialArguments>().Category, SocialCategory::Inbox);
}

TEST_F(OnTheMenu, TheBackKeyLeavesTheGameOnlyWhenPressedTwice) {
    OpenMenu(game);
    // After 4 seconds the notice is gone, so the second press counts as a first one again and only
    // shows the notice anew. The third press follows it by 1 second and quits.
    for (const double pause : {4.0, 1.0}) {
        game.Press(Key::Escape);
        game.RunFor(pause);
        EXPECT_EQ(game.Find("MainMenu/Leaving")->IsActive(), pause < 2);
        EXPECT_FALSE(game.World.IsQuitting());
    }
    game.Press(Key::Escape);
    game.RunFrames(1);
    EXPECT_TRUE(game.World.IsQuitting());
}

TEST_F(OnTheMenu, ARaceSendsTheWaysOffAndAFailedSearchBringsThemBack) {
    AddBlankScreen(game, Scene::PreGame);
    MainMenu::Load(false);
    game.RunFrames(2);
    // Only two frames after loading the menu does not take the call yet; the same call a second
    // later starts the search.
    Menu().Play();
    EXPECT_FALSE(IsSearching());

    game.RunFor(1);
    const Vector2 place = game.PlaceOf("Left/Shop");
    Menu().Play();
    game.RunFor(1);
    EXPECT_TRUE(IsSearching());
    EXPECT_LT(game.PlaceOf("Left/Shop").X, 0);

    SceneManager::Unload(Scene::PreGame);
    // Unloading the search does not restore the menu by itself; this call brings the buttons back
    // to the place noted before, and the tap on the settings shows that they work again.
    Menu().OnMatchmakingFailed();
    game.RunFor(1);
    EXPECT_NEAR(game.PlaceOf("Left/Shop").X, place.X, 0.1);
    game.Tap("Top/Settings");
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::Settings));
}

// Its answers close all other screens, which would end the search without bringing the menu back.
TEST_F(OnTheMenu, AFriendsNewsIsOutOfReachDuringASearch) {
    AddBlankScreen(game, Scene::PreGame);
    OpenMenu(game);
    Storage::Friends->FriendRequests.Add(std::make_shared<Friend>(Friend{.PlayerId = "dot", .Username = "Dot"}));
    game.RunFor(1);
    EXPECT_TRUE(game.CanTouch("Invitation/AcceptButton"));
    SceneManager::Load(Scene::PreGame);
    game.RunFrames(2);
    // Touches the place itself, whatever lies on top of it there. The request must remain, as
    // accepting it would take it off the list.
    game.TapAt(game.PlaceOf("Invitation/AcceptButton"));
    EXPECT_EQ(Storage::Friends->FriendRequests.Count(), 1);
    EXPECT_FALSE(game.CanTouch("Invitation/AcceptButton"));
}

TEST_F(OnTheMenu, NoRaceStartsOffline) {
    OpenMenu(game);
    server.GoOffline();
    Menu().Play();
    EXPECT_FALSE(IsSearching());
}

TEST_F(OnTheMenu, ALeaderSearchesOnceAllAreReady) {
    AddBlankScreen(game, Scene::PreGame);
    server.PutInParty({FakeServers::CardOf(FakeServers::PlayerId, "Tansy"), FakeServers::CardOf("dot", "Dot")});
    OpenMenu(game);
    Party& party = *PartyModule::TryGetParty();
    for (const bool isReady : {true, false}) {
        game.RunFor(1);
        const Vector2 place = game.PlaceOf("PlayButton");
        // Two quick taps must count as one. If both counted, readiness would flip and flip back,
        // and the first pass would end not ready.
        for (int click = 0; click < 2; ++click) game.TapAt(place);
        EXPECT_EQ(party.Players[0].readytoplay(), isReady);
    }
    game.RunFor(1);
    party.ChangePlayer("dot", [](Party::Player& card) { card.set_readytoplay(true); });
    // The loop leaves the leader not ready, so one ready mate is not enough. Play then makes the
    // leader ready, which completes the party and starts the search.
    EXPECT_FALSE(Menu().TryStartPartyGame());
    Menu().Play();
    EXPECT_TRUE(IsSearching());
}

TEST_F(OnTheMenu, AVideoBuysTheOfferOfTheDayOnce) {
    AdInterface::Instance().InitAds();
    OfferDoublers(1);
    OpenMenu(game);
    EXPECT_EQ(game.TextOf("DailyOffer/Amount"), "+30");
    game.Tap("DailyOffer");
    EXPECT_THAT(phone.Calls, Contains("video DailyOfferPawTokenDoubler"));
    // The reward is raised before the close, and the purchase is looked for only after both.
    Current<Advertisements>().OnRewarded.Raise();
    Current<Advertisements>().OnClosed.Raise();
    game.RunFor(1);
    EXPECT_EQ(server.Last<PurchaseStoreOfferRequest>().OfferId, "doublers");
    server.Answer<PurchaseStoreOfferRequest>(PurchaseItemResponse{{{202, 30}}});

    // Brings the menu in again so that the offer is shown in its bought state: a time until the
    // next one and no button to press.
    Menu().AnimIn();
    game.RunFor(2);
    EXPECT_EQ(game.TextOf("DailyOffer/Next"), "6h");
    EXPECT_FALSE(game.Find("DailyOffer")->GetComponent<QelmButton>()->IsInteractable());
    EXPECT_TRUE(game.Find("PawTokens/Doubler")->IsActive());
    game.TapAndSettle("PawTokens");
    EXPECT_THAT(game.TextOf("PopupBubble"), HasSubstr("Races can still win you"));
}

TEST_F(OnTheMenu, TheReminderToProtectTheAccountWaitsForPopups) {
    Storage::Statistics->SetGamesPlayed(Qelm::GameMode::QuickPlay, 30, false);
    // The queued popup opens a second scene over the menu. The reminder may only come once that
    // scene is gone.
    game.Hooks.QueuePopup(0, [] { SceneManager::Load(Scene::Credits); });
    OpenMenu(game);
    EXPECT_EQ(SceneManager::GetLoadedScenesCount(), 2);
    SceneManager::Unload(Scene::Credits);
    game.RunFor(1);
    EXPECT_EQ(game.TextOf("ModalDialogue/Title"), "Keep your animals safe");
}

TEST_F(OnTheMenu, ALinkedAccountClaimsFromTheSiblingGameAndFetchesItsMail) {
    struct Operators : RemoteConfigSource {
        // Gives true for this one key and false for the others, not an empty optional.
        std::optional<bool> GetBool(std::string_view key) override { return key == "cross_promo_enabled"; }
    } operators;
    const Use<RemoteConfigSource> inUse(operators);
    OpenMenu(game);
    EXPECT_THAT(server.Sent<ClaimCrossPromotionRequest>(), IsEmpty());

    // The account has to count as linked before the event is raised, since its handlers send the
    // claim that was held back above.
    Storage::Account->HasLinkedGoogleId = true;
    ConnectGameService::OnLinked.Raise();
    server.Answer<ClaimCrossPromotionRequest>(ClaimCrossPromotionResponse{});
    EXPECT_TRUE(Storage::AppState->HasGottenCrossPromoReward);
    EXPECT_THAT(server.Sent<GetDirectMessageInboxRequest>(), SizeIs(1));
}

TEST_F(OnTheMenu, AnEmptyBufferIsReportedAtMostEveryTwoHours) {
    server.Account.reset();  // no login fills it
    Storage::Progression->SetPawTokenBuffer(0);
    // The minutes add up, as each step moves the clock on from where it stood. The menu opens at
    // 0, 30 and 121 minutes, and only the last lies more than two hours after the first report.
    for (const auto& [minutes, reports] : {std::pair{0, 1}, {30, 1}, {91, 2}}) {
        game.Clock.Set(game.Clock.UtcNow() + TimeSpan::FromMinutes(minutes));
        OpenMenu(game);
        EXPECT_EQ(CountEvents("paw_token_buffer_empty"), reports);
    }
}

TEST_F(OnTheMenu, AnOldServerIsOneAtOrBelowTheVersion) {
    // An empty version never counts the server as old. 1.10.0 is newer than 1.2.0 because the
    // parts are compared as numbers; as text it would sort before it.
    const std::tuple<std::string, const char*, bool> cases[] = {
        {"", "0.0.0", false}, {"1.2.0", "1.2.0", true}, {"1.2.0", "1.10.0", false}};
    for (const auto& [version, serverVersion, isOld] : cases) {
        ApplicationConfig::Instance().ServerMinVersion = serverVersion;
        // The raw string needs its own delimiter because the handler's text contains a closing
        // bracket followed by a quote, which would end a plain one early.
        game.Files["scenes/credits.json"] = R"j({"objects": [{"name": "Way", "id": "way", "components": [
            {"component": "OldServerHandler", "_onOldServer": "#way.SetActive(false)", "_oldServerMinVersion": ")j" +
                                            version + R"("}]}]})";
        SceneManager::Load(Scene::Credits, LoadMode::Single);
        game.RunFrames(3);
        EXPECT_EQ(game.Find("Way")->IsActive(), !isOld) << version << " " << serverVersion;
    }
}

}  // namespace

}  // namespace Vantrell::Game
