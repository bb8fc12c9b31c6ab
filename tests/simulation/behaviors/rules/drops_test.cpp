/*
 * Follows a drop from the rules to the runner's hand. The rules first reduce the categories on
 * offer, a table then rolls one of the remainder by weight and seed, and AddInventory turns it
 * into a held powerup. The tests take these stages in that order and end with boxes on the track.
 * Most start from the shipped configuration with its rules emptied, so that a single rule acts at
 * a time.
 */
#include <gmock/gmock.h>

#include "field.h"
#include "support/log_capture.h"
#include "support/powerup_ids.h"

namespace Vantrell::Qelm {
namespace {

using enum PowerupCategory;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

using Categories = std::vector<PowerupCategory>;

constexpr int boxId = 0;
// The order matters, because filtered lists are compared with this one element by element.
const Categories all{Aggressive, Trap, BlueShell, CatchUp};

QelmConfig WithRules(auto change) {
    QelmConfig config = ShippedRaceConfig();
    config.DropTableConfig.Rules = {};
    change(config.DropTableConfig.Rules);
    return config;
}

// Asking is not free of effects: it can use up a guaranteed drop, so a second call may answer
// differently.
Categories Valid(TestRace& race, int runner = 0) {
    return race.Session().FilterInvalidPowerupDropsForPlayer(race.Runner(runner), all, 0);
}

int& Held(TestRace& race) { return race.State().InventoryState.PowerupID; }

// Tries seeds from 0 upwards until one gives the wanted draw. The draw must be one that the
// generator can return for this total, or the search does not end.
int64_t SeedThatDraws(int draw, int total) {
    int64_t seed = 0;
    while (NOX::NOXRandom::NextInt(total, seed) != draw) ++seed;
    return seed;
}

TEST(DropTable, RollsOverTheValidCategoriesInTheirOrder) {
    // Weights of categories that are not valid do not count, so with Aggressive and Trap the total
    // is 40: draws 0 to 9 are Aggressive and 10 to 39 Trap. The order is that of the valid list,
    // hence 9 is a Trap once Trap comes first. A weight of 0 loses even to a draw of 0, but if all
    // weights are 0 the first category is taken.
    const DropTable table({{Aggressive, 10}, {Trap, 30}, {Global, 0}, {CatchUp, 0}, {BlueShell, 500}});
    const struct {
        Categories valid;
        int64_t seed;
        PowerupCategory rolled;
    } cases[] = {
        {{Aggressive, Trap}, SeedThatDraws(9, 40), Aggressive},
        {{Aggressive, Trap}, SeedThatDraws(10, 40), Trap},
        {{Trap, Aggressive}, SeedThatDraws(9, 40), Trap},
        {{Global, Trap}, SeedThatDraws(0, 30), Trap},
        {{Global, CatchUp}, 5, Global},
        {{Global, Trap}, -1, Global},  // left of X = 0
    };
    for (const auto& [valid, seed, rolled] : cases) EXPECT_EQ(table.Roll(valid, seed), rolled) << seed;
    EXPECT_EQ(DropTable({{Trap, 1}, {Global, 3}}).ToString(), "Trap       [1]: 25%\nGlobal     [3]: 75%\n");
}

TEST(DropRules, ACategoryDoesNotComeTooOftenInARow) {
    const QelmConfig config = WithRules([](DropRules& rules) { rules.DropRepeatPrevention = {{{Trap, 2}}}; });
    TestRace race({.runners = 2, .config = &config});
    // After two traps in a row a third is barred. The Sawblade breaks the row, so the trap after
    // it counts as the first again. The other runner's choice is untouched throughout.
    for (const auto& [given, mayBeTrap] :
         {std::pair{Beartrap, true}, {Beartrap, false}, {Sawblade, true}, {Beartrap, true}}) {
        ASSERT_TRUE(race.Runner().AddInventory(0, boxId, given));
        EXPECT_EQ(Held(race), given) << "a specific powerup replaces what is held";
        EXPECT_EQ(std::ranges::count(Valid(race), Trap) == 1, mayBeTrap);
        EXPECT_EQ(Valid(race, 1), all);
    }
}

TEST(DropRules, ALongRowOfOneCategoryReachesClientsAsItIs) {
    TestRace race;
    for (int drop = 0; drop < 9; ++drop) ASSERT_TRUE(race.Runner().AddInventory(0, boxId, Beartrap));
    NOX::NOXBitStream stream;
    race.State().Encode(stream);
    // Goes back to the beginning, so that decoding reads what has just been written.
    stream.Reset();
    PlayerState received;
    received.Decode(stream);
    EXPECT_EQ(received.FirstDifference(race.State()), "");
}

TEST(DropRules, ACategoryWaitsAfterTheStartAndAfterAnybodysDrop) {
    const QelmConfig config = WithRules([](DropRules& rules) {
        rules.DropDelay = {{{BlueShell, 20}}};
        rules.DropCooldown = {{{Trap, 30}}};
    });
    TestRace race({.runners = 2, .config = &config});
    race.StepTo(300);
    // The trap drops in the very frame from which the start delay counts. BlueShell is therefore
    // free at 300 + 20 and Trap at 300 + 30, and runner 1's drop holds up runner 0 as well.
    race.Runner(1).AddInventory(0, boxId, Beartrap);
    race.StepTo(319);
    EXPECT_THAT(Valid(race), ElementsAre(Aggressive, CatchUp));
    race.Step();
    EXPECT_THAT(Valid(race), ElementsAre(Aggressive, BlueShell, CatchUp));
    race.StepTo(329);
    EXPECT_NE(Valid(race), all);
    race.Step();
    EXPECT_EQ(Valid(race), all);
}

TEST(DropRules, ALongLeadGuaranteesOneDropAgainstIt) {
    // A lone leader brings BlueShell to the second, a leading pair brings CatchUp to those behind.
    // Runner 2 is offered everything, yet his asking uses up the count too, whereas the leaders
    // and the leader's mate leave it alone.
    const struct {
        const char* name;
        GameMode mode;
        std::array<double, 4> x;
        int asker;
        Categories valid;
        bool isUsedUp;
    } cases[] = {
        {"the second", GameMode::QuickPlay, {100, 50, 45, 40}, 1, {BlueShell}, true},
        {"the leader itself", GameMode::QuickPlay, {100, 50, 45, 40}, 0, all, false},
        {"close behind another", GameMode::QuickPlay, {100, 50, 45, 40}, 2, all, true},
        {"the leader's mate", GameMode::TwoVsTwo, {100, 50, 45, 40}, 1, all, false},
        {"behind a leading pair", GameMode::QuickPlay, {100, 95, 45, 40}, 3, {CatchUp}, true},
        {"in a leading pair", GameMode::QuickPlay, {100, 95, 45, 40}, 1, all, false},
    };
    const QelmConfig config = WithRules([](DropRules& rules) {
        rules.LeaderEqualizer = {10, true, BlueShell};
        rules.LeadingGroupEqualizing = {10, CatchUp};
    });
    for (const auto& [name, mode, x, asker, valid, isUsedUp] : cases) {
        SCOPED_TRACE(name);
        TestRace race({.runners = 4, .mode = mode, .config = &config});
        LineUp(race, {x[0], x[1], x[2], x[3]});
        // Lining up already counts as one frame, so eight more make 9, and the next one reaches
        // the 10 that both rules demand.
        race.Step(8);
        EXPECT_EQ(Valid(race, asker), all);
        race.Step();
        EXPECT_EQ(Valid(race, asker), valid);
        const SessionState& state = race.Session().GetState(0);
        // Just one of the two counters runs in each case, so their sum is either 10 or, once used,
        // 0.
        EXPECT_EQ(state.FirstPlaceFarFrames + state.LeadingGroupFrames, isUsedUp ? 0 : 10);
    }
}

TEST(DropRules, WhenNothingIsLeftTheBackupIsTheFirstThatTheRunnerHas) {
    const QelmConfig config = WithRules([](DropRules& rules) {
        // No category on offer is free at frame 0. Defensive comes first among the backups but is
        // not on offer, so Trap is next.
        rules.DropDelay = {{{Aggressive, 1}, {Trap, 1}, {BlueShell, 1}, {CatchUp, 1}}};
        rules.BackupCategory = {{Defensive, Trap, Aggressive}};
    });
    TestRace race({.config = &config});
    EXPECT_THAT(Valid(race), ElementsAre(Trap));
}

TEST(Inventory, AMistakeInTheTablesGivesNoPickupAndALineInTheLog) {
    const struct {
        // A plain function pointer is enough, since none of the lambdas captures anything.
        void (*change)(DropTableConfig&);
        const char* logged;
    } cases[] = {
        {[](DropTableConfig& drops) {
             drops.DropTable4vs.CloseDropTableByPositionIndex[0] = DropTable({{Aggressive, 1}});
         },
         "no weight for Trap"},
        {[](DropTableConfig& drops) { drops.DropTable4vs.CloseDropTableByPositionIndex.clear(); }, "error"},
        {[](DropTableConfig& drops) {
             drops.Rules.DropCooldown = {{{Special, 10}}};
         },
         "Special can't have a drop cooldown"},
        {[](DropTableConfig& drops) {
             drops.Rules.DropDelay = {{{Aggressive, 1}, {Trap, 1}, {BlueShell, 1}, {CatchUp, 1}}};
             drops.Rules.BackupCategory = {{Global}};
         },
         "with no arsenal to fallback on!"},
    };
    for (const auto& [change, logged] : cases) {
        QelmConfig config = ShippedRaceConfig();
        change(config.DropTableConfig);
        TestRace race({.config = &config});
        race.Step();
        const LogCapture log;
        // An id of -1 asks for a draw from the tables, where the mistake comes to light; a
        // specific id would be handed over directly.
        EXPECT_FALSE(race.Runner().AddInventory(0, boxId, -1));
        EXPECT_THAT(log.Lines(), Contains(HasSubstr(logged)));
    }
}

TEST(Inventory, AGuaranteedCategoryThatTheRunnerLacksIsRefused) {
    // A limit of 0 frames makes the guarantee hold at once. The refused drop must not lengthen the
    // runner's row of drops either.
    const QelmConfig config = WithRules([](DropRules& rules) { rules.LeaderEqualizer = {0, false, Global}; });
    TestRace race({.runners = 2, .config = &config});
    LineUp(race, {10, 20});
    EXPECT_FALSE(race.Runner().AddInventory(0, boxId, -1));
    EXPECT_EQ(race.State().InventoryState.SuccessivePowerupCount, 0);
}

TEST(Inventory, TheLastRunnerFarBehindGetsTheCatchUpPowerup) {
    QelmConfig config = WithRules([](DropRules&) {});
    // CatchUp carries the only weight, so the outcome does not hang on the seed.
    config.DropTableConfig.DropTable4vs.CatchUpTable =
        DropTable({{Aggressive, 0}, {Trap, 0}, {BlueShell, 0}, {CatchUp, 1}});
    TestRace race({.runners = 2, .config = &config});
    LineUp(race, {10, 100});
    EXPECT_TRUE(race.Runner().AddInventory(0, boxId, -1));
    EXPECT_EQ(Held(race), config.DropTableConfig.CatchUpPowerup);
}

TEST(Inventory, TheTutorialDecidesWhatABoxGives) {
    TestRace race;
    race.Session().Onboarding = true;
    EXPECT_FALSE(race.Runner().AddInventory(0, boxId, -1));
    // Until this is set a box gives nothing; afterwards it gives exactly this powerup.
    race.Session().OnboardingData = 7100;
    EXPECT_TRUE(race.Runner().AddInventory(0, boxId, -1));
    EXPECT_EQ(Held(race), 7100);
}

TEST(Inventory, ARunnerCanRejectBoxesButNotOtherSources) {
    TestRace race;
    race.Step();
    race.State().InventoryState.RejectPowerupBoxes = true;
    EXPECT_FALSE(race.Runner().AddInventory(0, boxId, -1));
    // The source is the runner's own id instead of the box's, so the refusal does not apply.
    EXPECT_TRUE(race.Runner().AddInventory(0, race.Runner().GetId(), -1));
}

TEST(PowerupBox, GivesOnceATouchAndTwiceARaceToAnEmptyHand) {
    MapConfig map = FlatTrack();
    map.PowerupBoxes = {Units(50, 1.2)};
    TestRace race({.map = map, .localRunner = 0});
    const PowerupAnimationData& shown = race.Session().PowerupBoxes.front()->Animation;
    // Empties the hand before moving, so that a powerup found afterwards can only come from this
    // visit.
    const auto getsOneAt = [&](double x) {
        race.Give(0, 0);
        LineUp(race, {x});
        return Held(race) != 0;
    };

    race.Step();
    race.Give(0, Beartrap);
    LineUp(race, {50});
    EXPECT_EQ(shown.Trigger.Value, 0) << "the hand is full";
    // The touch with a full hand has not used up the visit, so emptying the hand on the spot is
    // enough. To get another, the runner must first leave, which is what the move to 40 is for.
    EXPECT_TRUE(getsOneAt(50));
    EXPECT_FALSE(getsOneAt(50));
    EXPECT_EQ(shown.IsDepleted.Value, 0);
    EXPECT_FALSE(getsOneAt(40));
    EXPECT_TRUE(getsOneAt(50));
    // Two pickups exhaust the box for this runner, and leaving and coming back no longer helps.
    EXPECT_EQ(shown.IsDepleted.Value, 1);
    EXPECT_FALSE(getsOneAt(40));
    EXPECT_FALSE(getsOneAt(50));
    EXPECT_EQ(race.CheckRollbacks({.every = 1, .from = 1}).difference, "");
}

TEST(PowerupBox, FillsTheHandAgainAfterAUse) {
    MapConfig map = FlatTrack();
    map.PowerupBoxes = {Units(10, 1.2), Units(40, 1.2)};
    TestRace race({.map = map});
    // Nobody is placed here: the runner reaches the box at 10 by running, uses what he got within
    // 30 frames, and has 150 more to fill his hand at 40.
    ASSERT_TRUE(race.StepUntil([&] { return Held(race) != 0; }));
    race.Press(0, {.Action = true});
    ASSERT_TRUE(race.StepUntil([&] { return Held(race) == 0; }, 30));
    EXPECT_TRUE(race.StepUntil([&] { return Held(race) != 0; }, 150));
    EXPECT_EQ(race.CheckRollbacks().difference, "");
}

}  // namespace
}  // namespace Vantrell::Qelm
