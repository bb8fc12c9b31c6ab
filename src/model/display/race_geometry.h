// Between the exact numbers of the race and the floats of what shows it and steers it.
#pragma once

#include "engine/vectors.h"
#include "foundation/float_vectors.h"

namespace Vantrell::Qelm {
class Entity;
}

namespace Vantrell::Utils {

struct MathUtil {
    static Vector2 ToVector2(NOX::Fixed x, NOX::Fixed y) {
        return {NOX::FixedMath::ToFloat(x), NOX::FixedMath::ToFloat(y)};
    }
    static Vector2 ToVector2(NOX::Vector2D v) { return ToVector2(v.X, v.Y); }
    static Vector3 ToVector3(NOX::Fixed x, NOX::Fixed y) { return ToVector2(x, y); }
    static Vector3 ToVector3(NOX::Vector2D v, float z = 0) { return {ToVector2(v), z}; }
    static Vector3 ToVector3(NOX::Vector3D v) { return {ToVector2(v.X, v.Y), NOX::FixedMath::ToFloat(v.Z)}; }
    static NOX::Vector2D ToVector2D(Vector3 v) { return {v.X, v.Y}; }

    // The smallest that isn't below the number, and at most 2^30. A negative number is logged and gives 0.
    static int GetMinPowerOf2(int number);
};

namespace Extensions {

// An aim counts steps of 5 degrees counter-clockwise from rightwards.
inline constexpr float AimIntervalRadians = 0.0872664600610733f;
int ToAimDirection(Vector2 direction);  // rounded down, unlike the race's own; just below rightwards is 72
Vector2 ToAimDirection(int aim);

Vector2 EstimateBodyCenter(const Qelm::Entity& entity);  // its position when it has no shape

}  // namespace Extensions

}  // namespace Vantrell::Utils
