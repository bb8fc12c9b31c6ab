/*
 * Finds how a category of powerups is presented by searching the authored list, and works out the
 * term of its name. One lookup reports a miss with null, the other builds on it and always gives a
 * usable reference.
 */
#include "model/tables/powerup_categorization.h"

#include "foundation/text/unicode.h"

namespace Vantrell::Game {

using Core::Log::Loggers;

std::string CategoryInfo::LocalizationTerm() const {
    return LocalizationTermOverride.empty() ? "POWERUPS/CATEGORY_" + ToUpperAscii(ToText(Category))
                                            : LocalizationTermOverride;
}

const CategoryInfo* PowerupCategorization::TryGetPowerupCategoryInfo(Qelm::PowerupCategory category) {
    // If a category is listed twice, the first entry wins.
    for (const CategoryInfo& info : Instance()._categoriesInfo) {
        if (info.Category == category) return &info;
    }
    return nullptr;
}

const CategoryInfo& PowerupCategorization::GetPowerupCategoryInfo(Qelm::PowerupCategory category) {
    // Static because a reference to it is returned; its category stays NoCategory.
    static const CategoryInfo empty;
    if (const CategoryInfo* info = TryGetPowerupCategoryInfo(category)) return *info;
    // An empty list gets its own warning, since then every category would be missing.
    if (Instance()._categoriesInfo.empty()) {
        Loggers::System.Warn("Couldn't find a powerup categorization object to use.");
    } else {
        Loggers::System.Warn("Couldn't find a category info for the type of {0}.", category);
    }
    return empty;
}

}  // namespace Vantrell::Game
