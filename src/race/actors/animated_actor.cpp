/*
 * Passes an entity's animation values on to the animator below the actor, converting them by their
 * type.
 */
#include "race/actors/animated_actor.h"

#include <utility>

#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<AnimatedActor> AnimatedActor::Type{"AnimatedActor", Actor::Type};

void AnimatedActor::OnCreate() {
    _anim = GetObject()->GetComponentInChildren<Animator>();
    if (_anim) _anim->KeepsState = true;
    Actor::OnCreate();
}

void AnimatedActor::ApplyAnimationData(Qelm::AnimationData::Data& data) {
    using enum Qelm::AnimationData::DataType;
    if (data.Hash == 0) data.Hash = ParameterHash(data.Name);
    // Reset even when there is no animator, so that a trigger does not stay pending.
    const int64_t value = data.Type == TRIGGER ? std::exchange(data.Value, 0) : data.Value;
    if (!_anim) return;
    if (data.Type == FLOAT) {
        // The simulation's values are fixed-point with 16 fractional bits: 98304 becomes 1.5.
        _anim->SetFloat(data.Hash, static_cast<float>(value) / 65536);
    } else {
        _anim->SetBool(data.Hash, value > 0);
    }
}

}  // namespace Vantrell::Game
