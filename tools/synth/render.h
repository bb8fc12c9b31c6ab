// Turns a clip's tones into samples. All clips come out equally loud; the catalogue's volumes make the mix.
#pragma once

#include <vector>

#include "recipe.h"

namespace Vantrell::Synth {

constexpr int SamplesPerSecond = 32000;

struct Sound {
    std::vector<float> Samples;     // the channels take turns
    float LostOnSmallSpeakers = 0;  // decibels, where nothing below 400 Hz is heard
};

Sound Render(const Clip& clip);

}  // namespace Vantrell::Synth
