// Servers and files may send numbers of any size. What is reckoned from them stops at the ends of an int.
#pragma once

#include <algorithm>
#include <cstdint>

namespace Vantrell {

constexpr int WithinInt(int64_t number) { return static_cast<int>(std::clamp<int64_t>(number, INT32_MIN, INT32_MAX)); }
constexpr int SumWithinInt(int64_t a, int64_t b) { return WithinInt(a + b); }

}  // namespace Vantrell
