/*
 * Shows a text by way of three stages: Read turns it into styled characters, a TextLayout measures
 * and breaks them, and Build paints the placed letters. The layout is kept until Reword drops it,
 * and the placed letters until the layout or the box changes. GetPlaced brings both up to date, so
 * whatever reads _layout directly has to call it first. Carets go in and out as bytes of the text
 * and are translated through the layout's Sources. In a mirrored canvas the alignment is swapped
 * before placing, and carets and points pass through TurnBack.
 */
#include "platform/text/text.h"

#include <algorithm>

#include "foundation/format.h"
#include "foundation/text/local_numbers.h"
#include "platform/art/mesh_builder.h"
#include "platform/canvas/mirroring.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

namespace {

constexpr float standardSize = 36;
constexpr float smoothingRoom = 4 / GlyphField::TexelsPerSize;  // half a pixel of very small letters

// One coat of a letter: its shadow, its outline or its face. Lengths are fractions of the size.
struct Coat {
    Vector2 offset{};
    float grow = 0, blur = 0;
    std::optional<float> growInFront{};  // of the coat that lies on this one
};

void AddLetter(MeshBuilder& builder, const PlacedText::Letter& letter, const GlyphField& field, Coat coat,
               const Gradient& paint) {
    // Blur and growth are capped so that both together stay within the distance the glyph's field
    // covers, with half the smoothing room to spare.
    const float blur = std::min(coat.blur, GlyphField::Reach / 2);
    const float grow = std::min(coat.grow + field.Weight, GlyphField::Reach - blur - smoothingRoom / 2);
    // The quad can only shrink here: a thin coat without blur needs less than the whole box, and
    // fewer pixels are painted. The part of the surface that is read shrinks in proportion below.
    const Rect box = field.Box.Grown(std::min(grow + blur + smoothingRoom - GlyphField::Reach, 0.0f));
    const Vector2 uvPerSize = field.Region.Uv.Size / field.Box.Size;
    const Rect uv{field.Region.Uv.Min + (box.Min - field.Box.Min) * uvPerSize, box.Size * uvPerSize};
    constexpr float texels = GlyphField::TexelsPerSize;
    Vertex pattern{.Form = {grow * texels}, .Softness = 2 * blur * texels, .Brush = Brush::Field};
    // The hole is looked up beside the pixel, which must not lead out of the glyph's field.
    if (coat.growInFront && coat.offset.Length() + grow + blur <= GlyphField::Reach) {
        // grow already holds the field's weight and growInFront doesn't, so it is taken out before
        // the two are compared. An outline 0.05 wide around a face of weight 0 gives 0.05, the
        // distance from the outline's edge in to the face's.
        pattern.Hole = {coat.offset * uvPerSize, std::max(grow - field.Weight - *coat.growInFront, 0.0f) * texels};
        pattern.HasHole = true;
    }
    builder.AddQuad({letter.Pen + (box.Min + coat.offset) * letter.Size, box.Size * letter.Size},
                    {field.Region.Surface, uv}, pattern, paint);
}

// The paints of the letters of one style.
struct Coats {
    Coat shadow, outline, face;
    Gradient shadowPaint, outlinePaint, facePaint;
};

Coats GetCoats(const TextStyle& style, Color color) {
    Coats coats;
    coats.face.grow = coats.outline.grow = style.Weight.value_or(0);
    // Without a gradient the paint starts white, so that multiplying by the colour yields just
    // that colour.
    coats.facePaint = style.Gradient && !style.Gradient->IsEmpty() ? *style.Gradient : Color::White;
    for (Color& each : coats.facePaint.Colors) each = each * color;
    // Outline and shadow keep their own colours and fade with the letter's alpha.
    const Color fade = Color::White.WithAlpha(color.A);
    if (style.Outline && style.Outline->Width > 0) {
        coats.outline.grow += style.Outline->Width;
        coats.outline.growInFront = coats.face.grow;
        coats.outlinePaint = style.Outline->Color * fade;
    }
    if (style.Shadow && style.Shadow->Color.A > 0) {
        // The shadow is that of the outlined letter: its growth starts from the outline's, which
        // is the face's weight if there is no outline.
        coats.shadow = {style.Shadow->Offset, coats.outline.grow + style.Shadow->Spread, style.Shadow->Blur,
                        coats.outline.grow};
        coats.shadowPaint = style.Shadow->Color * fade;
    }
    return coats;
}

HorizontalAlignment Mirrored(HorizontalAlignment align) {
    using enum HorizontalAlignment;
    return align == Left ? Right : align == Right ? Left : align;
}

}  // namespace

template <>
struct JsonForm<Text::StyleName> {
    static std::string To(const Text::StyleName& style) { return style.Name; }
    static Text::StyleName From(const std::string& name) {
        // An empty name stands for no named style and passes unchecked.
        if (!name.empty()) TextStyles::CheckName(name);
        return {name};
    }
};

const ObjectType<Text> Text::Type{
    "Text",
    Graphic::Type,
    Field<&Text::_text>(),
    Field<&Text::_isRich>(),
    Field<&Text::_style>(),
    Field<&Text::_font>(),
    Field<&Text::_size>(),
    Field<&Text::_gradient>(),
    Field<&Text::_gradientCoversMarkup>(),
    Field<&Text::_outline>(),
    Field<&Text::_shadow>(),
    Field<&Text::_lineSpacing>(),
    Field<&Text::_align>(),
    Field<&Text::_verticalAlign>(),
    Field<&Text::_wraps>(),
    Field<&Text::_overflow>(),
    Field<&Text::_minSize>(),
    Operation<&Text::SetText>(),
    Operation<&Text::SetStyle>(),
    Operation<&Text::SetSize>(),
};

// A label that holds nothing but a number writes it as the player's language does.
StyledText Text::Read() const {
    return _isRich ? StyledText::FromMarkup(LocalNumber(_text)) : StyledText::FromPlain(_text);
}

std::string Text::GetPlainText() const { return Read().GetPlain(); }

TextStyle Text::GetBaseStyle() const {
    // The size is set from the start, so GetSize can read it even if no later layer names one. The
    // layers are applied from the most general to the most particular.
    TextStyle style{.Size = standardSize};
    if (const TextStyle* named = TextStyles::Find(_style.Name)) style.Apply(*named);
    style.Apply({.Size = _size, .Gradient = _gradient, .Outline = _outline, .Shadow = _shadow});
    style.Apply(TextStyle::FromMaterial(GetMaterial()));
    return style;
}

float Text::GetSize() const { return _size ? *_size : *GetBaseStyle().Size; }

// For those who ask for a side of the screen. A mirrored canvas has the other one there.
void Text::SetAlignment(int alignment) {
    // The low byte holds the horizontal side and the bits above it the vertical one, just as
    // GetAlignment joins them.
    const auto side = static_cast<HorizontalAlignment>(alignment & 0xFF);
    SetHorizontalAlignment(IsInMirroredCanvas(GetObject()) ? Mirrored(side) : side);
    SetVerticalAlignment(static_cast<VerticalAlignment>(alignment & ~0xFF));
}

// Where the letters stand

TextLayout& Text::GetLayout() {
    // Whatever moves letters must go through Reword, or this older layout would be used on.
    if (_layout) return *_layout;
    Font* font = _font ? _font.Get() : Font::GetStandard();
    static Font withoutLetters;  // keeps a game running whose data is damaged
    _placedIn.reset();
    return _layout.emplace(Read(), GetBaseStyle(), font ? *font : withoutLetters, _lineSpacing);
}

float Text::GetPreferredWidth() { return GetLayout().Measure().X; }

float Text::GetPreferredHeight() {
    return GetLayout().Measure(_wraps ? GetTransform().GetSize().X : TextLayout::Unbounded).Y;
}

// The height of a text that wraps follows from the width its rectangle has at this moment, so the
// width has to be settled before the height is asked for.
LayoutSizes Text::GetLayoutSizes(Axis axis) {
    return {.Preferred = axis == Axis::Horizontal ? GetPreferredWidth() : GetPreferredHeight()};
}

const PlacedText& Text::GetPlaced() {
    TextLayout& layout = GetLayout();
    // A _minSize of 18 on a size of 36 allows a scale down to 0.5. Without one the scale is 1, at
    // which FindScale doesn't shrink. Style 0 is the base style, since Changes begins with an
    // empty change.
    const float smallestScale = _minSize > 0 ? _minSize / *layout.GetStyle(0).Size : 1;
    const HorizontalAlignment align =
        IsInMirroredCanvas(GetObject()) ? Mirrored(GetShownAlignment()) : GetShownAlignment();
    const TextBox box{GetTransform().GetRect(), align, _verticalAlign, _wraps, _overflow, smallestScale};
    // Stores the new box and compares the old one in a single step. After GetLayout has made a new
    // layout _placedIn is empty, which differs from any box, so the letters are placed again.
    if (std::exchange(_placedIn, box) != box) _placed = layout.Place(box);
    return _placed;
}

Rect Text::GetCaretRect(size_t caret) {
    const PlacedText& placed = GetPlaced();
    // Finds the first character that begins at the caret's byte or later. In "a<b>c" the sources
    // are 0, 4 and 5, so a caret at 2, inside the tag, stands before the "c". A caret beyond the
    // end takes the last place there is.
    const auto& sources = _layout->GetText().Sources;
    size_t character = 0;
    while (character + 1 < placed.Carets.size() && sources[character].Byte < caret) ++character;
    const Rect line = placed.Lines[placed.Carets[character].Line].Area;
    return TurnBack(*this, {{placed.Carets[character].X, line.Min.Y}, {0, line.Size.Y}});
}

size_t Text::FindCaretAt(Vector2 localPoint) {
    const PlacedText& placed = GetPlaced();
    // The reverse order of GetCaretRect: the point is turned first, then compared with the lines
    // as they were placed.
    localPoint = TurnBack(*this, {localPoint, {}}).Min;
    // Y grows upwards and lines go down, so the search moves on while the point is below a line.
    // Points above the first line or below the last count as on that line.
    uint32_t line = 0;
    while (line + 1 < placed.Lines.size() && localPoint.Y < placed.Lines[line].Area.Min.Y) ++line;
    const auto distance = [&](const PlacedText::Caret& caret) {
        // False sorts before true, so a caret on the right line wins over one of another line,
        // however near.
        return std::pair(caret.Line != line, std::abs(caret.X - localPoint.X));
    };
    const auto nearest = std::min_element(placed.Carets.begin(), placed.Carets.end(),
                                          [&](const auto& a, const auto& b) { return distance(a) < distance(b); });
    return _layout->GetText().Sources[nearest - placed.Carets.begin()].Byte;
}

std::vector<Rect> Text::GetRectsBetween(size_t from, size_t to) {
    const PlacedText& placed = GetPlaced();
    const auto& sources = _layout->GetText().Sources;
    std::vector<Rect> rects;
    std::optional<uint32_t> line;
    // The bytes of the sources never decrease, so the first one behind the range ends the search.
    for (size_t i = 0; i < placed.Carets.size() && sources[i].Byte <= to; ++i) {
        if (sources[i].Byte < from) continue;
        const PlacedText::Caret caret = placed.Carets[i];
        // The first caret on a line opens a rectangle without width, and the others of that line
        // widen it. Equal from and to on a character's byte thus give one rectangle of width 0.
        if (std::exchange(line, caret.Line) != caret.Line) {
            const Rect area = placed.Lines[caret.Line].Area;
            rects.push_back({{caret.X, area.Min.Y}, {0, area.Size.Y}});
        }
        Rect& rect = rects.back();
        // The right edge is taken before Min.X moves, as Max depends on it. Widening to both sides
        // is needed because carets of a text that runs left come in falling order.
        const float right = std::max(rect.Max().X, caret.X);
        rect.Min.X = std::min(rect.Min.X, caret.X);
        rect.Size.X = right - rect.Min.X;
    }
    for (Rect& rect : rects) rect = TurnBack(*this, rect);
    return rects;
}

// Their triangles

// What a text material says is in the vertices, so texts of all kinds share a draw call.
const Material* Text::GetMeshMaterial() const {
    return TextStyle::IsTextMaterial(GetMaterial()) ? nullptr : GetMaterial();
}

void Text::Build(MeshBuilder& builder) {
    const PlacedText& placed = GetPlaced();
    Font& font = _layout->GetFont();
    const TextStyle base = GetBaseStyle();
    std::vector<Coats> coats;
    // One entry for each of Changes in the same order, because a letter's Style is an index into
    // them.
    for (const TextStyle& change : _layout->GetText().Changes) {
        TextStyle style = base;
        // A part with its own colour would otherwise still be painted with the label's gradient.
        if (change.Color && !_gradientCoversMarkup) style.Gradient.reset();
        style.Apply(change);
        const bool keepsOwnColor = (change.Color || change.Gradient) && !(_gradientCoversMarkup && base.Gradient);
        // With a half transparent red label, a part marked yellow stays yellow and becomes half
        // transparent, while the rest is multiplied by the red.
        const Color color = keepsOwnColor ? change.Color.value_or(Color::White) * Color::White.WithAlpha(GetColor().A)
                                          : base.Color.value_or(Color::White) * GetColor();
        coats.push_back(GetCoats(style, color));
    }
    std::vector<GlyphField> fields;
    // Looked up once for each letter and used by all three coats.
    for (const PlacedText::Letter& letter : placed.Letters) fields.push_back(font.GetField(letter.Glyph));

    // Coat by coat, so that no outline covers the face of a neighbour.
    builder.Tint = Color::White;
    for (const auto& [coat, paint] :
         {std::pair{&Coats::shadow, &Coats::shadowPaint}, std::pair{&Coats::outline, &Coats::outlinePaint},
          std::pair{&Coats::face, &Coats::facePaint}}) {
        for (size_t i = 0; i < fields.size(); ++i) {
            const PlacedText::Letter& letter = placed.Letters[i];
            const PlacedText::Line& line = placed.Lines[letter.Line];
            // The area belongs to the line, not the letter, from its baseline to the height of its
            // capitals, so neighbours in a line are given the same one.
            builder.Area = {{line.Area.Min.X, line.Baseline}, {line.Area.Size.X, line.Size * font.GetCapitalHeight()}};
            if (fields[i].Region.Surface)
                AddLetter(builder, letter, fields[i], coats[letter.Style].*coat, coats[letter.Style].*paint);
        }
    }
}

}  // namespace Vantrell
