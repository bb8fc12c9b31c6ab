// Small tracks and measurements for the tests of runners.
#pragma once

#include "support/test_race.h"

namespace Vantrell::Qelm {

inline constexpr double StepAt = 60;  // far enough for the top speed

// Level ground that goes on through these points from X = StepAt, and then level again.
inline MapConfig TrackWith(std::initializer_list<std::pair<double, double>> fromTheStep) {
    MapConfig map = FlatTrack();
    std::vector<Vector2D> points = {Units(-30, 0), Units(StepAt, 0)};
    for (const auto& [x, y] : fromTheStep) points.push_back(Units(StepAt + x, y));
    points.emplace_back(Units(500), points.back().Y);
    map.Terrains.front().points.assign(points.rbegin(), points.rend());
    map.FallThroughTeleportLineY = Units(-200);
    return map;
}

inline double Real(Fixed value) { return NOX::FixedMath::ToDouble(value); }

inline void RunUpToSpeed(TestRace& race) {
    race.SkipCountdown();
    race.Step(40);
}

}  // namespace Vantrell::Qelm
