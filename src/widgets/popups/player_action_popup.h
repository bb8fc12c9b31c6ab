// Unrolls the small menu of a player's slot, or the receipt of what a race has brought. It rolls up again when the
// player touches anything outside its parent. The menu, Widgets/PlayerActions, also does so at the back key, by its
// RollUpOnBackKey; what it offers is PlayerActionPopupSocial.
#pragma once

#include "platform/touch/pointer_handlers.h"
#include "platform/tweens/tween.h"

namespace Vantrell::Game {

class PlayerActionPopup : public Component, public Selectable {
public:
    static const ObjectType<PlayerActionPopup> Type;

    void Expand();
    void Collapse();
    void Toggle() { _expanded ? Collapse() : Expand(); }
    // Without the animation.
    void ForceExpand();
    void ForceCollapse();
    void ForceToggle() { _expanded ? ForceCollapse() : ForceExpand(); }
    bool IsExpanded() const { return _expanded; }  // or on its way there

protected:
    void OnCreate() override { ForceCollapse(); }
    void OnLateFrame() override;

private:
    void BeginToExpand();
    void SetExpanded(bool expanded);
    Tween AnimateHeight(float height, float seconds, Ease ease);
    void SetHeight(float height);

    Ref<Transform> _content;  // as high as the popup gets
    bool _canClickAwayToDismiss = true;
    Ease _collapseEase = Ease::InSine, _expandEase = Ease::OutSine;
    float _collapseDuration = 0.25f, _expandDuration = 0.25f;

    bool _expanded = false;
    Tween _animation;
};

}  // namespace Vantrell::Game
