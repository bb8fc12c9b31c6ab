/*
 * Hands an animator to the followers in its rig, inactive ones included, and makes idling animals
 * blink at random intervals.
 */
#include "avatars/motion/animator_followers.h"

#include "foundation/services/chance.h"
#include "foundation/text/unicode.h"
#include "model/tables/scene_animation.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/hierarchy.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

void AnimatorFollower::BindAll(Animator& animator) {
    for (auto* follower : animator.GetObject()->GetComponentsInChildren<AnimatorFollower>(Inactive::Include)) {
        follower->Follow(animator);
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
        // The name is in lower case here, so "Idle_Action" contains both words and gets no blink,
        // while "Idle" gets one.
        if (clip.find("idle") != clip.npos && clip.find("action") == clip.npos) animator->SetTrigger("Blink");
    }
    // The timer starts anew even if no animator was idling, so a missed blink is not made up for.
    ScheduleNextBlink();
}

}  // namespace Vantrell::Game
