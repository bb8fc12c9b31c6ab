// Merging triangles leaves long, thin ones that sag below the surface, and turns the edges of markings into polygons.
// The steps after it mend both.
#include <algorithm>
#include <meshoptimizer.h>
#include <unordered_map>

#include "platform/models/surface_nets.h"

namespace Vantrell {

namespace {

// An edge is known by the place of its start in the indices.
uint32_t NextEdge(uint32_t edge) { return edge - edge % 3 + (edge + 1) % 3; }

// Finds an edge by its direction. Neighbouring triangles run along their common edge in opposite
// ways, so Find(b, a) leads from the edge a-b to the neighbour, and finding nothing means that a-b
// is a border.
class EdgeMap {
public:
    explicit EdgeMap(const std::vector<uint32_t>& indices) {
        _edges.reserve(indices.size());
        // Within a triangle the next edge wraps around: after 5 comes 3.
        for (uint32_t edge = 0; edge < indices.size(); ++edge) Add(indices[edge], indices[NextEdge(edge)], edge);
    }
    // Packs both point numbers into one key, the start in the upper 32 bits.
    void Add(uint32_t from, uint32_t to, uint32_t edge) { _edges[uint64_t(from) << 32 | to] = edge; }
    std::optional<uint32_t> Find(uint32_t from, uint32_t to) const {
        const auto found = _edges.find(uint64_t(from) << 32 | to);
        return found == _edges.end() ? std::nullopt : std::optional(found->second);
    }

private:
    std::unordered_map<uint64_t, uint32_t> _edges;
};

Vector3 FaceNormal(Vector3 a, Vector3 b, Vector3 c) { return Normalized(Vector3::Cross(b - a, c - a)); }

// The point halfway between these on the edge of the marking that they lie on.
std::optional<Vector3> FindMiddleOfBorder(const Shell& shell, Vector3 a, Vector3 b) {
    const auto gap = [&](const Shell::Marking& marking) {
        return std::abs(marking.Where(a)) + std::abs(marking.Where(b));
    };
    // Needs at least one marking, which Simplify makes sure of before it calls RoundBorders.
    const Shell::Marking& nearest = *std::ranges::min_element(shell.Markings, {}, gap);
    // Both ends must lie close to the edge of the same marking; otherwise this border has another
    // cause and stays straight.
    if (gap(nearest) > 0.4f) return {};
    Vector3 point = Mix(a, b, 0.5f);
    // Each step returns to the body's surface and then slides along it towards the place where the
    // marking's field is 0. Doing both in turn brings the point near to both.
    for (int step = 0; step < 3; ++step) {
        point = shell.Body.StepToSurface(point);
        const Vector3 normal = shell.Body.GetNormal(point), slope = nearest.Where.GetSlope(point);
        const Vector3 along = slope - normal * Vector3::Dot(slope, normal);
        // A Newton step. The floor of 0.05 keeps it short where the slope hardly runs along the
        // surface and the divisor would near 0.
        point = point - along * (nearest.Where(point) / std::max(Vector3::Dot(along, along), 0.05f));
    }
    return point;
}

void RoundBorders(ShellSurface& surface, const Shell& shell, float tolerance) {
    auto& [points, colors, indices] = surface;
    // Holds the edges from before any split, while the loop also walks the triangles added at the
    // end. Halves of split edges aren't in it, so the test below skips them and no edge is split
    // twice in a pass.
    const EdgeMap edges(indices);
    for (uint32_t edge = 0; edge < indices.size(); ++edge) {
        const uint32_t a = indices[edge], b = indices[NextEdge(edge)], c = indices[NextEdge(NextEdge(edge))];
        if (!edges.Find(a, b) || edges.Find(b, a)) continue;
        // Both sides of a border must come to the very same point.
        const bool isForward = std::tie(points[a].X, points[a].Y) < std::tie(points[b].X, points[b].Y);
        const Vector3 first = points[isForward ? a : b], second = points[isForward ? b : a];
        const auto middle = FindMiddleOfBorder(shell, first, second);
        if (!middle) continue;
        const float moved = (*middle - Mix(first, second, 0.5f)).Length();
        // A tiny shift isn't worth another triangle, and one above a quarter of the edge's length
        // is taken for a miss. With a tolerance of 0.5 and an edge of length 4, shifts from 0.3 to
        // 1 are used.
        if (moved < tolerance * 0.6f || moved > 0.25f * (first - second).Length()) continue;
        const auto added = uint32_t(points.size());
        points.push_back(*middle);
        colors.push_back(colors[a]);
        // Triangle a b c becomes a-added-c and added-b-c, which both keep their winding.
        indices[NextEdge(edge)] = added;
        indices.insert(indices.end(), {added, b, c});
    }
}

// Turns the edge between two triangles where the other diagonal keeps closer to the surface. False when none turned.
bool FlipEdges(ShellSurface& surface, const DistanceField& field) {
    const std::vector<Vector3>& points = surface.Points;
    std::vector<uint32_t>& indices = surface.Indices;
    // Distance of the edge's middle from the surface, plus a little for length: an edge of length
    // 10 adds 0.2, so of two equally close diagonals the shorter wins.
    const auto cost = [&](uint32_t a, uint32_t b) {
        const Vector3 way = points[a] - points[b];
        return std::abs(field(Mix(points[a], points[b], 0.5f))) + 0.002f * Vector3::Dot(way, way);
    };
    EdgeMap edges(indices);
    // A turned triangle is left alone for the rest of the pass, since the map no longer tells
    // where its edges lie.
    std::vector<bool> isChanged(indices.size() / 3);
    for (uint32_t edge = 0; edge < indices.size(); ++edge) {
        const uint32_t a = indices[edge], b = indices[NextEdge(edge)];
        // Inner edges come up once in each direction, and this keeps one of the two.
        if (a > b || isChanged[edge / 3]) continue;
        const auto twin = edges.Find(b, a);
        if (!twin || isChanged[*twin / 3]) continue;
        const uint32_t c = indices[NextEdge(NextEdge(edge))], d = indices[NextEdge(NextEdge(*twin))];
        // If c and d were joined already, the new edge would belong to more than two triangles.
        if (c == d || cost(c, d) >= cost(a, b) || edges.Find(c, d) || edges.Find(d, c)) continue;
        const Vector3 normal = field.GetNormal(Mix(points[c], points[d], 0.5f));
        // Both new triangles must face within 60 degrees of the surface's normal, or the flip
        // would fold the mesh.
        if (Vector3::Dot(FaceNormal(points[c], points[a], points[d]), normal) <= 0.5f) continue;
        if (Vector3::Dot(FaceNormal(points[d], points[b], points[c]), normal) <= 0.5f) continue;
        indices[NextEdge(edge)] = d;
        indices[NextEdge(*twin)] = c;
        // Only the presence of the new edge counts here: it stops later flips in this pass from
        // joining c and d again.
        edges.Add(c, d, edge);
        isChanged[edge / 3] = isChanged[*twin / 3] = true;
    }
    return std::find(isChanged.begin(), isChanged.end(), true) != isChanged.end();
}

// Spreads the points over the surface, closer where it bends. Borders stay, and so does what would fold a triangle.
void Relax(ShellSurface& surface, const DistanceField& field) {
    struct Pull {
        Vector3 normal, sum;
        float weight = 0;
        bool isOnBorder = false;
    };
    std::vector<Vector3>& points = surface.Points;
    const std::vector<uint32_t>& indices = surface.Indices;
    std::vector<Pull> pulls(points.size());
    // Taken before the points move; these normals serve both the weights and the fold test below.
    for (size_t i = 0; i < points.size(); ++i) pulls[i].normal = field.GetNormal(points[i]);
    const EdgeMap edges(indices);
    for (uint32_t edge = 0; edge < indices.size(); ++edge) {
        const uint32_t a = indices[edge], b = indices[NextEdge(edge)];
        if (!edges.Find(b, a)) pulls[a].isOnBorder = pulls[b].isOnBorder = true;
        // Neighbours across a bend pull harder, which gathers points there. The 0.03 keeps some
        // pull on flat ground, where the normals agree.
        const float weight = 0.03f + (pulls[a].normal - pulls[b].normal).Length();
        pulls[a].sum += points[b] * weight;
        pulls[a].weight += weight;
    }
    const std::vector<Vector3> before = points;
    for (size_t i = 0; i < points.size(); ++i) {
        // Points that no triangle uses have no weight and would lead to a division by 0.
        if (pulls[i].isOnBorder || pulls[i].weight == 0) continue;
        points[i] =
            field.StepToSurface(field.StepToSurface(Mix(points[i], pulls[i].sum * (1 / pulls[i].weight), 0.6f)));
    }
    // Putting corners back can fold a neighbouring triangle in turn, hence more than one pass.
    for (int pass = 0; pass < 3; ++pass) {
        for (size_t first = 0; first < indices.size(); first += 3) {
            const uint32_t a = indices[first], b = indices[first + 1], c = indices[first + 2];
            const Vector3 normals = pulls[a].normal + pulls[b].normal + pulls[c].normal;
            // The three unit normals add up to a length of at most 3, so 1.5 asks for about the
            // same 60 degrees as in FlipEdges.
            if (Vector3::Dot(FaceNormal(points[a], points[b], points[c]), normals) > 1.5f) continue;
            for (const uint32_t corner : {a, b, c}) points[corner] = before[corner];
        }
    }
}

void DropCoveredTriangles(ShellSurface& surface, const Shell& shell) {
    constexpr float safeDepth = 0.7f;
    const auto isCovered = [&](Vector3 point) {
        return std::ranges::any_of(shell.Covers, [&](const DistanceField& cover) { return cover(point) < -safeDepth; });
    };
    std::vector<uint32_t> kept;
    for (auto corners = surface.Indices.begin(); corners != surface.Indices.end(); corners += 3) {
        const Vector3 a = surface.Points[corners[0]], b = surface.Points[corners[1]], c = surface.Points[corners[2]];
        // Corners and centre must all lie deeper than safeDepth in a cover, though not all in the
        // same one. The centre helps to keep a triangle that bridges a gap between covers.
        if (std::ranges::all_of(std::array{a, b, c, (a + b + c) * (1 / 3.0f)}, isCovered)) continue;
        kept.insert(kept.end(), corners, corners + 3);
    }
    surface.Indices = std::move(kept);
}

// Numbers the points anew by first use: indices 7 2 7 become 0 1 0. Points that no triangle uses
// are left behind.
void DropUnusedPoints(ShellSurface& surface) {
    ShellSurface used;
    std::vector<int> newIndices(surface.Points.size(), -1);
    for (const uint32_t index : surface.Indices) {
        if (newIndices[index] < 0) {
            newIndices[index] = static_cast<int>(used.Points.size());
            used.Points.push_back(surface.Points[index]);
            used.Colors.push_back(surface.Colors[index]);
        }
        used.Indices.push_back(uint32_t(newIndices[index]));
    }
    surface = std::move(used);
}

}  // namespace

void Simplify(ShellSurface& surface, const Shell& shell, float tolerance) {
    std::vector<uint32_t>& indices = surface.Indices;
    // Without triangles there may be no points either, and the next line reads the first one.
    if (indices.empty()) return;
    const float* points = &surface.Points[0].X;
    const float extent = meshopt_simplifyScale(points, surface.Points.size(), sizeof(Vector3));
    // The library wants the error relative to the mesh's extent: a tolerance of 0.5 on an extent
    // of 50 is 0.01. The target of 0 indices leaves the error as the only limit.
    indices.resize(meshopt_simplify(indices.data(), indices.data(), indices.size(), points, surface.Points.size(),
                                    sizeof(Vector3), 0, tolerance / extent, 0, nullptr));
    DropUnusedPoints(surface);
    // Each pass can halve a border edge, so two make up to four pieces of it.
    for (int pass = 0; pass < 2 && !shell.Markings.empty(); ++pass) RoundBorders(surface, shell, tolerance);
    // The first round only flips. Later ones move the points first, which can make other diagonals
    // the better ones.
    for (int round = 0; round < 4; ++round) {
        if (round > 0) Relax(surface, shell.Body);
        for (int pass = 0; pass < 3 && FlipEdges(surface, shell.Body);) ++pass;
    }
    // Comes after Relax, because the gaps it leaves are new borders, whose points Relax would hold
    // still.
    DropCoveredTriangles(surface, shell);
    meshopt_optimizeVertexCache(indices.data(), indices.data(), indices.size(), surface.Points.size());
    // Drops the points of covered triangles and also puts the rest in the order in which the
    // reordered triangles use them.
    DropUnusedPoints(surface);
}

}  // namespace Vantrell
