/*
 * Turns command line arguments into a checked set of options, and such a set back into arguments.
 * Reading goes from left to right, and each option takes its value from the argument after it. One
 * table of mode names serves both directions. The first mistake ends the reading with an
 * exception.
 */
#include "play/options.h"

#include <algorithm>
#include <charconv>
#include <climits>
#include <stdexcept>

#include "foundation/format.h"

namespace Vantrell::Play {

namespace {

using Qelm::GameMode;

struct ModeName {
    std::string_view name;
    GameMode mode;
};
// A custom game is missing since only a server can end it.
constexpr ModeName modeNames[] = {
    {"quickplay", GameMode::QuickPlay}, {"elites", GameMode::Elites}, {"2v2", GameMode::TwoVsTwo}};

// The whole text has to be a number: "12a" stops at the a and is refused, as are an empty text,
// "-1" and a number too big for an int.
int ReadNumber(std::string_view option, std::string_view text, int highest) {
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error == std::errc() && end == text.data() + text.size() && number >= 0 && number <= highest) return number;
    throw std::invalid_argument(Format("{0} takes a number from 0 to {1}.", option, highest));
}

GameMode ReadMode(std::string_view text) {
    const auto found = std::ranges::find(modeNames, text, &ModeName::name);
    if (found == std::end(modeNames)) throw std::invalid_argument("--mode takes quickplay, elites or 2v2.");
    return found->mode;
}

}  // namespace

Options Options::Read(std::span<const std::string_view> arguments) {
    Options options;
    // The word "race" may be left out, and counts just as the first argument.
    size_t next = !arguments.empty() && arguments[0] == "race" ? 1 : 0;
    // Past the end this gives an empty text, which both ReadNumber and ReadMode refuse. So a
    // trailing "--map" ends in their message and not in a read beyond the arguments.
    const auto take = [&] { return next < arguments.size() ? arguments[next++] : std::string_view(); };
    while (next < arguments.size()) {
        const std::string_view option = take();
        if (option == "--map") {
            options.Map = ReadNumber(option, take(), INT_MAX);
        } else if (option == "--seed") {
            options.Seed = ReadNumber(option, take(), INT_MAX);
        } else if (option == "--mode") {
            options.Mode = ReadMode(take());
        } else if (option == "--difficulty") {
            options.Difficulty = ReadNumber(option, take(), 3);
        } else if (option == "--fast") {
            options.Fast = true;
        } else {
            throw std::invalid_argument(Format("There is no option {0}.", option));
        }
    }
    return options;
}

// The search relies on Mode being in the table, as the default and the results of ReadMode are; a
// new mode needs an entry there. Fast is left out, since it changes the pace and the display but
// not the options the race is built from.
std::string Options::ToString() const {
    return Format("race --map {0} --seed {1} --mode {2} --difficulty {3}", Map, Seed,
                  std::ranges::find(modeNames, Mode, &ModeName::mode)->name, Difficulty);
}

}  // namespace Vantrell::Play
