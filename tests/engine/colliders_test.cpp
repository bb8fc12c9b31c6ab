/*
 * Asks line colliders which of their segments lie near a box, and checks a collider's description.
 * The ground is a strip of points one unit apart, so a segment can be told by the X of its start.
 * Results are compared in order, because the same segments may come back in another order when the
 * box is wider. The body matters too, since its position shifts the segments.
 */
#include "engine/physics/colliders.h"

#include <gmock/gmock.h>

#include "engine/physics/body.h"
#include "engine/physics/collision_layers.h"

namespace Vantrell::NOX {

namespace {

using testing::ElementsAreArray;

using FixedMath::One;

// The ground through these heights, one unit apart, from X = 0 on.
NOXLineCollider GroundLine(NOXBody& body, std::initializer_list<int> heights, Vector2D position = {}) {
    std::vector<Vector2D> points;
    // The size is read before the point is added, so the first point gets X = 0.
    for (int height : heights) points.emplace_back(static_cast<int>(points.size()), height);
    return {&body, false, NOXLayer::TerrainLayer, NOXLayer::TerrainHitMask, points, false, position};
}

TEST(NOXLineCollider, FindsTheSegmentsNearABoxInTheOrderOfTheServer) {
    NOXBody body;
    const NOXLineCollider ground = GroundLine(body, {0, 0, 5, 0, 0});
    // x and y are the centre of the box. Heights 0, 0, 5, 0, 0 make a peak between two flat ends.
    // A segment may be found without overlap in X: the box from 1.25 to 1.75 also gets the
    // segments that start at 0 and 2. Upward there is some slack, as a top edge at -0.05 still
    // finds the ground and one at -0.15 does not. Sideways, a right edge at 0 finds it and one at
    // -0.1 does not.
    const struct {
        const char* what;
        double x, y, width, height;
        std::vector<int> starts;  // X of the segments' starts
    } cases[] = {
        {"within one bucket: as the strip runs", 1.5, 0.0, 0.5, 10.0, {0, 1, 2}},
        {"over two buckets: each backward, without doubles", 2.0, 0.0, 0.5, 10.0, {2, 1, 0, 3}},
        {"over everything: the last bucket first", 2.0, 0.0, 9.0, 10.0, {3, 2, 1, 0}},
        {"high above the flat parts", 2.0, 4.0, 9.0, 1.0, {2, 1}},
        {"a little below", 0.5, -0.55, 0.5, 1.0, {0, 1}},
        {"too far below", 0.5, -0.65, 0.5, 1.0, {}},
        {"touching the left end", -0.5, 0.0, 1.0, 1.0, {0, 1}},
        {"left of it", -0.6, 0.0, 1.0, 1.0, {}},
        {"right of it", 4.6, 0.0, 1.0, 1.0, {}},
    };
    for (const auto& c : cases) {
        std::vector<LineSegment> found;
        ground.GetRelevantLineSegments(FixedMath::Create(c.x), FixedMath::Create(c.y), FixedMath::Create(c.width),
                                       FixedMath::Create(c.height), found);
        std::vector<int> starts;
        for (const LineSegment& segment : found) starts.push_back(FixedMath::ToInt(segment.Start.X));
        EXPECT_THAT(starts, ElementsAreArray(c.starts)) << c.what;
    }
}

TEST(NOXLineCollider, FollowsItsBody) {
    NOXBody body;
    body.Static = true;
    auto& ground = body.AddCollider(
        std::make_unique<NOXLineCollider>(&body, false, NOXLayer::TerrainLayer, NOXLayer::TerrainHitMask,
                                          std::array<Vector2D, 2>{{{0, 0}, {3, 1}}}, false, Vector2D{}));
    // The collider is already added, and its box and segments must still move along, even though
    // the body is static.
    body.SetPosition({10, 20});
    EXPECT_EQ(body.GetBoundingBox(), BoundingBox2D(Vector2D(10, 20), Vector2D(13, 21)));

    std::vector<LineSegment> found;
    ground.GetRelevantLineSegments(One * 12, One * 20, One, One, found);
    ASSERT_EQ(found.size(), 1u);
    // The normal points down, at right angles to a rise of 1 over 3. Its last digits come from
    // fixed-point rounding and are part of the test.
    EXPECT_EQ(found[0].ToString(), "(10F,20F) -> (13F,21F), N:(0.31643677F,-0.9493103F)");
}

TEST(NOXLineCollider, HasNoSegmentsWithoutWidth) {
    NOXBody body;
    // No point, one point, and two points above each other, which have height but no width to
    // divide into buckets.
    const std::vector<Vector2D> strips[] = {{}, {{1, 1}}, {{1, 1}, {1, 5}}};
    for (const auto& strip : strips) {
        const NOXLineCollider line(&body, false, 0, 0, strip, false, {});
        std::vector<LineSegment> found;
        line.GetRelevantLineSegments(One, One, One * 9, One * 9, found);
        // A box without size, right on the point that two of the strips start with.
        line.GetRelevantLineSegments(One, One, 0, 0, found);
        EXPECT_TRUE(found.empty()) << strip.size();
    }
}

TEST(NOXCollider, SaysWhatItIs) {
    NOXBody body;
    // There is no owner, so the text has to come from the body and the collider alone.
    body.AttachTerrain(nullptr);
    const NOXCircleCollider circle(&body, FixedMath::Half, true, NOXLayer::PowerUpLayer, NOXLayer::HitPlayer);
    EXPECT_EQ(circle.ToString(),
              "NOXCircleCollider, Body 2, Sensor True, Layer: PowerUpLayer, Layermask: HitPlayer, Radius 0.5");
}

}  // namespace

}  // namespace Vantrell::NOX
