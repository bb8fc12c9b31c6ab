// The translated texts of the game. A term is a key such as "TIME/DAY_SHORT"; its translation may hold named
// parameters, written {[NAME]}.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "foundation/services/service.h"

namespace Vantrell {

class TextLookup {
public:
    virtual ~TextLookup() = default;

    // The translation in the current language with its parameters unfilled; nothing when the term is unknown.
    virtual std::optional<std::string> Translate(std::string_view term) = 0;

    // The translation with one parameter filled in. A language may choose its plural form by the value.
    virtual std::optional<std::string> Translate(std::string_view term, std::string_view parameter, int value) = 0;

    // Knows no term.
    static TextLookup& Default();
};

}  // namespace Vantrell
