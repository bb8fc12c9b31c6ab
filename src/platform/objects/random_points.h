// A place left to chance, for what is only shown. Each is as likely as any other.
#pragma once

#include "foundation/services/chance.h"
#include "platform/objects/geometry.h"

namespace Vantrell {

inline Vector2 RandomInUnitCircle(Chance& chance = Current<Chance>()) {
    const float angle = chance.Between(0.0f, 360.0f) * DegreesToRadians;
    return Vector2(std::cos(angle), std::sin(angle)) * std::sqrt(chance.Between(0.0f, 1.0f));
}

}  // namespace Vantrell
