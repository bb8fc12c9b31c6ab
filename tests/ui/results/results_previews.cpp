/*
 * Lists previews of the results after a race and of the screens about ranks, each a name with a
 * function that brings a TestGame into the state to be seen. A results entry describes its race in
 * a FinishedRace, whose PlayerStats and TeamStats are message text. It then opens the race in one
 * go, or calls Prepare, changes Storage and calls the static Show. That order matters, as changes
 * to what Prepare has stored must be made before the screen opens. Rank entries pass their numbers
 * as arguments, either on top of a finished race or straight to a Load function.
 */
#include "../pass/open_quests.h"
#include "finished_race.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/social/friends_state.h"
#include "support/screens/previews.h"
#include "ui/results/ranks/rank_rewards.h"
#include "ui/results/ranks/ranking_reset.h"
#include "widgets/screens/screen_arguments.h"

namespace Vantrell::Game {

namespace {

// Used as the third value of many entries and, in Results/Unfolded, as the time to run before the
// first tap, so both must stay in the same unit.
constexpr double WholeSequence = 7;

// Takes the race by value, so the patches appended here don't reach the caller's object. The quest
// days are opened between Prepare and Show, so that they are in place when the screen appears.
void OpenWithQuests(TestGame& game, FinishedRace race) {
    // Appended rather than assigned, which keeps the stats the race already has. The text is
    // joined without a separator, so the earlier text must end where a new field may begin, as it
    // does after the closing bracket in OpenBusiestResults.
    race.PlayerStats += R"(questProgressionPatches [{progressionDelta: 1},
        {questId: "4" activeQuestIndex: 4 objectiveIndex: 1 progressionDelta: 2}])";
    race.Prepare();
    OpenQuestDays({{0, {2}}, {1, {1, 0}}, {4, {1, 1}}});
    FinishedRace::Show(game);
}

void OpenBusiestResults(TestGame& game) {
    FinishedRace race = DuosRace({1, 4, 2, 3});
    race.Theme = Qelm::QelmTheme::Candy;
    race.Names = {"Tansy", "WWWWWWWWWWWWWWWW", "Marmalade Marvel", "Sir Hops-a-Lot"};
    race.Trophies = 12400;
    // Assigning drops the stats that DuosRace has set; OpenWithQuests appends the quest patches
    // later. Rewards of one kind are split by source: the trophies come to -10 + 1 = -9 and the
    // tokens to 45 + 15 + 100 = 160.
    race.PlayerStats = R"(
        playerLevelPatch {levelDiff: 1 levelProduct: 2} playerExperiencePatch {experienceProduct: 4}
        trophiesRewards [{trophies: -10}, {source: PLAYER_FINISH_TIME_PERCENTILE trophies: 1}]
        pawTokenRewards [{total: 45 fromDoubler: 20}, {source: PLAYER_LEVEL_UP total: 15},
                         {source: PLAYER_QUEST_COMPLETED total: 100}]
        pawTokenState {doubler: 130}
        animalExperienceState {experienceProduct: 40 experienceDiff: 32 experienceDoublerProduct: 84
                               experienceDoublerDiff: -16}
        finishTimePercentiles [{percentile: 50 timeInMillis: 47250}])";
    // The two medal rewards add up to the patch: -4 + 1 = -3, which is medalsDiff. Change them
    // together.
    race.TeamStats = R"(podiumPosition: 2 medalRewards [{medals: -4}, {source: PLAYER_FINISH_TIME_PERCENTILE medals: 1}]
        medalsPatch {medalsDiff: -3 medalsProduct: 512} teamRankPatch {rankProduct: 8})";
    OpenWithQuests(game, race);
}

// Opens an ordinary finished race first, so that the rank-up comes on top of the results. The
// arguments are a copy, which lets the animal's name be filled in here while callers give just
// ranks and flags.
void OpenRankUp(TestGame& game, RankUpArguments rankUp) {
    FinishedRace().Open(game);
    rankUp.AnimalName = "PRODUCTS/1000";
    OpenScreen(rankUp);
}

// The two callers differ in trophyCompensation alone, 120 or 0; animals, teams and medals are the
// same for both.
void OpenReset(int trophyCompensation) {
    SignIn();
    // The animals are not sorted by trophies, 40 standing before 212, so an order seen on the
    // screen is not that of this list. The time left is in seconds: 14 days of 86400.
    RankingReset::Load({.NewLegendaryTrophies = 345,
                        .NewLegendaryMedals = 130,
                        .ResetTrophiesAnimals = {{1003, 40}, {1000, 212}, {1006, 85}, {1009, 8}, {1001, 5}},
                        .DuosResetTeams = {{"Bramble", 11003, 110}, {"Marmalade Marvel", 11006, 20}},
                        .TrophyCompensation = trophyCompensation,
                        .MedalCompensation = 60,
                        .TimeUntilNextCycle = 14 * 86400});
}

const Previews resultsPreviews{
    {"Results/Arriving", [](TestGame& game) { FinishedRace().Open(game); }, 0.8},
    {"Results/Won", [](TestGame& game) { FinishedRace().Open(game); }, WholeSequence},
    {"Results/Quests", [](TestGame& game) { OpenWithQuests(game, {}); }, WholeSequence},
    {"Results/Dressed",
     [](TestGame& game) {
         using Slot = Qelm::OutfitIndex;
         // The race is a temporary that is gone after this statement. That works because Prepare
         // leaves its outcome in Storage and Show needs nothing but the game.
         FinishedRace{.Outfit = {{Slot::Head, 3003}, {Slot::PodiumEffect, 34002}, {Slot::WinAnimation, 37002}}}
             .Prepare();
         Storage::Friends->Friends.Add(std::make_shared<Friend>(Friend{.PlayerId = "bramble"}));
         FinishedRace::Show(game);
     },
     WholeSequence},
    {"Results/CoinsOfARank",
     [](TestGame& game) {
         FinishedRace race{.Trophies = 25};
         // The rank patch and the item reward name the same occasion, a rise to rank 2 that brings
         // 40 of item 101.
         race.PlayerStats += R"(animalRankPatch {rankDiff: 1 rankProduct: 2}
             itemsRewards {source: PLAYER_ANIMAL_RANK_UP items {itemId: 101 amount: 40}})";
         race.Open(game);
         // The button of the rank-up has to be there before it can be tapped. The 0.9 of this
         // entry counts from after the tap.
         game.RunFor(3);
         game.Tap("RankUp/Great");
     },
     0.9},
    {"Results/NewPlayer",
     [](TestGame& game) {
         FinishedRace{.Theme = Qelm::QelmTheme::Candy, .Places = {3, 1, 4, 2}, .Trophies = 0, .HasPass = false}.Open(
             game);
     },
     WholeSequence},
    {"Results/Night",
     [](TestGame& game) {
         FinishedRace{.Theme = Qelm::QelmTheme::Cloudy, .Places = {1, 3, 2, 4}, .Look = "Heights"}.Open(game);
     },
     WholeSequence},
    {"Results/Unfolded",
     [](TestGame& game) {
         OpenWithQuests(game, {.Theme = Qelm::QelmTheme::Cloudy, .Places = {4, 2, 1, 3}});
         // The leaderboard is expanded after the whole sequence has run, and the plate is tapped
         // after that.
         game.RunFor(WholeSequence);
         game.Tap("Leaderboard/Expand");
         game.Tap("Dash/First/Plate");
     }},
    {"Results/Elites",
     [](TestGame& game) {
         FinishedRace race{.Mode = Qelm::GameMode::Elites, .Places = {2, 1, 3, 4}, .Trophies = 720};
         race.PlayerStats +=
             "elitesPointsRewards [{elitesPoints: 8}, {source: PLAYER_FINISH_TIME_PERCENTILE elitesPoints: 2}]";
         race.Open(game);
     },
     WholeSequence},
    {"Results/FullyGrown",
     [](TestGame& game) {
         FinishedRace race{.Trophies = 12400};
         // The 15 is the length of "levelProduct: 1", so exactly that text is swapped for the
         // highest level. The stats must contain it: otherwise find returns npos and replace
         // throws std::out_of_range.
         race.PlayerStats.replace(race.PlayerStats.find("levelProduct: 1"), 15,
                                  Format("levelProduct: {0}", Config::Awards().MaxAccountLevel));
         race.Prepare();
         // Set after Prepare and before Show, so that the stored animal is at its highest level
         // when the screen opens.
         Storage::Animals->GetCurrent().level = GameConfiguration::GetMaxLevel();
         FinishedRace::Show(game);
     },
     WholeSequence},
    {"Results/SlowAndUnfinished",
     [](TestGame& game) {
         FinishedRace().Prepare();
         auto& racers = Storage::GameSessionData->Results->RaceResults;
         // The first three racers get frames 1731, 1806 and 1881; the fourth gets 0, which stands
         // for not having finished.
         for (size_t i = 0; i < racers.size(); ++i) racers[i].Frame = i == 3 ? 0 : 1731 + static_cast<int>(i) * 75;
         FinishedRace::Show(game);
     },
     WholeSequence},
    {"Results/DuosWithStranger",
     [](TestGame& game) {
         DuosRace({2, 3, 1, 4}).Open(game);
     },
     WholeSequence},
    {"Results/Busiest", OpenBusiestResults, 10},
    {"Results/Receipt",
     [](TestGame& game) {
         // Waits as long as the Busiest entry runs, 10, before tapping the card of the tokens.
         OpenBusiestResults(game);
         game.RunFor(10);
         game.Tap("PawTokens/Card");
     },
     1.5},
    {"Results/Custom", [](TestGame& game) { FinishedRace{.Mode = Qelm::GameMode::CustomGame}.Open(game); },
     WholeSequence},
    {"Results/Offline",
     [](TestGame& game) {
         FinishedRace{.Places = {2, 1}}.OpenOffline(game);
     }},

    {"Ranks/Up", [](TestGame& game) { OpenRankUp(game, {.OldRank = 3, .NewRank = 4}); }},
    {"Ranks/TeamUp", [](TestGame& game) { OpenRankUp(game, {.OldRank = 7, .NewRank = 8, .IsTeamRankUp = true}); }, 5},
    {"Ranks/Top", [](TestGame& game) { OpenRankUp(game, {.OldRank = 9, .NewRank = 10}); }},
    {"Ranks/TopExplained",
     [](TestGame& game) {
         // The explanation comes after a tap on Next, which needs the rank-up to have run for a
         // while first.
         OpenRankUp(game, {.OldRank = 9, .NewRank = 10, .IsTeamRankUp = true, .ReachedEliteForFirstTime = true});
         game.RunFor(4);
         game.Tap("RankUp/Next");
     }},
    {"Ranks/Reward",
     [](TestGame&) {
         AnimalRankedUp::Load(5, 6, {{101, 500}, {13001, 1}});
     }},
    {"Ranks/TeamReward",
     [](TestGame&) {
         TeamRankedUp::Load(2, 3, {{105, 10}}, 4);
     }},
    {"Ranks/ResetAnimals", [](TestGame&) { OpenReset(120); }, 9},
    {"Ranks/ResetTeams", [](TestGame&) { OpenReset(0); }, 6},
};

}  // namespace

}  // namespace Vantrell::Game
