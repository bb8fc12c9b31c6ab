#include "ui/common/labels/player_words.h"

#include "foundation/format.h"
#include "model/display/labels.h"

namespace Vantrell::Game {

// A slash is escaped as well: with it the words could be a term, which a label would translate as a parameter's value.
std::string Verbatim(std::string_view words) {
    std::string markup;
    for (const char letter : words) {
        markup += letter == '<' || letter == '/' ? Format("<char={0}>", letter) : std::string(1, letter);
    }
    return markup;
}

std::string VerbatimName(std::string_view name) { return Verbatim(Shortened(name, 24, 1)); }

std::string Shortened(std::string_view words, int mostCharacters, int mostLines) {
    int characters = 0, lines = 1;
    for (size_t at = 0; at < words.size(); ++at) {
        characters += (words[at] & 0xC0) != 0x80;
        lines += words[at] == '\n';
        if (characters > mostCharacters || lines > mostLines) return std::string(words.substr(0, at)) + "…";
    }
    return std::string(words);
}

std::string InStyle(std::string_view markup, std::string_view style) {
    if (!Utils::Attributes::TextStyleAttribute::IsValid(style)) return std::string(markup);
    return Format("<style={0}>{1}</style>", style, markup);
}

}  // namespace Vantrell::Game
