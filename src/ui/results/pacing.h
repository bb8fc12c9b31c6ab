// What the sequences of the results wait with. A condition, where one is given, ends the wait early.
#pragma once

#include <functional>

#include "platform/frame/routine.h"
#include "platform/objects/scene_object.h"

namespace Vantrell::Game {

// A component with an animation of its own, for which a sequence waits once it has revealed its object or a child.
class ISequenceable {
public:
    virtual ~ISequenceable() = default;
    virtual bool SequenceFinished() const = 0;  // also with nothing to animate
};

Routine WaitForSequenceOf(Ref<SceneObject> element, std::function<bool()> isCutShort = {});
Routine WaitAtMost(float seconds, std::function<bool()> isCutShort);

// Shows `from` at once, a number on the way in each frame, and `to` in the end.
Routine CountOverTime(int from, int to, float seconds, std::function<void(int)> show,
                      std::function<bool()> isCutShort = {});

}  // namespace Vantrell::Game
