// The only chance inside a race: equal seeds draw equal numbers on every device and on the server.
// A draw lies from 0 to below max, and max is at most MaxNumber. A max of 0, or one too large, gives 0 and leaves the
// seed as it is. Only a seed beyond 2.8e14 can draw negative numbers, since its first step overflows.
#pragma once

#include <cstdlib>
#include <iterator>
#include <span>
#include <string_view>
#include <utility>

#include "engine/fixed.h"
#include "foundation/log.h"

namespace Vantrell::NOX {

class NOXRandom {
public:
    static constexpr uint16_t MaxNumber = 32749;

    explicit NOXRandom(int64_t seed) { SetSeed(seed); }
    void SetSeed(int64_t seed) { _seed = seed < 0 ? Wrap::Negate(seed) : seed; }

    int NextInt(int max) { return static_cast<int>(NextLong(max)); }
    int64_t NextLong(int64_t max) { return Draw(_seed, max, "NextLong"); }
    bool NextBool() { return NextInt(2) == 1; }

    // A single draw from a seed of the caller's, which is taken with its sign.
    static int NextInt(int max, int64_t seed) { return static_cast<int>(Draw(seed, max, "NextInt")); }
    static int64_t NextLong(int64_t max, int64_t seed) { return Draw(seed, max, "NextLong"); }

    void ShuffleIntArray(std::span<int> ar) { ShuffleList(ar); }
    template <class List>
    void ShuffleList(List&& list) {
        for (int i = static_cast<int>(std::ssize(list)) - 1; i > 0; --i) {
            const int j = std::abs(NextInt(i + 1));
            std::swap(list[j], list[i]);
        }
    }

private:
    static int64_t Draw(int64_t& seed, int64_t max, std::string_view caller) {
        if (max > MaxNumber) {
            Core::Log::Loggers::Engine.Error("[NOXRandom {0}] Cannot have max random number larger than 32749", caller);
            return 0;
        }
        if (max == 0) return 0;
        seed = Wrap::Add(Wrap::Mul(seed, 32719), 3) % MaxNumber;
        return Wrap::Remainder(seed, max);
    }

    int64_t _seed;
};

}  // namespace Vantrell::NOX
