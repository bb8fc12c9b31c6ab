/*
 * Finds where two shapes overlap and writes contact points, a normal and a depth into manifolds. A
 * ContactCount of zero means apart, so each test clears its record first and fills it only on a
 * hit. Tests against ground gather the nearby segments into a caller's scratch vector and use up
 * one record per accepted segment, clearing the next one as they go. Tests with two straight-edged
 * shapes look for the face of least overlap and clip the opposing face against it. For polygons on
 * ground, FindBestFromMultiple then thins out the records that HandleCollision has filled.
 */
#include "engine/physics/pair_tests.h"

namespace Vantrell::NOX {

using namespace FixedMath;

namespace {

// Leaves the sensor flag alone, so it has to be set separately.
void SetContact(NOXManifold& manifold, Vector2D contact, Vector2D normal, Fixed penetration) {
    manifold.ContactCount = 1;
    manifold.Contacts[0] = contact;
    manifold.Normal = normal;
    manifold.Penetration = penetration;
}

// Only the count and the flag change; the old normal, depth and points stay in the record and mean
// nothing while the count is zero.
void SetApart(NOXManifold& manifold, bool sensor) {
    manifold.ContactCount = 0;
    manifold.IsSensorCollision = sensor;
}

}  // namespace

void NOXCircleCircleCollider::HandleCollision(NOXManifold& manifold, const NOXBody& bodyA, const NOXBody& bodyB,
                                              const NOXCircleCollider& circleA, const NOXCircleCollider& circleB) {
    manifold.ContactCount = 0;
    const Vector2D between = bodyB.GetPosition() - bodyA.GetPosition();
    const Fixed square = between.SqrMagnitude();
    const Fixed radii = circleA.Radius + circleB.Radius;
    // Comparing squares saves the root for circles that are apart. Circles that just touch count
    // as apart. With radii 2 and 3 and a distance of 4, 16 is below 25 and the penetration becomes
    // 1.
    if (square >= Sqr(radii)) return;

    manifold.IsSensorCollision = circleA.Sensor || circleB.Sensor;
    const Fixed distance = Sqrt(square);
    // Equal positions give no direction and would mean a division by zero, so a fixed normal
    // stands in.
    if (distance == 0) {
        SetContact(manifold, bodyA.GetPosition(), Vector2D::Right, circleA.Radius);
    } else {
        const Vector2D normal = between / distance;
        SetContact(manifold, bodyA.GetPosition() + normal * circleA.Radius, normal, radii - distance);
    }
}

void NOXCirclePolygonCollider::HandleCollision(NOXManifold& manifold, Vector2D circleCentre, Fixed circleRadius,
                                               bool circleSensor, const PlacedPolygon& placed) {
    SetApart(manifold, circleSensor || placed.sensor);
    const NOXPolygon& polygon = placed.polygon;
    const Matrix2D& rotation = placed.rotation;
    // The centre is carried into the polygon's own coordinates, so that the vertices and normals
    // can be used as stored. The transpose undoes the rotation.
    const Vector2D centre = rotation.Transpose().Mul(circleCentre - placed.position);

    Fixed separation = Fixed::FromRaw(INT64_MIN);
    int face = 0;
    for (int i = 0; i < polygon.VertexCount; ++i) {
        const Fixed distance = Vector2D::Dot(polygon.Normals[i], centre - polygon.Vertices[i]);
        // One face with the centre more than a radius in front of it proves the shapes apart.
        // Otherwise the face with the largest distance is kept, as the one nearest to parting
        // them.
        if (distance > circleRadius) return;
        if (distance > separation) {
            separation = distance;
            face = i;
        }
    }

    // Turned back into world coordinates and negated, so that the normal points from the circle to
    // the polygon.
    const Vector2D inward = -rotation.Mul(polygon.Normals[face]);
    // The centre lies inside the polygon or on its face. The depth is then the radius, however far
    // inside the centre is.
    if (separation <= 0) {
        SetContact(manifold, circleCentre + inward * circleRadius, Vector2D::Normalize(inward), circleRadius);
        return;
    }

    manifold.Penetration = circleRadius - separation;
    const auto touchCorner = [&](Vector2D corner) {
        // Beyond the end of a face, being near its plane isn't enough. With radius 1 and a centre
        // 0.8 past the corner and 0.8 above the face, the squared distance 1.28 exceeds 1 and
        // there is no contact.
        if (Vector2D::SqrDistance(centre, corner) > Sqr(circleRadius)) return;
        SetContact(manifold, rotation.Mul(corner) + placed.position, Vector2D::Normalize(rotation.Mul(corner - centre)),
                   manifold.Penetration);
    };
    const Vector2D start = polygon.Vertices[face];
    const Vector2D end = polygon.Vertices[polygon.Next(face)];
    // A dot product of zero or less puts the centre before the start of the face, where the corner
    // is the nearest point. The next branch does the same from the other end.
    if (Vector2D::Dot(centre - start, end - start) <= 0) {
        touchCorner(start);
    } else if (Vector2D::Dot(centre - end, start - end) <= 0) {
        touchCorner(end);
    } else {
        const Vector2D normal = Vector2D::Normalize(inward);
        SetContact(manifold, circleCentre + normal * circleRadius, normal, manifold.Penetration);
    }
}

// Circle against ground.

namespace {

bool IsPointInsideCircle(Vector2D point, Vector2D centre, Fixed radius) {
    return Sqr(radius) >= Vector2D::SqrDistance(point, centre);
}

bool IsPointOnLine(Vector2D a, Vector2D b, Vector2D point) {
    constexpr Fixed tolerance = Create(1, 1000);
    // A box test with some tolerance first: the checks below treat the line as endless and would
    // accept points past its ends.
    if (point.X - Max(a.X, b.X) > tolerance || Min(a.X, b.X) - point.X > tolerance ||
        point.Y - Max(a.Y, b.Y) > tolerance || Min(a.Y, b.Y) - point.Y > tolerance) {
        return false;
    }
    const auto close = [&](Fixed from, Fixed to) { return AbsLessThan(from - to, tolerance); };
    const Vector2D line = b - a;
    const Vector2D along = point - a;
    // Nearly upright and nearly level lines are handled apart, because the last line divides by
    // both extents.
    if (AbsLessThan(line.X, tolerance)) return close(a.X, point.X) || close(b.X, point.X);
    if (AbsLessThan(line.Y, tolerance)) return close(a.Y, point.Y) || close(b.Y, point.Y);
    // Compares the point with the line in X and in Y, and one match is enough. From (0, 0) to (4,
    // 2), the point (2, 1) gives 1 * 4 / 2 = 2, which fits.
    return close(along.X, along.Y * line.X / line.Y) || close(along.Y, along.X * line.Y / line.X);
}

bool CheckIntersectionSegment(NOXManifold& manifold, const LineSegment& segment, Vector2D centre, Fixed radius) {
    const Vector2D a = segment.End;
    const Vector2D b = segment.Start;
    // The share of the way from End to Start at which the centre projects onto the line. It isn't
    // clamped; IsPointOnLine rejects what falls outside. With Start (0, 0), End (4, 0) and centre
    // (1, 1) it is 12 / 16 = 0.75, and the nearest point is (1, 0). The segment needs some length,
    // as its square is the divisor.
    const Fixed t = Vector2D::Dot(centre - a, b - a) / Vector2D::SqrDistance(a, b);
    const Vector2D nearest = a + (b - a) * t;

    const auto touch = [&](Vector2D contact, Vector2D direction) {
        SetContact(manifold, contact, Vector2D::Normalize(direction), radius - Vector2D::Magnitude(centre - contact));
        return true;
    };
    if (IsPointOnLine(a, b, nearest))
        return IsPointInsideCircle(nearest, centre, radius) && touch(nearest, segment.Normal);
    // The projection misses the segment, so only its ends can touch. There the normal points from
    // the end to the centre instead of being the segment's own.
    if (IsPointInsideCircle(a, centre, radius)) return touch(a, centre - a);
    return IsPointInsideCircle(b, centre, radius) && touch(b, centre - b);
}

}  // namespace

int NOXCircleLineCollider::HandleCollision(const LineManifolds& manifolds, const NOXBody& circleBody,
                                           const NOXCircleCollider& circle, const NOXLineCollider& line,
                                           std::vector<LineSegment>& segments) {
    const bool sensor = circle.Sensor || line.Sensor;
    const Vector2D centre = circleBody.GetPosition() + circle.Offset();
    // Only the first record is cleared here. Each accepted hit clears the next one, so the record
    // about to be written starts out as apart.
    SetApart(*manifolds[0], sensor);
    segments.clear();
    line.GetRelevantLineSegments(centre.X, centre.Y, circle.Radius * 2, circle.Radius * 2, segments);

    int hits = 0;
    for (const LineSegment& segment : segments) {
        NOXManifold& manifold = *manifolds[hits];
        if (!CheckIntersectionSegment(manifold, segment, centre, circle.Radius)) continue;

        const bool movesAway = Vector2D::Dot(circleBody.GetVelocity(), manifold.Normal) > 0;
        // A contact is dropped when the circle already leaves it, or when its normal is more than
        // a quarter turn away from the one accepted before. The order of the segments thus decides
        // which of two opposing contacts stays. The record isn't used up and serves the next
        // segment.
        if (movesAway || (hits > 0 && Vector2D::RawDot(manifolds[hits - 1]->Normal, manifold.Normal) < 0)) {
            manifold.ContactCount = 0;
            continue;
        }
        // One record stays free: a fifth contact is dropped.
        if (hits + 1 == MaxCollisionManifolds) break;
        ++hits;
        SetApart(*manifolds[hits], sensor);
    }
    return hits;
}

// What the tests of polygons share. The face with the least overlap is the reference; the face of the other shape that
// looks at it, the incident one, is clipped to its sides. The ends that then lie behind the reference are the contacts.

namespace {

struct Face {
    Vector2D start;
    Vector2D end;
};

// The face of a shape that the other one overlaps least. A separation that isn't negative means apart.
struct Axis {
    Fixed separation = Fixed::FromRaw(INT64_MIN);
    int face = 0;
};

// Favours a, so that nearly equal overlaps don't swap the reference from frame to frame.
bool BiasGreaterThan(Fixed a, Fixed b) { return a >= a * Create(1, 100) + b * Create(95, 100); }

// Face i runs from vertex i to the next one, and the result is in world coordinates.
Face PlaceFace(const PlacedPolygon& placed, int face) {
    const auto& vertices = placed.polygon.Vertices;
    return {placed.rotation.Mul(vertices[face]) + placed.position,
            placed.rotation.Mul(vertices[placed.polygon.Next(face)]) + placed.position};
}

Face FindIncidentFace(const PlacedPolygon& placed, Vector2D referenceNormal) {
    // Turning the one reference normal into the polygon's coordinates spares turning each of its
    // normals. The face whose normal opposes it most, with the smallest dot product, is the
    // incident one.
    const Vector2D normal = placed.rotation.Transpose().Mul(referenceNormal);
    Fixed smallest = Fixed::FromRaw(INT64_MAX);
    int face = 0;
    for (int i = 0; i < placed.polygon.VertexCount; ++i) {
        const Fixed dot = Vector2D::Dot(normal, placed.polygon.Normals[i]);
        if (dot < smallest) {
            smallest = dot;
            face = i;
        }
    }
    return PlaceFace(placed, face);
}

// Cuts off what lies in front of the plane. False when less than a face is left.
bool Clip(Vector2D normal, Fixed offset, Face& face) {
    const Fixed start = Vector2D::Dot(normal, face.start) - offset;
    const Fixed end = Vector2D::Dot(normal, face.end) - offset;
    if (start <= 0 && end <= 0) return true;
    if (start >= 0 && end >= 0) return false;  // one end on the plane and the other in front of it is a mere point
    // The signed distances have opposite signs here, so the divisor can't be zero. With -1 at the
    // start and 3 at the end, the crossing lies at -1 / -4, a quarter of the way.
    const Vector2D crossing = face.start + (face.end - face.start) * (start / (start - end));
    // The end that is kept comes first, so the face may change its direction.
    face = {start <= 0 ? face.start : face.end, crossing};
    return true;
}

// Writes the contacts, with the outward normal of the reference face.
bool CollideFaces(NOXManifold& manifold, const Face& reference, Face incident) {
    const Vector2D side = Vector2D::Normalize(reference.end - reference.start);
    // Two planes through the ends of the reference face, at right angles to it, bound the incident
    // face. Nothing is written before both cuts succeed, so a false leaves the cleared record as
    // it was.
    if (!Clip(-side, -Vector2D::Dot(side, reference.start), incident)) return false;
    if (!Clip(side, Vector2D::Dot(side, reference.end), incident)) return false;

    // The same quarter turn that gives a LineSegment its normal, so ground as the reference yields
    // exactly the segment's normal.
    manifold.Normal = {side.Y, -side.X};
    manifold.Penetration = 0;
    manifold.ContactCount = 0;
    const Fixed offset = Vector2D::Dot(manifold.Normal, reference.start);
    for (const Vector2D point : {incident.start, incident.end}) {
        const Fixed separation = Vector2D::Dot(manifold.Normal, point) - offset;
        if (separation > 0) continue;
        manifold.Contacts[manifold.ContactCount++] = point;
        const Fixed sum = manifold.Penetration - separation;
        // The penetration is the mean over the contacts: separations of -0.2 and -0.4 give 0.2
        // first and then (0.2 + 0.4) / 2 = 0.3.
        manifold.Penetration = manifold.ContactCount == 2 ? sum / 2 : sum;
    }
    return true;
}

}  // namespace

// Polygon against ground.

namespace {

// Turn is the rotation of the polygon. Bodies that cannot rotate are searched unturned, whatever their colliders say.
template <class Turn>
Axis FindAxisLeastPenetration(const PlacedPolygon& placed, const LineSegment& segment, Turn turn) {
    Axis best;
    // Stops at the first face that has the segment wholly in front of it, since the caller then
    // needs no exact value.
    for (int i = 0; i < placed.polygon.VertexCount && best.separation < 0; ++i) {
        const Vector2D normal = turn(placed.polygon.Normals[i]);
        // The end that reaches furthest against the face's normal is measured, because if even
        // that one is in front, the whole segment is.
        const bool startIsDeeper = Vector2D::Dot(segment.Start, -normal) > Vector2D::Dot(segment.End, -normal);
        const Vector2D support = startIsDeeper ? segment.Start : segment.End;
        const Fixed separation = Vector2D::Dot(support - placed.position - turn(placed.polygon.Vertices[i]), normal);
        if (separation > best.separation) best = {separation, i};
    }
    return best;
}

// Both sides of the segment. Its normal turns with the polygon's rotation, not against it.
template <class Turn>
Fixed FindSegmentSeparation(const PlacedPolygon& placed, const LineSegment& segment, Turn turn) {
    const Vector2D normal = turn(segment.Normal);
    const Vector2D start = turn(segment.Start - placed.position);
    const Vector2D end = turn(segment.End - placed.position);
    // The larger value counts, so the result is negative only when both sides report an overlap.
    return Max(Vector2D::Dot(normal, placed.polygon.GetSupport(-normal) - start),
               Vector2D::Dot(-normal, placed.polygon.GetSupport(normal) - end));
}

template <class Turn>
bool LineSegmentVsPolygon(NOXManifold& manifold, const LineSegment& segment, const PlacedPolygon& placed, Turn turn) {
    const Axis ofPolygon = FindAxisLeastPenetration(placed, segment, turn);
    if (ofPolygon.separation >= 0) return false;
    const Fixed ofSegment = FindSegmentSeparation(placed, segment, turn);
    if (ofSegment >= 0) return false;

    const Face ground{segment.Start, segment.End};
    // The ground is the reference unless the polygon's face overlaps clearly less. Separations of
    // -1 for the polygon and -1.02 for the ground choose the ground, as -1 is below -0.01 - 0.969
    // = -0.979; with -0.5 and -1 the polygon is chosen.
    if (!BiasGreaterThan(ofPolygon.separation, ofSegment)) {
        return CollideFaces(manifold, ground, FindIncidentFace(placed, segment.Normal));
    }
    if (!CollideFaces(manifold, PlaceFace(placed, ofPolygon.face), ground)) return false;
    // The polygon's outward normal faces the ground. Negated, it points from the ground to the
    // polygon, as in the branch above.
    manifold.Normal = -manifold.Normal;
    return true;
}

}  // namespace

void NOXPolygonLineCollider::HandleCollision(const LineManifolds& manifolds, const NOXBody& polygonBody,
                                             const NOXPolygonCollider& polygon, const NOXLineCollider& line,
                                             std::vector<LineSegment>& segments) {
    const bool sensor = polygon.Sensor || line.Sensor;
    const PlacedPolygon placed{polygonBody.GetPosition(), polygon.RotationMatrix, polygon.Polygon, sensor};
    const BoundingBox2D& bounds = polygon.Polygon.VertexBounds();
    SetApart(*manifolds[0], sensor);
    segments.clear();
    line.GetRelevantLineSegments(placed.position.X, placed.position.Y, bounds.xMax - bounds.xMin,
                                 bounds.yMax - bounds.yMin, segments);

    const auto turned = [&](Vector2D v) { return placed.rotation.Mul(v); };
    const auto unturned = [](Vector2D v) { return v; };
    int used = 0;
    for (const LineSegment& segment : segments) {
        NOXManifold& manifold = *manifolds[used];
        const bool touches = polygonBody.CanRotate() ? LineSegmentVsPolygon(manifold, segment, placed, turned)
                                                     : LineSegmentVsPolygon(manifold, segment, placed, unturned);
        if (!touches) continue;
        // The contact's own normal may come from a face of the polygon, so the segment's is kept
        // beside it for FindBestFromMultiple to compare.
        manifold.LineSegmentNormal = segment.Normal;
        // With the last record filled there is no next one to clear, and going on would index past
        // the array.
        if (++used == MaxCollisionManifolds) return;
        SetApart(*manifolds[used], sensor);
    }
}

void NOXPolygonLineCollider::FindBestFromMultiple(const LineManifolds& manifolds, const NOXBody& polygonBody) {
    constexpr Fixed ZeroPointNine = One - OneTenth;
    // Near 1 when the contact pushes the way the ground faces, and less when a face of the polygon
    // gave a slanted normal.
    const auto agreement = [](const NOXManifold& m) { return Vector2D::Dot(m.LineSegmentNormal, m.Normal); };
    // The most negative value marks the ground that the body moves against fastest.
    const auto departure = [&](const NOXManifold& m) {
        return Vector2D::Dot(polygonBody.GetVelocity(), m.LineSegmentNormal);
    };

    const NOXManifold* best = nullptr;
    const NOXManifold* hardest = nullptr;  // the one that the body runs into
    for (const NOXManifold* m : manifolds) {
        if (m->ContactCount == 0) continue;
        if (!best || agreement(*m) > agreement(*best)) best = m;
        if (!hardest || departure(*m) < departure(*hardest)) hardest = m;
    }

    bool cleared = false;
    for (NOXManifold* m : manifolds) {
        // The hardest contact is null only when no record has contacts, and then the first
        // condition skips each record before it is read. Ground facing the other way is dropped: a
        // floor (0, 1) and a ceiling (0, -1) give -1, whereas a wall (1, 0) gives 0 and stays.
        if (m->ContactCount == 0 || Vector2D::Dot(m->LineSegmentNormal, hardest->LineSegmentNormal) >= -OneTenth)
            continue;
        m->ContactCount = 0;
        cleared = true;
    }
    // The best contact may be among those just cleared, and the loop below could then drop the
    // remaining ones in favour of it.
    if (cleared) return;

    for (NOXManifold* m : manifolds) {
        if (m->ContactCount == 0 || m == best) continue;
        // Beside the best contact only ground in a clearly different direction stays, and only if
        // its own normal agrees with it. For a best normal of (0, 1), a slope of (0.6, 0.8) gives
        // 0.8 and is dropped, while a wall gives 0 and may stay.
        const bool sameDirection = AbsMoreThan(Vector2D::Dot(m->LineSegmentNormal, best->LineSegmentNormal), Half);
        if (sameDirection || agreement(*m) < ZeroPointNine) m->ContactCount = 0;
    }
}

// Polygon against polygon.

namespace {

// The faces of a against b, in b's own coordinates.
Axis FindAxisLeastPenetration(const PlacedPolygon& a, const PlacedPolygon& b) {
    const Matrix2D toB = b.rotation.Transpose();
    Axis best;
    for (int i = 0; i < a.polygon.VertexCount && best.separation < 0; ++i) {
        const Vector2D normal = toB.Mul(a.rotation.Mul(a.polygon.Normals[i]));
        // The offset between the bodies is included before turning, so the vertex ends up relative
        // to b's position, as b's own vertices are.
        const Vector2D vertex = toB.Mul(a.rotation.Mul(a.polygon.Vertices[i]) + a.position - b.position);
        // Measures b's deepest vertex against the face. For unturned squares of half width 1 with
        // centres 1.5 apart along X, the facing side lies at 1 - 1.5 = -0.5 and b's vertex at -1,
        // giving -0.5.
        const Fixed separation = Vector2D::Dot(normal, b.polygon.GetSupport(-normal) - vertex);
        if (separation > best.separation) best = {separation, i};
    }
    return best;
}

}  // namespace

void NOXPolygonPolygonCollider::HandleCollision(NOXManifold& manifold, const PlacedPolygon& first,
                                                const PlacedPolygon& second) {
    SetApart(manifold, first.sensor || second.sensor);
    const Axis ofFirst = FindAxisLeastPenetration(first, second);
    if (ofFirst.separation >= 0) return;
    // Both directions are needed: convex polygons may be parted by a face of either one, and one
    // such face is enough to stop.
    const Axis ofSecond = FindAxisLeastPenetration(second, first);
    if (ofSecond.separation >= 0) return;

    // Equal overlaps make the second polygon the reference: with -1 on both sides, -1 is below
    // -0.01 - 0.95 = -0.96.
    const bool useFirst = BiasGreaterThan(ofFirst.separation, ofSecond.separation);
    const PlacedPolygon& reference = useFirst ? first : second;
    const PlacedPolygon& incident = useFirst ? second : first;
    const int face = useFirst ? ofFirst.face : ofSecond.face;
    const Vector2D normal = reference.rotation.Mul(reference.polygon.Normals[face]);
    if (!CollideFaces(manifold, PlaceFace(reference, face), FindIncidentFace(incident, normal))) return;
    // Whichever polygon is the reference, the normal ends up pointing from the second to the
    // first.
    if (useFirst) manifold.Normal = -manifold.Normal;
}

}  // namespace Vantrell::NOX
