/*
 * Opens, closes and places speech bubbles from what is set up in a scene. A click takes a bubble
 * from PopupFactory, fills it and shows it at a target, while the other two components find the
 * bubble on their own object. The placement works late in the frame: it lifts the canvas, lays the
 * panel out, then measures screen and target in its own local space before it moves body, panel
 * and tail.
 */
#include "widgets/popups/bubble_companions.h"

#include <algorithm>

#include "app/screens/base_scene.h"
#include "foundation/plain_log.h"
#include "platform/frame/world.h"
#include "platform/layout/layout.h"
#include "platform/objects/object_fields.h"
#include "widgets/popups/popup_factory.h"

namespace Vantrell::Game {

namespace {

// Converts two opposite corners and sorts them again; none if either can't be converted. In a
// mirrored canvas, corners at X 300 and 100 give a rectangle from 100 with a width of 200.
std::optional<Rect> ToLocal(const Transform& transform, Rect pixels) {
    const auto low = ScreenToLocal(transform, pixels.Min), high = ScreenToLocal(transform, pixels.Max());
    if (!low || !high) return {};
    const Vector2 corner = Vector2::Min(*low, *high);  // a canvas may be mirrored
    return Rect{corner, Vector2::Max(*low, *high) - corner};
}

}  // namespace

const ObjectType<ShowPopupBubbleOnClick> ShowPopupBubbleOnClick::Type{
    "ShowPopupBubbleOnClick",
    Field<&ShowPopupBubbleOnClick::_customBubbleTemplate>(),
    Field<&ShowPopupBubbleOnClick::_icon>(),
    Field<&ShowPopupBubbleOnClick::_target>(),
    Field<&ShowPopupBubbleOnClick::_duration>(),
    Field<&ShowPopupBubbleOnClick::_titleTerm>(),
    Field<&ShowPopupBubbleOnClick::_descriptionTerm>(),
    Operation<&ShowPopupBubbleOnClick::OnClick>(),
};

const ObjectType<HideBubbleOnChildButtonPressed> HideBubbleOnChildButtonPressed::Type{"HideBubbleOnChildButtonPressed"};

const ObjectType<BubblePlacement> BubblePlacement::Type{
    "BubblePlacement",
    Required<&BubblePlacement::_canvas>(),
    Required<&BubblePlacement::_body>(),
    Required<&BubblePlacement::_panel>(),
    Required<&BubblePlacement::_tail>(),
    Field<&BubblePlacement::_gap>(),
    Field<&BubblePlacement::_margin>(),
    Field<&BubblePlacement::_prefersBelow>(),
};

void ShowPopupBubbleOnClick::OnClick() {
    // No template at all passes this check, and the choice is then left to the factory.
    if (_customBubbleTemplate && !_customBubbleTemplate->GetComponent<PopupBubble>()) {
        return Core::Log::WriteLine(Core::Log::Severity::Warning, "Tried to use a non-bubble prefab as a bubble.");
    }
    if (!_target) _target = GetObject();
    PopupBubble* bubble = PopupFactory::CreateFor(*_target, {.Template = _customBubbleTemplate, .Icon = _icon});
    if (!bubble) return;
    // An empty term has to be skipped, since the bubble would show its label for it. Likewise a
    // duration of 0 would end the bubble in its first frame.
    if (!_titleTerm.empty()) bubble->SetTitleTerm(_titleTerm);
    if (!_descriptionTerm.empty()) bubble->SetDescriptionTerm(_descriptionTerm);
    if (_duration > 0) bubble->SetDuration(_duration);
    // If the factory hands out a bubble that still stands at this target, this closes it instead.
    bubble->ShowAt(_target);
}

void HideBubbleOnChildButtonPressed::OnStart() {
    const Ref<PopupBubble> bubble = GetComponent<PopupBubble>();
    if (!bubble) return Destroy();
    // Inactive buttons count too, because a bubble hides those without an action and may show them
    // later.
    for (QelmButton* button : GetObject()->GetComponentsInChildren<QelmButton>(Inactive::Include)) {
        _clicks.push_back(button->OnPointerUpCallback.Subscribe([bubble] {
            if (bubble) bubble->Hide();
        }));
    }
}

// In every frame, since its words may change and its target may scroll. One that is on its way out stays where it is.
void BubblePlacement::OnLateFrame() {
    const PopupBubble* bubble = GetComponent<PopupBubble>();
    if (!bubble || !bubble->IsShown()) return;
    LiftAboveScreen();
    Place(bubble->GetTarget());
}

void BubblePlacement::LiftAboveScreen() {
    // A root canvas has to stop after the layer: it would add to its own order in every frame. A
    // nested one gets the last order of its scene's range, so a root at 200 with a range of 100
    // would give 299.
    _canvas->SetSortingLayer(_canvas->GetRoot().GetSortingLayer());
    if (_canvas->IsRoot()) return;
    _canvas->SetSortingOrder(_canvas->GetRoot().GetSortingOrder() + BaseScene::SortingOrderRangePerScene - 1);
}

void BubblePlacement::Place(const SceneObject* target) {
    // The words may have changed in this frame, and the size that is read below has to fit them.
    RebuildLayoutNow(*_panel->GetObject());
    const auto screen = ToLocal(GetTransform(), Current<World>().Screen.GetSafeArea());
    const auto aim = target ? ToLocal(GetTransform(), GetScreenRect(target->GetTransform())) : Rect();
    if (!screen || !aim) return;
    const Rect room = screen->Grown(-_margin);
    const Vector2 size = _panel->GetSize();

    // The preferred side wins if gap and panel fit there, else the roomier one, and above on a
    // tie. A panel of 100 with a gap of 10 needs 110: with 80 above and 150 below it goes below.
    const float roomAbove = room.Max().Y - aim->Max().Y, roomBelow = aim->Min.Y - room.Min.Y;
    const bool hasRoomWhereItPrefers = (_prefersBelow ? roomBelow : roomAbove) >= _gap + size.Y;
    const bool isAbove = hasRoomWhereItPrefers ? !_prefersBelow : roomAbove >= roomBelow;
    const float up = isAbove ? 1 : -1;
    const Vector2 tip{aim->Center().X, isAbove ? aim->Max().Y : aim->Min.Y};
    // In a room from 0 to 400, a panel of 200 over a tip at 350 gets its middle at 300, so it
    // slides by -50 while the tail stays. If the panel is wider than the room, the left edge wins;
    // std::clamp wouldn't allow such crossed limits.
    const float middle = std::max(std::min(tip.X, room.Max().X - size.X / 2), room.Min.X + size.X / 2);

    const auto move = [](Transform& place, Vector2 to) {
        RectangleLayout layout = place.GetLayout();
        layout.AnchoredPosition = {std::round(to.X), std::round(to.Y)};  // rounding errors would redraw it each frame
        place.SetLayout(layout);
    };
    move(*_body, tip);
    move(*_panel, {middle - tip.X, up * (_gap + size.Y / 2)});
    if (_tail->GetLocalScale().Y != up) _tail->SetLocalScale({1, up, 1});
}

}  // namespace Vantrell::Game
