// The steps of a tune as keys of a piano, counted in semitones with 60 for the middle C.
#pragma once

#include <string_view>
#include <vector>

namespace Vantrell::Synth {

// "F#4" and "C4+Eb4" name their keys, and "x" and "o" beat a drum. "1", "3", "5", "8" and "10" are those notes of the
// chord, such as "Am", with its root around the octave's C; "c" is all of it, as near to that C as it can lie.
std::vector<int> KeysOf(std::string_view step, std::string_view chord, int octave);

float HertzOf(float key);

}  // namespace Vantrell::Synth
