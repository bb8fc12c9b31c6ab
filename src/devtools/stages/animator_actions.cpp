/*
 * Scripts an animator's parameters over several frames, as coroutines that can be listed and
 * started by name. GetAnimatorActions builds the list, and Aim binds a hold flag and a release
 * trigger to the one routine that its aiming entries share. The routines write the same parameters
 * of the animator, so one should end before the next starts.
 */
#include "devtools/stages/animator_actions.h"

#include "devtools/controls/desk_input.h"
#include "foundation/format.h"
#include "platform/animation/animator.h"
#include "platform/canvas/canvas.h"
#include "platform/frame/frame_time.h"

namespace Vantrell::Game {

namespace {

void SetInAir(Animator& animator, bool isInAir) {
    animator.SetBool("InAir", isInAir);
    animator.SetBool("OnGround", !isInAir);
}

Routine JumpAction(Animator& animator) {
    SetInAir(animator, true);
    animator.SetBool("Jump", true);
    co_await Seconds(1);
    animator.SetBool("Jump", false);
    // FallDistance grows from 0 towards 3 within a second, whatever the frame rate.
    for (float falling = 0; falling < 1; falling += FrameTime::Now().Step) {
        animator.SetFloat("FallDistance", 3 * falling);
        co_await NextFrame();
    }
    SetInAir(animator, false);
    animator.SetBool("Land", true);
    co_await Seconds(1);
    animator.SetBool("Land", false);
    animator.SetFloat("FallDistance", 0);
}

Routine WalkAction(Animator& animator) {
    animator.SetBool("Running", true);
    animator.Play("Running");
    co_await NextFrame();
}

// Aims at the mouse until the next press.
Routine AimAction(Animator& animator, AnimationName aim, AnimationName release) {
    constexpr Vector2 chest{0, 1.25f};
    animator.SetBool(aim, true);
    do {
        const Vector2 away = DeskInput::Get().Pointer - LocalToScreen(animator.GetTransform(), chest);
        // Caps the length at 1 without dividing by zero: (30, 40) becomes (0.6, 0.8), and (0, 0)
        // stays.
        const Vector2 direction = away * (1 / std::max(away.Length(), 1.0f));
        animator.SetFloat("Aim_X", direction.X);
        animator.SetFloat("Aim_Y", direction.Y);
        // Waiting before the test keeps a press in the starting frame from ending the aim at once.
        co_await NextFrame();
    } while (!DeskInput::Get().WasPressed);
    animator.SetBool(aim, false);
    animator.SetTrigger(release);
    co_await Seconds(1);
}

AnimatorAction Aim(std::string_view type, AnimationName aim, AnimationName release) {
    return {Format("Aim ({0})", type), [=](Animator& animator) { return AimAction(animator, aim, release); }};
}

}  // namespace

std::vector<AnimatorAction> GetAnimatorActions() {
    return {
        {"Jump", JumpAction},
        {"Walk", WalkAction},
        Aim("Default", "Powerup_Shoot_Aim", "Powerup_Shoot"),
        Aim("Drop", "Powerup_Drop_Hold", "Powerup_Drop"),
        Aim("Shoot", "Powerup_Shoot_Aim", "Powerup_Shoot"),
        Aim("Throw", "Powerup_Throw_Aim", "Powerup_Throw"),
        Aim("Trigger", "Powerup_Trigger_Hold", "Powerup_Trigger"),
    };
}

}  // namespace Vantrell::Game
