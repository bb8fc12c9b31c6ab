#include "model/display/player_names.h"

#include "foundation/format.h"

namespace Vantrell::Utils::Extensions {

namespace {

std::string InColor(std::string_view text, Color color) {
    return Vantrell::Format("<color={0}>{1}</color>", color.ToHex(), text);
}

std::string InMaterial(const UsernameCode& code, std::string_view material) {
    return Vantrell::Format("<material=\"{0}\">#{1}</material>", material, code.Text);
}

}  // namespace

std::string FormatAsUsername(std::string_view userName, const UsernameCode& code) {
    return std::string(userName) + "#" + code.Text;
}

std::string FormatAsUsername(std::string_view userName, const UsernameCode& code,
                             std::string_view codeMaterialOverride) {
    return std::string(userName) + InMaterial(code, codeMaterialOverride);
}

std::string FormatAsUsername(std::string_view userName, const UsernameCode& code, Color codeColor) {
    return std::string(userName) + FormatAsCode(code, codeColor);
}

std::string FormatAsUsername(std::string_view userName, const UsernameCode& code, Color codeColor,
                             std::string_view codeMaterialOverride) {
    return std::string(userName) + InColor(InMaterial(code, codeMaterialOverride), codeColor);
}

std::string FormatAsUsername(std::string_view userName, const UsernameCode& code, Color nameColor, Color codeColor) {
    return FormatAsUsername(InColor(userName, nameColor), code, codeColor);
}

std::string FormatAsUsername(std::string_view userName, const UsernameCode& code, Color nameColor, Color codeColor,
                             std::string_view codeMaterialOverride) {
    return FormatAsUsername(InColor(userName, nameColor), code, codeColor, codeMaterialOverride);
}

std::string FormatAsCode(const UsernameCode& code, Color codeColor) { return InColor("#" + code.Text, codeColor); }

}  // namespace Vantrell::Utils::Extensions
