// How the numbers of the catch-up read.
#pragma once

#include <string>

#include "engine/fixed.h"

namespace Vantrell::Game {

std::string FormatDistance(NOX::Fixed distance, bool leads);  // green for the leader, else red
std::string ConvertToPercentage(NOX::Fixed factor);           // what it adds: 1.25 is "+25%", and 1 is "-"

}  // namespace Vantrell::Game
