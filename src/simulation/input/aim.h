// Directions as they travel: a compressed aim counts steps of 5 degrees counter-clockwise from rightwards, 0 to 72.
// 0 is right, 18 up, 36 left, 54 down; 72 is a full turn.
#pragma once

#include "engine/vectors.h"

namespace Vantrell::Qelm::SimulationExtensions {

inline constexpr NOX::Fixed OneOverAimInterval = NOX::FixedMath::Create(1, 5);

int ToAimDirection(NOX::Vector2D aimDirection);              // compressed, rounded up
int ToUncompressedAimDirection(NOX::Vector2D aimDirection);  // whole degrees from 0 to 360, rounded up
int ToCompressedAimDirection(int uncompressedAimDegrees);    // rounded up

// Unit vectors, with the small error of the sine.
NOX::Vector2D ToAimDirection(int compressedAim);
NOX::Vector2D ToDirection(int degrees);

}  // namespace Vantrell::Qelm::SimulationExtensions
