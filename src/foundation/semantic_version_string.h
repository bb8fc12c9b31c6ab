// A version such as 2.10.1, ordered by its numbers. An absent one, an empty std::optional, is lower than every version.
#pragma once

#include <compare>
#include <concepts>
#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

namespace Vantrell::Util {

class SemanticVersionString {
public:
    SemanticVersionString() = default;  // 0.0.0

    // An empty text is 0.0.0. What follows the third number doesn't count.
    // Throws std::invalid_argument when there are fewer than three, or something else than numbers.
    template <std::convertible_to<std::string_view> Text>
    SemanticVersionString(const Text& text) {
        Read(text);
    }

    // For texts from outside: one that is no version is logged and means that the version is unknown.
    static std::optional<SemanticVersionString> TryRead(std::string_view text);

    int32_t Major() const { return _major; }
    int32_t Minor() const { return _minor; }
    int32_t Patch() const { return _patch; }

    SemanticVersionString& IncrementMajor();
    SemanticVersionString& IncrementMinor();
    SemanticVersionString& IncrementPatch();

    auto operator<=>(const SemanticVersionString&) const = default;
    static SemanticVersionString Min(const SemanticVersionString& a, const SemanticVersionString& b) {
        return b < a ? b : a;
    }

    int32_t GetHashCode() const;
    std::string ToString() const;
    operator std::string() const { return ToString(); }

private:
    void Read(std::string_view text);

    int32_t _major = 0;
    int32_t _minor = 0;
    int32_t _patch = 0;
};

}  // namespace Vantrell::Util
