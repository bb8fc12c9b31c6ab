/*
 * Calls the collision routine of each pair of shapes directly, without a world, and compares the
 * contacts, normal and depth that it writes into a manifold. Box and Ground wrap a body with its
 * collider, and Ground also holds the records for the segments that are hit. A polygon on the
 * ground takes two calls in order: HandleCollision fills a record per segment, then
 * FindBestFromMultiple leaves one of them touching. The direction of the normal depends on the
 * routine, so each test states its own.
 */
#include "engine/physics/pair_tests.h"

#include <cmath>
#include <gmock/gmock.h>

namespace Vantrell::NOX {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

constexpr double RootTolerance = 0.005;  // roots are no finer than 1/256

// Each axis is compared by itself, and the vector is printed because the expected numbers alone
// would not explain a failure.
MATCHER_P2(Near, x, y, "") {
    *result_listener << arg.ToString();
    return std::abs(FixedMath::ToDouble(arg.X) - x) < RootTolerance &&
           std::abs(FixedMath::ToDouble(arg.Y) - y) < RootTolerance;
}

// Only the first ContactCount entries belong to the collision, so the rest of the array is left
// out.
std::vector<Vector2D> ContactsOf(const NOXManifold& manifold) {
    return {manifold.Contacts.begin(), manifold.Contacts.begin() + manifold.ContactCount};
}

NOXCircleCollider& AddCircle(NOXBody& body, double radius, Vector2D offset = {}, bool sensor = false) {
    return body.AddCollider(
        std::make_unique<NOXCircleCollider>(&body, FixedMath::Create(radius), sensor, 1, 1, offset));
}

// A square that is 1.0 wide.
struct Box {
    explicit Box(Vector2D position, double angle = 0) {
        body.SetPosition(position);
        body.SetRotation(FixedMath::Create(angle));
    }
    // The rotation comes from the collider, not from the body, so SetRotation must have reached
    // the collider before this is called.
    PlacedPolygon Placed() const { return {body.GetPosition(), collider.RotationMatrix, collider.Polygon, false}; }

    NOXBody body;
    // The sizes are half extents. The body has to be declared before this member, as it is used to
    // build it.
    NOXPolygonCollider& collider =
        body.AddCollider(std::make_unique<NOXPolygonCollider>(&body, false, 1, 1, FixedMath::Half, FixedMath::Half));
};

constexpr double Eighth = 0.785398;  // of a full turn

// Ground is solid from above when its points run from right to left.
struct Ground {
    explicit Ground(std::vector<Vector2D> points)
        : line(body.AddCollider(std::make_unique<NOXLineCollider>(&body, false, 1, 1, points, false, Vector2D::Zero))) {
    }

    // ContactCount alone tells whether a record is in use. FindBestFromMultiple drops a record by
    // bringing that count to zero.
    std::vector<NOXManifold*> Touching() {
        std::vector<NOXManifold*> touching;
        for (NOXManifold& record : records)
            if (record.ContactCount > 0) touching.push_back(&record);
        return touching;
    }

    NOXBody body;
    NOXLineCollider& line;
    std::array<NOXManifold, MaxCollisionManifolds> records;
    // These point into the records of this very object, so a Ground must stay where it was built:
    // a copy would write into the records of the first.
    LineManifolds manifolds{&records[0], &records[1], &records[2], &records[3], &records[4]};
    std::vector<LineSegment> segments;
};

TEST(CircleAgainstCircle, TouchesOnlyWhenTheCirclesOverlap) {
    // The normal points from the first circle to the second. Circles that just meet, 0.5 + 0.5 = 1
    // apart, do not touch. Two in one place have no direction between them and get (1, 0) with a
    // depth of 0.5.
    const struct {
        const char* what;
        Vector2D from, to;
        int contacts;
        double normalX, normalY, depth;
    } cases[] = {
        {"side by side", {0, 0}, {1, 0}, 0, 0, 0, 0},
        {"overlapping a little", {0, 0}, {0.99, 0.0}, 1, 1, 0, 0.01},
        {"one below the other", {0, 0}, {0.0, -0.75}, 1, 0, -1, 0.25},
        {"in one place", {3, 3}, {3, 3}, 1, 1, 0, 0.5},
    };
    for (const auto& c : cases) {
        NOXBody a, b;
        a.SetPosition(c.from);
        b.SetPosition(c.to);
        NOXManifold manifold;
        // The offset plays no part.
        NOXCircleCircleCollider::HandleCollision(manifold, a, b, AddCircle(a, 0.5, {7, 7}),
                                                 AddCircle(b, 0.5, {}, true));
        EXPECT_EQ(manifold.ContactCount, c.contacts) << c.what;
        // One sensor of the two is enough to mark the collision, but a miss leaves the mark unset.
        EXPECT_EQ(manifold.IsSensorCollision, c.contacts > 0) << c.what;
        EXPECT_THAT(manifold.Normal, Near(c.normalX, c.normalY)) << c.what;
        EXPECT_NEAR(FixedMath::ToDouble(manifold.Penetration), c.depth, RootTolerance) << c.what;
    }
}

TEST(CircleAgainstPolygon, TouchesFacesCornersAndWhatLiesInside) {
    const Box box({10, 0});
    // The normal points from the circle to the box. At a corner the depth is still measured to the
    // face: a centre at 10.8 is 0.3 from the face at 10.5, which gives 0.5 - 0.3 = 0.2. Beside the
    // corner that depth is already written when the corner turns out to be 0.57 away, so a depth
    // means nothing without a contact.
    const struct {
        const char* what;
        Vector2D centre;
        int contacts;
        double x, y, normalX, normalY, depth;
    } cases[] = {
        {"left face", {9.1, 0.2}, 1, 9.6, 0.2, 1, 0, 0.1},
        {"corner", {10.8, 0.8}, 1, 10.5, 0.5, -0.7071, -0.7071, 0.2},
        {"inside, near the top", {10.1, 0.3}, 1, 10.1, -0.2, 0, -1, 0.5},
        {"beside the corner", {10.9, 0.9}, 0, 0, 0, 0, 0, 0.1},
        {"apart", {11.1, 0.0}, 0, 0, 0, 0, 0, 0},
    };
    for (const auto& c : cases) {
        // A new manifold for each case, since Contacts[0] and the normal are read even after a
        // miss and must then still be zero.
        NOXManifold manifold;
        NOXCirclePolygonCollider::HandleCollision(manifold, c.centre, FixedMath::Half, false, box.Placed());
        EXPECT_EQ(manifold.ContactCount, c.contacts) << c.what;
        EXPECT_THAT(manifold.Contacts[0], Near(c.x, c.y)) << c.what;
        EXPECT_THAT(manifold.Normal, Near(c.normalX, c.normalY)) << c.what;
        EXPECT_NEAR(FixedMath::ToDouble(manifold.Penetration), c.depth, RootTolerance) << c.what;
    }
}

TEST(CircleAgainstGround, GivesOneRecordForEachSegmentThatItRunsInto) {
    const std::vector<Vector2D> flat = {{2, 0}, {-2, 0}};
    const std::vector<Vector2D> valley = {{2, 2}, {0, 0}, {-2, 2}};
    const std::vector<Vector2D> gorge = {{1, 2}, {0, 0}, {-1, 2}};
    const std::vector<Vector2D> pieces = {{1.0, 0.0}, {0.6, 0.0}, {0.2, 0.0}, {-0.2, 0.0}, {-0.6, 0.0}, {-1.0, 0.0}};
    // A segment counts only when the ball does not move away from it. In the valley a velocity of
    // (2, 0) leaves the left side, whose normal is (0.71, 0.71), and runs into the right one. The
    // gorge is steeper, its normals point against each other with a dot product of -0.6, and only
    // one side is kept. All five pieces lie within reach, but the count stops at four.
    const struct {
        const char* what;
        std::vector<Vector2D> ground;
        Vector2D centre, velocity;
        int hits;
    } cases[] = {
        {"resting", flat, {0.0, 0.9}, {0, 0}, 1},
        {"above", flat, {0.0, 1.1}, {0, -1}, 0},
        {"rising", flat, {0.0, 0.9}, {0, 1}, 0},
        {"over the end", flat, {2.5, 0.5}, {0, 0}, 1},
        {"in a valley", valley, {0.0, 1.4}, {0, -1}, 2},
        {"leaving one side of the valley", valley, {0.0, 1.4}, {2, 0}, 1},
        {"in a gorge whose sides face each other", gorge, {0.0, 2.0}, {0, -1}, 1},
        {"on more segments than there are records", pieces, {0.0, 0.2}, {0, -1}, 4},
    };
    for (const auto& c : cases) {
        Ground ground(c.ground);
        NOXBody ball;
        // The circle sits 1 above its body, so this puts its centre at the one in the table.
        // Unlike between two circles, the offset counts here.
        ball.SetPosition(c.centre - Vector2D(0, 1));
        ball.SetVelocity(c.velocity);
        const NOXCircleCollider& circle = AddCircle(ball, 1, {0, 1});
        const int hits =
            NOXCircleLineCollider::HandleCollision(ground.manifolds, ball, circle, ground.line, ground.segments);
        EXPECT_EQ(hits, c.hits) << c.what;
    }
}

TEST(CircleAgainstGround, PointsFromTheGroundToTheCircle) {
    Ground ground({{2, 0}, {-2, 0}});
    NOXBody ball;
    ball.SetPosition({0.5, 0.75});
    NOXCircleLineCollider::HandleCollision(ground.manifolds, ball, AddCircle(ball, 1), ground.line, ground.segments);
    EXPECT_THAT(ContactsOf(ground.records[0]), ElementsAre(Near(0.5, 0)));
    EXPECT_EQ(ground.records[0].Normal, Vector2D::Up);
    EXPECT_EQ(ground.records[0].Penetration, FixedMath::Create(0.25));
}

TEST(PolygonAgainstGround, KeepsTheBestOfSegmentsInLine) {
    // Both rounds share this ground, so the second one also shows that HandleCollision writes over
    // the old records.
    Ground ground({{2, 0}, {0, 0}, {-2, 0}});
    for (const bool canRotate : {false, true}) {
        // The box spans x from -0.4 to 0.6 and so lies over the joint at 0, with its lower face at
        // -0.1, a depth of 0.1 in both segments.
        Box box({0.1, 0.4});
        if (canRotate) box.body.SetIsRotationalBody();
        NOXPolygonLineCollider::HandleCollision(ground.manifolds, box.body, box.collider, ground.line, ground.segments);
        EXPECT_THAT(ground.Touching(), SizeIs(2));

        NOXPolygonLineCollider::FindBestFromMultiple(ground.manifolds, box.body);
        ASSERT_THAT(ground.Touching(), SizeIs(1));
        const NOXManifold& best = *ground.Touching()[0];
        EXPECT_THAT(best.Normal, Near(0, 1));
        EXPECT_THAT(best.LineSegmentNormal, Near(0, 1));
        EXPECT_NEAR(FixedMath::ToDouble(best.Penetration), 0.1, RootTolerance);
    }
}

TEST(PolygonAgainstGround, KeepsTheWallThatItRunsInto) {
    for (const int direction : {-1, 1}) {
        Ground ground({{1, 3}, {0, 0}, {-1, 3}});
        // The box stands in the middle and sinks equally deep into both walls, so only its
        // velocity can decide. Moving left, it keeps the left wall, whose normal points right.
        Box box({0.0, 1.9});
        box.body.SetVelocity(Vector2D(direction, 0));
        NOXPolygonLineCollider::HandleCollision(ground.manifolds, box.body, box.collider, ground.line, ground.segments);
        EXPECT_THAT(ground.Touching(), SizeIs(2));

        NOXPolygonLineCollider::FindBestFromMultiple(ground.manifolds, box.body);
        ASSERT_THAT(ground.Touching(), SizeIs(1));
        EXPECT_THAT(ground.Touching()[0]->LineSegmentNormal, Near(-direction * 0.9487, 0.3162));
    }
}

TEST(PolygonAgainstPolygon, TouchesWhereTheFacesOverlap) {
    const Box lower({0, 0});
    const struct {
        const char* what;
        // Each Box is built in place in the table. A copy would refer to the collider of the box
        // that it was copied from.
        Box upper;
        testing::Matcher<std::vector<Vector2D>> contacts;
        double depth;
    } cases[] = {
        {"apart", Box({0.0, 1.1}), IsEmpty(), 0},
        {"half over the edge", Box({0.5, 0.9}), ElementsAre(Near(0, 0.4), Near(0.5, 0.4)), 0.1},
        {"standing on a corner", Box({0.2, 1.1}, Eighth), ElementsAre(Near(0.2, 0.3929)), 0.1071},
    };
    for (const auto& c : cases) {
        NOXManifold manifold;
        NOXPolygonPolygonCollider::HandleCollision(manifold, c.upper.Placed(), lower.Placed());
        EXPECT_THAT(ContactsOf(manifold), c.contacts) << c.what;
        EXPECT_NEAR(FixedMath::ToDouble(manifold.Penetration), c.depth, RootTolerance) << c.what;
        if (manifold.ContactCount == 0) continue;

        // Here the normal points from the second polygon to the first, the other way round than
        // between circles, so swapping the arguments turns it over.
        EXPECT_THAT(manifold.Normal, Near(0, 1)) << c.what;
        NOXPolygonPolygonCollider::HandleCollision(manifold, lower.Placed(), c.upper.Placed());
        EXPECT_THAT(manifold.Normal, Near(0, -1)) << c.what;
    }
}

}  // namespace

}  // namespace Vantrell::NOX
