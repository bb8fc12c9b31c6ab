// What a loot chest may hold and how likely each kind is, as the server publishes it.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "foundation/collections/compare_sort.h"
#include "foundation/format.h"
#include "foundation/json/fields.h"

namespace Vantrell::Game {

// Describes what a chest may hold as a list of entries and puts that list in order for showing.
// Each entry pairs a category with the way it is picked and its likelihood; the box sorts its
// entries through their CompareTo. The enums are tied to their DeclaredNames tables, so a new
// value needs a line there as well.
enum class GachaCategoryUserFacingType : int {
    Unknown,
    Coins,
    Gems,
    AnimalExperience,
    AnimalStars = AnimalExperience,
    Animal,
    Accessory,
    NormalPowerup,
    SpecialPowerup
};

constexpr auto DeclaredNames(GachaCategoryUserFacingType) {
    using enum GachaCategoryUserFacingType;
    // AnimalStars has the same value as AnimalExperience, 3, so two names lead to one value, and a
    // search by value meets two entries. The pairs hold the names as plain pointers, which lets
    // texts of different length share one array.
    return std::array{std::pair{Unknown, "Unknown"},
                      std::pair{Coins, "Coins"},
                      std::pair{Gems, "Gems"},
                      std::pair{AnimalExperience, "AnimalExperience"},
                      std::pair{AnimalStars, "AnimalStars"},
                      std::pair{Animal, "Animal"},
                      std::pair{Accessory, "Accessory"},
                      std::pair{NormalPowerup, "NormalPowerup"},
                      std::pair{SpecialPowerup, "SpecialPowerup"}};
}

// The order of these values is also the order of sorting, since CompareTo compares them as
// numbers.
enum class GachaPoolPickerType : int { Guaranteed, Random, Weighted };

constexpr auto DeclaredNames(GachaPoolPickerType) {
    using enum GachaPoolPickerType;
    return std::array{std::pair{Guaranteed, "Guaranteed"}, std::pair{Random, "Random"},
                      std::pair{Weighted, "Weighted"}};
}

struct GachaCategoryUserFacingDescription {
    // What is certain comes first, then the rarest. Not for the standard sorts: of two equal ones, each comes first.
    int CompareTo(const GachaCategoryUserFacingDescription& other) const {
        // The picker outweighs the likelihood: a Random entry of 90% still comes before a Weighted
        // one of 1%.
        if (PickerType != other.PickerType) return PickerType < other.PickerType ? -1 : 1;
        // Among certain entries the likelihood isn't looked at.
        if (PickerType == GachaPoolPickerType::Guaranteed) return 0;
        // Of 20% and 5%, the 20% entry gets 1 and so goes behind.
        return Likelihood > other.Likelihood ? 1 : -1;
    }
    std::string ToString() const { return Format("{0} {1}%", Category, Likelihood); }

    GachaCategoryUserFacingType Category = GachaCategoryUserFacingType::Unknown;
    GachaPoolPickerType PickerType = GachaPoolPickerType::Guaranteed;
    float Likelihood = 0;  // in percent
    std::optional<int> Rarity;

    static constexpr auto Fields() {
        return FieldList(Field<&GachaCategoryUserFacingDescription::Category>(),
                         Field<&GachaCategoryUserFacingDescription::PickerType>(),
                         Field<&GachaCategoryUserFacingDescription::Likelihood>(),
                         Field<&GachaCategoryUserFacingDescription::Rarity>());
    }
};

// The box is itself the vector. That has no virtual destructor, so a box must not be deleted
// through a pointer to its base.
struct GachaBoxUserFacingDescription : std::vector<GachaCategoryUserFacingDescription> {
    void Sort() {
        // Guaranteed, Random 40% and Random 3% end up as Guaranteed, Random 3%, Random 40%.
        Utils::Extensions::SortByComparison(*this, [](const auto& a, const auto& b) { return a.CompareTo(b); });
    }
};

}  // namespace Vantrell::Game
