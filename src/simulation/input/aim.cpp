/*
 * Converts between direction vectors, whole degrees and compressed aim steps, rounding up on the
 * way to integers.
 */
#include "simulation/input/aim.h"

namespace Vantrell::Qelm::SimulationExtensions {

using namespace NOX;

namespace {

// Atan2 gives negative angles below the horizontal; a full turn is added, so down goes from -90 to
// 270.
Fixed DegreesOf(Vector2D direction) {
    using namespace FixedMathTrig;
    const Fixed degrees = Rad2Deg(Atan2(direction.Y, direction.X)) % FullCircle;
    return degrees < 0 ? degrees + FullCircle : degrees;
}

}  // namespace

// Rounding up turns 91 degrees into step 19, and 359 into 72 rather than 0.
int ToAimDirection(Vector2D aimDirection) { return FixedMath::CeilToInt(OneOverAimInterval * DegreesOf(aimDirection)); }

int ToUncompressedAimDirection(Vector2D aimDirection) { return FixedMath::CeilToInt(DegreesOf(aimDirection)); }

int ToCompressedAimDirection(int uncompressedAimDegrees) {
    return FixedMath::CeilToInt(OneOverAimInterval * uncompressedAimDegrees);
}

Vector2D ToAimDirection(int compressedAim) { return ToDirection(compressedAim * QelmInput::AimInterval); }

Vector2D ToDirection(int degrees) {
    const Fixed theta = FixedMathTrig::Deg2Rad(FixedMath::Create(degrees));
    return {FixedMathTrig::Cos(theta), FixedMathTrig::Sin(theta)};
}

}  // namespace Vantrell::Qelm::SimulationExtensions
