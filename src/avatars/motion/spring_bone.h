// Bones that move by themselves, on top of whatever an animation does: ears and tails that lag, propellers.
#pragma once

#include "avatars/builder/rig_merge.h"

namespace Vantrell::Game {

class SpringBone final : public Component, public IRigMergeable {
public:
    static const ObjectType<SpringBone> Type;

    void Set(Vector3 tip, float largestAngle);
    void MergeTo(SceneObject& target) override;

private:
    void OnEnable() override { _isSettled = false; }
    void OnLateFrame() override;

    Vector3 _tip{0, 1, 0};     // where its weight hangs
    float _largestAngle = 20;  // degrees

    bool _isSettled = false;  // it begins from the pose in which its first frame leaves it
    Quaternion _posed, _bent;
    Vector3 _lastTip, _lastTipSpeed;  // in the world
    Vector3 _lag, _lagSpeed;          // of the weight, from there
};

class SpinningBone final : public Component {
public:
    static const ObjectType<SpinningBone> Type;

    Vector3 DegreesPerSecond;

private:
    void OnFrame() override;
};

}  // namespace Vantrell::Game
