// What a recipe says of a clip, once its voices, tunes and chords are written out: a list of plain tones.
// data/sounds/README.md describes the text.
#pragma once

#include <cmath>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Vantrell::Synth {

enum class Wave { Sine, Triangle, Saw, Square, Noise, String };

// A value that glides, by equal ratios. One that is 0 is absent.
struct Sweep {
    explicit operator bool() const { return From > 0; }
    float At(float share) const { return From == To ? From : From * std::pow(To / From, share); }
    float From = 0, To = 0;
};

struct Wobble {
    float Rate = 0, Depth = 0;
};

// Times are seconds, and frequencies hertz.
struct Tone {
    Synth::Wave Wave = Wave::Sine;
    float At = 0, For = 0;
    float Gain = 1, Pan = 0;
    Sweep Hz, Ratio{1, 1};
    float Glide = 0;  // how long its sweeps take; 0 is all the time
    float Attack = 0.003f, Decay = 0, Release = 0.04f;
    Sweep Low, High, Band;
    float Q = 0.7f;
    Wobble Vibrato, Tremolo, Fm;
};

struct Clip {
    std::string Name;
    int Channels = 1;
    float Room = 0;  // how much of it echoes
    float Loop = 0;  // its length, when it is one; what sounds beyond it comes in at the beginning
    std::vector<Tone> Tones;
};

// A text may use the voices of the shared one. Throws std::runtime_error, which names the line.
std::vector<Clip> ReadRecipes(std::string_view shared, std::string_view text);

}  // namespace Vantrell::Synth
