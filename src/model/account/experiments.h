// The experiments that the player takes part in. The server picks a group for each; the group's parameters change
// settings and configuration files. Where two experiments have a parameter, the first one counts.
//   Storage::Abba->GetExperimentParameterOrFallback("udp_probe_rtt_threshold", 150)
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/collections/ordered_map.h"
#include "foundation/json/read_json.h"
#include "foundation/log.h"

namespace Vantrell::Game {

struct Group {
    int Index = 0;
    int RangeMin = 0;  // of 0 to 99, which the players are spread over
    int RangeMax = 0;  // not included
    OrderedMap<std::string, RawJson> Parameters;

    static constexpr auto Fields() {
        return FieldList(Field("index", &Group::Index), Field("range_min", &Group::RangeMin),
                         Field("range_max", &Group::RangeMax), Field("parameters", &Group::Parameters));
    }
};

// An experiment and the player's group in it.
struct ExperimentDTO {
    std::string Id;
    Game::Group Group;
    bool HasConfigChanges = false;  // the configuration has to be built anew

    static constexpr auto Fields() {
        return FieldList(Field("id", &ExperimentDTO::Id), Field("group", &ExperimentDTO::Group),
                         Field("hasConfigChanges", &ExperimentDTO::HasConfigChanges));
    }
};

class Abba {
public:
    void SetExperiments(std::vector<ExperimentDTO> experiments);
    const std::vector<ExperimentDTO>& GetExperiments() const { return _experiments; }

    // Null when there is none.
    const ExperimentDTO* TryGetExperiment(std::string_view name) const;
    const ExperimentDTO* TryGetExperimentWithParameter(std::string_view parameterName) const;

    // Nothing also for a value of another kind, which is logged.
    template <class T>
    std::optional<T> TryGetExperimentParameter(std::string_view parameterName) const {
        const ExperimentDTO* experiment = TryGetExperimentWithParameter(parameterName);
        return experiment ? ReadParameter<T>(*experiment, parameterName) : std::nullopt;
    }
    template <class T>
    T GetExperimentParameterOrFallback(std::string_view parameterName, T fallback) const {
        return TryGetExperimentParameter<T>(parameterName).value_or(std::move(fallback));
    }
    bool IsParameterTrueInAnyExperiment(std::string_view parameterName) const {
        return GetExperimentParameterOrFallback(parameterName, false);
    }

    template <class T>
    static std::optional<T> ReadParameter(const ExperimentDTO& experiment, std::string_view parameterName) {
        const auto parameter = experiment.Group.Parameters.find(parameterName);
        if (parameter == experiment.Group.Parameters.end()) return {};
        try {
            return ReadJson<T>(parameter->second.json, "experiment " + experiment.Id);
        } catch (const JsonError& error) {
            Core::Log::Loggers::Config.Warn("Failed to parse experiment parameter {0}: {1}", parameterName, error);
            return {};
        }
    }

private:
    std::vector<ExperimentDTO> _experiments;
};

}  // namespace Vantrell::Game
