#include "model/account/experiments.h"

#include <algorithm>

#include "model/config/application_config.h"

namespace Vantrell::Game {

void Abba::SetExperiments(std::vector<ExperimentDTO> experiments) {
    _experiments = std::move(experiments);
    const bool hasConfigChanges =
        std::any_of(_experiments.begin(), _experiments.end(),
                    [](const ExperimentDTO& experiment) { return experiment.HasConfigChanges; });
    if (hasConfigChanges) ApplicationConfig::Instance().FlagRefreshConfig = true;
}

const ExperimentDTO* Abba::TryGetExperiment(std::string_view name) const {
    const auto found = std::find_if(_experiments.begin(), _experiments.end(),
                                    [&](const ExperimentDTO& experiment) { return experiment.Id == name; });
    return found == _experiments.end() ? nullptr : &*found;
}

const ExperimentDTO* Abba::TryGetExperimentWithParameter(std::string_view parameterName) const {
    const auto found = std::find_if(_experiments.begin(), _experiments.end(), [&](const ExperimentDTO& experiment) {
        return experiment.Group.Parameters.contains(parameterName);
    });
    return found == _experiments.end() ? nullptr : &*found;
}

}  // namespace Vantrell::Game
