// Marks a part of the configuration that is meant only for some players: those for whom the operators' switch of that
// name has this value.
#pragma once

#include <string>

#include "foundation/json/fields.h"
#include "model/remote_config.h"

namespace Vantrell::Game {

struct ABVariant {
    bool IsForThisPlayer() const { return QelmRemoteConfig::GetValueInt(RemoteConfigId) == Variant; }

    std::string RemoteConfigId;
    int Variant = 0;

    static constexpr auto Fields() {
        return FieldList(Field<&ABVariant::RemoteConfigId>(), Field<&ABVariant::Variant>());
    }
};

}  // namespace Vantrell::Game
