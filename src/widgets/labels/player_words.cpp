#include "widgets/labels/player_words.h"

#include "foundation/format.h"
#include "model/display/labels.h"

namespace Vantrell::Game {

// Labels translate a value that is a term, and write one that is a number as the language does. So a slash is escaped
// as well, and whatever a number could begin with.
std::string Verbatim(std::string_view words) {
    std::string markup;
    for (const char letter : words) {
        const std::string_view acting = markup.empty() ? "</+-.0123456789" : "</";
        markup += acting.find(letter) == acting.npos ? std::string(1, letter) : Format("<char={0}>", letter);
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
