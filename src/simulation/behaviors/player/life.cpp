/*
 * Decides when a runner dies, what holds it until it returns, and what else takes its speed or
 * gravity. OnDeath writes the death into the life state and opens Float and Stop windows as long
 * as the wait for the respawn; PlayerFallEntityBehavior turns the float window into lost gravity.
 * The splat check runs after the step, compares the velocity with the previous one and kills the
 * runner in its own name.
 */
#include "simulation/behaviors/player/life.h"

#include <algorithm>

#include "simulation/config/qelm_config.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

namespace {

constexpr int DefaultRespawnTime = 30;
constexpr int DefaultInvulnerableTime = 90;

// Frame numbers are kept as raw values: 30 frames from frame 100 on give raw 100 and raw 130. A
// new window replaces the old one, even a longer one.
Vector2D WindowFrom(int currentFrame, int frames) {
    return {Fixed::FromRaw(currentFrame), Fixed::FromRaw(currentFrame + frames)};
}

}  // namespace

void PlayerPhysicalEntityBehavior::Float(PlayerState& state, int frames, int currentFrame) {
    state.ControlState.FloatUntilFrame = WindowFrom(currentFrame, frames);
}

void PlayerPhysicalEntityBehavior::Stop(PlayerState& state, int frames, int currentFrame) {
    state.ControlState.StopUntilFrame = WindowFrom(currentFrame, frames);
}

void PlayerPhysicalEntityBehavior::Brake(PlayerState& state, int frames, int currentFrame) {
    state.ControlState.BrakeUntilFrame = WindowFrom(currentFrame, frames);
}

void PlayerFallEntityBehavior::PostFixedUpdate(int offset, bool) {
    PlayerState& state = _player.GetPlayerState(offset);
    const PlayerControlState& control = state.ControlState;
    const int frame = _session.GetFrameCounter();
    if (PlayerControlState::InWindow(control.FloatUntilFrame, frame) || frame < control.FreezeVelocityUntilFrame) {
        state.BodyState.ModifyGravityMultiplier(0);
    }
}

PlayerLifeEntityBehavior::PlayerLifeEntityBehavior(PlayerEntity& player, QelmSession& session)
    : LifeEntityBehavior(player, session, 0), _player(player) {
    if (player.AvatarConfig->InvulnerabilityTime < 1) {
        Core::Log::Loggers::Game.Warn("your avatarconfig invulnerability time is set to 0, ignoring");
    }
}

int64_t PlayerLifeEntityBehavior::InvulnerableTime(const AvatarConfig& animal) {
    // Zero and negative settings become 90 frames; 45 stays 45.
    return animal.InvulnerabilityTime < 1 ? DefaultInvulnerableTime : animal.InvulnerabilityTime;
}

void PlayerLifeEntityBehavior::OnDeath(int offset, int killerId, int killerType, int respawnTimeOverride) {
    PlayerState& state = _player.GetPlayerState(offset);
    const int frame = _session.GetFrameCounter();
    // A second hit neither changes the killer nor puts off the respawn.
    if (PlayerEntity::IsDead(state) || _player.IsInvulnerable(state, frame)) return;

    const auto& catchUp = _session.GetConfig().CatchUpConfig.GetActiveThreshold(_player, _session, offset);
    // An EffectTimer of 0.5 cuts the default 30 frames to 15; one of 0 still leaves a delay of 1.
    const int respawnTime = respawnTimeOverride > 0 ? respawnTimeOverride : DefaultRespawnTime;
    // At least a frame: this one's chance to respawn may have passed.
    const int delay = std::max(1, NOX::FixedMath::ToInt(catchUp.EffectTimer * respawnTime));

    LifeState& life = state.LifeState;
    life.Died = true;
    life.DiedThisFrame = true;
    life.KilledBy = killerId;
    life.KilledByType = killerType;
    life.LifeEnd = frame;
    life.LifeBegin = CapFrame(frame + delay, frame);
    state.IdleState.Active = true;
    PlayerPhysicalEntityBehavior::Float(state, delay, frame);
    PlayerPhysicalEntityBehavior::Stop(state, delay, frame);
}

void PlayerLifeEntityBehavior::FixedUpdate(int offset, bool) {
    PlayerState& state = _player.GetPlayerState(offset);
    // An idle runner cannot climb, so this also keeps PlayerClimbBehavior off the wall while the
    // runner is dead.
    if (state.LifeState.Died) state.IdleState.Active = true;
    UpdateRespawn(state.LifeState, offset);
}

void PlayerLifeEntityBehavior::OnRespawn(int offset) {
    LifeState& life = _player.GetPlayerState(offset).LifeState;
    life.Died = false;
    life.KilledBy = 0;
}

void PlayerSplatEntityBehavior::PreFixedUpdate(int, bool, Fixed, const QelmConfig&) {
    // Written anew in each frame, so that a change to the mod holds for that frame only.
    _player.GetMod<SplatMod>().SplatSpeedOverride = _config.SplatSpeed;
}

void PlayerSplatEntityBehavior::PostFixedUpdate(int offset, bool) {
    PlayerState& state = _player.GetPlayerState(offset);
    // A slam that lands loses its speed at once too; without this test it could kill the runner
    // that made it.
    if (state.SlamState.HasRecentlySlammed(_session.GetFrameCounter())) return;
    const BodyState& body = state.BodyState;
    if (!ShouldSplat(body.Velocity, body.PreviousVelocity, _player.GetMod<SplatMod>().SplatSpeedOverride)) return;
    state.LifeState.Splat = true;
    _player.Kill(offset, _player.GetId(), _player.GetEntityType(), 0);
}

bool PlayerSplatEntityBehavior::ShouldSplat(Vector2D currentVelocity, Vector2D previousVelocity,
                                            Vector2D splatThreshold) {
    const auto collapses = [&](Fixed Vector2D::*axis) {
        // Only the size of the speed counts: going from 12 to 2 loses 10 and splats at a threshold
        // of 8, while 12 to -12 loses nothing. Each axis is judged alone, so losing 6 on both
        // doesn't splat. The test against 0 spares a runner that loses nothing when a threshold is
        // negative.
        const Fixed lost = NOX::FixedMath::Abs(previousVelocity.*axis) - NOX::FixedMath::Abs(currentVelocity.*axis);
        return lost > 0 && lost > splatThreshold.*axis;
    };
    return collapses(&Vector2D::X) || collapses(&Vector2D::Y);
}

void PlayerSplatEntityBehavior::OnRespawn(int offset) { _player.GetPlayerState(offset).LifeState.Splat = false; }

void PlayerShieldEntityBehavior::OnBlock(int offset, int sourceId) {
    DefenseState& defense = _player.GetPlayerState(offset).DefenseState;
    defense.BlockFrame = _session.GetFrameCounter();
    // PlayerStatTrackerBehavior reads the block from this state, so this behaviour must hear of it
    // first.
    defense.BlockId = sourceId;
}

void StunBehavior::FixedUpdate(int offset, bool) {
    PlayerState& state = _player.GetPlayerState(offset);
    const int frame = _session.GetFrameCounter();
    // The last frame counts: a stun until 120 still holds at 120. Frame 0 is left out, as a
    // StunUntilFrame of 0 would hold the runner there.
    if (frame > 0 && frame <= state.StunState.StunUntilFrame) state.BodyState.Velocity = {};
}

}  // namespace Vantrell::Qelm
