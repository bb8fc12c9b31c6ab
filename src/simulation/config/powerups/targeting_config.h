// Whom a powerup aims at, takes as its targets, and kills.
// Delay and Duration count frames from the powerup's creation; a Duration of 0 means never, not always.
#pragma once

#include "simulation/config/gameplay_flags.h"
#include "simulation/config/powerups/aim_config.h"

namespace Vantrell::Qelm {

// AimingMode reaches beyond this record: PowerupConfig::CanAim turns AutoAimOnly into a refusal of
// manual aim. Duration is 0 and TargetPrioritization is empty by default, so a useful record has
// to give both.
struct AutoAimConfig {
    enum class AimMode { AllowDragOverride, AutoAimOnly };
    enum class LineOfSightCheckingMode { None, CheckTerrain };

    struct TargetPriority {
        enum class TargetDirection { Either, Ahead, Behind };
        enum class TargetProximity { Either, Near, Far };

        EntityFilters Filter = EntityFilters::None;
        TargetDirection Direction = TargetDirection::Either;
        TargetProximity Proximity = TargetProximity::Either;

        static constexpr auto Fields() {
            using Self = TargetPriority;
            return FieldList(Field<&Self::Filter>(), Field<&Self::Direction>(), Field<&Self::Proximity>());
        }
    };

    // Constants and not settings: they are absent from Fields and hold for every powerup. The
    // square is worked out at compile time, 5 times 5 giving 25, so that a squared distance can be
    // compared without taking a root.
    static constexpr Fixed NearDistance = NOX::FixedMath::Create(5);
    static constexpr Fixed NearDistanceSqr = NearDistance * NearDistance;

    int Delay = 0;
    int Duration = 0;
    AimMode AimingMode = AimMode::AllowDragOverride;
    LineOfSightCheckingMode LineOfSightChecking = LineOfSightCheckingMode::None;
    // The default is All, the opposite of TargetConfig, which starts from None. Settings moved
    // from one record to the other must state this field, or they change whom they leave out.
    PlayerConditions IgnorePlayersWithConditions = PlayerConditions::All;
    Fixed Range = NOX::FixedMath::Create(10);
    Fixed MaxAimIncline = 0;                           // steps of 5 degrees that are added at the end of the range
    std::vector<TargetPriority> TargetPrioritization;  // the first that finds somebody decides

    static constexpr auto Fields() {
        using Self = AutoAimConfig;
        return FieldList(Field<&Self::Delay>(), Field<&Self::Duration>(), Field<&Self::AimingMode>(),
                         Field<&Self::LineOfSightChecking>(), Field<&Self::IgnorePlayersWithConditions>(),
                         Field<&Self::Range>(), Field<&Self::MaxAimIncline>(), Field<&Self::TargetPrioritization>());
    }
};

// A second form of auto aim, enough on its own for CanAutoAim. Its AimType is separate from the
// one in PowerupConfig, and its Range starts at 0 where AutoAimConfig starts at 10. CanAim does
// not look at it, so it never forbids a manual aim.
struct OldAutoAimConfig {
    PowerupAimType AimType = PowerupAimType::NONE;
    bool FriendlyTargetingOn = false;
    bool TargetPowerups = false;
    bool TargetPlayers = false;
    bool TerrainCanIntersect = false;
    Fixed Range = 0;
    int DefaultAim = 0;  // compressed

    static constexpr auto Fields() {
        using Self = OldAutoAimConfig;
        return FieldList(Field<&Self::AimType>(), Field<&Self::FriendlyTargetingOn>(), Field<&Self::TargetPowerups>(),
                         Field<&Self::TargetPlayers>(), Field<&Self::TerrainCanIntersect>(), Field<&Self::Range>(),
                         Field<&Self::DefaultAim>());
    }
};

struct TargetConfig {
    enum class TargetingMode { Global, Leader, Touching, Raycast };
    // Bits that can be combined: StopAfterFirstTarget and StopOnTerrain together are 3, which has
    // no name but is a valid value, since a scoped enum rests on int. A further option needs the
    // next free bit, 4, and not 3.
    enum class RaycastHitsHandling { None = 0, StopAfterFirstTarget = 1, StopOnTerrain = 2 };
    enum class TargetBehindHandling { Ignore, TargetAnyway };

    // The casts are needed because a scoped enum has no built-in bitwise and. With
    // TargetingOptions at 3, both options are found; at 1, asking for StopOnTerrain computes 1 &
    // 2, which is 0. Asking for None is false in every case.
    bool HasOption(RaycastHitsHandling option) const {
        return (static_cast<int>(TargetingOptions) & static_cast<int>(option)) != 0;
    }
    // True for Global and Leader. The test names the exceptions, so a mode added to the enum
    // counts as supporting the filter until it is excluded here.
    bool SupportsFilteringBehind() const { return Mode != TargetingMode::Touching && Mode != TargetingMode::Raycast; }

    int Delay = 0;
    int Duration = 0;  // its last frame included
    TargetingMode Mode = TargetingMode::Global;
    // The braces make a list with one element, the index 0, and not an empty list.
    // TargetTouchingConfig starts with an empty one instead.
    std::vector<int> ColliderIndices{0};                               // Touching
    RaycastHitsHandling TargetingOptions = RaycastHitsHandling::None;  // Raycast, as are the next two
    // Only Source is set; the other members keep the defaults of the type. The type needs its
    // Qelm:: because the member has the same name.
    Qelm::Direction Direction{.Source = Qelm::Direction::InputSource::Input};
    Fixed Range = NOX::FixedMath::Create(10);
    EntityFilters Filter = EntityFilters::None;
    PlayerConditions IgnorePlayersWithConditions = PlayerConditions::None;
    TargetBehindHandling IfTargetIsBehindOwner = TargetBehindHandling::Ignore;
    Fixed BehindThreshold = 0;
    Fixed VelocityThreshold = 0;  // a slower powerup targets nobody
    int InitialOwnerCooldown = 0;
    int TargetCooldown = 0;

    static constexpr auto Fields() {
        return FieldList(Field<&TargetConfig::Delay>(), Field<&TargetConfig::Duration>(), Field<&TargetConfig::Mode>(),
                         Field<&TargetConfig::ColliderIndices>(), Field<&TargetConfig::TargetingOptions>(),
                         Field<&TargetConfig::Direction>(), Field<&TargetConfig::Range>(),
                         Field<&TargetConfig::Filter>(), Field<&TargetConfig::IgnorePlayersWithConditions>(),
                         Field<&TargetConfig::IfTargetIsBehindOwner>(), Field<&TargetConfig::BehindThreshold>(),
                         Field<&TargetConfig::VelocityThreshold>(), Field<&TargetConfig::InitialOwnerCooldown>(),
                         Field<&TargetConfig::TargetCooldown>());
    }
};

// Unlike TargetConfig, this record has a Delay but no Duration: it sets a start and no end.
struct TargetTouchingConfig {
    int Delay = 0;
    EntityFilters Filter = EntityFilters::None;
    bool IgnoreInvulnerableTargets = false;
    std::vector<int> ColliderIndices;

    static constexpr auto Fields() {
        using Self = TargetTouchingConfig;
        return FieldList(Field<&Self::Delay>(), Field<&Self::Filter>(), Field<&Self::IgnoreInvulnerableTargets>(),
                         Field<&Self::ColliderIndices>());
    }
};

struct TargetCooldownConfig {
    int InitialOwnerCooldown = 0;
    int Cooldown = 0;

    static constexpr auto Fields() {
        using Self = TargetCooldownConfig;
        return FieldList(Field<&Self::InitialOwnerCooldown>(), Field<&Self::Cooldown>());
    }
};

struct TargetPlayersWithAimConeEntityConfig {
    Fixed Range = 0;

    static constexpr auto Fields() { return FieldList(Field<&TargetPlayersWithAimConeEntityConfig::Range>()); }
};

struct KillTargetsConfig {
    int Delay = 0;

    static constexpr auto Fields() { return FieldList(Field<&KillTargetsConfig::Delay>()); }
};

struct KillPlayerOnCountedTouchEntityConfig {
    int ExclusiveColliderIndex = 0;
    int NumFrames = 0;  // of touching before the frame of the kill; at most 30

    static constexpr auto Fields() {
        using Self = KillPlayerOnCountedTouchEntityConfig;
        return FieldList(Field<&Self::ExclusiveColliderIndex>(), Field<&Self::NumFrames>());
    }
};

// The enum is nested in a struct but its names stand at namespace scope. Argument-dependent lookup
// finds them there, since an enum brings in its enclosing namespace, so this overload must stay in
// Vantrell::Qelm.
constexpr auto DeclaredNames(AutoAimConfig::AimMode) {
    using enum AutoAimConfig::AimMode;
    return std::array{std::pair{AllowDragOverride, "AllowDragOverride"}, std::pair{AutoAimOnly, "AutoAimOnly"}};
}

constexpr auto DeclaredNames(AutoAimConfig::LineOfSightCheckingMode) {
    using enum AutoAimConfig::LineOfSightCheckingMode;
    return std::array{std::pair{None, "None"}, std::pair{CheckTerrain, "CheckTerrain"}};
}

constexpr auto DeclaredNames(AutoAimConfig::TargetPriority::TargetDirection) {
    using enum AutoAimConfig::TargetPriority::TargetDirection;
    return std::array{std::pair{Either, "Either"}, std::pair{Ahead, "Ahead"}, std::pair{Behind, "Behind"}};
}

// The using enum stays inside the function, so this Either does not clash with the one of
// TargetDirection above.
constexpr auto DeclaredNames(AutoAimConfig::TargetPriority::TargetProximity) {
    using enum AutoAimConfig::TargetPriority::TargetProximity;
    return std::array{std::pair{Either, "Either"}, std::pair{Near, "Near"}, std::pair{Far, "Far"}};
}

constexpr auto DeclaredNames(TargetConfig::TargetingMode) {
    using enum TargetConfig::TargetingMode;
    return std::array{std::pair{Global, "Global"}, std::pair{Leader, "Leader"}, std::pair{Touching, "Touching"},
                      std::pair{Raycast, "Raycast"}};
}

constexpr auto DeclaredNames(TargetConfig::TargetBehindHandling) {
    using enum TargetConfig::TargetBehindHandling;
    return std::array{std::pair{Ignore, "Ignore"}, std::pair{TargetAnyway, "TargetAnyway"}};
}

}  // namespace Vantrell::Qelm
