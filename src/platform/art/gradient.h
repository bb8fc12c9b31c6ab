// What fills a shape or a text: one colour, or colours that run into each other. In data it is one of
//   "#FFD23F"
//   ["#FFD23F", "#FF9F1C"]                                      from top to bottom, evenly spaced
//   {"colors": [...], "stops": [0, 0.3, 1], "angle": 90}        or "radial": true, with "center": [0.5, 0.7]
#pragma once

#include <vector>

#include "foundation/json/read_json.h"
#include "platform/objects/geometry.h"

namespace Vantrell {

struct Gradient {
    Gradient() = default;
    Gradient(Color color) : Colors{color} {}
    Gradient(Color top, Color bottom) : Colors{top, bottom} {}

    std::vector<Color> Colors;  // none: nothing is filled
    std::vector<float> Stops;   // where each colour stands, rising from 0 to 1; none: evenly spaced
    float Angle = 0;            // degrees: 0 runs down, 90 to the right
    bool IsRadial = false;      // from the centre to the ellipse that touches the sides of the area
    Vector2 Center{0.5f, 0.5f};

    bool IsEmpty() const { return Colors.empty(); }
    float GetStop(size_t index) const;
    // How far it has come at a place of the filled area, which reaches from (0, 0) below left to (1, 1).
    float GetProgress(Vector2 place) const;
    Color At(float progress) const;

    bool operator==(const Gradient&) const = default;
    static constexpr auto Fields() {
        return FieldList(Field("colors", &Gradient::Colors), Field("stops", &Gradient::Stops),
                         Field("angle", &Gradient::Angle), Field("radial", &Gradient::IsRadial),
                         Field("center", &Gradient::Center));
    }
};

template <>
void Json::Read(const Node& node, Gradient& gradient);

}  // namespace Vantrell
