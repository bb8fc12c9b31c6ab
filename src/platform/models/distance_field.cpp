/*
 * Describes shapes by signed distance, negative inside, and finds their surfaces, slopes and
 * bounds from it. Solid measures a point in its own frame, and DistanceField folds the solids into
 * one number in their order, since cutting and keeping act on what was joined before. Slopes,
 * normals and Trace only sample that number, so a change to a solid's formula reaches them all.
 */
#include "platform/models/distance_field.h"

#include <algorithm>

namespace Vantrell {

namespace {

float Smallest(Vector3 parts) { return std::min({parts.X, parts.Y, parts.Z}); }
float Largest(Vector3 parts) { return std::max({parts.X, parts.Y, parts.Z}); }
Vector3 Divided(Vector3 a, Vector3 b) { return {a.X / b.X, a.Y / b.Y, a.Z / b.Z}; }
// Folds space so that the nearest copy is measured: 7 with a period of 10 becomes -3.
float Wrapped(float place, float period) { return period > 0 ? std::remainder(place, period) : place; }

float SmoothMinimum(float a, float b, float reach) {
    // Rounds the seam where both are within `reach` of each other: 1 and 1 with a reach of 0.4
    // give 0.9. A reach of 0 never gets to the division.
    const float overlap = reach - std::abs(a - b);
    return overlap > 0 ? std::min(a, b) - overlap * overlap / (4 * reach) : std::min(a, b);
}

float ToBall(Vector3 point, Vector3 radii) {
    const Vector3 scaled = Divided(point, radii);
    const float share = scaled.Length(), slope = Divided(scaled, radii).Length();
    // An estimate that is exact when the radii are equal: radius 2 and a point 6 away give 3 * 2 /
    // 1.5 = 4. At the middle the slope vanishes, hence the separate answer.
    return slope < 1e-6f ? -Smallest(radii) : share * (share - 1) / slope;
}

float ToBox(Vector3 point, Vector3 half, float radius) {
    // The box is shrunk by the radius and grown again by it at the end, so `half` includes the
    // rounded edges.
    const Vector3 past{std::abs(point.X) - half.X + radius, std::abs(point.Y) - half.Y + radius,
                       std::abs(point.Z) - half.Z + radius};
    const Vector3 outside{std::max(past.X, 0.0f), std::max(past.Y, 0.0f), std::max(past.Z, 0.0f)};
    return outside.Length() + std::min(Largest(past), 0.0f) - radius;
}

float ToCone(Vector3 point, Vector3 end, float startRadius, float endRadius) {
    const float height = std::max(end.Length(), 1e-3f), along = Vector3::Dot(point, end) / height;
    const float across = (point - end * (along / height)).Length();
    const float sine = (startRadius - endRadius) / height, cosine = std::sqrt(std::max(0.0f, 1 - sine * sine));
    // Measured along the slanted side, this tells whether the start's ball, the end's ball or the
    // side between them is nearest.
    const float onSide = cosine * along - sine * across;
    if (onSide < 0) return Vector2(across, along).Length() - startRadius;
    if (onSide > cosine * height) return Vector2(across, along - height).Length() - endRadius;
    return across * cosine + along * sine - startRadius;
}

}  // namespace

float Solid::operator()(Vector3 point) const {
    // Folding the point onto +X makes a solid placed there appear on both sides.
    if (IsMirrored) point.X = std::abs(point.X);
    point = point - Center;
    point = {Wrapped(Vector3::Dot(point, Axes[0]), Repeat.X), Wrapped(Vector3::Dot(point, Axes[1]), Repeat.Y),
             Wrapped(Vector3::Dot(point, Axes[2]), Repeat.Z)};
    if (Is == Form::Ball) return ToBall(point, Size) - Grow;
    if (Is == Form::Box) return ToBox(point, Size, Radius) - Grow;
    point = Divided(point, Squash);
    const float distance = Is == Form::Cone
                               ? ToCone(point, Size, Radius, OtherRadius)
                               : Vector2(Vector2(point.X, point.Z).Length() - Radius, point.Y).Length() - OtherRadius;
    // Squash distorts distances, and its smallest part keeps the result from being too long: with
    // (1, 2, 1), a point 4 above the top gets 2.
    return distance * Smallest(Squash) - Grow;
}

float DistanceField::operator()(Vector3 point) const {
    float distance = 1e5f;
    for (const Solid& solid : Solids) {
        switch (solid.Joins) {
            case Solid::Joining::Add:
                distance = SmoothMinimum(distance, solid(point), solid.Blend);
                break;
            case Solid::Joining::Cut:
                // The larger of the distance and the negated solid: 3 deep in the body but 1 deep
                // in the cut gives 1, which is outside.
                distance = -SmoothMinimum(-distance, solid(point), solid.Blend);
                break;
            case Solid::Joining::Keep:
                distance = -SmoothMinimum(-distance, -solid(point), solid.Blend);
                break;
        }
    }
    return distance;
}

Vector3 DistanceField::GetSlope(Vector3 point, float step) const {
    Vector3 sum;
    for (const Vector3 corner : {Vector3(1, -1, -1), Vector3(-1, -1, 1), Vector3(-1, 1, -1), Vector3(1, 1, 1)}) {
        sum += corner * (*this)(point + corner * step);
    }
    // The corners form a tetrahedron, so four samples do; their products with a steady slope add
    // up to 4 * step times it.
    return sum * (1 / (4 * step));
}

Vector3 DistanceField::GetNormal(Vector3 point, float step) const { return Normalized(GetSlope(point, step)); }

Vector3 DistanceField::StepToSurface(Vector3 point) const {
    const Vector3 slope = GetSlope(point);
    // Dividing by the squared slope corrects fields that aren't true distances: 2 at a slope of
    // 0.5 moves the point by 4. The lower limit restrains the step where the field is nearly flat.
    return point - slope * ((*this)(point) / std::max(Vector3::Dot(slope, slope), 0.05f));
}

std::optional<Vector3> DistanceField::Trace(Vector3 from, Vector3 direction) const {
    for (int step = 0; step < 200; ++step) {
        const float distance = (*this)(from);
        if (std::abs(distance) < 0.01f) return from;
        if (distance > 400) break;
        // Stops short of the full distance because some solids only estimate theirs. `direction`
        // must have length 1.
        from += direction * (distance * 0.9f);
    }
    return {};
}

Bounds DistanceField::GetBounds() const {
    Bounds bounds;
    for (const Solid& solid : Solids) {
        // Cutting and keeping only take away, so they can't widen the bounds.
        if (solid.Joins != Solid::Joining::Add) continue;
        Vector3 end = solid.Center;
        float reach = solid.Is == Solid::Form::Ball ? Largest(solid.Size) : solid.Size.Length();
        if (solid.Is == Solid::Form::Ring) reach = (solid.Radius + solid.OtherRadius) * Largest(solid.Squash);
        if (solid.Is == Solid::Form::Cone) {
            const Vector3 way = solid.Size * solid.Squash;
            end += solid.Axes[0] * way.X + solid.Axes[1] * way.Y + solid.Axes[2] * way.Z;
            reach = std::max(solid.Radius, solid.OtherRadius) * Largest(solid.Squash);
        }
        // Grow is applied after squashing and so reaches further along the long axis: 3 with a
        // squash of (1, 2, 1) needs 6.
        reach += solid.Blend * 0.4f + std::max(solid.Grow, 0.0f) * Largest(solid.Squash) / Smallest(solid.Squash);
        for (const Vector3 point : {solid.Center, end}) {
            bounds.Include(point, reach);
            if (solid.IsMirrored) bounds.Include(point * Vector3(-1, 1, 1), reach);
        }
    }
    return bounds;
}

}  // namespace Vantrell
