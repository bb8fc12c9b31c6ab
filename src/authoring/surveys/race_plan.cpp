#include "authoring/surveys/race_plan.h"

#include <algorithm>
#include <atomic>
#include <deque>
#include <stdexcept>
#include <thread>

#include "authoring/bot_race.h"
#include "foundation/format.h"

namespace Vantrell::Authoring {

using namespace Qelm;

RacePlan RacePlan::Read(std::span<const std::string_view> options, int usualRaces) {
    RacePlan plan{.Races = usualRaces};
    for (size_t i = 0; i < options.size(); i += 2) {
        const std::string_view option = options[i], value = i + 1 < options.size() ? options[i + 1] : "";
        if (option == "--map") {
            plan.Map = ReadOptionNumber(option, value, 100000);
        } else if (option == "--races") {
            plan.Races = ReadOptionNumber(option, value, 100000);
        } else if (option == "--threads") {
            plan.Threads = ReadOptionNumber(option, value, 1000);
        } else {
            throw std::runtime_error(Format("There is no option {0}.", option));
        }
    }
    return plan;
}

std::vector<int> MapsOf(const RacePlan& plan, const QelmConfig& config) {
    if (plan.Map != 0) {
        if (!config.MapExists(plan.Map)) throw std::runtime_error(Format("There is no map {0}.", plan.Map));
        return {plan.Map};
    }
    std::vector<int> ids;
    for (const MapHeader& map : config.Maps) {
        if (map.mapPool != 0) ids.push_back(map.mapId);
    }
    return ids;
}

void RunRaces(int count, int threads, const std::function<void(const QelmConfig&, int)>& race) {
    if (threads == 0) threads = static_cast<int>(std::thread::hardware_concurrency());
    threads = std::clamp(threads, 1, std::max(count, 1));
    std::deque<QelmConfig> configurations;
    while (std::ssize(configurations) < threads) {
        configurations.push_back(QelmConfig::QelmConfigFactory::CreateConfig());
    }
    std::atomic<int> next = 0;
    std::vector<std::jthread> workers;
    for (const QelmConfig& config : configurations) {
        workers.emplace_back([&] {
            for (int number; (number = next++) < count;) race(config, number);
        });
    }
}

}  // namespace Vantrell::Authoring
