// Many races at once, for a survey. Each thread has a configuration of its own, since races on one map share its
// ground.
#pragma once

#include <functional>
#include <vector>

#include "simulation/config/qelm_config.h"

namespace Vantrell {
class CommandLine;
}

namespace Vantrell::Authoring {

struct RacePlan {
    // From the options of a survey. Mistakes throw a text that tells what is wrong.
    static RacePlan Read(CommandLine& options, int usualRaces);

    int Map = 0;      // 0 for all that players meet
    int Races = 0;    // on each map
    int Threads = 0;  // 0 for one on each core
};

std::vector<int> MapsOf(const RacePlan& plan, const Qelm::QelmConfig& config);

// Runs race(configuration, number) for the numbers below count. Its results must be kept by number: the order is open.
void RunRaces(int count, int threads, const std::function<void(const Qelm::QelmConfig&, int)>& race);

}  // namespace Vantrell::Authoring
