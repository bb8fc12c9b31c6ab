/*
 * Keeps the player's experiments and answers from their parameters. The switches at the end look
 * into the list at each call, so a new list counts from the next question on.
 */
#include "model/account/experiments.h"

#include <algorithm>

#include "model/config/application_config.h"
#include "model/storage.h"

namespace Vantrell::Game {

// Replaces the whole list, so pointers from the TryGet methods must not be kept beyond this call.
void Abba::SetExperiments(std::vector<ExperimentDTO> experiments) {
    _experiments = std::move(experiments);
    const bool hasConfigChanges =
        std::any_of(_experiments.begin(), _experiments.end(),
                    [](const ExperimentDTO& experiment) { return experiment.HasConfigChanges; });
    // Only ever raises the flag: a list without changes doesn't take back an earlier request.
    if (hasConfigChanges) ApplicationConfig::Instance().FlagRefreshConfig = true;
}

const ExperimentDTO* Abba::TryGetExperiment(std::string_view name) const {
    const auto found = std::find_if(_experiments.begin(), _experiments.end(),
                                    [&](const ExperimentDTO& experiment) { return experiment.Id == name; });
    return found == _experiments.end() ? nullptr : &*found;
}

const ExperimentDTO* Abba::TryGetExperimentWithParameter(std::string_view parameterName) const {
    // Only the presence of the parameter counts. If the first experiment's value can't be read,
    // later ones aren't tried, and the caller gets its fallback.
    const auto found = std::find_if(_experiments.begin(), _experiments.end(), [&](const ExperimentDTO& experiment) {
        return experiment.Group.Parameters.contains(parameterName);
    });
    return found == _experiments.end() ? nullptr : &*found;
}

// False as well where the first experiment with the parameter says false and a later one true.
bool Experiments::AllowNetworkInfo() { return Storage::Abba->IsParameterTrueInAnyExperiment("allow_network_info"); }

bool Experiments::AllowRegionSelection() {
    return Storage::Abba->IsParameterTrueInAnyExperiment("allow_region_selection");
}

bool Experiments::AllowRegionSelectionUi() {
    return Storage::Abba->IsParameterTrueInAnyExperiment("allow_region_selection_ui");
}

int Experiments::UdpProbeRttThreshold() {
    return Storage::Abba->GetExperimentParameterOrFallback("udp_probe_rtt_threshold", 150);
}

}  // namespace Vantrell::Game
