// What an animal wears, for tools and sample data that have no player: item ids by AccessoryIndex, the animal first.
// That is not the order of an AnimalState's outfit.
#pragma once

#include <string>
#include <vector>

#include "foundation/json/fields.h"
#include "model/items/item_kinds.h"

namespace Vantrell::Game {

struct Outfit {
    struct Defaults {
        static constexpr int DefaultAnimalId = 1000, DefaultWinAnimationId = 37000;
    };
    struct Choice {
        std::string Title;
        int ItemId;
    };

    static Outfit GetDefaultOutfit();

    int GetAccessory(AccessoryIndex slot) const;  // 0 for nothing
    void SetAccessory(AccessoryIndex slot, int itemId);
    void SetAvatarComponents(const std::vector<int>& components);  // too short a list gives the defaults

    bool Equals(const Outfit& other) const;  // as far as this one's list goes
    std::string ToString() const;

    // What the catalogue has for a slot, with "None" first unless it is the animal's. Skins are those of its animal.
    std::vector<Choice> GetChoices(AccessoryIndex slot) const;
    std::vector<Choice> GetProductNameId(int minId, int maxId, bool addNone) const;

    std::vector<int> AvatarComponentList;

    static constexpr auto Fields() { return FieldList(Field("a", &Outfit::AvatarComponentList)); }
};

}  // namespace Vantrell::Game
