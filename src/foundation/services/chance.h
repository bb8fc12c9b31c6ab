// Random numbers for what is only shown: they differ from run to run. The race never uses them.
#pragma once

#include "foundation/services/service.h"

namespace Vantrell {

class Chance {
public:
    virtual ~Chance() = default;
    // A whole number from 0 to below count, each as likely as the others; count is at least 1.
    virtual int Next(int count) = 0;

    int Between(int lowest, int end) { return end > lowest ? lowest + Next(end - lowest) : lowest; }  // never end
    float Between(float lowest, float highest) {
        constexpr int steps = 1 << 24;  // as fine as a float
        return lowest + (highest - lowest) * (static_cast<float>(Next(steps + 1)) / steps);
    }

    static Chance& Default();
};

}  // namespace Vantrell
