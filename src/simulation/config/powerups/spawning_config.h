// What a powerup brings into the race: further powerups, its own first velocity, an item for its owner.
// EntityType is that of the powerup to create; Offset is added to the place where it appears.
#pragma once

#include "simulation/config/gameplay_flags.h"
#include "simulation/config/powerups/aim_config.h"
#include "simulation/config/powerups/powerup_category.h"

namespace Vantrell::Qelm {

struct SpawnActionOnTargetConfig {
    enum class SpawnPosition { Self, Owner, Target };

    int EntityType = 0;
    SpawnPosition Position = SpawnPosition::Self;
    Vector2D Offset;

    static constexpr auto Fields() {
        using Self = SpawnActionOnTargetConfig;
        return FieldList(Field<&Self::EntityType>(), Field<&Self::Position>(), Field<&Self::Offset>());
    }
};

struct SpawnEntityAfterFramesConfig {
    int Frames = 0;
    int EntityType = 0;
    Vector2D Offset;

    static constexpr auto Fields() {
        using Self = SpawnEntityAfterFramesConfig;
        return FieldList(Field<&Self::Frames>(), Field<&Self::EntityType>(), Field<&Self::Offset>());
    }
};

struct SpawnEntityOnGameplayEventConfig {
    GameplayEvents Events = GameplayEvents::None;
    int HitFilter = 0;  // the only number that an OnHit may carry; 0 for any
    int EntityType = 0;
    Vector2D Offset;

    static constexpr auto Fields() {
        using Self = SpawnEntityOnGameplayEventConfig;
        return FieldList(Field<&Self::Events>(), Field<&Self::HitFilter>(), Field<&Self::EntityType>(),
                         Field<&Self::Offset>());
    }
};

struct SpawnEntityOnOwnerGameplayEventConfig {
    GameplayEvents Events = GameplayEvents::None;
    TerrainContacts Contacts = TerrainContacts::None;
    int HitFilter = 0;
    int EntityType = 0;
    Vector2D Offset;

    static constexpr auto Fields() {
        using Self = SpawnEntityOnOwnerGameplayEventConfig;
        return FieldList(Field<&Self::Events>(), Field<&Self::Contacts>(), Field<&Self::HitFilter>(),
                         Field<&Self::EntityType>(), Field<&Self::Offset>());
    }
};

struct SpawnEntityOnOwnerSlammedConfig {
    int EntityType = 0;
    Vector2D Offset;

    static constexpr auto Fields() {
        using Self = SpawnEntityOnOwnerSlammedConfig;
        return FieldList(Field<&Self::EntityType>(), Field<&Self::Offset>());
    }
};

struct ThrowConfig {
    enum class NoAimHandling { Drop, Throw };

    NoAimHandling OnNoAim = NoAimHandling::Drop;
    Fixed AbsoluteForce = 0;  // the least speed of a throw
    Fixed AdditiveForce = 0;  // on top of the velocity of an owner who moves along with it

    static constexpr auto Fields() {
        return FieldList(Field<&ThrowConfig::OnNoAim>(), Field<&ThrowConfig::AbsoluteForce>(),
                         Field<&ThrowConfig::AdditiveForce>());
    }
};

struct GiveOwnerInventoryOnSpawnConfig {
    enum class Mode { Category, Specific };

    int Delay = 0;
    Mode Source = Mode::Category;
    PowerupCategory Category = PowerupCategory::Aggressive;  // of the owner's loadout
    int EntityId = 0;

    static constexpr auto Fields() {
        using Self = GiveOwnerInventoryOnSpawnConfig;
        return FieldList(Field<&Self::Delay>(), Field<&Self::Source>(), Field<&Self::Category>(),
                         Field<&Self::EntityId>());
    }
};

constexpr auto DeclaredNames(SpawnActionOnTargetConfig::SpawnPosition) {
    using enum SpawnActionOnTargetConfig::SpawnPosition;
    return std::array{std::pair{Self, "Self"}, std::pair{Owner, "Owner"}, std::pair{Target, "Target"}};
}

constexpr auto DeclaredNames(ThrowConfig::NoAimHandling) {
    using enum ThrowConfig::NoAimHandling;
    return std::array{std::pair{Drop, "Drop"}, std::pair{Throw, "Throw"}};
}

}  // namespace Vantrell::Qelm
