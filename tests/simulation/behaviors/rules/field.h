// Runners stand still during the countdown while all rules run, so a test can put the field wherever it likes.
#pragma once

#include "support/test_race.h"

namespace Vantrell::Qelm {

// Puts the runners on the ground at these X, in their order, and lets the rules see it for one frame.
inline void LineUp(TestRace& race, std::initializer_list<double> places) {
    int runner = 0;
    for (const double x : places) race.Place(runner++, Units(x, 0.7));
    race.Step();
}

}  // namespace Vantrell::Qelm
