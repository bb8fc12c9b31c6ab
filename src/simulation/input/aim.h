// Directions as they travel: a compressed aim counts steps of 5 degrees counter-clockwise from rightwards, 0 to 72.
// 0 is right, 18 up, 36 left, 54 down; 72 is a full turn.
#pragma once

#include "engine/vectors.h"
#include "simulation/input/qelm_input.h"

namespace Vantrell::Qelm::SimulationExtensions {

inline constexpr NOX::Fixed OneOverAimInterval = NOX::FixedMath::Create(1, 5);

int ToAimDirection(NOX::Vector2D aimDirection);              // compressed, rounded up
int ToUncompressedAimDirection(NOX::Vector2D aimDirection);  // whole degrees from 0 to 360, rounded up
int ToCompressedAimDirection(int uncompressedAimDegrees);    // rounded up

// Unit vectors, with the small error of the sine.
NOX::Vector2D ToAimDirection(int compressedAim);
NOX::Vector2D ToDirection(int degrees);

// The input's aim in degrees; without one, that of the compressed aim noAim.
constexpr int GetUncompressedAimDegrees(const QelmInput& input) { return input.Aim * QelmInput::AimInterval; }
constexpr int GetUncompressedAimDegrees(const QelmInput& input, int noAim) {
    return (input.HasAim ? input.Aim : noAim) * QelmInput::AimInterval;
}

constexpr int NormalizeAngle(int degrees) { return (degrees % 360 + 360) % 360; }

// Snaps a compressed aim to the nearer edge of the cone of so many steps round rightwards; left goes to the upper one.
constexpr int Constrain_Fwd(int aim, int coneSteps) {
    const int edge = coneSteps / 2;
    if (aim > edge && aim <= 36) return edge;
    if (aim > 36 && aim < 72 - edge) return 72 - edge;
    return aim;
}

}  // namespace Vantrell::Qelm::SimulationExtensions
