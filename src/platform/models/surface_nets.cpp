/*
 * Finds the surface of a shell as coloured triangles. SampleGrid samples the field and makes a net
 * with a point in each crossed cell; CutMarking then splits that net along the edge of each
 * marking, in order, so that a later marking paints over an earlier one. FindSurface last gives
 * each colour its own copies of the points. The cell size must be above zero, and the field must
 * not change faster than distance does, or SampleBlock could pass over a surface.
 */
#include "platform/models/surface_nets.h"

#include <algorithm>
#include <unordered_map>
#include <utility>

namespace Vantrell {

namespace {

struct ColoredTriangle {
    std::array<uint32_t, 3> corners;
    int color;
};

struct Net {
    std::vector<Vector3> points;
    std::vector<ColoredTriangle> triangles;
};

// Samples of a field. Blocks far from the surface get one value for all their samples.
class SampleGrid {
public:
    SampleGrid(const DistanceField& field, float cell) : _field(field), _cell(cell) {
        const Bounds bounds = field.GetBounds();
        if (bounds.IsEmpty()) return;
        _origin = bounds.Min - Vector3(2, 2, 2) * cell;
        const Vector3 cells = (bounds.Max - _origin) * (1 / cell);
        // Rounds up to whole blocks, with more than one cell to spare beyond the bounds: 9.5 cells
        // give 12 samples, 10 give 16.
        const auto inBlocks = [](float count) { return (static_cast<int>(count + 2) / block + 1) * block; };
        _counts = {inBlocks(cells.X), inBlocks(cells.Y), inBlocks(cells.Z)};
        _strides = {1, _counts[0], _counts[0] * _counts[1]};
        _samples.resize(size_t(_strides[2]) * _counts[2]);
        for (int z = 0; z < _counts[2]; z += block) {
            for (int y = 0; y < _counts[1]; y += block) {
                for (int x = 0; x < _counts[0]; x += block) SampleBlock({x, y, z});
            }
        }
    }

    // A point in each cell that the surface passes, and a quad across each edge that it crosses.
    Net MakeNet(int color) const {
        Net net;
        // All points are placed before any quad is made, since a quad needs those of its
        // neighbours; -1 stands for no point.
        std::vector<int> pointIn(_samples.size(), -1), crossed;
        for (const Cell cell : _nearCells) {
            const auto point = FindPoint(cell);
            if (!point) continue;
            pointIn[IndexOf(cell)] = static_cast<int>(net.points.size());
            net.points.push_back(*point);
            crossed.push_back(IndexOf(cell));
        }
        for (const int at : crossed) {
            for (int axis = 0; axis < 3; ++axis) {
                const int u = _strides[(axis + 1) % 3], v = _strides[(axis + 2) % 3];
                // Stepping back from the first column lands on the last one of the row before.
                // Cells there are not whole and hold no point, so the test for -1 below drops such
                // quads; this one just keeps the index from going negative.
                if ((_samples[at] < 0) == (_samples[at + _strides[axis]] < 0) || at < u + v) continue;
                std::array quad{pointIn[at], pointIn[at - u], pointIn[at - u - v], pointIn[at - v]};
                if (std::ranges::min(quad) < 0) continue;
                // The order of the corners faces along the axis, which is outwards when this
                // sample is inside. Otherwise the swap turns the quad round.
                if (_samples[at] >= 0) std::swap(quad[1], quad[3]);
                for (const int second : {1, 2}) {
                    net.triangles.push_back(
                        {{uint32_t(quad[0]), uint32_t(quad[second]), uint32_t(quad[second + 1])}, color});
                }
            }
        }
        return net;
    }

private:
    using Cell = std::array<int, 3>;
    static constexpr int block = 4;

    int IndexOf(Cell cell) const { return cell[0] + cell[1] * _strides[1] + cell[2] * _strides[2]; }
    Vector3 PlaceOf(Cell cell) const {
        return _origin + Vector3(float(cell[0]), float(cell[1]), float(cell[2])) * _cell;
    }

    void SampleBlock(Cell first) {
        // The cells of a block reach one sample past it, at most 2.5 cells from the middle on each
        // axis, or 4.33 in a straight line. From 4.8 on none of them can be crossed, and the sign
        // of the middle holds for all samples.
        const float middle = _field(PlaceOf(first) + Vector3(1.5f, 1.5f, 1.5f) * _cell);
        const bool isNear = std::abs(middle) < _cell * 4.8f;
        for (int i = 0; i < block * block * block; ++i) {
            const Cell cell{first[0] + i % block, first[1] + i / block % block, first[2] + i / (block * block)};
            _samples[IndexOf(cell)] = isNear ? _field(PlaceOf(cell)) : middle;
            const bool isWhole = cell[0] + 1 < _counts[0] && cell[1] + 1 < _counts[1] && cell[2] + 1 < _counts[2];
            if (isNear && isWhole) _nearCells.push_back(cell);
        }
    }

    std::optional<Vector3> FindPoint(Cell cell) const {
        const auto corner = [](int bits) { return Vector3(float(bits & 1), float(bits >> 1 & 1), float(bits >> 2)); };
        std::array<float, 8> values;
        int inside = 0;
        for (int i = 0; i < 8; ++i) {
            values[i] = _samples[IndexOf({cell[0] + (i & 1), cell[1] + (i >> 1 & 1), cell[2] + (i >> 2)})];
            inside += values[i] < 0;
        }
        if (inside == 0 || inside == 8) return {};
        Vector3 sum;
        float crossings = 0;
        for (int from = 0; from < 8; ++from) {
            for (const int to : {from | 1, from | 2, from | 4}) {
                // When the bit is already set, from and to are the same corner and drop out here,
                // so each of the 12 edges counts once. Differing signs also keep the division
                // below from being by zero: -1 and 3 cross at 0.25.
                if ((values[from] < 0) == (values[to] < 0)) continue;
                sum += Mix(corner(from), corner(to), values[from] / (values[from] - values[to]));
                ++crossings;
            }
        }
        const Vector3 rough = PlaceOf(cell) + sum * (_cell / crossings), exact = _field.StepToSurface(rough);
        // A longer step could carry the point far out of its cell and fold the net, so the average
        // of the crossings stays.
        return (exact - rough).Length() < _cell * 0.6f ? exact : rough;
    }

    const DistanceField& _field;
    float _cell;
    Vector3 _origin;
    Cell _counts{}, _strides{};
    std::vector<float> _samples;
    std::vector<Cell> _nearCells;
};

void CutMarking(Net& net, const Shell::Marking& marking) {
    std::vector<float> distances;
    for (const Vector3 point : net.points) distances.push_back(marking.Where(point));
    std::unordered_map<uint64_t, uint32_t> cuts;
    const auto cut = [&](uint32_t a, uint32_t b) {
        // Two triangles name their common edge in opposite directions. Sorting gives them one key
        // and so one point, which leaves no crack.
        if (a > b) std::swap(a, b);
        const auto [known, isNew] = cuts.try_emplace(uint64_t(a) << 32 | b, uint32_t(net.points.size()));
        // Kept off both ends, so that a cut never falls on a corner and leaves a triangle without
        // area.
        const float share = std::clamp(distances[a] / (distances[a] - distances[b]), 0.02f, 0.98f);
        if (isNew) net.points.push_back(Mix(net.points[a], net.points[b], share));
        return known->second;
    };
    const auto isInside = [&](uint32_t point) { return distances[point] < 0; };
    // The count is fixed beforehand: added triangles already lie on one side, and their new points
    // have no entry in distances.
    for (size_t i = 0, count = net.triangles.size(); i < count; ++i) {
        auto [corners, color] = net.triangles[i];
        const auto inside = std::ranges::count_if(corners, isInside);
        if (inside == 3) net.triangles[i].color = marking.Color;
        if (inside == 0 || inside == 3) continue;
        // The corner that is alone on its side comes first.
        while (isInside(corners[0]) != (inside == 1)) std::rotate(corners.begin(), corners.begin() + 1, corners.end());
        const auto [a, b, c] = corners;
        const uint32_t ab = cut(a, b), ac = cut(a, c);
        // With one corner inside, the tip takes the marking's colour; with two, the tip is the
        // part outside and keeps its own.
        const int tip = inside == 1 ? marking.Color : color, rest = inside == 1 ? color : marking.Color;
        net.triangles[i] = {{a, ab, ac}, tip};
        net.triangles.push_back({{ab, b, c}, rest});
        net.triangles.push_back({{ab, c, ac}, rest});
    }
}

}  // namespace

ShellSurface FindSurface(const Shell& shell, float cell) {
    Net net = SampleGrid(shell.Body, cell).MakeNet(shell.Color);
    for (const Shell::Marking& marking : shell.Markings) CutMarking(net, marking);

    ShellSurface surface;
    std::vector<uint32_t> latest(net.points.size());
    std::vector<int> latestColor(net.points.size(), -1);
    // Puts each colour in one run, so that a point is copied once for each colour that uses it. A
    // corner shared by colours 0 and 2 becomes two points. No colour may be -1, which marks a
    // point as not yet used.
    std::ranges::stable_sort(net.triangles, {}, &ColoredTriangle::color);
    for (const auto& [corners, color] : net.triangles) {
        for (const uint32_t corner : corners) {
            if (std::exchange(latestColor[corner], color) != color) {
                latest[corner] = uint32_t(surface.Points.size());
                surface.Points.push_back(net.points[corner]);
                surface.Colors.push_back(color);
            }
            surface.Indices.push_back(latest[corner]);
        }
    }
    return surface;
}

}  // namespace Vantrell
