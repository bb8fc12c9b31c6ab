/*
 * Paints sprites for the width of the screen, then builds the quads in sight anew for each frame.
 * Paint sets the painter and the seen area and calls Compose, whose Add calls all end in Add; that
 * gathers quads in one mesh until the material or the brush changes, and Flush hands the mesh on.
 * The order of the calls is thereby the order of drawing. A sprite must have been kept before it
 * is added, because AddPicture looks up its region.
 */
#include "race/track/scenery/scenery_renderer.h"

#include <algorithm>

#include "platform/frame/world.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {

constexpr float unitsAcrossTheScreen = 36;  // while the race runs
constexpr float ribbonOverhang = 0.3f;

// On a screen 1800 pixels wide, a world unit takes 50 pixels and a sprite unit half a pixel.
float PixelsPerSpriteUnit() {
    return float(Current<World>().Screen.Width) / unitsAcrossTheScreen * SceneryRenderer::UnitsPerSpriteUnit;
}

// The upright rectangle around what the view sees of the plane Z = 0.
Rect FindSeenArea(const View& view) {
    const auto& cells = view.ToClipSpace.Cells;
    // Each edge of the view, put into the equation for a point with Z = 0, gives a line a * x + b
    // * y + c = 0. The cross product of two such lines is their crossing, scaled by its Z; when Z
    // is 0 they are parallel, and the origin stands in.
    const auto pointAt = [&](float u, float v) {
        const Vector3 first(cells[0] - u * cells[3], cells[4] - u * cells[7], cells[12] - u * cells[15]);
        const Vector3 second(cells[1] - v * cells[3], cells[5] - v * cells[7], cells[13] - v * cells[15]);
        const Vector3 crossing = Vector3::Cross(first, second);
        return crossing.Z == 0 ? Vector2() : crossing.XY() * (1 / crossing.Z);
    };
    Vector2 low = pointAt(-1, -1), high = low;
    for (const Vector2 corner : {pointAt(1, -1), pointAt(1, 1), pointAt(-1, 1)}) {
        low = Vector2::Min(low, corner);
        high = Vector2::Max(high, corner);
    }
    return {low, high - low};
}

}  // namespace

float SteadyChance(int cell, int salt) {
    // The 1 keeps cell 0 with salt 0 from staying at zero through all the rounds. Unsigned numbers
    // wrap around, so negative cells work too.
    uint32_t bits = static_cast<uint32_t>(cell) * 0x9E3779B1u + static_cast<uint32_t>(salt) * 0x85EBCA77u + 1;
    for (int round = 0; round < 2; ++round) bits = (bits ^ bits >> 15) * 0x2C1B3C6Du;
    // 24 bits fit a float exactly, and the result stays below 1. ForEach relies on that when it
    // turns a chance into an index.
    return float(bits >> 8) / (1 << 24);
}

void Scatter::ForEach(float left, float right, const std::function<void(const Item&)>& visit) const {
    if (Sprites.empty() || Spacing <= 0) return;
    // Half the width of the widest sprite at the largest scale. The cells are searched that much
    // further on both sides, or a sprite would vanish while its edge is still in sight.
    float reach = 0;
    for (const Ref<Sprite>& sprite : Sprites) reach = std::max(reach, sprite ? sprite->GetSize().X / 2 : 0);
    reach *= Scale.Y * SceneryRenderer::UnitsPerSpriteUnit;

    for (int cell = int(std::floor((left - reach) / Spacing)); float(cell) * Spacing < right + reach; ++cell) {
        // Six questions are asked of each cell, and a seed has room for eight, so neighbouring
        // seeds don't share answers.
        const auto chance = [&](int question) { return SteadyChance(cell, Seed * 8 + question); };
        const Sprite* look = Sprites[size_t(chance(0) * float(Sprites.size()))];
        // An empty entry among the sprites leaves its cells bare. With a share of 1 no other cell
        // is skipped, as a chance is always less.
        if (!look || chance(1) >= Share) continue;
        // With a spacing of 5 and a jitter of 0.8, cell 3 puts its sprite between 15.5 and 19.5. A
        // jitter up to 1 keeps the place inside the cell.
        visit({look, (float(cell) + 0.5f + Jitter * (chance(2) - 0.5f)) * Spacing, std::lerp(Lift.X, Lift.Y, chance(3)),
               std::lerp(Scale.X, Scale.Y, chance(4)), chance(5) < 0.5f});
    }
}

const ObjectType<SceneryRenderer> SceneryRenderer::Type{"SceneryRenderer", Renderer::Type};

void SceneryRenderer::OnCreate() {
    _opaque = FindAsset<Material>("Materials/Track/Opaque");
    if (!GetMaterial()) SetMaterial(FindAsset<Material>("Materials/Track/Blended"));
}

void SceneryRenderer::OnStart() {
    if (Current<World>().Screen.HasPicture) PaintSprites();
}

void SceneryRenderer::PaintSprites() {
    const int width = Current<World>().Screen.Width;
    // Paint asks in each frame, but the work is done only for a width that differs from the last.
    if (std::exchange(_paintedForWidth, width) == width) return;
    // The old regions are held until KeepSprites has fetched the new ones, and released at the end
    // of this method.
    const auto stillOnTheirSurfaces = std::exchange(_regions, {});
    KeepSprites();
}

void SceneryRenderer::Keep(const Sprite* sprite, float largestScale) {
    // When a sprite is kept more than once, the last scale counts.
    if (sprite) _regions[sprite] = sprite->GetRegion(PixelsPerSpriteUnit() * largestScale);
}

void SceneryRenderer::Keep(const Scatter& scatter) {
    for (const Ref<Sprite>& sprite : scatter.Sprites) Keep(sprite, scatter.Scale.Y);
}

void SceneryRenderer::KeepPattern(const Sprite* pattern) {
    if (!pattern) return;
    Texels texels = pattern->Paint(PixelsPerSpriteUnit() * 1.2f);
    // The pattern gets a repeating surface of its own, because AddPatterned gives it coordinates
    // beyond 1. There is one per renderer; another call replaces it.
    _pattern = std::make_shared<Surface>(Surface{.Width = texels.Width, .Height = texels.Height, .Repeats = true});
    _pattern->Waiting.push_back({0, 0, std::move(texels)});
    _patternSize = pattern->GetSize() * UnitsPerSpriteUnit;
}

void SceneryRenderer::Paint(Painter& painter) {
    PaintSprites();
    _painter = &painter;
    _seen = FindSeenArea(painter.GetView());
    _pixelSize = _seen.Size.Y / float(painter.GetView().Height);
    // A view that sees no area of the plane, or 720 units and more across, composes nothing.
    if (_seen.Size.X > 0 && _seen.Size.X < 20 * unitsAcrossTheScreen) Compose(_seen);
    Flush();
}

void SceneryRenderer::Flush() {
    if (!_mesh.Indices.empty()) _painter->Add(_mesh, {}, _state);
    _mesh.Vertices.clear();
    _mesh.Indices.clear();
    _mesh.Parts.clear();
}

void SceneryRenderer::Add(std::span<const Vertex> quad, Material* material, Brush brush,
                          const std::shared_ptr<Surface>& surface) {
    Vector2 low = quad[0].Position.XY(), high = low;
    for (const Vertex& vertex : quad) {
        low = Vector2::Min(low, vertex.Position.XY());
        high = Vector2::Max(high, vertex.Position.XY());
    }
    // Drops quads out of sight before they can cause a change of state.
    if (high.X < _seen.Min.X || high.Y < _seen.Min.Y || low.X > _seen.Max().X || low.Y > _seen.Max().Y) return;
    // A new surface alone needs no flush, since it is passed along with each polygon.
    if (_state.Material.Get() != material || _state.OnlyBrush != brush) {
        Flush();
        _state = {.Material = material, .OnlyBrush = brush};
    }
    _mesh.AddPolygon(quad, surface);
}

void SceneryRenderer::AddColored(const std::array<Corner, 4>& quad, Material* material) {
    std::array<Vertex, 4> vertices;
    for (size_t i = 0; i < 4; ++i) vertices[i] = {.Position = quad[i].Place, .Tint = ToRgba(quad[i].Tint)};
    Add(vertices, material, Brush::Plain, nullptr);
}

void SceneryRenderer::AddSolid(const std::array<Corner, 4>& quad) { AddColored(quad, _opaque); }
void SceneryRenderer::AddTranslucent(const std::array<Corner, 4>& quad) { AddColored(quad, GetMaterial()); }

void SceneryRenderer::AddPatterned(const std::array<Corner, 4>& quad) {
    if (!_pattern) return;
    std::array<Vertex, 4> vertices;
    for (size_t i = 0; i < 4; ++i)
        vertices[i] = {.Position = quad[i].Place, .Uv = quad[i].Place / _patternSize, .Tint = ToRgba(quad[i].Tint)};
    Add(vertices, _opaque, Brush::Picture, _pattern);
}

// The corners run counter-clockwise from the lower left.
void SceneryRenderer::AddPicture(const Sprite& sprite, const std::array<Vector2, 4>& quad, float fromU, float toU,
                                 Color haze) {
    // Throws std::out_of_range for a sprite that was never kept.
    const SurfaceRegion& region = _regions.at(&sprite);
    const Vector2 shares[] = {{fromU, 0}, {toU, 0}, {toU, 1}, {fromU, 1}};
    std::array<Vertex, 4> vertices;
    for (size_t i = 0; i < 4; ++i) {
        vertices[i] = {
            .Position = quad[i], .Uv = region.Uv.Min + region.Uv.Size * shares[i], .BorderTint = ToRgba(haze)};
    }
    Add(vertices, GetMaterial(), Brush::Picture, region.Surface);
}

void SceneryRenderer::AddSprite(const Scatter::Item& item, Vector2 foot, Color haze, float lean) {
    const Vector2 size = item.Look->GetSize() * (item.Scale * UnitsPerSpriteUnit);
    const Vector2 half(size.X / 2, 0), up(size.Y * lean, size.Y);
    AddPicture(*item.Look, {foot - half, foot + half, foot + half + up, foot - half + up}, item.IsFlipped ? 1 : 0,
               item.IsFlipped ? 0 : 1, haze);
}

void SceneryRenderer::AddRibbon(const Sprite& sprite, std::span<const Vector2> line, Vector2 up) {
    const Vector2 size = sprite.GetSize();
    const auto [leftSlice, topSlice, rightSlice, bottomSlice] = sprite.GetSlices();
    // For a sprite 100 high with a top slice of 20 and up at (0, 1), the ribbon reaches from 0.2
    // above the line to 0.8 below it.
    const Vector2 above = up * (topSlice * UnitsPerSpriteUnit), below = above - up * (size.Y * UnitsPerSpriteUnit);
    float length = 0;
    for (size_t i = 1; i < line.size(); ++i) length += (line[i] - line[i - 1]).Length();

    // Shows a stretch of the sprite between two distances along the line, bending where the line does.
    const auto lay = [&](float from, float to, float fromU, float toU) {
        float begin = 0;
        for (size_t i = 1; i < line.size(); ++i) {
            const Vector2 way = line[i] - line[i - 1];
            const float end = begin + way.Length();
            // The first and the last segment are prolonged past the ends of the line, which is how
            // the overhang gets its place.
            const float low = i == 1 ? from : std::max(from, begin);
            const float high = i + 1 == line.size() ? to : std::min(to, end);
            // The second test skips segments without length, by which placeAt would divide.
            if (low < high && begin < end) {
                const auto placeAt = [&](float at) { return line[i - 1] + way * ((at - begin) / (end - begin)); };
                const auto shareAt = [&](float at) { return std::lerp(fromU, toU, (at - from) / (to - from)); };
                const Vector2 a = placeAt(low), b = placeAt(high);
                AddPicture(sprite, {a + below, b + below, b + above, a + above}, shareAt(low), shareAt(high), {});
            }
            begin = end;
        }
    };
    // On a short line, each end gets half the length at most, so that they don't overlap.
    const float first = std::min(leftSlice * UnitsPerSpriteUnit - ribbonOverhang, length / 2);
    const float last = std::max(length - rightSlice * UnitsPerSpriteUnit + ribbonOverhang, first);
    const float firstU = leftSlice / size.X, lastU = 1 - rightSlice / size.X;
    const float tiles = std::max(std::round((last - first) / ((lastU - firstU) * size.X * UnitsPerSpriteUnit)), 1.0f);
    lay(-ribbonOverhang, first, 0, firstU);
    for (float tile = 0; tile < tiles; ++tile)
        lay(std::lerp(first, last, tile / tiles), std::lerp(first, last, (tile + 1) / tiles), firstU, lastU);
    lay(last, length + ribbonOverhang, lastU, 1);
}

}  // namespace Vantrell::Game
