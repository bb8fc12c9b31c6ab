// For messages about a name that doesn't exist: which of the known ones its author probably meant.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Vantrell {

// The end of such a message, as in "; did you mean Center?". Empty when no known name is nearly the same.
std::string DidYouMean(std::string_view written, std::span<const std::string> known);

// The same for the keys of a map.
std::string DidYouMeanKey(std::string_view written, const auto& map) {
    std::vector<std::string> keys;
    for (const auto& entry : map) keys.emplace_back(entry.first);
    return DidYouMean(written, keys);
}

}  // namespace Vantrell
