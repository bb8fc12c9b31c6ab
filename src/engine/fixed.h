// A number of the race: 48 whole bits and 16 fraction bits, so that 65536 raw is 1.0.
// Client and server compute the same bits on every machine: sums and products wrap, right shifts round down, quotients
// round toward zero, and a division by zero gives zero.
// A whole number is an int, a Fixed never comes from one by itself; only the literal 0 stands for both.
// Fixed * int keeps the unit (0.5 * 3 = 1.5); Fixed * Fixed is the product of two such numbers.
#pragma once

#include <compare>
#include <cstddef>
#include <cstdint>
#include <string>

#include "foundation/format.h"

namespace Vantrell::NOX {

// 64-bit arithmetic that wraps instead of being undefined.
namespace Wrap {
constexpr int64_t Add(int64_t a, int64_t b) {
    return static_cast<int64_t>(static_cast<uint64_t>(a) + static_cast<uint64_t>(b));
}
constexpr int64_t Sub(int64_t a, int64_t b) {
    return static_cast<int64_t>(static_cast<uint64_t>(a) - static_cast<uint64_t>(b));
}
constexpr int64_t Mul(int64_t a, int64_t b) {
    return static_cast<int64_t>(static_cast<uint64_t>(a) * static_cast<uint64_t>(b));
}
constexpr int64_t Negate(int64_t a) { return Sub(0, a); }
constexpr int64_t Div(int64_t a, int64_t b) { return b == 0 ? 0 : b == -1 ? Negate(a) : a / b; }
// Takes the sign of a; a divisor of 0 leaves a as it is.
constexpr int64_t Remainder(int64_t a, int64_t b) { return b == 0 ? a : b == -1 ? 0 : a % b; }
}  // namespace Wrap

struct Fixed {
    int64_t raw = 0;

    constexpr Fixed() = default;
    constexpr Fixed(std::nullptr_t) {}  // the literal 0; no other number converts
    static constexpr Fixed FromRaw(int64_t raw) {
        Fixed result;
        result.raw = raw;
        return result;
    }

    constexpr auto operator<=>(const Fixed&) const = default;

    constexpr Fixed operator-() const { return FromRaw(Wrap::Negate(raw)); }
    friend constexpr Fixed operator+(Fixed a, Fixed b) { return FromRaw(Wrap::Add(a.raw, b.raw)); }
    friend constexpr Fixed operator-(Fixed a, Fixed b) { return FromRaw(Wrap::Sub(a.raw, b.raw)); }
    friend constexpr Fixed operator*(Fixed a, Fixed b) { return FromRaw(Wrap::Mul(a.raw, b.raw) >> 16); }
    friend constexpr Fixed operator*(Fixed a, int n) { return FromRaw(Wrap::Mul(a.raw, n)); }
    friend constexpr Fixed operator/(Fixed a, Fixed b) { return FromRaw(Wrap::Div(a.raw << 16, b.raw)); }
    friend constexpr Fixed operator/(Fixed a, int n) { return FromRaw(Wrap::Div(a.raw, n)); }
    friend constexpr Fixed operator%(Fixed a, Fixed b) { return FromRaw(Wrap::Remainder(a.raw, b.raw)); }
    constexpr Fixed operator>>(int bits) const { return FromRaw(raw >> bits); }

    constexpr Fixed& operator+=(Fixed other) { return *this = *this + other; }
    constexpr Fixed& operator-=(Fixed other) { return *this = *this - other; }

    // The raw number, as messages and saved files show it.
    std::string ToString() const { return FormatNumber(raw); }
};

// 32768_raw is 0.5.
constexpr Fixed operator""_raw(unsigned long long raw) { return Fixed::FromRaw(static_cast<int64_t>(raw)); }

}  // namespace Vantrell::NOX
