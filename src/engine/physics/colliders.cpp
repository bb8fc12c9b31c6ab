/*
 * Builds the bounding boxes of the collider shapes and finds the segments of a line strip near a
 * given place. Circles and polygons keep their shape relative to the body, whereas a line collider
 * stores world points and recomputes them when its position changes. Each such change also refills
 * its buckets, one unit wide along X, from which GetRelevantLineSegments reads. The order in which
 * that method returns segments depends on how many buckets the query covers.
 */
#include "engine/physics/colliders.h"

#include <algorithm>

#include "engine/physics/body.h"
#include "engine/physics/collision_layers.h"

namespace Vantrell::NOX {

std::string_view ColliderTypeName(ColliderKind kind) {
    switch (kind) {
        case ColliderKind::Circle:
            return "NOXCircleCollider";
        case ColliderKind::Line:
            return "NOXLineCollider";
        case ColliderKind::Polygon:
            return "NOXPolygonCollider";
    }
    return "NOXCollider";
}

std::string NOXCollider::ToString() const {
    return Format("{0}, Body {1}, Sensor {2}, Layer: {3}, Layermask: {4}", ColliderTypeName(Kind),
                  CachedBody->GetEntityType(), Sensor, NOXLayer::LayerName(_layer),
                  NOXLayer::LayerMaskName(_layerMask));
}

// The box lies around the offset alone; NOXBody::GetBoundingBox adds the position of a moving
// body.
BoundingBox2D NOXCircleCollider::CreateBoundingBox() const {
    BoundingBox2D box(Radius);
    box.Add(_offset);
    return box;
}

std::string NOXCircleCollider::ToString() const {
    return NOXCollider::ToString() + Format(", Radius {0}", FixedMath::ToFloat(Radius));
}

int LineSegment::GetHashCode() const {
    // The unsigned casts let the product wrap, where signed overflow would be undefined. Swapping
    // the two ends generally changes the hash.
    return static_cast<int>(static_cast<uint32_t>(End.GetHashCode()) ^
                            static_cast<uint32_t>(Start.GetHashCode()) * 397u);
}

NOXLineCollider::NOXLineCollider(NOXBody* body, bool sensor, int layer, int layerMask,
                                 std::span<const Vector2D> lineStrip, bool twoSided, Vector2D position)
    : NOXCollider(ColliderKind::Line, body, sensor, layer, layerMask),
      TwoSided(twoSided),
      _originalLineStrip(lineStrip.begin(), lineStrip.end()),
      _lineStrip(_originalLineStrip) {
    // The body doesn't list this collider yet, so a box rebuilt from here lacks it; adding the
    // collider to the body builds the box again.
    NOXLineCollider::SetPosition(position.X, position.Y);
}

void NOXLineCollider::SetPosition(Fixed x, Fixed y) {
    const Vector2D position(x, y);
    if (_lastPosition == position) return;
    _lastPosition = position;
    // Starts from the original points each time, so repeated moves pile up no error. The buckets
    // and the body's box are derived from these points and must be renewed after them.
    for (size_t i = 0; i < _lineStrip.size(); ++i) _lineStrip[i] = position + _originalLineStrip[i];
    SetupBuckets();
    CachedBody->CreateBoundingBox();
}

BoundingBox2D NOXLineCollider::CreateBoundingBox() const {
    BoundingBox2D box = BoundingBox2D::Default;
    for (Vector2D point : _lineStrip) box.MergeWith(point);
    return box;
}

void NOXLineCollider::SetupBuckets() {
    const BoundingBox2D box = CreateBoundingBox();
    _bucketMin = box.xMin;
    _bucketMax = box.xMax;

    // A segment lies in every bucket that it touches, edges included.
    const int bucketCount = FixedMath::CeilToInt(_bucketMax - _bucketMin);
    std::vector<std::vector<LineSegment>> buckets(bucketCount);
    for (size_t i = 1; i < _lineStrip.size(); ++i) {
        const LineSegment segment(_lineStrip[i - 1], _lineStrip[i]);
        const BoundingBox2D extent(segment.Start, segment.End);
        // With the strip starting at 0, a segment from 1 to 2.5 gets buckets 0 to 2: it touches
        // the edge at 1, so bucket 0 has it too. The limits keep the strip's own two ends inside
        // the array.
        const int first = std::max(FixedMath::CeilToInt(extent.xMin - _bucketMin) - 1, 0);
        const int last = std::min(FixedMath::ToInt(extent.xMax - _bucketMin), bucketCount - 1);
        for (int bucket = first; bucket <= last; ++bucket) buckets[bucket].push_back(segment);
    }

    _segments.clear();
    // Bucket b runs from entry b up to, but not including, entry b + 1. Two buckets with 2 and 3
    // segments give 0, 2, 5, so there is always one entry more than there are buckets.
    _bucketStarts = {0};
    for (const auto& bucket : buckets) {
        _segments.insert(_segments.end(), bucket.begin(), bucket.end());
        _bucketStarts.push_back(static_cast<int>(_segments.size()));
    }
}

// x and y are the centre of the queried area. Segments are appended to result, and what it already
// holds stays.
void NOXLineCollider::GetRelevantLineSegments(Fixed x, Fixed y, Fixed width, Fixed height,
                                              std::vector<LineSegment>& result) const {
    const Fixed left = x - (width >> 1);
    const Fixed right = x + (width >> 1);
    const Fixed bottom = y - (height >> 1) - FixedMath::OneTenth;
    const Fixed top = y + (height >> 1) + FixedMath::OneTenth;
    if (left > _bucketMax || right < _bucketMin) return;

    const auto inBand = [&](const LineSegment& segment) {
        // A segment is dropped only when both ends lie below the band or both above it, so one
        // that crosses the whole band is kept.
        return !(segment.Start.Y < bottom && segment.End.Y < bottom) && !(segment.Start.Y > top && segment.End.Y > top);
    };
    // Walks a bucket from its last segment to its first. Neighbouring buckets share segments, so
    // the search through result keeps each from being added again.
    const auto addBucketBackward = [&](int64_t bucket) {
        for (int i = _bucketStarts[bucket + 1] - 1; i >= _bucketStarts[bucket]; --i)
            if (inBand(_segments[i]) && std::ranges::find(result, _segments[i]) == result.end())
                result.push_back(_segments[i]);
    };

    const int64_t bucketCount = std::ssize(_bucketStarts) - 1;
    // An area reaching past both ends of the strip takes the buckets from right to left, so the
    // segments come in the opposite order of buckets to the loop at the end.
    if (left < _bucketMin && right > _bucketMax) {
        for (int64_t bucket = bucketCount - 1; bucket >= 0; --bucket) addBucketBackward(bucket);
        return;
    }
    const int64_t first = std::max<int64_t>((left - _bucketMin).raw / FixedMath::One.raw, 0);
    const int64_t last = std::min((right - _bucketMin).raw / FixedMath::One.raw, bucketCount - 1);
    // Within a single bucket no segment repeats through sharing, so they are copied in strip order
    // without a search.
    if (first == last) {
        for (int i = _bucketStarts[first]; i < _bucketStarts[first + 1]; ++i)
            if (inBand(_segments[i])) result.push_back(_segments[i]);
        return;
    }
    for (int64_t bucket = first; bucket <= last; ++bucket) addBucketBackward(bucket);
}

NOXPolygonCollider::NOXPolygonCollider(NOXBody* body, bool sensor, int layer, int layerMask, Fixed halfWidth,
                                       Fixed halfHeight)
    : NOXCollider(ColliderKind::Polygon, body, sensor, layer, layerMask), Polygon(halfWidth, halfHeight) {}

NOXPolygonCollider::NOXPolygonCollider(NOXBody* body, bool sensor, int layer, int layerMask,
                                       std::span<const Vector2D> points)
    : NOXCollider(ColliderKind::Polygon, body, sensor, layer, layerMask), Polygon(points) {}

std::unique_ptr<NOXPolygonCollider> NOXPolygonCollider::CreateCapsuleCollider(NOXBody* body, bool sensor, int layer,
                                                                              int layerMask, Fixed height, Fixed width,
                                                                              Vector2D offset) {
    // The offset goes into the points themselves, so the result is an ordinary polygon collider.
    return std::make_unique<NOXPolygonCollider>(body, sensor, layer, layerMask,
                                                CreateCapsulePoints(height, width, offset));
}

BoundingBox2D NOXPolygonCollider::CreateBoundingBox() const {
    // An unturned polygon uses its vertices as stored, free of the rounding in a matrix product.
    const bool turned = CachedBody->GetRotation() != 0;
    BoundingBox2D box = BoundingBox2D::Default;
    for (int i = 0; i < Polygon.VertexCount; ++i)
        box.MergeWith(turned ? RotationMatrix.Mul(Polygon.Vertices[i]) : Polygon.Vertices[i]);
    // GetBoundingBox returns a static body's box unchanged, so the position has to go in here.
    // Static must therefore be set before the box is built.
    if (CachedBody->Static) box.Add(CachedBody->GetPosition());
    return box;
}

}  // namespace Vantrell::NOX
