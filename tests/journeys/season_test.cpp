// A season from the player's side: what races earn, what is claimed and bought with it, and how it ends.
#include <gmock/gmock.h>

#include "app/screens/scene_manager.h"
#include "economy/calendar.h"
#include "journeys/journey.h"
#include "model/account/onboarding_steps.h"
#include "model/account/player_account.h"
#include "model/config/application_config.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/season/battle_pass_state.h"
#include "model/storage.h"
#include "platform/canvas/image.h"
#include "ui/pass/reward_track.h"

namespace Vantrell::Game {

namespace {

// Plays through seasons by moving the game's clock to just before a turning point and letting the
// time run over it. The account is first edited on the server to a known state, and then the
// helpers tap through the screens and compare what is shown with the client's model and the
// server's account. The helpers build on each other: gems, trophies and the open screen are handed
// on from one to the next, so their order in the tests matters. Other tests look at what midnight
// does to a purchase, a video and a loan.
constexpr int gemsOfTheSeason = 400;
constexpr int firstSeason = 5;  // that a new player meets here

// Past the introduction, with the pass open, and one race short of the first quest's goal.
void BeginAsRegular(Journey& game) {
    game.BeginAsNewPlayer();
    // The account is edited before the restart, so that the client starts with this state and the
    // tests can count on exact sums.
    game.EditAccount([](Backend::Player& player) {
        player.Level = 5;
        player.ClaimedRoadSteps = {"season-pass"};
        player.SyncedSettings[SettingsType::Onboarding] = static_cast<int64_t>(OnboardingSettingUtils::GetAll(true));
        player.Inventory[Items::Gems] = gemsOfTheSeason;
        // Two of the three races are already run, so the single race in FinishAQuest brings the
        // quest to 3/3.
        player.Passes[firstSeason].Quests[0] = {2};
    });
    game.StartAgain();
    game.WaitForMainMenu();
}

// Needs the quest standing at 2, as BeginAsRegular leaves it, and ends at the main menu, where
// ClaimATier begins.
void FinishAQuest(Journey& game) {
    game.StartRace();
    game.RunRace();
    game->Tap("Exit/Results");
    game.WaitFor("PostGame/Continue", 30);
    game->RunFor(2);
    EXPECT_THAT(game->TextOf("PostGame/Column/Days"), testing::StartsWith("Run 3 races\n3/3"));
    game->Tap("PostGame/Continue");
    game.WaitForMainMenu();
}

// Has to be the first visit to the pass, since it waits for the introduction. It leaves the pass
// open for the purchases that follow.
void ClaimATier(Journey& game) {
    game.TapWhenThere("MainMenu/Pass");
    game.TapWhenThere("PassIntro/Continue");
    game.TapWhenThere("Pass/QuestsTab");
    game->RunFrames(2);
    EXPECT_THAT(game->TextOf("Pass/Weeks"), testing::HasSubstr("Run 3 races\nDone!"));
    game.TapWhenThere("Pass/RewardsTab");

    const int coins = Storage::Inventory->GetItemCount(Items::Coins);
    // The rows of the list are made at run time, so this one gets a name of its own by which the
    // tap can find it.
    FindComponent<RunnerPassRewardListAdapter>()->FindView(1)->Root->Name = "TierOne";
    // Two taps must claim once: both the screen and the server are to show 150 coins more, not
    // 300.
    game.TapTwice("TierOne/Free");
    game->RunFor(3);
    EXPECT_EQ(game->TextOf("Pass/Currencies/Coins"), ToText(coins + 150));
    EXPECT_EQ(game.Account().Count(Items::Coins), coins + 150);
}

void BuyTheGoldenSideAndATier(Journey& game) {
    game.TapWhenThere("Pass/Unlock");
    game.TapWhenThere("Plain/Buy");
    game.TapTwice("Confirmation/Confirm");
    game->RunFor(2);

    const int progress = game.Account().Passes.at(firstSeason).Progress;
    // Turns the wheel until the button for the next tier comes into sight, at most 20 times. If it
    // never does, the wait below is what fails.
    for (int turns = 0; turns < 20 && !game.Sees("Track/Advance"); ++turns) game->TurnWheel("Pass/Track", -1);
    game.TapWhenThere("Track/Advance");
    game.TapTwice("AdvanceTiers/Pay");
    game->RunFor(2);
    // Two taps on the payment must count once here too: 45 more progress, and 400 - 250 - 35 = 115
    // gems left after both purchases.
    EXPECT_EQ(game.Account().Passes.at(firstSeason).Progress, progress + 45);
    EXPECT_EQ(game.Account().Count(Items::Gems), gemsOfTheSeason - 250 - 35);
    EXPECT_EQ(game->TextOf("Pass/Currencies/Gems"), ToText(gemsOfTheSeason - 250 - 35));
    game->Press(Key::Escape);
}

void ClaimAStepOfTheRoad(Journey& game) {
    // Read before the claim, because the account may hold sparks already. The two taps below may
    // add 80 to them only once.
    const int sparks = game.Account().Count(Items::Sparks);
    game.TapWhenThere("MainMenu/Top/Road");
    game->RunFor(1.5);
    game.TapTwice("warm-up/Card");
    game.WaitUntil("the sparks", [&] { return game->TextOf("RunnersRoad/Sparks") == ToText(sparks + 80); });
    EXPECT_EQ(game.Account().Count(Items::Sparks), sparks + 80);
    game.TapWhenThere("RunnersRoad/BackButton");
}

void ComeBackAt(Journey& game, DateTime time) {
    // The clock is set before the start, so that the game wakes up in the new time. Callers stop
    // some seconds short of an event to have it happen while the game runs.
    game->Clock.Set(time);
    game.StartAgain();
}

// On the last day of an Elites season, a few seconds before its window opens.
void RaceWithTheElites(Journey& game) {
    game.EditAccount([](Backend::Player& player) {
        // SeeTheSeasonEnd counts on these 750 trophies: the season's end takes 150 of them and
        // leaves 600.
        Qelm::AnimalState& animal = player.Animals.at(player.SelectedAnimal);
        animal.trophies = 750;
        animal.rank = 10;
    });
    // This is 9:59:35, which leaves 25 seconds to find the window still closed before it opens at
    // ten.
    ComeBackAt(game, DateTime(2026, 5, 20, 10) - TimeSpan::FromSeconds(25));
    game.WaitForMainMenu();
    game.TapWhenThere("MainMenu/ModeButton");
    game.TapWhenThere("Cards/Elites");  // takes the tokens for the day's track
    game->RunFor(1);
    game.TapWhenThere("Cards/Elites");
    game.TapWhenThere("MainMenu/PlayButton");
    game->RunFrames(5);
    EXPECT_THAT(game->TextOf("FloatMessage"), testing::HasSubstr("closed right now"));

    // Waits up to 30 seconds, longer than the window stays closed, and asks the server only once
    // the screen shows the number.
    const auto shows = [&](int tickets) {
        game.WaitUntil(
            Format("{0} tickets", tickets),
            [&] { return game.Sees("ElitesHub/Tickets") && game->TextOf("ElitesHub/Tickets") == ToText(tickets); }, 30);
        EXPECT_EQ(game.Account().Elites.CurrentElitesTickets, tickets);
    };
    // Makes 5 + 18 = 23 tickets. The race below costs one, so 22 are expected after it.
    constexpr int ticketsOfAWeek = 5 + 6 * 3;
    shows(ticketsOfAWeek);
    game.TapTwice("MainMenu/PlayButton");
    game.WaitUntil(
        "the countdown", [&] { return game->World.Scenes.Find("Countdown") != nullptr; }, 30);
    game.RunRace();
    game.LeaveResults();
    shows(ticketsOfAWeek - 1);
}

// Begins in the hub where RaceWithTheElites ends. The name and the points are looked for together,
// so that another runner's points can't pass for the player's.
void FindOneselfOnTheBoard(Journey& game) {
    const std::string name = Storage::Account->Username(), points = ToText(game.Account().Elites.ElitesPoints);
    EXPECT_THAT(game->TextOf("ElitesHub/Places"), testing::HasSubstr(name + "\n" + points));
    game.TapWhenThere("ElitesHub/Rankings");
    game.WaitUntil("the board", [&] { return game->TextOf("Board").find(name) != std::string::npos; });
    EXPECT_THAT(game->TextOf("Board"), testing::HasSubstr(points));
    game.TapWhenThere("Leaderboards/Info");
    game.TapWhenThere("LeagueInfo/Elites/CloseButton");
    game.TapWhenThere("Leaderboards/BackButton");
}

// Midnight comes while the player is at the menu: one prize for the world's board, and one for the division's.
void TakeTheElitesPrizes(Journey& game) {
    const DateTime midnight(2026, 5, 21, 0);
    game.EditAccount([](Backend::Player& player) { player.Elites.ElitesPoints = 300; });  // a whole week's races
    ComeBackAt(game, midnight - TimeSpan::FromSeconds(15));
    game.WaitForMainMenu();
    std::string read;
    // The texts of both ceremonies are gathered before they are searched, so it doesn't matter
    // which of the two prizes comes first.
    for (int ceremonies = 0; ceremonies < 2; ++ceremonies) {
        game.WaitFor("ElitesEndOfSeason/Continue", 30);
        read += game->TextOf("ElitesEndOfSeason");
        game.TapWhenThere("ElitesEndOfSeason/Continue");
        game->RunFrames(2);
    }
    for (const char* words : {"Elites Week 20", "in the whole world", "in your division"})
        EXPECT_THAT(read, testing::HasSubstr(words));
    game.WaitUntil("other races, until the player joins the new week",
                   [&] { return game->TextOf("MainMenu/ModeButton").find("Quick Race") != std::string::npos; });

    // Taken with both prizes already in it. After another start the ceremony must not come back,
    // and the server must hold neither more coins nor more gems.
    const ItemCounts owned = Storage::Inventory->GetCopy();
    game.StartAgain();
    game.WaitFor("MainMenu/PlayButton");
    game->RunFor(2);
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::ElitesEndOfSeason));
    for (const int item : {Items::Coins, Items::Gems}) EXPECT_EQ(game.Account().Count(item), owned.at(item));
}

// Claims what is left of it, and goes on to the next one.
void LeaveTheSeason(Journey& game) {
    game.TapTwice("SoftRestartRequest/Claim");
    game.SeeRewardsThrough();
    // The copy is made after the rewards and before the restart, so it holds what was just
    // claimed, and the loop at the end proves that none of it is lost.
    const ItemCounts owned = Storage::Inventory->GetCopy();
    game.TapWhenThere("SoftRestartRequest/Restart");
    // The wait below only asks whether the menu's scene is loaded, so the restart first gets some
    // frames to begin.
    game->RunFrames(15);
    game.WaitUntil(
        "the main menu", [] { return SceneManager::IsSceneLoaded(Scene::MainMenu); }, 20);
    for (const auto& [item, count] : owned) EXPECT_EQ(Storage::Inventory->GetItemCount(item), count) << item;
}

void MeetTheSeason(Journey& game, int id, const char* title) {
    game.WaitFor("PassIntro/Continue", 20);
    EXPECT_THAT(game->TextOf("PassIntro"), testing::AllOf(testing::HasSubstr(title), testing::HasSubstr(ToText(id))));
    game.TapWhenThere("PassIntro/Continue");
    game.WaitFor("Pass/RewardsTab");
    EXPECT_THAT(game->TextOf("Pass/Header"), testing::HasSubstr(title));
    // A picture that can't be loaded would leave the texts right, so the season's two images are
    // checked by themselves.
    for (const char* picture : {"Sky/Picture", "Header/Emblem"}) {
        EXPECT_TRUE(game->Find(picture)->GetComponent<Image>()->GetSprite()) << title;
    }
    EXPECT_EQ(Storage::BattlePass->TryGetActiveBattlePass()->Config.id, id);
    // The client has to hold the same season's configuration as the server, not just one with the
    // right id and title.
    EXPECT_EQ(ApplicationConfig::Instance().GetLocalConfigHash(), game.Server->GetWorld().Season.Hash());
    game->Press(Key::Escape);
    game->RunFor(1);
}

// Reads the pass that is active on the client now. Once the next season has begun the same call
// gives another date, so callers keep the old end or ask before they move the clock.
DateTime EndOfSeason() { return Storage::BattlePass->TryGetActiveBattlePass()->Config.endTime; }

// The pass is open in the season's last seconds. The trophies' season ends with it.
void SeeTheSeasonEnd(Journey& game) {
    const DateTime end = EndOfSeason();
    ComeBackAt(game, end - TimeSpan::FromSeconds(25));
    game.WaitForMainMenu();
    game.TapWhenThere("MainMenu/Pass");
    // The end is 25 seconds after the clock was set, so a limit of 30 leaves a little over.
    game.WaitUntil(
        "the season's end", [&] { return game->Clock.UtcNow() > end; }, 30);
    game->Press(Key::Escape);
    LeaveTheSeason(game);
    // This reward hangs on the golden side bought earlier, and it comes with the claim in
    // LeaveTheSeason.
    EXPECT_EQ(Storage::Inventory->GetItemCount(3009), 1) << "the first golden reward";

    game.WaitFor("RankReset/Continue", 20);
    EXPECT_THAT(game->TextOf("RankReset/Trophies"), testing::HasSubstr("150"));
    game.TapWhenThere("RankReset/Continue");
    MeetTheSeason(game, firstSeason + 1, "The Lantern Fair");
    EXPECT_EQ(Storage::Animals->GetCurrent().trophies, 600);
    EXPECT_EQ(game.Account().Passes.at(firstSeason + 1).Progress, 60);
}

// One account goes through all the steps in this order. The quest comes before the claim of a
// tier, the purchases before the golden reward at the end, and the race before the search on the
// board.
TEST(Journey, Season) {
    Journey game;
    BeginAsRegular(game);
    FinishAQuest(game);
    ClaimATier(game);
    BuyTheGoldenSideAndATier(game);
    ClaimAStepOfTheRoad(game);
    RaceWithTheElites(game);
    FindOneselfOnTheBoard(game);
    TakeTheElitesPrizes(game);
    SeeTheSeasonEnd(game);
}

// The player goes golden in the season's last minute, and confirms it after midnight.
TEST(Journey, NothingIsSoldForASeasonThatIsOver) {
    Journey game;
    BeginAsRegular(game);
    const DateTime end = EndOfSeason();
    // The taps up to the confirmation have to fit into these 40 seconds. The wait after them is
    // longer, so that it surely sees the end.
    ComeBackAt(game, end - TimeSpan::FromSeconds(40));
    game.WaitForMainMenu();
    game.TapAlong("MainMenu/Pass", "PassIntro/Continue", "Pass/Unlock", "Plain/Buy");
    game.WaitUntil(
        "the season's end", [&] { return game->Clock.UtcNow() > end; }, 60);
    game.TapWhenThere("Confirmation/Confirm");
    game.WaitFor("SoftRestartRequest/Restart");
    // The refusal must leave all 400 gems, and no pass may have become golden, neither the old
    // season's nor the new one's.
    EXPECT_EQ(game.Account().Count(Items::Gems), gemsOfTheSeason);
    game.TapWhenThere("SoftRestartRequest/Restart");
    game.WaitForMainMenu();
    for (const auto& [id, pass] : game.Account().Passes) EXPECT_FALSE(pass.IsPremium) << id;
}

// A video is begun before midnight and collected after, and another one the day after, without a visit to the shop.
TEST(Journey, TheMenusVideosGoOnAtMidnight) {
    Journey game;
    BeginAsRegular(game);
    const int doublers = game.Account().Count(Items::PawTokenDoubler);
    const DateTime midnight(2026, 5, 15);
    ComeBackAt(game, midnight - TimeSpan::FromSeconds(20));
    game.WaitForMainMenu();
    for (const int day : {1, 2}) {
        // On the first day this waits from 23:59:40 until 23:59:58. On the second the clock is
        // long past that, and the wait is over at once.
        game.WaitUntil(
            "midnight", [&] { return game->Clock.UtcNow() > midnight - TimeSpan::FromSeconds(2); }, 30);
        game.TapWhenThere("MainMenu/DailyOffer");
        game.TapWhenThere("HouseVideo/Collect");
        game->RunFor(3);
        // Measured from the count at the beginning: 30 more after the first video, and 60 after
        // the second.
        EXPECT_EQ(game.Account().Count(Items::PawTokenDoubler), doublers + day * 30);
        game->Clock.Set(midnight + TimeSpan::FromDays(1));
        game->RunFor(31);  // the client looks for a new day twice a minute
    }
}

// The menu stands open while the week ends for which the chosen animal was on loan.
TEST(Journey, ALoansEndIsToldBeforeTheRace) {
    Journey game;
    game.BeginAsNewPlayer();
    // The guest comes from the server's own rules, so the test doesn't depend on which animal is
    // on loan first.
    const int guest = Economy::AnimalsOnLoan(game.Server->GetWorld().EconomyRules()).front();
    game.EditAccount([&](Backend::Player& player) {
        Journey::MakeRegular(player, 12);
        player.SelectedAnimal = guest;
    });
    ComeBackAt(game, DateTime(2026, 5, 18) - TimeSpan::FromSeconds(25));
    game.WaitForMainMenu();
    Storage::Animals->SetAnimal(guest);
    // Five seconds more than are left, so the loan ends with the menu open and without another
    // start.
    game->RunFor(30);
    game.TapWhenThere("MainMenu/PlayButton");
    game.WaitFor("ModalDialogue/AcceptButton");
    EXPECT_THAT(game->TextOf("ModalDialogue"), testing::HasSubstr("The loan is over"));
    game.TapWhenThere("ModalDialogue/AcceptButton");
    game->Settle();
    game.StartRace();
    // Once the loan is over the race is run with animal 1000, and it is the server's account that
    // has to say so.
    EXPECT_EQ(game.Account().SelectedAnimal, 1000);
}

TEST(Journey, SeasonsFollowEachOther) {
    Journey game;
    BeginAsRegular(game);
    game.EditAccount([](Backend::Player& player) { player.Animals.at(player.SelectedAnimal).trophies = 750; });
    game.TapWhenThere("MainMenu/Pass");
    MeetTheSeason(game, firstSeason, "The Great Orchard Run");

    const char* const titles[] = {"The Lantern Fair", "The High Tide Regatta", "The Kite Festival"};
    for (int later = 1; later <= 3; ++later) {
        // Gives the ending season something to claim. In the first round this is pass 5 + 1 - 1 =
        // 5, and the one met afterwards is 6, with the first of the titles.
        game.EditAccount([&](Backend::Player& player) { player.Passes[firstSeason + later - 1].Progress = 200; });
        // The end is read before the clock moves, so each round starts from the season that is
        // still active.
        ComeBackAt(game, EndOfSeason() + TimeSpan::FromHours(later));
        game.WaitFor("SoftRestartRequest/Claim", 20);
        // Starting again with the window open must not lose the claim: LeaveTheSeason has to find
        // it once more.
        if (later == 1) game.StartAgain();
        LeaveTheSeason(game);
        if (later == 1) {  // neither that nor the restart swallows the news of what the season took from the trophies
            game.WaitFor("RankReset/Continue", 20);
            EXPECT_THAT(game->TextOf("RankReset/Trophies"), testing::HasSubstr("150"));
            game.TapWhenThere("RankReset/Continue");
        }
        MeetTheSeason(game, firstSeason + later, titles[later - 1]);
    }

    // After half a year there is one window for the old season, and then the one in force.
    game.EditAccount([&](Backend::Player& player) { player.Passes[firstSeason + 3].Progress = 200; });
    ComeBackAt(game, EndOfSeason() + TimeSpan::FromDays(180));
    game.WaitFor("SoftRestartRequest/Claim", 20);
    LeaveTheSeason(game);
    game.WaitForMainMenu();
    // The way leads from season 8 straight to 15, and the seasons in between, in which nothing was
    // played, open no window of their own.
    EXPECT_EQ(Storage::BattlePass->TryGetActiveBattlePass()->Config.id, firstSeason + 10);
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::SoftRestartRequest));
}

}  // namespace

}  // namespace Vantrell::Game
