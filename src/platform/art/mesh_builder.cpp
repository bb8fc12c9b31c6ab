/*
 * Cuts rectangles into polygons that a mesh can take, passing them through stages. AddSprite
 * splits a sprite into quads; AddQuad sets up the corners and sends them through AddColored and
 * AddBands if there are several colours, through AddFilled if only part is shown, and in the end
 * to AddWhole. Each stage works by cutting convex polygons along straight lines with CutOff. Area
 * is the common measure for gradient and fill, so it must be set before anything is added.
 */
#include "platform/art/mesh_builder.h"

#include <algorithm>

#include "platform/art/sprite.h"

namespace Vantrell {

namespace {

constexpr float fullTurn = 2 * std::numbers::pi_v<float>;
constexpr int radialSectors = 48;  // in each of them a radial gradient passes for a straight one
constexpr float mostTilesAcross = 100;

// What isn't mixed here, such as the border's tint, is taken from the first vertex. The added half
// rounds the tint to the nearest step.
Vertex Between(const Vertex& a, const Vertex& b, float share) {
    Vertex vertex = a;
    vertex.Position += (b.Position - a.Position) * share;
    vertex.Uv += (b.Uv - a.Uv) * share;
    vertex.Place += (b.Place - a.Place) * share;
    for (size_t i = 0; i < 4; ++i) {
        vertex.Tint[i] = static_cast<uint8_t>(std::lerp(float(a.Tint[i]), float(b.Tint[i]), share) + 0.5f);
    }
    return vertex;
}

// Takes from the polygon the part in which the measure is below 0, and returns it.
std::vector<Vertex> CutOff(std::vector<Vertex>& polygon, auto measure) {
    std::vector<Vertex> below, rest;
    for (size_t i = 0; i < polygon.size(); ++i) {
        const Vertex &from = polygon[i], &to = polygon[(i + 1) % polygon.size()];
        const float here = measure(from), there = measure(to);
        (here < 0 ? below : rest).push_back(from);
        if ((here < 0) == (there < 0)) continue;
        // With -1 here and 3 there, the cut lies at -1 / -4 = 0.25 of the way. The signs differ,
        // so the divisor is never 0. Both parts get the same vertex and meet without a gap.
        below.push_back(Between(from, to, here / (here - there)));
        rest.push_back(below.back());
    }
    polygon = std::move(rest);
    return below;
}

// Goes clockwise from the top: 0 is up, a quarter turn is right.
Vector2 DirectionAt(float turns) { return {std::sin(turns * fullTurn), std::cos(turns * fullTurn)}; }

}  // namespace

Rect FitSprite(Vector2 size, Rect area, SpriteFit fit) {
    if (fit != SpriteFit::Contain) return area;
    // A sprite of 2 by 1 in an area of 4 by 4 grows by min(2, 4) = 2 and stands in the middle as 4
    // by 2.
    const Vector2 fitted = size * std::min(area.Size.X / size.X, area.Size.Y / size.Y);
    return {area.Center() - fitted * 0.5f, fitted};
}

void MeshBuilder::AddQuad(Rect quad, const SurfaceRegion& region, const Vertex& pattern, const Gradient& paint) {
    // Written as a negation so that sizes that are not numbers are turned away too.
    if (!(quad.Size.X > 0 && quad.Size.Y > 0 && FillAmount > 0) || paint.IsEmpty()) return;
    // Kept for AddWhole, which the later stages reach without the region.
    _surface = region.Surface;
    const Vector2 perSize{1 / std::max(Area.Size.X, 1e-6f), 1 / std::max(Area.Size.Y, 1e-6f)};
    std::array<Vertex, 4> corners{pattern, pattern, pattern, pattern};
    constexpr Vector2 shares[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    for (size_t i = 0; i < 4; ++i) {
        corners[i].Position = quad.Min + quad.Size * shares[i];
        corners[i].Uv = region.Uv.Min + region.Uv.Size * shares[i];
        // Measured against the whole area, not this quad, so a gradient runs on across all tiles
        // and slices.
        corners[i].Place = (corners[i].Position.XY() - Area.Min) * perSize;
        // Final only for a single colour; AddBands replaces it otherwise.
        corners[i].Tint = ToRgba(paint.Colors[0] * Tint);
    }
    if (paint.Colors.size() > 1) return AddColored({corners.begin(), corners.end()}, paint);
    if (FillAmount < 1) return AddFilled({corners.begin(), corners.end()});
    AddWhole(corners);
}

void MeshBuilder::AddSprite(const Sprite& sprite, SpriteFit fit, float scale, const Gradient& paint) {
    const Vector2 size = sprite.GetSize();
    // The area stays narrowed after the call, so gradient and fill follow the sprite and not the
    // space around it.
    Area = FitSprite(size, Area, fit);
    if (!(Area.Size.X > 0 && Area.Size.Y > 0 && scale > 0)) return;
    const auto [left, top, right, bottom] = sprite.GetSlices();
    if (fit == SpriteFit::Sliced) {
        // Shrinks the borders until opposite ones fit side by side: with 20 for left and right
        // together in a width of 10, the scale is at most 0.5.
        scale =
            std::min({scale, Area.Size.X / std::max(left + right, 1e-6f), Area.Size.Y / std::max(top + bottom, 1e-6f)});
    } else if (fit == SpriteFit::Tiled) {
        // Enlarges tiles that are too small, which bounds the number of quads along each axis.
        scale = std::max({scale, Area.Size.X / size.X / mostTilesAcross, Area.Size.Y / size.Y / mostTilesAcross});
    } else {
        // Serves only to choose the region; the stretches below don't depend on it. The axis that
        // is enlarged more decides.
        scale = std::max(Area.Size.X / size.X, Area.Size.Y / size.Y);
    }
    const SurfaceRegion whole = sprite.GetRegion(scale * PixelsPerUnit);

    // Along each axis: stretches of the area, each with the stretch of the sprite that it shows.
    struct Stretch {
        float from, to, spriteFrom, spriteTo;
    };
    const auto divide = [&](float length, float own, float low, float high) -> std::vector<Stretch> {
        if (fit == SpriteFit::Sliced) {
            // With a length of 20, an own size of 10, borders of 2 and 3 and scale 1, the
            // stretches 0 to 2, 2 to 17 and 17 to 20 show the sprite's 0 to 0.2, 0.2 to 0.7 and
            // 0.7 to 1.
            return {{0, low * scale, 0, low / own},
                    {low * scale, length - high * scale, low / own, 1 - high / own},
                    {length - high * scale, length, 1 - high / own, 1}};
        }
        const float tile = fit == SpriteFit::Tiled ? own * scale : length;
        std::vector<Stretch> tiles;
        for (float from = 0; from < length; from += tile) {
            // The last tile is cut, not squeezed: in a length of 2.5 with tiles of 1 it shows the
            // first half of the sprite.
            tiles.push_back({from, std::min(from + tile, length), 0, std::min((length - from) / tile, 1.0f)});
        }
        return tiles;
    };
    const auto columns = divide(Area.Size.X, size.X, left, right);
    for (const Stretch& y : divide(Area.Size.Y, size.Y, bottom, top)) {
        for (const Stretch& x : columns) {
            const Rect uv{whole.Uv.Min + whole.Uv.Size * Vector2(x.spriteFrom, y.spriteFrom),
                          whole.Uv.Size * Vector2(x.spriteTo - x.spriteFrom, y.spriteTo - y.spriteFrom)};
            // Borders of width 0 give empty quads, which AddQuad drops.
            AddQuad({Area.Min + Vector2(x.from, y.from), {x.to - x.from, y.to - y.from}}, {whole.Surface, uv}, {},
                    paint);
        }
    }
}

void MeshBuilder::AddBands(Polygon polygon, const Gradient& paint, auto progressAt) {
    for (size_t i = 0; i <= paint.Colors.size() && !polygon.empty(); ++i) {
        const bool isBetweenStops = i > 0 && i < paint.Colors.size();
        // Each round cuts off what lies before the next stop and leaves the rest for later rounds.
        // Stops at 0, 0.5 and 1 give four bands: before 0, two mixed ones, and whatever remains
        // past 1. The outer two have one plain colour.
        Polygon band = i == paint.Colors.size()
                           ? std::move(polygon)
                           : CutOff(polygon, [&](const Vertex& v) { return progressAt(v.Place) - paint.GetStop(i); });
        for (Vertex& vertex : band) {
            Color color = i == 0 ? paint.Colors.front() : paint.Colors.back();
            if (isBetweenStops) {
                const float from = paint.GetStop(i - 1), length = std::max(paint.GetStop(i) - from, 1e-6f);
                color = Color::Mix(paint.Colors[i - 1], paint.Colors[i], (progressAt(vertex.Place) - from) / length);
            }
            vertex.Tint = ToRgba(color * Tint);
        }
        AddFilled(std::move(band));
    }
}

void MeshBuilder::AddColored(Polygon polygon, const Gradient& paint) {
    if (!paint.IsRadial) {
        return AddBands(std::move(polygon), paint, [&](Vector2 place) { return paint.GetProgress(place); });
    }
    // Distance from the centre doesn't grow evenly across a triangle, so each narrow sector uses
    // the distance along its middle direction instead.
    for (int i = 0; i < radialSectors; ++i) {
        const auto along = [&](float sectors) {
            return [&paint, direction = DirectionAt(sectors / radialSectors)](Vector2 place) {
                return Vector2::Dot(place - paint.Center, direction) * 2;
            };
        };
        // A quarter turn further on, the direction stands square to the sector's edge, so the
        // measure is positive clockwise of that edge.
        const auto pastStart = along(float(i) + radialSectors / 4), pastEnd = along(float(i + 1) + radialSectors / 4);
        Polygon half = polygon;
        // What is cut off here is dropped; the next cut returns the part before the sector's end.
        CutOff(half, [&](const Vertex& v) { return pastStart(v.Place); });
        AddBands(CutOff(half, [&](const Vertex& v) { return pastEnd(v.Place); }), paint, along(float(i) + 0.5f));
    }
}

void MeshBuilder::AddFilled(Polygon polygon) {
    if (FillAmount >= 1) return AddWhole(polygon);
    const Vector2 filled = Area.Size * FillAmount;
    switch (Method) {
        case FillMethod::FromLeft:
            // The normal points to the side that is taken away. It has only one axis, so the other
            // coordinate of the point has no effect.
            return AddBehind(std::move(polygon), Area.Min + filled, {1, 0});
        case FillMethod::FromRight:
            return AddBehind(std::move(polygon), Area.Max() - filled, {-1, 0});
        case FillMethod::FromBottom:
            return AddBehind(std::move(polygon), Area.Min + filled, {0, 1});
        case FillMethod::FromTop:
            return AddBehind(std::move(polygon), Area.Max() - filled, {0, -1});
        case FillMethod::Clockwise:
        case FillMethod::CounterClockwise:
            break;
    }
    const float side = Method == FillMethod::Clockwise ? 1 : -1;
    const Vector2 center = Area.Center(), ahead = DirectionAt(FillAmount + 0.25f) * Vector2(side, 1);
    // Splits at the vertical through the centre, because one straight cut can't bound a sector on
    // its own: the polygon keeps the half that fills first.
    Polygon secondHalf = CutOff(polygon, [&](const Vertex& v) { return (v.Position.X - center.X) * side; });
    // At a quarter, clockwise, the normal points down and the upper part of the right half stays.
    // From one half on, the first half is whole and only the second is cut.
    if (FillAmount < 0.5f) return AddBehind(std::move(polygon), center, ahead);
    AddWhole(polygon);
    AddBehind(std::move(secondHalf), center, ahead);
}

// The last pixel before the cut fades out, or the cut would be jagged.
void MeshBuilder::AddBehind(Polygon polygon, Vector2 point, Vector2 normal) {
    const auto pixelsPast = [&](const Vertex& v) {
        return Vector2::Dot(v.Position.XY() - point, normal) * PixelsPerUnit;
    };
    // Solid is what ends half a pixel before the cut. The fading strip reaches half a pixel past
    // it, and the rest is dropped.
    Polygon solid = CutOff(polygon, [&](const Vertex& v) { return pixelsPast(v) + 0.5f; });
    Polygon fading = CutOff(polygon, [&](const Vertex& v) { return pixelsPast(v) - 0.5f; });
    for (Vertex& vertex : fading) {
        // Falls from 1 to 0 across the strip and is 0.5 on the cut itself.
        const float share = std::clamp(0.5f - pixelsPast(vertex), 0.0f, 1.0f);
        vertex.Tint[3] = static_cast<uint8_t>(vertex.Tint[3] * share);
        vertex.BorderTint[3] = static_cast<uint8_t>(vertex.BorderTint[3] * share);
    }
    AddWhole(solid);
    AddWhole(fading);
}

void MeshBuilder::AddWhole(std::span<Vertex> polygon) {
    // Comes last, since all cuts are measured on upright places. With a slant of 0.2, a point 10
    // above the middle moves 2 to the right.
    for (Vertex& vertex : polygon) vertex.Position.X += Slant * (vertex.Position.Y - Area.Center().Y);
    _mesh.AddPolygon(polygon, _surface);
}

}  // namespace Vantrell
