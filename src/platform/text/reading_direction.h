// Which way a text runs. Words in another script that are put into a sentence are isolated by invisible marks, so that
// they neither turn the sentence round nor mix with the numbers and signs beside them.
#pragma once

#include <string>

#include "platform/text/font.h"

namespace Vantrell {

// That of its first letter.
Direction FindDirection(std::u32string_view characters, Direction otherwise);
// That of its own first letter, which isn't an isolated one. For those who read from the right, a single letter of
// their script is enough: a foreign name that opens a sentence doesn't turn it round.
Direction FindParagraphDirection(std::u32string_view paragraph);

// The words as they are, unless some letter runs against the player's language.
std::string Isolated(std::string words);

}  // namespace Vantrell
