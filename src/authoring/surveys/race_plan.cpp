/*
 * Reads the options of a survey, picks its maps and spreads its races over worker threads.
 */
#include "authoring/surveys/race_plan.h"

#include <algorithm>
#include <atomic>
#include <deque>
#include <stdexcept>
#include <thread>

#include "foundation/command_line.h"

namespace Vantrell::Authoring {

using namespace Qelm;

RacePlan RacePlan::Read(CommandLine& options, int usualRaces) {
    RacePlan plan;
    plan.Map = options.Number("--map", 0, 0, 100'000);
    plan.Races = options.Number("--races", usualRaces, 0, 100'000);
    plan.Threads = options.Number("--threads", 0, 0, 1000);
    return plan;
}

std::vector<int> MapsOf(const RacePlan& plan, const QelmConfig& config) {
    if (plan.Map != 0) {
        if (!config.MapExists(plan.Map)) throw std::runtime_error(Format("There is no map {0}.", plan.Map));
        return {plan.Map};
    }
    std::vector<int> ids;
    for (const MapHeader& map : config.Maps) {
        // Maps in pool 0 are left out here, but can still be asked for by number.
        if (map.mapPool != 0) ids.push_back(map.mapId);
    }
    return ids;
}

void RunRaces(int count, int threads, const std::function<void(const QelmConfig&, int)>& race) {
    if (threads == 0) threads = static_cast<int>(std::thread::hardware_concurrency());
    // The number of cores may be reported as 0, which becomes 1. More threads than races would be
    // idle.
    threads = std::clamp(threads, 1, std::max(count, 1));
    std::deque<QelmConfig> configurations;
    while (std::ssize(configurations) < threads) {
        configurations.push_back(QelmConfig::QelmConfigFactory::CreateConfig());
    }
    std::atomic<int> next = 0;
    // Declared last, so destroyed first: the destructors join the threads while the counter and
    // the configurations still exist, and the function returns only when all races are over.
    std::vector<std::jthread> workers;
    for (const QelmConfig& config : configurations) {
        workers.emplace_back([&] {
            // The atomic step gives each number to one worker.
            for (int number; (number = next++) < count;) race(config, number);
        });
    }
}

}  // namespace Vantrell::Authoring
