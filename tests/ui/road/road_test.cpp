/*
 * Tests the runners' road in two layers. The RoadRules tests call the functions that place
 * friends, pick the product to show and tell the state of a step. The OnTheRoad tests open the
 * screen in a TestGame, tap its cards and check the texts, the requests sent to a fake server and
 * whether the item reward screen opens.
 */
#include <gmock/gmock.h>

#include "app/screens/open_screen.h"
#include "model/messages/rewards.h"
#include "support/log_capture.h"
#include "support/screens/previews.h"
#include "ui/menu/menu_players.h"
#include "ui/rewards/item_reward.h"
#include "ui/road/road_rules.h"
#include "ui/road/runners_road.h"

namespace Vantrell::Game {
namespace {

// A place is the share of the way from the previous step: between 10 and 20, level 14 lies at 0.4.
// Friends within 0.2 merge under the higher level. In the fourth case 14 takes over from 12 and 16
// then from 14, giving 16+2, although 12 and 16 are 0.4 apart. Levels past the last step get no
// marker.
TEST(RoadRules, FriendsWhoStandCloseShareAMarker) {
    RunnersRoadConfig road;
    for (const int level : {5, 10, 20}) road.Steps.push_back({.AccountLevelRequired = level});
    // Each marker as step, level, others and place.
    const std::pair<std::vector<int>, std::string> cases[] = {
        {{12, 14}, "2: 14+1 at 0.4; "},
        {{14, 12}, "2: 14+1 at 0.4; "},
        {{12, 15}, "2: 12+0 at 0.2; 2: 15+0 at 0.5; "},
        {{12, 14, 16}, "2: 16+2 at 0.6; "},                  // each is compared with the foremost
        {{12, 16, 14}, "2: 14+1 at 0.4; 2: 16+1 at 0.6; "},  // and may join several
        {{3, 10}, "0: 3+0 at 0.6; 1: 10+0 at 1.0; "},
        {{25, 25}, ""},
    };
    for (const auto& [levels, expected] : cases) {
        std::vector<RunnersRoadFriendStatus> friends;
        // The level goes into the field that is read back below as TotalTrophies.
        for (const int level : levels) friends.push_back({"", level});
        std::string shown;
        int step = 0;
        for (const FriendMarkers& markers : PlaceOnSteps(MergeFriendStatuses(friends, road, 0.2f), road)) {
            for (const auto& [status, others, place] : markers)
                shown += Format("{0}: {1}+{2} at {3:0.0}; ", step, status.TotalTrophies, others, place);
            ++step;
        }
        EXPECT_EQ(shown, expected);
    }
}

TEST(RoadRules, AStepShowsItsUnlockBeforeItsItems) {
    // Explained is 0 where the card has nothing to explain, as with plain items and with the
    // clans. Among items the first one listed is shown, so 102 wins over 101. An empty reward and
    // a missing one both give 0.
    struct Case {
        RunnersRoadStep Step;
        int Shown, Explained;
    };
    const Case cases[] = {
        {{.Reward = ItemCounts{{101, 100}}}, 101, 0},
        {{.Reward = ItemCounts{{102, 60}, {101, 100}}}, 102, 0},
        {{.Reward = ItemCounts{{13001, 1}}}, 13001, 0},
        {{.UnlocksSlamAbility = true}, 209, 209},
        {{.Reward = ItemCounts{{3000, 1}}, .UnlocksClans = true}, 218, 0},
        {{.Reward = ItemCounts()}, 0, 0},
        {{}, 0, 0},
    };
    for (const Case& one : cases) {
        EXPECT_EQ(GetShownProduct(one.Step), one.Shown);
        EXPECT_EQ(GetExplainedUnlock(one.Step), one.Explained);
    }
}

TEST(RoadRules, AStepCanBeClaimedOnceFromItsLevelOn) {
    TestGame game;
    Storage::Account->SetClaimedRunnersRoadSteps({"claimed"});
    struct Case {
        int Level, Experience;
        RunnersRoadStep Step;
        RoadStepState State;
        std::optional<float> Share;
    };
    // The share is that of the experience needed at level 4. Twice as much is capped at 1.0, and a
    // step two levels away has no share at all, even with half of it collected.
    const int needed = Config::Awards().GetXpRequiredToLevel(4);
    using enum RoadStepState;
    const Case cases[] = {
        {4, 0, {"open", 4}, Claimable, {}},      {4, 0, {"claimed", 3}, Claimed, {}},
        {4, 0, {"open", 5}, Ahead, 0.0f},        {4, needed * 2, {"open", 5}, Ahead, 1.0f},
        {4, needed / 2, {"open", 6}, Ahead, {}}, {0, 0, {"open", 1}, Ahead, 0.0f},
    };
    for (const Case& one : cases) {
        Storage::Account->SetLevel(one.Level);
        Storage::Account->SetExperience(one.Experience);
        EXPECT_EQ(GetRoadStepState(one.Step), one.State);
        EXPECT_EQ(GetShareOfNextStep(one.Step), one.Share);
    }
}

class OnTheRoad : public testing::Test {
protected:
    // Without a target the road chooses its own place to start. The wait lets it settle there
    // before anything is tapped.
    void Open(std::optional<int> target = {}) {
        OpenScreen(RunnersRoadArguments{target});
        game.RunFor(1.5);
    }

    TestGame game;
    const std::vector<Subscription> answers = ConnectRewardsToAnswers();
};

TEST_F(OnTheRoad, ATargetHoldsForOneOpening) {
    SignInRegular(game);
    Open(20);
    EXPECT_TRUE(game.CanTouch("golden-trunk/Card"));
    game.Press(Key::Escape);
    game.RunFor(0.2);
    // Loads the scene without arguments. If the earlier target of 20 were kept, the road would
    // stand at the golden trunk again and the savings card would be out of reach.
    SceneManager::Load(Scene::RunnersRoad);
    game.RunFor(1.5);
    EXPECT_TRUE(game.CanTouch("savings/Card"));
}

TEST_F(OnTheRoad, ACardThatIsTurnedShowsItsStoryAlone) {
    SignInRegular(game);
    Open();
    const std::string front = game.TextOf("savings/Card");
    game.TapAndSettle("savings/Card/Ask");
    // The text of the whole card equals that of its details, so nothing of the front is still
    // showing.
    EXPECT_EQ(game.TextOf("savings/Card"), game.TextOf("savings/Card/Details"));
    game.TapAndSettle("savings/Card/Details");
    EXPECT_EQ(game.TextOf("savings/Card"), front);
}

TEST_F(OnTheRoad, AClaimIsSentOnceAndOnlyWhenItCanSucceed) {
    FakeServers& server = SignInRegular(game);
    Storage::Account->SetLevel(12);
    Open();
    // The first card can't be claimed yet, and the second tap on the savings comes while the first
    // is unanswered, so one request remains of three taps.
    for (const char* step : {"shockwave/Card", "savings/Card", "savings/Card"}) game.Tap(step);
    EXPECT_EQ(server.Sent<ClaimRunnersRoadRewardRequest>().size(), 1u);
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::ItemReward));

    server.Answer<ClaimRunnersRoadRewardRequest>(ClaimRunnersRoadRewardResponse{{{101, 1000}}, {"savings"}});
    // The counter still shows the old amount right after the answer and reaches 250 + 1000 = 1250
    // later. Coins alone don't open the reward screen.
    EXPECT_EQ(game.TextOf("Currencies/Coins"), "250");
    game.RunFor(3);
    EXPECT_EQ(game.TextOf("Currencies/Coins"), "1250");
    game.Tap("savings/Card");
    // Offline a claim could not succeed, so the tap must neither send a request nor open the
    // reward screen ahead.
    server.GoOffline();
    game.Tap("clans/Card");
    EXPECT_EQ(server.Sent<ClaimRunnersRoadRewardRequest>().size(), 1u);
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::ItemReward));
}

TEST_F(OnTheRoad, ARefusedClaimCanBeTriedAgain) {
    LogCapture log;
    log.Allow({"ErrorCallback for Prewarm request"});
    FakeServers& server = SignInRegular(game);
    ReachLevel(12, 0);
    Storage::Account->SetLevel(13);
    Open();
    game.Tap("special-slot/Card");
    // This reward has a card of its own, so the screen opens before the answer. The refusal has to
    // close it and free the step for another claim.
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::ItemReward));
    server.Refuse<ClaimRunnersRoadRewardRequest>(1);
    game.RunFor(1.5);
    game.Tap("special-slot/Card");
    EXPECT_EQ(server.Sent<ClaimRunnersRoadRewardRequest>().size(), 2u);
}

TEST_F(OnTheRoad, NewMarkersTakeThePlaceOfTheOld) {
    ShowPreview("Road/WithFriends", game);
    EXPECT_EQ(game.TextOf("second-spark/Friends"), "+1\n9\nDot");
    // Comes without a request, with Bramble now at 9 and nobody else. The old markers must go,
    // including the count of others, rather than mix with the new one.
    BaseScene::OnNetworkSuccess(nullptr, Response::Unasked(RequestTypes::Normal::GetRunnersRoadStatus,
                                                           GetRunnersRoadStatusResponse{{}, {{"Bramble", 9}}}));
    game.RunFor(0.5);
    EXPECT_EQ(game.TextOf("second-spark/Friends"), "9\nBramble");
    EXPECT_EQ(game.TextOf("party-cone/Friends"), "");
}

}  // namespace
}  // namespace Vantrell::Game
