// Speed pads, jellies and mushrooms: each sets or adds to the velocity of the runners and powerups that touch it, once
// for each contact. They differ in their numbers and in the event that they raise.
#pragma once

#include "simulation/behaviors/track/track_behavior.h"

namespace Vantrell::Qelm {

class GameplaySpeedBoostEntityBehavior : public TrackBehavior {
public:
    using TrackBehavior::TrackBehavior;

    void FixedUpdate(int offset, bool inRewind) override;

private:
    void OnTouch(Entity& other, const NOX::NOXCollider& otherCollider, int offset) override;
    bool IsStillOnPad(int entityId, int offset) const;
    void ApplySpeedBoost(int offset, Entity& entity);
    Vector2D GetBoostedVelocity(Vector2D velocity, bool slam) const;
    Vector2D GetWithAdditiveSpeedBoost(Vector2D velocity) const;
    void TakeOverVelocity(PlayerState& state) const;
    GameplayEvents GetEventFlag() const;
};

}  // namespace Vantrell::Qelm
