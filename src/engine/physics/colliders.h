// The shapes of a body: circle, strip of lines (the ground) and convex polygon.
#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/physics/polygon.h"

namespace Vantrell::NOX {

class NOXBody;
class NOXInstance;
struct RayCastQuery;

enum class ColliderKind { Circle, Line, Polygon };

class NOXCollider {
public:
    virtual ~NOXCollider() = default;
    NOXCollider(const NOXCollider&) = delete;
    NOXCollider& operator=(const NOXCollider&) = delete;

    // The body moved; a collider that keeps world coordinates follows.
    virtual void SetPosition(Fixed x, Fixed y) {
        (void)x;
        (void)y;
    }
    // Around the body's position, but in world coordinates for lines and for polygons of static bodies.
    virtual BoundingBox2D CreateBoundingBox() const = 0;
    virtual std::string ToString() const;

    int GetLayer() const { return _layer; }
    void SetLayer(int layer) { _layer = layer; }
    int GetLayerMask() const { return _layerMask; }
    void SetLayerMask(int mask) { _layerMask = mask; }

    // Adds a hit of this collider's body to the result of a cast.
    RayCastQuery& AddHitToRayCastQuery(Vector2D point, Vector2D normal, std::vector<RayCastQuery*>& results,
                                       NOXInstance& world) const;

    const ColliderKind Kind;
    bool Sensor;          // its contacts are reported, never solved
    bool Enabled = true;  // the contact search skips a disabled one
    NOXBody* const CachedBody;
    Matrix2D RotationMatrix{Fixed(0)};  // turns with the body; at angle 0 it is (65526, 0, 0, 65526)

protected:
    NOXCollider(ColliderKind kind, NOXBody* body, bool sensor, int layer, int layerMask)
        : Kind(kind), Sensor(sensor), CachedBody(body), _layer(layer), _layerMask(layerMask) {}

private:
    int _layer;
    int _layerMask;
};

// The name that messages give a kind of collider, such as "NOXCircleCollider".
std::string_view ColliderTypeName(ColliderKind kind);

class NOXCircleCollider : public NOXCollider {
public:
    // The offset of the centre from the body's position doesn't turn with the body.
    NOXCircleCollider(NOXBody* owner, Fixed radius, bool sensor, int layer, int layerMask, Vector2D offset = {})
        : NOXCollider(ColliderKind::Circle, owner, sensor, layer, layerMask), Radius(radius), _offset(offset) {}

    Vector2D Offset() const { return _offset; }
    BoundingBox2D CreateBoundingBox() const override;
    std::string ToString() const override;

    void Raycast(Vector2D start, Vector2D end, std::vector<RayCastQuery*>& results, NOXInstance& world) const;
    bool RaycastFast(Vector2D start, Vector2D end) const;

    const Fixed Radius;

private:
    const Vector2D _offset;
};

struct LineSegment {
    LineSegment() = default;
    LineSegment(Vector2D start, Vector2D end)
        : Start(start), End(end), Normal(Vector2D::Normalize({end.Y - start.Y, start.X - end.X})) {}

    bool operator==(const LineSegment& other) const { return Start == other.Start && End == other.End; }
    int GetHashCode() const;
    std::string ToString() const { return Format("{0} -> {1}, N:{2}", Start, End, Normal); }

    Vector2D Start;
    Vector2D End;
    Vector2D Normal;  // the direction turned clockwise by a quarter turn
};

// An open polyline in world coordinates, with its segments sorted into buckets of one unit along X.
class NOXLineCollider : public NOXCollider {
public:
    NOXLineCollider(NOXBody* body, bool sensor, int layer, int layerMask, std::span<const Vector2D> lineStrip,
                    bool twoSided, Vector2D position);

    void SetPosition(Fixed x, Fixed y) override;
    BoundingBox2D CreateBoundingBox() const override;

    // Appends the segments that may touch the box around (x, y). Their order decides the order of contacts.
    void GetRelevantLineSegments(Fixed x, Fixed y, Fixed width, Fixed height, std::vector<LineSegment>& result) const;

    void Raycast(Vector2D start, Vector2D end, std::vector<RayCastQuery*>& results, NOXInstance& world,
                 std::vector<LineSegment>& segments) const;
    bool RaycastFast(Vector2D start, Vector2D end, std::vector<LineSegment>& segments) const;

    std::span<const Vector2D> LineStrip() const { return _lineStrip; }
    const bool TwoSided;  // kept for those who build the ground; no test reads it

private:
    void SetupBuckets();

    const std::vector<Vector2D> _originalLineStrip;  // around the body's position
    std::vector<Vector2D> _lineStrip;
    std::optional<Vector2D> _lastPosition;
    Fixed _bucketMin;
    Fixed _bucketMax;
    // Bucket k holds _segments from _bucketStarts[k] to before _bucketStarts[k + 1], in the order of the strip.
    std::vector<LineSegment> _segments;
    std::vector<int> _bucketStarts;
};

class NOXPolygonCollider : public NOXCollider {
public:
    NOXPolygonCollider(NOXBody* body, bool sensor, int layer, int layerMask, Fixed halfWidth, Fixed halfHeight);
    // The convex hull of the points; CreateCapsulePoints gives those of a capsule.
    NOXPolygonCollider(NOXBody* body, bool sensor, int layer, int layerMask, std::span<const Vector2D> points);

    static std::unique_ptr<NOXPolygonCollider> CreateCapsuleCollider(NOXBody* body, bool sensor, int layer,
                                                                     int layerMask, Fixed height, Fixed width,
                                                                     Vector2D offset);

    BoundingBox2D CreateBoundingBox() const override;

    NOXPolygon Polygon;  // who changes it calls the body's CreateBoundingBox
};

}  // namespace Vantrell::NOX
