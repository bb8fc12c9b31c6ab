/*
 * Checks which popups the main menu collects, in what order it shows them, and what happens when
 * one fails or new mail arrives. Some tests only call CollectPopupQueue and compare priorities;
 * others open the menu and let popups run. There, a queued popup loads the Credits screen and
 * notes its priority in shown, and the next follows only once CloseIt has unloaded that screen.
 * Collecting is not a pure query, since it uses up links, so the number of calls matters.
 */
#include "ui/menu/popup_queue.h"

#include <gmock/gmock.h>

#include "app/screens/modal_dialogue.h"
#include "menu_players.h"
#include "model/account/app_state.h"
#include "model/match/game_session_data.h"
#include "model/messages/friends.h"
#include "model/social/direct_messages.h"
#include "platform/device/mobile_services.h"
#include "support/log_capture.h"

namespace Vantrell::Game {

namespace {

using namespace testing;

class MenuPopups : public Test {
protected:
    static std::vector<int> CollectPriorities() {
        std::vector<int> priorities;
        for (const auto& popup : MainMenuPopupQueue::CollectPopupQueue()) priorities.push_back(popup.Priority);
        return priorities;
    }
    static void Receive(std::string subject, bool isClaimed) {
        Storage::DirectMessages->Add(std::make_shared<DirectMessage>(
            DirectMessage{.Subject = subject, .Reward = {{Items::Coins, 5}}, .RewardClaimed = isClaimed}));
    }
    // A popup that opens a screen, and notes that it has.
    void Queue(int priority) {
        // The priority is captured by value because the callback runs long after Queue has
        // returned.
        game.Hooks.QueuePopup(priority, [=, this] {
            shown.push_back(priority);
            SceneManager::Load(Scene::Credits);
        });
    }
    void CloseIt() {
        SceneManager::Unload(Scene::Credits);
        // Gives the menu a few frames to notice the closed screen and show the next popup.
        game.RunFrames(4);
    }
    void FetchInbox() {
        SocialServer::Instance().SendRequest(GetDirectMessageInboxRequest{});
        server.Answer<GetDirectMessageInboxRequest>(GetDirectMessageInboxResponse{});
    }

    // Members are built in this order: the log is there before the game starts, and the game
    // before SignInRegular uses it.
    LogCapture log;
    TestGame game;
    FakeServers& server = SignInRegular(game);
    std::vector<int> shown;
};

TEST_F(MenuPopups, AreCollectedByPriority) {
    EXPECT_THAT(CollectPriorities(), IsEmpty());
    Receive("Old compensation", true);
    EXPECT_THAT(CollectPriorities(), IsEmpty());

    // Differing case and surrounding words must not matter, only that the reward is unclaimed.
    for (const char* subject : {"Your COMPENSATION is here", "compensation"}) Receive(subject, false);
    for (const int priority : {810, 0, 820}) Queue(priority);
    for (const char* screen : {"Credits", "Settings"}) ExternalOpenSceneResolver::OpenSceneFromDeepLink("", screen);
    Storage::Account->SetIsOnboardingStepCompleted(OnboardingSetting::SetUsername, false);
    Storage::Account->SetUsername("Runner");
    Storage::Statistics->SetGamesPlayed(Qelm::GameMode::QuickPlay, 6, false);
    Storage::Inventory->SetItem(Items::NameChange, 1);
    // Fetched while the season still runs, before the clock moves to its end.
    const BattlePass& pass = Storage::BattlePass->TryGetActiveBattlePass()->Config;
    Storage::BattlePass->SetHasSeenBattlePass(pass.id - 1, true);
    game.Clock.Set(pass.endTime);

    // The popup queued with 0 is collected at 850, yet it is still known as waiting under 0.
    EXPECT_TRUE(game.Hooks.IsPopupWaiting(0) && !game.Hooks.IsPopupWaiting(850));
    EXPECT_THAT(CollectPriorities(), ElementsAre(975, 940, 900, 850, 820, 810, 800, 749));
    // Nothing was shown, as before a restart. Only the links are gone.
    EXPECT_THAT(CollectPriorities(), ElementsAre(975, 940, 900, 850, 820, 810, 800, 749));
    // Two links were opened and each collection takes one, so 940 is there twice and missing the
    // third time.
    EXPECT_THAT(CollectPriorities(), ElementsAre(975, 900, 850, 820, 810, 800, 749));
    // The three popups queued through the hook, at 850, 820 and 810, belong to the former player
    // and go with the change.
    Storage::Account->SetPlayerId("somebody else");
    EXPECT_THAT(CollectPriorities(), ElementsAre(975, 900, 800, 749));
}

TEST_F(MenuPopups, AskForARatingWhereThereIsAStore) {
    Storage::Statistics->SetGamesPlayed(Qelm::GameMode::QuickPlay, 20, false);
    Storage::Statistics->SetGamesPlayed(Qelm::GameMode::QuickPlay, 3, true);
    Storage::GameSessionData->Results = std::make_shared<Results>(
        Results({}, Qelm::QelmTheme::Forest, {{{.PlayerId = Storage::Account->PlayerId()}, 900, 1}}));
    // Shows that the player's side is fulfilled, so the empty list that follows can only be due to
    // the missing store.
    ASSERT_TRUE(Storage::AppState->ShouldShowRateApp());
    EXPECT_THAT(CollectPriorities(), IsEmpty());
    struct : StoreReview {
        bool IsAvailable() const override { return true; }
    } store;
    const Use<StoreReview> use(store);
    EXPECT_THAT(CollectPriorities(), ElementsAre(MainMenuPopupElement::Priorities::RateTheApp));
}

TEST_F(MenuPopups, AskOnlyOnceForAnotherName) {
    Storage::Account->SetUsername("Runner");
    Storage::Account->SetIsOnboardingStepCompleted(OnboardingSetting::SetUsername, false);
    Storage::Statistics->SetGamesPlayed(Qelm::GameMode::QuickPlay, 6, false);
    Storage::Inventory->SetItem(Items::NameChange, 1);
    EXPECT_THAT(CollectPriorities(), Contains(MainMenuPopupElement::Priorities::OnboardingUsername));
    // Opening the screen is enough to end the asking; the name itself has not changed.
    game.Open("SetUsername");
    EXPECT_THAT(CollectPriorities(), Not(Contains(MainMenuPopupElement::Priorities::OnboardingUsername)));
}

// Highest priority first: 3 opens its screen and holds up the rest. Once it closes, 2 throws, is
// logged and skipped, and 1 follows.
TEST_F(MenuPopups, WaitForTheOneBeforeAndSurviveOneThatFails) {
    Queue(1);
    game.Hooks.QueuePopup(2, [] { throw std::runtime_error("torn"); });
    Queue(3);
    OpenMenu(game);
    EXPECT_THAT(shown, ElementsAre(3));
    CloseIt();
    EXPECT_THAT(shown, ElementsAre(3, 1));
    EXPECT_THAT(log.Lines(), Contains(HasSubstr("torn")));
}

TEST_F(MenuPopups, OfNewMailComeAfterThoseUnderWay) {
    // Opens no screen, so 3 never appears in shown. It queues 9 while 2 and 1 are already
    // collected, and 9 has to come after them despite its higher priority.
    game.Hooks.QueuePopup(3, [this] { Queue(9), FetchInbox(); });
    Queue(2);
    Queue(1);
    OpenMenu(game);
    for (int i = 0; i < 4; ++i) CloseIt();
    EXPECT_THAT(shown, ElementsAre(2, 1, 9));

    Queue(5);
    // With nothing under way, the answered inbox request is enough to bring up 5, without opening
    // the menu again.
    FetchInbox();
    game.RunFrames(2);
    EXPECT_THAT(shown, ElementsAre(2, 1, 9, 5));
}

}  // namespace

}  // namespace Vantrell::Game
