// What the end of an Elites season shows: a card for each of the usual kinds of prize, a small tile for whatever else
// came out of the baskets, and confetti in the colours of the place. Places are counted from 0.
#pragma once

#include <vector>

#include "model/items/item_counts.h"
#include "model/season/elites_reward.h"
#include "platform/art/gradient.h"
#include "platform/objects/component.h"

namespace Vantrell {
class LocalizedText;
class ParticleSystem;
}  // namespace Vantrell

namespace Vantrell::Game {

class ProductPicture;
class TriggerSound;

// A card or tile. It is filled while it is out of sight, and starts when it is revealed.
class ItemElitesRewardsView : public Component {
public:
    static const ObjectType<ItemElitesRewardsView> Type;

    void Set(int productId, int quantity);

protected:
    int _productId = 0, _quantity = 0;

private:
    Ref<ProductPicture> _icon;  // none where the card has a picture of its own
    Ref<LocalizedText> _title, _quantityParams;
};

class ElitesRewardsPresenter final : public Component {
public:
    static const ObjectType<ElitesRewardsPresenter> Type;

    void SetRewardsViews(const ItemCounts& rewards, const ElitesRewardActionData& data);

private:
    struct Views {
        Ref<ItemElitesRewardsView> Tokens, Coins, Gems, PodiumEffects, PlayerIcons, ReginingShield;
        static constexpr auto Fields() {
            return FieldList(Field<&Views::Tokens>(), Field<&Views::Coins>(), Field<&Views::Gems>(),
                             Field<&Views::PodiumEffects>(), Field<&Views::PlayerIcons>(),
                             Field<&Views::ReginingShield>());
        }
    };

    ItemElitesRewardsView* GetView(int productId) const;  // null for a kind without a card

    Views _views;
    Ref<SceneObject> _tiles, _tileTemplate;
    Ref<SceneObject> _racer;  // the player's animal, unless it wears the new effect on a card
};

class ConfettiElitesRewards final : public Component {
public:
    static const ObjectType<ConfettiElitesRewards> Type;

    void StartConfettiEffects(int position, ElitesLeagueType leagueType);  // nothing for a place without colours

private:
    struct ConfettiParams {
        ElitesLeagueType LeagueType = ElitesLeagueType::None;
        int MinPosition = 0, MaxPosition = 0;
        Gradient ColourRange;
        static constexpr auto Fields() {
            return FieldList(Field<&ConfettiParams::LeagueType>(), Field<&ConfettiParams::MinPosition>(),
                             Field<&ConfettiParams::MaxPosition>(), Field<&ConfettiParams::ColourRange>());
        }
    };

    std::vector<ConfettiParams> Params;
    Ref<ParticleSystem> _leftConfetti, _rightConfetti;
    Ref<TriggerSound> _triggerSound;
};

}  // namespace Vantrell::Game
