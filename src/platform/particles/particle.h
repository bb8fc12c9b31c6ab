// One particle, and the values by which particles are described.
#pragma once

#include <vector>

#include "foundation/json/read_json.h"
#include "platform/objects/geometry.h"

namespace Vantrell {

struct Particle {
    Vector3 Position, Velocity;  // in the object's coordinates, or the world's where the system IsInWorld
    float Turn = 0, Spin = 0;    // degrees counter-clockwise, and so many a second
    float Size = 1;              // its width
    Vantrell::Color Color = Color::White;
    float Life = 1, RemainingLife = 1;  // seconds
    float Age = 0;
    float Lot = 0;  // from 0 to 1: picks its sprite, and keeps it out of step with the others

    float GetProgress() const { return 1 - RemainingLife / Life; }
};

// In data a number, or [lowest, highest]; each particle draws its own.
struct FloatRange {
    constexpr FloatRange(float both = 0) : Lowest(both), Highest(both) {}
    constexpr FloatRange(float lowest, float highest) : Lowest(lowest), Highest(highest) {}

    float Lowest, Highest;

    static constexpr auto Fields() { return FieldList(Field<&FloatRange::Lowest>(), Field<&FloatRange::Highest>()); }
};

template <>
void Json::Read(const Node& node, FloatRange& range);

// Of values that are spread evenly from 0 to 1; 1 when there are none.
float ValueAlong(const std::vector<float>& values, float progress);

}  // namespace Vantrell
