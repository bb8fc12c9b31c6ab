// The kinds of status effects, each with its parameters; behaviors/status/effect_hooks.cpp says what they do.
// One record serves every runner of every race, so what an effect remembers lies in the runner's snapshot.
// Members called a percentage are fractions all the same: 1.0 is 100 %.
#pragma once

#include "simulation/config/effects/effect.h"
#include "simulation/config/powerups/aim_config.h"

namespace Vantrell::Qelm::EffectKinds {

using NOX::Fixed;
using NOX::Vector2D;
using NOX::FixedMath::One;

// Of a kind without duplicates, a runner has one effect at a time: a newer one ends the older, whatever their ids.
template <Effect Kind, bool Duplicates = false>
struct StatusEffect {
    static constexpr Effect Code = Kind;
    static constexpr bool AllowDuplicates = Duplicates;
    static constexpr auto Fields() { return FieldList(); }
};

// A strength that can grow or fade.
struct DurationEffect {
    enum class Mode { None, IncreaseOverTime, DecreaseOverTime };

    Mode OverTime = Mode::None;
    int DecreaseDelay = 0;     // frames at full strength before it fades
    int OverTimeDuration = 0;  // frames between neutral and full strength

    Fixed Get(Fixed value, Fixed neutral, int framesActive) const;

    static constexpr auto Fields() {
        return FieldList(Field<&DurationEffect::OverTime>(), Field<&DurationEffect::DecreaseDelay>(),
                         Field<&DurationEffect::OverTimeDuration>());
    }
};

constexpr auto DeclaredNames(DurationEffect::Mode) {
    using enum DurationEffect::Mode;
    return std::array{std::pair{None, "None"}, std::pair{IncreaseOverTime, "IncreaseOverTime"},
                      std::pair{DecreaseOverTime, "DecreaseOverTime"}};
}

// Kinds without parameters.
using BlockInput = StatusEffect<Effect::BlockInput>;
using CriticalMoment = StatusEffect<Effect::CriticalMoment>;  // hangs still in the air
using Freeze = StatusEffect<Effect::Freeze>;                  // idle, without input and immortal
using Immortality = StatusEffect<Effect::Immortality>;
using Invulnerability = StatusEffect<Effect::Invulnerability>;  // a shield
using SetIdle = StatusEffect<Effect::SetIdle>;                  // neither runs nor brakes
using Stealth = StatusEffect<Effect::Stealth>;

// Kinds that multiply one of the runner's mods.
template <Effect Kind>
struct ModFactor : StatusEffect<Kind, true> {
    Fixed Modifier = One;
    static constexpr auto Fields() { return FieldList(Field<&ModFactor::Modifier>()); }
};
using FrictionModifier = ModFactor<Effect::FrictionModifier>;
using JumpModifier = ModFactor<Effect::JumpMultiplier>;
using SlowModifier = ModFactor<Effect::SlowModifier>;

struct ForceMultiplier : StatusEffect<Effect::ForceMultiplier, true> {
    Fixed Percentage;
    static constexpr auto Fields() { return FieldList(Field<&ForceMultiplier::Percentage>()); }
};

struct SplatModifier : StatusEffect<Effect::SplatModifier, true> {
    Vector2D SplatSpeed;
    static constexpr auto Fields() { return FieldList(Field<&SplatModifier::SplatSpeed>()); }
};

// Kinds that change how fast a runner runs.
struct AccelerationMultiplier : StatusEffect<Effect::AccelerationMultiplier>, DurationEffect {
    Fixed AccelerationIncreasePercentage;
    static constexpr auto Fields() {
        return FieldList(Field<&AccelerationMultiplier::AccelerationIncreasePercentage>(), DurationEffect::Fields());
    }
};

struct TopSpeedMultiplier : StatusEffect<Effect::TopSpeedMultiplier>, DurationEffect {
    Fixed TopSpeedIncreasePercentage;
    static constexpr auto Fields() {
        return FieldList(Field<&TopSpeedMultiplier::TopSpeedIncreasePercentage>(), DurationEffect::Fields());
    }
};

struct TopSpeedDownhillModifier : StatusEffect<Effect::TopSpeedDownhillModifier>, DurationEffect {
    Fixed Modifier;  // the increase
    static constexpr auto Fields() {
        return FieldList(Field<&TopSpeedDownhillModifier::Modifier>(), DurationEffect::Fields());
    }
};

struct SpeedModifier : StatusEffect<Effect::SpeedModifier>, DurationEffect {
    Fixed Modifier = One;  // the factor
    static constexpr auto Fields() { return FieldList(DurationEffect::Fields(), Field<&SpeedModifier::Modifier>()); }
};

struct SpeedBoost : StatusEffect<Effect::SpeedBoost> {
    static constexpr Fixed AccelerationMultiplier = NOX::FixedMath::Create(3, 2);
    static constexpr Fixed AddedSpeedOverMaxSpeed = NOX::FixedMath::Create(5);
    static constexpr Fixed SpeedRatio = NOX::FixedMath::Create(1, 100);

    Fixed SpeedBoostValue;     // as authored: 20 is a fifth faster
    Fixed TopSpeedMultiplier;  // what the race reads

    void FillDerivedFields() { TopSpeedMultiplier = SpeedBoostValue * SpeedRatio; }

    static constexpr auto Fields() {
        return FieldList(Field<&SpeedBoost::SpeedBoostValue>(), Field<&SpeedBoost::TopSpeedMultiplier>());
    }
};

struct Slow : StatusEffect<Effect::Slow> {
    Fixed SlowValue;  // as authored: 1.0 stops a runner
    // What the race reads: the share that is taken away of each.
    Fixed AccelerationPercentage;
    Fixed ClimbLeapPercentage;
    Fixed ClimbPercentage;
    Fixed InitialXVelocityMultiplier;
    Fixed TopSpeedPercentage;

    void FillDerivedFields();

    static constexpr auto Fields() {
        return FieldList(Field<&Slow::SlowValue>(), Field<&Slow::AccelerationPercentage>(),
                         Field<&Slow::ClimbLeapPercentage>(), Field<&Slow::ClimbPercentage>(),
                         Field<&Slow::InitialXVelocityMultiplier>(), Field<&Slow::TopSpeedPercentage>());
    }
};

// Kinds that take hold of the velocity.
struct AdditiveVelocity : StatusEffect<Effect::AdditiveVelocity> {
    Vector2D Direction;
    Fixed Speed;                // gained in a second
    bool Accumulative = false;  // the gain grows with every frame
    static constexpr auto Fields() {
        return FieldList(Field<&AdditiveVelocity::Direction>(), Field<&AdditiveVelocity::Speed>(),
                         Field<&AdditiveVelocity::Accumulative>());
    }
};

struct FixedVelocity : StatusEffect<Effect::FixedVelocity> {
    Qelm::Direction Direction;
    Fixed Velocity;
    Fixed VelocityRetentionPercentage;  // what stays when it ends
    static constexpr auto Fields() {
        return FieldList(Field<&FixedVelocity::Direction>(), Field<&FixedVelocity::Velocity>(),
                         Field<&FixedVelocity::VelocityRetentionPercentage>());
    }
};

struct SpeedBurst : StatusEffect<Effect::SpeedBurst> {
    Qelm::Direction Direction;
    Fixed AddedSpeed;
    Fixed MinimumSpeed;
    static constexpr auto Fields() {
        return FieldList(Field<&SpeedBurst::Direction>(), Field<&SpeedBurst::AddedSpeed>(),
                         Field<&SpeedBurst::MinimumSpeed>());
    }
};

// A factor for each frame, by axis and by the sign of the velocity on it.
struct VelocityModifier : StatusEffect<Effect::VelocityModifier, true> {
    Fixed XNeg = One, XPos = One, YNeg = One, YPos = One;
    static constexpr auto Fields() {
        return FieldList(Field<&VelocityModifier::XNeg>(), Field<&VelocityModifier::XPos>(),
                         Field<&VelocityModifier::YNeg>(), Field<&VelocityModifier::YPos>());
    }
};

}  // namespace Vantrell::Qelm::EffectKinds
