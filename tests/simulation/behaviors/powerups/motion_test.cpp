/*
 * Checks where powerups go and how they turn, against positions, angles and speeds worked out by
 * hand. Most tests put a host at a chosen spot, attach a motion behaviour, set what it reads, such
 * as targets, aim or velocity, and look at the body a few steps later. The last one listens for
 * events instead, since its behaviour reports contacts.
 */
#include "simulation/behaviors/powerups/motion.h"

#include "powerup_bench.h"

namespace Vantrell::Qelm {

namespace {

using NOX::FixedMath::ToDouble;

// The rotation is a raw fixed-point number with 16 bits of fraction, so 65536 stands for one
// radian.
double RotationOf(const PowerupEntity& powerup) { return BodyOf(powerup).Rotation / 65536.0; }

TEST(Following, TakesTheTargetElseTheFallbackAndStopsAtTheFinish) {
    using enum FollowTargetEntityConfig::FallbackTarget;
    // A target gets the first offset, 60 + 1 = 61, while the origin and the owner get the second,
    // 0 + 5 and 20 + 5. The custom point is taken as it is, and Undefined leaves the host at 10.
    // From the finish line at 400 the offset would lead to 405, which the clamp holds back to 402.
    const struct {
        std::vector<int> targets;
        FollowTargetEntityConfig::FallbackTarget fallback;
        double x;
    } cases[] = {{{2, 1}, Origin, 61}, {{}, Undefined, 10}, {{}, Custom, 7},
                 {{}, Origin, 5},      {{}, Owner, 25},     {{}, FinishLine, 402}};
    PowerupBench bench;
    bench.Place(0, Units(20, 0.7));
    for (const auto& [targets, fallback, x] : cases) {
        PowerupEntity& host = bench.Host(Bare, Units(10, 0));
        bench.Attach<FollowTargetEntityBehavior>(
            host, FollowTargetEntityConfig{Units(1, 0), fallback, Units(5, 0), Units(7, 0)});
        bench.Attach<ClampToFinishLineBehavior>(host, ClampToFinishLineConfig{Units(2)});
        bench.SetTargets(host, targets);
        bench.Step();
        EXPECT_NEAR(ToDouble(host.GetPosition(0).X), x, 0.01);
    }
}

TEST(Turning, SnapsInTheFirstFrameAndThenGoesByStepsThroughZero) {
    PowerupBench bench;
    PowerupEntity& host = bench.Host();
    bench.Attach<RotateToDirectionBehavior>(
        host, RotateToDirectionConfig{0, 2, {.Source = Direction::InputSource::AutoAim}, Units(0.25)});
    BodyOf(host).AutoAim = 30;
    bench.Step(2);
    EXPECT_NEAR(RotationOf(host), 2.62, 0.02);
    // The aim counts in steps of 5 degrees: 30 is 150 degrees or 2.62, and 42 is 210, taken as
    // -2.62. A quarter of the way there is 2.62 - 0.25 * 5.24 = 1.31, so the turn goes through
    // zero and not the short way round.
    BodyOf(host).AutoAim = 42;
    bench.Step(3);  // of which one lies in its window
    EXPECT_NEAR(RotationOf(host), 1.31, 0.02);

    auto& align = bench.Attach<AlignWithOwnerVelocityBehavior>(host, NoSettings());
    // The second velocity is too small to give a direction, so the angle becomes 0 and not the
    // 1.57 of straight up.
    for (const auto& [velocity, radians] : {std::pair{Units(3, -3), -0.785}, std::pair{Units(0, 0.001), 0.0}}) {
        bench.State().BodyState.Velocity = velocity;
        align.FixedUpdate(0, false);
        EXPECT_NEAR(RotationOf(host), radians, 0.01);
    }
}

TEST(Motor, BringsTheSpeedToItsLimitFromBothSides) {
    // At 30 frames a second an acceleration of 30 adds 1 a frame, up to 10 either way. Above the
    // limit a tenth is lost: -15 becomes -13.5, but 10.5 stops at 10 instead of falling to 9.45.
    // The first motor works in the air, the second on the ground.
    const PhysicsBodyMotorConfig::Motor on{{Units(10), Units(30), Units(0.1)}, true};
    const struct {
        PhysicsBodyMotorConfig motors;
        double height, before, after;
    } cases[] = {{{on, {}}, 9, 0, 1}, {{on, {}}, 9, -9.5, -10}, {{on, {}}, 9, -15, -13.5}, {{on, {}}, 9, 10.5, 10},
                 {{{}, on}, 9, 5, 5}, {{{}, on}, 0.85, 5, 6},   {{on, {}}, 0.85, 5, 5}};
    PowerupBench bench;
    for (const auto& [motors, height, before, after] : cases) {
        PowerupEntity& host = bench.Host(Sawblade, Units(20, height));
        bench.Step();
        bench.Attach<PhysicsBodyMotorBehavior>(host, motors);
        host.GetBody()->SetVelocity(Units(before, 0));
        bench.Step();
        EXPECT_NEAR(ToDouble(BodyOf(host).Velocity.X), after, 0.01);
    }
}

TEST(Drag, BringsAHoverBombToRest) {
    PowerupBench bench;
    PowerupEntity& bomb = bench.Spawn(0, HoverBomb, Units(20, 5), Aimed(90));
    bench.Step(90);
    EXPECT_THAT(BodyOf(bomb).Velocity, IsAbout(0, 0));
    EXPECT_THAT(bomb.GetPosition(0), IsAbout(20, 7.15));
}

TEST(Flip, LetsATrapOnItsSideHop) {
    PowerupBench bench;
    // Only a trap that lies on its side on the ground hops, and the hop turns it back by about
    // half a radian.
    for (const auto& [radians, height, hops] : {std::tuple{1.57, 0.85, true}, std::tuple{1.57, 5.0, false},
                                                std::tuple{0.0, 0.65, false}, std::tuple{3.14, 0.25, false}}) {
        PowerupEntity& trap = bench.Host(Beartrap, Units(20, height));
        bench.Attach<PowerupFlipSelfEntityBehavior>(trap, NoSettings());
        trap.GetBody()->SetRotation(Units(radians));
        EXPECT_EQ(bench.StepUntil([&] { return BodyOf(trap).Velocity.Y > Units(15); }, 8), hops);
        EXPECT_NEAR(RotationOf(trap), hops ? radians - 0.5 : radians, 0.1);
    }
}

struct TerrainListener : EntityBehavior {
    using EntityBehavior::EntityBehavior;
    void OnGameplayEvent(GameplayEvents, int, const EventParameter& parameter) override {
        // std::get throws if an event brings another kind of parameter, so this listener suits
        // only hosts whose events carry contacts.
        heard = std::get<TerrainContacts>(parameter);
    }
    std::optional<TerrainContacts> heard;
};

TEST(DetectTerrain, TellsTheSidesThatItTouches) {
    using enum TerrainContacts;
    // Only the tolerances are given, as a file may do.
    const QelmConfig config = Changed(ImpactGrenade, [](auto& c) { c.DetectTerrainConfig.emplace(); });
    // The wall reaches from 20 to 21, and the grenade touches a surface when its position is 0.45
    // away: 19.55 in front of the wall, 21.45 behind it. In the open air no event may come at all.
    const std::pair<Vector2D, std::optional<TerrainContacts>> cases[] = {{Units(10, 5), std::nullopt},
                                                                         {Units(10, 0.45), Below},
                                                                         {Units(19.55, 5), Front},
                                                                         {Units(21.45, 5), Behind},
                                                                         {Units(19.55, 0.45), Below | Front}};
    PowerupBench bench({50, 60, 70}, config, PowerupBench::WalledAt(20));
    for (const auto& [position, sides] : cases) {
        PowerupEntity& host = bench.Host(ImpactGrenade, position);
        bench.Attach<DetectTerrainBehavior>(host, *host.GetPowerupConfig()->DetectTerrainConfig);
        const auto& listener = host.AddBehavior(std::make_unique<TerrainListener>(host, bench.Session()));
        bench.Step(2);
        EXPECT_EQ(listener.heard, sides) << position.ToString();
    }
}

}  // namespace

}  // namespace Vantrell::Qelm
