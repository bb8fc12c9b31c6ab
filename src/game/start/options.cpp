#include "game/start/options.h"

#include <algorithm>
#include <cctype>

namespace Vantrell::Game {

namespace {

// It becomes the name of a folder.
bool IsProfileName(std::string_view name) {
    const auto isAllowed = [](unsigned char letter) { return std::isalnum(letter) || letter == '-' || letter == '_'; };
    return !name.empty() && std::ranges::all_of(name, isAllowed);
}

}  // namespace

std::optional<GameOptions> GameOptions::Read(std::span<const std::string_view> words) {
    GameOptions options;
    for (auto word = words.begin(); word != words.end(); ++word) {
        const bool hasValue = word + 1 != words.end();
        if (*word == "--profile" && hasValue && IsProfileName(word[1])) {
            options.Profile = *++word;
        } else if (*word == "--link" && hasValue) {
            options.Link = *++word;
        } else if (*word == "--tester") {
            options.ForTesters = true;
        } else if (*word == "--help") {
            options.WantsHelp = true;
        } else {
            return {};
        }
    }
    return options;
}

}  // namespace Vantrell::Game
