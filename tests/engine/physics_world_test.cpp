/*
 * Runs small scenes through the physics world and checks how bodies move, rest and bounce, which
 * pairs are found and what is delivered about them. A frame consists of two half steps, and many
 * expected numbers follow from that. FixedUpdate moves the bodies and notes contacts in records,
 * and PostFixedUpdate later hands those records out as collisions, so whatever writes to a record
 * in between changes what arrives. Standing bodies are sorted into buckets along x at the start,
 * and the last test checks these buckets alone.
 */
#include "engine/physics/physics_world.h"

#include <gmock/gmock.h>

#include "support/log_capture.h"
#include "support/physics_scene.h"

namespace Vantrell::NOX {

namespace {

using testing::Each;
using testing::ElementsAre;
using testing::Field;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

using FixedMath::One;

// What gravity adds to a velocity in half of a half step. Each half step adds it once before the body moves and once
// after.
constexpr Fixed Fall = 4817_raw;

TEST(NOXInstance, LetsABodyFallStepByStep) {
    PhysicsScene scene;
    NOXBody& ball = scene.AddCircle({0, 0});
    // Gravity is added before and after each move, so the half steps move at 1, 3, 5, 7, 9 and 11
    // times Fall. After each frame these sum to 4, 16 and 36, which is why the heights grow nearly
    // as 1 to 4 to 9.
    const struct {
        Fixed y, velocity;
    } frames[] = {{-290_raw, -Fall * 4}, {-1158_raw, -Fall * 8}, {-2604_raw, -Fall * 12}};
    for (const auto& frame : frames) {
        scene.Simulate();
        EXPECT_EQ(ball.GetPosition(), Vector2D(0, frame.y));
        EXPECT_EQ(ball.GetVelocity(), Vector2D(0, frame.velocity));
    }
}

TEST(NOXInstance, AppliesAForceInTheFirstHalfStepOnly) {
    PhysicsScene scene;
    NOXBody& ball = scene.AddCircle({0, 0});
    ball.SetGravityScale(0);
    ball.ApplyForce({4, 0});
    scene.Simulate(2);
    // Like gravity, the force is added once before the move and once after it, 1964 each. The
    // three half steps that follow add nothing.
    EXPECT_EQ(ball.GetVelocity(), Vector2D(1964_raw * 2, 0));
}

TEST(NOXInstance, KeepsACapsuleAtRestOnTheGroundUntilItSleeps) {
    PhysicsScene scene;
    scene.AddFlatGround();
    NOXBody& capsule = scene.AddCapsule({}, 2, 1);
    const Vector2D position(0, One - 300_raw);  // a little into the ground, as far as nothing pushes it out
    capsule.SetPosition(position);
    for (int frame = 1; frame <= 100; ++frame) {
        scene.Simulate();
        ASSERT_EQ(capsule.GetPosition(), position) << frame;
        // The velocity is never zero at rest: the last share of gravity comes after the move, and
        // the ground takes it away before the next one. Sleep does not clear it either.
        ASSERT_EQ(capsule.GetVelocity(), Vector2D(0, -Fall)) << frame;
        ASSERT_EQ(capsule.IsSleeping(), frame >= 90) << frame;
    }
}

TEST(NOXInstance, LetsABallBounceWithHalfItsSpeed) {
    PhysicsScene scene;
    scene.AddFlatGround();
    NOXBody& ball = scene.AddCircle({0, 1});
    // Without gravity the ball arrives at exactly 10 and leaves at 10 * 0.5 = 5.
    ball.SetGravityScale(0);
    ball.SetRestitution(FixedMath::Half);
    ball.SetVelocity({0, -10});
    scene.Simulate(5);
    EXPECT_EQ(ball.GetVelocity(), Vector2D(0, 5));
}

// Two sensors that lie over each other are found in both half steps, from both sides, and in each bucket that both
// share.
TEST(NOXInstance, FindsAPairOncePerSideAndBucket) {
    const struct {
        double x1, x2;
        size_t contacts;
    } cases[] = {{50, 51, 4}, {99, 101, 8}, {98, 100.9, 6}, {-50, -49, 4}, {1000, 1001, 4}};
    for (const auto& c : cases) {
        PhysicsScene scene;
        for (double x : {c.x1, c.x2}) {
            NOXBody& ball = scene.AddCircle({x, 0.0}, 1.5);
            ball.SetGravityScale(0);
            // Sensors without gravity stay where they are, so the second half step finds what the
            // first one found. At 99 and 101 both reach over the border at 100, which makes 2 half
            // steps * 2 sides * 2 buckets = 8.
            ball.GetCollider(0).Sensor = true;
        }
        scene.Simulate();
        EXPECT_THAT(scene.World.GetActiveContacts(), SizeIs(c.contacts)) << c.x1;
        // Each contact is told to both of its bodies.
        EXPECT_THAT(scene.Collisions, SizeIs(2 * c.contacts)) << c.x1;
    }
}

TEST(NOXInstance, FindsStandingBodiesWhereTheyStoodAtTheStart) {
    // A standing body stays listed in the bucket of its first place, but its position and its
    // Enabled flag are read anew. So a move to 20 is followed, while one to 220 leaves it in a
    // bucket where nobody near it looks.
    const struct {
        const char* what;
        void (*change)(PhysicsScene&, NOXBody& standing);
        bool touches;
    } cases[] = {
        {"untouched", [](PhysicsScene&, NOXBody&) {}, true},
        {"destroyed", [](PhysicsScene& scene, NOXBody& standing) { scene.World.DestroyBody(&standing); }, true},
        {"moved within its bucket",
         [](PhysicsScene&, NOXBody& standing) {
             standing.SetPosition({20, 0});
         },
         true},
        {"moved to another bucket",
         [](PhysicsScene&, NOXBody& standing) {
             standing.SetPosition({220, 0});
         },
         false},
        {"disabled", [](PhysicsScene&, NOXBody& standing) { standing.GetCollider(0).Enabled = false; }, false},
    };
    for (const auto& c : cases) {
        PhysicsScene scene;
        NOXBody& standing = scene.AddBox({0, 0}, 1, 1, PhysicsScene::LevelObject);
        scene.Simulate();
        c.change(scene, standing);
        // The position is read even after DestroyBody, so the world must not free the body at
        // once.
        scene.AddCircle(standing.GetPosition());
        scene.Simulate(2);
        EXPECT_EQ(!scene.Collisions.empty(), c.touches) << c.what;
    }

    PhysicsScene scene;
    scene.Simulate();
    scene.AddBox({0, 0}, 1, 1, PhysicsScene::LevelObject);
    scene.AddCircle({0, 0});
    scene.Simulate(2);
    EXPECT_THAT(scene.Collisions, IsEmpty()) << "added after the start";
}

TEST(NOXInstance, PointsNormalsFromTheFirstBodyToTheSecond) {
    using Add = NOXBody& (*)(PhysicsScene&, Vector2D);
    const Add circle = [](PhysicsScene& scene, Vector2D position) -> NOXBody& { return scene.AddCircle(position); };
    const Add box = [](PhysicsScene& scene, Vector2D position) -> NOXBody& { return scene.AddBox(position); };
    const Add ground = [](PhysicsScene& scene, Vector2D) -> NOXBody& { return scene.AddFlatGround(); };
    for (const Add lower : {circle, box, ground}) {
        for (const Add upper : {circle, box}) {
            PhysicsScene scene;
            NOXBody& below = lower(scene, {0, 0});
            // The surface of the ground is at 0, whereas a lower circle or box has its centre
            // there and reaches higher.
            upper(scene, lower == ground ? Vector2D(0.0, 0.45) : Vector2D(0.0, 0.9));
            scene.Simulate();
            ASSERT_THAT(scene.World.GetActiveContacts(), Not(IsEmpty()));
            for (const NOXManifold* contact : scene.World.GetActiveContacts()) {
                // A pair may be recorded with either body as A, so the expected sign depends on
                // which one it is. The 65000 below asks for a normal that is upright to about
                // 0.99.
                EXPECT_EQ(contact->Normal.Y > 0, contact->A == &below);
                EXPECT_GT(contact->Normal.Y.raw * (contact->A == &below ? 1 : -1), 65000);
            }
        }
    }
}

// Both half steps write into the same records. These two touch in the first one; in the second, only their boxes do.
TEST(NOXInstance, DeliversWhatTheSecondHalfStepLeftInTheRecords) {
    PhysicsScene scene;
    scene.AddCircle({0.0, 0.0}).SetVelocity({-4, -4});
    // The centres start 0.92 apart and part along the diagonal, where circles come free sooner
    // than their boxes. The two contacts of the first half step, each told to both bodies, make
    // four collisions, but their points are gone.
    scene.AddCircle({0.65, 0.65}).SetVelocity({4, 4});
    scene.Simulate();
    EXPECT_THAT(scene.Collisions, SizeIs(4));
    EXPECT_THAT(scene.Collisions, Each(Field(&PhysicsScene::Collision::contacts, IsEmpty())));
}

TEST(NOXInstance, DeliversNothingFromARecordThatACastHasTaken) {
    PhysicsScene scene;
    NOXBody& left = scene.AddCircle({0.0, 0.0});
    scene.AddCircle({0.9, 0.0}).SetVelocity({100, 0});  // far away after the first half step
    scene.World.CreateBucketContainers(0, One);
    // The two halves of a frame are called by hand, as the cast has to come between them. It takes
    // one of the two records for its own result, so one contact is left, told to both bodies.
    scene.World.FixedUpdate(0, 1, false);
    ASSERT_THAT(scene.World.GetActiveContacts(), SizeIs(2));
    EXPECT_THAT(
        scene.World.PolygonCastAllBodies(left.GetPosition(), Matrix2D(Fixed(0)), NOXPolygon(One, One), -1, nullptr),
        SizeIs(1));
    scene.World.PostFixedUpdate(0);
    EXPECT_THAT(scene.Collisions, SizeIs(2));
}

TEST(NOXInstance, WarnsOfCollidersThatItCannotCompare) {
    LogCapture log;
    PhysicsScene scene;
    scene.AddFlatGround();
    NOXBody& body = scene.Add({0, 0});
    body.AddCollider(std::make_unique<NOXLineCollider>(&body, false, NOXLayer::PowerUpLayer, NOXLayer::PowerUpLayer,
                                                       std::array<Vector2D, 2>{{{0, 0}, {1, 0}}}, false, Vector2D{}));
    // Without gravity the line stays on the ground, so the pair keeps meeting and is logged
    // instead of delivered.
    body.SetGravityScale(0);
    scene.Simulate();
    const char* warning = "warning Engine:Unhandled collision comparison: NOXLineCollider vs NOXLineCollider";
    EXPECT_THAT(log.Lines(), ElementsAre(warning, warning));
    EXPECT_THAT(scene.Collisions, IsEmpty());
}

TEST(NOXInstance, KeepsMovingBodiesWithinLimitsAndAwake) {
    PhysicsScene scene;
    NOXBody& ball = scene.AddCircle({30, -30});
    NOXBody& standing = scene.AddCircle({30, 30}, 1, PhysicsScene::LevelObject);
    scene.Simulate();
    // Put to sleep by hand, so that the clamp has something to wake. The level object also lies
    // outside the limits but keeps its place.
    ball.SetSleeping(true);
    scene.World.ClampBodyPositions(-One, One, -One * 2, One * 2);
    EXPECT_EQ(ball.GetPosition(), Vector2D(1, -2));
    EXPECT_FALSE(ball.IsSleeping());
    EXPECT_EQ(standing.GetPosition(), Vector2D(30, 30));
}

TEST(NOXBucketContainer, CoversEveryPlace) {
    const NOXBucketContainer buckets(-One * 100, One * 250);
    // Borders lie at multiples of 100 counted from 0, not from the start of the track: 99 is still
    // in bucket 0 and 100 in bucket 1. Places beyond either end fall into the first or last
    // bucket, so 2000 gives 3. A reversed range such as 300 to 0 shrinks to the bucket of its
    // first number.
    const struct {
        int minX, maxX, first, last;
    } cases[] = {{-500, -50, 0, 0}, {0, 99, 0, 0},      {99, 100, 0, 1},
                 {250, 350, 2, 3},  {2000, 2001, 3, 3}, {300, 0, 3, 3}};
    for (const auto& c : cases) {
        const auto range = buckets.GetBucketRange(One * c.minX, One * c.maxX);
        EXPECT_EQ(range.first, c.first) << c.minX;
        EXPECT_EQ(range.last, c.last) << c.minX;
    }
    // Bucket 3 is the last, and asking for one beyond it gives an empty list.
    EXPECT_THAT(buckets.GetAllInBucket(4), IsEmpty());
    EXPECT_EQ(NOXBucketContainer(One * 500, -One * 500).GetBucketRange(0, One * 1000).last, 0)
        << "a track without length";
}

}  // namespace

}  // namespace Vantrell::NOX
