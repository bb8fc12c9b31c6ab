// The sections of the shop: which offers they show, or which products they always have.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "foundation/collections/ordered_map.h"
#include "foundation/json/fields.h"

namespace Vantrell::Game {

struct CategoryNames {
    static constexpr std::string_view Accessories = "accessories";
    static constexpr std::string_view Skins = "skins";
    static constexpr std::string_view DailyDeals = "dailyDeals";
    static constexpr std::string_view Animals = "animals";
};

struct ShopCategoryConfig {
    struct OfferCategory {
        std::vector<std::string> TypesToShow;  // categories of offers
        static constexpr auto Fields() { return FieldList(Field<&OfferCategory::TypesToShow>()); }
    };
    struct StaticCategory {
        std::vector<int> Products;  // item ids, in the order in which they are shown
        static constexpr auto Fields() { return FieldList(Field<&StaticCategory::Products>()); }
    };
    struct CategoriesConfig {
        OrderedMap<std::string, OfferCategory> Offers;
        OrderedMap<std::string, StaticCategory> Static;
        std::string LevelUpOfferTag = "levelUp";
        static constexpr auto Fields() {
            return FieldList(Field<&CategoriesConfig::Offers>(), Field<&CategoriesConfig::Static>(),
                             Field<&CategoriesConfig::LevelUpOfferTag>());
        }
    };

    // Null for a section that there isn't.
    const OfferCategory* TryGetOfferCategoryConfig(std::string_view category) const {
        const auto found = Categories.Offers.find(category);
        return found == Categories.Offers.end() ? nullptr : &found->second;
    }
    const StaticCategory* TryGetStaticCategoryConfig(std::string_view category) const {
        const auto found = Categories.Static.find(category);
        return found == Categories.Static.end() ? nullptr : &found->second;
    }

    CategoriesConfig Categories;

    static constexpr auto Fields() { return FieldList(Field<&ShopCategoryConfig::Categories>()); }
};

}  // namespace Vantrell::Game
