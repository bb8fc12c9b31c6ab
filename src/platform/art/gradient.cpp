/*
 * Finds the colour of a gradient at a place: GetProgress turns the place into a way along the
 * gradient, and At mixes the two colours whose stops lie around it. Reading accepts a string, an
 * array or an object, and throws when given stops don't match the colours in number or aren't in
 * order.
 */
#include "platform/art/gradient.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "platform/objects/object_fields.h"

namespace Vantrell {

float Gradient::GetStop(size_t index) const {
    if (Stops.size() == Colors.size()) return Stops[index];
    // Three colours stand at 0, 0.5 and 1. The lower bound spares a single colour a division by
    // zero.
    return static_cast<float>(index) / static_cast<float>(std::max<size_t>(Colors.size() - 1, 1));
}

float Gradient::GetProgress(Vector2 place) const {
    if (IsRadial) return (place - Center).Length() * 2;
    if (Angle == 0) return 1 - place.Y;
    const Vector2 direction{std::sin(Angle * DegreesToRadians), -std::cos(Angle * DegreesToRadians)};
    // Scales the way so that the outermost corners get 0 and 1: at 45 degrees, (1, 0) gives 0.5 +
    // 0.707 / 1.414 = 1.
    const float cornerToCorner = std::abs(direction.X) + std::abs(direction.Y);
    return 0.5f + Vector2::Dot(place - Vector2(0.5f, 0.5f), direction) / cornerToCorner;
}

Color Gradient::At(float progress) const {
    if (Colors.empty()) return Color::Clear;
    if (progress <= GetStop(0)) return Colors.front();
    for (size_t i = 1; i < Colors.size(); ++i) {
        const float from = GetStop(i - 1), to = GetStop(i);
        // Equal stops never get here, since progress is at least from and below to.
        if (progress < to) return Color::Mix(Colors[i - 1], Colors[i], (progress - from) / (to - from));
    }
    return Colors.back();
}

template <>
void Json::Read(const Node& node, Gradient& gradient) {
    gradient = {};
    if (node.is_string()) {
        gradient.Colors = {ReadNew<Color>(node)};
    } else if (node.is_array()) {
        Read(node, gradient.Colors);
    } else {
        ReadRecord(node, gradient);
    }
    const auto& stops = gradient.Stops;
    if (!stops.empty() && (stops.size() != gradient.Colors.size() || !std::is_sorted(stops.begin(), stops.end()))) {
        throw std::runtime_error("there must be a stop for each colour, in rising order");
    }
}

}  // namespace Vantrell
