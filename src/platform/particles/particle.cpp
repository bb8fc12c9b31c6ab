/*
 * Reads ranges from their short forms in JSON, and finds the value that a list has at a given
 * progress.
 */
#include "platform/particles/particle.h"

#include <algorithm>

#include "foundation/json/document.h"

namespace Vantrell {

template <>
void Json::Read(const Node& node, FloatRange& range) {
    if (node.is_object()) return ReadRecord(node, range);
    if (node.is_number()) {
        range = ReadNew<float>(node);
    } else if (node.is_array() && node.size() == 2) {
        range = {ReadNew<float>(node[0]), ReadNew<float>(node[1])};
    } else {
        throw std::runtime_error("a number or [lowest, highest] was expected");
    }
}

float ValueAlong(const std::vector<float>& values, float progress) {
    if (values.size() < 2) return values.empty() ? 1 : values[0];
    const float place = std::clamp(progress, 0.0f, 1.0f) * float(values.size() - 1);
    // Three values at 0.75 give place 1.5, halfway from the second to the third. At progress 1 the
    // last pair serves with a fraction of 1.
    const size_t before = std::min(static_cast<size_t>(place), values.size() - 2);
    return std::lerp(values[before], values[before + 1], place - float(before));
}

}  // namespace Vantrell
