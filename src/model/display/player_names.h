// A player's name with its code, such as Pip#42, in rich text. Both stand there as they are; the names of other players
// have lost their tags on their way into the model (foreign_name.h).
#pragma once

#include <string>
#include <string_view>

#include "foundation/color.h"

namespace Vantrell::Utils::Extensions {

// As a number or as a text.
struct UsernameCode {
    UsernameCode(int code) : Text(std::to_string(code)) {}
    UsernameCode(std::convertible_to<std::string_view> auto const& code) : Text(code) {}
    std::string Text;
};

std::string FormatAsUsername(std::string_view userName, const UsernameCode& code);
std::string FormatAsUsername(std::string_view userName, const UsernameCode& code,
                             std::string_view codeMaterialOverride);
std::string FormatAsUsername(std::string_view userName, const UsernameCode& code, Color codeColor);
std::string FormatAsUsername(std::string_view userName, const UsernameCode& code, Color codeColor,
                             std::string_view codeMaterialOverride);
std::string FormatAsUsername(std::string_view userName, const UsernameCode& code, Color nameColor, Color codeColor);
std::string FormatAsUsername(std::string_view userName, const UsernameCode& code, Color nameColor, Color codeColor,
                             std::string_view codeMaterialOverride);
std::string FormatAsCode(const UsernameCode& code, Color codeColor);

}  // namespace Vantrell::Utils::Extensions
