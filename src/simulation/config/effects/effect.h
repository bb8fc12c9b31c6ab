// The kinds of status effects by number, as configuration files name them. A new one goes to the end.
#pragma once

namespace Vantrell::Qelm {

enum class Effect {
    None,
    CriticalMoment,
    FixedVelocity,
    Invulnerability,
    AdditiveVelocity,
    SpeedBurst,
    SpeedBoost,
    AccelerationMultiplier,
    Stealth,
    SplatModifier,
    ForceMultiplier,
    Slow,
    TopSpeedMultiplier,
    BlockInput,
    SetIdle,
    JumpMultiplier,
    VelocityModifier,
    SlowModifier,
    TopSpeedDownhillModifier,
    FrictionModifier,
    Immortality,
    Freeze,
    SpeedModifier
};

}  // namespace Vantrell::Qelm
