// The way to the reward road: the account's experience within its level, and the reward of the next step.
#pragma once

#include "model/items/item_kinds.h"
#include "ui/menu/progress/bar_button.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

// Fills in what BarButton leaves open: the currency, the amounts and flags of the bar, the tick
// sound and the reward picture.
class RunnersRoadButton final : public BarButton {
public:
    static const ObjectType<RunnersRoadButton> Type;

private:
    void OnCreate() override;

    int GetCurrency() const override { return Items::AccountExperience; }
    std::string_view GetTickSoundTag() const override { return "RunnersRoadButtonTick"; }
    int GetBarCurrent(int delta) const override;
    int GetBarMax(int delta) const override;
    bool IsCompleted(int delta) const override;
    bool IsClaimable(int delta) const override;
    // The effects share the test of the claim state at delta 0, so the two cannot disagree.
    bool EnableSequencersAndParticles() const override { return IsClaimable(0); }
    Sprite* GetRewardSprite() const override;

    void SetCompleted() override { GetObject()->SetActive(false); }
    // The flag passed in is dropped. The pointer alone decides, so a null icon reaches the base as
    // false.
    void SetRewardIcon(bool, Sprite* icon) override { BarButton::SetRewardIcon(icon != nullptr, icon); }

    Ref<QelmSpriteMapper> _spriteMapper;
    Ref<SpriteAtlas> _runnersRoadRewardIcons;
    std::vector<Subscription> _changes;
};

}  // namespace Vantrell::Game
