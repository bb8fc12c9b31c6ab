/*
 * Runs bot races on several threads, gathers the finishing frames by map, then sorts them and
 * picks the frame at each percentile. WriteFinishTimes turns the result into JSON text.
 */
#include "authoring/surveys/finish_times.h"

#include <algorithm>
#include <mutex>

#include "authoring/bot_race.h"
#include "foundation/format.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Authoring {

using namespace Qelm;

namespace {

constexpr int percentiles[] = {1, 10, 50};
constexpr int difficulties = 4;

}  // namespace

FinishTimes SurveyFinishTimes(const RacePlan& plan) {
    const std::vector<int> maps = MapsOf(plan, QelmConfig::QelmConfigFactory::CreateConfig());
    // On one map; at least one for each difficulty.
    const int races = std::max(plan.Races, 1) * difficulties;
    std::mutex mutex;
    std::map<int, std::vector<int>> frames;
    RunRaces(races * static_cast<int>(maps.size()), plan.Threads, [&](const QelmConfig& config, int number) {
        // With 8 races on a map, number 13 is on the second map, with seed 6 and difficulty 1.
        const int map = maps[number / races];
        const std::vector<int> finishes =
            RaceBots({.Map = map, .Seed = number % races + 1, .Difficulty = number % difficulties}, config);
        // Races end on different threads in any order, which the sorting below makes irrelevant.
        const std::lock_guard lock(mutex);
        frames[map].insert(frames[map].end(), finishes.begin(), finishes.end());
    });

    FinishTimes times;
    for (auto& [map, all] : frames) {
        std::ranges::sort(all);
        for (const int percentile : percentiles) {
            // Of 400 finishes, percentile 1 takes the one at index 4.
            const int frame = all[all.size() * percentile / 100];
            // At 60 frames a second, frame 1234 gives 205 tenths, thus 20500 ms.
            times[map][percentile] = frame * 10 / QelmConfig::FramesPerSecond * 100;  // in whole tenths of a second
        }
    }
    return times;
}

std::string WriteFinishTimes(const FinishTimes& times) {
    std::string lines;
    for (const auto& [map, byPercentile] : times) {
        std::string row;
        for (const auto& [percentile, time] : byPercentile) {
            row += Format("{0}\"{1}\": {2}", row.empty() ? "" : ", ", percentile, time);
        }
        lines += Format("{0}  \"{1}\": ", lines.empty() ? "" : ",\n", map) + '{' + row + '}';
    }
    return "{\n" + lines + "\n}\n";
}

}  // namespace Vantrell::Authoring
