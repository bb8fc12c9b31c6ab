// What ends a powerup, and what keeps it in bounds until then.
// A rule without settings still has its record: a powerup's configuration names every behaviour of its type.
#pragma once

#include "engine/fixed.h"
#include "foundation/json/fields.h"
#include "simulation/config/gameplay_flags.h"

namespace Vantrell::Qelm {

struct NoSettings {
    static constexpr auto Fields() { return FieldList(); }
};

using DestroyOnKillConfig = NoSettings;
using DestroyOnTargetConfig = NoSettings;
using DieOnTargetConfig = NoSettings;
using DieWithOwnerConfig = NoSettings;
using PowerupFlipSelfEntityConfig = NoSettings;

struct PowerupLifeEntityConfig {
    int Lifetime = 0;  // frames; 0 or less for no end

    static constexpr auto Fields() { return FieldList(Field<&PowerupLifeEntityConfig::Lifetime>()); }
};

struct DestroyOnGameplayEventConfig {
    GameplayEvents Events = GameplayEvents::None;

    static constexpr auto Fields() { return FieldList(Field<&DestroyOnGameplayEventConfig::Events>()); }
};

struct DestroyOnOwnerGameplayEventConfig {
    GameplayEvents Events = GameplayEvents::None;
    TerrainContacts Contacts = TerrainContacts::None;  // a TerrainContact counts when it has no other sides

    static constexpr auto Fields() {
        using Self = DestroyOnOwnerGameplayEventConfig;
        return FieldList(Field<&Self::Events>(), Field<&Self::Contacts>());
    }
};

struct DieOnOwnerTerrainContactConfig {
    int Delay = 0;
    TerrainContacts Contacts = TerrainContacts::None;  // any of them; Behind is never met

    static constexpr auto Fields() {
        using Self = DieOnOwnerTerrainContactConfig;
        return FieldList(Field<&Self::Delay>(), Field<&Self::Contacts>());
    }
};

struct ClampToFinishLineConfig {
    NOX::Fixed OffsetX = 0;

    static constexpr auto Fields() { return FieldList(Field<&ClampToFinishLineConfig::OffsetX>()); }
};

struct ApplyPassiveCooldownOnGameplayEventConfig {
    int Delay = 0;
    GameplayEvents Events = GameplayEvents::None;

    static constexpr auto Fields() {
        using Self = ApplyPassiveCooldownOnGameplayEventConfig;
        return FieldList(Field<&Self::Delay>(), Field<&Self::Events>());
    }
};

}  // namespace Vantrell::Qelm
