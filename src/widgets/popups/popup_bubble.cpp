/*
 * Fills one speech bubble, shows it, counts its time and hides it. The setters return the bubble
 * so that calls can be chained, and switch each part on or off by whether it has content. Show
 * makes it active and plays "In"; OnFrame then waits for the time to run out or the focus to go,
 * and calls Hide. That plays "Out", if there is one, and ForceHide finally switches the object off
 * and raises _onHideEvent.
 */
#include "widgets/popups/popup_bubble.h"

#include "app/screens/modal_dialogue.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "platform/touch/touch_input.h"
#include "widgets/popups/selection.h"

namespace Vantrell::Game {

namespace {

// Whether the part is there and active now.
bool SetShown(const Component* part, bool isShown) {
    if (part) part->GetObject()->SetActive(isShown);
    return part && isShown;
}

// Only a scale of zero on all axes counts as no size.
bool HasSize(const SceneObject& object) { return object.GetTransform().GetLocalScale() != Vector3(); }

}  // namespace

const ObjectType<PopupBubble> PopupBubble::Type{
    "PopupBubble",
    Field<&PopupBubble::_acceptButton>(),
    Field<&PopupBubble::_rejectButton>(),
    Field<&PopupBubble::_optionButton>(),
    Field<&PopupBubble::_icon>(),
    Field<&PopupBubble::_title>(),
    Field<&PopupBubble::_description>(),
    Field<&PopupBubble::_description2>(),
    Field<&PopupBubble::_tailTip>(),
    Field<&PopupBubble::_hideOnFocusLost>(),
    Field<&PopupBubble::_duration>(),
    Field<&PopupBubble::_onShowEvent>(),
    Field<&PopupBubble::_onHideEvent>(),
    Field<&PopupBubble::DisableHasLostFunction>(),
    Operation<&PopupBubble::Show>(),
    Operation<&PopupBubble::ShowAt>(),
    Operation<&PopupBubble::ShowAt_NoParent>(),
    Operation<&PopupBubble::Hide>(),
    Operation<&PopupBubble::ForceHide>(),
    Operation<&PopupBubble::OnTweenOutComplete>(),
    Operation<&PopupBubble::Accept>(),
    Operation<&PopupBubble::Reject>(),
    Operation<&PopupBubble::Option>(),
};

// What it says

PopupBubble& PopupBubble::Refresh() {
    SetIcon(nullptr).SetDescriptionTerm({}).SetDescription2Term({}).SetTitleTerm({});
    // The first call keeps the template's duration, so it has to come before any SetDuration. With
    // 5 in the template and 2 set for one use, the next Refresh brings back 5.
    if (!_defaultDuration) _defaultDuration = _duration;
    _duration = *_defaultDuration;
    CompleteSequences();
    return SetActions({}, {}, {});
}

PopupBubble& PopupBubble::SetTerm(LocalizedText* label, const Term& term) {
    // A label that gets hidden keeps its last term, which ShowOwnTerm can bring back.
    if (label && term) label->SetTerm(*term);
    SetShown(label, term.has_value());
    return *this;
}

PopupBubble& PopupBubble::ShowOwnTerm(LocalizedText* label) { return label ? SetTerm(label, label->GetTerm()) : *this; }

PopupBubble& PopupBubble::EnableDescription2(bool isEnabled) {
    SetShown(_description2, isEnabled);
    return *this;
}

PopupBubble& PopupBubble::SetParams(LocalizedText* label, const TermParameters& pairs) {
    for (const auto& [name, value] : pairs) {
        if (label && !name.empty()) label->SetParameter(name, value);
    }
    return *this;
}

PopupBubble& PopupBubble::SetTitleParam(const std::string& name, const std::string& value) {
    return SetParams(_title, {{name, value}});
}

PopupBubble& PopupBubble::SetDescriptionParam(const std::string& name, const std::string& value) {
    return SetParams(_description, {{name, value}});
}

PopupBubble& PopupBubble::SetDescription2Param(const std::string& name, const std::string& value) {
    return SetParams(_description2, {{name, value}});
}

PopupBubble& PopupBubble::SetIcon(Sprite* sprite) {
    if (SetShown(_icon, sprite != nullptr)) _icon->SetSprite(sprite);
    return *this;
}

PopupBubble& PopupBubble::SetDuration(float seconds) {
    _duration = seconds;
    return *this;
}

// Its buttons

PopupBubble& PopupBubble::SetActions(Action onAccept, Action onReject, Action onOption) {
    return SetAcceptAction(std::move(onAccept))
        .SetRejectAction(std::move(onReject))
        .SetOptionAction(std::move(onOption));
}

// The new action replaces all handlers of the event. Visibility is worked out for all three
// buttons, since their row depends on each of them.
PopupBubble& PopupBubble::SetAction(Event<>& event, Action action) {
    event.Clear();
    if (action) event.Add(std::move(action));
    UpdateActionButtonVisibility();
    return *this;
}

void PopupBubble::UpdateActionButtonVisibility() {
    const bool hasAccept = SetShown(_acceptButton, OnAcceptEvent.HasHandlers());
    const bool hasReject = SetShown(_rejectButton, OnRejectEvent.HasHandlers());
    const bool hasOption = SetShown(_optionButton, OnOptionEvent.HasHandlers());
    // The row is the parent of the accept button or, without one, of the reject button. It goes
    // when no button is left in use; a bubble with only an option button has no row to switch.
    const QelmButton* first = _acceptButton ? _acceptButton : _rejectButton;
    SceneObject* row = first ? first->GetObject()->GetParent() : nullptr;
    if (row) row->SetActive(hasAccept || hasReject || hasOption);
}

// The handlers run while the bubble is still there, and it hides afterwards whatever they did.
void PopupBubble::Answer(const Event<>& event) {
    event.Raise();
    Hide();
}

// Coming and going

void PopupBubble::Show() {
    CompleteSequences();  // the end of an "Out" that is under way would hide it again
    GetObject()->SetActive(true);
    if (Core::Sequencer* in = GetSequencer("In")) {
        // Whatever scale it had before, "In" starts from the full one.
        GetTransform().SetLocalScale({1, 1, 1});
        in->Play();
    }
    _activeTime = 0;
    _active = true;
    // A selection that exists already is left alone.
    if (!TouchInput::Get().GetSelected()) TouchInput::Get().Select(GetObject());
    _onShowEvent.Raise();
}

void PopupBubble::ShowAt(SceneObject* element) {
    if (!element || TryCloseAt(element)) return;
    GetObject()->SetParent(element, KeepPlace::InParent);  // so that it takes the scale of that canvas
    _target = nullptr;
    ShowAt_NoParent(element);
}

void PopupBubble::ShowAt_NoParent(SceneObject* element) {
    if (!element || TryCloseAt(element)) return;
    _target = element;
    GetTransform().SetPosition(element->GetTransform().GetPosition());
    Show();
}

// Makes a second request for the same element close the bubble. One that is still playing "Out"
// counts as there and goes at once, while an inactive one doesn't count and can be shown at its
// old element again.
bool PopupBubble::TryCloseAt(const SceneObject* element) {
    if (element != _target || !GetObject()->IsActiveSelf()) return false;
    ForceHide();
    _target = nullptr;
    return true;
}

void PopupBubble::OnFrame() {
    if (!_active) return;
    // Only the time stands still under a cover; the focus is checked all the same. With a duration
    // of 3, a step of 0.2 from 2.9 hides it, and the default of infinity is never reached.
    if (!IsCovered()) _activeTime += FrameTime::Now().Step;
    if (_duration <= _activeTime || HasLostFocus()) Hide();
}

bool PopupBubble::IsCovered() const {
    if (ModalDialogue::IsShowing()) return true;
    // Without an accept handler, or outside any BaseScene, just a dialogue can cover it.
    const auto* screen = OnAcceptEvent.HasHandlers() ? GetObject()->GetComponentInParent<BaseScene>() : nullptr;
    return screen && !screen->IsInFront();
}

bool PopupBubble::HasLostFocus() const {
    return !DisableHasLostFunction && _hideOnFocusLost && HasSelectionLeft(*GetObject());
}

void PopupBubble::Hide() {
    // Clearing this first keeps OnFrame from calling again while "Out" plays. The object itself
    // stays active until that ends, and another Hide in between doesn't start the animation over.
    _active = false;
    Core::Sequencer* out = GetSequencer("Out");
    if (!out) return ForceHide();
    if (!out->IsPlaying()) out->Play();
}

void PopupBubble::ForceHide() {
    // Completing "Out" leads here again.
    if (std::exchange(_isForcingHide, true)) return;
    // The flag is up just for this call. The nested ForceHide returns at once, so _onHideEvent is
    // raised once and not twice.
    CompleteSequences();
    _isForcingHide = false;
    _active = false;
    GetObject()->SetActive(false);
    // Comes last, so handlers find the bubble hidden and may show it again.
    _onHideEvent.Raise();
}

bool PopupBubble::IsVisible() const {
    const SceneObject& object = *GetObject();
    // Looks at the first child as well, since an animation may shrink that instead of the bubble
    // itself.
    return object.IsActive() && HasSize(object) && (object.GetChildCount() == 0 || HasSize(*object.GetChild(0)));
}

// Adds the way from the tip to the bubble's origin. With the bubble at X 10, its tip at 7 and the
// element at 50, the result is 53, which puts the tip at 50. Without a tip it is the element's own
// position.
Vector2 PopupBubble::CalculatePosition(const SceneObject& element) const {
    const Vector3 fromTip = _tailTip ? GetTransform().GetPosition() - _tailTip->GetPosition() : Vector3();
    return (element.GetTransform().GetPosition() + fromTip).XY();
}

// Null without a manager or such a tag. Show then appears without an animation, and Hide turns
// into ForceHide.
Core::Sequencer* PopupBubble::GetSequencer(std::string_view tag) const {
    const auto* manager = GetComponent<Core::SequencerManager>();
    return manager ? Utils::Extensions::TryGetSequencerWithTag(*manager, tag) : nullptr;
}

void PopupBubble::CompleteSequences() {
    if (auto* manager = GetComponent<Core::SequencerManager>()) manager->CompleteSequencers();
}

}  // namespace Vantrell::Game
