// Where the letters of a text stand in a box: lines are broken by the rules of Unicode, and each is then shaped by
// itself, in the direction of its paragraph. Needs no window.
#pragma once

#include <limits>

#include "platform/text/font.h"
#include "platform/text/markup.h"

namespace Vantrell {

// The numbers add up to the alignment of a TextLabel.
enum class HorizontalAlignment : int { Left = 1, Center = 2, Right = 4 };
enum class VerticalAlignment : int { Top = 256, Middle = 512, Bottom = 1024 };
constexpr auto DeclaredNames(HorizontalAlignment) {
    using enum HorizontalAlignment;
    return std::array{std::pair{Left, "Left"}, std::pair{Center, "Center"}, std::pair{Right, "Right"}};
}
constexpr auto DeclaredNames(VerticalAlignment) {
    using enum VerticalAlignment;
    return std::array{std::pair{Top, "Top"}, std::pair{Middle, "Middle"}, std::pair{Bottom, "Bottom"}};
}

// What becomes of a text that is too much for its box. The first line is always shown.
enum class TextOverflow : uint8_t { RunOver, Ellipsis, Truncate };
constexpr auto DeclaredNames(TextOverflow) {
    using enum TextOverflow;
    return std::array{std::pair{RunOver, "RunOver"}, std::pair{Ellipsis, "Ellipsis"}, std::pair{Truncate, "Truncate"}};
}

struct TextBox {
    Rect Area;
    HorizontalAlignment Horizontal = HorizontalAlignment::Center;
    VerticalAlignment Vertical = VerticalAlignment::Middle;
    bool Wraps = true;
    TextOverflow Overflow = TextOverflow::RunOver;
    float SmallestScale = 1;  // down to which the text shrinks before it overflows

    bool operator==(const TextBox&) const = default;
};

struct PlacedText {
    struct Letter {
        Vantrell::Glyph Glyph;
        Vector2 Pen;
        float Size;
        uint32_t Style, Line;
    };
    struct Line {
        Rect Area;
        float Baseline, Size;
    };
    struct Caret {
        float X = 0;
        uint32_t Line = 0;
    };

    std::vector<Letter> Letters;
    std::vector<Line> Lines;    // at least one
    std::vector<Caret> Carets;  // before each character and after the last, as far as they are shown
    float Scale = 1;
    bool Overflows = false;
};

class TextLayout {
public:
    static constexpr float Unbounded = std::numeric_limits<float>::infinity();

    // The base must have a size. The line spacing multiplies the font's.
    TextLayout(StyledText text, const TextStyle& base, Font& font, float lineSpacing);

    const StyledText& GetText() const { return _text; }
    const TextStyle& GetStyle(uint32_t index) const { return _styles[index]; }
    Font& GetFont() const { return _font; }

    Vector2 Measure(float width = Unbounded);
    PlacedText Place(const TextBox& box);

private:
    struct Line {
        size_t begin, end;  // without the blanks at which it was broken
        Direction direction;
        float width = 0, size = 0;
        bool splitsWord = false, hasEllipsis = false;
    };
    const TextStyle& GetStyleAt(size_t character) const { return _styles[_text.Sources[character].Change]; }
    float GetAdvance(const Glyph& glyph, size_t character) const;
    Line MakeLine(size_t begin, size_t end, Direction direction) const;
    float GetHeight(const Line& line) const { return line.size * _font.GetLineHeight() * _lineSpacing; }
    Vector2 GetSize(const std::vector<Line>& lines) const;

    std::vector<Line> Break(float width);
    void BreakParagraph(const Line& paragraph, float width, std::vector<Line>& lines);
    void Balance(std::vector<Line>& lines);
    float FindScale(const TextBox& box);
    void Cut(std::vector<Line>& lines, Vector2 room, TextOverflow overflow);
    void PlaceLine(const Line& line, const TextBox& box, float top, PlacedText& placed);

    StyledText _text;
    std::vector<TextStyle> _styles;  // the base with each of the text's changes
    Font& _font;
    float _lineSpacing;
    std::vector<float> _advances;  // of each character
    std::vector<Line> _paragraphs;
    std::vector<bool> _mayBeginLine;  // empty until a line is too long
};

}  // namespace Vantrell
