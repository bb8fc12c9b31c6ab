// Numbers out of texts, alike in every locale.
#pragma once

#include <charconv>
#include <cmath>
#include <optional>
#include <string_view>
#include <type_traits>

namespace Vantrell {

// Nothing unless the whole text is one finite number that fits the type.
template <class Number>
std::optional<Number> ParseNumber(std::string_view text) {
    Number number{};
    const char* end = text.data() + text.size();
    const auto [reached, error] = std::from_chars(text.data(), end, number);
    if (error != std::errc() || reached != end) return {};
    if constexpr (std::is_floating_point_v<Number>) {
        if (!std::isfinite(number)) return {};
    }
    return number;
}

}  // namespace Vantrell
