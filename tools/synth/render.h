// Turns a clip's tones into samples. All clips come out equally loud; the catalogue's volumes make the mix.
#pragma once

#include <vector>

#include "recipe.h"

namespace Vantrell::Synth {

constexpr int SamplesPerSecond = 32000;

std::vector<float> Render(const Clip& clip);  // the channels take turns

}  // namespace Vantrell::Synth
