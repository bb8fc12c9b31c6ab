// The translations that the game knows while this lives.
#pragma once

#include <map>

#include "foundation/services/text_lookup.h"

namespace Vantrell {

// Looks each term up in a public map that a test may change at any time, and gives nothing for an
// unknown term.
class KnownTexts : public TextLookup {
public:
    explicit KnownTexts(std::map<std::string, std::string, std::less<>> texts = {}) : Texts(std::move(texts)) {}

    std::optional<std::string> Translate(std::string_view term) override {
        const auto text = Texts.find(term);
        return text == Texts.end() ? std::nullopt : std::optional(text->second);
    }
    // The other two arguments are ignored, so the text depends on the term alone.
    std::optional<std::string> Translate(std::string_view term, std::string_view, int) override {
        return Translate(term);
    }

    std::map<std::string, std::string, std::less<>> Texts;  // by term

private:
    Use<TextLookup> _use{*this};
};

}  // namespace Vantrell
