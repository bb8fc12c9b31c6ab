// Level objects that runners set off, and that in turn activate the objects which they name. An object that is active
// already stays as it is, so setting it off again only matters once it has come to rest.
#pragma once

#include <vector>

#include "simulation/behaviors/track/track_behavior.h"

namespace Vantrell::Qelm {

class SwitchBehavior : public TrackBehavior {
public:
    explicit SwitchBehavior(GameplayEntity& object);

protected:
    void Fire(int offset, AnimationData::Data& animation);  // in the name of those who touch it

private:
    std::vector<int> _toucherIds;  // scratch
};

// Its ETriggerType says which touches count. GameplayState::Excluded remembers who has set it off.
class GameplayTriggerEntityBehavior : public SwitchBehavior {
public:
    using SwitchBehavior::SwitchBehavior;

    void FixedUpdate(int offset, bool inRewind) override;

private:
    void OnTouch(Entity& other, const NOX::NOXCollider& otherCollider, int offset) override;
    void FireOncePerDuration(GameplayState& state, int offset);
    void Toggle(GameplayState& state, int offset);
    void FireWhenTouched(GameplayState& state, int offset);
    void IgnoreExcluded(const GameplayState& state);
    void ExcludeTouchers(GameplayState& state) const;
};

// Set off by a runner that comes down on it in a slam.
class GameplaySlamEntityBehavior : public SwitchBehavior {
public:
    using SwitchBehavior::SwitchBehavior;

    void FixedUpdate(int offset, bool inRewind) override;

private:
    void OnTouch(Entity& other, const NOX::NOXCollider& otherCollider, int offset) override;
};

}  // namespace Vantrell::Qelm
