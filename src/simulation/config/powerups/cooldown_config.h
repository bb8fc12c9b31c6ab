// How long a passive or a special rests.
#pragma once

#include "foundation/json/fields.h"

namespace Vantrell::Qelm {

struct CooldownConfig {
    int StartingCooldown = 0;  // frames from the end of the countdown
    int Cooldown = 0;          // frames after each use

    static constexpr auto Fields() {
        return FieldList(Field<&CooldownConfig::StartingCooldown>(), Field<&CooldownConfig::Cooldown>());
    }
};

}  // namespace Vantrell::Qelm
