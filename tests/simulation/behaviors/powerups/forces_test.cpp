/*
 * Checks the numbers behind pushes, pulls and imposed speeds, on a bench that places runners,
 * gives a host powerup a behaviour and steps the race. Two helpers build the forces, one constant
 * and one that fades with distance, and the results are compared with values worked out by hand.
 * Where a behaviour has a time window, the tests look at the velocity frame by frame.
 */
#include "simulation/behaviors/powerups/forces.h"

#include "powerup_bench.h"

namespace Vantrell::Qelm {

namespace {

// The strengths differ so that a result tells which was used. In Relative mode with a linear force
// of 1, a speed of 7 becomes 7 + 3 = 10, while 4 and -20 become 8, as their sums 7 and -17 lie
// below it.
Force Radial(ForceApplicationMode mode, double linear) {
    Force force{mode, ForceDirection::Radial, ForceType::Linear, {}};
    force.LinearForce = Units(linear);
    force.AdditiveForce = Units(3);
    force.AbsoluteForce = Units(8);
    return force;
}

// Fades from 10 to 2 at the radius. With a radius of 4, a distance of 2 gives 10 - 8 * 2/4 = 6. At
// the centre itself the push goes up with 8, the value for a distance of 1. An outer padding of
// 0.5 brings the weak end in to distance 2; an inner one of -0.5 keeps the full 10 that far out.
Force Fading(double innerPadding = 0, double outerPadding = 0) {
    using enum ForceApplicationMode;
    Force force{Absolute, ForceDirection::Radial, ForceType::Falloff, {}, Units(10), Units(2)};
    force.InnerPadding = Units(innerPadding);
    force.OuterPadding = Units(outerPadding);
    return force;
}

TEST(Force, SetsOrAddsByDirectionAndDistance) {
    using enum ForceApplicationMode;
    Force directed = Radial(Additive, 2);
    directed.Direction = ForceDirection::Direction;
    // The direction is not brought to length 1: 3 up times a force of 2 gives 6.
    directed.DirectionSource = {.Source = Direction::InputSource::Fixed, .Fixed = Units(0, 3)};
    const struct {
        Force force;
        double distance, speed, x, y;  // the target is to the right of the centre
    } cases[] = {{Fading(), 2, 0, 6, 0},
                 {Fading(), 9, 0, 2, 0},
                 {Fading(), 0, 0, 0, 8},
                 {Fading(0, 0.5), 2, 0, 2, 0},
                 {Fading(-0.5), 2, 0, 10, 0},
                 {Radial(Additive, -2), 2, 5, 3, 0},
                 {Radial(None, 2), 2, 5, 5, 0},
                 {directed, 2, 5, 5, 6},
                 {Radial(Relative, 1), 2, -20, 8, 0},
                 {Radial(Relative, 1), 2, 7, 10, 0},
                 {Radial(Relative, 1), 2, 4, 8, 0},
                 {Radial(Relative, -1), 2, -20, -17, 0},
                 {Radial(Relative, 0), 2, 7, 8, 0}};
    PowerupBench bench;
    for (const auto& row : cases) {
        bench.Place(1, Units(row.distance, 0), Units(row.speed, 0));
        ApplyForce(row.force, bench.Runner(), bench.Runner(1), {}, Units(4), 0);
        EXPECT_THAT(bench.Velocity(1), IsAbout(row.x, row.y)) << &row - cases;
    }
}

TEST(Force, IsGentlerWithARunnerWhoTrails) {
    using enum ForceApplicationMode;
    QelmConfig config = ShippedRaceConfig();
    // Runner 1 is 10 behind the leader, within these 15, and takes half of the push; runner 2
    // leads and takes all of it.
    config.CatchUpConfig.BehindLeader = {{.Distance = Units(15), .EffectTimer = Units(0.5)}};
    PowerupBench bench({50, 60, 70}, config);
    for (int rival : {1, 2})
        ApplyForce(Radial(Absolute, 10), bench.Runner(), bench.Runner(rival), bench.Position(), 0, 0);
    EXPECT_THAT(bench.Velocity(1), IsAbout(5, 0));
    EXPECT_THAT(bench.Velocity(2), IsAbout(10, 0));
}

TEST(ApplyForceToTargets, PushesFromItsColliderUntilTheFrameBeforeItsEnd) {
    PowerupBench bench;
    PowerupEntity& host = bench.Host(Shockwave, Units(20, 5));  // radius 5.2, 0.4 above its position
    PowerupEntity& bomb = bench.Host(HoverBomb);
    bench.Attach<ApplyForceToTargetsBehavior>(host, ApplyForceToTargetsConfig{2, 3, Fading(), 0, Units(1, 0)});
    host.GetPowerupState(0).TargetState.Targets = {bomb.GetId(), 999};
    const auto isPushed = [&] {
        const Vector2D velocity = BodyOf(bomb).Velocity;
        // The push comes from (20 + 1, 5 + 0.4), so the bomb is 2.6 away, half of the radius of
        // 5.2, and gets 6. Putting it back at rest after each look keeps the pushes from adding
        // up.
        bomb.GetBody()->SetPosition(Units(23.6, 5.4));
        bomb.GetBody()->SetVelocity({});
        return testing::Value(velocity, IsAbout(6, 0));
    };
    EXPECT_EQ(bench.Timeline(7, isPushed), "..xxx..");
}

TEST(PullOrPush, KnocksOnceAlongTheLineFromTheOwner) {
    using enum PullOrPushTargetsEntityConfig::PushOrPull;
    for (const auto& [mode, x, y] : {std::tuple{Push, 7, 0}, std::tuple{Pull, -9, 2}}) {
        PowerupBench bench;
        PowerupEntity& host = bench.Host();
        auto& knock = bench.Attach<PullOrPushTargetsEntityBehavior>(
            host, PullOrPushTargetsEntityConfig{1, Units(9), Units(7), Units(2), mode});
        const auto isKnocked = [&, x = x, y = y] {
            // The targets are there only for this direct call; once they are cleared, the update
            // in the bench's own step finds nobody to knock.
            bench.SetTargets(host, {1});
            knock.FixedUpdate(0, false);
            const bool knocked = testing::Value(bench.Velocity(1), IsAbout(x, y));
            bench.SetTargets(host, {});
            bench.Place(1, bench.Position(1));
            return knocked;
        };
        EXPECT_EQ(bench.Timeline(4, isKnocked), ".x..");
    }
}

// The owner's speed along the track after each of the next frames, rounded.
std::vector<int> OwnersSpeeds(PowerupBench& bench, int frames) {
    std::vector<int> speeds;
    for (; frames > 0; --frames) {
        bench.Step();
        speeds.push_back(NOX::FixedMath::RoundToInt(bench.Velocity().X));
    }
    return speeds;
}

TEST(FixedVelocity, HoldsTheOwnerAlsoWithoutSetupAndLeavesAShare) {
    const FixedVelocityConfig config{1, 2, Vector2D::Right, {Units(10), Units(0.5)}};
    PowerupBench bench;
    // The aim of 180 degrees turns the speed of 10 into -10, and the half that is left after the
    // window is -5.
    PowerupEntity& fromServer = bench.Host(Bare, {}, Aimed(180));
    fromServer.AddBehavior(std::make_unique<FixedVelocityBehavior>(fromServer, bench.Session(), config));
    EXPECT_THAT(OwnersSpeeds(bench, 5), testing::ElementsAre(0, -10, -10, -5, -5));

    PowerupEntity& killed = bench.Host();
    bench.Attach<FixedVelocityBehavior>(killed, config);
    bench.Step(2);
    killed.Kill(0, -1, 0, 0);
    EXPECT_EQ(bench.Velocity().X, Units(5));
    EXPECT_EQ(bench.State().BodyState.PreviousVelocity, bench.Velocity());
}

TEST(VelocityOverTime, AddsEqualOrGrowingShares) {
    // At 30 frames a second, 60 is 2 a frame, added in three frames. The growing shares are 0, 2
    // and 4, which also make 6.
    const std::pair<bool, std::vector<int>> cases[] = {{false, {0, 2, 4, 6, 6}}, {true, {0, 0, 2, 6, 6}}};
    for (const auto& [accumulative, speeds] : cases) {
        PowerupBench bench;
        bench.Attach<ApplyVelocityToOwnerOverTimeBehavior>(
            bench.Host(), ApplyVelocityToOwnerOverTimeConfig{1, 2, accumulative, Units(60, 0)});
        EXPECT_EQ(OwnersSpeeds(bench, 5), speeds);
    }
}

TEST(ForceMultiplier, HoldsForOneFrameAtATime) {
    PowerupBench bench;
    const LogCapture log;
    PowerupEntity& host = bench.Host();
    bench.Attach<ApplyForceMultiplierBehavior>(
        host, ApplyForceMultiplierConfig{Targets::Self | Targets::Owner | Targets::Target, 0, Units(0.5)});
    // Runner 0 is both owner and target, so the factor counts twice: 0.5 * 0.5 = 0.25. Three steps
    // make it no smaller, and the host, which cannot take it, is reported once and not three
    // times.
    bench.SetTargets(host, {0, 1});
    bench.Step(3);
    for (const auto& [runner, factor] : {std::pair{0, 0.25}, std::pair{1, 0.5}, std::pair{2, 1.0}})
        EXPECT_EQ(bench.Runner(runner).GetMod<ExternalForceMultiplierMod>().Multiplier, Units(factor));
    EXPECT_THAT(log.Lines(), testing::ElementsAre(testing::HasSubstr("cannot be applied to StartShieldEntity")));
}

}  // namespace

}  // namespace Vantrell::Qelm
