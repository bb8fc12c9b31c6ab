// Chance that follows from a text, such as an account's id and the day: the same text draws the same on every machine.
// Whoever knows the text can foretell it, so it decides nothing secret.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "foundation/services/chance.h"

namespace Vantrell::Game::Economy {

class SeededChance : public Chance {
public:
    explicit SeededChance(std::string_view text) {
        for (const char letter : text) _state = (_state ^ static_cast<uint8_t>(letter)) * 0x100000001B3;
    }

    // SplitMix64
    int Next(int count) override {
        uint64_t bits = _state += 0x9E3779B97F4A7C15;
        bits = (bits ^ bits >> 30) * 0xBF58476D1CE4E5B9;
        bits = (bits ^ bits >> 27) * 0x94D049BB133111EB;
        return static_cast<int>((bits ^ bits >> 31) % static_cast<uint64_t>(count));
    }

private:
    uint64_t _state = 0xCBF29CE484222325;
};

// One of a list that isn't empty.
template <class T>
T DrawOne(const std::vector<T>& choices, Chance& chance) {
    return choices[chance.Next(static_cast<int>(choices.size()))];
}

// So many different ones, or all that there are.
template <class T>
std::vector<T> Draw(std::vector<T> choices, int count, Chance& chance) {
    std::vector<T> drawn;
    while (std::ssize(drawn) < count && !choices.empty()) {
        const auto choice = choices.begin() + chance.Next(static_cast<int>(choices.size()));
        drawn.push_back(std::move(*choice));
        choices.erase(choice);
    }
    return drawn;
}

}  // namespace Vantrell::Game::Economy
