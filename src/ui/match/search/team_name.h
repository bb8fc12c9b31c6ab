// What a pair of players is called. Both see the same, whoever leads.
#pragma once

#include <algorithm>
#include <string>

#include "platform/text/alphabet.h"

namespace Vantrell::Game {

inline std::string GetTeamName(const std::string& username, const std::string& otherUsername) {
    const auto& [first, second] = std::minmax(username, otherUsername, ComesFirstInAlphabet);
    return first + " & " + second;
}

}  // namespace Vantrell::Game
