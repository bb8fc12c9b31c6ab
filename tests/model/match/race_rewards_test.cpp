/*
 * Checks how the server's messages after a race change the player's stored state. A test puts
 * messages into the session data in Storage and calls ApplyRaceRewards, which takes them from
 * there, writes to the account, animals, inventory, season and teams, and returns the figures to
 * show. The fixture sets up a known player first, so the expected numbers follow from that start
 * and the message.
 */
#include "model/match/race_rewards.h"

#include <gmock/gmock.h>
#include <google/protobuf/text_format.h>

#include "model/account/player_account.h"
#include "model/account/progression.h"
#include "model/account/statistics.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/match/game_session_data.h"
#include "model/match/teams_state.h"
#include "model/season/battle_pass_state.h"
#include "model/season/game_mode_storage.h"
#include "support/fresh_model.h"

namespace Vantrell::Game {
namespace {

using testing::ElementsAre;

// Starts with a player at level 4 with 90 experience, an animal with default state and 9 of item
// 202. The config makes rank 2 the elite rank and a level 100 experience long.
class RaceRewards : public testing::Test {
protected:
    RaceRewards() {
        model.Configure("Static/gameConfig", R"({"PawTokensBufferBumpIntervalInMin": 2,
            "Ranks": [{"Name": "wood", "Id": 1}, {"Name": "elite", "Id": 2}]})");
        model.Configure("Dynamic/awards",
                        R"({"MaxAccountLevel": 9, "experienceConfig": {"baseExperiencePerLevel": 100}})");
        model.Configure("Dynamic/storeConfig", *DataFiles::Default().Read("Config/Dynamic/storeConfig.json"));
        // Writes each earning down as one line, so that a test can compare amounts and reasons
        // together.
        model.Hooks.LogCurrencyEarn = [&](auto... parts) { earned.push_back(Format("{0} {1}: {2}, {3}", parts...)); };
        Storage::Account->SetPlayerId("ann");
        Storage::Account->SetLevel(4);
        Storage::Account->SetExperience(90);
        Storage::Animals->Set(1000, {Qelm::AnimalState()});
        Storage::Inventory->SetItem(202, 9);
    }

    // Replaces whatever message was there, so nothing of an earlier one is left when a test
    // applies a second. ASSERT_TRUE leaves the function with a plain return and so needs a void
    // one, which Apply is not.
    template <class Message>
    static void Receive(std::optional<Message>& message, const std::string& text) {
        ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(text, &message.emplace()));
    }
    static ProgressionStats Apply(const std::string& playerStats) {
        Receive(Storage::GameSessionData->PlayerResultProgression, playerStats);
        return ApplyRaceRewards();
    }

    FreshModel model;
    std::vector<std::string> earned;
};

TEST_F(RaceRewards, TheServersValuesBecomeThePlayers) {
    const ProgressionStats figures = Apply(R"(
        trophiesRewards [{source: 4 trophies: 10}, {trophies: 25}, {trophies: 5}]
        animalRankPatch {rankDiff: 1 rankProduct: 2}
        playerLevelPatch {levelDiff: 1 levelProduct: 5} playerExperiencePatch {experienceProduct: 10}
        animalExperienceState {experienceProduct: 70 experienceDiff: 30 experienceDoublerProduct: 3}
        pawTokenState {buffer: 40 doubler: 2 timer: 1000}
        pawTokenRewards [{total: 20 fromDoubler: 4}, {total: 7 fromDoubler: 3}, {source: 7 total: 5}]
        itemsRewards [{source: 2 items [{itemId: 101 amount: 1}, {itemId: 101 amount: 50}, {itemId: 99999 amount: 1}]},
                      {source: 2 items {itemId: 102 amount: 1}}]
        battlePassPatch {battlePassId: 3 progressionDiff: 25 progressionProduct: 125}
        elitesPointsRewards [{elitesPoints: 2147483647}, {source: 3 elitesPoints: 1}]
        finishTimePercentiles {percentile: 10 timeInMillis: 56000})");

    // The three trophy rewards add up, 10 + 25 + 5, but the placement figure below takes the first
    // entry without a source, 25, and not the 30 of both.
    EXPECT_EQ(Storage::Animals->GetTrophies(1000), 40);
    EXPECT_EQ(figures.Trophies.Placement, 25);
    EXPECT_TRUE(figures.Trophies.FirstTimeEliteRankUp);
    EXPECT_EQ(Storage::Account->Level(), 5);
    // From 90 of 100 at level 4 to 10 at level 5 is 10 + 10.
    EXPECT_EQ(figures.Level.XpDelta, 20);
    // The counts are the server's final values, not additions: 202 goes from 9 to 2. Of item 101,
    // listed twice in one reward, the later 50 stays. The second reward of source 2 is passed
    // over, hence no 102, and the unknown 99999 is not stored.
    for (const auto& [item, count] : ItemCounts{{8000, 70}, {212, 3}, {202, 2}, {101, 50}, {102, 0}, {99999, 0}}) {
        EXPECT_EQ(Storage::Inventory->GetItemCount(item), count) << item;
    }
    // The timer of 1000 ms plus the configured two minutes, 120,000 ms.
    EXPECT_EQ(Storage::Progression->PawTokenTimer(), 121'000);
    // The 20 of the first reward without the 4 that came from the doubler.
    EXPECT_EQ(Storage::Progression->LastGamePawTokensPlacementTokens, 16);
    // Both ways of counting agree: 4 + 3 in the rewards, and 9 less the 2 that are left.
    EXPECT_EQ(figures.Bonus.DoublersConsumed, 7);
    EXPECT_EQ(Storage::BattlePass->GetBattlePassProgression(3, false)->GetTotalProgress(), 125);
    // The sum of both rewards would be one above the range of an int, so it stops at the limit.
    EXPECT_EQ(Storage::GameModeStorage->ElitesPlayerCycleState.ElitesPoints, INT32_MAX);
    EXPECT_EQ(figures.Percentiles.Top10PercentileMillis, 56000);
    EXPECT_THAT(earned,
                ElementsAre("coins 50: Animal Rank Up, Animal Rank 2", "pawtoken 20: Game Reward, Podium Placement",
                            "pawtoken 5: Quest Completed, Quest Completed"));

    // The same patch once more is no longer the first rise to elite.
    EXPECT_FALSE(Apply("animalRankPatch {rankDiff: 1 rankProduct: 2}").Trophies.FirstTimeEliteRankUp);
}

// The patch names a rank but no difference, and so must not move the animal's rank. The parts that
// are missing must not be read as zeros, or the experience and the doublers would be lost.
TEST_F(RaceRewards, WhatIsAbsentChangesNothing) {
    EXPECT_EQ(Apply("animalRankPatch {rankProduct: 2}").Level.XpDelta, 0);
    EXPECT_EQ(Storage::Account->Experience(), 90);
    EXPECT_EQ(Storage::Animals->GetCurrent().rank, 0);
    EXPECT_EQ(Storage::Inventory->GetItemCount(202), 9);
}

// The first active quest has two objectives, the second has no entry at all. Indices that are
// negative, past the end or lead to the missing entry have to be skipped without stopping the
// patches after them: objective 1 gets 3 and, from the last patch, 4.
TEST_F(RaceRewards, OnlyQuestsThatExistMoveOn) {
    const auto entry = std::make_shared<Qelm::BpQuestEntry>();
    entry->quests.resize(2);
    Storage::BattlePass->Quests.Add({entry, {}});
    Storage::BattlePass->Quests.Add({});
    Apply(R"(questProgressionPatches [{objectiveIndex: 1 progressionDelta: 3}, {objectiveIndex: 2 progressionDelta: 1},
        {objectiveIndex: -1}, {activeQuestIndex: 1}, {activeQuestIndex: 2}, {activeQuestIndex: -1},
        {objectiveIndex: 1 progressionDelta: 4}])");
    EXPECT_EQ(entry->quests[0].progression, 0);
    EXPECT_EQ(entry->quests[1].progression, 7);
}

TEST_F(RaceRewards, ARaceThatIsPaidInTheNextSeasonMovesNoQuestOfTheLast) {
    model.Configure("Dynamic/BattlePass/spring", R"({"id": 3, "startTime": "2020-01-01T00:00:00Z",
                                                     "endTime": "2099-01-01T00:00:00Z", "track": {"0": {}}})");
    Storage::BattlePass->SetActiveBattlePass();
    const auto entry = std::make_shared<Qelm::BpQuestEntry>();
    entry->quests.resize(1);
    Storage::BattlePass->Quests.Add({entry, {}});
    // Season 3 is active. A patch that belongs to season 4 leaves the quest at 0, and the one for
    // season 3 then adds its 2.
    for (const auto& [season, progress] : {std::pair(4, 0), {3, 2}}) {
        Apply(Format("battlePassPatch {{battlePassId: {0}}} questProgressionPatches {{progressionDelta: 2}}", season));
        EXPECT_EQ(entry->quests[0].progression, progress);
    }
}

// Players who were merely put together see the medals of the race, but their team's record stays
// as the lobby gave it.
TEST_F(RaceRewards, OnlyATeamThatCameTogetherKeepsItsMedals) {
    model.Log.Allow({"No results message"});
    GameSessionData& race = *Storage::GameSessionData;
    Receive(race.LobbyState, R"(players [{playerId: "x"}, {playerId: "y"}, {playerId: "ben"}, {playerId: "ann"}]
        teams [{playerA_Id: "x" playerB_Id: "y" medals: 8}, {playerA_Id: "ann" playerB_Id: "ben" medals: 30}])");
    Receive(race.TeamResultProgression, "podiumPosition: 1 medalsPatch {medalsDiff: 12 medalsProduct: 42}");
    // The 42 after the race less the 12 won. No player result was received, which is logged but
    // does not keep the team's result from being used.
    EXPECT_EQ(ApplyRaceRewards().Medals->PreviousMedals, 30);
    EXPECT_THAT(model.Log.Lines(), testing::Contains(testing::HasSubstr("No results message!")));
    // The reference is used again after the next call, so applying rewards has to change this team
    // in place. The names are in another order than in the lobby.
    const Team& team = *Storage::Teams->GetTeam({"ann", "ben"});
    EXPECT_EQ(std::tie(team.Medals, team.Wins), std::tuple(30, 0));

    // Now the same message counts: the medals become 42, which is also the best so far, and the
    // first place on the podium is a win.
    race.Playing2V2AsPremadeTeam = true;
    ApplyRaceRewards();
    EXPECT_EQ(std::tie(team.Medals, team.BestMedals, team.Wins, team.Losses), std::tuple(42, 42, 1, 0));
    EXPECT_EQ(Storage::Statistics->BestMedalsCached, 42);
    EXPECT_EQ(Storage::Teams->GetTeam({"x", "y"})->Medals, 8);
}

}  // namespace
}  // namespace Vantrell::Game
