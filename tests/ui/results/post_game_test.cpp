/*
 * Plays finished races through the results screen and checks what it shows, what enters the stored
 * account and which scene comes next. A test describes a FinishedRace, opens it on a TestGame,
 * lets game time pass or presses something, and then reads objects by their path. Where the
 * account, the party or the teams must differ from the usual, the change goes between Prepare and
 * Show. The expected times and trophies follow from the defaults of FinishedRace, so changing
 * those changes many texts here. The last tests call the functions for times and percentiles
 * directly.
 */
#include <gmock/gmock.h>

#include "app/services/outside/scene_requests.h"
#include "finished_race.h"
#include "model/items/inventory.h"
#include "model/match/teams_state.h"
#include "model/messages/friends.h"
#include "model/messages/purchases.h"
#include "model/season/game_mode_storage.h"
#include "support/log_capture.h"
#include "support/race/local_race.h"
#include "support/screens/previews.h"
#include "ui/results/race_figures.h"
#include "ui/results/ranks/rank_rewards.h"
#include "ui/results/summary_view.h"
#include "ui/rewards/item_reward.h"

namespace Vantrell::Game {
namespace {

using testing::HasSubstr;

// GoogleTest builds a new fixture, and with it a new game, for each test. Tests that need one game
// per case use TEST and make their own.
class RaceResults : public testing::Test {
protected:
    // False means that the object is missing or that it is inactive; the two aren't told apart.
    bool Sees(std::string_view path) { return game.Find(path) && game.Find(path)->IsActive(); }
    // Read from the model, not from the screen, so a test can compare the two.
    static int Trophies() { return Storage::Animals->GetCurrent().trophies; }
    void Press(Key key) {
        game.Press(key);
        // The frames give a change of scene time to happen before the next check.
        game.RunFrames(3);
    }

    // From rank 2 to 3, whose reward is this.
    FakeServers& OpenWithNewRank(int reward) {
        FinishedRace race{.Trophies = 75};
        // Added to the default message, so the 9 and 2 trophies still come as well, and 75 becomes
        // 86.
        race.PlayerStats +=
            "animalRankPatch {rankDiff: 1 rankProduct: 3} itemsRewards {source: PLAYER_ANIMAL_RANK_UP " +
            ("items {amount: 40 itemId: " + std::to_string(reward) + "}}");
        return race.Open(game);
    }

    TestGame game;
};

TEST_F(RaceResults, GainsEnterTheModelOnceHoweverOftenTheScreenOpens) {
    FinishedRace race;
    // In the text format a repeated field given again adds an entry, so this is a third reward: 44
    // + 9 + 2 + 1 = 56.
    race.PlayerStats += "trophiesRewards {source: PLAYER_COMPLETING_RACE trophies: 1}";
    race.Open(game);
    EXPECT_EQ(Trophies(), 56);
    FinishedRace::Show(game);
    // The third opening has the racers but no statistics, and still has to show the gains from
    // before.
    PostGame::Load({std::nullopt, Qelm::QelmTheme::None, PostGame::GetResults()->RaceResults}, false);
    game.RunFor(7);
    EXPECT_EQ(Trophies(), 56);
    EXPECT_EQ(game.TextOf("Gains/Trophies"), "Trophies\n+12\n56");
    game.Tap("Trophies/Edge/Arrow");
    game.RunFor(0.5);
    // The player's 41.23 seconds are over the 39.8 of percentile 1 but within the 42.5 of
    // percentile 10, hence 9 of 10.
    EXPECT_EQ(game.TextOf("Trophies/Receipt"), "Your place\n+9\nFaster than 9 of 10\n+2\nFinished\n+1");
    game.Tap("Trophies/Card");
    game.RunFor(0.5);
    EXPECT_FALSE(Sees("Trophies/Receipt/Slip"));
    EXPECT_FALSE(Sees("Gains/Medals") || Sees("Gains/ElitesPoints"));
}

TEST_F(RaceResults, ALoginThatAlreadyContainsTheRaceAddsNothing) {
    FinishedRace race;
    race.PlayerStats += "elitesPointsRewards {elitesPoints: 5} itemsRewards {items {itemId: 101 amount: 40}}";
    FakeServers& servers = race.Prepare();
    AuthenticationResponse account = YoungAccount();
    // These totals already hold the gains: 44 + 11 trophies, 40 of the coins and all 5 points.
    // Adding them once more would give 66, 180 and 10.
    account.Animals[0].trophies = 55;
    account.Inventory[Items::Coins] = 140;
    account.ElitesPlayerCycleState.emplace().ElitesPoints = 5;
    servers.Account = account;
    // The new login comes after Prepare, while the race's messages are stored but not yet shown.
    SocialServer::Instance().Connect();
    SocialServer::Instance().Update();
    FinishedRace::Show(game);
    game.RunFor(7);
    EXPECT_EQ(Trophies(), 55);
    EXPECT_EQ(Storage::Inventory->GetItemCount(Items::Coins), 140);
    EXPECT_EQ(Storage::GameModeStorage->ElitesPlayerCycleState.ElitesPoints, 5);
    EXPECT_EQ(game.TextOf("Gains/Trophies"), "Trophies\n+11\n55");
}

TEST_F(RaceResults, MadeUpGainsAreNeitherKeptNorShown) {
    FinishedRace{.Places = {2, 1}}.OpenOffline(game);
    game.RunFor(1);
    EXPECT_EQ(Trophies(), 0);
    EXPECT_EQ(game.TextOf("Banners"), "2nd place");
    EXPECT_EQ(game.TextOf("Leaderboard/Rows"), "1.\nbramble\n41.23\n2.\nTansy\n42.47");
    EXPECT_FALSE(Sees("Gains/Trophies") || Sees("Leaderboard/Expand") || Sees("Dash/Third"));
    EXPECT_TRUE(Sees("NothingEarned") && Sees("PostGame/Continue"));
}

TEST_F(RaceResults, WithoutAnAccountTheyLeadToTheSameRaceAgain) {
    StartLocalRace(game, 4);
    FinishedRace().OpenOffline(game);
    game.RunFor(1);
    game.TapAndSettle("PostGame/Continue");
    // Stops the test here if no race began, since the next line goes through the pointer.
    ASSERT_TRUE(GameController::Instance());
    EXPECT_EQ(GameController::Instance()->Session().GetMapId(), 4);
}

TEST_F(RaceResults, ScreensThatWereHandedNothingClose) {
    SignIn();
    for (const Scene scene :
         {Scene::RankUp, Scene::AnimalRankedUp, Scene::TeamRankedUp, Scene::RankReset, Scene::PostGame}) {
        // A request from outside that names one of these scenes gets no action either.
        EXPECT_FALSE(ExternalOpenSceneResolver::SceneIdToAction(SceneManager::ToSceneName(scene)));
        SceneManager::Load(scene);
        game.RunFrames(3);
        EXPECT_FALSE(SceneManager::IsSceneLoaded(scene) || SceneManager::TryGetScene(scene));
    }
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::MainMenu));
    EXPECT_EQ(Trophies(), 0);
}

TEST_F(RaceResults, WithoutStatisticsThePodiumStillLeadsOn) {
    LogCapture log;
    log.Allow({"No results message!"});
    FinishedRace{.PlayerStats = ""}.Open(game);
    game.RunFor(1);
    EXPECT_EQ(game.TextOf("Banners"), "1st place");
    game.Tap("PostGame/Continue");
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::MainMenu));
}

TEST_F(RaceResults, OnePressHurriesAndTheNextLeaves) {
    for (const Key key : {Key::Enter, Key::Escape}) {
        FinishedRace().Open(game);
        game.RunFor(0.3);
        EXPECT_FALSE(Sees("PawTokens/Card"));
        Press(key);
        EXPECT_TRUE(Sees("PawTokens/Card"));
        // The scene has to outlast this wait, which shows that the first press only hurried the
        // sequence and didn't also leave.
        game.RunFor(0.6);
        EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::PostGame));
        Press(key);
        EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::MainMenu));
    }
}

TEST(ResultsSequence, AlwaysReachesItsButton) {
    for (const std::string& name : Previews::GetNames()) {
        if (!name.starts_with("Results/")) continue;
        TestGame game;
        Previews::Find(name).Open(game);
        // A preview added under this prefix is tested without a change here, but its button has to
        // work after 5 seconds.
        game.RunFor(name == "Results/Busiest" ? 8 : 5);
        game.Tap("PostGame/Continue");
        EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::MainMenu)) << name;
    }
}

TEST_F(RaceResults, ThePartyLearnsTheNewTrophiesAndThatThePlayerIsNotReady) {
    FakeServers& servers = FinishedRace().Prepare();
    PartyModule::Card own = FakeServers::CardOf(FakeServers::PlayerId, "Tansy");
    // Starts as ready, so the false expected below has to come from opening the results.
    own.set_readytoplay(true);
    servers.PutInParty({FakeServers::CardOf("bramble", "bramble"), own});
    FinishedRace::Show(game);
    PartyModule::Instance().Update();
    const PartyModule::Card& sent = servers.SentToParty.back().setplayerlobbystate().lobbystate();
    EXPECT_EQ(std::tuple(sent.readytoplay(), sent.trophies(), sent.animalstate().trophies()),
              std::tuple(false, 55, 55));
}

// A team is timed by its slower member. With places 2, 3, 1, 4 Tansy and bramble finish at 43.70,
// the time of third place, and beat Juniper and Pip at 44.93, although Juniper came first. The
// rows name the faster member first, while the podium keeps its own order. With three racers there
// are no teams, and each gets a row.
TEST(DuosResults, TheTeamOfTheLastRacerLoses) {
    const struct {
        std::vector<int> places;
        const char *banner, *rows, *winners;
    } cases[] = {
        {{2, 3, 1, 4},
         "You win!\n2nd and 3rd place",
         "1.\nTansy & bramble\n43.70\n2.\nJuniper & Pip\n44.93",
         "bramble & Tansy"},
        {{4, 1, 2, 3},
         "So close!\n1st and 4th place",
         "1.\nJuniper & Pip\n43.70\n2.\nbramble & Tansy\n44.93",
         "Juniper & Pip"},
        {{2, 1, 3}, "1st and 2nd place", "1.\nbramble\n41.23\n2.\nTansy\n42.47\n3.\nJuniper\n43.70", nullptr},
    };
    for (const auto& [places, banner, rows, winners] : cases) {
        TestGame game;
        DuosRace(places).Open(game);
        game.RunFor(6);
        EXPECT_EQ(game.TextOf("Banners"), banner);
        EXPECT_EQ(game.TextOf("Leaderboard/Rows"), rows);
        // These races have no team message, so the team isn't premade and the panel invites a
        // friend instead.
        EXPECT_THAT(game.TextOf("Gains/Medals"), HasSubstr("Bring a friend"));
        EXPECT_EQ(game.Find("Podium/Teams")->IsActive(), winners != nullptr);
        // Without teams there is no text to compare, and a null pointer must not reach the
        // comparison with a string.
        if (!winners) continue;
        EXPECT_EQ(game.TextOf("Winners/Names"), winners);
    }
}

TEST_F(RaceResults, AfterDuosStrangersCanBecomeFriends) {
    FakeServers& servers = DuosRace({2, 3, 1, 4}).Open(game);
    game.RunFor(6);
    EXPECT_FALSE(Sees("Winners/Right/AddFriend") || Sees("Losers/Right/AddFriend"));  // the player, and the bot
    game.Tap("Winners/Left/AddFriend");
    EXPECT_EQ(servers.Last<FriendRequest>().PlayerId, "bramble");
    servers.Answer<FriendRequest>(0);
    EXPECT_FALSE(Sees("Winners/Left/AddFriend"));
    EXPECT_TRUE(Sees("Losers/Left/AddFriend"));
}

TEST_F(RaceResults, TheUsualTimesStandBelowThePlayersOwn) {
    FinishedRace().Open(game);
    game.RunFor(6);
    game.Tap("Leaderboard/Expand");
    // Expanding leaves only the player's row and puts the usual times below it, among them 47250
    // milliseconds as 47.25. A second tap brings the others back.
    EXPECT_EQ(game.TextOf("Leaderboard/Rows"), "1.\nTansy\n41.23");
    EXPECT_THAT(game.TextOf("Leaderboard/Usual"), HasSubstr("47.25"));
    game.Tap("Leaderboard/Expand");
    EXPECT_THAT(game.TextOf("Leaderboard/Rows"), HasSubstr("Juniper"));
}

TEST_F(RaceResults, ATeamsPlateShowsItsMedalsFromBeforeTheRace) {
    // The numbers below belong to this preview, so a change to it has to be carried over here.
    ShowPreview("Results/Busiest", game);
    EXPECT_THAT(game.TextOf("Losers/TeamNameplate"), HasSubstr("515"));
    EXPECT_THAT(game.TextOf("Gains/Medals"), HasSubstr("512"));
    EXPECT_EQ(game.TextOf("Experience/Doublers"), "84");
    EXPECT_THAT(game.TextOf("PawTokens/Card"), HasSubstr("+160"));
    game.Tap("PawTokens/Card");
    game.RunFor(2);
    EXPECT_THAT(game.TextOf("PawTokens/Receipt"), HasSubstr("Doubled (130 left)\n+20"));
}

TEST_F(RaceResults, ATeamMessageWithoutPatchesLeavesMedalsAndRank) {
    FinishedRace race = DuosRace({1, 2, 3, 4});
    // Enough to make the team premade, but without a patch for medals or rank: those stay at 90
    // and 3 while the win is still counted.
    race.TeamStats = "podiumPosition: 1";
    race.Prepare();
    const Team& team = *Storage::Teams->AddNewTeam({FakeServers::PlayerId, "bramble"}, 90, 3, 90, 0, 0);
    FinishedRace::Show(game);
    game.RunFor(6);
    EXPECT_EQ(std::tie(team.Medals, team.Rank, team.Wins), std::tuple(90, 3, 1));
    EXPECT_THAT(game.TextOf("Gains/Medals"), HasSubstr("90"));
}

TEST_F(RaceResults, APlaceBeyondThePodiumIsOnlyListed) {
    // The places have a gap: nobody is fourth, so that slot stays away, and the bot is third.
    FinishedRace{.Places = {5, 1, 2, 3}}.Open(game);
    game.RunFor(6);
    EXPECT_EQ(game.TextOf("Banners"), "5th place");
    EXPECT_FALSE(Sees("Dash/Fourth/Slot"));
    game.Tap("Dash/Third/Touch");  // the bot
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::PlayerProfile));
}

TEST_F(RaceResults, ANewRankIsCelebratedAndThenItsCoinsFly) {
    OpenWithNewRank(Items::Coins);
    for (int tenth = 0; tenth < 40; ++tenth) {  // a hurried player sees the new rank all the same
        // The presses stop once the new rank's name is shown, because the next one closes the
        // screen, as it does after the loop.
        if (SceneManager::IsSceneLoaded(Scene::RankUp) && game.TextOf("RankUp/RankName") != "Acorn") Press(Key::Enter);
        game.RunFor(0.1);
    }
    EXPECT_EQ(game.TextOf("RankUp/RankName"), "Acorn");
    EXPECT_FALSE(Sees("Experience/Card"));
    Press(Key::Enter);
    // The 40 coins are added to the shown amount only after the celebration closes: 250 + 40 =
    // 290.
    EXPECT_EQ(game.TextOf("Currencies"), "250");
    game.RunFor(6);
    EXPECT_EQ(game.TextOf("Currencies"), "290");
    EXPECT_TRUE(Sees("PostGame/Continue"));
}

TEST_F(RaceResults, TheSequenceRestsWhileARanksChestIsOpened) {
    const auto rewardScreen = ConnectRewardsToAnswers();
    FakeServers& servers = OpenWithNewRank(13001);
    game.RunFor(4);
    game.Tap("RankUp/Great");
    game.RunFor(2);
    FindComponent<SummaryView>()->PauseForAnimalRankedUp();  // a second call starts no second sequence
    game.Tap("AnimalRankedUp/Claim");
    // Claims again straight after the tap; the count of one request below shows that the chest
    // isn't asked for twice.
    FindComponent<AnimalRankedUp>()->ClaimAndClose();
    game.RunFor(3);
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::ItemReward));
    ASSERT_EQ(servers.Sent<ApplyProductRequest>().size(), 1u);
    EXPECT_FALSE(Sees("Experience/Card"));

    servers.Answer<ApplyProductRequest>(ApplyProductResponse{{{Items::Coins, 120}}});
    // The limit lets a reward that never finishes fail the test instead of hanging it.
    for (int taps = 0; taps < 20 && !Sees("ItemReward/Done"); ++taps) {
        game.TapAndSettle("ItemReward/Stage");
    }
    EXPECT_EQ(game.TextOf("ItemReward/Tiles"), "+120\nCoins");
    game.TapAndSettle("ItemReward/Done");
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::AnimalRankedUp) || Sees("PawTokens/Card"));
    game.RunFor(4);
    EXPECT_TRUE(Sees("PostGame/Continue"));
}

TEST_F(RaceResults, APanelNeedsItsLastOnboardingStepItsUnlockAndItsParent) {
    // Step and Plain have the same two requirements in opposite order. The last one listed for a
    // view decides, so Step still waits for a username and Plain is shown.
    game.Files["scenes/summary.json"] = R"({"objects": [{"name": "Summary", "components": [
        {"component": "SummaryView", "_showSequence": ["#step", "#road", "#orphan", "#plain"],
         "_onboardingRequirements": [{"View": "#step"}, {"View": "#step", "OnboardingRequirement": "SetUsername"},
                                     {"View": "#plain", "OnboardingRequirement": "SetUsername"}, {"View": "#plain"}],
         "_runnerPassRequirements": [{"View": "#road", "HideIf": "GameModesNotUnlockedYet"}]}],
        "children": [{"name": "Step", "id": "step"}, {"name": "Road", "id": "road"}, {"name": "Plain", "id": "plain"},
                     {"active": false, "children": [{"name": "Orphan", "id": "orphan"}]}]}]})";
    game.Open("Summary");
    game.RunFor(0.8);
    EXPECT_TRUE(Sees("Plain"));
    // Asks for the object's own flag, because under an inactive parent Sees would be false either
    // way. Plain comes later in the sequence and is already visible, so Orphan was passed over;
    // skipping the sequence does switch it on.
    EXPECT_FALSE(game.Find("Orphan")->IsActiveSelf());
    FindComponent<SummaryView>()->SkipSequence();
    EXPECT_TRUE(game.Find("Orphan")->IsActiveSelf());
    EXPECT_FALSE(Sees("Step") || Sees("Road"));
}

TEST(RaceFigures, TimesReadAsSecondsAndAtMost99Hundredths) {
    // At 30 frames a second 1881 frames are 62.7 seconds, shown as 1:02.70. Frame 0 means no time.
    for (const auto& [frame, text] :
         {std::pair{0, "--:--"}, {1, "0.03"}, {1731, "57.70"}, {1881, "1:02.70"}, {2265, "1:15.50"}})
        EXPECT_EQ(FormatFrameToTime(frame), text);
    // Hundredths are cut off, not rounded: 1996 milliseconds read 1.99, not 2.00.
    for (const auto& [millis, text] : {std::pair{-5, "--:--"}, {1200, "1.20"}, {1996, "1.99"}})
        EXPECT_EQ(MillisToTime(millis), text);
}

TEST(RaceFigures, ATimeOnABorderIsInTheBetterBracket) {
    using enum PercentileRank;
    // Frame 36 is exactly 1200 milliseconds and still Top1, 37 is 1233 and within 1300, 48 is
    // exactly 1600, and 49 is past them all.
    for (const auto& [frame, bracket] : {std::pair{0, None}, {36, Top1}, {37, Top10}, {48, Top50}, {49, None}})
        EXPECT_EQ(GetPercentileBracket(frame, {1600, 1200, 1300}), bracket) << frame;
    EXPECT_EQ(GetPercentileBracket(1, {}), None);

    const TestGame game;
    // The same 36 frames that were Top1 above get no bracket from made-up statistics.
    EXPECT_EQ(GetPercentileBracket({ProgressionStats::Create(), Qelm::QelmTheme::Forest, {{.Frame = 36}}}), None);
}

}  // namespace
}  // namespace Vantrell::Game
