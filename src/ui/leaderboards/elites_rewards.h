// What a place in an Elites league wins, as a few icons: the one rule for the boards, the hub and the league's page.
// The template is Leaderboards/ElitesRewards. Places are counted from 0 here, as in the configuration.
#pragma once

#include <optional>

#include "model/items/item_counts.h"
#include "model/season/elites_reward.h"
#include "platform/canvas/image.h"
#include "platform/text/text.h"

namespace Vantrell::Game {

enum class ElitesRewardSlot { Cosmetic, PlayerIcon, Chest, Currency };

// None for what has no icon: other kinds of product, and none of a thing.
std::optional<ElitesRewardSlot> GetElitesRewardSlot(int productId, int quantity);

class ElitesRewardIcons final : public Component {
public:
    static const ObjectType<ElitesRewardIcons> Type;

    void Show(const ItemCounts& rewards);                   // of several products for one slot, the last
    void ShowForIndex(int index, ElitesLeagueType league);  // the world's best also gets the champion's shield

private:
    struct Slot {
        Ref<Image> Icon;
        Ref<Text> Amount;
        static constexpr auto Fields() { return FieldList(Field<&Slot::Icon>(), Field<&Slot::Amount>()); }
    };

    Slot _cosmeticIcon, _playerIcon, _chestIcon, _currencyIcon;
    Ref<SceneObject> _reigningChampionIcon;
    Ref<Sprite> _surprise;  // for things to wear, which have no sprite
};

}  // namespace Vantrell::Game
