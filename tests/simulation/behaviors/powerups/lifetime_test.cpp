/*
 * Checks when powerups end and when a passive rests. Most hosts come from the bench and get the
 * rule under test attached by hand, along with behaviours that make its effect countable, such as
 * one that spawns a blast at death. Timelines show the exact frame of a change as an x. One
 * fixture alters the shared catalogue for its test and puts it back afterwards.
 */
#include "simulation/behaviors/powerups/lifetime.h"

#include "powerup_bench.h"
#include "simulation/behaviors/powerups/spawning.h"
#include "simulation/entities/powerup_catalogue.h"

namespace Vantrell::Qelm {

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using Sides = TerrainContacts;

TEST(Lifetime, EndsOnTimeAndLeavesThirtyFramesLater) {
    PowerupBench bench({50, 60, 70}, Changed(SecondWind, [](auto& c) { c.PowerupLifeEntityConfig = {{4}}; }));
    PowerupEntity& speed = bench.Spawn(0, SecondWind, {});
    EXPECT_THAT(bench.Runner().ActivePowerups(0), Contains(speed.GetId()));
    EXPECT_EQ(bench.Timeline(5, [&] { return speed.ScheduledForDeletion(0); }), "....x");
    EXPECT_THAT(bench.Runner().ActivePowerups(0), Not(Contains(speed.GetId())));
    EXPECT_EQ(bench.Timeline(30, [&] { return speed.IsRemoved(); }), std::string(29, '.') + "x");
}

TEST(EndRules, EndThePowerupAtTheirMomentOnly) {
    using enum GameplayEvents;
    using Act = std::function<void(PowerupBench&, PowerupEntity&)>;
    const auto raises = [](GameplayEvents events) -> Act {
        return [=](auto&, PowerupEntity& host) { host.NotifyGameplayEvent(events, 0); };
    };
    const auto ownerTouches = [](Sides sides) -> Act {
        return [=](PowerupBench& bench, auto&) { bench.Runner().NotifyGameplayEvent(TerrainContact, 0, sides); };
    };
    const auto kills = [](int runner) -> Act {
        return [=](PowerupBench& bench, PowerupEntity& host) { bench.Runner(runner).Kill(0, host.GetId(), 0, 0); };
    };
    const auto waits = [](int frames, std::vector<int> targets = {}) -> Act {
        return [=](PowerupBench& bench, PowerupEntity& host) {
            bench.SetTargets(host, targets);
            bench.Step(frames);
        };
    };
    // Each row runs on a bench of its own: the near miss has to leave the host alive, and the end
    // has to kill it.
    const struct {
        Act attach, nearMiss, end;
    } cases[] = {
        {[](PowerupBench& b, auto& h) {
             // The raised events must all lie within the configured set, so TerrainContact does
             // not count when Force comes with it. Death is in the set too: the host's own end
             // raises an event that the rule listens to, and still it must not die a second time.
             b.Attach<DestroyOnGameplayEventBehavior>(h, DestroyOnGameplayEventConfig{TerrainContact | Death});
         },
         raises(TerrainContact | Force), raises(TerrainContact)},
        {[](PowerupBench& b, auto& h) {
             b.Attach<DestroyOnOwnerGameplayEventBehavior>(
                 h, DestroyOnOwnerGameplayEventConfig{TerrainContact, Sides::Below});
         },
         ownerTouches(Sides::Below | Sides::Front), ownerTouches(Sides::Below)},
        {[](PowerupBench& b, auto& h) { b.Attach<DestroyOnKillBehavior>(h, NoSettings()); }, waits(1, {1}), kills(1)},
        {[](PowerupBench& b, auto& h) { b.Attach<DestroyOnTargetBehavior>(h, NoSettings()); }, waits(1), waits(1, {1})},
        {[](PowerupBench& b, auto& h) { b.Attach<DieOnTargetBehavior>(h, NoSettings()); }, waits(1), waits(1, {1})},
        {[](PowerupBench& b, auto& h) { b.Attach<DieWithOwnerBehavior>(h, NoSettings()); }, kills(1), kills(0)},
        {[](PowerupBench& b, auto& h) {
             // The owner is on the ground all along, but contact does not count during the first 9
             // frames; within two more the host ends.
             b.Attach<DieOnOwnerTerrainContactBehavior>(h, DieOnOwnerTerrainContactConfig{9, Sides::Below});
         },
         waits(9), waits(2)},
    };
    for (const auto& rule : cases) {
        SCOPED_TRACE(&rule - cases);
        PowerupBench bench;
        PowerupEntity& host = bench.Host();
        // A life of 0 sets no limit here, so it is the rule that ends the host and not the time.
        bench.Attach<PowerupLifeEntityBehavior>(host, PowerupLifeEntityConfig{0});
        bench.Attach<SpawnEntityOnGameplayEventBehavior>(
            host, SpawnEntityOnGameplayEventConfig{Death, 0, ImpactGrenadeBlast, {}});
        rule.attach(bench, host);
        rule.nearMiss(bench, host);
        EXPECT_TRUE(host.IsAlive(0));
        rule.end(bench, host);
        EXPECT_FALSE(host.IsAlive(0));
        EXPECT_EQ(bench.Powerups(ImpactGrenadeBlast).size(), 1u);  // it has died once
    }
}

// No type of the catalogue rests, so one is made to.
class RestingPassive : public testing::Test {
protected:
    // The row is looked up before this body runs. It has to be changed before the bench makes its
    // host, which the test then casts to PassiveEntity.
    RestingPassive() { _row.state = StateKind::Passive; }
    // The catalogue outlives the test, so the kind goes back even when an expectation has failed.
    ~RestingPassive() override { _row.state = StateKind::Powerup; }

    CatalogueRow& _row = const_cast<CatalogueRow&>(*FindPowerupType(Bare));
};

TEST_F(RestingPassive, HearsNothingDuringItsCooldowns) {
    using enum GameplayEvents;
    // The -295 is set against the 300 frames of the countdown, so the first slam to be answered is
    // that of frame 5. That slam also starts a rest of 4 frames, and frame 9 answers next: the
    // third and the seventh of the frames 3 to 10.
    PowerupBench bench({50, 60, 70}, Changed(Bare, [](auto& c) { c.PassiveCooldownConfig = {{-295, 4}}; }));
    auto& passive = static_cast<PassiveEntity&>(bench.Host());
    bench.Attach<SpawnEntityOnOwnerSlammedBehavior>(passive, SpawnEntityOnOwnerSlammedConfig{SecondWind, {}});
    bench.Attach<ApplyPassiveCooldownOnGameplayEventBehavior>(passive,
                                                              ApplyPassiveCooldownOnGameplayEventConfig{0, Slammed});
    const auto answers = [&] {
        const size_t before = bench.Powerups(SecondWind).size();
        bench.Runner().NotifyGameplayEvent(Slammed, 0);
        return bench.Powerups(SecondWind).size() > before;
    };
    EXPECT_EQ(bench.Timeline(8, answers), "..x...x.");  // frames 3 to 10; the countdown has 300
}

TEST(PassiveCooldown, ReportsATypeThatCannotRest) {
    PowerupBench bench;
    const LogCapture log;
    bench.Attach<ApplyPassiveCooldownOnGameplayEventBehavior>(bench.Host(),
                                                              ApplyPassiveCooldownOnGameplayEventConfig());
    // The report comes from the attaching itself, as no step is made.
    EXPECT_THAT(log.Lines(), ElementsAre(HasSubstr("on the StartShield requires a PassiveState")));
}

}  // namespace

}  // namespace Vantrell::Qelm
