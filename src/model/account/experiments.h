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
    // Nothing for a parameter that is missing, null or of another kind. Numbers and switches may stand in quotes.
    template <class T>
    std::optional<T> TryRead(std::string_view parameterName) const {
        const auto parameter = Parameters.find(parameterName);
        if (parameter == Parameters.end()) return {};
        try {
            const RawJson& value = parameter->second;
            return ReadJson<std::optional<T>>(std::is_arithmetic_v<T> ? value.ToString() : value.json, parameterName);
        } catch (const JsonError&) {
            return {};
        }
    }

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

    // Without a server: the groups follow from the definitions that ship with the game (local_experiments.h).
    void LoadLocalExperiments();
    static std::optional<std::vector<ExperimentDTO>> GetLocalExperiments(std::string_view path);  // without ".json"

    // Null when there is none.
    const ExperimentDTO* TryGetExperiment(std::string_view name) const;
    const ExperimentDTO* TryGetExperimentWithParameter(std::string_view parameterName) const;

    // Nothing also for a value of another kind, which is logged.
    template <class T>
    std::optional<T> TryGetExperimentParameter(std::string_view parameterName) const {
        const ExperimentDTO* experiment = TryGetExperimentWithParameter(parameterName);
        if (!experiment) return {};
        auto value = experiment->Group.TryRead<T>(parameterName);
        if (!value) {
            Core::Log::Loggers::Config.Warn("Failed to parse experiment parameter {0} as {1}.", parameterName,
                                            TypeName<T>());
        }
        return value;
    }
    template <class T>
    T GetExperimentParameterOrFallback(std::string_view parameterName, T fallback) const {
        return TryGetExperimentParameter<T>(parameterName).value_or(std::move(fallback));
    }
    bool IsParameterTrueInAnyExperiment(std::string_view parameterName) const {
        return GetExperimentParameterOrFallback(parameterName, false);
    }

private:
    template <class T>
    static constexpr std::string_view TypeName() {
        if (std::is_same_v<T, bool>) return "Boolean";
        if (std::is_same_v<T, int>) return "Int32";
        return std::is_same_v<T, std::string> ? "String" : "Object";
    }

    std::vector<ExperimentDTO> _experiments;
};

// What the player's experiments say about the client's own switches.
struct Experiments {
    static constexpr std::string_view MaxSimulationFramesAhead = "max_simulation_frames_ahead";
    static constexpr std::string_view DifferentQuestCompletionRequirements = "quest_size_unlock_requirements";

    static bool AllowNetworkInfo();
    static bool AllowRegionSelection();
    static bool AllowRegionSelectionUi();
    static int UdpProbeRttThreshold();  // in milliseconds; slower regions aren't chosen
};

}  // namespace Vantrell::Game
