/*
 * Runs moves and scalings as coroutines that write a value and then wait for the next fixed step.
 * Travel holds the loop, and the public routines choose its setter and path or put a wait before
 * it. The Ref is tested at each write, because the object may vanish during any wait.
 */
#include "platform/tweens/stepped_motion.h"

#include <algorithm>

#include "platform/frame/frame_time.h"

namespace Vantrell::Core::Utils::CoroutineUtils {

namespace {

using Setter = void (Transform::*)(Vector3);
enum class Path { Straight, Elastic };

// Takes its arguments by value, since they must outlive the caller's expression while the routine
// waits. The speed must be above 0, or t never passes 1.
Routine Travel(Ref<Transform> place, Setter set, Vector3 a, Vector3 b, float speed, Path path, Vector3 offset = {}) {
    const auto write = [&](Vector3 value) {
        if (place) (place->*set)(value + offset);
    };
    const float distance = (a - b).Length();
    if (distance == 0) {
        write(b);
        co_await NextFixedStep();
    } else {
        // The share of the way for one step: speed 4 over distance 2 with steps of 0.02 seconds
        // gives 0.04. An empty way is handled above because it would divide by zero.
        const float step = speed / distance * FrameTime::Now().FixedStep;
        for (float t = 0; t <= 1;) {
            t += step;
            write(path == Path::Elastic ? EaseOut(t, 1, a, b - a) : a + (b - a) * std::clamp(t, 0.0f, 1.0f));
            co_await NextFixedStep();
        }
    }
    // The last t lies beyond 1, where the elastic curve still swings a little, so this settles the
    // object exactly on b.
    write(b);
}

}  // namespace

Routine MoveFromTo(Ref<Transform> objectToMove, Vector3 a, Vector3 b, float speed) {
    return Travel(std::move(objectToMove), &Transform::SetPosition, a, b, speed, Path::Straight);
}

Routine MoveFromTo(Ref<Transform> objectToMove, Vector3 a, Vector3 b, float speed, float delay) {
    co_await Seconds(delay);
    co_await MoveFromTo(objectToMove, a, b, speed);
}

Routine MoveFromToAnchored(Ref<Transform> objectToMove, Vector3 a, Vector3 b, float speed) {
    return Travel(std::move(objectToMove), &Transform::SetAnchoredPosition, a, b, speed, Path::Straight);
}

Routine ScaleInCoroutine(Ref<SceneObject> obj, float offset, float speed, Vector3 from, Vector3 to, bool bounce,
                         Vector3 scaleOffset) {
    const Ref<Transform> place = obj ? &obj->GetTransform() : nullptr;
    if (place) place->SetLocalScale(from + scaleOffset);
    co_await Seconds(offset);
    const Path path = bounce ? Path::Elastic : Path::Straight;
    co_await Travel(place, &Transform::SetLocalScale, from, to, speed, path, scaleOffset);
}

float EaseOut(float t, float d, float b, float c) {
    if (t == 0) return b;
    const float q = t / d;
    if (q == 1) return b + c;
    const float period = 0.3f * d;
    // A quarter of a period back, the sine starts at -1 and cancels c. Halfway the result is b +
    // 1.0156 * c, already past the goal.
    return b + c + c * std::exp2(-10 * q) * std::sin((q * d - period / 4) * 6.2831855f / period);
}

Vector3 EaseOut(float t, float d, Vector3 b, Vector3 c) {
    return {EaseOut(t, d, b.X, c.X), EaseOut(t, d, b.Y, c.Y), EaseOut(t, d, b.Z, c.Z)};
}

float EaseOut(double s, int power) { return static_cast<float>(1 - std::pow(1 - s, power)); }

}  // namespace Vantrell::Core::Utils::CoroutineUtils
