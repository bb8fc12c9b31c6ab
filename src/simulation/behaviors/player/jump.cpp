/*
 * Gives upward speed on a press of the button and then bends the flight by changing gravity frame
 * by frame. FixedUpdate first gives back used jumps on contact, then lets TryJump choose between
 * the ground jump and the air jump, and last applies the curve that is running. A curve's frame
 * number of 0 means that it doesn't run, and events such as a slam set it to that.
 */
#include "simulation/behaviors/player/jump.h"

#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

namespace {

using JumpConfig = PlayerJumpConfig::JumpConfig;

constexpr GameplayEvents EndsTheCurve = GameplayEvents::Death | GameplayEvents::Force | GameplayEvents::Slam |
                                        GameplayEvents::TerrainContact | GameplayEvents::Jelly |
                                        GameplayEvents::Mushroom | GameplayEvents::SpeedPad;

// With 5 Frames, a runner that left the ground at frame 100 may still jump at 105, but not at 106.
// The velocity test shuts out one that is thrown upward.
bool HasCoyoteTime(const PlayerState& state, const PlayerJumpConfig::CoyoteTimeConfig& config, int frame) {
    return !state.JumpState.HasJumped && state.BodyState.Velocity.Y <= config.VelocityThreshold &&
           frame - state.JumpState.LastEnteredAir <= config.Frames;
}

void Jump(PlayerState& state, const JumpConfig& config, Fixed multiplier, int frame) {
    Vector2D& velocity = state.BodyState.Velocity;
    // Only forward speed pays: a penalty of 0.1 turns 10 into 9.
    if (velocity.X > 0) velocity.X -= velocity.X * config.SpeedPenalty;
    velocity.Y = config.Force * multiplier;
    state.JumpState.JumpFrame = frame;
}

// Forgets the jump when its curve has run out.
void FollowCurve(BodyState& body, const JumpConfig& config, int& jumpFrame, int frame) {
    const int sinceJump = frame - jumpFrame;
    // A curve of length 20 for a jump at frame 100 covers frames 100 to 119; frame 120 clears it.
    if (sinceJump >= 0 && sinceJump < config.GravityMultiplier.Length()) {
        body.ModifyGravityMultiplier(config.GravityMultiplier.Evaluate(sinceJump));
    } else {
        jumpFrame = 0;
    }
}

}  // namespace

bool PlayerJumpBehavior::CanJump(const PlayerState& state, const PlayerJumpConfig& config, int currentFrame) {
    return !state.IsInputBlocked() && (state.GroundUnder || HasCoyoteTime(state, config.CoyoteTime, currentFrame));
}

// Needs no first jump, so a runner that fell off an edge has it too. The jump replaces upward
// speed, so one that already rises with its force is refused.
bool PlayerJumpBehavior::CanDoubleJump(const PlayerState& state, const PlayerJumpConfig& config) {
    return !state.JumpState.HasDoubleJumped && PlayerEntity::IsAlive(state) &&
           state.BodyState.Velocity.Y < config.DoubleJump.Force;
}

void PlayerJumpBehavior::FixedUpdate(int offset, bool) {
    PlayerState& state = _player.GetPlayerState(offset);
    if (!_player.InputIsHandled(state)) return;
    const int frame = _session.GetFrameCounter();
    PlayerJumpState& jump = state.JumpState;

    // In the frame after a jump the runner still touches what it jumped from.
    if ((state.GroundUnder || state.WallInFront) && jump.NormalJumpFrame + 1 < frame) {
        jump.HasJumped = false;
        jump.HasDoubleJumped = false;
    }
    // This comes after the reset, so that a runner leaves the wall with its jumps given back.
    if (state.WallInFront) return;

    if (_player.Pressed(&QelmInput::Jump, offset)) TryJump(state, frame, offset);
    if (jump.NormalJumpFrame > 0) {
        FollowCurve(state.BodyState, _config.NormalJump, jump.NormalJumpFrame, frame);
    } else if (jump.DoubleJumpFrame > 0) {
        FollowCurve(state.BodyState, _config.DoubleJump, jump.DoubleJumpFrame, frame);
    }
}

void PlayerJumpBehavior::TryJump(PlayerState& state, int frame, int offset) {
    const JumpMod& mod = _player.GetMod<JumpMod>();
    PlayerJumpState& jump = state.JumpState;
    // The ground jump is tried first, so that coyote time doesn't spend the air jump.
    if (CanJump(state, _config, frame)) {
        Jump(state, _config.NormalJump, mod.NormalJumpMultiplier, frame);
        jump.HasJumped = true;
        jump.NormalJumpFrame = frame;
        jump.DoubleJumpFrame = 0;
    } else if (CanDoubleJump(state, _config)) {
        Jump(state, _config.DoubleJump, mod.DoubleJumpMultiplier, frame);
        jump.HasDoubleJumped = true;
        jump.NormalJumpFrame = 0;
        jump.DoubleJumpFrame = frame;
    } else {
        return;
    }
    // A refused press sends nothing. Jump is not in EndsTheCurve, so the new curve survives its
    // own event.
    _player.NotifyGameplayEvent(GameplayEvents::Jump, offset);
}

void PlayerJumpBehavior::OnGameplayEvent(GameplayEvents events, int offset, const EventParameter& parameter) {
    if (!HasAny(events, EndsTheCurve)) return;
    const auto* touched = std::get_if<TerrainContacts>(&parameter);
    // Contact on other sides leaves the curve alone; otherwise the ground still touched at
    // take-off could end it.
    if (touched && !HasAny(*touched, TerrainContacts::Front | TerrainContacts::Above)) return;
    PlayerJumpState& jump = _player.GetPlayerState(offset).JumpState;
    jump.NormalJumpFrame = 0;
    jump.DoubleJumpFrame = 0;
}

}  // namespace Vantrell::Qelm
