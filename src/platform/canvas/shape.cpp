/*
 * Draws rectangles, ellipses and free paths with fill, border and shadows, and tests touches
 * against the same forms. BuildWhole picks the way: a plain quad for a bare upright rectangle,
 * BuildRounded for boxes and ellipses, and BuildPath for outlines, which are drawn from a field of
 * distances. Both of the latter add the shadows first, so that the body comes after them. Sizes
 * are in the object's units until BuildPath turns them into texels.
 */
#include "platform/canvas/shape.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "foundation/format.h"
#include "platform/art/texel_atlas.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

namespace {

// In square pixels; a middle must be larger than this to get a quad of its own.
constexpr float fewestPlainPixels = 100 * 100;
constexpr float mostPathTexels = 400;  // distances stay sharp far beyond their own size

// Leaves a border something to be drawn on where there is no fill.
Gradient OrClear(const Gradient& fill) { return fill.IsEmpty() ? Color::Clear : fill; }

}  // namespace

template <>
struct JsonForm<CornerRadii> {
    static std::array<float, 4> To(const CornerRadii& radii) { return radii.Each; }
};
// A file may give an array of radii or a single number; To writes the array.
template <>
void Json::Read(const Node& node, CornerRadii& radii) {
    if (node.is_array()) return Read(node, radii.Each);
    radii = ReadNew<float>(node);
}

template <>
struct JsonForm<ShapePath> {
    static std::string To(const ShapePath& path) { return path.Data; }
    static ShapePath From(std::string data) { return data; }
};

const ObjectType<Shape> Shape::Type{
    "Shape",
    FillableGraphic::Type,
    Field<&Shape::_radius>(),
    Field<&Shape::_isEllipse>(),
    Field<&Shape::_path>(),
    Field<&Shape::_slant>(),
    Field<&Shape::_fill>(),
    Field<&Shape::_border>(),
    Field<&Shape::_shadows>(),
};

std::array<float, 4> Shape::GetRadii(Vector2 size) const {
    auto radii = _radius.Each;
    // No radius exceeds half the shorter side, or falls below zero: 15 in an area of 40 by 20
    // becomes 10.
    for (float& radius : radii) radius = std::max(std::min({radius, size.X / 2, size.Y / 2}), 0.0f);
    return radii;
}

Outline Shape::GetPathIn(Rect area) const {
    const Rect bounds = _path.Edges.GetBounds();
    // Stretches the path's bounds over the area and flips Y. Bounds from 0 to 10 in an area from
    // 100 to 150 give a scale of 5 and a shift of 100. The tiny minimum keeps a flat path from
    // dividing by zero.
    const Vector2 scale = area.Size / Vector2::Max(bounds.Size, {1e-6f, 1e-6f}) * Vector2(1, -1);
    return _path.Edges.Moved(scale, area.Center() - bounds.Center() * scale);
}

void Shape::BuildWhole(MeshBuilder& builder) {
    // Written as a negation so that a size that is not a number ends here too.
    if (!(builder.Area.Size.X > 0 && builder.Area.Size.Y > 0)) return;
    builder.Slant = std::tan(_slant * DegreesToRadians);
    if (!_path.Edges.IsEmpty()) return BuildPath(builder);
    // A bare rectangle gets no soft edge, so that neighbours and the screen's edges meet it without a seam.
    const bool isBare =
        !_isEllipse && _radius == CornerRadii() && _border.Width <= 0 && _shadows.empty() && _slant == 0;
    // A turned rectangle goes on to BuildRounded, as its slanting sides need soft edges. GetMesh
    // has the turning in its key, so the choice is made again when that changes.
    if (isBare && !IsTurned()) {
        return builder.AddQuad(builder.Area, {}, {.Brush = Brush::Plain}, _fill);
    }
    BuildRounded(builder);
}

// Where a large shape has neither border nor edge. Empty for a small one, which isn't worth more triangles.
Rect Shape::GetPlainMiddle(Rect area, float pixelsPerUnit) const {
    constexpr float cornerShare = 0.3f;  // of its radius, that a square must keep away from a round corner
    const float rim = std::max(_border.Width, 0.0f) + 3 / pixelsPerUnit;
    const float radius = std::ranges::max(GetRadii(area.Size));
    // On the diagonal a round corner lies about 0.29 of its radius from each side, so 0.3 clears
    // it. With a radius of 20, a border of 2 and one pixel per unit, the inset is 5 + 6 = 11, and
    // 200 by 100 leaves a middle of 178 by 78.
    const Vector2 inset = Vector2(rim, rim) + (_isEllipse ? area.Size * 0.5f : Vector2(radius, radius)) * cornerShare;
    const Rect middle{area.Min + inset, area.Size - inset * 2};
    const Vector2 pixels = middle.Size * pixelsPerUnit;
    // The width is tested by itself, since two negative sides would also give a positive product.
    return pixels.X > 0 && pixels.X * pixels.Y > fewestPlainPixels ? middle : Rect();
}

void Shape::BuildRounded(MeshBuilder& builder) const {
    const Rect area = builder.Area, middle = GetPlainMiddle(area, builder.PixelsPerUnit);
    const auto add = [&](Vertex pattern, Vector2 offset, float spread, const Gradient& paint) {
        pattern.Brush = _isEllipse ? Brush::Ellipse : Brush::Box;
        pattern.HalfSize = area.Grown(spread).Size * 0.5f;
        pattern.Form = GetRadii(area.Size);
        // Round corners grow or shrink with the spread, while sharp ones stay sharp: 8 with a
        // spread of 4 becomes 12, and 0 stays 0.
        for (float& radius : pattern.Form) radius = radius > 0 ? std::max(radius + spread, 0.0f) : 0;
        // Leaves room for the outer half of the blur and for one and a half pixels of soft edge.
        Rect quad = area.Grown(spread + pattern.Softness / 2 + 1.5f / builder.PixelsPerUnit);
        quad.Min += offset;
        const auto addPart = [&](Rect part) {
            // Each part carries its position relative to the centre of the whole quad, so the
            // pieces continue one pattern.
            builder.AddQuad(part, {nullptr, {part.Min - quad.Center(), part.Size}}, pattern, paint);
        };
        if (middle == Rect()) return addPart(quad);

        // The eight parts around the middle, which meet corner to corner and so leave no cracks.
        const auto within = [&](Vector2 point) { return Vector2::Min(Vector2::Max(point, quad.Min), quad.Max()); };
        // An offset shadow may not reach the middle; clamping the cuts to its quad then leaves
        // some parts without size instead of turning them inside out.
        const Vector2 cuts[] = {quad.Min, within(middle.Min), within(middle.Max()), quad.Max()};
        // Cells are counted row by row in a grid of three by three; 4 is the middle and is left
        // out.
        for (const int part : {0, 1, 2, 3, 5, 6, 7, 8}) {
            const Vector2 from{cuts[part % 3].X, cuts[part / 3].Y}, to{cuts[part % 3 + 1].X, cuts[part / 3 + 1].Y};
            addPart({from, to - from});
        }
    };
    for (const auto& [offset, blur, spread, color] : _shadows) {
        add({.Softness = blur * 2, .Hole = {offset, spread}, .HasHole = true}, offset, spread, color);
    }
    // The border's colour travels in the pattern and not as paint, so the tint is multiplied in
    // here.
    add({.BorderTint = ToRgba(_border.Color * builder.Tint), .BorderWidth = _border.Width}, {}, 0, OrClear(_fill));
    builder.AddQuad(middle, {}, {.Brush = Brush::Plain}, _fill);
}

void Shape::BuildPath(MeshBuilder& builder) const {
    // The path is drawn smaller by the radius and grown again, which rounds its corners.
    const Rect area = builder.Area;
    // A path uses only the first radius. Measuring against nine tenths of the size keeps the
    // shrunken path from vanishing: 40 by 20 with a radius of 15 gets 9, which leaves 22 by 2.
    const float radius = GetRadii(area.Size * 0.9f)[0];
    float outside = 0;
    for (const auto& [offset, blur, spread, color] : _shadows) {
        outside = std::max(outside, offset.Length() + blur + std::abs(spread));
    }

    const float longest = std::max(area.Size.X, area.Size.Y) + 2 * outside;
    // Rounding up to a power of two lets nearby scales share a field: 1.5 pixels per unit become 2
    // texels. A length of 500 caps that at 400 / 500 = 0.8.
    const float texelsPerUnit =
        std::min(std::exp2(std::ceil(std::log2(builder.PixelsPerUnit))), mostPathTexels / longest);
    const auto texels = [&](float units) { return std::max(std::ceil(units * texelsPerUnit), 1.0f); };
    const Vector2 inner{texels(area.Size.X - 2 * radius), texels(area.Size.Y - 2 * radius)};
    const float margin = texels(outside + radius + 2 / builder.PixelsPerUnit) + 2;
    // Distances must reach across the margin outside and across the border inside, whichever is
    // wider.
    const float reach = std::max(margin, texels(_border.Width) + 3);
    const int width = int(inner.X + 2 * margin), height = int(inner.Y + 2 * margin);
    // The name holds all that the field depends on, width and height following from inner and
    // margin. Whatever else comes to affect the distances must be added to it.
    const SurfaceRegion field = GetDistances(Format("{0} {1} {2} {3} {4}", inner.X, inner.Y, margin, reach, _path.Data),
                                             GetPathIn({{margin, margin}, inner}), width, height, reach);

    const Rect core = area.Grown(-radius);
    // Turns the margin back into units. Dividing by inner, which was rounded up, keeps the path
    // exactly over the core: 22 units on 44 texels make a margin of 10 texels 5 units wide.
    const Vector2 rim = core.Size / inner * margin;
    const auto add = [&](Vertex pattern, Vector2 offset, float spread, const Gradient& paint) {
        pattern.Brush = Brush::Field;
        // Moves the edge outwards by the radius that the core was shrunk by, and by the shadow's
        // spread.
        pattern.Form[0] = (radius + spread) * texelsPerUnit;
        builder.AddQuad({core.Min - rim + offset, core.Size + rim * 2}, field, pattern, paint);
    };
    for (const auto& [offset, blur, spread, color] : _shadows) {
        // The offset is given in the field's texture coordinates, the spread in texels like the
        // distances.
        const Vector3 hole{offset * field.Uv.Size / (core.Size + rim * 2), spread * texelsPerUnit};
        add({.Softness = blur * 2 * texelsPerUnit, .Hole = hole, .HasHole = true}, offset, spread, color);
    }
    add({.BorderTint = ToRgba(_border.Color * builder.Tint), .BorderWidth = _border.Width * texelsPerUnit}, {}, 0,
        OrClear(_fill));
}

bool Shape::Covers(Vector2 localPoint) const {
    const Rect area = GetTransform().GetRect();
    // Undoes the slant, so that the tests below deal with an upright shape: at 45 degrees, a point
    // whose Y is 10 above the centre's moves back by 10 in X.
    localPoint.X -= std::tan(_slant * DegreesToRadians) * (localPoint.Y - area.Center().Y);
    if (!_path.Edges.IsEmpty()) return GetPathIn(area).Contains(localPoint);
    const Vector2 fromCenter = localPoint - area.Center();
    // Dividing by the size makes the ellipse a circle of radius 0.5: in 100 by 40, a point 30 and
    // 12 from the centre lies at 0.42, inside.
    if (_isEllipse) return (fromCenter / area.Size).Length() <= 0.5f;
    // Corners count round from the one with small X and large Y. Only the radius of the point's
    // own quarter matters.
    const int corner = fromCenter.Y > 0 ? (fromCenter.X > 0 ? 1 : 0) : (fromCenter.X > 0 ? 2 : 3);
    return area.Contains(localPoint, GetRadii(area.Size)[corner]);
}

}  // namespace Vantrell
