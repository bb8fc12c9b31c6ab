/*
 * Looks for right-to-left characters in UTF-8 text and turns a label to the right when there is
 * one. The text is decoded character by character and held against a table of runs, where the
 * first hit ends the search. The label's alignment code is then replaced by its right-aligned
 * twin.
 */
#include "foundation/text/right_to_left.h"

#include <algorithm>
#include <unicode/utf8.h>

namespace Vantrell::Utils::StringUtils {

namespace {

// The strong right-to-left characters that count, first and last of each run.
constexpr struct {
    // Both ends belong to the run, so a single character has equal ends. The Arabic-Indic digits,
    // 0x0660 to 0x0669, lie in a gap: a text of these alone doesn't count.
    int first, last;
} rightToLeft[] = {{0x05BE, 0x05BE},   {0x05C0, 0x05C0},   {0x05C3, 0x05C3},   {0x05C6, 0x05C6},   {0x05D0, 0x05EA},
                   {0x05F0, 0x05F4},   {0x0608, 0x0608},   {0x060B, 0x060B},   {0x060D, 0x060D},   {0x061B, 0x061B},
                   {0x061E, 0x064A},   {0x066D, 0x066F},   {0x0671, 0x06D5},   {0x06E5, 0x06E6},   {0x06EE, 0x06EF},
                   {0x06FA, 0x070D},   {0x0710, 0x0710},   {0x0712, 0x072F},   {0x074D, 0x07A5},   {0x07B1, 0x07B1},
                   {0x07C0, 0x07EA},   {0x07F4, 0x07F5},   {0x07FA, 0x07FA},   {0x0800, 0x0815},   {0x081A, 0x081A},
                   {0x0824, 0x0824},   {0x0828, 0x0828},   {0x0830, 0x083E},   {0x0840, 0x0858},   {0x085E, 0x085E},
                   {0x200F, 0x200F},   {0xFB1D, 0xFB1D},   {0xFB1F, 0xFB28},   {0xFB2A, 0xFB36},   {0xFB38, 0xFB3C},
                   {0xFB3E, 0xFB3E},   {0xFB40, 0xFB41},   {0xFB43, 0xFB44},   {0xFB46, 0xFBC1},   {0xFBD3, 0xFD3D},
                   {0xFD50, 0xFD8F},   {0xFD92, 0xFDC7},   {0xFDF0, 0xFDFC},   {0xFE70, 0xFE74},   {0xFE76, 0xFEFC},
                   {0x10800, 0x10805}, {0x10808, 0x10808}, {0x1080A, 0x10835}, {0x10837, 0x10838}, {0x1083C, 0x1083C},
                   {0x1083F, 0x10855}, {0x10857, 0x1085F}, {0x10900, 0x1091B}, {0x10920, 0x10939}, {0x1093F, 0x1093F},
                   {0x10A00, 0x10A00}, {0x10A10, 0x10A13}, {0x10A15, 0x10A17}, {0x10A19, 0x10A33}, {0x10A40, 0x10A47},
                   {0x10A50, 0x10A58}, {0x10A60, 0x10A7F}, {0x10B00, 0x10B35}, {0x10B40, 0x10B55}, {0x10B58, 0x10B72},
                   {0x10B78, 0x10B7F}};

}  // namespace

bool IsAnyCharacterRightToLeft(std::string_view s) {
    for (size_t i = 0; i < s.size();) {
        int character;
        // Moves i past the character, so the loop has no step of its own. Broken UTF-8 gives a
        // negative value, which no run holds.
        U8_NEXT(s.data(), i, s.size(), character);
        const auto holds = [&](const auto& run) { return run.first <= character && character <= run.last; };
        if (std::ranges::any_of(rightToLeft, holds)) return true;
    }
    return false;
}

int FixArabicAlignment(int alignment) {
    constexpr int left = 1, right = 4;
    // Top left, 256 + 1 = 257, becomes 256 + 4 = 260. Right alignments match no sum, so a second
    // call changes nothing.
    for (int vertical : {256, 512, 1024, 2048, 4096, 8192}) {
        if (alignment == vertical + left) return vertical + right;
    }
    return alignment;
}

// Text without such characters leaves the label as it is, even one that was turned earlier.
void RightAdjustTextIfContainsArabic(std::string_view text, TextLabel* field) {
    if (field && IsAnyCharacterRightToLeft(text)) field->SetAlignment(FixArabicAlignment(field->GetAlignment()));
}

}  // namespace Vantrell::Utils::StringUtils
