// A look that needs no picture and is sharp at every size: a box with round corners, an ellipse, or a path.
//   "look": {"component": "Shape", "_radius": 28, "_fill": ["#8BE04E", "#4DBA2B"],
//            "_border": {"width": 5, "color": "#24521A"},
//            "_shadows": [{"offset": [0, -16], "blur": 12}, {"offset": [0, -10], "color": "#24521A"}]}
#pragma once

#include "platform/art/edging.h"
#include "platform/art/outline.h"
#include "platform/canvas/image.h"

namespace Vantrell {

// In data one number for all, or four: clockwise from the upper left corner. Too large ones make a half circle.
struct CornerRadii {
    CornerRadii(float all = 0) : Each{all, all, all, all} {}
    std::array<float, 4> Each;

    bool operator==(const CornerRadii&) const = default;
};
template <>
void Json::Read(const Node& node, CornerRadii& radii);

// Path data as in SVG, Y running down. Its bounds are stretched to the rectangle.
struct ShapePath {
    ShapePath(std::string data = {}) : Data(std::move(data)), Edges(Outline::FromPath(Data)) {}
    std::string Data;
    Outline Edges;

    bool operator==(const ShapePath& other) const { return Data == other.Data; }
};

class Shape final : public FillableGraphic {
public:
    static const ObjectType<Shape> Type;

    const Gradient& GetFill() const { return _fill; }
    const Border& GetBorder() const { return _border; }
    void SetFill(const Gradient& fill) { Change(_fill, fill); }
    void SetRadius(const CornerRadii& radius) { Change(_radius, radius); }

private:
    void BuildWhole(MeshBuilder& builder) override;
    Rect GetPlainMiddle(Rect area, float pixelsPerUnit) const;
    void BuildRounded(MeshBuilder& builder) const;
    void BuildPath(MeshBuilder& builder) const;
    bool Covers(Vector2 localPoint) const override;
    std::array<float, 4> GetRadii(Vector2 size) const;
    Outline GetPathIn(Rect area) const;

    CornerRadii _radius;  // of a path, the first one rounds all corners that point outwards
    bool _isEllipse = false;
    ShapePath _path;
    float _slant = 0;  // degrees by which it leans to the right
    Gradient _fill = Color::White;
    Border _border;                // inside the rectangle
    std::vector<Shadow> _shadows;  // around it, the first one lowest
};

}  // namespace Vantrell
