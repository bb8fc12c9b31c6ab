/*
 * Filters typed text on its way back into the input field. Both events read the field's text, pass
 * it through the same filter and write the result back. That filter works on UTF-16 units, the two
 * sanitizers on single bytes.
 */
#include "foundation/text/input_checker.h"

#include "foundation/text/unicode.h"

namespace Vantrell::Utils {

namespace {

// A tag runs from < to the next > on the same line.
void RemoveTags(std::u16string& text) {
    size_t open = 0;
    while ((open = text.find(u'<', open)) != text.npos) {
        const size_t end = text.find_first_of(u">\n", open);
        if (end == text.npos) return;
        // After an erased tag the search goes on at the same place, where the next tag may now
        // begin. A < without its > before the line end stays.
        if (text[end] == u'>') {
            text.erase(open, end + 1 - open);
        } else {
            open = end;
        }
    }
}

bool IsAsciiLetterOrDigit(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9'); }

}  // namespace

// Input has to be set. Should SetText raise this event again, the second pass finds the text clean
// and sets what is already there, which ends it.
void InputChecker::OnValueChanged(std::string_view) {
    Input->SetText(
        CheckInputString(Input->GetText(), RemoveWhitespace, false, AllowHashTag, false, false, Input->GetLabel()));
}

void InputChecker::OnEndEdit() {
    Input->SetText(
        CheckInputString(Input->GetText(), RemoveWhitespace, true, AllowHashTag, false, false, Input->GetLabel()));
}

std::string InputChecker::CheckInputString(std::string_view text, bool onlyAllowLettersAndDigits, bool /*checkArabic*/,
                                           bool allowHashTag, bool allowRichText, bool allowEmoji,
                                           TextLabel* textLabel) {
    std::u16string units = ToUtf16(text);
    if (!allowEmoji) std::erase_if(units, IsSurrogate);
    // Tags go before the letter filter, which would take just their signs and turn "<b>Hi</b>"
    // into "bHib".
    if (!allowRichText) RemoveTags(units);
    if (onlyAllowLettersAndDigits) {
        std::erase_if(
            units, [&](char16_t unit) { return !IsLetter(unit) && !IsDigit(unit) && !(allowHashTag && unit == u'#'); });
    }
    if (textLabel) {
        // Digits and punctuation are left out so that they can't turn the label.
        std::u16string letters = units;
        std::erase_if(letters, [](char16_t unit) { return !IsLetter(unit); });
        StringUtils::RightAdjustTextIfContainsArabic(ToUtf8(letters), textLabel);
    }
    return ToUtf8(units);
}

std::string InputChecker::SanitizeUsername(std::string text) {
    // The bytes of letters beyond ASCII go too: "Café9" becomes "Caf9".
    std::erase_if(text, [](char c) { return !IsAsciiLetterOrDigit(c); });
    return text;
}

std::string InputChecker::SanitizePlayerSearch(std::string text) {
    std::erase_if(text, [](char c) { return !IsAsciiLetterOrDigit(c) && c != '#'; });
    return text;
}

}  // namespace Vantrell::Utils
