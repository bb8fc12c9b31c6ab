/*
 * Works out the entries of a slot, their marks and the effect of a tap, and keeps no state of its
 * own. All of it rests on one reading of ids: SlotOfEntry finds the slot even for a negative
 * entry, and SlotHolds treats the different forms of an empty slot as one. A new kind of first
 * entry in GetAccessoryEntries would have to be understood by both.
 */
#include "ui/outfits/accessory_rules.h"

#include "app/screens/scene_manager.h"
#include "avatars/catalogue/animal_mapper.h"
#include "model/config/config.h"
#include "model/items/outfit.h"
#include "model/store/store_configuration.h"
#include "ui/outfits/outfit_commit.h"

namespace Vantrell::Game {
namespace {

// The sign is dropped because the entry for nothing is the negated category, which leads to the
// same slot as the items in it.
AccessoryIndex SlotOfEntry(int productId) {
    return ItemKinds::IsAnimal(productId) ? AccessoryIndex::Skin : ItemKinds::GetAccessoryIndex(std::abs(productId));
}

// An empty slot holds the entry for nothing, the animal's own fur or the usual celebration.
bool SlotHolds(int value, int productId) {
    const bool isDefault =
        productId < 1 || ItemKinds::IsAnimal(productId) || productId == AnimalMapper::DefaultWinAnimationId;
    // A stored 0 matches the entry for nothing but not an ordinary item. A stored item matches
    // only its own id.
    return value == productId || (value < 1 && isDefault);
}

bool IsForSlot(const Product& product, AccessoryIndex slot, int animalId) {
    return !product.Hidden && ItemKinds::IsAccessoryIndex(product.ProductId, slot) &&
           (slot != AccessoryIndex::Skin || product.AnimalId == animalId);
}

}  // namespace

std::vector<AccessoryModel> GetAccessoryEntries(AccessoryIndex slot, int animalId) {
    const bool isSkin = slot == AccessoryIndex::Skin;
    const bool listsAll = !SceneManager::IsSceneLoaded(Scene::AnimalDetails);
    std::vector<AccessoryModel> entries;
    // Win animations get no entry for nothing, as SlotHolds lets the default celebration stand for
    // the empty slot.
    if (slot != AccessoryIndex::WinAnimation)
        entries.push_back({isSkin ? animalId : -ItemKinds::GetAccessoryIndexId(slot)});
    for (const auto& [id, product] : Config::Store().All) {
        if (IsForSlot(product, slot, animalId) && (isSkin || listsAll || OwnsLook(id)))
            entries.push_back({id, product.Rarity});
    }
    return entries;
}

bool IsAnythingMissing(AccessoryIndex slot, int animalId) {
    // Hidden products are left out by IsForSlot, so they do not count as missing.
    return std::ranges::any_of(Config::Store().All, [&](const auto& entry) {
        return IsForSlot(entry.second, slot, animalId) && !OwnsLook(entry.first);
    });
}

AccessoryMarks GetAccessoryMarks(int productId, const Qelm::AnimalState& working, const Qelm::AnimalState& saved) {
    const AccessoryIndex slot = SlotOfEntry(productId);
    const int current = Utils::Extensions::GetAccessory(working, slot);
    // With 40 saved and an unowned 55 tried on, 55 is selected and locked while 40 stays equipped.
    // If 55 is owned, it is both selected and equipped, even before it is saved.
    const int kept = OwnsLook(current) ? current : Utils::Extensions::GetAccessory(saved, slot);
    return {.Equipped = SlotHolds(kept, productId),
            .Selected = SlotHolds(current, productId),
            .Locked = !OwnsLook(productId)};
}

void ToggleAccessory(Qelm::AnimalState& working, int productId) {
    const AccessoryIndex slot = SlotOfEntry(productId);
    const bool takesOff = productId < 0 || productId == Utils::Extensions::GetAccessory(working, slot);
    // A skin is taken off by writing the animal's own id, other slots by writing 0. Tapping the
    // own fur twice therefore writes the same id again.
    const int nothing = slot == AccessoryIndex::Skin ? working.id : 0;
    Utils::Extensions::SetAccessory(working, slot, takesOff ? nothing : productId);
}

}  // namespace Vantrell::Game
