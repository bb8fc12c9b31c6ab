/*
 * Tries how powerups pick their targets and what happens to those picked. A host gets a targeting
 * behaviour, the race is stepped, and TargetsOf or a Timeline shows who was listed in which frame.
 * The killing tests at the end either fill the list by hand or bring runners into touch with the
 * host, then look at who died. Hosts that need contact use ImpactGrenadeBlast, because the bare
 * type has no body.
 */
#include "simulation/behaviors/powerups/targeting.h"

#include "powerup_bench.h"

namespace Vantrell::Qelm {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using enum TargetConfig::TargetingMode;

TargetConfig Choosing(
    TargetConfig::TargetingMode mode, EntityFilters filter,
    const std::function<void(TargetConfig&)>& change = [](auto&) {}) {
    // The duration outlasts the tests that leave it alone. The change comes last, so it can
    // override any of these values.
    TargetConfig config{.Duration = 100, .Mode = mode, .Filter = filter};
    change(config);
    return config;
}

TEST(Targeting, ChoosesByModeAndFilter) {
    using enum EntityFilters;
    using Options = TargetConfig::RaycastHitsHandling;
    const auto anyway = [](auto& c) { c.IfTargetIsBehindOwner = TargetConfig::TargetBehindHandling::TargetAnyway; };
    // Runner 2 stands 2 behind the owner, so he is left out unless behind is allowed or the
    // threshold of 2.5 covers him. The wall from 5 to 6 hides runner 3 from a ray that stops on
    // terrain. Runner 1, at 2.5, is beyond a range of 1, and since nobody moves, a velocity
    // threshold of 1 leaves no one.
    const struct {
        TargetConfig config;
        std::vector<int> targets;
    } cases[] = {
        {Choosing(Global, Enemy), {1, 3}},
        {Choosing(Global, Enemy, anyway), {1, 2, 3}},
        {Choosing(Global, Enemy, [](auto& c) { c.BehindThreshold = Units(2.5); }), {1, 2, 3}},
        {Choosing(Global, Owner | Powerups), {0, HoverBomb}},  // neither itself nor the kinematic blast
        {Choosing(Global, Enemy, [](auto& c) { c.IgnorePlayersWithConditions = PlayerConditions::Invulnerable; }), {1}},
        {Choosing(Global, Enemy, [](auto& c) { c.VelocityThreshold = Units(1); }), {}},
        {Choosing(Leader, Enemy), {3}},
        {Choosing(Touching, Enemy), {1, 2}},
        {Choosing(Touching, Enemy, [](auto& c) { c.ColliderIndices = {1}; }), {}},
        {Choosing(Raycast, Enemy), {1, 3}},
        {Choosing(Raycast, Enemy, [](auto& c) { c.TargetingOptions = Options::StopOnTerrain; }), {1}},
        {Choosing(Raycast, Enemy, [](auto& c) { c.TargetingOptions = Options::StopAfterFirstTarget; }), {1}},
        {Choosing(Raycast, Enemy, [](auto& c) { c.Range = Units(1); }), {}},
    };
    PowerupBench bench({2.5, -2, 8}, ShippedRaceConfig(), PowerupBench::WalledAt(5));
    // Leaves runner 3 invulnerable, which is why the case that ignores such runners finds runner 1
    // alone.
    bench.Spawn(3, Shield, {}).Behaviors.clear();
    bench.Session().GetAllEntities().back()->AsPowerup()->GetPowerupState(0).BodyState.Position = Units(-20, 0);
    // The one powerup that the Powerups filter is meant to find; it hangs high above the runners,
    // ahead of the owner.
    bench.Host(HoverBomb, Units(1, 20));
    std::vector<PowerupEntity*> hosts;
    for (const auto& [config, targets] : cases) {
        hosts.push_back(&bench.Host(ImpactGrenadeBlast));
        bench.Attach<TargetBehavior>(*hosts.back(), config);
    }
    bench.Step(3);
    for (size_t i = 0; i < hosts.size(); ++i)
        EXPECT_THAT(bench.TargetsOf(*hosts[i]), testing::UnorderedElementsAreArray(cases[i].targets)) << i;
    EXPECT_EQ(bench.State(1).TargetFrame, bench.Frame() + 2);
}

TEST(Targeting, KeepsToItsWindowAndItsCooldowns) {
    using enum EntityFilters;
    // Counting frames from 0, a delay of 2 and a duration of 3 cover frames 2 to 5, both ends
    // included. A cooldown of 3 lets the owner be targeted in frames 0, 3 and 6, and an initial
    // one of 5 keeps him out until frame 5.
    const struct {
        TargetConfig config;
        std::string targeted;  // from the frame of its creation on
    } cases[] = {{Choosing(Global, Owner, [](auto& c) { c.Delay = 2, c.Duration = 3; }), "..xxxx..."},
                 {Choosing(Global, Owner, [](auto& c) { c.TargetCooldown = 3; }), "x..x..x.."},
                 {Choosing(Global, Owner, [](auto& c) { c.InitialOwnerCooldown = 5; }), ".....xxxx"}};
    PowerupBench bench;
    for (const auto& [config, targeted] : cases) {
        PowerupEntity& host = bench.Host();
        bench.Attach<TargetBehavior>(host, config);
        EXPECT_EQ(bench.Timeline(9, [&] { return !bench.TargetsOf(host).empty(); }), targeted);
    }
    // Sparing him for 2 frames moves the same pattern back by two places and changes nothing else
    // in it.
    for (const auto& [spared, targeted] : {std::pair{0, ".x..xx..x"}, std::pair{2, "...x..xx."}}) {
        PowerupEntity& host = bench.Host(ImpactGrenadeBlast);
        bench.Attach<TargetTouchingBehavior>(host, TargetTouchingConfig{0, Owner, false, {0}});
        bench.Attach<TargetCooldownBehavior>(host, TargetCooldownConfig{spared, 3});
        EXPECT_EQ(bench.Timeline(9, [&] { return !bench.TargetsOf(host).empty(); }), targeted);
    }
}

TEST(Targeting, StaysWithALeaderWhoHasFinished) {
    PowerupBench bench;
    PowerupEntity& anvil = bench.Spawn(0, Anvil, {});
    bench.Step();
    // The first anvil has already chosen runner 3. One spawned from now on passes over him and
    // takes runner 2, the foremost still racing.
    bench.State(3).FinishedRace = true;
    PowerupEntity& later = bench.Spawn(0, Anvil, {});
    bench.Step(2);
    EXPECT_THAT(bench.TargetsOf(anvil), ElementsAre(3));
    EXPECT_THAT(bench.TargetsOf(later), ElementsAre(2));
}

TEST(Targeting, ReportsSettingsThatCannotWork) {
    using enum EntityFilters;
    PowerupBench bench;
    const LogCapture log;
    // Both mistakes are reported on attaching, without a step. The bare host has no body that
    // could touch anything.
    bench.Attach<TargetBehavior>(bench.Host(), Choosing(Touching, Enemy));
    bench.Attach<TargetBehavior>(bench.Host(), Choosing(Leader, Powerups));
    EXPECT_THAT(log.Lines(), ElementsAre(HasSubstr("StartShieldEntity.TargetConfig is set to target touching"),
                                         HasSubstr("has Powerups selected")));
}

TEST(TargetTouching, WaitsForItsDelayAndCanSpareTheShielded) {
    using enum EntityFilters;
    PowerupBench bench({1, 2, 70});
    bench.Spawn(2, Shield, {});
    PowerupEntity &sparing = bench.Host(ImpactGrenadeBlast), &any = bench.Host(ImpactGrenadeBlast);
    // Both hosts overlap runners 1 and 2, and only the first waits 3 frames and passes over the
    // shielded runner 2.
    bench.Attach<TargetTouchingBehavior>(sparing, TargetTouchingConfig{3, Enemy, true, {0}});
    bench.Attach<TargetTouchingBehavior>(any, TargetTouchingConfig{0, Enemy, false, {0}});
    EXPECT_EQ(bench.Timeline(5, [&] { return !bench.TargetsOf(sparing).empty(); }), "...xx");
    EXPECT_THAT(bench.TargetsOf(sparing), ElementsAre(1));
    EXPECT_THAT(bench.TargetsOf(any), ElementsAre(1, 2));
}

TEST(KillTargets, KillsAfterItsDelayInItsOwnName) {
    PowerupBench bench;
    PowerupEntity& host = bench.Host(ImpactGrenadeBlast);
    bench.Attach<KillTargetsBehavior>(host, KillTargetsConfig{2});
    bench.SetTargets(host, {1});
    EXPECT_EQ(bench.Timeline(3, [&] { return bench.IsDead(1); }), "..x");
    const LifeState& life = bench.State(1).LifeState;
    // The kill is credited to the powerup's own id, not to its owner's.
    EXPECT_EQ(life.KilledBy, host.GetId());
    EXPECT_EQ(life.LifeBegin - life.LifeEnd, host.GetPowerupConfig()->RespawnTime);
    EXPECT_EQ(bench.Runner(1).HitData.size(), 1u);
}

TEST(CountedTouch, KillsWhoeverTouchesWhenTheCountIsReached) {
    // The host counts frames of unbroken touch, whoever it is that touches, and kills in the
    // third. In 112 the first two frames belong to runner 1, but runner 2 is there for the third
    // and dies. A frame without touch starts the count anew, so 11.11 kills nobody.
    const struct {
        std::string touching;  // a runner's index for each frame
        int victim;
    } cases[] = {{"111", 1}, {"112", 2}, {"11.11", 0}, {"1.111", 1}};
    for (const auto& [touching, victim] : cases) {
        PowerupBench bench;
        PowerupEntity& host = bench.Host(ImpactGrenadeBlast, Units(20, 1));
        bench.Attach<KillPlayerOnCountedTouchEntityBehavior>(host, KillPlayerOnCountedTouchEntityConfig{0, 2});
        bench.Step();
        for (const char toucher : touching) {
            // A dot minus '0' is negative and matches no rival, so both are put at 50, out of
            // reach.
            for (int rival : {1, 2}) bench.Place(rival, Units(toucher - '0' == rival ? 20 : 50, 0.7));
            bench.Step();
        }
        for (int rival : {1, 2}) EXPECT_EQ(bench.IsDead(rival), rival == victim) << touching;
    }
}

TEST(CountedTouch, CountsNoFurtherThanItsFieldHolds) {
    PowerupBench bench({20, 60, 70});
    bench.Spawn(1, HippoCharge, {}).Behaviors.clear();  // leaves its owner immortal
    PowerupEntity& host = bench.Host(ImpactGrenadeBlast, Units(20, 1));
    bench.Attach<KillPlayerOnCountedTouchEntityBehavior>(host, KillPlayerOnCountedTouchEntityConfig{0, 2});
    // An immortal runner survives the limit of 2, so the count runs on. Forty frames would take it
    // past 31, the most that five bits hold, and it has to stay there instead of wrapping round.
    for (int frame = 0; frame < 40; ++frame) {
        bench.Place(1, Units(20, 0.7), bench.Velocity(1));
        bench.Step();
    }
    EXPECT_FALSE(bench.IsDead(1));
    EXPECT_EQ(host.GetPowerupState(0).Counter, 31);
}

}  // namespace

}  // namespace Vantrell::Qelm
