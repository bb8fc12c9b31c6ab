/*
 * Breaks styled characters into lines that fit a box and gives each glyph and caret its place. The
 * constructor shapes each paragraph once and keeps an advance for each character, from which lines
 * are measured without shaping again. Place then finds the scale, breaks the lines, cuts or
 * balances them, and has PlaceLine shape each final line and append it to the result. Until then
 * all lengths are those of the full size: a smaller scale is treated as a larger box. Lines are
 * ranges of indices into the whole text.
 */
#include "platform/text/text_layout.h"

#include <algorithm>
#include <numeric>
#include <unicode/brkiter.h>
#include <unicode/uchar.h>

#include "platform/text/reading_direction.h"

namespace Vantrell {

namespace {

constexpr float slack = 0.01f;  // a box that was sized to its text must hold it, however the sums were rounded
constexpr char32_t ellipsis = U'…';

// Arabic letters reach far down, so the line below them stands a little lower.
float GetLeading(const auto& line) { return line.direction == Direction::RightToLeft && line.begin > 0 ? 1.14f : 1; }

std::u32string ShownOf(const auto& line, const std::u32string& text) {
    // Glyphs of this string count from the line's start, so line.begin must be added to find their
    // place in the text.
    std::u32string characters = text.substr(line.begin, line.end - line.begin);
    if (line.hasEllipsis) characters += ellipsis;
    return characters;
}

// Where a glyph of what is shown stands in the text. An ellipsis looks like the character before it.
size_t SourceOf(const auto& line, const Glyph& glyph) {
    // For a line from 5 to 8 the ellipsis is character 3 and would be 8, so it is held at 7. The
    // inner max keeps an empty line at 0 from wrapping below zero.
    return std::min(line.begin + glyph.Character, std::max<size_t>(line.end, 1) - 1);
}

std::vector<bool> FindLineBeginnings(const std::u32string& characters) {
    // One more than the characters, since the end of the text is a boundary as well.
    std::vector<bool> mayBegin(characters.size() + 1);
    UErrorCode error = U_ZERO_ERROR;
    static const std::unique_ptr<icu::BreakIterator> rules(
        icu::BreakIterator::createLineInstance(icu::Locale::getRoot(), error));
    if (!rules) return mayBegin;
    icu::UnicodeString text;
    for (const char32_t character : characters) text.append(static_cast<UChar32>(character));
    rules->setText(text);
    for (int32_t from = 0, index = 0, to; (to = rules->next()) != icu::BreakIterator::DONE; from = to) {
        // ICU counts in UTF-16 units, where a character such as an emoji takes two, so each step
        // is recounted in whole characters.
        index += text.countChar32(from, to - from);
        mayBegin[index] = true;
    }
    return mayBegin;
}

}  // namespace

TextLayout::TextLayout(StyledText text, const TextStyle& base, Font& font, float lineSpacing)
    : _text(std::move(text)), _font(font), _lineSpacing(lineSpacing), _advances(_text.Characters.size()) {
    for (const TextStyle& change : _text.Changes) _styles.emplace_back(base).Apply(change);
    const std::u32string_view all = _text.Characters;
    // The condition includes the size itself, so an empty text has one empty paragraph, and "a\n"
    // has two: 0 to 1 and 2 to 2. The line break belongs to neither.
    for (size_t begin = 0, end; begin <= all.size(); begin = end + 1) {
        end = std::min(all.find('\n', begin), all.size());
        const std::u32string_view paragraph = all.substr(begin, end - begin);
        const Direction direction = FindParagraphDirection(paragraph);
        for (const Glyph& glyph : _font.Shape(paragraph, direction)) {
            // Added up, because one character may be drawn by several glyphs. One that has merged
            // into its neighbour's glyph keeps 0.
            _advances[begin + glyph.Character] += GetAdvance(glyph, begin + glyph.Character);
        }
        _paragraphs.push_back(MakeLine(begin, end, direction));
    }
}

float TextLayout::GetAdvance(const Glyph& glyph, size_t character) const {
    const TextStyle& style = GetStyleAt(character);
    // Room between letters would tear apart those that are written joined.
    const bool isSpaced = glyph.Advance > 0 && u_charDirection(_text.Characters[character]) != U_RIGHT_TO_LEFT_ARABIC;
    return (glyph.Advance + (isSpaced ? style.Spacing.value_or(0) + style.Weight.value_or(0) : 0)) * *style.Size;
}

TextLayout::Line TextLayout::MakeLine(size_t begin, size_t end, Direction direction) const {
    // The size starts with the style at the beginning, so an empty line has a height too.
    Line line{begin, end, direction, std::accumulate(_advances.begin() + begin, _advances.begin() + end, 0.0f),
              *GetStyleAt(begin).Size};
    for (size_t i = begin; i < end; ++i) line.size = std::max(line.size, *GetStyleAt(i).Size);
    return line;
}

Vector2 TextLayout::GetSize(const std::vector<Line>& lines) const {
    Vector2 size;
    for (const Line& line : lines) size = {std::max(size.X, line.width), size.Y + GetHeight(line) * GetLeading(line)};
    return size;
}

// An empty text still has a paragraph with a height, so it is singled out to take no room.
Vector2 TextLayout::Measure(float width) { return _text.Characters.empty() ? Vector2() : GetSize(Break(width)); }

// Lines

std::vector<TextLayout::Line> TextLayout::Break(float width) {
    std::vector<Line> lines;
    for (const Line& paragraph : _paragraphs) {
        // A box without a width is one that only marks a place.
        if (paragraph.width <= width + slack || width <= 0) {
            lines.push_back(paragraph);
        } else {
            BreakParagraph(paragraph, width, lines);
        }
    }
    return lines;
}

void TextLayout::BreakParagraph(const Line& paragraph, float width, std::vector<Line>& lines) {
    // Found when a paragraph first has to be broken, and kept for later widths.
    if (_mayBeginLine.empty()) _mayBeginLine = FindLineBeginnings(_text.Characters);
    const auto isBlank = [&](size_t i) { return u_isWhitespace(_text.Characters[i]); };
    for (size_t begin = paragraph.begin; begin < paragraph.end;) {
        size_t next = begin, lastChance = begin;
        for (float used = 0; next < paragraph.end; ++next) {
            // Noted before the width is tested, so a line may also end right before the character
            // that no longer fits.
            if (_mayBeginLine[next]) lastChance = next;
            used += _advances[next];
            // At least one character is taken, or a very narrow box would never be done. Blanks
            // may hang over the edge, and marks without an advance stay with their letter.
            if (used > width + slack && next > begin && _advances[next] > 0 && !isBlank(next)) break;
        }
        // With advances of 1 and a width of 3, "ab cd" overflows at the "c", which is also the
        // last chance, so the line is "ab" and the next begins at 3. If the only chance is the
        // line's own beginning, the word is split where it overflows.
        const bool isFull = next < paragraph.end, splitsWord = isFull && lastChance == begin;
        if (isFull && !splitsWord) next = lastChance;
        // Blanks before the break are left out of the line and its width, yet the next line begins
        // behind them.
        size_t end = next;
        while (end > begin && isBlank(end - 1)) --end;
        lines.push_back(MakeLine(begin, end, paragraph.direction));
        lines.back().splitsWord = splitsWord;
        begin = next;
    }
}

// Makes the lines about equally long, so that no short word stands alone in the last.
void TextLayout::Balance(std::vector<Line>& lines) {
    // As many lines as paragraphs means that nothing was broken and there is nothing to even out.
    if (lines.size() == _paragraphs.size()) return;
    float high = GetSize(lines).X, low = high / 2;
    // Halves the range six times: between 100 and 200 the width is found to within about 1.6. The
    // lines change only when a narrower width needs no more of them and splits no word.
    for (int step = 0; step < 6; ++step) {
        const float middle = (low + high) / 2;
        std::vector<Line> narrower = Break(middle);
        const bool isAsGood = narrower.size() == lines.size() && std::ranges::none_of(narrower, &Line::splitsWord);
        (isAsGood ? high : low) = middle;
        if (isAsGood) lines = std::move(narrower);
    }
}

float TextLayout::FindScale(const TextBox& box) {
    const auto fits = [&](float scale) {
        // At a scale of 0.5 the room is twice as large, so the advances of the full size can be
        // used as they are.
        const Vector2 room = box.Area.Size * (1 / scale);
        const auto lines = Break(box.Wraps ? room.X : Unbounded);
        const Vector2 size = GetSize(lines);
        return size.X <= room.X + slack && size.Y <= room.Y + slack &&
               std::none_of(lines.begin(), lines.end(), [](const Line& line) { return line.splitsWord; });
    };
    // Full size is tried first, so a text that fits is never made smaller.
    if (box.SmallestScale >= 1 || fits(1)) return 1;
    float low = std::max(box.SmallestScale, 0.01f), high = 1;
    // Fitting scales raise the lower bound and the others lower the upper one. What is returned
    // has either been tried and fits, or is the smallest allowed, even if the text is still too
    // large for it. From 0.5 to 1, eight steps come within 0.002.
    for (int step = 0; step < 8; ++step) {
        const float middle = (low + high) / 2;
        (fits(middle) ? low : high) = middle;
    }
    return low;
}

void TextLayout::Cut(std::vector<Line>& lines, Vector2 room, TextOverflow overflow) {
    // Counting starts behind the first line, which stays even if it is higher than the box.
    size_t count = 1;
    for (float used = GetHeight(lines[0]); count < lines.size(); ++count) {
        used += GetHeight(lines[count]) * GetLeading(lines[count]);
        if (used > room.Y + slack) break;
    }
    const bool hasLostLines = count < lines.size();
    lines.resize(count);
    for (Line& line : lines) {
        // The last line that remains is shortened also when it fits, if lines were lost behind it,
        // so that the ellipsis can tell of them.
        if (line.width <= room.X + slack && !(hasLostLines && &line == &lines.back())) continue;
        // Set before the line is measured, so that the room the ellipsis takes is counted.
        line.hasEllipsis = overflow == TextOverflow::Ellipsis;
        // Where letters join, the one that is now the last may have become wider, so each try is measured anew.
        const auto isTooLong = [&] {
            float width = 0;
            for (const Glyph& glyph : _font.Shape(ShownOf(line, _text.Characters), line.direction))
                width += GetAdvance(glyph, SourceOf(line, glyph));
            return width > room.X + slack;
        };
        // The sum of advances and the test for a blank come first because shaping costs more. The
        // line may lose all its characters and then shows the ellipsis alone, if it has one.
        while (line.end > line.begin &&
               (line.width > room.X + slack || u_isWhitespace(_text.Characters[line.end - 1]) || isTooLong())) {
            line.width -= _advances[--line.end];
        }
    }
}

// Letters

PlacedText TextLayout::Place(const TextBox& box) {
    PlacedText placed;
    placed.Scale = FindScale(box);
    const Vector2 room = box.Area.Size * (1 / placed.Scale);
    std::vector<Line> lines = Break(box.Wraps ? room.X : Unbounded);
    const Vector2 wanted = GetSize(lines);
    // An empty text never overflows, although its one line may be higher than the box.
    placed.Overflows = !_text.Characters.empty() && (wanted.X > room.X + slack || wanted.Y > room.Y + slack);
    if (placed.Overflows) {
        if (box.Overflow != TextOverflow::RunOver) Cut(lines, room, box.Overflow);
    } else if (box.Horizontal == HorizontalAlignment::Center) {
        Balance(lines);
    }

    const float share = box.Vertical == VerticalAlignment::Top      ? 0
                        : box.Vertical == VerticalAlignment::Bottom ? 1
                                                                    : 0.5f;
    // In a box 100 high, 60 of text in the middle leaves 40, half of it above. With too much text
    // the remainder is negative, so a centred text sticks out at the top and bottom alike.
    float top = box.Area.Max().Y - (room.Y - GetSize(lines).Y) * placed.Scale * share;
    for (const Line& line : lines) {
        PlaceLine(line, box, top, placed);
        top = placed.Lines.back().Area.Min.Y;
    }
    return placed;
}

void TextLayout::PlaceLine(const Line& line, const TextBox& box, float top, PlacedText& placed) {
    const std::u32string characters = ShownOf(line, _text.Characters);
    const std::vector<Glyph>& glyphs = _font.Shape(characters, line.direction);
    // Measured from the glyphs of this very line, since a break or an ellipsis can change how
    // letters join and so their widths.
    float width = 0;
    for (const Glyph& glyph : glyphs) width += GetAdvance(glyph, SourceOf(line, glyph)) * placed.Scale;

    // Capitals stand in the middle of their line, so that a label looks centred on its button.
    const float size = line.size * placed.Scale, height = GetHeight(line) * GetLeading(line) * placed.Scale;
    // With a height of 48, a size of 40 and capitals of 0.7, the baseline is (48 + 28) / 2 = 38
    // below the top, which leaves 10 above the capitals and 10 under the baseline.
    const float baseline = top - (height + size * _font.GetCapitalHeight()) / 2;
    const float share = box.Horizontal == HorizontalAlignment::Left    ? 0
                        : box.Horizontal == HorizontalAlignment::Right ? 1
                                                                       : 0.5f;
    float x = box.Area.Min.X + (box.Area.Size.X - width) * share;
    const auto number = static_cast<uint32_t>(placed.Lines.size());
    placed.Lines.push_back({{{x, top - height}, {width, height}}, baseline, size});

    // The blanks at which the line before was broken share the caret of its end.
    placed.Carets.resize(line.begin, placed.Carets.empty() ? PlacedText::Caret() : placed.Carets.back());
    // The carets of the line first stand at its reading end, the right side for a text that runs
    // right. The glyphs below move those of their characters. The entry at line.end must exist,
    // because an ellipsis has that index and puts the caret before itself.
    placed.Carets.resize(line.end + 1, {line.direction == Direction::LeftToRight ? x + width : x, number});
    for (const Glyph& glyph : glyphs) {
        const size_t source = SourceOf(line, glyph);
        const float ownSize = *GetStyleAt(source).Size * placed.Scale,
                    advance = GetAdvance(glyph, source) * placed.Scale;
        placed.Letters.push_back(
            {glyph, Vector2(x, baseline) + glyph.Offset * ownSize, ownSize, _text.Sources[source].Change, number});
        const char32_t character = characters[glyph.Character];
        // Digits run to the right even within Arabic or Hebrew. Signs and blanks follow the line.
        const bool runsBack =
            !u_isdigit(character) && FindDirection({&character, 1}, line.direction) == Direction::RightToLeft;
        // The caret stands where reading the character begins, which is the right edge of one that
        // runs left. A mark without an advance leaves the caret of its letter alone.
        if (advance > 0) placed.Carets[line.begin + glyph.Character].X = runsBack ? x + advance : x;
        x += advance;
    }
}

}  // namespace Vantrell
