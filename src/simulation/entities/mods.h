// What changes a runner's movement in this frame. Several sources multiply into the same mod, the movement behaviours
// read the product once, and the next frame starts from neutral again; so there is nothing to roll back.
#pragma once

#include <string>
#include <vector>

#include "engine/vectors.h"

namespace Vantrell::Qelm {

using NOX::Fixed;
using NOX::Vector2D;

class PowerupEntity;
class QelmSession;

class Mod {
public:
    explicit Mod(QelmSession& session) : _session(session) {}
    virtual ~Mod() = default;

    virtual void PreFixedUpdate(int /*offset*/) {}
    virtual void PostFixedUpdate(int /*offset*/) { _exclusion.clear(); }
    virtual std::string ToString() const = 0;

    bool IsActive(int currentFrame) const { return currentFrame - _lastActiveFrame < 3; }
    bool WasActive(int currentFrame, int howLongIsWas) const;
    void SetActiveThisFrame();

protected:
    // Of several powerups of one type, only the first one changes a quantity in a frame.
    bool IsExcluded(int checkId, const PowerupEntity* exclusiveCheck);

    QelmSession& _session;

private:
    struct ExclusionData {
        int type;
        int checkId;
        bool operator==(const ExclusionData&) const = default;
    };
    std::vector<ExclusionData> _exclusion;
    int _lastActiveFrame = 0;
};

class ClimbMod : public Mod {
public:
    using Mod::Mod;
    void PreFixedUpdate(int offset) override;
    std::string ToString() const override;

    Fixed ClimbMultiplier = NOX::FixedMath::One;
    Fixed LeapMultiplier = NOX::FixedMath::One;
};

// A mod that is a single factor.
class MultiplierMod : public Mod {
public:
    using Mod::Mod;
    void PreFixedUpdate(int offset) override;
    std::string ToString() const override;
    void Multiply(Fixed multiplier) { Multiplier = Multiplier * multiplier; }
    Fixed Apply(Fixed value) const { return value * Multiplier; }
    Vector2D Apply(Vector2D value) const { return value * Multiplier; }

    Fixed Multiplier = NOX::FixedMath::One;
};

class ExternalForceMultiplierMod : public MultiplierMod {
    using MultiplierMod::MultiplierMod;
};
class FrictionMod : public MultiplierMod {
    using MultiplierMod::MultiplierMod;
};
class SlowMod : public MultiplierMod {
    using MultiplierMod::MultiplierMod;
};

class JumpMod : public Mod {
public:
    using Mod::Mod;
    void PreFixedUpdate(int offset) override;
    std::string ToString() const override;

    Fixed NormalJumpMultiplier = NOX::FixedMath::One;
    Fixed DoubleJumpMultiplier = NOX::FixedMath::One;
};

// Factors are changes (0.2 makes it 1.2 times as much), those of _NonRelative the multiplier itself.
class SpeedMod : public Mod {
public:
    using Mod::Mod;
    void PreFixedUpdate(int offset) override;
    std::string ToString() const override;

    void MultiplyGearThresholds(const PowerupEntity* exclusiveCheck, Fixed factor);
    void MultiplyGearThresholds_NonRelative(Fixed factor);
    void MultiplyTopSpeed(const PowerupEntity* exclusiveCheck, Fixed factor);
    void MultiplyTopSpeed_NonRelative(Fixed factor);
    void MultiplyTopSpeedDownhill(Fixed factor);
    void MultiplySpeed(const PowerupEntity* exclusiveCheck, Fixed factor);
    void MultiplyAcceleration(Fixed factor);
    void MultiplyAcceleration_NonRelative(Fixed factor);
    void SetAcceleration(Fixed accelerationMultiplier);
    void AddVelocityBoost(const PowerupEntity* exclusiveCheck, Vector2D boost);

    // 0 until the first frame.
    Fixed AccelerationMultiplier;
    Fixed GearMultiplier;
    Fixed TopSpeedMultiplier;
    Fixed TopSpeedDownhillMultiplier;
    Fixed SpeedMultiplier;
    Vector2D VelocityBoost;

private:
    void Scale(Fixed& multiplier, Fixed by);
};

// The speed at which a runner splats. The splat behaviour puts the animal's own one in first.
class SplatMod : public Mod {
public:
    using Mod::Mod;
    std::string ToString() const override;
    void SetOverride(Vector2D splatSpeedOverride);  // the lower speed of each axis counts

    Vector2D SplatSpeedOverride;
};

}  // namespace Vantrell::Qelm
