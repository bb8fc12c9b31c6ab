// The stages of the reward screen, and the one that shows the items: one at a time, each until the player moves on.
#pragma once

#include "ui/rewards/item_view.h"

namespace Vantrell::Game {

class RewardView : public Component {
public:
    static const ObjectType<RewardView> Type;

    virtual bool Show(const ItemRewardData& data) = 0;  // false when it has nothing to show, and stays hidden
    virtual void Continue() = 0;                        // a tap
    virtual bool Finished() const { return !GetObject()->IsActiveSelf(); }
    virtual void FullReset() {}  // for the next unpack operation
};

class ProductView final : public RewardView {
public:
    static const ObjectType<ProductView> Type;

    bool Show(const ItemRewardData& data) override;
    void Continue() override { _continue = true; }

    bool OffersSomething() const { return _shown && _shown->OffersSomething(); }

    Event<int, int> OnItemIndexChangedEvent;  // index and total, also for an item that is then skipped

private:
    Routine ShowItems(std::vector<ItemRewardData::Item> items);

    RewardViews _views;
    Ref<SceneObject> _remainder;  // shown where there are several items
    Ref<Text> _remainderText;     // how many are still to come

    Ref<ItemReward::ViewBase> _shown;
    bool _continue = false;
};

}  // namespace Vantrell::Game
