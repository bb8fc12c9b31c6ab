// Routines that move or scale an object at a given speed, one write in each fixed step, and the curves that go with
// them.
//   StartRoutine(CoroutineUtils::MoveFromTo(_arrow, from, to, 4));
// Speeds are units a second. A routine whose object has vanished writes nothing more and still takes its time.
#pragma once

#include "platform/frame/routine.h"
#include "platform/objects/scene_object.h"

namespace Vantrell::Core::Utils::CoroutineUtils {

// In the world.
Routine MoveFromTo(Ref<Transform> objectToMove, Vector3 a, Vector3 b, float speed);
Routine MoveFromTo(Ref<Transform> objectToMove, Vector3 a, Vector3 b, float speed, float delay);
Routine MoveFromToAnchored(Ref<Transform> objectToMove, Vector3 a, Vector3 b, float speed);

// Shows the first scale at once and begins after `offset` seconds. `scaleOffset` is added to every scale.
Routine ScaleInCoroutine(Ref<SceneObject> obj, float offset, float speed, Vector3 from, Vector3 to, bool bounce,
                         Vector3 scaleOffset = {});

// Elastic: at time t of the duration d, from b by the change c. It goes on swinging beyond d.
float EaseOut(float t, float d, float b, float c);
Vector3 EaseOut(float t, float d, Vector3 b, Vector3 c);
// 1 - (1 - s) ^ power
float EaseOut(double s, int power);
// Despite its name it begins gently.
inline float QuadraticEaseOut(float p) { return p * p; }

}  // namespace Vantrell::Core::Utils::CoroutineUtils
