/*
 * Tells whether one UTF-8 text sorts before another by ICU's collation for US English, or by bytes
 * when there is no collator.
 */
#include "platform/text/alphabet.h"

#include <memory>
#include <unicode/coll.h>

namespace Vantrell {

bool ComesFirstInAlphabet(std::string_view text, std::string_view other) {
    UErrorCode error = U_ZERO_ERROR;
    const std::unique_ptr<icu::Collator> collator(icu::Collator::createInstance(icu::Locale::getUS(), error));
    return collator ? collator->compareUTF8(text, other, error) == UCOL_LESS : text < other;
}

}  // namespace Vantrell
