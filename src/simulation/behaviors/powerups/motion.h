// How a powerup places, turns and drives itself, and what it makes of the terrain that it touches.
// All of it happens in the snapshot, in the main pass; the body follows at the end of the frame.
#pragma once

#include "simulation/behaviors/powerups/powerup_rule.h"

namespace Vantrell::Qelm {

struct FollowOwnerEntityBehavior final : PowerupRule<FollowOwnerEntityConfig> {
    using PowerupRule::PowerupRule;
    void FixedUpdate(int offset, bool inRewind) override;
};

class FollowTargetEntityBehavior final : public PowerupRule<FollowTargetEntityConfig> {
public:
    using PowerupRule::PowerupRule;
    void FixedUpdate(int offset, bool inRewind) override;

private:
    Vector2D GetFallbackPosition(int offset) const;
};

struct ClampToFinishLineBehavior final : PowerupRule<ClampToFinishLineConfig> {
    using PowerupRule::PowerupRule;
    void FixedUpdate(int offset, bool inRewind) override;
};

struct AlignWithOwnerVelocityBehavior final : PowerupRule<AlignWithOwnerVelocityConfig> {
    using PowerupRule::PowerupRule;
    void FixedUpdate(int offset, bool inRewind) override;
};

// At once in its first frame, later by steps, which never take the way across the half turn.
struct RotateToDirectionBehavior final : PowerupRule<RotateToDirectionConfig> {
    using PowerupRule::PowerupRule;
    void FixedUpdate(int offset, bool inRewind) override;
};

struct PhysicsBodyDragBehavior final : PowerupRule<PhysicsBodyDragConfig> {
    using PowerupRule::PowerupRule;
    void FixedUpdate(int offset, bool inRewind) override;
};

// For rules that ask whether the powerup has touched terrain in this frame, with any of its colliders.
template <class Config>
class GroundedRule : public PowerupRule<Config> {
public:
    using PowerupRule<Config>::PowerupRule;

    void PreFixedUpdate(int, bool, Fixed, const QelmConfig&) override { _grounded = false; }
    void OnCollision(int, NOX::NOXCollider&, NOX::NOXCollider& otherCollider, std::span<const Vector2D, 2>, int,
                     Vector2D) override {
        if (otherCollider.CachedBody->GetEntityType() == EntityType::Terrain) _grounded = true;
    }

protected:
    bool _grounded = false;
};

// Keeps the way that the body is going; one at rest starts toward the finish.
struct PhysicsBodyMotorBehavior final : GroundedRule<PhysicsBodyMotorConfig> {
    using GroundedRule::GroundedRule;
    void FixedUpdate(int offset, bool inRewind) override;
};

// A trap that lies on its side hops and turns back.
struct PowerupFlipSelfEntityBehavior final : GroundedRule<PowerupFlipSelfEntityConfig> {
    using GroundedRule::GroundedRule;
    void FixedUpdate(int offset, bool inRewind) override;
};

// Raises TerrainContact with the sides that were touched; with None when no side fits.
class DetectTerrainBehavior final : public PowerupRule<DetectTerrainConfig> {
public:
    using PowerupRule::PowerupRule;

    void PreFixedUpdate(int offset, bool inRewind, Fixed physicsStep, const QelmConfig& config) override;
    void OnCollision(int offset, NOX::NOXCollider& myCollider, NOX::NOXCollider& otherCollider,
                     std::span<const Vector2D, 2> contacts, int contactCount, Vector2D normal) override;
    void FixedUpdate(int offset, bool inRewind) override;

private:
    void HandleContact(NaiveCollisionState& sides, Vector2D toContact) const;

    bool _anyTerrainContact = false;
};

}  // namespace Vantrell::Qelm
