/*
 * Keeps an outfit as a list of item ids indexed by slot, and lists what the catalogue offers for
 * each slot. Reads and writes go through the accessors, which pass over the invalid slot. The
 * choice of skins depends on the animal already set in the outfit, so that has to be set first.
 */
#include "ui/avatars/catalogue/outfit.h"

#include <algorithm>

#include "foundation/json/write_json.h"
#include "model/store/store_configuration.h"
#include "simulation/player_data/animal_state.h"

namespace Vantrell::Game {

Outfit Outfit::GetDefaultOutfit() {
    Outfit outfit;
    outfit.SetAccessory(AccessoryIndex::Animal, Defaults::DefaultAnimalId);
    outfit.SetAccessory(AccessoryIndex::WinAnimation, Defaults::DefaultWinAnimationId);
    return outfit;
}

int Outfit::GetAccessory(AccessoryIndex slot) const {
    return slot == AccessoryIndex::Invalid ? 0 : Qelm::EntryOrZero(AvatarComponentList, static_cast<int>(slot));
}

void Outfit::SetAccessory(AccessoryIndex slot, int itemId) {
    if (slot != AccessoryIndex::Invalid) Qelm::SetEntry(AvatarComponentList, static_cast<int>(slot), itemId);
}

void Outfit::SetAvatarComponents(const std::vector<int>& components) {
    const std::vector<int> defaults = GetDefaultOutfit().AvatarComponentList;
    const std::vector<int>& source = components.size() < defaults.size() ? defaults : components;
    // Copies as many slots as the default outfit has, and ignores further entries.
    for (int slot = 0; slot < std::ssize(defaults); ++slot) SetAccessory(AccessoryIndex(slot), source[slot]);
}

bool Outfit::Equals(const Outfit& other) const {
    // True when this list is the beginning of the other, so the order matters: {1000, 5} equals
    // {1000, 5, 7}, but not the other way round.
    return std::ranges::mismatch(AvatarComponentList, other.AvatarComponentList).in1 == AvatarComponentList.end();
}

std::string Outfit::ToString() const { return WriteJson(*this); }

std::vector<Outfit::Choice> Outfit::GetChoices(AccessoryIndex slot) const {
    const int first = ItemKinds::GetAccessoryIndexId(slot);
    return GetProductNameId(first, first + 999, slot != AccessoryIndex::Animal);
}

std::vector<Outfit::Choice> Outfit::GetProductNameId(int minId, int maxId, bool addNone) const {
    constexpr int longestGap = 10;
    std::vector<Choice> choices;
    if (addNone) choices.push_back({"None", 0});
    for (int id = minId, gap = 0; id <= maxId && gap < longestGap; ++id) {
        const Product* product = StoreConfiguration::GetProduct(id);
        // Ten missing ids in a row end the search: after a product at 37000, with 37001 to 37010
        // missing, 37011 is not looked at. Skins of other animals are filtered out only
        // afterwards, so they still count as found.
        gap = product ? 0 : gap + 1;
        if (!product) continue;
        if (product->Is(ProductKind::Skin) && product->AnimalId != GetAccessory(AccessoryIndex::Animal)) continue;
        choices.push_back({product->Title, id});
    }
    return choices;
}

}  // namespace Vantrell::Game
