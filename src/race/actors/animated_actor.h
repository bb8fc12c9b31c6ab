// A view with an animator, to which it passes on what its entity tells.
#pragma once

#include "platform/animation/animator.h"
#include "race/actors/actor.h"
#include "simulation/entities/animation_data.h"

namespace Vantrell::Game {

class AnimatedActor : public Actor {
public:
    static const ObjectType<AnimatedActor> Type;

    // A trigger is used up by this, so that it plays once.
    void ApplyAnimationData(Qelm::AnimationData::Data& data);

protected:
    void OnCreate() override;

    Ref<Animator> _anim;  // the first one of its object or below; may be none
};

}  // namespace Vantrell::Game
