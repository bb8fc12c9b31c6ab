/*
 * Clones the effects that a runner's clips ask for, and plays the sounds of its jumps and
 * landings. The sounds come from the simulation's snapshots rather than from clips: jump stamps
 * pass through a FrameStamp, and a landing is heard when the Land toggle turns on. That toggle is
 * written by the animation writer, so both must work on the same player entity.
 */
#include "race/runner/animation_events.h"

#include "foundation/log.h"
#include "platform/objects/object_fields.h"
#include "race/runner/player.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Game {

const ObjectType<PlayerAnimationEvents> PlayerAnimationEvents::Type{"PlayerAnimationEvents",
                                                                    Operation<&PlayerAnimationEvents::Spawn>()};

void PlayerAnimationEvents::Spawn(Ref<SceneObject> pattern) {
    if (!pattern) return Core::Log::Loggers::Engine.Warn("A clip of {0} spawns what is no template", GetObject()->Name);
    const Player* player = GetObject()->GetComponentInParent<Player>();
    // An effect beside a rival in stealth would give away where it is; the local player still sees
    // their own.
    if (!player || player->IsDead() || (player->IsStealth() && !player->IsLocalPlayer())) return;
    pattern->Clone(GetObject()->GetParent());
}

const ObjectType<RunnerSounds> RunnerSounds::Type{"RunnerSounds"};

void RunnerSounds::OnStart() { _player = GetObject()->GetComponentInParent<Player>(); }

void RunnerSounds::OnLateFrame() {
    Qelm::PlayerEntity* runner = _player ? _player->GetPlayerEntity() : nullptr;
    if (!runner) return;
    const Qelm::PlayerState& state = runner->GetPlayerState(0);
    PlayJumpSound("jump", state.JumpState.NormalJumpFrame, _heardJump);
    PlayJumpSound("wall_jump", state.JumpState.DoubleJumpFrame, _heardDoubleJump);
    PlayJumpSound("wall_jump", state.ClimbState.LeapFrame, _heardLeap);

    const bool wasLanding = std::exchange(_isLanding, runner->GetAnimation()->Toggles.Land);
    // Land stays on for several frames, so its change from off to on makes the sound. A slam at
    // that moment silences this landing for good, since _isLanding is already set by the next
    // frame.
    const bool hasSlammed = state.SlamState.HasRecentlySlammed(runner->GetSession().GetFrameCounter());
    if (_isLanding && !wasLanding && !hasSlammed) Play("land");
}

void RunnerSounds::PlayJumpSound(std::string_view tag, int stamp, FrameStamp& heard) {
    // The stamp is used up before stealth is looked at, so a jump made in stealth isn't heard late
    // when stealth ends.
    if (!heard.Advance(stamp)) return;
    if (_player->IsAlive() && _player->NotInStealth()) Play(tag);
}

// A rival who runs beside the player would sound like the player's own steps.
void RunnerSounds::Play(std::string_view tag) {
    const PlayingSound sound = _player->PlaySound(tag, _player->IsLocalPlayer());
    if (sound && !_player->IsLocalPlayer()) sound.Get()->GetSource().Volume /= 2;
}

}  // namespace Vantrell::Game
