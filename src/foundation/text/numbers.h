// Numbers out of texts, alike in every locale.
#pragma once

#include <charconv>
#include <optional>
#include <string_view>

namespace Vantrell {

// Nothing unless the whole text is one number that fits the type.
template <class Number>
std::optional<Number> ParseNumber(std::string_view text) {
    Number number{};
    const char* end = text.data() + text.size();
    const auto [reached, error] = std::from_chars(text.data(), end, number);
    return error == std::errc() && reached == end ? std::optional(number) : std::nullopt;
}

}  // namespace Vantrell
