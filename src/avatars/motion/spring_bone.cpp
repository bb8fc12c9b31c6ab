/*
 * Turns bones in code, either by a damped spring or at a steady speed. SpringBone takes the pose
 * that it finds, lets a weight at the tip lag behind in world space, and turns the bone towards
 * the weight; what it keeps between frames starts afresh after OnEnable. SpinningBone keeps no
 * state and sets its rotation from the clock.
 */
#include "avatars/motion/spring_bone.h"

#include <algorithm>

#include "platform/frame/frame_time.h"
#include "platform/models/distance_field.h"
#include "platform/objects/hierarchy.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {
constexpr float springStiffness = 260, springDamping = 11;  // it swings 2.5 times a second, and twice before it rests
constexpr float springInertia = 0.45f, longestSpringStep = 1 / 60.0f;
}  // namespace

const ObjectType<SpringBone> SpringBone::Type{"SpringBone", Field<&SpringBone::_tip>(),
                                              Field<&SpringBone::_largestAngle>()};

void SpringBone::Set(Vector3 tip, float largestAngle) {
    _tip = tip;
    _largestAngle = largestAngle;
}

void SpringBone::MergeTo(SceneObject& target) {
    Utils::Extensions::GetOrAddComponent<SpringBone>(target)->Set(_tip, _largestAngle);
}

// Only changes of speed bend it, so that a runner's ears don't lie flat all the way.
void SpringBone::OnLateFrame() {
    const float step = FrameTime::Now().Step;
    Transform& bone = GetTransform();
    // A rotation other than the one written last frame comes from elsewhere and is the new pose.
    // If it is still _bent, the old pose stays; otherwise each bend would be added to the one
    // before.
    if (!_isSettled || bone.GetLocalRotation() != _bent) _posed = bone.GetLocalRotation();
    bone.SetLocalRotation(_posed);
    const Vector3 tip = bone.ToWorld(_tip);
    if (!std::exchange(_isSettled, true)) {
        _lastTip = tip;
        _lastTipSpeed = _lag = _lagSpeed = {};
    }
    // How far the weight may lag: a tip 0.5 away and 20 degrees give about 0.18.
    const float reach = (tip - bone.GetPosition()).Length() * std::tan(_largestAngle * DegreesToRadians);
    if (step > 0) {
        const Vector3 tipSpeed = (tip - std::exchange(_lastTip, tip)) * (1 / step);
        // The old speed minus the new pushes the weight against the change: from 0 to 2 it gets
        // -0.9.
        _lagSpeed += (std::exchange(_lastTipSpeed, tipSpeed) - tipSpeed) * springInertia;
        // A long frame is cut up, since a stiff spring overshoots in large steps: 0.04 seconds
        // become two parts of 1/60 and a rest of about 0.007.
        for (float left = step; left > 0; left -= longestSpringStep) {
            const float part = std::min(left, longestSpringStep);
            _lagSpeed += (_lag * springStiffness + _lagSpeed * springDamping) * -part;
            _lag += _lagSpeed * part;
        }
    }
    // At the limit the speed is dropped too, or it would go on pressing outwards.
    if (const float length = _lag.Length(); length > reach) {
        _lag = _lag * (reach / length);
        _lagSpeed = {};
    }
    const Vector3 weight = reach > 0 ? bone.FromWorld(tip + _lag) : _tip;
    bone.SetLocalRotation(_posed * Quaternion::Between(Normalized(_tip), Normalized(weight)));
    _bent = bone.GetLocalRotation();
}

const ObjectType<SpinningBone> SpinningBone::Type{"SpinningBone", Field<&SpinningBone::DegreesPerSecond>()};

void SpinningBone::OnFrame() {
    // Worked out from the time since launch instead of added up, so the frame rate doesn't matter:
    // 90 degrees a second stand at 90 after 5 seconds, as 450 wraps at 360.
    const auto angle = [](float speed) { return float(std::fmod(FrameTime::Now().SinceLaunch * speed, 360)); };
    const auto [x, y, z] = DegreesPerSecond;
    GetTransform().SetLocalRotation(Quaternion::FromEuler({angle(x), angle(y), angle(z)}));
}

}  // namespace Vantrell::Game
