// A powerup box never goes away. It gives each runner a limited number of powerups in a race, and one for each touch.
#pragma once

#include <vector>

#include "simulation/behaviors/behavior.h"

namespace Vantrell::Qelm {

class PowerupAnimationData;
class PowerupBoxState;

class GiveInventoryEntityBehavior : public EntityBehavior {
public:
    GiveInventoryEntityBehavior(Entity& entity, QelmSession& session, PowerupAnimationData& animator, int maxGives);

    void PreFixedUpdate(int offset, bool inRewind, Fixed physicsStep, const QelmConfig& config) override;
    void OnCollision(int offset, NOX::NOXCollider& myCollider, NOX::NOXCollider& otherCollider,
                     std::span<const Vector2D, 2> contacts, int contactCount, Vector2D normal) override;
    void FixedUpdate(int offset, bool inRewind) override;

private:
    void Offer(PlayerEntity& player, PowerupBoxState& state, int offset);
    void ForgetWhoHasLeft(std::vector<int>& served) const;

    PowerupAnimationData& _animator;  // tells of the local runner only
    const int _maxGives;
    std::vector<PlayerEntity*> _playersTouchingThisFrame;  // once for each contact
};

}  // namespace Vantrell::Qelm
