/*
 * Builds a strip of quads that faces the camera, one for each stretch between neighbouring points.
 * Paint takes the cleaned world points and works out for each how much of the length lies behind
 * it; width, colour and place in the texture follow from that share. Each point gives an edge of
 * two vertices, which ends one quad and begins the next, so that no gap opens between them.
 */
#include "platform/renderers/line_renderer.h"

#include <algorithm>

#include "platform/objects/object_fields.h"

namespace Vantrell {

namespace {

constexpr float longestCorner = 3;  // in half widths; sharper corners get thinner instead

// A zero vector stays zero instead of being divided by zero. Where a line folds straight back, the
// two sides in Paint cancel out, and its width there becomes zero.
Vector3 Normalized(Vector3 vector) { return vector * (1 / std::max(vector.Length(), 1e-12f)); }

}  // namespace

const ObjectType<LineRenderer> LineRenderer::Type{
    "LineRenderer",
    Renderer::Type,
    Field("_points", &LineRenderer::Points),
    Field("_isInWorld", &LineRenderer::IsInWorld),
    Field("_isLoop", &LineRenderer::IsLoop),
    Field("_startWidth", &LineRenderer::StartWidth),
    Field("_endWidth", &LineRenderer::EndWidth),
    Field("_colors", &LineRenderer::Colors),
    Field("_texture", &LineRenderer::Texture),
    Field("_tileLength", &LineRenderer::TileLength),
    Field("_textureOffset", &LineRenderer::TextureOffset),
};

std::vector<Vector3> LineRenderer::GetWorldPoints() const {
    std::vector<Vector3> points;
    for (const Vector3 point : Points) points.push_back(IsInWorld ? point : GetTransform().ToWorld(point));
    if (IsLoop && !points.empty()) points.push_back(points.front());
    // Equal neighbours would give a stretch without a direction. This comes after the loop is
    // closed, so a loop whose last point already repeats the first doesn't get it twice.
    points.erase(std::unique(points.begin(), points.end()), points.end());
    return points;
}

void LineRenderer::Paint(Painter& painter) {
    const std::vector<Vector3> points = GetWorldPoints();
    const float widest = std::max(StartWidth, EndWidth) / 2;
    if (points.size() < 2 || widest <= 0) return;
    const size_t last = points.size() - 1;
    float length = 0;
    for (size_t i = 0; i < last; ++i) length += (points[i + 1] - points[i]).Length();

    // A plain line is one long box with round corners, measured in half widths, and bent along the points.
    const bool isPlain = !Texture && !(GetMaterial() && GetMaterial()->GetTexture("_MainTex"));
    // The box brush gets one pixel of room beyond its edge: with a half width of 0.05 and 100
    // pixels per unit that is 0.01 / 0.05, so the reach is 1.2.
    const float pixel = 1 / painter.GetPixelsPerUnit(Matrix::FromPlace(points[0], {}, {1, 1, 1}));
    const float reach = isPlain ? 1 + pixel / widest : 1;
    const float halfLength = length / widest / 2;
    const Vertex pattern{
        .Form = {1, 1, 1, 1}, .HalfSize = {halfLength + 1, 1}, .Brush = isPlain ? Brush::Box : Brush::Picture};

    Mesh mesh;
    std::array<Vertex, 4> quad;
    float covered = 0;
    for (size_t i = 0; i <= last; ++i) {
        // In a closed loop the first and last points are the same, so both take the last and the
        // first stretch as their neighbours and their edges coincide.
        const Vector3 before = i > 0    ? points[i] - points[i - 1]
                               : IsLoop ? points[last] - points[last - 1]
                                        : points[1] - points[0];
        const Vector3 after = i < last ? points[i + 1] - points[i] : IsLoop ? points[1] - points[0] : before;
        if (i > 0) covered += before.Length();
        const float share = covered / length, halfWidth = std::lerp(StartWidth, EndWidth, share) / 2;
        const auto leftOf = [&](Vector3 way) { return Normalized(Vector3::Cross(painter.GetForward(), way)); };
        const Vector3 corner = Normalized(leftOf(before) + leftOf(after));
        // The edge gets longer at a corner to keep the width of both stretches: a right angle
        // needs 1 / cos(45°), about 1.41 half widths. From a turn of about 141° on the limit of 3
        // holds.
        const Vector3 aside =
            corner * (halfWidth * reach / std::max(Vector3::Dot(corner, leftOf(after)), 1 / longestCorner));
        const float beyond = !isPlain || IsLoop ? 0 : i == 0 ? -reach : i == last ? reach : 0;
        for (const float side : {-1.0f, 1.0f}) {
            Vertex& vertex = quad[side < 0 ? 1 : 2] = pattern;
            vertex.Position = points[i] + aside * side + Normalized(after) * (beyond * halfWidth);
            vertex.Place = {share, (side + 1) / 2};
            vertex.Uv = isPlain
                            ? Vector2(covered / widest - halfLength + beyond, side * reach)
                            : Vector2(TextureOffset + (TileLength > 0 ? covered / TileLength : share), vertex.Place.Y);
            vertex.Tint = ToRgba(Colors.At(share));
        }
        if (i > 0) mesh.AddPolygon(quad, Texture ? Texture->GetSurface() : nullptr);
        // Slots 1 and 2 hold the edge at this point, 0 and 3 the one before. The first point
        // therefore only fills the start and adds no quad.
        quad[0] = quad[1];
        quad[3] = quad[2];
    }
    painter.Add(mesh, {}, GetDrawState());
}

}  // namespace Vantrell
