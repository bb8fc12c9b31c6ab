// Random numbers for what is only shown: they differ from run to run. The race never uses them.
#pragma once

#include "foundation/service.h"

namespace Vantrell {

class Chance {
public:
    virtual ~Chance() = default;
    // A whole number from 0 to below count, each as likely as the others; count is at least 1.
    virtual int Next(int count) = 0;

    static Chance& Default();
};

}  // namespace Vantrell
