/*
 * Turns the steps of a tune into piano keys, and a key into its frequency. KeysOf sorts out the
 * kind of step: a drum beat, named notes, which go to NamedKeys, or a part of the chord. The last
 * two cut letters off their text with TakePitchClass and go on with what it leaves.
 */
#include "notes.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <string>

namespace Vantrell::Synth {

namespace {

// Takes a letter and its sharp or flat off the text, and gives their semitones above C.
int TakePitchClass(std::string_view& text) {
    const size_t letter = text.empty() ? text.npos : std::string_view("C D EF G A B").find(text[0]);
    if (letter == text.npos) throw std::runtime_error("'" + std::string(text) + "' is neither a note nor a chord");
    const int change = text.substr(1).starts_with('#') ? 1 : text.substr(1).starts_with('b') ? -1 : 0;
    text.remove_prefix(change == 0 ? 1 : 2);
    return static_cast<int>(letter) + change;
}

int KeyOfC(int octave) { return 12 * (octave + 1); }

std::vector<int> NamedKeys(std::string_view step) {
    std::vector<int> keys;
    while (!step.empty()) {
        const int pitchClass = TakePitchClass(step);
        if (step.empty() || step[0] < '0' || step[0] > '8') throw std::runtime_error("a note lacks its octave");
        keys.push_back(KeyOfC(step[0] - '0') + pitchClass);
        step.remove_prefix(step.substr(1).starts_with('+') ? 2 : 1);
    }
    return keys;
}

}  // namespace

std::vector<int> KeysOf(std::string_view step, std::string_view chord, int octave) {
    if (step == "x" || step == "o") return {KeyOfC(octave)};
    if (step != "c" && step[0] > '9') return NamedKeys(step);

    // Folds a pitch class to between 5 semitones below the octave's C and 6 above it: A is 9 and
    // gives (9 + 17) % 12 - 5 = -3, so key 57 in octave 4.
    const auto around = [&](int pitchClass) { return KeyOfC(octave) + (pitchClass + 17) % 12 - 5; };
    // The root is cut off first, so that only the "m" is left to compare.
    const int root = TakePitchClass(chord), third = chord == "m" ? 3 : 4;
    if (step == "c") {
        std::vector<int> keys{around(root), around(root + third), around(root + 7)};
        std::ranges::sort(keys);
        return keys;
    }
    // These are stacked on the root and not folded again: in C and octave 4, "5" is 67, while "c"
    // holds the 55.
    for (const auto& [name, above] : {std::pair{"1", 0}, {"3", third}, {"5", 7}, {"8", 12}, {"10", 12 + third}}) {
        if (step == name) return {around(root) + above};
    }
    throw std::runtime_error("a chord has no note " + std::string(step));
}

float HertzOf(float key) { return 440 * std::exp2((key - 69) / 12); }

}  // namespace Vantrell::Synth
