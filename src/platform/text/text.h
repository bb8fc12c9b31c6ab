// A label: a text with markup (markup.h) in the object's rectangle. LocalizedText is the one that shows a term.
//   "look": {"component": "Text", "_style": "Title", "_text": "Level <color=#FD4>12</color>", "_minSize": 30}
// Its look is that of its named style (text_style.h), changed by its own fields and then by its material. Its colour
// multiplies the style's; parts that markup has coloured take only its alpha. It takes no touches unless it is told to.
#pragma once

#include "foundation/text/right_to_left.h"
#include "platform/canvas/graphic.h"
#include "platform/layout/layout_element.h"
#include "platform/objects/checked_name.h"
#include "platform/text/text_layout.h"

namespace Vantrell {

class Text : public Graphic, public LayoutElement, public TextLabel {
public:
    static const ObjectType<Text> Type;
    Text() { SetTakesTouches(false); }

    const std::string& GetText() const { return _text; }  // with its markup
    std::string GetPlainText() const;
    void SetText(const std::string& text) { Reword(_text, text); }
    void SetRich(bool isRich) { Reword(_isRich, isRich); }  // if not, tags are shown: for what players wrote

    void SetStyle(const CheckedName<TextStyles::CheckName>& name) { Reword(_style, {name}); }
    float GetSize() const;
    void SetSize(float size) { Reword(_size, {size}); }
    // None leaves the style's. Over parts that markup has coloured it lies only if it is told to.
    void SetGradient(const std::optional<Gradient>& gradient) { Change(_gradient, gradient); }
    void SetGradientCoversMarkup(bool covers) { Change(_gradientCoversMarkup, covers); }

    HorizontalAlignment GetHorizontalAlignment() const { return _align; }
    void SetHorizontalAlignment(HorizontalAlignment align) { Change(_align, align); }
    void SetVerticalAlignment(VerticalAlignment align) { Change(_verticalAlign, align); }
    int GetAlignment() const override { return static_cast<int>(_align) | static_cast<int>(_verticalAlign); }
    void SetAlignment(int alignment) override;

    void SetWraps(bool wraps) { Reword(_wraps, wraps); }
    TextOverflow GetOverflow() const { return _overflow; }
    void SetOverflow(TextOverflow overflow) { Change(_overflow, overflow); }
    // The text shrinks down to this size until it fits; with 0 it keeps its size.
    void SetMinSize(float size) { Change(_minSize, size); }

    // At its full size: the width of its longest paragraph, and its height at the rectangle's width.
    float GetPreferredWidth();
    float GetPreferredHeight();
    LayoutSizes GetLayoutSizes(Axis axis) override;

    // As it stands in the rectangle now.
    const PlacedText& GetPlaced();
    float GetShownSize() { return GetSize() * GetPlaced().Scale; }
    // Carets are counted in bytes of the text; a caret's rectangle has no width.
    Rect GetCaretRect(size_t caret);
    size_t FindCaretAt(Vector2 localPoint);
    std::vector<Rect> GetRectsBetween(size_t from, size_t to);  // one for each line

    const Material* GetMeshMaterial() const override;

protected:
    virtual HorizontalAlignment GetShownAlignment() const { return _align; }

private:
    // In data it must be one that exists.
    struct StyleName {
        std::string Name;
        bool operator==(const StyleName&) const = default;
    };
    friend struct JsonForm<StyleName>;

    // For changes that move letters.
    template <class Value>
    void Reword(Value& field, const Value& value) {
        if (!Change(field, value)) return;
        _layout.reset();
        MarkLayoutChanged(*this);
    }
    StyledText Read() const;
    TextStyle GetBaseStyle() const;
    TextLayout& GetLayout();
    void Build(MeshBuilder& builder) override;
    bool IsSameAtAllScales() const override { return true; }

    std::string _text;
    bool _isRich = true;
    StyleName _style;
    Ref<Font> _font;  // none: the standard one
    std::optional<float> _size;
    std::optional<Gradient> _gradient;
    bool _gradientCoversMarkup = false;
    std::optional<Border> _outline;
    std::optional<Shadow> _shadow;
    float _lineSpacing = 1;
    HorizontalAlignment _align = HorizontalAlignment::Center;
    VerticalAlignment _verticalAlign = VerticalAlignment::Middle;
    bool _wraps = true;
    TextOverflow _overflow = TextOverflow::RunOver;
    float _minSize = 0;

    std::optional<TextLayout> _layout;
    std::optional<TextBox> _placedIn;
    PlacedText _placed;
};

}  // namespace Vantrell
