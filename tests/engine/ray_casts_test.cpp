/*
 * Casts rays and polygons through small physics scenes and compares the bodies reported, their
 * order and the contact data. Scenes are filled first and simulated once before the casts, with
 * gravity switched off where positions must hold exactly. RaycastAllBodies gives detailed hits,
 * RaycastAllBodiesFast a mere yes or no, and PolygonCastAllBodies the bodies touched; the three
 * differ in how they treat sensors and near misses, and the tests hold them to those differences.
 */
#include <algorithm>
#include <cmath>
#include <gmock/gmock.h>

#include "support/physics_scene.h"

namespace Vantrell::NOX {

namespace {

using testing::Each;
using testing::ElementsAre;
using testing::Field;
using testing::Lt;
using testing::SizeIs;

using FixedMath::One;
// In two's complement -1 has all bits set, so this mask lets every layer through.
constexpr int Everything = -1;

// The type of the body hit, which tells which one it is; the point; the normal.
std::string Describe(const RayCastQuery& hit) {
    // Adding 0.0 turns a negative zero into a plain one, which would otherwise print as -0 and
    // spoil the comparison.
    const auto tenths = [](Fixed number) { return std::round(FixedMath::ToDouble(number) * 10) / 10 + 0.0; };
    return Format("{0}: {1} {2}, {3} {4}", hit.EntityHitType, tenths(hit.CollisionPoint.X),
                  tenths(hit.CollisionPoint.Y), tenths(hit.Normal.X), tenths(hit.Normal.Y));
}

TEST(RayCast, MeetsEveryKindOfCollider) {
    PhysicsScene scene;
    scene.AddCircle({10, 0}, 1, 7001).SetGravityScale(0);
    NOXBody& box = scene.AddBox({20, 0}, 2, 1, 7002);
    box.SetGravityScale(0);
    // The hits below stay at x = 18 and y = 1, as for an upright box with half sizes 2 and 1.
    // Turned, it would be met at 19 and 2.
    box.SetRotation(FixedMath::PiOverTwo);  // rays don't see it turned
    // The sides meet at (32, 0) and climb 4 over a width of 2, so at height 2 they stand at x = 31
    // and 33. Their normals are (±4, 2) / sqrt(20), about (±0.9, 0.4).
    scene.AddGround(std::array<Vector2D, 3>{{{34, 4}, {32, 0}, {30, 4}}});
    scene.Simulate();

    // A ray that starts inside the box reports its start as the point and an upward normal. One
    // without length reports the point relative to the box's centre: (21, 0.5) - (20, 0) = (1,
    // 0.5).
    const struct {
        const char* what;
        Vector2D start, end;
        std::vector<std::string> hits;
        // This can be true although hits is empty. At height 0.9 the ball's surface begins at 10 -
        // sqrt(1 - 0.81), about 9.56, so a ray ending at 9.1 misses it, yet the fast test says
        // yes.
        bool fast;  // the answer to whether there is any
    } cases[] = {
        {"through the ball", {5, 0}, {15, 0}, {"7001: 9 0, -1 0"}, true},
        {"out of the ball, beyond the end", {10.0, 0.0}, {10.5, 0.0}, {"7001: 11 0, 1 0"}, true},
        {"a little short of the ball", {5.0, 0.9}, {9.1, 0.9}, {}, true},
        {"away from the ball", {9.1, 0.9}, {5.0, 0.9}, {}, false},
        {"past the ball", {5, 2}, {15, 2}, {}, false},
        {"onto the box", {20, 5}, {20, 0}, {"7002: 20 1, 0 1"}, true},
        {"short of the box", {20, 5}, {20, 2}, {}, false},
        {"along the box", {15.0, 1.1}, {25.0, 1.1}, {}, false},
        {"out of the box", {20, 0}, {25, 0}, {"7002: 20 0, 0 1"}, true},
        {"a point in the box, told from its middle", {21.0, 0.5}, {21.0, 0.5}, {"7002: 1 0.5, 0 1"}, true},
        {"a point beside the box", {17.0, 0.5}, {17.0, 0.5}, {}, false},
        {"across a valley", {29, 2}, {35, 2}, {"2: 31 2, 0.9 0.4", "2: 33 2, -0.9 0.4"}, true},
        {"back across it", {35, 2}, {29, 2}, {"2: 33 2, -0.9 0.4", "2: 31 2, 0.9 0.4"}, true},
        {"up the side of the valley", {32, 0}, {34, 4}, {"2: 32 0, 0.9 0.4", "2: 34 4, -0.9 0.4"}, true},
        {"between its sides", {31.5, 2.0}, {32.5, 2.0}, {}, false},
        {"through everything",
         {0, 0},
         {40, 0},
         {"7001: 9 0, -1 0", "7002: 18 0, -1 0", "2: 32 0, 0.9 0.4", "2: 32 0, -0.9 0.4"},
         true},
    };
    for (const auto& c : cases) {
        std::vector<std::string> hits;
        for (const RayCastQuery* hit : scene.World.RaycastAllBodies(c.start, c.end, Everything, nullptr)) {
            EXPECT_TRUE(hit->Hit);
            hits.push_back(Describe(*hit));
        }
        // Whole lists are compared, so the order from the ray's start outwards is checked as well;
        // casting back across the valley reverses it.
        EXPECT_EQ(hits, c.hits) << c.what;
        EXPECT_EQ(scene.World.RaycastAllBodiesFast(c.start, c.end, Everything, nullptr, false), c.fast) << c.what;
    }
}

TEST(RayCast, LeavesOutSensorsOtherLayersAndTheIgnoredBody) {
    PhysicsScene scene;
    NOXBody& ball = scene.AddCircle({10, 0});
    scene.Simulate();
    const auto hits = [&](int layerMask, const NOXBody* ignoreBody, bool checkSensor) {
        const NOXPolygon polygon(One, One);
        // The answers are, in order, the detailed ray, the fast ray and the polygon. Only the fast
        // ray takes checkSensor.
        return std::vector{
            !scene.World.RaycastAllBodies({5, 0}, {15, 0}, layerMask, ignoreBody).empty(),
            scene.World.RaycastAllBodiesFast({5, 0}, {15, 0}, layerMask, ignoreBody, checkSensor),
            !scene.World.PolygonCastAllBodies({10, 0}, Matrix2D(Fixed(0)), polygon, layerMask, ignoreBody).empty()};
    };
    ball.GetCollider(0).Enabled = false;  // makes no difference to casts
    EXPECT_THAT(hits(NOXLayer::PowerUpLayer, nullptr, false), ElementsAre(true, true, true));
    EXPECT_THAT(hits(~NOXLayer::PowerUpLayer, nullptr, false), ElementsAre(false, false, false));
    EXPECT_THAT(hits(Everything, &ball, false), ElementsAre(false, false, false));
    ball.GetCollider(0).Sensor = true;
    // A sensor is skipped by the detailed ray in both calls, is seen by the fast ray just on
    // request, and is found by the polygon cast either way.
    EXPECT_THAT(hits(Everything, nullptr, false), ElementsAre(false, false, true));
    EXPECT_THAT(hits(Everything, nullptr, true), ElementsAre(false, true, true));
}

TEST(RayCast, SortsTheFirst32HitsAndDropsTheOthers) {
    PhysicsScene scene;
    // As 7 and 40 share no factor, i * 7 % 40 takes each value from 0 to 39 once. The balls thus
    // fill x = 10 to 88 in scattered order, while their types count up in the order of creation.
    for (int i = 0; i < 40; ++i) scene.AddCircle({i * 7 % 40 * 2 + 10, 0}, 0.5, PhysicsScene::Powerup + i);
    scene.Simulate();
    const auto& hits = scene.World.RaycastAllBodies({0, 0}, {95, 0}, Everything, nullptr);
    EXPECT_THAT(hits, SizeIs(32));
    // The hits kept are those of the 32 bodies added first, not the 32 nearest.
    EXPECT_THAT(hits, Each(Field(&RayCastQuery::EntityHitType, Lt(PhysicsScene::Powerup + 32))));
    EXPECT_TRUE(std::ranges::is_sorted(hits, {}, [](const RayCastQuery* hit) { return hit->CollisionPoint.X; }));
}

// The server compares 32 bits of the squared distances, too.
TEST(RayCast, TurnsTheOrderOfHitsRoundBeyond181Units) {
    PhysicsScene scene;
    scene.AddBox({10, 0}, 1, 1, 7001);
    scene.AddBox({195, 0}, 1, 1, 7002);
    scene.Simulate();
    const auto& hits = scene.World.RaycastAllBodies({0, 0}, {200, 0}, Everything, nullptr);
    ASSERT_THAT(hits, SizeIs(2));
    // The near faces are 9 and 194 away. 194 squared is 37636, too large for a signed number with
    // 16 whole bits, so it wraps to -27900 and sorts before 81.
    EXPECT_EQ(hits[0]->EntityHitType, 7002);
}

TEST(PolygonCast, TellsWhichMovingBodiesItTouches) {
    PhysicsScene scene;
    scene.AddCircle({10, 0}, 1, 7001).SetGravityScale(0);
    scene.AddBox({13, 0}, 1, 1, 7002).SetGravityScale(0);
    // This box lies right under the ball, yet the cases never list it: the cast passes over such
    // level objects.
    scene.AddBox({10, 0}, 1, 1, PhysicsScene::LevelObject);
    scene.Simulate();
    const struct {
        const char* what;
        Vector2D position;
        Fixed rotation;
        std::vector<int> types;
    } cases[] = {
        {"over both", {11.5, 0.0}, 0, {7001, 7002}},
        {"over the ball", {9, 0}, 0, {7001}},
        {"beside the ball", {7.9, 0.0}, 0, {}},
        {"above the box", {13.0, 1.4}, 0, {}},
        {"above the box, turned upright", {13.0, 1.4}, FixedMath::PiOverTwo, {7002}},
    };
    // Half sizes 1 and 0.25: at height 1.4 the flat polygon ends at 1.15, above the box's top at
    // 1, but turned upright it reaches down to 0.4.
    const NOXPolygon polygon(One, One / 4);
    for (const auto& c : cases) {
        std::vector<int> types;
        for (const RayCastQuery* hit :
             scene.World.PolygonCastAllBodies(c.position, Matrix2D(c.rotation), polygon, Everything, nullptr)) {
            types.push_back(hit->EntityHitType);
            // A polygon cast reports bodies without contact data, so being in the list is what
            // counts as touching, not the Hit flag.
            EXPECT_FALSE(hit->Hit);
            EXPECT_EQ(hit->CollisionPoint, Vector2D::Zero);
        }
        EXPECT_EQ(types, c.types) << c.what;
    }
}

}  // namespace

}  // namespace Vantrell::NOX
