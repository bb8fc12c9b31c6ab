// The great reveals: an animal, a skin or a powerup has the whole screen, in the colours of its rarity. A tap hurries
// them, but only their own button leaves them.
#pragma once

#include <optional>

#include "ui/rewards/item_view.h"

namespace Vantrell::Game {

class BgGradientShift;

class SpecialView : public ItemView {
public:
    static const ObjectType<SpecialView> Type;

    bool Continue() override;
    void NextButtonPressed() { LeaveByOwnButton(); }

protected:
    virtual const char* HeaderTerm() const = 0;
    void Fill() override;
    void OnRevealed() override;

    Ref<LocalizedText> _classTextBox;

private:
    void OnFrame() override;

    Ref<BgGradientShift> _backgroundGradient;
    Ref<Transform> _content;  // makes room for the text box, and is put back for the next item
    Ref<LocalizedText> _headerTitle, _descTextBox;
    Ref<SceneObject> _textContainer, _nextButton;
    float _informationTextAppear = 0, _continuePausedTime = 0;  // seconds after the reveal

    std::optional<float> _activeTime;  // since then
};

class ItemReward::PowerupView final : public SpecialView {
public:
    static const ObjectType<PowerupView> Type;

private:
    const char* HeaderTerm() const override { return "ITEM_REWARD/NEW_POWERUP"; }
    void Fill() override;
};

}  // namespace Vantrell::Game
