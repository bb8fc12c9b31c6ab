// What makes one animal run, jump and climb differently from another: a record of avatars.json, with a part for each
// behaviour of the runner. Speeds and forces are units per second; a force replaces the speed that the runner had.
#pragma once

#include <string>

#include "engine/vectors.h"
#include "simulation/config/curve.h"
#include "simulation/config/detect_terrain_config.h"

namespace Vantrell::Qelm {

using NOX::Fixed;
using NOX::Vector2D;

// A runner has five gears. Each ends at one of the first five speeds and adds its acceleration once a frame.
struct PlayerRunBehaviorConfig {
    Fixed VeryLowSpeed;
    Fixed LowSpeed;
    Fixed MediumSpeed;
    Fixed HighSpeed;
    Fixed MaxSpeed;  // on level ground
    Fixed MaxSpeedDownHill;
    Fixed StartVelocityPercent;  // of the top speed; 100.0 is all of it
    Fixed MaxFallSpeed;
    Fixed AccelerationVeryLowSpeed;
    Fixed AccelerationLowSpeed;
    Fixed AccelerationMediumSpeed;
    Fixed AccelerationHighSpeed;
    Fixed AccelerationVeryHighSpeed;
    Fixed DashPenalty;
    Fixed BrakeAmount;  // what a frame leaves of a speed above the top speed
    Fixed BrakeAmountDownHill;

    static constexpr auto Fields() {
        using T = PlayerRunBehaviorConfig;
        return FieldList(Field<&T::VeryLowSpeed>(), Field<&T::LowSpeed>(), Field<&T::MediumSpeed>(),
                         Field<&T::HighSpeed>(), Field<&T::MaxSpeed>(), Field<&T::MaxSpeedDownHill>(),
                         Field<&T::StartVelocityPercent>(), Field<&T::MaxFallSpeed>(),
                         Field<&T::AccelerationVeryLowSpeed>(), Field<&T::AccelerationLowSpeed>(),
                         Field<&T::AccelerationMediumSpeed>(), Field<&T::AccelerationHighSpeed>(),
                         Field<&T::AccelerationVeryHighSpeed>(), Field<&T::DashPenalty>(), Field<&T::BrakeAmount>(),
                         Field<&T::BrakeAmountDownHill>());
    }
};

struct PlayerJumpConfig {
    struct JumpConfig {
        Fixed Force;
        Fixed Height;             // a note for authors; the race never reads it
        Curve GravityMultiplier;  // over the frames since the jump: it shapes the arc
        Fixed SpeedPenalty;       // the share of the forward speed that the jump costs

        static constexpr auto Fields() {
            using T = JumpConfig;
            return FieldList(Field<&T::Force>(), Field<&T::Height>(), Field<&T::GravityMultiplier>(),
                             Field<&T::SpeedPenalty>());
        }
    };

    // For a few frames after running over an edge, a runner may still jump as from the ground.
    struct CoyoteTimeConfig {
        int Frames = 0;
        Fixed VelocityThreshold;  // not for a runner that rises faster

        static constexpr auto Fields() {
            return FieldList(Field<&CoyoteTimeConfig::Frames>(), Field<&CoyoteTimeConfig::VelocityThreshold>());
        }
    };

    JumpConfig NormalJump;
    JumpConfig DoubleJump;
    CoyoteTimeConfig CoyoteTime;

    static constexpr auto Fields() {
        using T = PlayerJumpConfig;
        return FieldList(Field<&T::NormalJump>(), Field<&T::DoubleJump>(), Field<&T::CoyoteTime>());
    }
};

struct PlayerClimbConfig {
    struct ClimbingConfig {
        Fixed Force;

        static constexpr auto Fields() { return FieldList(Field<&ClimbingConfig::Force>()); }
    };

    struct LatchingConfig {
        int Duration = 0;         // frames until the runner starts to slide down
        int LeapResetTimer = 0;   // frames of hanging after which it may leap again
        Fixed VelocityThreshold;  // a runner that rises faster does not latch

        static constexpr auto Fields() {
            using T = LatchingConfig;
            return FieldList(Field<&T::Duration>(), Field<&T::LeapResetTimer>(), Field<&T::VelocityThreshold>());
        }
    };

    struct LeapingConfig {
        Fixed Force;

        static constexpr auto Fields() { return FieldList(Field<&LeapingConfig::Force>()); }
    };

    struct SlidingConfig {
        Fixed GravityMultiplier;

        static constexpr auto Fields() { return FieldList(Field<&SlidingConfig::GravityMultiplier>()); }
    };

    ClimbingConfig Climb;
    LatchingConfig Latch;
    LeapingConfig Leap;
    SlidingConfig Slide;

    static constexpr auto Fields() {
        using T = PlayerClimbConfig;
        return FieldList(Field<&T::Climb>(), Field<&T::Latch>(), Field<&T::Leap>(), Field<&T::Slide>());
    }
};

struct PlayerVaultingConfig {
    Fixed AdjustmentPerFrame;       // the height that a frame of vaulting gains
    Fixed HeightTolerance;          // the highest ledge, as a share of the runner's usable height
    int VaultId = 0;                // the powerup that a finished vault creates; none below 1
    int VaultSpawnDelay = 0;        // frames
    Fixed VelocityIgnoreThreshold;  // a runner that flies up faster ignores ledges

    static constexpr auto Fields() {
        using T = PlayerVaultingConfig;
        return FieldList(Field<&T::AdjustmentPerFrame>(), Field<&T::HeightTolerance>(), Field<&T::VaultId>(),
                         Field<&T::VaultSpawnDelay>(), Field<&T::VelocityIgnoreThreshold>());
    }
};

struct PlayerSlamConfig {
    int ActionId = 0;  // the powerup that carries the slam out; none below 1
    Fixed CameraTrauma;

    static constexpr auto Fields() {
        return FieldList(Field<&PlayerSlamConfig::ActionId>(), Field<&PlayerSlamConfig::CameraTrauma>());
    }
};

struct PlayerSlideConfig {
    int ActionId = 0;        // the powerup that carries the slide out
    int StatusEffectId = 0;  // the runner slides while it has this effect
    int JumpModifierId = 0;  // and may jump higher out of the slide while it has this one

    static constexpr auto Fields() {
        using T = PlayerSlideConfig;
        return FieldList(Field<&T::ActionId>(), Field<&T::StatusEffectId>(), Field<&T::JumpModifierId>());
    }
};

// Runners compare the cosines with contact points that are not normalised: each is a distance from the capsule's
// centre.
struct PlayerTerrainDetectionConfig : DetectTerrainConfig {};

// Powerup ids; 0 for none.
struct ArsenalConfig {
    int Ability = 0;
    int Passive = 0;

    static constexpr auto Fields() {
        return FieldList(Field<&ArsenalConfig::Ability>(), Field<&ArsenalConfig::Passive>());
    }
};

// A charge of 1.0 pays for one use of the ability.
struct AbilityChargeConfig {
    Fixed ActiveMultiplier;   // scales what kills and blocks give
    Fixed PassiveChargeRate;  // each frame
    int MaxCharge = 0;        // so many points of kills and blocks are a full charge

    static constexpr auto Fields() {
        using T = AbilityChargeConfig;
        return FieldList(Field<&T::ActiveMultiplier>(), Field<&T::PassiveChargeRate>(), Field<&T::MaxCharge>());
    }
};

enum class UpgradeStep { Step_1, Step_2, Step_3, Step_4, Step_5, Step_6, Step_7, Step_8, Step_9 };

// The ratings that an animal's page shows.
struct OverviewStepConfig {
    UpgradeStep Speed = UpgradeStep::Step_1;
    UpgradeStep Mobility = UpgradeStep::Step_1;
    UpgradeStep Utility = UpgradeStep::Step_1;

    static constexpr auto Fields() {
        using T = OverviewStepConfig;
        return FieldList(Field<&T::Speed>(), Field<&T::Mobility>(), Field<&T::Utility>());
    }
};

struct AvatarConfig {
    int id = 0;
    std::string name;
    Qelm::AbilityChargeConfig AbilityChargeConfig;
    Qelm::ArsenalConfig ArsenalConfig;
    Qelm::OverviewStepConfig OverviewStepConfig;
    PlayerRunBehaviorConfig RunBehavior;
    PlayerClimbConfig ClimbConfig;
    PlayerJumpConfig JumpConfig;
    PlayerSlideConfig SlideConfig;
    PlayerTerrainDetectionConfig TerrainDetectionConfig;
    PlayerSlamConfig SlamConfig;
    PlayerVaultingConfig VaultingConfig;
    Vector2D SplatSpeed;              // losing more speed than this within one frame kills
    int64_t InvulnerabilityTime = 0;  // frames after a respawn

    static constexpr auto Fields() {
        using T = AvatarConfig;
        return FieldList(Field<&T::id>(), Field<&T::name>(), Field<&T::AbilityChargeConfig>(),
                         Field<&T::ArsenalConfig>(), Field<&T::OverviewStepConfig>(), Field<&T::RunBehavior>(),
                         Field<&T::ClimbConfig>(), Field<&T::JumpConfig>(), Field<&T::SlideConfig>(),
                         Field<&T::TerrainDetectionConfig>(), Field<&T::SlamConfig>(), Field<&T::VaultingConfig>(),
                         Field<&T::SplatSpeed>(), Field<&T::InvulnerabilityTime>());
    }
};

}  // namespace Vantrell::Qelm
