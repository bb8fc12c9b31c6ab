// The order of an English dictionary, whatever the player's language: "ada" before "Bo", "Émile" before "Fay".
#pragma once

#include <string_view>

namespace Vantrell {

bool ComesFirstInAlphabet(std::string_view text, std::string_view other);

}  // namespace Vantrell
