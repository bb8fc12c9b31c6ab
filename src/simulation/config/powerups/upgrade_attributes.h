// The figures of a powerup that the screens show to its owner. The race doesn't read them.
#pragma once

#include <algorithm>
#include <array>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "foundation/json/fields.h"

namespace Vantrell::Qelm {

// Holds the labels and values that describe a powerup's upgrades on screen, as plain data listed
// member by member in Fields. The DeclaredNames overloads pair the enumerators with their text,
// and PowerupUpgradeAttributesConfig keeps the attributes in a vector and finds one by its Term.
// The enums are scoped, which lets the Length and Strength fields share their names with
// enumerators of DisplayType.
struct UpgradeAttribute {
    enum class DisplayType {
        None,
        Percentage,
        RawValue,
        Seconds,
        Strength,
        Length,
        RawPercentageOfTopSpeed,
        RelativePercentage
    };
    enum class LengthType { None, VeryShort, Short, Medium, Long, VeryLong };
    enum class StrengthType { None, VeryWeak, Weak, Medium, Strong, VeryStrong };

    DisplayType Display = DisplayType::None;
    LengthType Length = LengthType::None;
    RawJson Value;
    StrengthType Strength = StrengthType::None;
    std::string PrefixTerm;
    std::string SuffixTerm;
    std::string Term;
    std::string TitleTerm;

    static constexpr auto Fields() {
        using Self = UpgradeAttribute;
        return FieldList(Field<&Self::Display>(), Field<&Self::Length>(), Field<&Self::Value>(),
                         Field<&Self::Strength>(), Field<&Self::PrefixTerm>(), Field<&Self::SuffixTerm>(),
                         Field<&Self::Term>(), Field<&Self::TitleTerm>());
    }
};

struct PowerupUpgradeAttributesConfig {
    // The first with this term; null when there is none.
    const UpgradeAttribute* TryGet(std::string_view term) const {
        // Compares the whole Term, case included, so an empty term finds the first attribute whose
        // own Term is empty. The pointer leads into the vector and dangles once the vector
        // reallocates or is destroyed.
        const auto found = std::ranges::find(UpgradeAttributes, term, &UpgradeAttribute::Term);
        return found == UpgradeAttributes.end() ? nullptr : &*found;
    }

    std::vector<UpgradeAttribute> UpgradeAttributes;

    static constexpr auto Fields() { return FieldList(Field<&PowerupUpgradeAttributesConfig::UpgradeAttributes>()); }
};

constexpr auto DeclaredNames(UpgradeAttribute::DisplayType) {
    using enum UpgradeAttribute::DisplayType;
    // Each text decays to const char*, so names of different lengths still give one pair type and
    // the array's type and size can be deduced. The size follows the entries, not the enum: a new
    // enumerator needs its own pair here, and the compiler won't ask for it.
    return std::array{std::pair{None, "None"},
                      std::pair{Percentage, "Percentage"},
                      std::pair{RawValue, "RawValue"},
                      std::pair{Seconds, "Seconds"},
                      std::pair{Strength, "Strength"},
                      std::pair{Length, "Length"},
                      std::pair{RawPercentageOfTopSpeed, "RawPercentageOfTopSpeed"},
                      std::pair{RelativePercentage, "RelativePercentage"}};
}

constexpr auto DeclaredNames(UpgradeAttribute::LengthType) {
    using enum UpgradeAttribute::LengthType;
    return std::array{std::pair{None, "None"},     std::pair{VeryShort, "VeryShort"}, std::pair{Short, "Short"},
                      std::pair{Medium, "Medium"}, std::pair{Long, "Long"},           std::pair{VeryLong, "VeryLong"}};
}

constexpr auto DeclaredNames(UpgradeAttribute::StrengthType) {
    using enum UpgradeAttribute::StrengthType;
    return std::array{std::pair{None, "None"},     std::pair{VeryWeak, "VeryWeak"},
                      std::pair{Weak, "Weak"},     std::pair{Medium, "Medium"},
                      std::pair{Strong, "Strong"}, std::pair{VeryStrong, "VeryStrong"}};
}

}  // namespace Vantrell::Qelm
