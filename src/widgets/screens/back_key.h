// The back key of a phone, which is Escape on a desktop. One press goes to one taker: that on the topmost canvas, and
// among those of one canvas the one that was enabled last. So it closes a popup first, and then the screen below it.
// Who presses on in a hurry gets back through what was there, but not past what a press has brought up, unless that
// acts at once (TouchInput), and never out of the game.
#pragma once

#include <optional>
#include <vector>

#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

// Takes the key and does nothing with it: for what can't be left, and must not let the key reach the screen below.
class BackKeyTaker : public Component {
public:
    static const ObjectType<BackKeyTaker> Type;
    virtual bool WantsKey() const { return true; }
    virtual bool ActsAtOnce() const { return false; }
    virtual bool EndsGame() const { return false; }
    virtual void Execute() {}
    double FirstSeenAt() const { return _firstSeenAt.value_or(0); }  // by TouchInput's PressClock

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    std::optional<double> _firstSeenAt;
};

// Beside a button: the key clicks it, also while it isn't interactable.
class BackButton final : public BackKeyTaker, public ClosesOnClick {
public:
    static const ObjectType<BackButton> Type;

    enum class ActionType : int { OnPointerDown, OnPointerUp, OnPointerExit };
    friend constexpr auto DeclaredNames(ActionType) {
        using enum ActionType;
        return std::array{std::pair{OnPointerDown, "OnPointerDown"}, std::pair{OnPointerUp, "OnPointerUp"},
                          std::pair{OnPointerExit, "OnPointerExit"}};
    }

    bool WantsKey() const override;
    bool ActsAtOnce() const override { return _button->ActsAtOnce(); }
    bool EndsGame() const override { return _button->EndsGame; }
    void Execute() override;

private:
    void OnCreate() override;

    ActionType _actionType = ActionType::OnPointerUp;
    std::vector<Ref<SceneObject>> _unlessShown;  // while one of these is active, it leaves the key to others
    Ref<QelmButton> _button;
};

// On the main menu: the key ends the game while no other screen is open. What asks for that press must have been there
// long enough to be read.
class BackButtonExitGame final : public BackKeyTaker {
public:
    static const ObjectType<BackButtonExitGame> Type;
    bool RequirementsMet() const;
    bool WantsKey() const override;
    bool EndsGame() const override { return true; }
    void Execute() override;

private:
    void OnFrame() override;

    std::vector<Ref<SceneObject>> _requiredToBeActive, _requiredToBeInactive;
    double _readySince = 0;  // all that is required was there from then on
};

}  // namespace Vantrell::Game
