// What a player wrote, on its way into a label with markup: a name, a clan's name, a line of chat. It is shown letter
// for letter, whatever tags it seems to have.
//   label.SetParameter("PLAYER", Verbatim(sender.Username));
// A label that shows nothing else may say "_isRich": false instead.
#pragma once

#include <string>
#include <string_view>

namespace Vantrell::Game {

std::string Verbatim(std::string_view words);
std::string VerbatimName(std::string_view name);  // on one line, and no longer than a real name can be

// Cut after so many characters or lines, with an ellipsis: no label is made to lay out whatever a peer may send.
std::string Shortened(std::string_view words, int mostCharacters, int mostLines);

// In the named style; as it is for no style, or for "< None >".
std::string InStyle(std::string_view markup, std::string_view style);

}  // namespace Vantrell::Game
