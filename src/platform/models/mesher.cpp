/*
 * Turns a shell, or the decals on its body, into triangles whose vertices have normals, palette
 * coordinates and up to four weighted bones. MeshShell finds and simplifies a surface, while
 * MeshDecals throws the outlines of decals onto the body and fills them. Both work on one side in
 * the units of a recipe; VertexMaker::Add then scales it, turns its triangles round and, where
 * wanted, mirrors it into the mesh. Bones are positions in what ListBones gives for the same shell
 * and decals, so its order must not differ between the two.
 */
#include "platform/models/mesher.h"

#include <algorithm>
#include <utility>

#include "platform/models/palette.h"
#include "platform/models/surface_nets.h"

namespace Vantrell {

namespace {

// In the units of a recipe.
constexpr float fineCell = 1.3f, coarseCell = 1.8f, fineTolerance = 0.17f, coarseTolerance = 0.6f;
constexpr float weightFalloff = 1.5f, pushAtHost = 8;
// A decal on layer 2 floats 0.3 + 2 * 0.07 = 0.44 above the shell, so that decals which overlap
// don't share a plane.
constexpr float decalLift = 0.3f, liftPerLayer = 0.07f;

// Aims at the middle of a column, so that neighbours don't bleed in: colour 3 is at 3.5 / 32. The
// heights 0 and 1 give 0.25 and 0.75, the middles of the two rows.
Vector2 PaletteUv(int color, float height) { return {(float(color) + 0.5f) / Palette::Size, 0.25f + 0.5f * height}; }

// The bounds need some height, or this divides by zero; hence the small radius wherever points are
// included. Empty bounds give about 0.5, the tone halfway.
Vector2 PaletteUv(int color, Vector3 point, const Bounds& shaded) {
    return PaletteUv(color, std::clamp((point.Y - shaded.Min.Y) / (shaded.Max.Y - shaded.Min.Y), 0.0f, 1.0f));
}

// From its lowest point to its highest, in line with its first solid.
Bounds MeasureHeight(const DistanceField& body) {
    Bounds bounds;
    if (body.Solids.empty()) return bounds;
    for (const Vector3 way : {Vector3(0, 1, 0), Vector3(0, -1, 0)}) {
        // Each ray starts 100 units away and runs back towards the centre, so the upward one finds
        // the lowest point. A ray that misses adds nothing.
        if (const auto end = body.Trace(body.Solids.front().Center - way * 100, way)) bounds.Include(*end, 0.01f);
    }
    return bounds;
}

// Makes the vertices of one shell, and adds them to a mesh for one side or the other.
class VertexMaker {
public:
    VertexMaker(const Shell& shell, std::span<const Decal> decals) : _shell(shell), _bones(ListBones(shell, decals)) {
        for (const Solid& solid : shell.Body.Solids) {
            // Solids that cut or keep only shape the body; no vertex follows their bones.
            if (solid.Joins != Solid::Joining::Add) continue;
            _bound.push_back({&solid, {IndexOf(solid.Bone, false), IndexOf(solid.Bone, true)}});
        }
    }

    // With no bone named, it moves with the solids that are nearest.
    SkinnedVertex At(Vector3 point, const std::string& bone = {}) const {
        SkinnedVertex vertex{point, _shell.Body.GetNormal(point, 0.5f)};
        const Vector3 fromMiddle = Normalized(point - _shell.Body.Solids.front().Center);
        // Round 0 leaves the true normal, and 1 takes the direction away from the middle of the
        // first solid.
        vertex.LitNormal = Normalized(Mix(vertex.Normal, fromMiddle, _shell.Round));
        if (bone.empty()) {
            Weigh(vertex);
        } else {
            vertex.Bones[0] = IndexOf(bone, point.X < 0);
            vertex.Weights[0] = 1;
        }
        return vertex;
    }

    // The triangles are given with their cross products outwards; a mesh has them the other way round.
    void Add(SkinnedGeometry& mesh, const SkinnedGeometry& piece, bool isMirrored) const {
        // A piece counts its vertices from 0, so its indices are moved behind those already in the
        // mesh.
        const auto first = uint32_t(mesh.Vertices.size());
        const Vector3 side{isMirrored ? -1.0f : 1.0f, 1, 1};
        for (SkinnedVertex vertex : piece.Vertices) {
            vertex.Position = vertex.Position * side * RecipeUnit;
            vertex.Normal = vertex.Normal * side;
            vertex.LitNormal = vertex.LitNormal * side;
            vertex.Push *= RecipeUnit;
            for (uint8_t& bone : vertex.Bones) bone = isMirrored ? GetOpposite(bone) : bone;
            mesh.Vertices.push_back(vertex);
        }
        for (size_t i = 0; i < piece.Indices.size(); i += 3) {
            // Mirroring has turned the triangle round already, so only the side that isn't
            // mirrored swaps its last two corners.
            for (const int corner : {0, isMirrored ? 1 : 2, isMirrored ? 2 : 1}) {
                mesh.Indices.push_back(first + piece.Indices[i + corner]);
            }
        }
    }

private:
    uint8_t IndexOf(const std::string& bone, bool isLeft) const {
        return uint8_t(std::ranges::find(_bones, NameOnSide(bone, isLeft)) - _bones.begin());
    }

    // Finds the left bone for a right one. Any other bone comes back as it is, as does one that
    // serves both sides.
    uint8_t GetOpposite(uint8_t bone) const {
        for (const auto& [solid, sides] : _bound) {
            if (sides[0] == bone) return sides[1];
        }
        return bone;
    }

    void Weigh(SkinnedVertex& vertex) const {
        // A mirrored shell is made with right bones throughout, even where a point lies slightly
        // beyond the middle; Add swaps them for the other side.
        const bool isLeft = !_shell.IsMirrored && vertex.Position.X < 0;
        // Bones without an adding solid, such as those only decals name, stay this far away and
        // get no weight.
        std::vector<float> distances(_bones.size(), 1e5f);
        for (const auto& [solid, sides] : _bound) {
            distances[sides[isLeft]] = std::min(distances[sides[isLeft]], (*solid)(vertex.Position));
        }
        const float least = std::ranges::min(distances);
        float sum = 0;
        for (int i = 0; i < 4; ++i) {
            const auto nearest = std::ranges::min_element(distances);
            // The nearest bone gets 1, and one 3 units farther exp(-2), about 0.14. Beyond some
            // 5.9 units more it falls below 0.02 and the search ends. The exchange takes a bone
            // out of the running, so the weights come largest first.
            const float weight = std::exp((least - std::exchange(*nearest, 1e5f)) / weightFalloff);
            if (weight < 0.02f) break;
            vertex.Bones[i] = uint8_t(nearest - distances.begin());
            sum += vertex.Weights[i] = weight;
        }
        // The first weight is 1, so the sum is never zero.
        for (float& weight : vertex.Weights) weight /= sum;
    }

    // Only referred to, as are its solids below, so the shell must outlive the maker.
    const Shell& _shell;
    std::vector<std::string> _bones;
    std::vector<std::pair<const Solid*, std::array<uint8_t, 2>>> _bound;  // with its right and its left bone
};

// One side of a decal. What misses the shell leaves no triangles.
class DecalMaker {
public:
    DecalMaker(const Shell& shell, const Decal& decal, const VertexMaker& maker, MeshDetail detail)
        : _shell(shell), _decal(decal), _maker(maker), _isFine(detail == MeshDetail::Fine) {}

    // Can be called once on a maker, since it gives away what was made. A single missed point
    // drops this whole side of the decal.
    SkinnedGeometry Make(bool isMirrored) && {
        if (_decal.Is == Decal::Form::Spot) AddSpot(isMirrored);
        if (_decal.Is == Decal::Form::Line) AddLine();
        if (_decal.Is == Decal::Form::Patch) AddPatch();
        return _hasMissed ? SkinnedGeometry() : std::move(_made);
    }

private:
    Vector3 Throw(Vector2 point) {
        const auto place = FindPlaceOn(_shell, _decal, point);
        _hasMissed |= !place;
        // After a miss the work goes on with a dummy point, and Make discards the result.
        return place.value_or(Vector3());
    }

    void AddPoint(Vector3 nearSurface) {
        // Points between thrown ones lie off a curved shell. One step only comes near the surface,
        // so a second follows.
        SkinnedVertex vertex =
            _maker.At(_shell.Body.StepToSurface(_shell.Body.StepToSurface(nearSurface)), _decal.Bone);
        vertex.Position += vertex.Normal * (decalLift + liftPerLayer * _decal.Layer);
        // The tone halfway, which lines keep; AddFan writes over it.
        vertex.Uv = PaletteUv(_decal.Color, 0.5f);
        _made.Vertices.push_back(vertex);
    }

    void AddTriangle(uint32_t a, uint32_t b, uint32_t c) {
        const auto& vertices = _made.Vertices;
        const Vector3 face =
            Vector3::Cross(vertices[b].Position - vertices[a].Position, vertices[c].Position - vertices[a].Position);
        // Callers needn't care for the order of corners: it is turned until the face looks the way
        // of the shell's normal, as Add expects.
        if (Vector3::Dot(face, vertices[a].Normal) < 0) std::swap(b, c);
        _made.Indices.insert(_made.Indices.end(), {a, b, c});
    }

    // Rings around the middle, close enough to follow the shell.
    void AddFan(Vector3 middle, std::span<const Vector3> rim) {
        const auto count = uint32_t(rim.size());
        float reach = 0;
        for (const Vector3 point : rim) reach = std::max(reach, (point - middle).Length());
        // A reach of 9 gives 3 rings, each 3 units wide at most.
        const auto rings = uint32_t(reach / 4) + 1;
        AddPoint(middle);
        for (uint32_t ring = 0; ring < rings; ++ring) {
            for (const Vector3 point : rim) AddPoint(Mix(middle, point, float(ring + 1) / float(rings)));
            // Vertex 0 is the middle and each ring has count vertices, so with 12 of them the
            // second ring starts at 13. Subtracting count gives the same corner one ring further
            // in. This relies on an empty mesh at the start.
            for (uint32_t i = 0, first = 1 + ring * count; i < count; ++i) {
                const uint32_t a = first + i, b = first + (i + 1) % count;
                AddTriangle(ring == 0 ? 0 : a - count, a, b);
                if (ring > 0) AddTriangle(a - count, b, b - count);
            }
        }
        Bounds shaded;
        shaded.Include(middle, reach + 0.01f);
        for (SkinnedVertex& vertex : _made.Vertices) vertex.Uv = PaletteUv(_decal.Color, vertex.Position, shaded);
    }

    void AddSpot(bool isMirrored) {
        Vector3 middle = Throw(_decal.Points[0]);
        const Vector3 normal = _shell.Body.GetNormal(middle, 1.5f);
        // Together with up this spans the plane that touches the shell. The rim is laid out flat
        // in it and AddPoint brings it to the surface, so only the middle can miss.
        const Vector3 across = Normalized(Vector3::Cross(_decal.Aim * Vector3(0, 1, 0), normal));
        const Vector3 up = Vector3::Cross(normal, across);
        // Mirroring turns the sideways shift round, so its sign is turned beforehand and both
        // sides shift the same way.
        middle += across * (isMirrored ? -_decal.Shift.X : _decal.Shift.X) + up * _decal.Shift.Y;
        const float radius = std::max(_decal.Size.X, _decal.Size.Y);
        // A radius of 4 gets 24 corners when fine and 13 when coarse; below 1 it stays at 12 and
        // 6.
        const int corners = static_cast<int>((_isFine ? 12 : 6.5f) * std::sqrt(std::max(radius, 1.0f)));
        const Quaternion turn = Quaternion::FromEuler({0, 0, _decal.Turn});
        std::vector<Vector3> rim;
        for (int i = 0; i < corners; ++i) {
            const float angle = 360 * DegreesToRadians * float(i) / float(corners);
            const Vector3 way = turn * Vector3(Vector2(std::cos(angle), std::sin(angle)) * _decal.Size);
            rim.push_back(middle + across * way.X + up * way.Y);
        }
        AddFan(middle, rim);
    }

    void AddPatch() {
        Vector2 sum;
        std::vector<Vector3> rim;
        for (size_t i = 0; i < _decal.Points.size(); ++i) {
            const Vector2 from = _decal.Points[i], way = _decal.Points[(i + 1) % _decal.Points.size()] - from;
            // An edge of 10 becomes 3 steps. Its end is left to the next edge, so no corner comes
            // twice.
            const int steps = static_cast<int>(way.Length() / 4) + 1;
            for (int step = 0; step < steps; ++step) rim.push_back(Throw(from + way * (float(step) / float(steps))));
            sum += from;
        }
        // The fan starts at the mean of the corners, so the whole outline should be in straight
        // sight of it.
        AddFan(Throw(sum * (1 / float(_decal.Points.size()))), rim);
    }

    // A band along the curve, which narrows beyond each end to look round.
    void AddLine() {
        const Vector2 start = _decal.Points[0], bend = _decal.Points[1], end = _decal.Points[2];
        const int steps = (_isFine ? 8 : 4) + static_cast<int>((end - start).Length() / 5);
        std::vector<Vector3> curve;
        for (int i = 0; i <= steps; ++i) {
            const float t = float(i) / float(steps);
            // A quadratic curve: it is drawn towards the bend but needn't touch it.
            curve.push_back(Throw(start * ((1 - t) * (1 - t)) + bend * (2 * t * (1 - t)) + end * (t * t)));
        }
        const float half = _decal.Size.X / 2;
        for (int i = -1; i <= steps + 1; ++i) {
            const int at = std::clamp(i, 0, steps);
            const Vector3 along = Normalized(curve[std::min(at + 1, steps)] - curve[std::max(at - 1, 0)]);
            const Vector3 across = Normalized(Vector3::Cross(_shell.Body.GetNormal(curve[at]), along));
            const Vector3 middle = curve[at] + along * (float(i - at) * half * 0.85f);
            for (const float side : {-half, half}) AddPoint(middle + across * (i == at ? side : side / 2));
            if (i < 0) continue;
            // The last four vertices are the pair before and this pair, which is why the first
            // round adds no triangles.
            const auto first = uint32_t(_made.Vertices.size() - 4);
            AddTriangle(first, first + 2, first + 3);
            AddTriangle(first, first + 3, first + 1);
        }
    }

    const Shell& _shell;
    const Decal& _decal;
    const VertexMaker& _maker;
    bool _isFine;
    bool _hasMissed = false;
    SkinnedGeometry _made;
};

}  // namespace

std::vector<std::string> ListBones(const Shell& shell, std::span<const Decal> decals) {
    std::vector<std::string> bones;
    const auto add = [&](const std::string& name) {
        for (const bool isLeft : {false, true}) {
            const std::string bone = NameOnSide(name, isLeft);
            if (!bone.empty() && std::ranges::find(bones, bone) == bones.end()) bones.push_back(bone);
        }
    };
    // The body's bones come first, so they have the same numbers with decals as without.
    for (const Solid& solid : shell.Body.Solids) add(solid.Bone);
    for (const Decal& decal : decals) add(decal.Bone);
    return bones;
}

SkinnedGeometry MeshShell(const Shell& shell, MeshDetail detail) {
    const bool isFine = detail == MeshDetail::Fine;
    // A larger Fine makes smaller cells: 2 halves them to 0.65 for a fine mesh.
    ShellSurface surface = FindSurface(shell, (isFine ? fineCell : coarseCell) / shell.Fine);
    Simplify(surface, shell, (isFine ? fineTolerance : coarseTolerance) * shell.Rough);

    Bounds bounds;
    for (const Vector3 point : surface.Points) bounds.Include(point, 0.01f);
    const Bounds ofHost = MeasureHeight(shell.Host);
    const VertexMaker maker(shell, {});
    SkinnedGeometry side{{}, std::move(surface.Indices)};
    for (size_t i = 0; i < surface.Points.size(); ++i) {
        const Vector3 point = surface.Points[i];
        SkinnedVertex& vertex = side.Vertices.emplace_back(maker.At(point));
        // Where the shell has its host's colour, its tone follows the host's height instead of its
        // own.
        vertex.Uv = PaletteUv(surface.Colors[i], point, surface.Colors[i] == shell.HostColor ? ofHost : bounds);
        vertex.Ink = shell.Ink;
        // Goes from Push to PushBelow as the normal turns down: none of the way at Y = -0.4, half
        // at -0.6, all at -0.8.
        const float push =
            std::lerp(shell.Push, shell.PushBelow, std::clamp(-2.5f * vertex.LitNormal.Y - 1, 0.0f, 1.0f));
        // Within the host by 1 or more the push is at least 8, and it fades to its own value 4
        // units outside. With a push of 2, a point at 1.5 gets 5.
        vertex.Push = std::lerp(std::max(pushAtHost, push), push, std::clamp((shell.Host(point) + 1) / 5, 0.0f, 1.0f));
    }
    const size_t sides = shell.IsMirrored ? 2 : 1;
    SkinnedGeometry mesh;
    mesh.Vertices.reserve(side.Vertices.size() * sides);
    mesh.Indices.reserve(side.Indices.size() * sides);
    maker.Add(mesh, side, false);
    if (shell.IsMirrored) maker.Add(mesh, side, true);
    return mesh;
}

SkinnedGeometry MeshDecals(const Shell& shell, std::span<const Decal> decals, MeshDetail detail) {
    SkinnedGeometry mesh;
    const VertexMaker maker(shell, decals);
    for (const Decal& decal : decals) {
        maker.Add(mesh, DecalMaker(shell, decal, maker, detail).Make(false), false);
        // Made anew instead of copied, because a spot's shift depends on the side.
        if (decal.IsMirrored) maker.Add(mesh, DecalMaker(shell, decal, maker, detail).Make(true), true);
    }
    return mesh;
}

}  // namespace Vantrell
