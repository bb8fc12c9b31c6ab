// A colour and its opacity; 0 is none and 1 is full. Written in data as "#RRGGBB" or "#RRGGBBAA".
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "foundation/json/forms.h"

namespace Vantrell {

struct Color {
    float R = 0, G = 0, B = 0, A = 0;

    static const Color White, Black, Clear;
    constexpr bool operator==(const Color&) const = default;
    constexpr Color WithAlpha(float alpha) const { return {R, G, B, alpha}; }
    friend constexpr Color operator*(Color a, Color b) { return {a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A}; }
    static constexpr Color Mix(Color a, Color b, float share) {
        return {a.R + (b.R - a.R) * share, a.G + (b.G - a.G) * share, a.B + (b.B - a.B) * share,
                a.A + (b.A - a.A) * share};
    }
    static std::optional<Color> FromHex(std::string_view text);  // #RGB, #RGBA, #RRGGBB or #RRGGBBAA
    std::string ToHex() const;                                   // #RRGGBBAA
};
inline constexpr Color Color::White{1, 1, 1, 1}, Color::Black{0, 0, 0, 1}, Color::Clear{};

template <>
struct JsonForm<Color> {
    static std::string To(Color value);
    static Color From(const std::string& text);
};

}  // namespace Vantrell
