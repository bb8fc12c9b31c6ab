#include "platform/toolbox/animation_parameters.h"

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

namespace Vantrell::Utils::Extensions {

namespace {
// By instance id: a new animator may get the address of one that has gone.
std::unordered_map<int64_t, std::unordered_set<int32_t>> ParameterCache;
}  // namespace

bool HasParameter(const AnimationParameters& animator, int32_t parameterHash) {
    std::unordered_set<int32_t>& found = ParameterCache[animator.GetInstanceId()];
    if (found.contains(parameterHash)) return true;
    if (std::ranges::count(animator.GetParameterHashes(), parameterHash) == 0) return false;
    found.insert(parameterHash);
    return true;
}

void StaticReset() { ParameterCache.clear(); }

}  // namespace Vantrell::Utils::Extensions
