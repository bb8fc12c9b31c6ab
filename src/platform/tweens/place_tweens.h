// Tweens that move, size, turn and rattle an object. Their target is its Transform.
#pragma once

#include "platform/objects/transform.h"
#include "platform/tweens/tween.h"

namespace Vantrell {

Tween TweenPosition(Transform& place, Vector3 to, float seconds);  // in the world
Tween TweenLocalPosition(Transform& place, Vector3 to, float seconds);
Tween TweenAnchoredPosition(Transform& place, Vector2 to, float seconds);
Tween TweenSizeDelta(Transform& place, Vector2 to, float seconds);
Tween TweenScale(Transform& place, Vector3 to, float seconds);
// By these degrees around its own axes, also more than a full turn.
Tween TweenTurn(Transform& place, Vector3 degrees, float seconds);

// What a punch or shake works on. Both end where they began. Rotations are in degrees.
enum class PunchDimension : int { Position, Rotation, Scale };
constexpr auto DeclaredNames(PunchDimension) {
    return std::array{std::pair{PunchDimension::Position, "Position"}, std::pair{PunchDimension::Rotation, "Rotation"},
                      std::pair{PunchDimension::Scale, "Scale"}};
}

// Swings out by `strength` and dies away, `vibrato` swings a second. With `elasticity` 0 it never passes its resting
// place, with 1 it swings back just as far.
Tween Punch(Transform& place, PunchDimension dimension, Vector3 strength, float seconds, int vibrato = 10,
            float elasticity = 1);

// Jerks about in the plane of the screen and dies away, `vibrato` jerks a second. Each goes against the last one, give
// or take `randomness` degrees.
Tween Shake(Transform& place, PunchDimension dimension, float strength, float seconds, int vibrato = 10,
            float randomness = 90);

}  // namespace Vantrell
