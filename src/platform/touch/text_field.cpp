/*
 * Keeps three things in step: the typing session that holds the keyboard, the text that the
 * component stores, and the label that shows it. A press or a selection makes the session. While
 * it lasts, each frame copies its text into the field, tells listeners of a change, and places the
 * marks for caret and selection as children of the label. Once the session is no longer visible it
 * is taken apart first, and listeners hear of the ending last.
 */
#include "platform/touch/text_field.h"

#include <algorithm>

#include "platform/canvas/mirroring.h"
#include "platform/canvas/shape.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "platform/objects/object_life.h"
#include "platform/touch/touch_input.h"

namespace Vantrell {

namespace {

SceneObject* MakeMark(const char* name, Text& label) {
    SceneObject* mark = SceneObject::Create(name, label.GetObject());
    mark->AddComponent<Shape>()->SetTakesTouches(false);
    return mark;
}

// The middle is a point in the label.
void PlaceMark(SceneObject& mark, Vector2 middle, Vector2 size, Color color) {
    const Rect label = mark.GetParent()->GetTransform().GetRect();
    mark.GetTransform().SetLayout({.AnchoredPosition = middle - label.Center(), .SizeDelta = size});
    mark.GetComponent<Shape>()->SetColor(color);
}

}  // namespace

const ObjectType<TextField> TextField::Type{
    "TextField",
    Required<&TextField::_label>(),
    Field<&TextField::_placeholder>(),
    Field<&TextField::_text>(),
    Field<&TextField::_isInteractable>(),
    Field<&TextField::_isMultiline>(),
    Field<&TextField::_isNumber>(),
    Field<&TextField::_mostCharacters>(),
    Field<&TextField::_caretColor>(),
    Field<&TextField::OnValueChanged>(),
    Field<&TextField::OnEndEdit>(),
    Field<&TextField::OnSubmit>(),
    Field<&TextField::OnEscape>(),
    Operation<&TextField::SetText>(),
    Operation<&TextField::BeginEditing>(),
};

void TextField::OnCreate() {
    // Places found in the label are used as places in the entry's text, so the label has to show
    // each character as typed.
    _label->SetRich(false);
    ShowText();
}

void TextField::SetTextWithoutNotify(std::string_view text) {
    _text = text;
    // Without this the next frame would copy the entry's old text back over the new one.
    if (_entry) _entry->SetText(_text);
    ShowText();
}

void TextField::SetText(std::string_view text) {
    // OnFrame comes here each frame, so an unchanged text stays silent. It also stops a listener
    // that cleans the text: "a b" becomes "ab", is raised once more, and setting "ab" again
    // returns here.
    if (text == _text) return;
    SetTextWithoutNotify(text);
    OnValueChanged.Raise(GetText());
}

void TextField::SetInteractable(bool isInteractable) {
    _isInteractable = isInteractable;
    if (!isInteractable) EndEditing();
}

void TextField::BeginEditing() {
    if (_entry || !_isInteractable || !IsWorking()) return;
    // The entry has to exist before Select, which calls OnSelect and thus this method again; that
    // second call returns at the top.
    _entry.emplace(_text, TextEntryRules{_isMultiline, _isNumber, _mostCharacters});
    _caretSince = FrameTime::Now().UnscaledSinceLaunch;
    TouchInput::Get().Select(GetObject());
}

void TextField::EndEditing() {
    if (!_entry) return;
    // Status and text are copied out because the entry is gone before any listener hears of the
    // ending. A listener that begins a new entry doesn't change which event follows.
    const TextEntry::Status status = _entry->GetStatus();
    const std::string typed = _entry->GetText();
    _entry.reset();
    if (_caret) _caret->Destroy();
    ShowSelection();
    Slide(0);
    // If another object has been selected meanwhile, it is in place already and must not be
    // cleared here.
    if (TouchInput::Get().GetSelected() == GetObject()) TouchInput::Get().Select(nullptr);
    SetText(typed);
    OnEndEdit.Raise(GetText());
    if (status == TextEntry::Status::Done) OnSubmit.Raise(GetText());
    if (status == TextEntry::Status::Canceled) OnEscape.Raise();
}

void TextField::OnDisable() { ObjectLife::IsDoomed(*this) ? _entry.reset() : EndEditing(); }

void TextField::OnPointerDown(const PointerEvent& pointer) {
    BeginEditing();
    const auto point = ScreenToLocal(_label->GetTransform(), pointer.Position);
    if (!_entry || !point) return;

    constexpr double doublePressSeconds = 0.4;
    const size_t place = _label->FindCaretAt(*point);
    const double now = FrameTime::Now().UnscaledSinceLaunch;
    // Time counts from the press before, not from the first: presses at 0, 0.3 and 0.6 seconds at
    // one caret place count 1, 2 and 3.
    const bool follows = place == _press.place && now - _press.time < doublePressSeconds;
    _press = {place, now, follows ? _press.count + 1 : 1};
    if (_press.count == 1) return _entry->SetCaret(place);
    _press.count == 2 ? _entry->SelectWordAt(place) : _entry->SelectAll();
}

// One up or down belongs to the list in which a single line lies.
bool TextField::LikesDrag(const PointerEvent& pointer) const {
    const Vector2 way = pointer.Position - pointer.PressPosition;
    return _entry && (_isMultiline || std::abs(way.X) > std::abs(way.Y));
}

void TextField::OnDrag(const PointerEvent& pointer) {
    const auto point = ScreenToLocal(_label->GetTransform(), pointer.Position);
    if (_entry && point) _entry->SelectTo(_label->FindCaretAt(*point));
}

void TextField::OnFrame() {
    if (_entry) SetText(_entry->GetText());
    if (_entry && _entry->GetStatus() != TextEntry::Status::Visible) EndEditing();
    if (!_entry) return;
    ShowCaret();
    ShowSelection();
}

void TextField::ShowText() {
    _label->SetText(_text);
    if (_placeholder) _placeholder->SetActive(_text.empty());
}

void TextField::ShowCaret() {
    const double now = FrameTime::Now().UnscaledSinceLaunch;
    if (std::exchange(_shownCaret, _entry->GetCaret()) != _entry->GetCaret()) _caretSince = now;
    const Rect line = _label->GetCaretRect(_shownCaret);
    const Vector2 size{line.Size.Y / 14, line.Size.Y * 0.8f};
    if (!_caret) _caret = MakeMark("Caret", *_label);
    PlaceMark(*_caret, line.Center(), size, std::fmod(now - _caretSince, 1) < 0.6 ? _caretColor : Color::Clear);

    // The line slides only when the caret would leave the field, or when there is room at its end.
    if (_isMultiline) return;
    const Rect area = _label->GetTransform().GetRect();
    const Rect text = TurnBack(*_label, _label->GetPlaced().Lines.front().Area);
    // With a field from 0 to 100 and a text from 0 to 160, the slide stays between -60 and 0, so a
    // slide of -80 left from a longer text becomes -60. A caret at 150 then shows at 90 and
    // nothing more moves; one at 20 needs a slide of -20, which puts it at the left edge.
    const float kept =
        std::clamp(_slide, std::min(0.f, area.Max().X - text.Max().X), std::max(0.f, area.Min.X - text.Min.X));
    Slide(std::max(area.Min.X - line.Min.X, std::min(kept, area.Max().X - line.Min.X)));
}

void TextField::ShowSelection() {
    std::vector<Rect> lines;
    if (_entry && _entry->GetSelectionStart() != _entry->GetSelectionEnd())
        lines = _label->GetRectsBetween(_entry->GetSelectionStart(), _entry->GetSelectionEnd());
    // Marks are reused from frame to frame. Without an entry there are no lines, so this removes
    // them all.
    for (; _selection.size() > lines.size(); _selection.pop_back()) {
        if (_selection.back()) _selection.back()->Destroy();
    }
    while (_selection.size() < lines.size()) _selection.push_back(MakeMark("Selection", *_label));
    Color tint = _caretColor;
    tint.A *= 0.35f;
    for (size_t i = 0; i < lines.size(); ++i) PlaceMark(*_selection[i], lines[i].Center(), lines[i].Size, tint);
}

void TextField::Slide(float to) {
    if (to == _slide || !_label) return;
    Transform& place = _label->GetTransform();
    // Only the difference is added, which keeps the label's own position: from -20 to -60 moves it
    // by -40.
    place.SetAnchoredPosition(place.GetAnchoredPosition() + Vector3(to - _slide, 0));
    _slide = to;
}

}  // namespace Vantrell
