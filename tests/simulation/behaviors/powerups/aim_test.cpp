/*
 * Checks how a powerup gets its direction: how an aim is forced into the allowed arcs, how a
 * direction is read from its source, and how automatic aiming and the aim cone choose a target.
 * The tests put a host on a PowerupBench with rivals at set places, attach the behavior and read
 * the aim or the targets. Angles are in degrees in the arcs, but aims of the simulation count in
 * steps of 5 degrees, so 18 is up and 36 is back.
 */
#include "simulation/behaviors/powerups/aim.h"

#include "powerup_bench.h"
#include "simulation/behaviors/powerups/auto_aim.h"

namespace Vantrell::Qelm {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using Mode = AimConfig::ConstraintMode;
using Source = Direction::InputSource;
using Priority = AutoAimConfig::TargetPriority;

AimConfig Arcs(Mode mode, AngleConstraint a = {}, AngleConstraint b = {}) { return {.Mode = mode, .A = a, .B = b}; }

TEST(Aim, IsMovedIntoTheArcWithTheNearestCentre) {
    // An arc is a width and a centre, so {90, 180} spans 135 to 225. The arc is chosen by its
    // centre, even if the aim already lies in another: with Mirror, 70 is inside the arc of 160
    // about 0, but 120 is nearer than 0, so it moves to 115. At equal distance the first arc wins,
    // as 90 gives 45. Half of 45 is rounded up to 23.
    const AimConfig forward = Arcs(Mode::Single), both = Arcs(Mode::Double, {90, 0}, {90, 180});
    const struct {
        AimConfig config;
        int aim, constrained;
    } cases[] = {{forward, 350, 350},
                 {forward, 50, 45},
                 {forward, 300, 315},
                 {forward, 180, 315},
                 {forward, 360, 360},
                 {Arcs(Mode::Single, {45, 0}), 90, 23},
                 {Arcs(Mode::Single, {360, 0}), 10, 180},
                 {both, 90, 45},
                 {both, 100, 135},
                 {Arcs(Mode::Mirror, {160, 0}, {10, 120}), 70, 115},
                 {Arcs(Mode::Unconstrained), 123, 123},
                 {SimulationExtensions::ToAimConfig(PowerupAimType::FWD120), 100, 60}};
    for (const auto& [config, aim, constrained] : cases) EXPECT_EQ(config.Constrain(aim), constrained) << aim;
    // These are steps: 36 is 180 degrees and goes to 6, which is 30 degrees, the edge of a 60
    // degree arc.
    EXPECT_EQ(SimulationExtensions::ConstrainAim(36, PowerupAimType::FWD60), 6);
    EXPECT_EQ(SimulationExtensions::ConstrainAim(37, PowerupAimType::FWD180), 54);
    EXPECT_EQ(SimulationExtensions::ConstrainAim(40, PowerupAimType::FULL360), 40);
}

TEST(Direction, ComesFromItsSource) {
    PowerupBench bench;
    PowerupEntity& aimed = bench.Host(Sawblade, Units(0, 5), Aimed(90));
    BodyOf(aimed).AutoAim = 36;
    aimed.GetBody()->SetVelocity(Units(-3, 4));
    bench.Place(0, bench.Position(), Units(0, -2));
    const auto input = [](AimConfig aim) {
        return Direction{.Source = Source::Input, .AimConfig = std::make_shared<AimConfig>(aim)};
    };
    const Direction ofOwner{.Source = Source::Velocity, .VelocitySource = Direction::EntitySource::Owner};
    const Direction constrained{.Source = Source::Velocity, .VelocityConstraint = PowerupAimType::FWD180};
    // The host's input points up, its automatic aim back, its velocity up and back and its owner's
    // velocity down, so a mixed-up source shows in the result. Velocities come out with length 1,
    // (-3, 4) as (-0.6, 0.8), but a constrained one is turned to the edge of its arc and stays 5
    // long.
    const struct {
        Direction direction;
        double x, y;
    } cases[] = {{{}, 0, 0},
                 {{.Source = Source::Fixed, .Fixed = Units(2, 3)}, 2, 3},
                 {{.Source = Source::AutoAim}, -1, 0},
                 {{.Source = Source::Input}, 0, 1},
                 {input(Arcs(Mode::Single)), 0.71, 0.71},
                 {input(Arcs(Mode::DefaultDirection)), 1, 0},
                 {{.Source = Source::Velocity}, -0.6, 0.8},
                 {ofOwner, 0, -1},
                 {constrained, 0, 5}};  // it keeps its length
    for (const auto& [direction, x, y] : cases) EXPECT_THAT(direction.Get(aimed, 0), IsAbout(x, y));
}

TEST(Direction, IsNeutralWhereItsSourceHasNothing) {
    PowerupBench bench;
    bench.Step(30);
    const LogCapture log;
    const Direction input{.Source = Source::Input}, autoAim{.Source = Source::AutoAim};
    // The test needs a frame without an input before it; a missing input then gives Right, and a
    // missing automatic aim gives Zero.
    ASSERT_EQ(bench.Runner().GetPrecedingInput(29), nullptr);
    EXPECT_EQ(input.Get(bench.Runner(), 29), Vector2D::Right);
    EXPECT_EQ(input.Get(*bench.Session().PowerupBoxes[0], 0), Vector2D::Right);
    EXPECT_EQ(autoAim.Get(*bench.Session().PowerupBoxes[0], 0), Vector2D::Zero);
    EXPECT_THAT(log.Lines(),
                testing::IsSupersetOf({HasSubstr("Couldn't retrieve Input"), HasSubstr("Could not calculate")}));
}

TEST(Aim, TurnsTheVerticesInUseAboutTheirPivot) {
    PowerupBench bench;
    PowerupEntity& host = bench.Host(7799, Units(0, 0));  // X from 0.5 to 2.5, Y from -1 to 2: beside its centre
    BodyOf(host).AutoAim = 18;
    const LogCapture log;
    // The turn happens on attaching, so the aim is set before. A quarter turn about (0, 1) takes
    // (x, y) to (1 - y, x + 1): X from 0.5 to 2.5 becomes Y from 1.5 to 3.5, and Y from -1 to 2
    // becomes X from -1 to 2. The host has no collider 3, which is only logged.
    bench.Attach<RotatePolygonColliderToAimDirectionOnSetupBehavior>(
        host, RotatePolygonColliderToAimDirectionOnSetupConfig{{0, 3}, {Units(0, 1), {}}});
    const NOX::BoundingBox2D box = static_cast<NOX::NOXPolygonCollider*>(host.FindCollider(0))->Polygon.VertexBounds();
    EXPECT_THAT(Vector2D(box.xMin, box.yMin), IsAbout(-1, 1.5));
    EXPECT_THAT(Vector2D(box.xMax, box.yMax), IsAbout(2, 3.5));
    EXPECT_THAT(log.Lines(), ElementsAre(HasSubstr("can't turn its collider 3")));
}

TEST(AutoAim, PointsAtTheNearestOfTheFirstPriorityThatFindsOne) {
    using Side = Priority::TargetDirection;
    using Proximity = Priority::TargetProximity;
    constexpr auto enemy = EntityFilters::Enemy;
    constexpr int ahead = 0, behind = 36, nobody = 18;
    // The default points up, where no rival stands, so finding nobody cannot be mistaken for a
    // hit.
    const AimConfig any{.A = {}, .B = {}, .DefaultDirection = {.Source = Source::Fixed, .Fixed = Vector2D::Up}};
    AimConfig forward = any;
    forward.Mode = Mode::Single;
    const auto wanting = [](std::vector<Priority> priorities) {
        return AutoAimConfig{.TargetPrioritization = std::move(priorities)};
    };
    AutoAimConfig sighted = wanting({{enemy}}), inclined = sighted;
    sighted.LineOfSightChecking = AutoAimConfig::LineOfSightCheckingMode::CheckTerrain;
    inclined.MaxAimIncline = Units(4);
    // Rivals are given by their distance ahead, negative for behind. A rival at exactly 10 is
    // already out of range. With the wall at 1.5, the sighted case passes over the nearer rival at
    // 4.5 for the one at -6. A tie goes to the rival listed first.
    const struct {
        const char* what;
        PowerupBench::Places rivals;
        AutoAimConfig config;
        const AimConfig& arcs;
        int aim;
    } cases[] = {
        {"the nearest", {6, -4, 70}, wanting({{enemy}}), any, behind},
        {"equally near: the first", {4, -4, 70}, wanting({{enemy}}), any, ahead},
        {"equally near: the first", {-4, 4, 70}, wanting({{enemy}}), any, behind},
        {"by side", {6, -4, 70}, wanting({{enemy, Side::Ahead}}), any, ahead},
        {"by proximity", {6, -4, 70}, wanting({{enemy, Side::Either, Proximity::Far}}), any, ahead},
        {"the next priority",
         {-7, 60, 70},
         wanting({{}, {enemy, Side::Either, Proximity::Near}, {enemy}}),
         any,
         behind},
        {"at the range", {10, 60, 70}, wanting({{enemy}}), any, nobody},
        {"in the arc", {6, -4, 70}, wanting({{enemy}}), forward, ahead},
        {"in sight", {4.5, -6, 70}, sighted, any, behind},
        {"inclined", {5, 60, 70}, inclined, any, ahead + 1},
    };
    for (const auto& [what, rivals, config, arcs, aim] : cases) {
        PowerupBench bench(rivals, ShippedRaceConfig(), PowerupBench::WalledAt(1.5));
        EXPECT_EQ(AutoAimBehavior(bench.Runner(), bench.Session(), config, &arcs).TryAutoAim(0), aim) << what;
    }
}

TEST(AutoAim, GivesWayToThePlayersAimOnlyWhereThatIsAllowed) {
    using enum AutoAimConfig::AimMode;
    PowerupBench bench({-4, 60, 70});
    // The only rival in reach is behind, so a search gives 36, and 0 means that the player's own
    // aim kept it from being applied.
    for (const auto& [mode, aim] : {std::pair{AllowDragOverride, 0}, std::pair{AutoAimOnly, 36}}) {
        PowerupEntity& host = bench.Host(Bare, {}, Aimed(90));
        bench.Attach<AutoAimBehavior>(
            host, AutoAimConfig{.Duration = 1, .AimingMode = mode, .TargetPrioritization = {{EntityFilters::Enemy}}});
        bench.Step(2);
        EXPECT_EQ(BodyOf(host).AutoAim, aim);
    }
}

TEST(OldAutoAim, SearchesOnceUnlessThePlayerHasAimed) {
    const OldAutoAimConfig players{.TargetPlayers = true, .Range = Units(10), .DefaultAim = 9};
    OldAutoAimConfig forward = players, sighted = forward, powerups = players;
    forward.AimType = sighted.AimType = PowerupAimType::FWD180;
    sighted.TerrainCanIntersect = powerups.TargetPowerups = true;
    // With TerrainCanIntersect set, the wall at 2 hides the rival at 6 and the default aim of 9
    // remains. The bomb 3 above is nearer than the rival at -4, hence 18. An aim of 270 degrees is
    // kept as 54 for a Sawblade, but ignored for a Bare host.
    const struct {
        OldAutoAimConfig config;
        int type;
        QelmInput input;
        int aim;
    } cases[] = {{players, Bare, {}, 36},  {forward, Bare, {}, 0},          {sighted, Bare, {}, 9},
                 {powerups, Bare, {}, 18}, {players, Bare, Aimed(270), 36}, {players, Sawblade, Aimed(270), 54}};
    PowerupBench bench({6, -4, 70}, ShippedRaceConfig(), PowerupBench::WalledAt(2));
    bench.Host(HoverBomb, bench.Position() + Units(0, 3));
    for (const auto& [config, type, input, aim] : cases) {
        PowerupEntity& host = bench.Host(type, Units(0, 20), input);
        bench.Attach<OldAutoAimBehavior>(host, config);
        EXPECT_EQ(BodyOf(host).AutoAim, aim);
    }
}

TEST(AimCone, TakesTheNearestOfTheNarrowConeElseTheOneMostInLine) {
    // In the narrow cone the nearer rival wins, (3, 1) over (5, 0). Outside it the one closer to
    // the aim wins even if it is farther away, (5, 4) over (2, 2). Equal rivals give the first in
    // the narrow cone but the last in the wide one. Nobody is taken at exactly 14, without an aim,
    // or behind the wall at 8.
    const struct {
        std::array<Vector2D, 2> rivals;
        QelmInput input;
        std::vector<int> targets;
    } cases[] = {{{Units(5, 0), Units(3, 1)}, Aimed(0), {2}},    {{Units(5, 4), Units(2, 2)}, Aimed(0), {1}},
                 {{Units(5, 0), Units(5, 0)}, Aimed(0), {1}},    {{Units(4, 3), Units(4, 3)}, Aimed(0), {2}},
                 {{Units(-14, 0), Units(5, 0)}, Aimed(180), {}}, {{Units(5, 0), Units(-5, 0)}, {}, {}},
                 {{Units(12, 0), Units(1, 5)}, Aimed(0), {}}};
    for (const auto& [rivals, input, targets] : cases) {
        PowerupBench bench({50, 60, 70}, ShippedRaceConfig(), PowerupBench::WalledAt(8));
        PowerupEntity& host = bench.Host(Bare, {}, input);
        auto& cone =
            bench.Attach<TargetPlayersWithAimConeEntityBehavior>(host, TargetPlayersWithAimConeEntityConfig{Units(14)});
        bench.Step();
        // Placed after the step and followed by a direct update, so the rivals cannot move before
        // the cone looks.
        for (int rival : {1, 2}) bench.Place(rival, bench.Position() + rivals[rival - 1]);
        cone.FixedUpdate(0, false);
        EXPECT_EQ(bench.TargetsOf(host), targets) << rivals[0].ToString();
    }
}

}  // namespace

}  // namespace Vantrell::Qelm
