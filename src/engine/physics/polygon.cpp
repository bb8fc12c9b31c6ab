/*
 * Builds convex polygons from loose points or as boxes, works out their mass and answers questions
 * about their corners and inside. Set wraps the hull: it starts at a point that must be a corner
 * and asks NextOnHull for the following corner until it is back at the start. The
 * counter-clockwise order that results is what makes the normals point outward and the area
 * positive. The capsule functions only lay out points; they become a polygon when they are handed
 * to Set.
 */
#include "engine/physics/polygon.h"

#include <algorithm>

#include "foundation/log.h"

namespace Vantrell::NOX {

using Core::Log::Loggers;

namespace {

// An extreme point is always a corner of the hull, so the wrap can begin here and come back. Needs
// at least one point.
int RightmostLowest(std::span<const Vector2D> points) {
    int best = 0;
    for (int i = 1; i < std::ssize(points); ++i)
        if (points[i].X > points[best].X || (points[i].X == points[best].X && points[i].Y < points[best].Y)) best = i;
    return best;
}

// The point that has all others on the left of the way to it; the farthest of those in one line.
int NextOnHull(std::span<const Vector2D> points, int current) {
    int next = 0;
    for (int i = 1; i < std::ssize(points); ++i) {
        // The current point gives no direction to compare with, so the next candidate replaces it.
        if (next == current) {
            next = i;
            continue;
        }
        const Vector2D toNext = points[next] - points[current];
        const Vector2D toPoint = points[i] - points[current];
        const Fixed turn = Vector2D::Cross(toNext, toPoint);
        // A negative turn means that the point lies to the right of the way to next. From (1, 0)
        // with next at (0, 1), the point (1, 1) gives -1 * 1 - 1 * 0 = -1 and takes over. A
        // duplicate of the current point also gives way, since its turn is 0 and its distance 0.
        if (turn < 0 || (turn == 0 && toPoint.SqrMagnitude() > toNext.SqrMagnitude())) next = i;
    }
    return next;
}

}  // namespace

void NOXPolygon::Set(std::span<const Vector2D> points) {
    // Reset first, so that a call without points leaves an empty polygon and not the previous one.
    VertexCount = 0;
    _vertexBounds = {};
    if (points.empty()) {
        Loggers::Engine.Error("A polygon needs points");
        return;
    }
    _vertexBounds = BoundingBox2D::Default;
    for (Vector2D point : points) _vertexBounds.MergeWith(point);

    std::array<int, MaxPolyVertexCount> hull;
    const int start = RightmostLowest(points);
    int current = start;
    do {
        const auto end = hull.begin() + VertexCount;
        // Ends the wrap when the array is full or when it returns to a point other than the start,
        // which would go round forever. The check comes before the write, so the array can't
        // overflow. The vertices found so far stay and still get their normals.
        if (end == hull.end() || std::find(hull.begin(), end, current) != end) {
            Loggers::Engine.Error("The hull of a polygon of {0} points doesn't close within {1} vertices",
                                  points.size(), VertexCount);
            break;
        }
        hull[VertexCount] = current;
        Vertices[VertexCount++] = points[current];
        current = NextOnHull(points, current);
    } while (current != start);

    for (int i = 0; i < VertexCount; ++i) {
        const Vector2D edge = Vertices[Next(i)] - Vertices[i];
        // Turns the edge a quarter clockwise: the right side of a box runs upward as (0, 2) and
        // gives (2, 0), so (1, 0) outward.
        Normals[i] = Vector2D::Normalize({edge.Y, -edge.X});
    }
}

void NOXPolygon::SetBox(Fixed halfWidth, Fixed halfHeight) {
    VertexCount = 4;
    _vertexBounds = {-halfWidth, halfWidth, -halfHeight, halfHeight};
    const Vector2D vertices[] = {
        {-halfWidth, -halfHeight}, {halfWidth, -halfHeight}, {halfWidth, halfHeight}, {-halfWidth, halfHeight}};
    // In step with the vertices: the first edge runs along the bottom, from left to right. Vertex
    // 0 is the lower left one here, unlike in Set.
    const Vector2D normals[] = {Vector2D::Down, Vector2D::Right, Vector2D::Up, Vector2D::Left};
    std::ranges::copy(vertices, Vertices.begin());
    std::ranges::copy(normals, Normals.begin());
}

// Adds up the triangles that the origin forms with each edge. A box with half sides of 1 has four
// of them, each with cross 2, area 1 and squares 4: the area is 4 and the second moment 4 * 2 * 4
// / 12, about 2.67. The polygon must have an area, because the centre is divided by it.
void NOXPolygon::ComputeMass(Fixed density, Fixed& mass, Fixed& inertia) {
    constexpr Fixed third = FixedMath::Create(1, 3);
    constexpr Fixed quarter = FixedMath::Create(1, 4);
    Vector2D centre;
    Fixed area;
    Fixed secondMoment;
    for (int i = 0; i < VertexCount; ++i) {
        const Vector2D p = Vertices[i];
        const Vector2D q = Vertices[Next(i)];
        const Fixed cross = Vector2D::Cross(p, q);
        const Fixed triangle = FixedMath::Half * cross;
        centre += p * (third * triangle) + q * (third * triangle);
        // Each product is rounded by itself.
        const Fixed squares = p.Y * p.Y + p.X * p.X + p.X * q.X + q.X * q.X + p.Y * q.Y + q.Y * q.Y;
        secondMoment += third * quarter * cross * squares;
        area += triangle;
    }
    centre = centre * (FixedMath::One / area);
    for (int i = 0; i < VertexCount; ++i) Vertices[i] -= centre;
    mass = density * area;
    inertia = density * secondMoment;
}

Vector2D NOXPolygon::GetSupport(Vector2D direction) const {
    Vector2D best;
    // Starts below any distance, so that a polygon lying wholly against the direction still yields
    // a vertex.
    Fixed farthest = Fixed::FromRaw(INT64_MIN);
    for (int i = 0; i < VertexCount; ++i) {
        const Fixed distance = Vector2D::Dot(Vertices[i], direction);
        if (distance > farthest) {
            farthest = distance;
            best = Vertices[i];
        }
    }
    return best;
}

// Counts the edges that a ray to the right crosses; an odd number means inside. The height check
// treats one end of an edge as outside it, so a corner isn't counted twice. It also skips level
// edges, which would divide by zero. In a box with half sides of 1, the point (0, 0) crosses only
// the right edge, at 1.
bool NOXPolygon::ContainsPoint(Vector2D point) const {
    bool inside = false;
    for (int i = 0; i < VertexCount; ++i) {
        const Vector2D p = Vertices[i];
        const Vector2D q = Vertices[Next(i)];
        if ((point.Y < q.Y) != (point.Y < p.Y) && point.X < p.X + (point.Y - p.Y) / (q.Y - p.Y) * (q.X - p.X))
            inside = !inside;
    }
    return inside;
}

std::array<Vector2D, 16> CreateCapsulePoints(Fixed height, Fixed width, Vector2D offset) {
    constexpr Fixed step = FixedMath::Create(1, 6) * FixedMath::Pi;
    const Fixed radius = width / 2;
    const Fixed centre = height / 2 - radius;  // of the upper half circle; the lower one's lies as far below

    std::array<Vector2D, 16> points;
    const auto addHalf = [&](int index, Fixed side, Fixed centreY, Fixed angle) {
        points[index++] = Vector2D(side, centreY) + offset;
        points[index++] = Vector2D(side, -centreY) + offset;
        for (int i = 0; i < 6; ++i, angle -= step)
            points[index++] =
                Vector2D(radius * FixedMathTrig::Cos(angle), -centreY + radius * FixedMathTrig::Sin(angle)) + offset;
    };
    // Each half is one side and the arc after it, six points 30 degrees apart. The first goes up
    // the left side and over the top, the second down the right side and below. An arc stops one
    // step short of its end, where the next side begins. With height 2 and width 1, the arcs are
    // centred at 0.5 and -0.5 and reach 1 and -1.
    addHalf(0, -radius, -centre, FixedMath::Pi);
    addHalf(8, radius, centre, FixedMath::TwoPi);
    return points;
}

std::vector<Vector2D> CreateSquashedCapsulePoints(Fixed height, Fixed radius, int circleSteps, Fixed squash,
                                                  Vector2D offset) {
    std::vector<Vector2D> points(2 * circleSteps);
    const Vector2D top(0, radius / 2 + height / 2);
    CreateSquashedSemiCircle(top + offset, radius, circleSteps, -FixedMath::Pi, squash, points, 0);
    CreateSquashedSemiCircle(-top + offset, radius, circleSteps, 0, squash, points, circleSteps);
    return points;
}

// Both ends of the half circle are included, so steps must be at least 2: five steps lie 45
// degrees apart. An offset of -Pi gives the upper half from right to left, 0 the lower one from
// left to right. squash scales only the height. The span must reach to startIndex + steps.
void CreateSquashedSemiCircle(Vector2D origin, Fixed radius, int steps, Fixed radianOffset, Fixed squash,
                              std::span<Vector2D> points, int startIndex) {
    const Fixed step = FixedMath::One / FixedMath::Create(steps - 1);
    for (int i = 0; i < steps; ++i) {
        const Fixed angle = radianOffset + step * i * FixedMath::Pi;
        points[startIndex + i] =
            origin + Vector2D(-FixedMathTrig::Cos(angle) * radius, squash * -FixedMathTrig::Sin(angle) * radius);
    }
}

}  // namespace Vantrell::NOX
