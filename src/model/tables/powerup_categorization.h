// The colour, pictures and name of each category of powerups, and of abilities and talents, which have none.
// Pictures are names of sprites.
#pragma once

#include <string>
#include <vector>

#include "foundation/color.h"
#include "model/config/authored_records.h"
#include "simulation/config/powerups/powerup_category.h"

namespace Vantrell::Game {

struct CategoryInfo {
    static constexpr auto NoCategory = static_cast<Qelm::PowerupCategory>(-10);

    std::string LocalizationTerm() const;
    bool ShowCategory() const { return Category >= Qelm::PowerupCategory::None; }

    Qelm::PowerupCategory Category = NoCategory;
    Vantrell::Color Color;
    std::string CategoryIcon;
    std::string InGamePowerupBackground;
    std::string KillFeedPowerupBackground;
    std::string UiPowerupPowerupBackground;
    std::string UiPowerupCategoryBackground;
    std::string LocalizationTermOverride;  // empty where the term follows from the category

    static constexpr auto Fields() {
        return FieldList(
            Field<&CategoryInfo::Category>(), Field<&CategoryInfo::Color>(), Field<&CategoryInfo::CategoryIcon>(),
            Field<&CategoryInfo::InGamePowerupBackground>(), Field<&CategoryInfo::KillFeedPowerupBackground>(),
            Field<&CategoryInfo::UiPowerupPowerupBackground>(), Field<&CategoryInfo::UiPowerupCategoryBackground>(),
            Field<&CategoryInfo::LocalizationTermOverride>());
    }
};

class PowerupCategorization : public AuthoredRecord<PowerupCategorization> {
public:
    static constexpr std::string_view Path = "PowerupCategoryInfo";

    static const CategoryInfo& GetAbilityInfo() { return Instance()._ability; }
    static const CategoryInfo& GetPassiveInfo() { return Instance()._passive; }
    static const CategoryInfo* TryGetPowerupCategoryInfo(Qelm::PowerupCategory category);  // null when there is none
    static const CategoryInfo& GetPowerupCategoryInfo(Qelm::PowerupCategory category);     // or warns, and is empty

    static constexpr auto Fields() {
        return FieldList(Field("Ability", &PowerupCategorization::_ability),
                         Field("Passive", &PowerupCategorization::_passive),
                         Field("Categories", &PowerupCategorization::_categoriesInfo));
    }

private:
    CategoryInfo _ability;
    CategoryInfo _passive;
    std::vector<CategoryInfo> _categoriesInfo;
};

}  // namespace Vantrell::Game
