// Most powerups act on targets: entity ids in their snapshot, chosen anew in every frame. The behaviours that choose
// stand before those that kill, push or slow in a type's list, so both happen in one main pass.
#pragma once

#include "simulation/behaviors/powerups/powerup_rule.h"

namespace Vantrell::Qelm {

namespace TargetEntityBehavior {

// Also when it is listed already. A runner is marked as targeted for three frames, which warns a bot.
void AddTarget(PowerupEntity& powerup, Entity& target, int offset);
// None for an entity that is no powerup.
std::span<const int> GetTargets(const Entity& entity, int offset);

}  // namespace TargetEntityBehavior

// The entities that a powerup has touched in this frame, each once, in the order of their first contact.
class TouchList {
public:
    TouchList() { _touched.reserve(16); }
    void Clear() { _touched.clear(); }
    void Add(Entity* entity);  // null is passed over
    auto begin() const { return _touched.begin(); }
    auto end() const { return _touched.end(); }

private:
    std::vector<Entity*> _touched;
};

// Everybody, the leader, what it touches or what a ray meets. Raises OnTarget in every frame with a target.
class TargetBehavior final : public PowerupRule<TargetConfig> {
public:
    TargetBehavior(PowerupEntity& powerup, QelmSession& session, const TargetConfig& config);

    void SetupBehavior(int offset) override;
    void PreFixedUpdate(int offset, bool inRewind, Fixed physicsStep, const QelmConfig& config) override;
    void OnCollision(int offset, NOX::NOXCollider& myCollider, NOX::NOXCollider& otherCollider,
                     std::span<const Vector2D, 2> contacts, int contactCount, Vector2D normal) override;
    void FixedUpdate(int offset, bool inRewind) override;

private:
    bool FreezePreviousLeadingTarget(int offset);
    void ExpireCooldowns(int offset);
    void Target(int offset);
    void TargetAllValid(int offset);
    void TargetInDirection(int offset);
    void ApplyCooldowns(int offset);

    bool TryTarget(Entity* entity, int offset);
    bool CanTargetEntity(Entity& entity, int offset) const;
    bool IsTargetBehind(const Entity& entity, int offset) const;

    TouchList _touching;
    int _previousLeadingTarget = 0;  // from the snapshot, at the start of the frame
};

// What it touches, without cooldowns and without an event.
class TargetTouchingBehavior final : public PowerupRule<TargetTouchingConfig> {
public:
    using PowerupRule::PowerupRule;

    void PreFixedUpdate(int offset, bool inRewind, Fixed physicsStep, const QelmConfig& config) override;
    void OnCollision(int offset, NOX::NOXCollider& myCollider, NOX::NOXCollider& otherCollider,
                     std::span<const Vector2D, 2> contacts, int contactCount, Vector2D normal) override;
    void FixedUpdate(int offset, bool inRewind) override;

private:
    TouchList _touching;
};

// Thins out the targets that another behaviour has chosen. One that stays passes in the frame in which its cooldown
// ends and in the next, which begins the new one.
struct TargetCooldownBehavior final : PowerupRule<TargetCooldownConfig> {
    using PowerupRule::PowerupRule;
    void FixedUpdate(int offset, bool inRewind) override;
};

// In every frame after the delay, so a runner who survives one hit is tried again.
struct KillTargetsBehavior final : PowerupRule<KillTargetsConfig> {
    using PowerupRule::PowerupRule;
    void FixedUpdate(int offset, bool inRewind) override;
};

// Counts the frames in a row in which any runner has touched one collider, and kills whoever touches it at NumFrames.
class KillPlayerOnCountedTouchEntityBehavior final : public PowerupRule<KillPlayerOnCountedTouchEntityConfig> {
public:
    using PowerupRule::PowerupRule;

    void PreFixedUpdate(int offset, bool inRewind, Fixed physicsStep, const QelmConfig& config) override;
    void OnCollision(int offset, NOX::NOXCollider& myCollider, NOX::NOXCollider& otherCollider,
                     std::span<const Vector2D, 2> contacts, int contactCount, Vector2D normal) override;
    void FixedUpdate(int offset, bool inRewind) override;

private:
    TouchList _touchedPlayers;
};

}  // namespace Vantrell::Qelm
