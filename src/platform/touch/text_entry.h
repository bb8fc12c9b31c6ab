// A text that the player is typing. Making one brings up the system's keyboard, ending it puts that away; a newer entry
// takes the keyboard from an older one. Its owner looks at text and status once a frame.
// Shift extends the selection, Control moves by words, and Control with A, C, X or V does what it does everywhere.
// Most screens use a TextField, which shows the text as well.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>

#include "platform/window/input_event.h"

namespace Vantrell {

struct TextEntryRules {
    bool IsMultiline = false;  // Enter begins a new line instead of ending the entry
    bool IsNumber = false;     // digits, a minus in front and one point
    int MostCharacters = 0;    // 0: no limit
};

class TextEntry {
public:
    enum class Status { Visible, Done, Canceled, LostFocus };

    TextEntry(std::string text, const TextEntryRules& rules);
    ~TextEntry() { End(Status::LostFocus); }
    TextEntry(const TextEntry&) = delete;
    TextEntry& operator=(const TextEntry&) = delete;

    Status GetStatus() const { return _status; }
    const std::string& GetText() const { return _text; }
    size_t GetCaret() const { return _caret; }  // in bytes
    void SetCaret(size_t caret);

    // The selection reaches from where it began to the caret.
    size_t GetSelectionStart() const { return std::min(_anchor, _caret); }
    size_t GetSelectionEnd() const { return std::max(_anchor, _caret); }
    void SelectTo(size_t caret);
    void SelectWordAt(size_t place);
    void SelectAll();

    // The caret keeps its distance from the end, so that a text may be cleaned while it is typed.
    void SetText(std::string text);

private:
    friend class Keyboard;
    void Insert(std::string_view typed);
    void Take(const InputEvent& press);
    void TakeShortcut(char32_t letter);
    size_t FindTarget(const InputEvent& press) const;
    void EraseSelection();
    bool Allows(std::string_view character) const;
    void End(Status status);

    std::string _text;
    size_t _caret, _anchor;
    TextEntryRules _rules;
    Status _status = Status::Visible;
};

}  // namespace Vantrell
