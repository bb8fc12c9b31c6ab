// How the figures of animals are written for players.
#pragma once

#include <optional>
#include <string>

#include "model/config/authored_records.h"

namespace Vantrell::Game {

struct StatProperties {
    std::string Format(float value, bool includeSuffix) const;
    std::optional<std::string> TryGetSuffixTranslation() const;

    float Multiplier = 100;
    int DecimalPlaces = 0;
    std::string LocalizationTerm;  // of the figure's name
    std::string SuffixTerm;        // of its unit; blank or "<none>" for none

    static constexpr auto Fields() {
        return FieldList(Field<&StatProperties::Multiplier>(), Field<&StatProperties::DecimalPlaces>(),
                         Field<&StatProperties::LocalizationTerm>(), Field<&StatProperties::SuffixTerm>());
    }
};

struct GlobalAnimalStatConfig : AuthoredRecord<GlobalAnimalStatConfig> {
    static constexpr std::string_view Path = "AnimalStatGlobals";

    StatProperties TopSpeed;
    StatProperties Acceleration;
    StatProperties RawValues;

    static constexpr auto Fields() {
        return FieldList(Field<&GlobalAnimalStatConfig::TopSpeed>(), Field<&GlobalAnimalStatConfig::Acceleration>(),
                         Field<&GlobalAnimalStatConfig::RawValues>());
    }
};

}  // namespace Vantrell::Game
