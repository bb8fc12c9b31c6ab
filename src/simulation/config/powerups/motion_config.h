// How a powerup places, turns and drives itself.
#pragma once

#include "simulation/config/powerups/aim_config.h"
#include "simulation/config/powerups/lifetime_config.h"

namespace Vantrell::Qelm {

using AlignWithOwnerVelocityConfig = NoSettings;

struct FollowOwnerEntityConfig {
    Vector2D Offset;

    static constexpr auto Fields() { return FieldList(Field<&FollowOwnerEntityConfig::Offset>()); }
};

struct FollowTargetEntityConfig {
    enum class FallbackTarget { Undefined, Custom, FinishLine, Origin, Owner };

    bool HasFallbackOffset() const {
        return FallbackPosition != FallbackTarget::Undefined && FallbackPosition != FallbackTarget::Custom;
    }

    Vector2D Offset;
    FallbackTarget FallbackPosition = FallbackTarget::Undefined;  // without a target; Undefined stays in place
    Vector2D FallbackOffset;
    Vector2D CustomPosition;

    static constexpr auto Fields() {
        using Self = FollowTargetEntityConfig;
        return FieldList(Field<&Self::Offset>(), Field<&Self::FallbackPosition>(), Field<&Self::FallbackOffset>(),
                         Field<&Self::CustomPosition>());
    }
};

struct RotateToDirectionConfig {
    int Delay = 0;
    int Duration = 0;
    Qelm::Direction Direction;
    Fixed LerpDelta = 0;  // the share of the way that a frame turns; 0 turns at once

    static constexpr auto Fields() {
        using Self = RotateToDirectionConfig;
        return FieldList(Field<&Self::Delay>(), Field<&Self::Duration>(), Field<&Self::Direction>(),
                         Field<&Self::LerpDelta>());
    }
};

struct PhysicsBodyDragConfig {
    Fixed Drag = 0;  // the share of the velocity that a frame takes

    static constexpr auto Fields() { return FieldList(Field<&PhysicsBodyDragConfig::Drag>()); }
};

// Drives the horizontal speed only.
struct PhysicsBodyMotorConfig {
    struct Speed {
        Fixed MaxSpeed = 0;
        Fixed Acceleration = 0;  // per second
        Fixed Deceleration = 0;  // the share that a frame takes above MaxSpeed

        static constexpr auto Fields() {
            return FieldList(Field<&Speed::MaxSpeed>(), Field<&Speed::Acceleration>(), Field<&Speed::Deceleration>());
        }
    };

    struct Motor {
        PhysicsBodyMotorConfig::Speed Speed;
        bool Enabled = false;

        static constexpr auto Fields() { return FieldList(Field<&Motor::Speed>(), Field<&Motor::Enabled>()); }
    };

    Motor AirMotor;
    Motor GroundMotor;

    static constexpr auto Fields() {
        using Self = PhysicsBodyMotorConfig;
        return FieldList(Field<&Self::AirMotor>(), Field<&Self::GroundMotor>());
    }
};

constexpr auto DeclaredNames(FollowTargetEntityConfig::FallbackTarget) {
    using enum FollowTargetEntityConfig::FallbackTarget;
    return std::array{std::pair{Undefined, "Undefined"}, std::pair{Custom, "Custom"},
                      std::pair{FinishLine, "FinishLine"}, std::pair{Origin, "Origin"}, std::pair{Owner, "Owner"}};
}

}  // namespace Vantrell::Qelm
