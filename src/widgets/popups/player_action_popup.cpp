/*
 * Rolls a popup open and shut by changing its own height between 0 and that of its content. The
 * animated ways share their first steps with the immediate ones and finish by calling them, so
 * both end in the same state. The content is active from the start of the unrolling until the
 * rolling up is over. A selection that leaves the parent, or the back key where RollUpOnBackKey is
 * used, starts the collapse.
 */
#include "widgets/popups/player_action_popup.h"

#include "platform/canvas/canvas_group.h"
#include "platform/layout/layout.h"
#include "platform/objects/hierarchy.h"
#include "platform/objects/object_fields.h"
#include "widgets/popups/selection.h"
#include "widgets/screens/back_key.h"

namespace Vantrell::Game {

namespace {

// Makes a press on the slot count as one inside. Else it would close the popup, and the click would open it again.
class SelectableSlot final : public Component, public Selectable {
public:
    static const ObjectType<SelectableSlot> Type;
};
const ObjectType<SelectableSlot> SelectableSlot::Type{"SelectableSlot"};

// For scene files. On a popup's content it is enabled with that, and so takes the key before the screen around it.
class RollUpOnBackKey final : public BackKeyTaker {
public:
    static const ObjectType<RollUpOnBackKey> Type;
    // This turns false as soon as the popup begins to roll up, so a second press is left to
    // others.
    bool WantsKey() const override { return GetPopup().IsExpanded(); }
    bool ActsAtOnce() const override { return true; }
    void Execute() override { GetPopup().Collapse(); }

private:
    // Needs a PlayerActionPopup above it.
    PlayerActionPopup& GetPopup() const { return *GetObject()->GetComponentInParent<PlayerActionPopup>(); }
};
const ObjectType<RollUpOnBackKey> RollUpOnBackKey::Type{"RollUpOnBackKey", BackKeyTaker::Type};

}  // namespace

const ObjectType<PlayerActionPopup> PlayerActionPopup::Type{
    "PlayerActionPopup",
    Field<&PlayerActionPopup::_content>(),
    Field<&PlayerActionPopup::_canClickAwayToDismiss>(),
    Field<&PlayerActionPopup::_collapseEase>(),
    Field<&PlayerActionPopup::_collapseDuration>(),
    Field<&PlayerActionPopup::_expandEase>(),
    Field<&PlayerActionPopup::_expandDuration>(),
    Operation<&PlayerActionPopup::Expand>(),
    Operation<&PlayerActionPopup::Collapse>(),
    Operation<&PlayerActionPopup::Toggle>(),
    Operation<&PlayerActionPopup::ForceExpand>(),
    Operation<&PlayerActionPopup::ForceCollapse>(),
    Operation<&PlayerActionPopup::ForceToggle>(),
};

void PlayerActionPopup::Expand() {
    if (!_content) return;
    BeginToExpand();
    // The height can be read only now that the content is active and laid out. ForceExpand
    // measures it again at the end, so content that grew meanwhile still fits.
    AnimateHeight(_content->GetSize().Y, _expandDuration, _expandEase).OnComplete([this] { ForceExpand(); });
}

void PlayerActionPopup::ForceExpand() {
    if (!_content) return;
    BeginToExpand();
    SetHeight(_content->GetSize().Y);
}

void PlayerActionPopup::Collapse() {
    // The flag changes before the animation runs. A Toggle halfway thus turns it round, and
    // OnLateFrame doesn't start the collapse again in each frame.
    SetExpanded(false);
    AnimateHeight(0, _collapseDuration, _collapseEase).OnComplete([this] { ForceCollapse(); });
}

// Works without content too, and also sets the state in which the popup is created.
void PlayerActionPopup::ForceCollapse() {
    SetExpanded(false);
    SetHeight(0);
    if (_content) _content->GetObject()->SetActive(false);
}

void PlayerActionPopup::OnLateFrame() {
    const SceneObject* around = GetObject()->GetParent() ? GetObject()->GetParent() : GetObject();
    if (_expanded && _canClickAwayToDismiss && HasSelectionLeft(*around)) Collapse();
}

// The content has to be active before its layout is rebuilt, and callers read its size after this.
// Selecting the popup puts the selection inside, from where it can leave.
void PlayerActionPopup::BeginToExpand() {
    SetExpanded(true);
    _content->GetObject()->SetActive(true);
    RebuildLayoutNow(*_content->GetObject());
    if (SceneObject* slot = GetObject()->GetParent()) Utils::Extensions::GetOrAddComponent<SelectableSlot>(*slot);
    TouchInput::Get().Select(GetObject());
}

void PlayerActionPopup::SetExpanded(bool expanded) {
    // An animation that still runs the other way would go on changing the height and, at its end,
    // undo the new state.
    _animation.Kill();
    _expanded = expanded;
    if (auto* group = GetComponent<CanvasGroup>()) group->SetTakesTouches(expanded);
}

// It starts from the height of the moment, so turning round doesn't jump. The duration isn't
// shortened for that: from 60 of 100 back to 0 still takes all of it.
Tween PlayerActionPopup::AnimateHeight(float height, float seconds, Ease ease) {
    const auto get = [this] { return GetTransform().GetSize().Y; };
    return _animation = TweenValue(
                            *this, get, [this](float now) { SetHeight(now); }, height, seconds)
                            .SetEase(ease);
}

void PlayerActionPopup::SetHeight(float height) { GetTransform().SetSize({GetTransform().GetSize().X, height}); }

}  // namespace Vantrell::Game
