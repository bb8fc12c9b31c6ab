/*
 * Searches the authored rules for the name of a quest's sprite. Between these methods an empty
 * name means that there is no picture, and TryGet turns it into an empty optional for the caller.
 */
#include "widgets/sprites/quest_icons.h"

#include "model/items/item_kinds.h"
#include "platform/art/sprite.h"

namespace Vantrell::Game {

std::optional<std::string> QuestIconsConfig::TryGet(const Qelm::QuestDefinition& quest) {
    std::string sprite = Instance().GetIcon(quest);
    if (sprite.empty()) return {};
    return sprite;
}

std::string QuestIconsConfig::GetIcon(const Qelm::QuestDefinition& quest) const {
    const bool namesProduct = quest.resourceId >= 1;
    for (const QuestResource& rule : _resources) {
        if (rule.Resource != quest.resource) continue;
        if (!rule.Sprite.empty() && (rule.DisableResourceIdOverride || !namesProduct)) return rule.Sprite;
        // The first rule for a resource settles the matter: if it is passed over, later rules for
        // the same resource aren't tried.
        break;
    }
    // A quest that names a product ends here. If no atlas has the sprite the result is empty, and
    // the objective's sprite isn't tried.
    if (namesProduct) return GetProductIcon(quest.resourceId);
    for (const QuestType& rule : _types) {
        if (rule.Type == quest.type) return rule.Sprite;
    }
    return {};
}

std::string QuestIconsConfig::GetProductIcon(int productId) const {
    const bool isPortrait = _useAnimalProfileIcons && ItemKinds::IsAnimal(productId);
    // The order of the atlases matters: the first that holds the sprite wins.
    for (const std::string& atlas : _atlases) {
        std::string sprite = Format("{0}/{1}", atlas, isPortrait ? ItemKinds::AnimalIdToIconId(productId) : productId);
        if (FindAsset<Sprite>(sprite)) return sprite;
    }
    return {};
}

}  // namespace Vantrell::Game
