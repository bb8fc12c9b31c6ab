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
        return FieldList(
            Field("VeryLowSpeed", &T::VeryLowSpeed), Field("LowSpeed", &T::LowSpeed),
            Field("MediumSpeed", &T::MediumSpeed), Field("HighSpeed", &T::HighSpeed), Field("MaxSpeed", &T::MaxSpeed),
            Field("MaxSpeedDownHill", &T::MaxSpeedDownHill), Field("StartVelocityPercent", &T::StartVelocityPercent),
            Field("MaxFallSpeed", &T::MaxFallSpeed), Field("AccelerationVeryLowSpeed", &T::AccelerationVeryLowSpeed),
            Field("AccelerationLowSpeed", &T::AccelerationLowSpeed),
            Field("AccelerationMediumSpeed", &T::AccelerationMediumSpeed),
            Field("AccelerationHighSpeed", &T::AccelerationHighSpeed),
            Field("AccelerationVeryHighSpeed", &T::AccelerationVeryHighSpeed), Field("DashPenalty", &T::DashPenalty),
            Field("BrakeAmount", &T::BrakeAmount), Field("BrakeAmountDownHill", &T::BrakeAmountDownHill));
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
            return FieldList(Field("Force", &T::Force), Field("Height", &T::Height),
                             Field("GravityMultiplier", &T::GravityMultiplier),
                             Field("SpeedPenalty", &T::SpeedPenalty));
        }
    };

    // For a few frames after running over an edge, a runner may still jump as from the ground.
    struct CoyoteTimeConfig {
        int Frames = 0;
        Fixed VelocityThreshold;  // not for a runner that rises faster

        static constexpr auto Fields() {
            return FieldList(Field("Frames", &CoyoteTimeConfig::Frames),
                             Field("VelocityThreshold", &CoyoteTimeConfig::VelocityThreshold));
        }
    };

    JumpConfig NormalJump;
    JumpConfig DoubleJump;
    CoyoteTimeConfig CoyoteTime;

    static constexpr auto Fields() {
        using T = PlayerJumpConfig;
        return FieldList(Field("NormalJump", &T::NormalJump), Field("DoubleJump", &T::DoubleJump),
                         Field("CoyoteTime", &T::CoyoteTime));
    }
};

struct PlayerClimbConfig {
    struct ClimbingConfig {
        Fixed Force;

        static constexpr auto Fields() { return FieldList(Field("Force", &ClimbingConfig::Force)); }
    };

    struct LatchingConfig {
        int Duration = 0;         // frames until the runner starts to slide down
        int LeapResetTimer = 0;   // frames of hanging after which it may leap again
        Fixed VelocityThreshold;  // a runner that rises faster does not latch

        static constexpr auto Fields() {
            using T = LatchingConfig;
            return FieldList(Field("Duration", &T::Duration), Field("LeapResetTimer", &T::LeapResetTimer),
                             Field("VelocityThreshold", &T::VelocityThreshold));
        }
    };

    struct LeapingConfig {
        Fixed Force;

        static constexpr auto Fields() { return FieldList(Field("Force", &LeapingConfig::Force)); }
    };

    struct SlidingConfig {
        Fixed GravityMultiplier;

        static constexpr auto Fields() {
            return FieldList(Field("GravityMultiplier", &SlidingConfig::GravityMultiplier));
        }
    };

    ClimbingConfig Climb;
    LatchingConfig Latch;
    LeapingConfig Leap;
    SlidingConfig Slide;

    static constexpr auto Fields() {
        using T = PlayerClimbConfig;
        return FieldList(Field("Climb", &T::Climb), Field("Latch", &T::Latch), Field("Leap", &T::Leap),
                         Field("Slide", &T::Slide));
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
        return FieldList(Field("AdjustmentPerFrame", &T::AdjustmentPerFrame),
                         Field("HeightTolerance", &T::HeightTolerance), Field("VaultId", &T::VaultId),
                         Field("VaultSpawnDelay", &T::VaultSpawnDelay),
                         Field("VelocityIgnoreThreshold", &T::VelocityIgnoreThreshold));
    }
};

struct PlayerSlamConfig {
    int ActionId = 0;  // the powerup that carries the slam out; none below 1
    Fixed CameraTrauma;

    static constexpr auto Fields() {
        return FieldList(Field("ActionId", &PlayerSlamConfig::ActionId),
                         Field("CameraTrauma", &PlayerSlamConfig::CameraTrauma));
    }
};

struct PlayerSlideConfig {
    int ActionId = 0;        // the powerup that carries the slide out
    int StatusEffectId = 0;  // the runner slides while it has this effect
    int JumpModifierId = 0;  // and may jump higher out of the slide while it has this one

    static constexpr auto Fields() {
        using T = PlayerSlideConfig;
        return FieldList(Field("ActionId", &T::ActionId), Field("StatusEffectId", &T::StatusEffectId),
                         Field("JumpModifierId", &T::JumpModifierId));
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
        return FieldList(Field("Ability", &ArsenalConfig::Ability), Field("Passive", &ArsenalConfig::Passive));
    }
};

// A charge of 1.0 pays for one use of the ability.
struct AbilityChargeConfig {
    Fixed ActiveMultiplier;   // scales what kills and blocks give
    Fixed PassiveChargeRate;  // each frame
    int MaxCharge = 0;        // so many points of kills and blocks are a full charge

    static constexpr auto Fields() {
        using T = AbilityChargeConfig;
        return FieldList(Field("ActiveMultiplier", &T::ActiveMultiplier),
                         Field("PassiveChargeRate", &T::PassiveChargeRate), Field("MaxCharge", &T::MaxCharge));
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
        return FieldList(Field("Speed", &T::Speed), Field("Mobility", &T::Mobility), Field("Utility", &T::Utility));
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
        return FieldList(Field("id", &T::id), Field("name", &T::name),
                         Field("AbilityChargeConfig", &T::AbilityChargeConfig),
                         Field("ArsenalConfig", &T::ArsenalConfig), Field("OverviewStepConfig", &T::OverviewStepConfig),
                         Field("RunBehavior", &T::RunBehavior), Field("ClimbConfig", &T::ClimbConfig),
                         Field("JumpConfig", &T::JumpConfig), Field("SlideConfig", &T::SlideConfig),
                         Field("TerrainDetectionConfig", &T::TerrainDetectionConfig),
                         Field("SlamConfig", &T::SlamConfig), Field("VaultingConfig", &T::VaultingConfig),
                         Field("SplatSpeed", &T::SplatSpeed), Field("InvulnerabilityTime", &T::InvulnerabilityTime));
    }
};

}  // namespace Vantrell::Qelm
