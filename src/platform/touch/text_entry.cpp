/*
 * Edits a UTF-8 text for the keyboard, which hands typed text to Insert and key presses to Take.
 * Caret and anchor are byte offsets, and what lies between them is the selection; when they are
 * equal there is none. Typed and pasted text passes Allows one character at a time, while SetText
 * takes its text unchecked. The keyboard points to one entry at a time, and a new one pushes out
 * the older.
 */
#include "platform/touch/text_entry.h"

#include <algorithm>
#include <cctype>
#include <memory>
#include <unicode/brkiter.h>

#include "platform/device/application.h"
#include "platform/touch/keyboard.h"
#include "platform/window/window.h"

namespace Vantrell {

namespace {

// Bytes of the form 10xxxxxx continue a character. In "é", C3 A9, only C3 begins one.
bool BeginsCharacter(char byte) { return (byte & 0xC0) != 0x80; }

size_t NextCharacter(std::string_view text, size_t place) {
    if (place < text.size()) ++place;
    while (place < text.size() && !BeginsCharacter(text[place])) ++place;
    return place;
}

// Where a caret may stop: between what readers take for one letter, however many characters make it, or at words.
class Stops {
public:
    enum class Of { Letters, Words };

    // ICU reads the bytes in place, so the text must outlive this object and stay unchanged
    // meanwhile. Its positions are byte offsets, like the caret.
    Stops(const std::string& text, Of kind) : _size(text.size()) {
        UErrorCode status = U_ZERO_ERROR;
        const auto& locale = icu::Locale::getRoot();
        _breaks.reset(kind == Of::Words ? icu::BreakIterator::createWordInstance(locale, status)
                                        : icu::BreakIterator::createCharacterInstance(locale, status));
        const icu::LocalUTextPointer bytes(utext_openUTF8(nullptr, text.data(), std::ssize(text), &status));
        _breaks->setText(bytes.getAlias(), status);
    }

    // At the ends ICU would answer with -1, which as a size_t would be a huge offset; hence the
    // checks here and in After.
    size_t Before(size_t place) const { return place > 0 ? _breaks->preceding(static_cast<int32_t>(place)) : 0; }
    size_t After(size_t place) const { return place < _size ? _breaks->following(static_cast<int32_t>(place)) : _size; }

private:
    size_t _size;
    std::unique_ptr<icu::BreakIterator> _breaks;
};

}  // namespace

TextEntry::TextEntry(std::string text, const TextEntryRules& rules)
    : _text(std::move(text)), _caret(_text.size()), _anchor(_caret), _rules(rules) {
    if (TextEntry* older = std::exchange(Keyboard::Get()._entry, this)) older->_status = Status::LostFocus;
    ShowSystemKeyboard(true);
}

void TextEntry::End(Status status) {
    // An entry that was pushed out has LostFocus already, so ending it can't take the keyboard
    // from its successor.
    if (_status != Status::Visible) return;
    _status = status;
    Keyboard::Get()._entry = nullptr;
    ShowSystemKeyboard(false);
}

void TextEntry::SetCaret(size_t caret) {
    SelectTo(caret);
    _anchor = _caret;
}

void TextEntry::SelectTo(size_t caret) {
    _caret = std::min(caret, _text.size());
    // A place inside a character moves on to its end, so that no edit cuts one apart.
    if (_caret < _text.size() && !BeginsCharacter(_text[_caret])) _caret = NextCharacter(_text, _caret);
}

void TextEntry::SelectWordAt(size_t place) {
    const Stops words(_text, Stops::Of::Words);
    _caret = words.After(place);
    // Looks back from the word's end, not from the place: in "one two", 4 gives 7 and then 4,
    // whereas looking back from 4 would find 3.
    _anchor = words.Before(_caret);
}

void TextEntry::SelectAll() {
    _anchor = 0;
    _caret = _text.size();
}

void TextEntry::SetText(std::string text) {
    if (text == _text) return;
    // The caret keeps its distance from the end: before the 4 in "1234", it is still before it
    // when the text becomes "1,234".
    const size_t behindCaret = _text.size() - _caret;
    _text = std::move(text);
    SetCaret(_text.size() - std::min(behindCaret, _text.size()));
}

bool TextEntry::Allows(std::string_view character) const {
    if (_rules.MostCharacters > 0 && std::ranges::count_if(_text, BeginsCharacter) >= _rules.MostCharacters)
        return false;
    // Unsigned, since the bytes of letters beyond ASCII could be negative as char and would fail
    // the comparison with a blank.
    const auto first = static_cast<unsigned char>(character.front());
    if (!_rules.IsNumber) return first == '\n' ? _rules.IsMultiline : first >= ' ';
    // Nothing may go in front of a minus sign.
    if (_caret == 0 && _text.starts_with('-')) return false;
    if (first == '-') return _caret == 0;
    return first == '.' ? _text.find('.') == _text.npos : std::isdigit(first);
}

void TextEntry::EraseSelection() {
    const size_t start = GetSelectionStart();
    _text.erase(start, GetSelectionEnd() - start);
    SetCaret(start);
}

void TextEntry::Insert(std::string_view typed) {
    // Erased first, so Allows judges only what stays: a full text that is wholly selected can be
    // typed over.
    if (!typed.empty()) EraseSelection();
    while (!typed.empty()) {
        const std::string_view character = typed.substr(0, NextCharacter(typed, 0));
        typed.remove_prefix(character.size());
        // A refused character is skipped and the rest still tried: "1a2" enters a number as "12".
        if (!Allows(character)) continue;
        _text.insert(_caret, character);
        _anchor = _caret += character.size();
    }
}

void TextEntry::Take(const InputEvent& press) {
    const bool hasSelection = _anchor != _caret;
    switch (press.key) {
        case Key::Enter:
            return _rules.IsMultiline ? Insert("\n") : End(Status::Done);
        case Key::Escape:
            return End(Status::Canceled);
        case Key::Backspace:
        case Key::Delete:
            // Without a selection the stretch up to the target is selected first, so Control
            // erases as far as it would move the caret.
            if (!hasSelection) SelectTo(FindTarget(press));
            return EraseSelection();
        case Key::Left:
        case Key::Right:
            if (hasSelection && !press.withShift)
                return SetCaret(press.key == Key::Left ? GetSelectionStart() : GetSelectionEnd());
            [[fallthrough]];
        case Key::Home:
        case Key::End:
            return press.withShift ? SelectTo(FindTarget(press)) : SetCaret(FindTarget(press));
        default:
            if (press.withControl) TakeShortcut(press.letter);
    }
}

// Where a key takes the caret. A step by words passes the blanks on its way.
size_t TextEntry::FindTarget(const InputEvent& press) const {
    if (press.key == Key::Home) return 0;
    if (press.key == Key::End) return _text.size();
    const Stops stops(_text, press.withControl ? Stops::Of::Words : Stops::Of::Letters);
    const auto isPassed = [&](size_t place) {
        // Word breaks also lie on both sides of blanks, so from the end of "one two " a step would
        // stop at 7 instead of 4. To the left of 0, place - 1 wraps to a huge number and fails the
        // size check, which ends the loop.
        return press.withControl && place < _text.size() && _text[place] == ' ';
    };
    size_t place = _caret;
    if (press.key == Key::Left || press.key == Key::Backspace) {
        while (isPassed(place - 1)) --place;
        return stops.Before(place);
    }
    while (isPassed(place)) ++place;
    return stops.After(place);
}

void TextEntry::TakeShortcut(char32_t letter) {
    Application& application = Current<Application>();
    if (letter == 'a') SelectAll();
    if ((letter == 'c' || letter == 'x') && _anchor != _caret) {
        application.CopyToClipboard(_text.substr(GetSelectionStart(), GetSelectionEnd() - GetSelectionStart()));
        if (letter == 'x') EraseSelection();
    }
    if (letter == 'v') {
        std::string pasted = application.ReadClipboard();
        // Allows would drop line breaks in a single line and join the words around them; this way
        // "a\nb" becomes "a b".
        if (!_rules.IsMultiline) std::ranges::replace(pasted, '\n', ' ');
        Insert(pasted);
    }
}

}  // namespace Vantrell
