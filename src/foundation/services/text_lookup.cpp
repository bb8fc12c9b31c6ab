/*
 * Supplies the lookup that serves until another is put in place: both forms of Translate return
 * nothing, whatever the term.
 */
#include "foundation/services/text_lookup.h"

namespace Vantrell {

namespace {

class NoTexts : public TextLookup {
public:
    std::optional<std::string> Translate(std::string_view) override { return {}; }
    std::optional<std::string> Translate(std::string_view, std::string_view, int) override { return {}; }
};

}  // namespace

TextLookup& TextLookup::Default() {
    static NoTexts texts;
    return texts;
}

}  // namespace Vantrell
