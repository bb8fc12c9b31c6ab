/*
 * Strips typed text down to ASCII letters and digits, and judges a name by its length, its count
 * of W and its share of digits. The first broken rule gives the verdict.
 */
#include "ui/account/username_rules.h"

#include <algorithm>
#include <cmath>

namespace Vantrell::Game {

namespace {

constexpr int MinimumUsernameCharacters = 3, MaximumUsernameCharacters = 12, MaximumNumberOfW = 8;
constexpr float MaximumRatioOfNumbers = 0.34f;

bool IsAsciiDigit(char c) { return c >= '0' && c <= '9'; }

}  // namespace

std::string KeepLettersAndDigits(std::string typed) {
    std::erase_if(typed, [](char c) { return !IsAsciiDigit(c) && !(c >= 'a' && c <= 'z') && !(c >= 'A' && c <= 'Z'); });
    return typed;
}

UsernameVerdict JudgeUsername(std::string_view name) {
    using enum UsernameVerdict;
    if (name.size() < MinimumUsernameCharacters) return TooShort;
    if (name.size() > MaximumUsernameCharacters) return TooLong;
    if (std::ranges::count(name, 'W') + std::ranges::count(name, 'w') > MaximumNumberOfW) return TooManyW;
    // Rounded to the nearest whole number: 12 characters give 4.08 and allow 4 digits, 5 give 1.7
    // and allow 2.
    const auto allowedDigits = std::lrint(static_cast<float>(name.size()) * MaximumRatioOfNumbers);
    return std::ranges::count_if(name, IsAsciiDigit) > allowedDigits ? TooManyNumbers : Valid;
}

}  // namespace Vantrell::Game
