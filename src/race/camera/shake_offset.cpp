/*
 * Produces the smooth random sway that GameplayCamera adds to its position and angle. Init sets
 * the limits and the frequency, but not _shake, the strength by which Sample multiplies its noise.
 */
#include "race/camera/shake_offset.h"

#include "platform/objects/object_fields.h"
#include "race/track/scenery/scenery_renderer.h"

namespace Vantrell::Game {

const ObjectType<ShakeOffset2D> ShakeOffset2D::Type{
    "ShakeOffset2D",
    Field<&ShakeOffset2D::_frequency>(),
    Field<&ShakeOffset2D::_maxAngle>(),
    Field<&ShakeOffset2D::_maxHorizontal>(),
    Field<&ShakeOffset2D::_maxVertical>(),
};

void ShakeOffset2D::Init(float maxAngle, float maxHorizontal, float maxVertical, float frequency) {
    _maxAngle = maxAngle;
    _maxHorizontal = maxHorizontal;
    _maxVertical = maxVertical;
    _frequency = frequency;
}

// Gradient noise from -1 to 1: it passes through 0 at whole numbers, each time with another slope.
float ShakeOffset2D::Sample(int row, double seconds) const {
    const double place = _frequency * seconds, cell = std::floor(place);
    const auto within = static_cast<float>(place - cell);
    // Slopes lie between -2 and 2. A cell's right slope is the next cell's left one, which makes
    // the curve run on smoothly; the row sets one noise apart from another.
    const auto slope = [&](int next) { return 4 * SteadyChance(static_cast<int>(cell) + next, row) - 2; };
    // Halfway between slopes of 2 and -2 both lines give 1, the largest value, which _shake then
    // scales.
    return _shake * std::lerp(slope(0) * within, slope(1) * (within - 1), within * within * (3 - 2 * within));
}

}  // namespace Vantrell::Game
