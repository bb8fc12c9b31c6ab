// All casts through the physics world, from its buckets down to the shapes.
#include <algorithm>
#include <utility>

#include "engine/physics/physics_world.h"

namespace Vantrell::NOX {

namespace {

using Hits = std::vector<RayCastQuery*>;

// The list gets a pointer into the world's pool, so the hit is overwritten once a later cast
// starts the pool anew.
RayCastQuery& AddHit(const NOXBody& body, Vector2D point, Vector2D normal, Hits& results, NOXInstance& world) {
    RayCastQuery& hit = world.GetRayCastQueryPooled();
    hit.Hit = true;
    hit.CollisionPoint = point;
    hit.Normal = normal;
    hit.SetEntityHit(body);
    results.push_back(&hit);
    return hit;
}

// Only the cast's mask decides here. The collider's own mask isn't asked, unlike in the contact
// search, where either side's is enough.
bool TakesPart(const NOXCollider& collider, int layerMask, bool checkSensor) {
    return (checkSensor || !collider.Sensor) && NOXLayer::CheckCollisionBetween(layerMask, collider.GetLayer());
}

// Below 0 when a is nearer. Only 32 bits of the distance count, so beyond 181 units the order is no longer that of
// distance.
int CompareTo(const RayCastQuery& a, const RayCastQuery& b, Vector2D start) {
    const auto distance = [&](const RayCastQuery& hit) {
        return static_cast<uint32_t>(Vector2D::SqrDistance(hit.CollisionPoint, start).raw);
    };
    // The subtraction is unsigned, so it wraps and doesn't overflow; the sign of the result is
    // what counts. Raw distances of 65536 and 262144 give -196608, so a is nearer. Because of the
    // wrap the order isn't transitive over the whole range, which std::sort would require.
    return static_cast<int>(distance(a) - distance(b));
}

// Not stable: the order in which it leaves hits of the same distance is part of the result.
void Quicksort(std::span<RayCastQuery*> hits, Vector2D start) {
    // Needs at least one hit, as the pivot is read at once.
    const int last = static_cast<int>(hits.size()) - 1;
    // Refers to the hit and not to its slot in the list, so the swaps below don't change the
    // pivot. The scans need no bounds check: they stop at the pivot at the latest, and after a
    // swap at the hits already moved to the other side.
    const RayCastQuery& pivot = *hits[last / 2];
    int i = 0;
    int j = last;
    while (i <= j) {
        while (CompareTo(*hits[i], pivot, start) < 0) ++i;
        while (CompareTo(*hits[j], pivot, start) > 0) --j;
        // Hits as far away as the pivot are swapped too. Two hits of equal distance therefore
        // change places: both scans stop at once, at 0 and 1. Skipping such swaps would alter the
        // results.
        if (i <= j) std::swap(hits[i++], hits[j--]);
    }
    // What lies between j and i is as far away as the pivot and already in place.
    if (j > 0) Quicksort(hits.first(j + 1), start);
    if (i < last) Quicksort(hits.subspan(i), start);
}

// Where the line through start and end leaves and enters a circle; false when it misses.
bool FindLineCircleIntersections(Vector2D start, Vector2D end, Vector2D centre, Fixed radius, Vector2D& exit,
                                 Vector2D& entry) {
    const Vector2D d = end - start;
    const Vector2D f = start - centre;
    const Fixed a = d.Y * d.Y + d.X * d.X;
    const Fixed b = (f.Y * d.Y + f.X * d.X) * 2;
    const Fixed c = f.Y * f.Y + f.X * f.X - radius * radius;
    // Solves a * t * t + b * t + c = 0 for the points at distance radius from the centre. From (0,
    // 0) to (4, 0) with a circle of radius 1 at (2, 0), a is 16, b is -16 and c is 3, so the
    // discriminant is 64 and its root 8. The exit is at t = 24 / 32, x = 3, and the entry at t = 8
    // / 32, x = 1. Neither t is limited to the ray, so callers check that themselves.
    const Fixed discriminant = b * b - c * a * 4;
    // a is 0 when start and end coincide; the divisions below need it above 0.
    if (a <= 0 || discriminant < 0) return false;

    const Fixed root = FixedMath::Sqrt(discriminant);
    exit = start + d * ((root - b) / (a * 2));
    entry = start + d * (-(root + b) / (a * 2));
    return true;
}

// Tells to which side the way from p over q to r turns; equal means all three are in one line.
// From (0, 0) over (1, 0) to (1, 1) it compares 0 with 1 and gives less. Callers only compare
// results with each other and with 0.
std::strong_ordering LineSegmentOrientation(Vector2D p, Vector2D q, Vector2D r) {
    return (r.X - q.X) * (q.Y - p.Y) <=> (r.Y - q.Y) * (q.X - p.X);
}

// Checks only whether q lies in the box around p and r. That answers the question just for three
// points in one line, so callers establish this first.
bool IsPointOnLineSegment(Vector2D p, Vector2D q, Vector2D r) {
    return BoundingBox2D::HasOverlap(BoundingBox2D(p, r), BoundingBox2D(q, q));
}

bool LineSegmentsIntersects(Vector2D p1, Vector2D q1, Vector2D p2, Vector2D q2) {
    const auto o1 = LineSegmentOrientation(p1, q1, p2);
    const auto o2 = LineSegmentOrientation(p1, q1, q2);
    const auto o3 = LineSegmentOrientation(p2, q2, p1);
    const auto o4 = LineSegmentOrientation(p2, q2, q1);
    // Two segments cross when the ends of each lie on different sides of the other. The further
    // terms catch an end that lies in line with the other segment and may rest on it.
    return (o1 != o2 && o3 != o4) || (o1 == 0 && IsPointOnLineSegment(p1, p2, q1)) ||
           (o2 == 0 && IsPointOnLineSegment(p1, q2, q1)) || (o3 == 0 && IsPointOnLineSegment(p2, p1, q2)) ||
           (o4 == 0 && IsPointOnLineSegment(p2, q1, q2));
}

// Expects segments that do meet, as LineSegmentsIntersects establishes; for others it returns
// where the endless lines would cross. The order of arguments matters for parallel ones, where the
// first segment's start has precedence.
Vector2D FindIntersection(Vector2D p1, Vector2D p2, Vector2D p3, Vector2D p4) {
    const Vector2D dir1 = p2 - p1;
    const Vector2D dir2 = p4 - p3;
    const Fixed b = dir1.Y * dir2.X;
    const Fixed c = dir1.X * dir2.Y;
    if (b == c) {  // parallel: p1 when the second segment reaches over it, else the end of the second that comes first
        const Vector2D along = Vector2D::Normalize(dir1);
        const Fixed f = Vector2D::Dot(p1, along);
        const Fixed g = Vector2D::Dot(p3, along);
        const Fixed h = Vector2D::Dot(p4, along);
        if (FixedMath::Min(g, h) <= f && f <= FixedMath::Max(g, h)) return p1;
        return g < h ? p3 : p4;
    }
    // b and c differ here, so the division is possible. For (0, 0) to (2, 0) and (1, 1) to (1,
    // -1), b is 0, c is -4 and the numerator 2, so the factor is 0.5 and the result (1, 0).
    return p1 + dir1 * ((dir2.X * (p3.Y - p1.Y) + dir2.Y * (p1.X - p3.X)) / (b - c));
}

// The segments that a ray may cross; the casts go through them from the last to the first.
void FindSegments(const NOXLineCollider& line, Vector2D start, Vector2D end, std::vector<LineSegment>& segments) {
    segments.clear();
    // Asks by centre and full size of the ray's box: a ray from (0, 0) to (4, 2) gives centre (2,
    // 1), width 4 and height 2.
    line.GetRelevantLineSegments((start.X + end.X) >> 1, (start.Y + end.Y) >> 1, FixedMath::Abs(end.X - start.X),
                                 FixedMath::Abs(end.Y - start.Y), segments);
}

}  // namespace

RayCastQuery& NOXCollider::AddHitToRayCastQuery(Vector2D point, Vector2D normal, Hits& results,
                                                NOXInstance& world) const {
    return AddHit(*CachedBody, point, normal, results, world);
}

void NOXCircleCollider::Raycast(Vector2D start, Vector2D end, Hits& results, NOXInstance& world) const {
    const Vector2D centre = CachedBody->GetPosition() + _offset;
    Vector2D exit, entry;
    if (!FindLineCircleIntersections(start, end, centre, Radius, exit, entry)) return;

    // The intersections belong to the endless line, so those behind the start have to be told
    // apart from those ahead.
    const bool exitAhead = Vector2D::Dot(exit - start, end - start) > 0;
    const bool entryAhead = Vector2D::Dot(entry - start, end - start) > 0;
    if (!exitAhead && !entryAhead) return;
    Vector2D hit = exitAhead ? exit : entry;
    if (exitAhead && entryAhead) {
        if (Vector2D::SqrDistance(exit, start) >= Vector2D::SqrDistance(entry, start)) hit = entry;
        // With both points ahead, the nearer one must lie within the ray. If the entry is 1 away,
        // a ray of length 4 reports it and one of length 0.5 reports nothing.
        if (Vector2D::SqrDistance(end, start) < Vector2D::SqrDistance(hit, start)) return;
    }  // from the inside the exit counts, even beyond the end of the ray
    // The normal is as long as the radius; callers that need a direction of length 1 must
    // normalize it.
    AddHitToRayCastQuery(hit, hit - centre, results, world);
}

// Doesn't look at where the ray ends.
bool NOXCircleCollider::RaycastFast(Vector2D start, Vector2D end) const {
    Vector2D exit, entry;
    return FindLineCircleIntersections(start, end, CachedBody->GetPosition() + _offset, Radius, exit, entry) &&
           (Vector2D::Dot(exit - start, end - start) > 0 || Vector2D::Dot(entry - start, end - start) > 0);
}

void NOXLineCollider::Raycast(Vector2D start, Vector2D end, Hits& results, NOXInstance& world,
                              std::vector<LineSegment>& segments) const {
    FindSegments(*this, start, end, segments);
    // The order counts, because it decides which hits survive the cut to MaxHits and how those of
    // equal distance end up. A ray through the joint of two segments adds a hit for each.
    for (auto segment = segments.rbegin(); segment != segments.rend(); ++segment) {
        if (!LineSegmentsIntersects(segment->Start, segment->End, start, end)) continue;
        AddHitToRayCastQuery(FindIntersection(segment->Start, segment->End, start, end), segment->Normal, results,
                             world);
    }
}

bool NOXLineCollider::RaycastFast(Vector2D start, Vector2D end, std::vector<LineSegment>& segments) const {
    FindSegments(*this, start, end, segments);
    return std::any_of(segments.begin(), segments.end(), [&](const LineSegment& segment) {
        return LineSegmentsIntersects(segment.Start, segment.End, start, end);
    });
}

// Without results, neither body nor world is touched, so both may be null then.
bool NOXPolygon::RayCast(Vector2D start, Vector2D end, Vector2D polygonPosition, const NOXBody* body, Hits* results,
                         NOXInstance* world) const {
    const Vector2D localStart = start - polygonPosition;
    // A ray without length has no direction to cut along, so the point itself is tested.
    if (start == end) {
        if (!ContainsPoint(localStart)) return false;
        if (results) AddHit(*body, localStart, Vector2D::Up, *results, *world);
        return true;
    }

    // Cuts off what lies outside of each edge.
    const Vector2D d = end - start;
    // The part of the ray still inside all edges seen so far, as fractions of its length. Since
    // exit begins at 1, a polygon beyond the end of the ray is missed.
    Fixed enter = 0;
    Fixed exit = FixedMath::One;
    Vector2D normal = Vector2D::Up;
    for (int i = 0; i < VertexCount; ++i) {
        const Vector2D edge = Vertices[Next(i)] - Vertices[i];
        const Fixed numerator = Vector2D::Perpindicular(edge, localStart - Vertices[i]);
        const Fixed denominator = Vector2D::Perpindicular(edge, d);
        // Parallel to this edge: a start outside of it misses the polygon altogether, and one
        // inside isn't limited by it.
        if (denominator == 0) {
            if (numerator < 0) return false;
            continue;
        }
        const Fixed t = numerator / -denominator;
        // A positive denominator means that the ray comes in over this edge, a negative one that
        // it goes out. For a box with half sides of 1 and a ray from (-3, 0) to (5, 0), the left
        // edge gives -4 / -16 = 0.25, so x = -1, and the right one 8 / 16 = 0.5, so x = 1.
        if (denominator > 0 && t > enter) {
            enter = t;
            normal = Normals[i];
        } else if (denominator < 0 && t < exit) {
            exit = t;
        }
        if (enter > exit) return false;
    }
    // A ray that starts inside never raises enter above 0, so it hits at its own start, with the
    // normal still Up.
    if (results) AddHit(*body, start + d * enter, normal, *results, *world);
    return true;
}

void NOXBody::RayCastAll(Vector2D start, Vector2D end, int layerMask, bool checkSensor, Hits& results,
                         NOXInstance& world, std::vector<LineSegment>& segments) {
    // Each collider adds its own hits, so one body may appear several times in the results. Every
    // line collider overwrites segments.
    for (const auto& collider : _colliders) {
        if (!TakesPart(*collider, layerMask, checkSensor)) continue;
        switch (collider->Kind) {
            case ColliderKind::Circle:
                static_cast<const NOXCircleCollider&>(*collider).Raycast(start, end, results, world);
                break;
            case ColliderKind::Line:
                static_cast<const NOXLineCollider&>(*collider).Raycast(start, end, results, world, segments);
                break;
            case ColliderKind::Polygon:
                static_cast<const NOXPolygonCollider&>(*collider).Polygon.RayCast(start, end, _position, this, &results,
                                                                                  &world);
                break;
        }
    }
}

bool NOXBody::RayCastAllFast(Vector2D start, Vector2D end, int layerMask, bool checkSensor,
                             std::vector<LineSegment>& segments) {
    const auto isHit = [&](const NOXCollider& collider) {
        switch (collider.Kind) {
            case ColliderKind::Circle:
                return static_cast<const NOXCircleCollider&>(collider).RaycastFast(start, end);
            case ColliderKind::Line:
                return static_cast<const NOXLineCollider&>(collider).RaycastFast(start, end, segments);
            case ColliderKind::Polygon:
                return static_cast<const NOXPolygonCollider&>(collider).Polygon.RayCastFast(start, end, _position);
        }
        return false;
    };
    // The layer and sensor check comes first, and the search ends with the first collider that is
    // hit.
    return std::any_of(_colliders.begin(), _colliders.end(), [&](const auto& collider) {
        return TakesPart(*collider, layerMask, checkSensor) && isHit(*collider);
    });
}

void NOXBody::PolygonCastAll(Vector2D position, const Matrix2D& rotation, const NOXPolygon& polygon, int layerMask,
                             bool checkSensor, Hits& results, NOXInstance& world) {
    const PlacedPolygon cast{position, rotation, polygon, true};
    // Borrowed from the contact pool for all colliders of this body, and it stays taken until the
    // next contact search. If the first half step used 10 records and the second 6, a cast after
    // them takes the seventh, which a contact of the first may still name. That is why
    // PostFixedUpdate checks the bodies of a record.
    NOXManifold& manifold = world.GetManifoldPooled(nullptr, nullptr, nullptr, nullptr);
    for (const auto& collider : _colliders) {
        if (!TakesPart(*collider, layerMask, checkSensor)) continue;
        // Line colliders are tested by neither branch.
        if (collider->Kind == ColliderKind::Circle) {
            const auto& circle = static_cast<const NOXCircleCollider&>(*collider);
            NOXCirclePolygonCollider::HandleCollision(manifold, _position + circle.Offset(), circle.Radius,
                                                      circle.Sensor, cast);
        } else if (collider->Kind == ColliderKind::Polygon) {
            const NOXPolygon& shape = static_cast<const NOXPolygonCollider&>(*collider).Polygon;
            NOXPolygonPolygonCollider::HandleCollision(
                manifold, {_position, collider->RotationMatrix, shape, collider->Sensor}, cast);
        }
        if (manifold.ContactCount == 0) continue;

        // The record names only what was hit; the point, the normal and Hit keep their blank
        // values, so callers go by the entry in the list.
        RayCastQuery& hit = world.GetRayCastQueryPooled();
        hit.SetEntityHit(*this);
        results.push_back(&hit);
        // One hit is enough for the body, whatever its further colliders would give.
        return;
    }
}

const Hits& NOXInstance::RaycastAllBodies(Vector2D start, Vector2D end, int layerMask, const NOXBody* ignoreBody) {
    ClearRayCastHits();
    for (NOXBody* body : FindBodies(BoundingBox2D(start, end), FixedMath::OneTenth, ignoreBody)) {
        body->RayCastAll(start, end, layerMask, false, _rayCastHits, *this, _lineSegmentList);
    }
    // The cut comes before the sort, so the order of bodies and colliders decides which hits
    // remain. Sorting first would keep others.
    if (_rayCastHits.size() > MaxHits) _rayCastHits.resize(MaxHits);  // whatever their distance
    if (_rayCastHits.size() > 1) Quicksort(_rayCastHits, start);
    return _rayCastHits;
}

// Takes no hit records and leaves _rayCastHits alone, so the hits of an earlier cast can still be
// read.
bool NOXInstance::RaycastAllBodiesFast(Vector2D start, Vector2D end, int layerMask, const NOXBody* ignoreBody,
                                       bool checkSensor) {
    const auto bodies = FindBodies(BoundingBox2D(start, end), FixedMath::OneTenth, ignoreBody);
    return std::any_of(bodies.begin(), bodies.end(), [&](NOXBody* body) {
        return body->RayCastAllFast(start, end, layerMask, checkSensor, _lineSegmentList);
    });
}

const Hits& NOXInstance::PolygonCastAllBodies(Vector2D position, const Matrix2D& rotation, const NOXPolygon& polygon,
                                              int layerMask, const NOXBody* ignoreBody) {
    ClearRayCastHits();
    const BoundingBox2D& bounds = polygon.VertexBounds();
    // The bound farthest from 0 sizes the box: for x from -1 to 2 and y from -3 to 1 that is 3.
    // The rotation isn't used for it.
    BoundingBox2D box(FixedMath::Max(FixedMath::Abs(bounds.xMin), FixedMath::Abs(bounds.xMax),
                                     FixedMath::Abs(bounds.yMin), FixedMath::Abs(bounds.yMax)));
    box.Add(position);

    _foundBodies.clear();
    // Asks the bucket directly, since FindBodies would add the standing bodies. Sensors count
    // here, and the hits stay in the order of the bodies, neither sorted nor cut to MaxHits.
    _dynamicBodiesBucket.GetAll(box, 0, ignoreBody, _foundBodies);
    for (NOXBody* body : _foundBodies) {
        body->PolygonCastAll(position, rotation, polygon, layerMask, true, _rayCastHits, *this);
    }
    return _rayCastHits;
}

void NOXInstance::ClearRayCastHits() {
    _rayCastHits.clear();
    // The records themselves stay in the pool, so pointers kept from the last cast will show new
    // hits.
    _rayCastQueryCount = 0;
}

RayCastQuery& NOXInstance::GetRayCastQueryPooled() {
    if (_rayCastQueryCount == std::ssize(_rayCastQueryPool)) _rayCastQueryPool.emplace_back();
    // Blanks the record before handing it out; otherwise fields that a cast doesn't set would show
    // an earlier hit. The deque keeps records in place as it grows, so the pointers already in the
    // list stay valid.
    return _rayCastQueryPool[_rayCastQueryCount++] = {};
}

}  // namespace Vantrell::NOX
