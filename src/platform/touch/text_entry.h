// A text that the player is typing. Making one brings up the system's keyboard, ending it puts that away; a newer entry
// takes the keyboard from an older one. Its owner looks at text and status once a frame.
// Most screens use a TextField, which shows the text as well.
#pragma once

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
    // The caret keeps its distance from the end, so that a text may be cleaned while it is typed.
    void SetText(std::string text);

private:
    friend class Keyboard;
    void Insert(std::string_view typed);
    void Take(Key key);
    bool Allows(std::string_view character) const;
    void End(Status status);

    std::string _text;
    size_t _caret;
    TextEntryRules _rules;
    Status _status = Status::Visible;
};

}  // namespace Vantrell
