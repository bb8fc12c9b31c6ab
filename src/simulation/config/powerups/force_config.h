// How a powerup moves runners: its targets, or its owner.
// A force is a velocity. It replaces the one in the snapshot or is added to it, and never passes through the physics.
#pragma once

#include "simulation/config/gameplay_flags.h"
#include "simulation/config/powerups/aim_config.h"

namespace Vantrell::Qelm {

// Relative sets the velocity of who comes toward the centre, and adds to that of who moves away.
enum class ForceApplicationMode { None, Absolute, Additive, Relative };
enum class ForceDirection { None, Direction, Radial };
enum class ForceType { None, Linear, Falloff };

struct Force {
    bool HasFallOff() const {
        return Mode != ForceApplicationMode::Relative && Direction == ForceDirection::Radial &&
               Type == ForceType::Falloff;
    }

    ForceApplicationMode Mode = ForceApplicationMode::None;
    ForceDirection Direction = ForceDirection::None;
    ForceType Type = ForceType::None;
    Qelm::Direction DirectionSource;
    Fixed InnerForce = 0;
    Fixed OuterForce = 0;
    Fixed LinearForce = 0;    // without a falloff; Relative takes only its sign
    Fixed AdditiveForce = 0;  // Relative, as is the next
    Fixed AbsoluteForce = 0;
    Fixed InnerPadding = 0;  // a share of the range that is added to every distance
    Fixed OuterPadding = 0;  // the share of the range in which the force is OuterForce already

    static constexpr auto Fields() {
        return FieldList(Field<&Force::Mode>(), Field<&Force::Direction>(), Field<&Force::Type>(),
                         Field<&Force::DirectionSource>(), Field<&Force::InnerForce>(), Field<&Force::OuterForce>(),
                         Field<&Force::LinearForce>(), Field<&Force::AdditiveForce>(), Field<&Force::AbsoluteForce>(),
                         Field<&Force::InnerPadding>(), Field<&Force::OuterPadding>());
    }
};

struct ApplyForceToTargetsConfig {
    bool IsRadial() const { return Force.Direction == ForceDirection::Radial; }

    int Delay = 0;
    int Duration = 0;  // its last frame excluded
    Qelm::Force Force;
    int ColliderIndex = 0;  // gives a radial force its centre and range
    Vector2D CenterPointOffset;

    static constexpr auto Fields() {
        using Self = ApplyForceToTargetsConfig;
        return FieldList(Field<&Self::Delay>(), Field<&Self::Duration>(), Field<&Self::Force>(),
                         Field<&Self::ColliderIndex>(), Field<&Self::CenterPointOffset>());
    }
};

struct PullOrPushTargetsEntityConfig {
    enum class PushOrPull { Push, Pull };

    int Delay = 0;
    Fixed ForcePull = 0;
    Fixed ForcePush = 0;
    Fixed ForceY = 0;  // the lift of a pull
    PushOrPull Mode = PushOrPull::Push;

    static constexpr auto Fields() {
        using Self = PullOrPushTargetsEntityConfig;
        return FieldList(Field<&Self::Delay>(), Field<&Self::ForcePull>(), Field<&Self::ForcePush>(),
                         Field<&Self::ForceY>(), Field<&Self::Mode>());
    }
};

struct ApplyForceMultiplierConfig {
    Targets Target = Targets::None;
    int Delay = 0;
    Fixed Percentage = 0;

    static constexpr auto Fields() {
        using Self = ApplyForceMultiplierConfig;
        return FieldList(Field<&Self::Target>(), Field<&Self::Delay>(), Field<&Self::Percentage>());
    }
};

struct ApplyVelocityToOwnerOverTimeConfig {
    int Delay = 0;
    int Duration = 0;
    bool Accumulative = false;  // the nth frame adds n shares
    Vector2D Velocity;          // per second

    static constexpr auto Fields() {
        using Self = ApplyVelocityToOwnerOverTimeConfig;
        return FieldList(Field<&Self::Delay>(), Field<&Self::Duration>(), Field<&Self::Accumulative>(),
                         Field<&Self::Velocity>());
    }
};

struct FixedVelocityConfig {
    struct Speed {
        Fixed Velocity = 0;
        Fixed VelocityRetentionPercentage = 0;  // the share that is kept at the end

        static constexpr auto Fields() {
            return FieldList(Field<&Speed::Velocity>(), Field<&Speed::VelocityRetentionPercentage>());
        }
    };

    int Delay = 0;
    int Duration = 0;
    Vector2D DefaultAim;
    Speed FixedVelocity;

    static constexpr auto Fields() {
        using Self = FixedVelocityConfig;
        return FieldList(Field<&Self::Delay>(), Field<&Self::Duration>(), Field<&Self::DefaultAim>(),
                         Field<&Self::FixedVelocity>());
    }
};

constexpr auto DeclaredNames(ForceApplicationMode) {
    using enum ForceApplicationMode;
    return std::array{std::pair{None, "None"}, std::pair{Absolute, "Absolute"}, std::pair{Additive, "Additive"},
                      std::pair{Relative, "Relative"}};
}

constexpr auto DeclaredNames(ForceDirection) {
    using enum ForceDirection;
    return std::array{std::pair{None, "None"}, std::pair{Direction, "Direction"}, std::pair{Radial, "Radial"}};
}

constexpr auto DeclaredNames(ForceType) {
    using enum ForceType;
    return std::array{std::pair{None, "None"}, std::pair{Linear, "Linear"}, std::pair{Falloff, "Falloff"}};
}

constexpr auto DeclaredNames(PullOrPushTargetsEntityConfig::PushOrPull) {
    using enum PullOrPushTargetsEntityConfig::PushOrPull;
    return std::array{std::pair{Push, "Push"}, std::pair{Pull, "Pull"}};
}

}  // namespace Vantrell::Qelm
