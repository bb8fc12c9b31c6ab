// A drawing written by hand: shapes painted one over the other on a sheet whose Y runs down, as in SVG.
//   {"size": [64, 64], "outline": {"width": 3, "color": "#3B2A5A"}, "shapes": [
//       {"circle": [32, 32, 26], "fill": ["#FFE066", "#FFA81C"]},
//       {"ellipse": [32, 12, 24, 14], "fill": "#FFFFFF60", "mode": "Inside"},
//       {"path": "M22 34 l7 7 14-16", "stroke": "#FFFFFF", "width": 6}]}
// Another drawing can stand among the shapes: {"use": "Icons/Coin", "at": [20, 40, 24], "turn": 15}.
// It is turned into texels at whatever size it is shown.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "platform/art/edging.h"
#include "platform/art/gradient.h"
#include "platform/art/outline.h"
#include "platform/gpu/surface.h"

namespace Vantrell {

enum class PaintMode : uint8_t {
    Over,
    Inside,  // only within the fill of the last shape that was painted Over: lights, shades, patterns
    Erase,
};
constexpr auto DeclaredNames(PaintMode) {
    using enum PaintMode;
    return std::array{std::pair{Over, "Over"}, std::pair{Inside, "Inside"}, std::pair{Erase, "Erase"}};
}

struct VectorArt;

struct ArtShape {
    std::string Path;
    std::optional<std::array<float, 3>> Circle;   // x, y, radius
    std::optional<std::array<float, 4>> Ellipse;  // x, y, both radii
    std::optional<std::array<float, 5>> Box;      // left, top, width, height, radius of the corners
    std::string Use;                              // the name of a drawing, instead of all that
    std::optional<std::array<float, 3>> At;       // its middle and width, below 0 to flip it; none: the whole sheet
    std::shared_ptr<const VectorArt> Used;
    float Turn = 0;           // degrees clockwise around its own middle
    bool IsMirrored = false;  // painted on the other side of the sheet's middle as well
    int Repeats = 1;          // painted so many times around the sheet's middle

    Gradient Fill, Stroke;  // the stroke has round ends and corners
    float Width = 1;        // of the stroke
    float Grow = 0;         // moves the edge outwards, which also rounds corners
    float Blur = 0;
    float Edge = 0;   // a line in the colour of the drawing's outline, which sets it off from what lies below
    float Plump = 0;  // the depth of a shade below right and a light above left, also over what is Inside
    PaintMode Mode = PaintMode::Over;

    Outline GetOutline() const;  // throws what is wrong with the path
    static constexpr auto Fields() {
        return FieldList(
            Field("path", &ArtShape::Path), Field("circle", &ArtShape::Circle), Field("ellipse", &ArtShape::Ellipse),
            Field("box", &ArtShape::Box), Field("turn", &ArtShape::Turn), Field("mirror", &ArtShape::IsMirrored),
            Field("repeat", &ArtShape::Repeats), Field("fill", &ArtShape::Fill), Field("stroke", &ArtShape::Stroke),
            Field("width", &ArtShape::Width), Field("grow", &ArtShape::Grow), Field("blur", &ArtShape::Blur),
            Field("mode", &ArtShape::Mode), Field("use", &ArtShape::Use), Field("at", &ArtShape::At),
            Field("edge", &ArtShape::Edge), Field("plump", &ArtShape::Plump));
    }
};

struct VectorArt {
    Vector2 Size{64, 64};
    std::array<float, 4> Slices{};  // left, top, right, bottom: the rim that keeps its size in a sliced image
    Border Rim;                     // behind and around all shapes together, like that of a sticker
    std::vector<ArtShape> Shapes;

    using Finder = std::function<std::shared_ptr<const VectorArt>(const std::string& name)>;  // null: there is none
    static VectorArt Read(std::string_view json, std::string_view source,
                          const Finder& find = {});  // throws the first mistake
    Texels Paint(int width, int height) const;
    Texels PaintRows(int width, int height, int first, int count) const;  // of the same picture, from below

    static constexpr auto Fields() {
        return FieldList(Field("size", &VectorArt::Size), Field("slices", &VectorArt::Slices),
                         Field("outline", &VectorArt::Rim), Field("shapes", &VectorArt::Shapes));
    }
};

}  // namespace Vantrell
