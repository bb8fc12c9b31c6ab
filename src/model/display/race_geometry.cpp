/*
 * Turns directions into aims of 5 degrees and back, finds the middle of an entity's body, and
 * rounds numbers up to powers of 2.
 */
#include "model/display/race_geometry.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "engine/physics/body.h"
#include "foundation/log.h"
#include "simulation/entities/entity.h"

namespace Vantrell::Utils {

int MathUtil::GetMinPowerOf2(int number) {
    // Capping before rounding up keeps the result in an int, which can't hold 2^31. 5 gives 8, and
    // 0 gives 1.
    if (number >= 0) return static_cast<int>(std::bit_ceil<unsigned>(std::min(number, 1 << 30)));
    Core::Log::Loggers::System.Error("Cannot get power of 2 for negative number: {0}", number);
    return 0;
}

int Extensions::ToAimDirection(Vector2 direction) {
    float degrees = std::atan2(direction.Y, direction.X) * 57.29578f;
    // atan2 gives -180 to 180 degrees. A direction at -88 becomes 272, which is aim 54.
    if (degrees < 0) degrees += 360;
    // NaN fails the comparison above and arrives here unchanged; casting it to an int would be
    // undefined.
    return std::isnan(degrees) ? 0 : static_cast<int>(degrees / 5);
}

Vector2 Extensions::ToAimDirection(int aim) {
    const float angle = static_cast<float>(aim) * AimIntervalRadians;
    return {std::cos(angle), std::sin(angle)};
}

Vector2 Extensions::EstimateBodyCenter(const Qelm::Entity& entity) {
    using namespace NOX::FixedMath;
    NOX::NOXBody* body = entity.GetBody();
    if (!body || body->GetColliders().empty()) return MathUtil::ToVector2(entity.GetPosition(0));
    const NOX::BoundingBox2D box = body->GetBoundingBox();
    return MathUtil::ToVector2(Lerp2(box.xMin, box.xMax, Half), Lerp2(box.yMin, box.yMax, Half));
}

}  // namespace Vantrell::Utils
