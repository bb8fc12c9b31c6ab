/*
 * Turns the points of a path terrain into lists of lines once, in OnStart, and lays quads, ribbons
 * and scattered sprites along them in each Compose. TraceOutline brings the points into clockwise
 * order, so the direction of an edge tells its part: to the right is floor, straight up or down is
 * wall, to the left is ceiling. The floors have to be found first, because the tops and the ground
 * of caves are cut to them, and the caves before the tops. Compose only reads these lists, so
 * points that move after the start don't show.
 */
#include "race/track/scenery/ground_renderer.h"

#include <algorithm>
#include <numeric>

#include "platform/objects/object_fields.h"
#include "race/track/path_terrain.h"
#include "race/track/track_marks.h"

namespace Vantrell::Game {

namespace {

constexpr float farOutOfSight = 100;

// Needs two points or more with rising X, as FindFloors makes them. The search skips the first and
// the last point, so that there is a segment to measure on for each x; beyond an end, the end
// segment is prolonged.
float HeightOfFloor(std::span<const Vector2> floor, float x) {
    const auto next = std::ranges::lower_bound(floor.begin() + 1, floor.end() - 1, x, {}, &Vector2::X);
    const Vector2 from = *(next - 1), to = *next;
    return std::lerp(from.Y, to.Y, (x - from.X) / (to.X - from.X));
}

// Points right at a cut are not copied, since the cut adds its own and X has to keep rising. Of
// (0, 0), (10, 4), (20, 4) the part from 5 to 10 is (5, 2), (10, 4).
std::vector<Vector2> CutOut(std::span<const Vector2> floor, float left, float right) {
    std::vector<Vector2> part{{left, HeightOfFloor(floor, left)}};
    std::ranges::copy_if(floor, std::back_inserter(part),
                         [&](Vector2 point) { return point.X > left && point.X < right; });
    part.emplace_back(right, HeightOfFloor(floor, right));
    return part;
}

// Clockwise from the left. An open one goes on to both sides, also where a wall at its end holds the runners back.
std::vector<Vector2> TraceOutline(const PathTerrain& terrain) {
    std::vector<Vector2> points = terrain.GetWorldPoints();
    std::ranges::reverse(points);
    if (terrain.IsClosed) {
        points.push_back(Vector2(points.front()));
        return points;
    }
    // An upright edge at an end would lift the prolonged ground to the top of that wall, so its
    // outer point goes. (0, 8), (0, 2), (50, 2) becomes (-100, 2), (0, 2), (50, 2), (150, 2).
    if (points.size() > 2 && points.front().X == points[1].X) points.erase(points.begin());
    if (points.size() > 2 && points.back().X == points[points.size() - 2].X) points.pop_back();
    points.insert(points.begin(), points.front() - Vector2(farOutOfSight, 0));
    points.push_back(points.back() + Vector2(farOutOfSight, 0));
    return points;
}

// A step to the right extends the last floor if it begins where that one ends, and starts a new
// floor otherwise. So (0, 0), (5, 0), (5, 3), (9, 3) gives two floors, split at the wall. As no
// floor holds two points with the same X, HeightOfFloor doesn't divide by zero.
std::vector<std::vector<Vector2>> FindFloors(std::span<const Vector2> outline) {
    std::vector<std::vector<Vector2>> floors;
    for (size_t i = 1; i < outline.size(); ++i) {
        const Vector2 from = outline[i - 1], to = outline[i];
        if (from.X >= to.X) continue;
        if (floors.empty() || floors.back().back() != from) floors.push_back({from});
        floors.back().push_back(to);
    }
    return floors;
}

}  // namespace

const ObjectType<GroundRenderer> GroundRenderer::Type{
    "GroundRenderer",
    SceneryRenderer::Type,
    Field<&GroundRenderer::_top>(),
    Field<&GroundRenderer::_wall>(),
    Field<&GroundRenderer::_bareTop>(),
    Field<&GroundRenderer::_body>(),
    Field<&GroundRenderer::_depthTint>(),
    Field<&GroundRenderer::_plants>(),
    Field<&GroundRenderer::_buried>(),
    Field<&GroundRenderer::_furniture>(),
};

void GroundRenderer::OnStart() {
    SceneryRenderer::OnStart();
    const PathTerrain* terrain = GetComponent<PathTerrain>();
    if (!terrain || terrain->Points.size() < 2) return;
    const Line outline = TraceOutline(*terrain);
    _floors = FindFloors(outline);
    for (size_t i = 1; i < outline.size(); ++i) {
        const Vector2 from = outline[i - 1], to = outline[i];
        if (from.X == to.X) {
            _walls.push_back({from, to});
            // The last upright edge decides. Without one, the thickness stays 1 and a body reaches
            // down out of sight, as that of an open path does.
            if (terrain->IsClosed) (_body ? _bodyHeight.emplace() : _thickness) = std::abs(to.Y - from.Y);
        } else if (from.X > to.X && _body) {
            // A ceiling runs to the left, so its ends are swapped: the test for sight in Compose
            // expects the smaller X first.
            _walls.push_back({to, from});
        }
    }
    if (!_plants.empty() || _bareTop) FindClearings();
    if (!_furniture.Sprites.empty()) FindGroundOfCave();
    LayTops();
}

// Takes the floors of open terrains with a collider, cut to the width of this object's first
// floor; what doesn't overlap it is dropped.
void GroundRenderer::FindGroundOfCave() {
    for (const SceneObject* root : GetRootObjects()) {
        for (const PathTerrain* ground : root->GetComponentsInChildren<PathTerrain>()) {
            if (ground->IsClosed || !ground->HasCollider) continue;
            for (const Line& floor : FindFloors(TraceOutline(*ground))) {
                const float left = std::max(floor.front().X, _floors.front().front().X);
                const float right = std::min(floor.back().X, _floors.front().back().X);
                if (left < right) _groundOfCave.push_back(CutOut(floor, left, right));
            }
        }
    }
}

void GroundRenderer::FindClearings() {
    for (const SceneObject* root : GetRootObjects()) {
        for (const Clearing* clearing : root->GetComponentsInChildren<Clearing>())
            _clearings.push_back(clearing->GetArea());
        for (const PathTerrain* road : root->GetComponentsInChildren<PathTerrain>()) {
            const Line points = road->GetWorldPoints();
            if (!road->IsClosed || points.empty()) continue;
            const Vector2 low = std::accumulate(points.begin(), points.end(), points.front(), Vector2::Min);
            const Vector2 high = std::accumulate(points.begin(), points.end(), points.front(), Vector2::Max);
            _clearings.push_back({low, high - low});
            // A closed terrain without a collider counts as a cave, in addition to being a
            // clearing.
            if (!road->HasCollider) _caves.push_back({low, high - low});
        }
    }
    // LayTops sweeps each floor once from the left and relies on this order.
    std::ranges::sort(_caves, {}, [](const Rect& cave) { return cave.Min.X; });
}

// Everything left of done is already covered, so overlapping caves don't lay a stretch twice. On a
// floor from 0 to 50 with caves at 10 to 20 and 15 to 30, the tops are 0 to 10 and 30 to 50, the
// bare ones 10 to 20 and 20 to 30.
void GroundRenderer::LayTops() {
    for (const Line& floor : _floors) {
        float done = floor.front().X;
        for (const Rect& cave : _bareTop ? _caves : std::vector<Rect>()) {
            const float left = std::max(done, cave.Min.X), right = std::min(floor.back().X, cave.Max().X);
            // A cave whose upper edge is below the middle of the stretch lies under this floor and
            // leaves its top as it is.
            if (left >= right || HeightOfFloor(floor, (left + right) / 2) > cave.Max().Y) continue;
            if (done < left) _tops.push_back(CutOut(floor, done, left));
            _bareTops.push_back(CutOut(floor, left, right));
            done = right;
        }
        if (done < floor.back().X) _tops.push_back(CutOut(floor, done, floor.back().X));
    }
}

void GroundRenderer::KeepSprites() {
    Keep(_top, 1);
    Keep(_bareTop, 1);
    Keep(_wall, 1);
    KeepPattern(_body);
    for (const Scatter& plants : _plants) Keep(plants);
    Keep(_buried);
    Keep(_furniture);
}

void GroundRenderer::Compose(Rect seen) {
    // The margin of 1 leaves room for the ends of ribbons, which stand out beyond their line.
    const auto forEachInSight = [&](const std::vector<Line>& lines, auto add) {
        for (const Line& line : lines) {
            if (line.back().X > seen.Min.X - 1 && line.front().X < seen.Max().X + 1) add(line);
        }
    };
    // The plants come before the body, which then hides what sinks into the slope.
    for (const Scatter& plants : _plants)
        forEachInSight(_floors, [&](const Line& floor) { AddScatter(plants, floor, seen); });
    forEachInSight(_floors, [&](const Line& floor) { AddBody(floor, seen); });
    forEachInSight(_groundOfCave, [&](const Line& ground) { AddScatter(_furniture, ground, seen); });
    forEachInSight(_floors, [&](const Line& floor) { AddScatter(_buried, floor, seen); });
    for (const auto& wall : _walls) {
        if (!_wall || wall[0].X > seen.Max().X + 1 || wall[1].X < seen.Min.X - 1) continue;
        const bool isCeiling = wall[0].X != wall[1].X;
        // Up has to point to the open side: down from a ceiling, to the left of a wall that is
        // traced upwards, to the right of one traced downwards.
        AddRibbon(*_wall, wall, isCeiling ? Vector2(0, -1) : Vector2(wall[0].Y < wall[1].Y ? -1.0f : 1.0f, 0));
    }
    // There are bare tops only if _bareTop is set, so it needs no test here, whereas _tops are
    // laid in any case.
    forEachInSight(_bareTops, [&](const Line& line) { AddRibbon(*_bareTop, line, {0, 1}); });
    if (_top) forEachInSight(_tops, [&](const Line& line) { AddRibbon(*_top, line, {0, _thickness}); });
}

void GroundRenderer::AddScatter(const Scatter& things, const Line& floor, Rect seen) {
    things.ForEach(seen.Min.X, seen.Max().X, [&](const Scatter::Item& thing) {
        const float reach = thing.Look->GetSize().X * thing.Scale * UnitsPerSpriteUnit / 2;
        if (thing.X - reach < floor.front().X || thing.X + reach > floor.back().X) return;
        // On a slope it sinks in, until no corner hangs in the air.
        const Vector2 foot(thing.X,
                           std::min(HeightOfFloor(floor, thing.X - reach), HeightOfFloor(floor, thing.X + reach)));
        const float top = foot.Y + thing.Look->GetSize().Y * thing.Scale * UnitsPerSpriteUnit;
        const auto reachesInto = [&](Rect area) {
            return area.Min.X < foot.X + reach && foot.X - reach < area.Max().X && area.Min.Y < top &&
                   foot.Y < area.Max().Y;
        };
        // The comparisons are strict, so a thing whose foot is just level with the upper edge of
        // an area may stay.
        if (std::ranges::any_of(_clearings, reachesInto)) return;
        AddSprite(thing, foot + Vector2(0, thing.Lift), things.Haze);
    });
}

void GroundRenderer::AddBody(const Line& floor, Rect seen) {
    const auto corner = [&](float x, float y) {
        return Corner{{x, y}, Color::Mix(_depthTint, Color::White, (y - seen.Min.Y) / seen.Size.Y)};
    };
    for (size_t i = 1; i < floor.size(); ++i) {
        const float left = std::max(floor[i - 1].X, seen.Min.X), right = std::min(floor[i].X, seen.Max().X);
        if (left >= right) continue;
        const float leftTop = HeightOfFloor(floor, left), rightTop = HeightOfFloor(floor, right);
        // With a floor below the screen, the bottom follows it down, so that the quad doesn't turn
        // over.
        const float bottom = std::min({leftTop, rightTop, seen.Min.Y});
        // The quad is cut at the upper edge only if both its corners are above that; with one
        // below, the slope may cross the screen and must keep its shape.
        const bool fillsTheHeight = !_bodyHeight && std::min(leftTop, rightTop) > seen.Max().Y;
        AddPatterned({corner(left, _bodyHeight ? leftTop - *_bodyHeight : bottom),
                      corner(right, _bodyHeight ? rightTop - *_bodyHeight : bottom),
                      corner(right, fillsTheHeight ? seen.Max().Y : rightTop),
                      corner(left, fillsTheHeight ? seen.Max().Y : leftTop)});
    }
}

}  // namespace Vantrell::Game
