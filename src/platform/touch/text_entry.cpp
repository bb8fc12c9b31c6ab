#include "platform/touch/text_entry.h"

#include <algorithm>
#include <cctype>

#include "platform/touch/keyboard.h"
#include "platform/window/window.h"

namespace Vantrell {

namespace {

bool BeginsCharacter(char byte) { return (byte & 0xC0) != 0x80; }

size_t NextCharacter(std::string_view text, size_t place) {
    if (place < text.size()) ++place;
    while (place < text.size() && !BeginsCharacter(text[place])) ++place;
    return place;
}

size_t PreviousCharacter(std::string_view text, size_t place) {
    if (place > 0) --place;
    while (place > 0 && !BeginsCharacter(text[place])) --place;
    return place;
}

}  // namespace

TextEntry::TextEntry(std::string text, const TextEntryRules& rules)
    : _text(std::move(text)), _caret(_text.size()), _rules(rules) {
    if (TextEntry* older = std::exchange(Keyboard::Get()._entry, this)) older->_status = Status::LostFocus;
    ShowSystemKeyboard(true);
}

void TextEntry::End(Status status) {
    if (_status != Status::Visible) return;
    _status = status;
    Keyboard::Get()._entry = nullptr;
    ShowSystemKeyboard(false);
}

void TextEntry::SetCaret(size_t caret) {
    _caret = std::min(caret, _text.size());
    if (_caret < _text.size() && !BeginsCharacter(_text[_caret])) _caret = NextCharacter(_text, _caret);
}

void TextEntry::SetText(std::string text) {
    const size_t behindCaret = _text.size() - _caret;
    _text = std::move(text);
    SetCaret(_text.size() - std::min(behindCaret, _text.size()));
}

bool TextEntry::Allows(std::string_view character) const {
    if (_rules.MostCharacters > 0 && std::ranges::count_if(_text, BeginsCharacter) >= _rules.MostCharacters)
        return false;
    const auto first = static_cast<unsigned char>(character.front());
    if (!_rules.IsNumber) return first == '\n' ? _rules.IsMultiline : first >= ' ';
    if (_caret == 0 && _text.starts_with('-')) return false;
    if (first == '-') return _caret == 0;
    return first == '.' ? _text.find('.') == _text.npos : std::isdigit(first);
}

void TextEntry::Insert(std::string_view typed) {
    while (!typed.empty()) {
        const std::string_view character = typed.substr(0, NextCharacter(typed, 0));
        typed.remove_prefix(character.size());
        if (!Allows(character)) continue;
        _text.insert(_caret, character);
        _caret += character.size();
    }
}

void TextEntry::Take(Key key) {
    switch (key) {
        case Key::Enter:
            return _rules.IsMultiline ? Insert("\n") : End(Status::Done);
        case Key::Escape:
            return End(Status::Canceled);
        case Key::Backspace: {
            const size_t end = std::exchange(_caret, PreviousCharacter(_text, _caret));
            _text.erase(_caret, end - _caret);
            break;
        }
        case Key::Delete:
            _text.erase(_caret, NextCharacter(_text, _caret) - _caret);
            break;
        case Key::Left:
            _caret = PreviousCharacter(_text, _caret);
            break;
        case Key::Right:
            _caret = NextCharacter(_text, _caret);
            break;
        case Key::Home:
            _caret = 0;
            break;
        case Key::End:
            _caret = _text.size();
            break;
        default:
            break;
    }
}

}  // namespace Vantrell
