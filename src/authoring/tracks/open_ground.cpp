/*
 * Finds the stretches of ground on which a runner has no reason to jump. The ground is cut at each
 * x where something begins or ends to be in the way, so that every piece is either open or blocked
 * as a whole. Open pieces are joined from left to right into areas as long as these stay flat
 * enough, and slivers are dropped at the end. Ground must come from left to right; two points at
 * the same x make a step.
 */
#include "authoring/tracks/open_ground.h"

#include <algorithm>
#include <set>

namespace Vantrell::Authoring {

namespace {

constexpr double firstArea = 15;  // bots leave the start without a jump anyway
constexpr double runUp = 5;       // to whatever needs a jump
constexpr double landing = 2.5;   // behind a step up
constexpr double height = 2.5;    // above it, a second jump may be needed
// Slopes are cut into pieces, so that an area's upper end stays near the ground. Short rises need no cut.
constexpr double longestSlope = 8;
constexpr double levelEnough = 1.6;
constexpr double shortestArea = 1;

// Half open, so that a piece which begins where a span ends is free.
struct Span {
    double from, to;
    bool Contains(double x) const { return from <= x && x < to; }
};

// Objects that only touch the area from above or below are not in the way.
bool IsLevelWith(const Box& area, const Box& object) {
    return object.bottom < area.bottom + area.height && object.bottom + object.height > area.bottom;
}

// Grows the last area where that leaves it flat.
void Append(std::vector<Box>& areas, const Box& piece) {
    if (!areas.empty() && areas.back().left + areas.back().width == piece.left) {
        Box& last = areas.back();
        const double bottom = std::min(last.bottom, piece.bottom);
        const double top = std::max(last.bottom + last.height, piece.bottom + piece.height);
        // The joined area may be 2.5 + 1.6 = 4.1 high. Level pieces at 0 and 1.5 need 4 and become
        // one; at 0 and 1.7 they need 4.2, and a new area begins.
        if (top - bottom <= height + levelEnough) {
            last = {last.left, bottom, piece.left + piece.width - last.left, top - bottom};
            return;
        }
    }
    areas.push_back(piece);
}

}  // namespace

std::vector<Box> FindOpenGround(std::span<const Point> ground, std::span<const Box> obstacles) {
    std::vector<Span> steps;
    for (size_t i = 1; i < ground.size(); ++i) {
        if (ground[i].x != ground[i - 1].x) continue;
        // A step up at 40 blocks 35 to 42.5, as runners land behind it. A step down blocks only 35
        // to 40.
        steps.push_back({ground[i].x - runUp, ground[i].x + (ground[i].y > ground[i - 1].y ? landing : 0)});
    }
    std::set<double> cuts = {firstArea};
    // With all these borders as cuts, nothing changes within a piece, so looking at its left end
    // is enough further down.
    for (const Span& step : steps) cuts.insert({step.from, step.to});
    for (const Box& object : obstacles) cuts.insert({object.left - runUp, object.left + object.width});

    std::vector<Box> areas;
    for (size_t i = 1; i < ground.size(); ++i) {
        const Point from = ground[i - 1], to = ground[i];
        if (from.x == to.x) continue;
        std::set<double> ends = {to.x};
        if (from.y != to.y) {
            // A slope from 0 to 20 is cut at 8 and 16.
            for (double x = from.x + longestSlope; x < to.x; x += longestSlope) ends.insert(x);
        }
        // Only cuts strictly between both ends. This needs from.x to be the smaller one, or the
        // range would run backwards.
        ends.insert(cuts.upper_bound(from.x), cuts.lower_bound(to.x));

        Point left = from;
        for (const double x : ends) {
            // Reckoned from the ends of the whole line, not from the last piece, so that rounding
            // doesn't add up.
            const Point right{x, from.y + (to.y - from.y) * (x - from.x) / (to.x - from.x)};
            const auto [low, high] = std::minmax(left.y, right.y);
            const Box piece{left.x, low, right.x - left.x, high - low + height};
            const bool isBlocked =
                left.x < firstArea ||
                std::ranges::any_of(steps, [&](const Span& step) { return step.Contains(left.x); }) ||
                std::ranges::any_of(obstacles, [&](const Box& object) {
                    const Span reach{object.left - runUp, object.left + object.width};
                    return reach.Contains(left.x) && IsLevelWith(piece, object);
                });
            if (!isBlocked) Append(areas, piece);
            // low and high refer to left.y and right.y, so left may move on only after the piece
            // is made.
            left = right;
        }
    }
    // Only now, since a short piece may have grown into a longer area.
    std::erase_if(areas, [](const Box& area) { return area.width < shortestArea; });
    return areas;
}

}  // namespace Vantrell::Authoring
