/*
 * Drives a second animator with the parameter values of another one, each frame. Follow sets up
 * both ends and lists the parameters that they share; OnLateFrame copies those, and does nothing
 * until Follow has found a parent object.
 */
#include "avatars/motion/mimic_animator.h"

#include "platform/animation/animation_controller.h"
#include "platform/animation/parameter_cache.h"
#include "platform/objects/hierarchy.h"
#include "platform/objects/object_fields.h"
#include "platform/objects/scene_object.h"

namespace Vantrell::Game {

const ObjectType<MimicAnimator> MimicAnimator::Type{"MimicAnimator", Required<&MimicAnimator::_controller>()};

void MimicAnimator::Follow(Animator& toMimic) {
    SceneObject* bone = GetObject()->GetParent();
    if (!bone) return;
    _animator = Utils::Extensions::GetOrAddComponent<Animator>(*bone);
    // The controller goes in before the loop below asks for the parameters, which are to be those
    // of this controller.
    _animator->SetController(_controller);
    _toMimic = &toMimic;
    _toUpdate.clear();
    for (const ControllerParameter& parameter : _animator->GetParameters()) {
        if (Utils::Extensions::HasParameter(toMimic, parameter.Hash)) _toUpdate.push_back(parameter);
    }
}

void MimicAnimator::OnLateFrame() {
    if (!_animator || !_toMimic) return;
    for (const ControllerParameter& parameter : _toUpdate) {
        const float value = _toMimic->GetFloat(parameter.Hash);
        // A trigger is written only while it reads nonzero, so its zeros never reach the copy.
        if (parameter.Type != ParameterType::Trigger || value != 0) _animator->SetFloat(parameter.Hash, value);
    }
}

}  // namespace Vantrell::Game
