// Level objects that kill runners and powerups. A runner comes back at the object's respawn point.
#pragma once

#include "simulation/behaviors/track/track_behavior.h"

namespace Vantrell::Qelm {

// Kills from its activation on, for its duration; so it is harmless until something sets it off.
class GameplayKillEntityBehavior : public TrackBehavior {
public:
    using TrackBehavior::TrackBehavior;

    void FixedUpdate(int offset, bool inRewind) override;

private:
    void OnTouch(Entity& other, const NOX::NOXCollider& otherCollider, int offset) override;
};

// Kills what is inside in the one frame in which another level object, its crusher, reaches it.
class GameplayCrushEntityBehavior : public TrackBehavior {
public:
    using TrackBehavior::TrackBehavior;

    void SetupBehavior(int offset) override;
    void FixedUpdate(int offset, bool inRewind) override;

private:
    void OnTouch(Entity& other, const NOX::NOXCollider& /*otherCollider*/, int /*offset*/) override {
        NoteTouch(other);
    }
    void Crush(Entity& victim, int offset);

    const GameplayEntity* _crusher = nullptr;  // without one it never crushes
};

}  // namespace Vantrell::Qelm
