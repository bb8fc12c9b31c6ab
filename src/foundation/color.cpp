#include "foundation/color.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <stdexcept>

namespace Vantrell {

std::optional<Color> Color::FromHex(std::string_view text) {
    if (!text.starts_with('#')) return {};
    text.remove_prefix(1);
    const size_t digits = text.size() <= 4 ? 1 : 2;
    if (text.size() != 3 * digits && text.size() != 4 * digits) return {};
    std::array<float, 4> parts{0, 0, 0, 1};
    for (size_t i = 0; i < text.size() / digits; ++i) {
        unsigned part = 0;
        const char* first = text.data() + i * digits;
        if (std::from_chars(first, first + digits, part, 16).ptr != first + digits) return {};
        parts[i] = static_cast<float>(part) / (digits == 1 ? 15.0f : 255.0f);
    }
    return Color{parts[0], parts[1], parts[2], parts[3]};
}

std::string Color::ToHex() const {
    std::string text = "#";
    for (const float part : {R, G, B, A}) {
        const long byte = std::lround(std::clamp(part, 0.0f, 1.0f) * 255);
        text += "0123456789ABCDEF"[byte / 16];
        text += "0123456789ABCDEF"[byte % 16];
    }
    return text;
}

std::string JsonForm<Color>::To(Color value) {
    const std::string text = value.ToHex();
    return text.ends_with("FF") ? text.substr(0, 7) : text;
}

Color JsonForm<Color>::From(const std::string& text) {
    const auto color = Color::FromHex(text);
    if (!color) throw std::runtime_error("a colour such as #RRGGBB or #RRGGBBAA was expected");
    return *color;
}

}  // namespace Vantrell
