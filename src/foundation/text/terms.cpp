/*
 * Looks up terms and fills in their parameters, with numbers written the local way. A term that
 * isn't found serves as the text itself and is filled like one.
 */
#include "foundation/text/terms.h"

#include "foundation/format.h"
#include "foundation/services/text_lookup.h"
#include "foundation/text/local_numbers.h"

namespace Vantrell::Utils::StringUtils {

std::string FillParameter(std::string text, std::string_view name, std::string_view value) {
    const std::string parameter = "{[" + std::string(name) + "]}";
    // Goes on behind the inserted value: a value that contains the parameter itself would
    // otherwise be replaced without end.
    for (size_t at = 0; (at = text.find(parameter, at)) != text.npos; at += value.size()) {
        text.replace(at, parameter.size(), value);
    }
    return text;
}

std::string GetTranslatedTerm(std::string_view term, std::string_view parameterName, std::string_view parameterValue) {
    return FillParameter(Current<TextLookup>().Translate(term).value_or(std::string(term)), parameterName,
                         LocalNumber(parameterValue));
}

std::string GetTranslatedTermVerbose(std::string_view term, std::string_view parameterName, int parameterValue) {
    // The lookup gets the bare number to pick the plural by, the text gets it with the local
    // marks.
    auto text = Current<TextLookup>().Translate(term, parameterName, parameterValue);
    return FillParameter(std::move(text).value_or(std::string(term)), parameterName, LocalNumber(parameterValue));
}

}  // namespace Vantrell::Utils::StringUtils

namespace Vantrell::Utils::Extensions {

std::string TryApplyTranslation(std::string_view localizationTerm) {
    return Current<TextLookup>().Translate(localizationTerm).value_or(std::string(localizationTerm));
}

}  // namespace Vantrell::Utils::Extensions
