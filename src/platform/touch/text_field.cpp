#include "platform/touch/text_field.h"

#include <algorithm>

#include "platform/canvas/canvas.h"
#include "platform/canvas/shape.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "platform/touch/touch_input.h"

namespace Vantrell {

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
    Operation<&TextField::SetText>(),
    Operation<&TextField::BeginEditing>(),
};

void TextField::OnCreate() {
    _label->SetRich(false);
    ShowText();
}

void TextField::SetTextWithoutNotify(std::string_view text) {
    _text = text;
    if (_entry) _entry->SetText(_text);
    ShowText();
}

void TextField::SetText(std::string_view text) {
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
    _entry.emplace(_text, TextEntryRules{_isMultiline, _isNumber, _mostCharacters});
    _caretSince = FrameTime::Now().UnscaledSinceLaunch;
    TouchInput::Get().Select(GetObject());
}

void TextField::EndEditing() {
    if (!_entry) return;
    const bool isSubmitted = _entry->GetStatus() == TextEntry::Status::Done;
    const std::string typed = _entry->GetText();
    _entry.reset();
    if (_caret) _caret->Destroy();
    Slide(0);
    if (TouchInput::Get().GetSelected() == GetObject()) TouchInput::Get().Select(nullptr);
    SetText(typed);
    OnEndEdit.Raise(GetText());
    if (isSubmitted) OnSubmit.Raise(GetText());
}

void TextField::OnPointerDown(const PointerEvent& pointer) {
    BeginEditing();
    const auto point = ScreenToLocal(_label->GetTransform(), pointer.Position);
    if (_entry && point) _entry->SetCaret(_label->FindCaretAt(*point));
}

void TextField::OnFrame() {
    if (_entry) SetText(_entry->GetText());
    if (_entry && _entry->GetStatus() != TextEntry::Status::Visible) EndEditing();
    if (_entry) ShowCaret();
}

void TextField::ShowText() {
    _label->SetText(_text);
    if (_placeholder) _placeholder->SetActive(_text.empty());
}

void TextField::ShowCaret() {
    if (!_caret) {
        _caret = SceneObject::Create("Caret", _label->GetObject());
        _caret->AddComponent<Shape>()->SetTakesTouches(false);
    }
    const double now = FrameTime::Now().UnscaledSinceLaunch;
    if (std::exchange(_shownCaret, _entry->GetCaret()) != _entry->GetCaret()) _caretSince = now;
    _caret->GetComponent<Shape>()->SetColor(std::fmod(now - _caretSince, 1) < 0.6 ? _caretColor : Color::Clear);

    const Rect line = _label->GetCaretRect(_shownCaret);
    const Rect area = _label->GetTransform().GetRect();
    _caret->GetTransform().SetLayout(
        {.AnchoredPosition = line.Center() - area.Center(), .SizeDelta = {line.Size.Y / 14, line.Size.Y * 0.8f}});
    if (!_isMultiline) Slide(std::max(area.Min.X, std::min(line.Min.X, area.Max().X)) - line.Min.X);
}

void TextField::Slide(float to) {
    if (to == _slide || !_label) return;
    Transform& place = _label->GetTransform();
    place.SetAnchoredPosition(place.GetAnchoredPosition() + Vector3(to - _slide, 0));
    _slide = to;
}

}  // namespace Vantrell
