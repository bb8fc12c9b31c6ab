// Texts of scripts that run from right to left (Hebrew, Arabic and their kin), and the labels that show them.
#pragma once

#include <string_view>

namespace Vantrell {

// What shows a text on the screen. The alignment is the text renderer's code: 1 left or 4 right, plus 256 top,
// 512 middle, 1024 bottom, 2048 baseline, 4096 midline or 8192 capline.
class TextLabel {
public:
    virtual ~TextLabel() = default;
    virtual int GetAlignment() const = 0;
    virtual void SetAlignment(int alignment) = 0;
};

}  // namespace Vantrell

namespace Vantrell::Utils::StringUtils {

bool IsAnyCharacterRightToLeft(std::string_view s);

// The right-aligned twin of a left alignment; any other alignment as it is.
int FixArabicAlignment(int alignment);

// Does nothing without a label.
void RightAdjustTextIfContainsArabic(std::string_view text, TextLabel* field);

}  // namespace Vantrell::Utils::StringUtils
