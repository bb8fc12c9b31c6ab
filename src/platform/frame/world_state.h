// What a class would keep in static members, but has to begin anew with each world, as in each test:
//   struct OpenScreens { std::vector<Scene> scenes; };
//   InWorld<OpenScreens>().scenes.push_back(scene);
// A world has one value of each type that is asked for like this. It outlives the world's objects.
#pragma once

#include "platform/frame/world.h"

namespace Vantrell {

template <class State>
class WorldState final : public FrameSystem {
public:
    static const FrameSystemType<WorldState> Type;
    State Value{};

private:
    void Run(FrameStage) override {}
};

template <class State>
const FrameSystemType<WorldState<State>> WorldState<State>::Type({});

template <class State>
State& InWorld() {
    return Current<World>().Get<WorldState<State>>().Value;
}

}  // namespace Vantrell
