// A place to type into. Selecting it brings up the keyboard; Enter submits, and Escape or a press elsewhere just ends.
// A drag selects, a double press takes a word and a third everything.
//   {"component": "TextField", "_label": "#typed", "_placeholder": "#hint", "_mostCharacters": 12,
//    "OnSubmit": [{"target": "#screen", "operation": "Search"}]}
// The label shows the text without markup. A long single line slides to keep the caret in sight, so give the field a
// Clip and its label "_wraps": false.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "foundation/text/input_checker.h"
#include "platform/objects/authored_event.h"
#include "platform/text/text.h"
#include "platform/touch/pointer_handlers.h"
#include "platform/touch/text_entry.h"

namespace Vantrell {

class TextField final : public Component,
                        public TextInputField,
                        public Selectable,
                        public PointerHandler,
                        public DragHandler {
public:
    static const ObjectType<TextField> Type;

    std::string GetText() const override { return _text; }
    void SetText(std::string_view text) override;
    void SetTextWithoutNotify(std::string_view text);
    Text* GetLabel() override { return _label; }

    bool IsEditing() const { return _entry.has_value(); }
    void BeginEditing();  // selects it too
    void EndEditing();

    // One that isn't only shows its text.
    bool IsInteractable() const { return _isInteractable; }
    void SetInteractable(bool isInteractable);

    // One that is destroyed tells nobody: who would hear of it may be half gone as well.
    AuthoredEvent<const std::string&> OnValueChanged;
    AuthoredEvent<const std::string&> OnEndEdit;  // however it ended
    AuthoredEvent<const std::string&> OnSubmit;   // after OnEndEdit
    AuthoredEvent<> OnEscape;                     // after OnEndEdit, where Escape should do more than end

    void OnSelect() override { BeginEditing(); }
    void OnDeselect() override { EndEditing(); }
    void OnPointerDown(const PointerEvent& pointer) override;
    bool LikesDrag(const PointerEvent& pointer) const override;
    void OnDrag(const PointerEvent& pointer) override;

private:
    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override;
    void ShowText();
    void ShowCaret();
    void ShowSelection();
    void Slide(float to);

    Ref<Text> _label;
    Ref<SceneObject> _placeholder;  // shown while there is no text
    std::string _text;
    bool _isInteractable = true;
    bool _isMultiline = false;
    bool _isNumber = false;
    int _mostCharacters = 0;  // that can be typed; 0: no limit
    Color _caretColor = Color::Black;

    std::optional<TextEntry> _entry;
    Ref<SceneObject> _caret;
    size_t _shownCaret = 0;
    double _caretSince = 0;  // it blinks from its last move on
    float _slide = 0;
    std::vector<Ref<SceneObject>> _selection;  // a mark for each line

    struct {
        size_t place = 0;
        double time = 0;
        int count = 0;  // in quick succession at that place
    } _press;
};

}  // namespace Vantrell
