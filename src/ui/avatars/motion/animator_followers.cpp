/*
 * Keeps the animators of parts in step with an animal's animator, and makes idling animals blink.
 * BindAll hands one animator to the followers on its object and below; a MimicAnimator stores it
 * with the list of shared parameters, then copies their values in each late frame. EyeBlink works
 * apart from this, on a countdown of its own.
 */
#include "ui/avatars/motion/animator_followers.h"

#include "foundation/services/chance.h"
#include "foundation/text/unicode.h"
#include "model/tables/scene_animation.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "platform/toolbox/hierarchy.h"

namespace Vantrell::Game {

void AnimatorFollower::BindAll(Animator& animator) {
    // Inactive parts are included, so that one switched on later already knows its animator.
    for (auto* follower : animator.GetObject()->GetComponentsInChildren<AnimatorFollower>(Inactive::Include)) {
        follower->Follow(animator);
    }
}

const ObjectType<MimicAnimator> MimicAnimator::Type{"MimicAnimator"};

void MimicAnimator::Mimic(Animator& animator) {
    _toMimic = &animator;
    _toUpdate.clear();
    const Animator* own = GetComponent<Animator>();
    if (!own) return;
    for (const ControllerParameter& parameter : own->GetParameters()) {
        // The list is made only here: after either animator gets another controller it is out of
        // date until Mimic runs again.
        if (Utils::Extensions::HasParameter(animator, parameter.Hash)) _toUpdate.push_back(parameter);
    }
}

void MimicAnimator::MergeTo(SceneObject& target) {
    const Animator* own = GetComponent<Animator>();
    Utils::Extensions::GetOrAddComponent<Animator>(target)->SetController(own ? own->GetController() : nullptr);
    // The new component has nothing to mimic yet, and OnLateFrame does nothing until Follow or
    // Mimic is called on it.
    Utils::Extensions::GetOrAddComponent<MimicAnimator>(target);
}

void MimicAnimator::OnLateFrame() {
    Animator* own = GetComponent<Animator>();
    if (!own || !_toMimic) return;
    for (const ControllerParameter& parameter : _toUpdate) {
        const float value = _toMimic->GetFloat(parameter.Hash);
        // Other kinds are copied at zero too, so that they can fall back; a trigger is passed on
        // only while it is set.
        if (parameter.Type != ParameterType::Trigger || value != 0) own->SetFloat(parameter.Hash, value);
    }
}

const ObjectType<EyeBlink> EyeBlink::Type{"EyeBlink"};

void EyeBlink::ScheduleNextBlink() {
    const auto [shortest, longest] = SceneAnimationConfig::GetBlinkTimer();
    _nextBlinkTimer = Current<Chance>().Between(shortest, longest);
}

void EyeBlink::OnFrame() {
    _nextBlinkTimer -= FrameTime::Now().Step;
    if (_nextBlinkTimer > 0) return;
    for (Animator* animator : GetObject()->GetComponentsInChildren<Animator>()) {
        const std::string clip = ToLowerAscii(std::string(animator->GetCurrentState().ClipName));
        // The name is in lower case by now: "Idle_Look" blinks, "Idle_Action" doesn't.
        if (clip.find("idle") != clip.npos && clip.find("action") == clip.npos) animator->SetTrigger("Blink");
    }
    // A new wait is drawn even if nothing was idling, so a missed blink isn't made up for.
    ScheduleNextBlink();
}

}  // namespace Vantrell::Game
