/*
 * Tests who may play Elites, how its tickets are counted, and how map pools are chosen, counted
 * and filled. The Elites tests share a fixture that configures the mode and gives direct access to
 * its stored state, which they set by hand before asking ElitesUtils for a verdict. The map pool
 * tests hand over whole lists of pools and read back what the status object makes of them, with
 * time moved by the model's clock.
 */
#include <gmock/gmock.h>

#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/season/game_mode_storage.h"
#include "model/season/map_pool_status.h"
#include "model/social/party.h"
#include "simulation/config/qelm_config.h"
#include "support/small_economy.h"

namespace Vantrell::Game {

namespace {

using Qelm::GameMode;

class Elites : public testing::Test, public SmallEconomy {
protected:
    Elites() {
        Configure("Dynamic/awards", R"({"gameModeConfigs": {"elitesConfig":
            {"numberOfPlayWindows": 7, "dayOneTicketReward": 3, "normalTicketReward": 2}}})");
    }
    // Bases are constructed before members, so SmallEconomy is in place by the time this reference
    // is bound.
    GameModeStorage& elites = *Storage::GameModeStorage;
};

TEST_F(Elites, TellTheFirstThingThatKeepsThePlayerOut) {
    Party party("", "", {}, GameMode::QuickPlay);
    std::string told;
    Hooks.ShowFloatMessage = [&](std::string_view term) { told = term; };
    Hooks.CurrentParty = [&] { return &party; };
    // Seven closed windows equal the configured numberOfPlayWindows, so the season counts as over
    // until an obstacle below sets this back to 6.
    elites.ElitesCycleTimeData.NumberOfWindowsClosed = 7;
    // The order of the rows is the order of the checks. Each row names the refusal expected while
    // its obstacle stands, and its function removes just that one, so the next row's reason must
    // surface.
    const std::pair<std::string, std::function<void()>> obstacles[] = {
        {"TOO_MANY_PLAYERS", [&] { Hooks.CurrentParty = [] { return nullptr; }; }},
        {"SEASON_ENDED", [&] { elites.ElitesCycleTimeData.NumberOfWindowsClosed = 6; }},
        {"WINDOW_INACTIVE",
         [&] { elites.ElitesPlayWindow = ReadJson<Utils::TimeWindow>(R"({"endTimeMillisUtc": 9999999999999})", ""); }},
        {"NOT_ENOUGH_TICKETS", [&] { elites.ElitesPlayerCycleState.CurrentElitesTickets = 1; }},
        {"ONLY_OWNED_ANIMALS", [] { Storage::Inventory->AddItem(1000, 1, false); }},
        {"NOT_ELITE_ANIMAL", [] { Storage::Animals->Set(1000, {ReadJson<Qelm::AnimalState>(R"({"rank": 3})", "")}); }}};
    for (const auto& [reason, remove] : obstacles) {
        EXPECT_FALSE(ElitesUtils::IsEligibleToPlay(true));
        EXPECT_EQ(told, "PRE_GAME/ELITES_" + reason);
        remove();
    }
    EXPECT_TRUE(ElitesUtils::IsEligibleToPlay(true));
}

TEST_F(Elites, MissedTicketsAddUpUntilTheNextCycle) {
    elites.ElitesPlayerCycleState = {1, 5, 40};
    elites.ElitesCycleTimeData = {0, 1000, 4, 12};
    // With four windows closed, the fifth brings the total to 3 + 4 * 2 = 11 tickets; the 5
    // already given leave 6.
    EXPECT_EQ(ElitesUtils::GetNumberOfTicketsToRewardForNextWindow(), 6);
    elites.OnNextCycle();
    // Only the day one reward is due, so the count of tickets already given starts again along
    // with the points.
    EXPECT_EQ(ElitesUtils::GetNumberOfTicketsToRewardForNextWindow(), 3);
    EXPECT_EQ(elites.ElitesPlayerCycleState.ElitesPoints, 0);
    // The new cycle starts where the old one ended, at 1000, and lasts seven windows of one day
    // each, 86'400'000 ms; no window is closed and the cycle number goes from 12 to 13.
    EXPECT_EQ(FirstDifference(elites.ElitesCycleTimeData, {1000, 1000 + 7 * 86'400'000, 0, 13}), "");
}

TEST(MapPools, CountDownAndOfferNewMapsOfOpenModes) {
    FreshModel model;
    model.Hooks.IsGameModeLocked = [](GameMode mode) { return mode == GameMode::TwoVsTwo; };
    MapPoolStatus& pools = *Storage::MapPoolStatus;
    pools.SetCurrentMapPools({{GameMode::QuickPlay, "a", "a", 500, {}},
                              {GameMode::QuickPlay, "b", "a", 100, {{1, {7}}}},
                              {GameMode::TwoVsTwo, "b", "a", 5, {}},
                              {GameMode::Elites, "b", "a", 900, {}}});
    // Two pools are given for QuickPlay, and the one with 100 seconds left is found, not the one
    // with 500.
    EXPECT_EQ(pools.TryGetMapPoolForGameMode(GameMode::QuickPlay)->CycleKey, "b");
    EXPECT_TRUE(pools.IsGameModeActive(GameMode::QuickPlay));
    EXPECT_FALSE(pools.IsGameModeActive(GameMode::Elites));
    // Only QuickPlay counts here: the hook locks TwoVsTwo, and Elites stays inactive until its
    // feature flag is set below.
    EXPECT_EQ(pools.GetNumberOfClaimableNewMaps(), 1);
    Storage::FeatureFlags = Storage::FeatureFlag::ElitesGameMode;
    EXPECT_EQ(pools.GetNumberOfClaimableNewMaps(), 2);
    model.Clock.Advance(TimeSpan::FromSeconds(130.9));
    // 100 - 130.9 is -30.9, cut toward zero to -30. The locked TwoVsTwo pool with 5 seconds would
    // have given -125, so it is left out.
    EXPECT_EQ(pools.TryGetSecondsToRefresh(), -30);
}

TEST(MapPools, AGroupWithoutMapsHasAllOfItsPool) {
    FreshModel model;
    // The expected map comes from the shipped configuration, so the default data files are put in
    // use for this test.
    const Use<DataFiles> shipped(DataFiles::Default());
    const Qelm::MapHeader& map = Config::QelmConfig().Maps.at(0);
    // The group names a pool but lists no maps; they are filled in from the configuration, in its
    // order, so its very first map comes first here too.
    Storage::MapPoolStatus->SetCurrentMapPools({{GameMode::QuickPlay, "", "", 0, {{map.mapPool, {}}}}});
    EXPECT_EQ(Storage::MapPoolStatus->GetCurrentMapPools()[0].Groups[0].Maps.at(0), map.mapId);
}

}  // namespace

}  // namespace Vantrell::Game
