// Where a controller's layers stand, and what its parameters say. It knows nothing of objects, and can be copied.
#pragma once

#include <span>

#include "platform/animation/animation_controller.h"

namespace Vantrell {

class StateMachine {
public:
    struct Playing {
        const ControllerState* State = nullptr;
        double Time = 0, TimeBefore = 0;  // normalised: 1 is the end of the first round
        float Fade = 0, SinceEntry = 0;   // seconds

        float GetPresence() const { return SinceEntry < Fade ? SinceEntry / Fade : 1; }
    };
    // A transition may interrupt another, so several states can be fading in over the first. The newest one decides
    // what comes next.
    struct Layer {
        float Weight = 1;
        std::vector<Playing> States{};
    };
    // For each clip of the controller the motion that is played.
    using Motions = std::span<const Motion* const>;

    explicit StateMachine(const AnimationController& controller);

    std::vector<float> Values;  // of the parameters
    std::vector<Layer> Layers;

    void Restart();  // all but the weights
    // Takes the transitions that are due, then lets the time pass. Appends the calls that the clips make on the way.
    void Step(float seconds, Motions motions, std::vector<Motion::Call>& calls);

    float GetShare(const ControllerState& state, size_t ingredient) const;           // not yet scaled to a sum of 1
    const Motion* FindLeading(const ControllerState& state, Motions motions) const;  // null in an empty state
    float GetLength(const ControllerState& state, Motions motions) const;

private:
    const ControllerTransition* FindDue(const ControllerLayer& layer, const Playing& playing, bool loops) const;
    bool IsTrigger(const ControllerTransition::Condition& condition) const;
    void Advance(Playing& playing, float seconds, Motions motions) const;

    const AnimationController* _controller;
    std::vector<int> _usedTriggers;
};

}  // namespace Vantrell
