// Little scripts that set a runner's animator as a race would.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/frame/routine.h"

namespace Vantrell {
class Animator;
}

namespace Vantrell::Game {

struct AnimatorAction {
    std::string Name;
    std::function<Routine(Animator&)> Play;  // the animator must outlast the routine
};

std::vector<AnimatorAction> GetAnimatorActions();

}  // namespace Vantrell::Game
