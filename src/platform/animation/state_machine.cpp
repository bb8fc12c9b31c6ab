/*
 * Moves each layer of a controller from state to state and reports the calls made on the way. Step
 * takes at most one due transition per layer, puts its target on the end of that layer's list,
 * lets time pass for the whole list, and then drops what a fully faded-in state hides. The last
 * entry is thus the newest, and the list never runs empty. Layers match the controller's layers by
 * index, and the controller is only pointed to, so it must outlive the machine and its copies.
 */
#include "platform/animation/state_machine.h"

#include <algorithm>
#include <cmath>

namespace Vantrell {

namespace {

// Checked before a new state is added, so a layer can hold one more than this.
constexpr size_t mostFadingStates = 4;

// A loop passes its exit time once in each round.
bool HasReached(const StateMachine::Playing& playing, float exitTime, bool loops) {
    // For a loop with exit time 0.9, going from 1.8 to 1.95 passes it: the floors of 0.9 and 1.05
    // are 0 and 1. Going on to 2.1 doesn't, as both floors are then 1. Without a loop it stays
    // reached.
    if (playing.Time < exitTime) return false;
    return !loops || std::floor(playing.Time - exitTime) > std::floor(playing.TimeBefore - exitTime);
}

void CollectCalls(const Motion& motion, double from, double to, std::vector<Motion::Call>& calls) {
    for (const Motion::Call& call : motion.Calls) {
        double time = call.Time / motion.Length;
        // Moves the call to the first round that isn't over for it: one at 0.25 with from at 2.5
        // lands on 3.25. A step longer than a round therefore still makes each call once.
        if (motion.Loops) time += std::max(0.0, std::ceil(from - time));
        // The end is left out, so a call on the border of two steps is made by the later one only.
        if (time >= from && time < to) calls.push_back(call);
    }
}

}  // namespace

StateMachine::StateMachine(const AnimationController& controller) : _controller(&controller) {
    for (const ControllerLayer& layer : controller.Layers) Layers.push_back({layer.Weight});
    Restart();
}

void StateMachine::Restart() {
    Values.clear();
    for (const ControllerParameter& parameter : _controller->Parameters) Values.push_back(parameter.Default);
    // The first state of a layer is where it begins, so each layer needs one. Without a fade it is
    // fully present at once.
    for (size_t i = 0; i < Layers.size(); ++i) Layers[i].States = {{&_controller->Layers[i].States.front()}};
}

void StateMachine::Step(float seconds, Motions motions, std::vector<Motion::Call>& calls) {
    for (size_t i = 0; i < Layers.size(); ++i) {
        const ControllerLayer& layer = _controller->Layers[i];
        std::vector<Playing>& states = Layers[i].States;
        const Motion* leading = FindLeading(*states.back().State, motions);
        if (const ControllerTransition* due = FindDue(layer, states.back(), leading && leading->Loops)) {
            for (const auto& condition : due->Conditions) {
                if (IsTrigger(condition)) _usedTriggers.push_back(condition.Parameter);
            }
            if (states.size() > mostFadingStates) states.erase(states.begin());
            states.push_back({.State = &layer.States[due->To], .Fade = due->Fade});
            // The newest state has changed, and the calls below must come from its motion.
            leading = FindLeading(layer.States[due->To], motions);
        }
        for (Playing& playing : states) Advance(playing, seconds, motions);
        if (leading && Layers[i].Weight > 0)
            CollectCalls(*leading, states.back().TimeBefore, states.back().Time, calls);

        // Looks from the newest state back. The oldest is left out of the search, so when nothing
        // is found the result points at it and nothing is erased.
        const auto whole = std::find_if(states.rbegin(), states.rend() - 1,
                                        [](const Playing& playing) { return playing.GetPresence() == 1; });
        states.erase(states.begin(), whole.base() - 1);
    }
    // Only now, so that one trigger can move several layers.
    for (const int trigger : _usedTriggers) Values[trigger] = 0;
    _usedTriggers.clear();
}

// A condition that also holds at 0 asks for an unset trigger, so it doesn't use the trigger up.
bool StateMachine::IsTrigger(const ControllerTransition::Condition& condition) const {
    return _controller->Parameters[condition.Parameter].Type == ParameterType::Trigger && !condition.HoldsFor(0);
}

const ControllerTransition* StateMachine::FindDue(const ControllerLayer& layer, const Playing& playing,
                                                  bool loops) const {
    const auto isDue = [&](const ControllerTransition& transition) {
        return std::ranges::all_of(
                   transition.Conditions,
                   [&](const auto& condition) { return condition.HoldsFor(Values[condition.Parameter]); }) &&
               (!transition.ExitTime || HasReached(playing, *transition.ExitTime, loops));
    };
    // These go before the state's own transitions, and the first due one wins.
    for (const ControllerTransition& transition : layer.FromAny) {
        if (!isDue(transition)) continue;
        if (&layer.States[transition.To] != playing.State) return &transition;
        // Only a trigger may start the current state afresh; a lasting condition would restart it
        // at each step.
        if (std::ranges::any_of(transition.Conditions, [&](const auto& it) { return IsTrigger(it); }))
            return &transition;
        break;  // it holds the layer here against the later ones, which would else take turns with it
    }
    const auto& own = playing.State->Transitions;
    const auto found = std::ranges::find_if(own, isDue);
    return found == own.end() ? nullptr : &*found;
}

void StateMachine::Advance(Playing& playing, float seconds, Motions motions) const {
    const ControllerState& state = *playing.State;
    const float speed = state.Speed * (state.SpeedParameter < 0 ? 1 : Values[state.SpeedParameter]);
    playing.TimeBefore = playing.Time;
    // Time counts in rounds: half a second at speed 1 in a state of 2 seconds adds 0.25. The fade
    // below runs in plain seconds, whatever the speed.
    playing.Time += seconds * speed / GetLength(state, motions);
    playing.SinceEntry += std::abs(seconds);
}

float StateMachine::GetShare(const ControllerState& state, size_t ingredient) const {
    const auto valueOf = [&](int parameter) { return parameter < 0 ? 0 : Values[parameter]; };
    return state.GetShare(ingredient, {valueOf(state.MixedBy[0]), valueOf(state.MixedBy[1])});
}

const Motion* StateMachine::FindLeading(const ControllerState& state, Motions motions) const {
    const Motion* leading = nullptr;
    // Below any share of 0, so that a clip without weight can still lead. Among equal shares the
    // first clip wins.
    float largest = -1;
    for (size_t i = 0; i < state.Clips.size(); ++i) {
        const float share = GetShare(state, i);
        if (share > largest) leading = motions[state.Clips[i].Clip];
        largest = std::max(largest, share);
    }
    return leading;
}

// Mixed clips keep in step, at the mean of their lengths. An empty state lasts a second.
float StateMachine::GetLength(const ControllerState& state, Motions motions) const {
    float sum = 0, shares = 0;
    for (size_t i = 0; i < state.Clips.size(); ++i) {
        const float share = GetShare(state, i);
        sum += share * motions[state.Clips[i].Clip]->Length;
        shares += share;
    }
    return shares > 0 ? sum / shares : 1;
}

}  // namespace Vantrell
