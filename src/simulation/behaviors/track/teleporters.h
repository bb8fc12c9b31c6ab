// Level objects that put runners and powerups somewhere else. One with a duration works only while it is active.
#pragma once

#include "simulation/behaviors/track/track_behavior.h"

namespace Vantrell::Qelm {

// Moves one entity a frame, the one whose contact came last. It arrives at rest.
class GameplayTeleportEntityBehavior : public TrackBehavior {
public:
    using TrackBehavior::TrackBehavior;

    void FixedUpdate(int offset, bool inRewind) override;

private:
    void OnTouch(Entity& other, const NOX::NOXCollider& otherCollider, int offset) override;
};

// Keeps the tutorial on one stretch of track: when the local runner touches it, the whole race moves back along X and
// nobody notices. The tutorial closes it with OnboardingForceStop.
class GameplayTeleportLoopEntityBehavior : public TrackBehavior {
public:
    using TrackBehavior::TrackBehavior;

    void FixedUpdate(int offset, bool inRewind) override;

private:
    void OnTouch(Entity& other, const NOX::NOXCollider& otherCollider, int offset) override;
};

}  // namespace Vantrell::Qelm
