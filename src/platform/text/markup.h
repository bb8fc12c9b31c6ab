// Tags that change the look of a part of a text. Values may stand in quotes, and tags may overlap.
//   <color=#F80>...</color>      #RGB, #RGBA, #RRGGBB, #RRGGBBAA or a plain name such as red
//   <style=Title>...</style>     <material="Text/Plain">...</material>     <b>...</b>     <char=<> for a plain <
// What isn't understood is shown as it stands: unknown tags and names, and ends without a beginning.
#pragma once

#include "platform/text/text_style.h"

namespace Vantrell {

struct StyledText {
    struct Source {
        uint32_t Byte;    // where the character begins in the text as it was given
        uint32_t Change;  // its entry of Changes
    };

    std::u32string Characters;
    std::vector<Source> Sources;                  // one for each character, and one for the end
    std::vector<TextStyle> Changes{TextStyle()};  // to the label's own style

    static StyledText FromMarkup(std::string_view markup);
    static StyledText FromPlain(std::string_view text);
    std::string GetPlain() const;
};

}  // namespace Vantrell
