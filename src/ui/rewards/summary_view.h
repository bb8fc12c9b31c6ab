// The last stage of the reward screen: all that was received, tile by tile. It stays until its button hides it.
#pragma once

#include "ui/rewards/product_view.h"

namespace Vantrell::Game {

class ItemReward::SummaryView final : public RewardView {
public:
    static const ObjectType<SummaryView> Type;

    bool Show(const ItemRewardData& data) override;
    void Continue() override { _skip = true; }
    void FullReset() override;

private:
    struct Entry {
        Ref<ViewBase> View;
        ItemRewardData::Item Item;
    };

    Routine ShowTiles(std::vector<Entry> entries);
    Routine Pause(float seconds);

    RewardViews _views;         // to be copied
    Ref<Transform> _container;  // the tiles shrink until they fit into it
    Vector2 _slotSize{300, 340};
    Ref<SceneObject> _finishedButton;
    float _sequenceDelay = 0.125f, _sequenceInterval = 0.25f;  // seconds before the first tile, and after each

    bool _skip = false;
};

}  // namespace Vantrell::Game
