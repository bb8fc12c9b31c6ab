// Ground that doesn't stay: platforms that travel along a path, and platforms that crumble under a runner. Place and
// phase of both follow from the snapshot and the frame number alone.
#pragma once

#include "simulation/behaviors/track/track_behavior.h"

namespace Vantrell::Qelm {

// Once activated it travels from point IndexA to point IndexB; ActivateFrame is when the current leg starts. It is put
// from place to place and never has a velocity.
class GameplayMovementEntityBehavior : public TrackBehavior {
public:
    explicit GameplayMovementEntityBehavior(GameplayEntity& object);

    void SetupBehavior(int offset) override;
    void FixedUpdate(int offset, bool inRewind) override;

private:
    void Arrive(GameplayState& state);
    void ShakeCamerasNear(Vector2D place, int offset);

    const std::vector<MovementPoint>& _path;
};

// After a touch it fades out, is gone for a while and fades in again, but not while anything is inside.
class GameplayFadeAwayEntityBehavior : public TrackBehavior {
public:
    using TrackBehavior::TrackBehavior;

    void FixedUpdate(int offset, bool inRewind) override;
    void Rewind(int frameBeforeRewind, int framesBack) override;
    void OnServerState(const EntityState& received, int frame, int offset) override;

private:
    void OnTouch(Entity& other, const NOX::NOXCollider& otherCollider, int offset) override;
    GameplayEntity::Fading GetFading(const GameplayState& state, int frame) const;
    bool ShouldInstaBreak(int offset) const;
    void SetAllPhysicalCollidersActive(bool isEnabled);
};

}  // namespace Vantrell::Qelm
