// Whether an animation controller has a parameter. Those that were found are remembered, since animations ask before
// every write; those that are missing are looked for each time.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "platform/objects/component.h"

namespace Vantrell {

// The number by which a parameter's name is known: FNV-1a.
constexpr int32_t ParameterHash(std::string_view name) {
    uint32_t hash = 2166136261u;
    for (const char letter : name) hash = (hash ^ static_cast<uint8_t>(letter)) * 16777619u;
    return static_cast<int32_t>(hash);
}

// The base of a component that plays an animation controller.
class AnimationParameters : public Component {
public:
    virtual std::span<const int32_t> GetParameterHashes() const = 0;
};

}  // namespace Vantrell

namespace Vantrell::Utils::Extensions {

bool HasParameter(const AnimationParameters& animator, int32_t parameterHash);
inline bool HasParameter(const AnimationParameters& animator, std::string_view parameterName) {
    return HasParameter(animator, ParameterHash(parameterName));
}
void StaticReset();  // forgets what was found

}  // namespace Vantrell::Utils::Extensions
