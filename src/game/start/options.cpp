/*
 * Builds the game's options from the command line by asking for each one by its name. A profile
 * name that isn't allowed stops the reading with an exception, which main prints before it returns
 * 1.
 */
#include "game/start/options.h"

#include <algorithm>
#include <cctype>

namespace Vantrell::Game {

namespace {

// It becomes the name of a folder.
bool IsProfileName(std::string_view name) {
    // isalnum is defined only for EOF and the values of an unsigned char, so the parameter's type
    // keeps negative chars from reaching it.
    const auto isAllowed = [](unsigned char letter) { return std::isalnum(letter) || letter == '-' || letter == '_'; };
    return !name.empty() && std::ranges::all_of(name, isAllowed);
}

}  // namespace

GameOptions GameOptions::Read(CommandLine words) {
    GameOptions options;
    if (const auto profile = words.Find("--profile")) {
        if (!IsProfileName(*profile)) throw std::invalid_argument(std::string(Usage));
        options.Profile = *profile;
    }
    options.Link = words.Text("--link");
    options.ForTesters = words.Flag("--tester");
    options.WantsHelp = words.Flag("--help");
    words.Words(0, Usage);
    return options;
}

}  // namespace Vantrell::Game
