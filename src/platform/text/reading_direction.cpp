/*
 * Decides which way characters and paragraphs run, by the Unicode direction of their letters and
 * by the player's language. Digits, signs and blanks have no say, so a text without letters takes
 * the direction its caller falls back on. Isolated wraps foreign words in a pair of marks, and
 * FindParagraphDirection leaves out what stands between such marks as long as other letters
 * remain.
 */
#include "platform/text/reading_direction.h"

#include <algorithm>
#include <unicode/uchar.h>

#include "platform/text/languages.h"
#include "platform/text/markup.h"

namespace Vantrell {

namespace {

constexpr char32_t isolateBegins = U'\u2068', isolateEnds = U'\u2069';

bool HasLetters(std::u32string_view characters, Direction direction) {
    // The fallback is the opposite direction, so a character without one of its own never counts
    // as a match.
    const Direction other = direction == Direction::LeftToRight ? Direction::RightToLeft : Direction::LeftToRight;
    return std::ranges::any_of(characters, [&](char32_t one) { return FindDirection({&one, 1}, other) == direction; });
}

std::u32string WithoutIsolated(std::u32string_view characters) {
    std::u32string rest;
    int depth = 0;
    for (const char32_t character : characters) {
        // The opening mark raises the depth before the test and the closing one lowers it after,
        // so both marks vanish with what they enclose, nested pairs included.
        depth += character == isolateBegins;
        if (depth == 0) rest += character;
        if (depth > 0) depth -= character == isolateEnds;
    }
    return rest;
}

// "3." counts the rows of a list, and its full stop stands on the side to which people read.
bool IsPlaceInList(std::u32string_view characters) {
    return characters.size() > 1 && characters.back() == U'.' &&
           std::ranges::all_of(characters.substr(0, characters.size() - 1), u_isdigit);
}

}  // namespace

Direction FindDirection(std::u32string_view characters, Direction otherwise) {
    for (const char32_t character : characters) {
        const UCharDirection direction = u_charDirection(character);
        if (direction == U_LEFT_TO_RIGHT) return Direction::LeftToRight;
        if (direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC) return Direction::RightToLeft;
    }
    return otherwise;
}

Direction FindParagraphDirection(std::u32string_view paragraph) {
    const std::u32string own = WithoutIsolated(paragraph);
    // A paragraph that is nothing but an isolated name is judged by that name.
    if (HasLetters(own, Direction::LeftToRight) || HasLetters(own, Direction::RightToLeft)) paragraph = own;
    const bool mayRunLeft = HasLetters(paragraph, Direction::RightToLeft) || IsPlaceInList(paragraph);
    if (mayRunLeft && Languages::Get().IsRightToLeft()) return Direction::RightToLeft;
    return FindDirection(paragraph, Direction::LeftToRight);
}

std::string Isolated(std::string words) {
    const Direction foreign = Languages::Get().IsRightToLeft() ? Direction::LeftToRight : Direction::RightToLeft;
    // A plain number has no letter of either direction and stays unmarked.
    return HasLetters(StyledText::FromPlain(words).Characters, foreign) ? "\u2068" + words + "\u2069" : words;
}

}  // namespace Vantrell
