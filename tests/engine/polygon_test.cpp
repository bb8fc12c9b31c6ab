/*
 * Checks the hull that NOXPolygon builds from loose points, its vertex limit, its shift to the
 * centre of mass and its support and containment queries, then pins raw results of the capsule
 * point builders. Hull failures are logged and leave a usable polygon, so a LogCapture is set up
 * before the polygons concerned. Exact raw values matter here: reordering fixed-point steps can
 * change the last bits and fail these tests.
 */
#include "engine/physics/polygon.h"

#include <gmock/gmock.h>

#include "support/log_capture.h"

namespace Vantrell::NOX {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// The span looks into the polygon's own storage, so a temporary polygon may be passed only if the
// result is used within the same full expression.
std::span<const Vector2D> Vertices(const NOXPolygon& polygon) {
    return std::span(polygon.Vertices).first(polygon.VertexCount);
}
std::span<const Vector2D> Normals(const NOXPolygon& polygon) {
    return std::span(polygon.Normals).first(polygon.VertexCount);
}

TEST(NOXPolygon, IsTheHullFromTheRightmostLowestCornerOn) {
    // The inner point (0.5, 0.5) and the point (0.5, 0) on the bottom edge must drop out. The hull
    // starts at the greatest x, lowest y on a tie, and runs anticlockwise.
    const Vector2D points[] = {{0, 0}, {0.5, 0.5}, {0, 1}, {1, 1}, {0.5, 0.0}, {1, 0}};
    const NOXPolygon polygon(points);
    EXPECT_THAT(Vertices(polygon), ElementsAre(Vector2D(1, 0), Vector2D(1, 1), Vector2D(0, 1), Vector2D(0, 0)));
    EXPECT_THAT(Normals(polygon), ElementsAre(Vector2D::Right, Vector2D::Up, Vector2D::Left, Vector2D::Down));
    EXPECT_EQ(polygon.VertexBounds(), BoundingBox2D(0, FixedMath::One, 0, FixedMath::One));
}

TEST(NOXPolygon, EndsAHullThatGoesRoundForEver) {
    LogCapture log;
    // All points lie on y = x - 19 in raw units and the last two coincide, so the walk never gets
    // back to its start and has to be cut off.
    const Vector2D points[] = {{-11_raw, -30_raw}, {-35_raw, -54_raw}, {10_raw, -9_raw}, {10_raw, -9_raw}};
    EXPECT_THAT(Vertices(NOXPolygon(points)), SizeIs(3));
    EXPECT_THAT(log.Lines(),
                ElementsAre("error Engine:The hull of a polygon of 4 points doesn't close within 3 vertices"));
}

TEST(NOXPolygon, KeepsToItsRoomForVertices) {
    LogCapture log;
    std::vector<Vector2D> circle;
    for (int i = 0; i < 100; ++i) circle.push_back(Vector2D::CreateRotation(FixedMath::TwoPi * i / 100) * 1000);
    EXPECT_THAT(Vertices(NOXPolygon(circle)), SizeIs(NOXPolygon::MaxPolyVertexCount));
    EXPECT_THAT(Vertices(NOXPolygon(std::span<Vector2D>())), IsEmpty());
    EXPECT_THAT(log.Lines(), SizeIs(2));
}

TEST(NOXPolygon, MovesItsCentreOfMassToTheOrigin) {
    const Vector2D triangle[] = {{1, 1}, {4, 1}, {1, 7}};
    NOXPolygon polygon(triangle);
    Fixed mass, inertia;
    // The area is 3 * 6 / 2 = 9, so density 2 gives mass 18, and the centroid (2, 3) is subtracted
    // from the vertices. The inertia is 45 about the centroid plus 18 * (4 + 9) = 234 for the
    // offset.
    polygon.ComputeMass(FixedMath::One * 2, mass, inertia);
    // (2, -2), (-1, 4) and (-1, -2) but for the last bits, which are the server's.
    EXPECT_THAT(Vertices(polygon), ElementsAre(Vector2D(131089_raw, -131047_raw), Vector2D(-65519_raw, 262169_raw),
                                               Vector2D(-65519_raw, -131047_raw)));
    EXPECT_EQ(mass, FixedMath::One * 18);
    EXPECT_EQ(inertia, 18283428_raw);  // around the origin before: nearly 279

    // Two points enclose no area: the mass is 0 and the vertices stay where they were.
    NOXPolygon line(std::span<const Vector2D>(triangle, 2));
    line.ComputeMass(FixedMath::One, mass, inertia);
    EXPECT_THAT(Vertices(line), ElementsAre(Vector2D(4, 1), Vector2D(1, 1)));
    EXPECT_EQ(mass, Fixed(0));
}

TEST(NOXPolygon, TellsWhatLiesInsideAndFarthest) {
    const NOXPolygon box(FixedMath::One, FixedMath::Half);
    EXPECT_EQ(box.GetSupport(Vector2D::Right), Vector2D(1.0, -0.5));  // the first of two
    EXPECT_EQ(box.GetSupport({-1, 1}), Vector2D(-1.0, 0.5));
    EXPECT_TRUE(box.ContainsPoint({0.9, 0.4}));
    EXPECT_FALSE(box.ContainsPoint({1.1, 0.0}));
    EXPECT_FALSE(box.ContainsPoint({0.0, -0.6}));
}

TEST(Capsule, HasTheSharedBits) {
    const auto points = CreateCapsulePoints(131000_raw, 65537_raw, {7_raw, -9_raw});
    EXPECT_EQ(points[1], Vector2D(-32761_raw, 32723_raw));
    EXPECT_EQ(points[4], Vector2D(-16380_raw, 61099_raw));
    EXPECT_EQ(points[15], Vector2D(-28368_raw, -49131_raw));

    // The third argument sets the size, with twice as many points as its value: 8 gives 16 and 1
    // gives 2.
    const auto squashed = CreateSquashedCapsulePoints(131000_raw, 40001_raw, 8, 50001_raw, {7_raw, -9_raw});
    EXPECT_EQ(squashed.size(), 16u);
    EXPECT_EQ(squashed[2], Vector2D(24947_raw, 109351_raw));
    EXPECT_EQ(squashed[15], Vector2D(40002_raw, -85513_raw));
    EXPECT_THAT(CreateSquashedCapsulePoints(FixedMath::One, FixedMath::One, 1, FixedMath::One, {}), SizeIs(2));
}

}  // namespace

}  // namespace Vantrell::NOX
