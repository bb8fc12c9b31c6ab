#include "platform/animation/parameter_cache.h"

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

#include "platform/animation/animation_controller.h"

namespace Vantrell::Utils::Extensions {

namespace {
// By instance id: a new controller may get the address of one that has gone.
std::unordered_map<int64_t, std::unordered_set<int32_t>> ParameterCache;
}  // namespace

bool HasParameter(const Animator& animator, AnimationName parameter) {
    const AnimationController* controller = animator.GetController();
    if (!controller) return false;
    std::unordered_set<int32_t>& found = ParameterCache[controller->GetInstanceId()];
    if (found.contains(parameter.Hash)) return true;
    if (!std::ranges::count(controller->Parameters, parameter.Hash, &ControllerParameter::Hash)) return false;
    found.insert(parameter.Hash);
    return true;
}

void StaticReset() { ParameterCache.clear(); }

}  // namespace Vantrell::Utils::Extensions
