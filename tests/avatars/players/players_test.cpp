/*
 * Checks the widgets that show players: bars, nameplates, the action popup, social news and the
 * pass preview. The fixture writes a scene around the templates a test asks for and opens it in a
 * real game. Tests then change the stored model or start a sequence, let time pass and read texts
 * and active objects. Timing matters throughout, since many checks look at a state in the middle
 * of an animation or just before a question runs out.
 */
#include <gmock/gmock.h>

#include "app/screens/modal_dialogue.h"
#include "avatars/players/bars/experience_bars.h"
#include "avatars/players/names/nameplates.h"
#include "avatars/players/rewards/pass_preview.h"
#include "model/account/player_account.h"
#include "model/config/game_configuration.h"
#include "model/items/inventory.h"
#include "model/match/game_session_data.h"
#include "model/social/friends_state.h"
#include "model/social/party_state.h"
#include "platform/touch/touch_input.h"
#include "support/fake_servers.h"
#include "support/screens/previews.h"
#include "widgets/bars/bar_flash.h"
#include "widgets/popups/player_action_popup.h"
#include "widgets/screens/screen_arguments.h"

namespace Vantrell::Game {

namespace {

using testing::HasSubstr;

class PlayerWidgets : public testing::Test {
protected:
    template <class Widget>
    Widget& Show(const std::string& children) {
        // The children are objects in JSON, separated by commas. The scene file has to be written
        // before Open loads it. The widget returned is the first of its type below the canvas, and
        // asking for a type that is not there would dereference null.
        game.Files["scenes/players.json"] = R"({"objects": [{"name": "Players", "components": [{"component": "Canvas"}],
            "children": [)" + children + "]}]}";
        game.Open("Players");
        return *game.Find("Players")->GetComponentInChildren<Widget>();
    }
    // The name serves as the id as well, so Online("Ann") is the same player as a party member
    // with the id Ann.
    static std::shared_ptr<Friend> Online(const char* name) {
        return std::make_shared<Friend>(Friend{.PlayerId = name, .Username = name, .State = PlayerOnlineState::Online});
    }

    TestGame game;
};

TEST_F(PlayerWidgets, ANewRankIsCelebratedBeforeItsRewardsFlyAndTheBarGoesOn) {
    // An empty scene stands in for the celebration, so it stays open until the test unloads it.
    game.Files["scenes/rankup.json"] = R"({"objects": []})";
    auto& bar =
        Show<PlayerTrophyBar>(R"({"template": "Widgets/TrophyBar", "celebration": "TrophyRank", "coins": "#tab"},
        {"template": "Widgets/Currency", "id": "tab", "active": false, "item": 101, "rectangle": {"position": [0, 300]}})");
    // The inventory already contains the reward of 50. The currency display therefore has to begin
    // at 150 - 50 = 100 and count up to 150 as the coins arrive.
    Storage::Inventory->SetItem(Items::Coins, 150);
    bool isComplete = false;
    bar.DoSequence({3, 4, 120, 175, {{Items::Coins, 50}}}, [&] { isComplete = true; });
    game.RunFor(5);
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::RankUp));
    EXPECT_EQ(ArgumentsOf<RankUpArguments>().NewRank, 4);
    // Rank 4 begins at 140. The bar waits there, short of its goal of 175, until the celebration
    // is closed.
    EXPECT_EQ(game.TextOf("TrophyBar"), "140");
    EXPECT_FALSE(bar.SequenceFinished());

    SceneManager::Unload(Scene::RankUp);
    game.RunFor(0.5);
    EXPECT_EQ(game.TextOf("Currency"), "100");
    game.RunFor(3);
    EXPECT_EQ(game.TextOf("Currency"), "150");
    EXPECT_EQ(game.TextOf("TrophyBar"), "175");
    // Rank 4 begins at 140 and 175 fills half the bar, so the rank is 70 trophies wide.
    EXPECT_FLOAT_EQ(bar.FillAmount(), 0.5f);
    EXPECT_TRUE(isComplete && bar.SequenceFinished());
}

TEST_F(PlayerWidgets, TheFinalRankShowsTheWholeNumberOnAnEmptyBar) {
    auto& bar = Show<TeamMedalBar>(R"({"template": "Widgets/MedalBar"})");
    const int rank = GameConfiguration::GetMaxRank(), start = GameConfiguration::GetMedalsRequiredForRank(rank);
    bar.Set(rank, start + 70, start, start + GameConfiguration::GetMedalsRequiredToRankUp(rank));
    EXPECT_EQ(bar.Value, start + 70);
    // Crosses into the final rank, 5 medals below its start to 9 above. There the value is the
    // whole number of medals, and the fill stays at 0.
    bar.DoSequence({rank - 1, rank, start - 5, start + 9});
    game.RunFor(5);
    EXPECT_EQ(bar.Value, start + 9);
    EXPECT_EQ(bar.FillAmount(), 0);
}

TEST_F(PlayerWidgets, ASequenceEndsWithoutAFlashAndWhenItsBarIsHidden) {
    auto& bar = Show<PlayerLevelBar>(R"({"template": "Widgets/LevelBar"})");
    bar.DoSequence(1, 3, 5, 10);
    game.RunFor(1.2);
    bar.GetObject()->SetActive(false);
    // No frame runs after the bar is hidden, so hiding it has to finish the sequence directly.
    // Otherwise whoever waits for the end could wait forever.
    EXPECT_TRUE(bar.SequenceFinished());

    bar.GetObject()->SetActive(true);
    // The sequence must also reach its end on a bar that has no flash to wait for.
    bar.GetComponent<BarFlash>()->DestroyNow();
    bar.DoSequence(1, 3, 5, 10);
    game.RunFor(5.5);
    EXPECT_TRUE(bar.SequenceFinished());
    EXPECT_EQ(game.TextOf("PlayerLevel"), "3");
    EXPECT_EQ(bar.Value, 10);
}

TEST_F(PlayerWidgets, DoublersAddTheirExperienceInASecondStage) {
    auto& bar = Show<AnimalExperienceBar>(R"({"template": "Widgets/AnimalExperienceBar"})");
    // The last number holds back the doubled part: the first stage goes from 10 to 30 - 10 = 20,
    // the second on to 30. Only the second passes the 25 needed, so the level up must not show
    // before it.
    bar.DoSequence(10, 30, -10);
    game.RunFor(2);
    EXPECT_EQ(bar.Text()->GetText(), "20 / 25");
    EXPECT_FALSE(bar.SequenceFinished() || game.Find("LevelUp")->IsActive());
    game.RunFor(2.5);
    EXPECT_EQ(bar.Text()->GetText(), "30 / 25");
    EXPECT_TRUE(bar.SequenceFinished() && game.Find("LevelUp")->IsActive());
}

TEST_F(PlayerWidgets, ANameplateShowsNamesAsTheyWereWritten) {
    auto& plate = Show<PlayerNameplate>(R"({"template": "Widgets/Nameplate"})");
    plate.Set({.Username = "<b>Pip", .ClanName = "<color=red>", .AnimalLevel = 4, .Trophies = 110, .Rank = 3});
    game.RunFrames(1);
    // The tags must appear as text and not format anything.
    EXPECT_EQ(game.TextOf("Nameplate"), "<b>Pip\n<color=red>\n110\n4");
    plate.Set({.Username = "Pip"});
    EXPECT_EQ(game.TextOf("Clan"), "No clan");
}

TEST_F(PlayerWidgets, TheWinnersAreKnownByTheirIdsAndOnlyAmongFour) {
    auto& plate = Show<TeamNameplate>(R"({"template": "Widgets/TeamNameplate"})");
    Storage::Account->SetPlayerId("me");
    Storage::GameSessionData->SetMatch(Match{.matchPlayers = {{"me"}, {"mate"}, {"rival"}, {"other"}}});
    // Both mates and all racers are called Pip, so a result can only be assigned to the team by
    // its ids.
    const TeamNameplate::Member team[] = {{"me", "Pip"}, {"mate", "Pip"}};
    const auto bannerAfter = [&](std::vector<std::string> order) {
        std::vector<Results::Result> racers;
        // The place is worked out before the racer is added, so the first gets 1.
        for (const std::string& id : order) racers.push_back({{id, "Pip"}, 0, static_cast<int>(racers.size()) + 1});
        plate.Set(2, 50, team, Results({}, {}, racers));
        return game.Find("Won")->IsActive() ? "won" : game.Find("Lost")->IsActive() ? "lost" : "none";
    };
    // With three racers there is no banner at all, even though the player came first.
    EXPECT_STREQ(bannerAfter({"me", "rival", "other"}), "none");
    // Here the team takes places 1 and 4, and in the next case 2 and 3. Both add up to 5, the same
    // as for the opponents, so the sum cannot decide. The team that loses is the one with the last
    // racer.
    EXPECT_STREQ(bannerAfter({"me", "rival", "other", "mate"}), "lost");
    EXPECT_STREQ(bannerAfter({"rival", "me", "mate", "other"}), "won");
}

TEST_F(PlayerWidgets, TheActionsRollUpWhenThePlayerTouchesElsewhereOrGoesBack) {
    ShowPreview("Players/Actions", game);
    const auto& popup = *game.Find("PlayerActions")->GetComponent<PlayerActionPopup>();
    EXPECT_EQ(game.TextOf("PlayerActions"), "Add friend\nProfile");
    game.TapAt(game.PlaceOf("TeamNameplate"));
    game.RunFor(0.5);
    EXPECT_FALSE(popup.IsExpanded());
    // Tapping the same plate opens the actions and tapping it again closes them.
    for (const bool isOpen : {true, false}) {
        game.TapAndSettle("Rival");
        EXPECT_EQ(popup.IsExpanded(), isOpen);
    }
    game.TapAndSettle("Rival");
    game.Press(Key::Escape);
    game.RunFrames(1);
    EXPECT_FALSE(popup.IsExpanded());
}

TEST_F(PlayerWidgets, TheNewestListenerAnnouncesAFriendInWhateverOrderOthersLeft) {
    Show<Canvas>(
        R"({"template": "Widgets/SocialNews", "name": "First"}, {"template": "Widgets/SocialNews", "name": "Second"},
        {"template": "Widgets/SocialNews", "name": "Third"}, {"template": "Widgets/SocialNews", "name": "Fourth"})");
    // The two oldest listeners leave first, not the newest, so the order of leaving is not the
    // reverse of the order of joining. Fourth must still be the one that speaks.
    game.Find("First")->SetActive(false);
    game.Find("Second")->SetActive(false);
    Storage::Account->ReplaceNotificationSettings(NotificationSetting::SocialDropdowns);
    Storage::Friends->Friends.Add(Online("Ann"));
    EXPECT_FALSE(game.Find("Fourth/FriendOnline")->IsActive());

    Storage::Account->ReplaceNotificationSettings(NotificationSetting::None);
    // Ann was added while the setting kept the news quiet. She must not count as announced, so
    // notifying about the unchanged list brings her up now.
    Storage::Friends->Friends.ForceNotifyChanged();
    game.RunFor(1);
    EXPECT_FALSE(game.Find("Third/FriendOnline")->IsActive());
    EXPECT_THAT(game.TextOf("Fourth"), HasSubstr("Ann is here"));
}

TEST_F(PlayerWidgets, AMateWhoIsBackIsNoNews) {
    // Ann is in the party before she appears among the friends, which is why her being online is
    // not announced. Bob, who is not in it, is.
    SignIn().PutInParty({FakeServers::CardOf(FakeServers::PlayerId, "Me"), FakeServers::CardOf("Ann", "Ann")});
    Show<Canvas>(R"({"template": "Widgets/SocialNews"})");
    Storage::Friends->Friends.Add(Online("Ann"));
    EXPECT_FALSE(game.Find("FriendOnline")->IsActive());
    Storage::Friends->Friends.Add(Online("Bob"));
    EXPECT_THAT(game.TextOf("FriendOnline"), HasSubstr("Bob is here"));
}

TEST_F(PlayerWidgets, OneQuestionIsAskedAtATimeAndAnsweredInTheModel) {
    SignIn();
    Show<Canvas>(R"({"template": "Widgets/SocialNews"})");
    Storage::Friends->FriendRequests.Add(std::make_shared<Friend>(Friend{.PlayerId = "ann", .Username = "Ann"}));
    Storage::Party->AddInvite({"bob", "Bob"});
    game.RunFor(1);
    // The request and the invite arrive together, but only the request is asked.
    EXPECT_THAT(game.TextOf("Invitation"), HasSubstr("Ann would like"));
    game.Tap("Invitation/AcceptButton");
    // The answer has to reach the stored friends and not just close the question.
    EXPECT_TRUE(Storage::Friends->IsFriend("ann"));

    Storage::Party->AddInvite({"cat", "Cat"});
    game.RunFor(1);
    EXPECT_THAT(game.TextOf("Invitation"), HasSubstr("Cat invites you"));
    game.RunFor(30);  // it goes unanswered
    Storage::Party->AddInvite({"dan", "Dan"});
    game.RunFor(1);
    // Cat's question has given way after 30 seconds, so Dan's can be asked.
    EXPECT_THAT(game.TextOf("Invitation"), HasSubstr("Dan invites you"));
    // Withdrawing the invite takes the open question away, without any answer.
    Storage::Party->RemoveAllInvitesFrom("dan");
    game.RunFor(1);
    EXPECT_FALSE(game.Find("Invitation")->IsActive());
}

TEST_F(PlayerWidgets, AQuestionOutlastsTheDialogueThatCoversIt) {
    SignIn();
    Show<Canvas>(R"({"template": "Widgets/SocialNews"})");
    ModalDialogue::Show("MISC/OK", "MISC/OK");
    Storage::Party->AddInvite({"bob", "Bob"});
    // This would be long enough for the question to run out, but time under a dialogue must not
    // count. Once uncovered it gets its time, and another 30 seconds do end it.
    game.RunFor(30);
    ModalDialogue::Unload();
    game.RunFor(1);
    EXPECT_TRUE(game.Find("Invitation")->IsActive());
    game.RunFor(30);
    EXPECT_FALSE(game.Find("Invitation")->IsActive());
}

TEST_F(PlayerWidgets, WhatSomebodyHasAskedBeforeIsAskedAgainOnceInEachRun) {
    // Stored before any widget listens, so the widget has to look at waiting requests when it
    // starts.
    Storage::Friends->FriendRequests.Add(std::make_shared<Friend>(Friend{.PlayerId = "ann", .Username = "Ann"}));
    Show<Canvas>(R"({"template": "Widgets/SocialNews", "name": "News"})");
    game.RunFor(1);
    EXPECT_THAT(game.TextOf("Invitation"), HasSubstr("Ann would like"));
    // Switching the widget off and on makes it start again with the same request still waiting,
    // but it must not repeat the question.
    for (const bool isActive : {false, true}) game.Find("News")->SetActive(isActive);
    game.RunFor(1);
    EXPECT_FALSE(game.Find("Invitation")->IsActive());
}

TEST_F(PlayerWidgets, AProductIsShownOnThePanelOfItsKindAlone) {
    ShowPreview("PassPreview/Coins", game);
    EXPECT_THAT(game.TextOf("PassPreview"), testing::StartsWith("500\nCoins\nCurrency"));
    const struct {
        int productId;
        std::string panel;
        // The animal expected to model the product: an animal shows itself, while the hat and the
        // dance are shown on others.
        int animalId;
    } cases[] = {{3003, "Accessory", 210}, {1001, "Animal", 1001}, {37001, "Podium", 1000}};
    for (const auto& each : cases) {
        PassPreview::Preview(each.productId, 1);
        for (const SceneObject* panel : game.Find("PassPreview")->GetChildren()) {
            // Holds for every child of the preview, so the panel of the previous product has to be
            // closed too.
            EXPECT_EQ(panel->IsActive(), panel->Name == each.panel) << panel->Name;
        }
        EXPECT_EQ(game.Find("PassPreview")->GetComponentInChildren<AnimalMesh>()->GetRigConfig().AnimalId,
                  each.animalId);
    }

    PassPreview::Preview(1001, 1);
    game.RunFrames(2);
    game.Tap("Animal/Run");
    // Lets the time for a double press pass, so that the tap on Run and the next one are not taken
    // together.
    game.RunFor(TouchInput::DoublePressTime);
    ASSERT_TRUE(game.CanTouch("Running/Stop"));
    EXPECT_EQ(game.Find("PassPreview")->GetComponentInChildren<AnimalMesh>()->GetRigConfig().AnimalId, 1001);
    game.Tap("Running/Stop");
    game.RunFrames(2);
    EXPECT_TRUE(game.CanTouch("Animal/Run"));
}

}  // namespace

}  // namespace Vantrell::Game
