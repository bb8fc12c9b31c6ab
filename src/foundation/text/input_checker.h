// Cleans what players type: names, searches, chat.
#pragma once

#include <string>
#include <string_view>

#include "foundation/text/right_to_left.h"

namespace Vantrell {

// What the player types into. Setting the text it already has changes nothing and raises no event.
class TextInputField {
public:
    virtual ~TextInputField() = default;
    virtual std::string GetText() const = 0;
    virtual void SetText(std::string_view text) = 0;
    virtual TextLabel* GetLabel() = 0;  // shows the text; may be missing
};

}  // namespace Vantrell

namespace Vantrell::Utils {

// Keeps the text of one input field clean.
class InputChecker {
public:
    TextInputField* Input = nullptr;
    bool RemoveWhitespace = false;  // only letters and digits stay
    bool AllowHashTag = false;      // "#" stays as well

    // The events of the input field.
    void OnValueChanged(std::string_view s);
    void OnEndEdit();

    // Removes what is not allowed: emoji (all characters above U+FFFF), rich-text tags, all but letters and digits.
    // A label turns to the right for letters that run from right to left; checkArabic makes no difference.
    static std::string CheckInputString(std::string_view text, bool onlyAllowLettersAndDigits, bool checkArabic,
                                        bool allowHashTag, bool allowRichText, bool allowEmoji, TextLabel* textLabel);

    // These keep only the letters and digits of ASCII, the second one "#" too.
    static std::string SanitizeUsername(std::string text);
    static std::string SanitizePlayerSearch(std::string text);
};

}  // namespace Vantrell::Utils
