/*
 * Reduces a reward to at most one icon for each of four slots, plus the champion's shield.
 * GetElitesRewardSlot decides where a product belongs, Show clears the slots and fills them from
 * the counts, and ShowForIndex looks the reward up in the configuration before it calls Show.
 */
#include "ui/leaderboards/elites_rewards.h"

#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/items/item_kinds.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

const ObjectType<ElitesRewardIcons> ElitesRewardIcons::Type{
    "ElitesRewardIcons",
    Field<&ElitesRewardIcons::_cosmeticIcon>(),
    Field<&ElitesRewardIcons::_playerIcon>(),
    Field<&ElitesRewardIcons::_chestIcon>(),
    Field<&ElitesRewardIcons::_currencyIcon>(),
    Required<&ElitesRewardIcons::_reigningChampionIcon>(),
    Required<&ElitesRewardIcons::_surprise>(),
};

// The tests run in order and the first match decides, so a product that fits several kinds goes to
// the earliest slot.
std::optional<ElitesRewardSlot> GetElitesRewardSlot(int productId, int quantity) {
    if (quantity <= 0) return {};
    if (ItemKinds::IsLeaderboardCosmeticReward(productId)) return ElitesRewardSlot::Cosmetic;
    if (ItemKinds::IsPlayerIcon(productId)) return ElitesRewardSlot::PlayerIcon;
    if (ItemKinds::IsLootChest(productId)) return ElitesRewardSlot::Chest;
    if (ItemKinds::IsCurrency(productId)) return ElitesRewardSlot::Currency;
    return {};
}

void ElitesRewardIcons::Show(const ItemCounts& rewards) {
    // The order must match ElitesRewardSlot, whose values serve as indexes here: Currency is 3 and
    // so finds _currencyIcon.
    const Slot* const slots[] = {&_cosmeticIcon, &_playerIcon, &_chestIcon, &_currencyIcon};
    // Everything is hidden first, so that nothing remains from an earlier reward.
    for (const Slot* slot : slots) slot->Icon->GetObject()->SetActive(false);
    _reigningChampionIcon->SetActive(false);

    for (const auto& [productId, quantity] : rewards) {
        const std::optional<ElitesRewardSlot> kind = GetElitesRewardSlot(productId, quantity);
        if (!kind) continue;
        const Slot& slot = *slots[static_cast<int>(*kind)];
        Sprite* sprite = QelmSpriteMapper::Instance().GetProductIcon(productId);
        slot.Icon->SetSprite(sprite ? sprite : _surprise.Get());
        slot.Icon->GetObject()->SetActive(true);
        // One chest shows no number, while one coin shows "1". The empty text also wipes an amount
        // left from before.
        const bool isCounted = quantity > 1 || kind == ElitesRewardSlot::Currency;
        Utils::Extensions::SetTextSafe(slot.Amount, isCounted ? std::to_string(quantity) : "");
    }
}

void ElitesRewardIcons::ShowForIndex(int index, ElitesLeagueType league) {
    Show(Config::Awards().GameModes.ElitesConfig.GetReward(league, index));
    // Has to follow Show, which switches the shield off.
    _reigningChampionIcon->SetActive(index == 0 && league == ElitesLeagueType::Global);
}

}  // namespace Vantrell::Game
