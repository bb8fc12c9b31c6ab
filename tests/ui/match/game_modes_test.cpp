/*
 * Drives the screen of game mode cards from an open lobby and checks which mode ends up chosen. A
 * tap on a card can choose its mode, explain why it is locked, lead to the place that unlocks it,
 * or first claim new maps from the server. The tests on claiming call OfferNewMaps before opening
 * the screen, then answer, refuse or ignore the request to see that a card never stays stuck.
 */
#include <gmock/gmock.h>

#include "match_players.h"
#include "model/messages/rewards.h"
#include "ui/road/runners_road.h"

namespace Vantrell::Game {

namespace {

class ChoosingAMode : public testing::Test {
protected:
    using enum Qelm::GameMode;

    void Open() { game.TapAndSettle("ModeButton"); }
    static bool IsOpen() { return SceneManager::IsSceneLoaded(Scene::GameModes); }
    static Qelm::GameMode Chosen() { return Storage::GameSettings->GameMode(); }
    // Waits first, because the message needs a moment to appear after the tap.
    std::string ReadMessage() {
        game.RunFor(0.3);
        return game.TextOf("FloatMessage");
    }

    TestGame game;
    // Has to stand below the game: members are built in the order of their declaration, and
    // OpenLobby uses the game.
    FakeServers& server = OpenLobby(game);
};

TEST_F(ChoosingAMode, AnotherCardChoosesAndLeadsBack) {
    Open();
    game.Tap("Cards/QuickPlay");
    // Quick play is the current mode already, so its card leaves the screen open; only another
    // card leads back.
    EXPECT_TRUE(IsOpen());
    game.Tap("Cards/Duos");
    game.RunFrames(2);
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(game.TextOf("ModeButton/Mode"), "Duos");
}

TEST_F(ChoosingAMode, LockedCardsTellTheWay) {
    Storage::Account->HasUnlocked2v2 = false;
    // An empty screen is enough here, as the test looks only at the arguments it was opened with.
    AddBlankScreen(game, Scene::RunnersRoad);
    Storage::GameSettings->SetGameMode(TwoVsTwo);
    // The store itself refuses a locked mode, whatever the cards do.
    EXPECT_EQ(Chosen(), QuickPlay);

    Open();
    game.Tap("Cards/Elites");
    EXPECT_THAT(ReadMessage(), testing::HasSubstr("Win more trophies"));
    game.Tap("Cards/Duos");
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(ArgumentsOf<RunnersRoadArguments>().TargetIndex, Config::Awards().RunnersRoad.GetUnlock2v2StepIndex());
}

TEST_F(ChoosingAMode, OnlyTheLeaderOfAPartyChooses) {
    // The first card in a party is its leader, here a rival.
    server.PutInParty({CardOfRival(0), OwnCard()});
    Open();
    game.Tap("Cards/Duos");
    EXPECT_THAT(ReadMessage(), testing::HasSubstr("Only the leader"));
    EXPECT_EQ(Chosen(), QuickPlay);
}

TEST_F(ChoosingAMode, NewMapsAreClaimedOnceAndBeforeTheModeIsChosen) {
    // Taken before the new maps are offered, so that the answer below can return these pools as
    // claimed.
    const std::vector<MapPool> claimed = Storage::MapPoolStatus->GetCurrentMapPools();
    OfferNewMaps();
    Open();
    game.Tap("Cards/Duos");
    // A second tap while the claim is under way must not send another one.
    game.Tap("Cards/Duos");
    EXPECT_EQ(server.Sent<ClaimNewMapsRequest>().size(), 1u);
    server.Answer<ClaimNewMapsRequest>(ClaimNewMapsResponse{TwoVsTwo, 10, claimed, Items::PawTokens});
    game.RunFor(1);
    EXPECT_TRUE(game.Find("GameModes/Pass")->IsActive());
    // The claim is followed by the pass, and the mode is chosen by a tap after that.
    game.Tap("Cards/Duos");
    EXPECT_EQ(Chosen(), TwoVsTwo);
}

TEST_F(ChoosingAMode, AnElitesWeekIsNotNewWhenItsRacesAreOver) {
    BecomeElite();
    // Takes back the week that BecomeElite has begun, so the player has yet to join it.
    Storage::GameModeStorage->ElitesPlayerCycleState = {};
    OfferNewMaps();
    const int windows = Config::Awards().GameModes.ElitesConfig.NumberOfPlayWindows;
    // With one window left the week is still offered as new; once the last has closed it is not.
    for (const int closed : {windows - 1, windows}) {
        Storage::GameModeStorage->ElitesCycleTimeData.NumberOfWindowsClosed = closed;
        Open();
        EXPECT_EQ(game.TextOf("Cards/Elites").find("Join in this week!") != std::string::npos, closed < windows);
        game.Press(Key::Escape);
        game.RunFor(0.5);
    }
}

TEST_F(ChoosingAMode, ARefusedClaimLeavesTheModeOpen) {
    OfferNewMaps();
    Open();
    game.Tap("Cards/Duos");
    server.Refuse<ClaimNewMapsRequest>(1);
    // After a refusal the card chooses its mode, so failed claims cannot keep a player out of it.
    game.Tap("Cards/Duos");
    EXPECT_EQ(Chosen(), TwoVsTwo);
}

TEST_F(ChoosingAMode, AClaimThatCannotBeSentLeavesTheCardAlive) {
    OfferNewMaps();
    Open();
    SocialServer::Instance().Authenticated = false;
    game.Tap("Cards/Duos");
    EXPECT_TRUE(game.Find("Cards/Duos")->GetComponent<QelmButton>()->IsInteractable());
}

// The next login tells whether the maps were claimed.
TEST_F(ChoosingAMode, AClaimThatStaysWithoutAnAnswerEndsWithTheConnection) {
    OfferNewMaps();
    Open();
    game.Tap("Cards/Duos");
    // The connection is given up between 85 and 91 seconds. The second authentication counted
    // below is the new login, and the claim is not sent again with it.
    game.RunFor(85);
    EXPECT_TRUE(IsOpen());
    game.RunFor(6);
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(server.Sent<ClaimNewMapsRequest>().size(), 1u);
    EXPECT_EQ(server.Count(RequestTypes::Normal::Authentication), 2);
}

TEST_F(ChoosingAMode, WithoutASeasonThereIsNothingToClaim) {
    game.Clock.Set(DateTime(2026, 1, 1));
    Storage::BattlePass->SetActiveBattlePass();
    // Stops the test here if a season is running, since the rest would then prove nothing.
    ASSERT_FALSE(Storage::BattlePass->TryGetActiveBattlePass());
    OfferNewMaps();
    Open();
    game.Tap("Cards/Duos");
    EXPECT_EQ(Chosen(), TwoVsTwo);
}

TEST_F(ChoosingAMode, TheNextMapsAreFetchedFiveSecondsAfterTheOldOnesEnd) {
    MapPool pool = PoolOf(QuickPlay, {{2}});
    pool.SecondsLeft = 2;
    // Replaces all pools by this one, which leaves the custom game without maps.
    Storage::MapPoolStatus->SetCurrentMapPools({pool});
    Open();
    EXPECT_FALSE(game.Find("Cards/Custom")->IsActive()) << "it has no maps";
    // Two seconds left and five of waiting make seven, so at six nothing may have been asked yet.
    game.RunFor(6);
    EXPECT_EQ(server.Count(RefreshNewMapsRequest::RequestType), 0);
    game.RunFor(1);
    server.Answer<RefreshNewMapsRequest>(RefreshNewMapsResponse{{PoolOf(QuickPlay, {{6}})}});
    game.RunFrames(2);
    EXPECT_EQ(game.TextOf("QuickPlay/Maps"), "Sky Stairs\nMoon Bridges\nHigh clouds");
}

}  // namespace

}  // namespace Vantrell::Game
