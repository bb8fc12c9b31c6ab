// Translated terms and their named parameters, which a translation writes as {[NAME]}. A term without a translation
// stands for itself.
#pragma once

#include <string>
#include <string_view>

namespace Vantrell::Utils::StringUtils {

std::string FillParameter(std::string text, std::string_view name, std::string_view value);

std::string GetTranslatedTerm(std::string_view term, std::string_view parameterName, std::string_view parameterValue);

// The value also picks the plural form.
std::string GetTranslatedTermVerbose(std::string_view term, std::string_view parameterName, int parameterValue);

}  // namespace Vantrell::Utils::StringUtils

namespace Vantrell::Utils::Extensions {

// For what may be a term or a plain text. Parameters stay unfilled.
std::string TryApplyTranslation(std::string_view localizationTerm);

}  // namespace Vantrell::Utils::Extensions
