// For clothes with a motion of their own, such as a propeller. It lies in a template that a recipe attaches to a bone:
//   attach Wardrobe/Propeller BONE 0 0 0
// That bone and those below it play the controller, whose parameters follow their namesakes of the wearer's animator.
#pragma once

#include "avatars/motion/animator_followers.h"

namespace Vantrell::Game {

class MimicAnimator final : public Component, public AnimatorFollower {
public:
    static const ObjectType<MimicAnimator> Type;

    void Follow(Animator& toMimic) override;

private:
    void OnLateFrame() override;

    Ref<AnimationController> _controller;

    Ref<Animator> _animator, _toMimic;
    std::vector<ControllerParameter> _toUpdate;
};

}  // namespace Vantrell::Game
