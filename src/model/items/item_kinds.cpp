/*
 * Translates between the places where an animal wears something and the category codes of item
 * ids, both ways through one table.
 */
#include "model/items/item_kinds.h"

#include "foundation/log.h"

namespace Vantrell::Game {

namespace {

// The order must follow the enum: Skin is 5, so 2000 comes sixth.
constexpr int kindsWorn[] = {1000, 3000, 4000, 5000, 6000, 2000, 34000, 37000};  // by AccessoryIndex

}  // namespace

int ItemKinds::GetAccessoryIndexId(AccessoryIndex category) {
    // Invalid is -1, which becomes a huge size_t and fails the range check below.
    const auto index = static_cast<size_t>(category);
    return index < std::size(kindsWorn) ? kindsWorn[index] : -1;
}

AccessoryIndex ItemKinds::GetAccessoryIndex(int productId) {
    const int kind = ItemIdIndices::GetCategoryCode(productId);
    for (size_t index = 0; index < std::size(kindsWorn); ++index) {
        if (kindsWorn[index] == kind) return static_cast<AccessoryIndex>(index);
    }
    Core::Log::Loggers::Config.Error("Unknown {0} for item id: {1}. Expected category id: {2}", "AccessoryIndex",
                                     productId, kind);
    return AccessoryIndex::Invalid;
}

}  // namespace Vantrell::Game
