/*
 * Parses dotted version texts, counts their parts up, and turns a version into a hash or back into
 * text. Read does the parsing for the constructor and throws on bad input; TryRead goes through
 * that constructor and turns the exception into a logged warning and an empty result.
 */
#include "foundation/semantic_version_string.h"

#include <algorithm>
#include <stdexcept>

#include "foundation/format.h"
#include "foundation/log.h"
#include "foundation/text/numbers.h"

namespace Vantrell::Util {

namespace {

// The whole text has to be one number; white space around it and a sign may be there.
std::optional<int32_t> Number(std::string_view text) {
    constexpr std::string_view whiteSpace = " \t\n\v\f\r";
    // Text of nothing but white space gives npos here, which min cuts down to the size, so that an
    // empty text remains.
    text.remove_prefix(std::min(text.find_first_not_of(whiteSpace), text.size()));
    text = text.substr(0, text.find_last_not_of(whiteSpace) + 1);
    // Without the second test, "+-5" would lose its plus and be read as -5.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    return ParseNumber<int32_t>(text);
}

}  // namespace

void SemanticVersionString::Read(std::string_view text) {
    if (text.empty()) return;
    std::string_view rest = text;
    for (int32_t* part : {&_major, &_minor, &_patch}) {
        const size_t length = std::min(rest.find('.'), rest.size());
        const auto number = Number(rest.substr(0, length));
        if (!number) throw std::invalid_argument(Format("This is no version: {0}", text));
        *part = *number;
        rest.remove_prefix(std::min(length + 1, rest.size()));
    }
}

std::optional<SemanticVersionString> SemanticVersionString::TryRead(std::string_view text) {
    try {
        return SemanticVersionString(text);
    } catch (const std::invalid_argument& exception) {
        Core::Log::Loggers::System.Warn(exception.what());
        return {};
    }
}

SemanticVersionString& SemanticVersionString::IncrementMajor() {
    ++_major;
    _minor = 0;
    _patch = 0;
    return *this;
}

SemanticVersionString& SemanticVersionString::IncrementMinor() {
    ++_minor;
    _patch = 0;
    return *this;
}

SemanticVersionString& SemanticVersionString::IncrementPatch() {
    ++_patch;
    return *this;
}

int32_t SemanticVersionString::GetHashCode() const {
    // Unsigned, so that large parts wrap around where a signed overflow would be undefined. For
    // 1.2.3, upper is 397 ^ 2 = 399, and the result is 158403 ^ 3 = 158400.
    const uint32_t upper = (static_cast<uint32_t>(_major) * 397) ^ static_cast<uint32_t>(_minor);
    return static_cast<int32_t>((upper * 397) ^ static_cast<uint32_t>(_patch));
}

std::string SemanticVersionString::ToString() const { return Format("{0}.{1}.{2}", _major, _minor, _patch); }

}  // namespace Vantrell::Util
