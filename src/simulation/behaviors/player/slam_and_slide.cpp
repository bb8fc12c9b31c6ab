/*
 * Turns presses of the slam button into slams and slides and keeps the runner's colliders in step
 * with them. The input hooks only note the frame of the press; FixedUpdate creates the powerup
 * when it finds that frame to be the current one. PreFixedUpdate stores in the state whether the
 * colliders are in a slam or slide, and the collider settings follow from these flags, so Rewind
 * can bring them back for an older frame. OnServerState works the flags out again where the
 * server's state differs from the prediction.
 */
#include "simulation/behaviors/player/slam_and_slide.h"

#include <algorithm>

#include "simulation/behaviors/powerups/aim.h"
#include "simulation/config/effects/status_effect_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

namespace {

namespace NOXLayer = NOX::NOXLayer;

// Adds the slide's hitbox to the body, which owns it from then on. The returned reference is valid
// as long as the body keeps the collider.
NOX::NOXCollider& AddSlideCollider(NOX::NOXBody& body) {
    constexpr Fixed tilt = NOX::FixedMathTrig::Deg2Rad(NOX::FixedMath::Create(75));
    constexpr Fixed radius = PlayerEntity::Radius * NOX::FixedMath::Create(70, 100);
    constexpr Fixed height = PlayerEntity::Height * NOX::FixedMath::Create(85, 100);
    constexpr Vector2D center(Fixed(0), height / 2 - radius / 2);
    constexpr int pointsOfEachEnd = 4;
    auto points = NOX::CreateSquashedCapsulePoints(height, radius, pointsOfEachEnd, NOX::FixedMath::One, center);
    // Turned about the body's origin and not its own centre, so the capsule moves as well as
    // tilts: a centre at (0, 1) ends up near (-0.97, 0.26), low and behind.
    for (Vector2D& point : points) point = RotateVector2D(tilt, point, Vector2D::Zero);

    auto collider = std::make_unique<NOX::NOXPolygonCollider>(&body, true, 0, NOXLayer::PowerUpLayer, points);
    collider->Enabled = false;
    return body.AddCollider(std::move(collider));
}

}  // namespace

void PlayerSlamBehavior::PreFixedUpdate(int offset, bool, Fixed, const QelmConfig&) {
    PlayerState& state = _player.GetPlayerState(offset);
    // Taken before this frame's press is handled, so a new slam changes the mask one frame later,
    // and a slam that ends in this frame still holds it.
    state._collidersInSlam = state.SlamState.Active;
    UpdateColliderLayer(state);
}

// The frames gone back serve as the offset into the history, so the flag stored for that frame
// decides.
void PlayerSlamBehavior::Rewind(int, int framesBack) { UpdateColliderLayer(_player.GetPlayerState(framesBack)); }

void PlayerSlamBehavior::OnServerState(const EntityState& received, int frame, int offset) {
    PlayerState& predicted = _player.GetPlayerState(offset);
    const PlayerSlamState& slam = static_cast<const PlayerState&>(received).SlamState;
    // Where the slam was predicted right, the predicted flag is right too.
    if (FieldsEqual(slam, predicted.SlamState)) return;
    const int lastFrame = frame - 1;
    if (slam.Active && slam.Frame == lastFrame) {  // the first, or a second one on top of it
        // The flag was set before the press of that frame, so it depends on the frame before,
        // which is one offset further back.
        predicted._collidersInSlam = _player.GetPlayerState(offset + 1).SlamState.Active;
    } else {
        // A slam that ended in frame 200 is no longer active in that frame's state, yet the
        // colliders were still in it, because FixedUpdate ends it after the flag is taken.
        predicted._collidersInSlam = slam.Active || slam.EndFrame == lastFrame;
    }
}

void PlayerSlamBehavior::UpdateColliderLayer(const PlayerState& state) {
    if (state._collidersInSlam) _player.MainCollider->SetLayerMask(NOXLayer::HitTerrain);
}

void PlayerSlamBehavior::HandlePlayerInput(PlayerState& state, const QelmInput&, int offset, bool) {
    const int frame = _session.GetFrameCounter();
    // CanSlam doesn't ask whether a slam is running: a second press moves Frame on and creates
    // another powerup.
    if (!_player.Pressed(&QelmInput::SlamButton, offset) || !CanSlam(state, frame)) return;
    state.SlamState.Active = true;
    state.SlamState.Frame = frame;
}

bool PlayerSlamBehavior::CanSlam(const PlayerState& state, int currentFrame) {
    const bool hangsOnWall = state.FramesOnWall(currentFrame) >= 1 && state.FramesOnGround(currentFrame) < 1;
    // In the frame of the jump itself this is false: after a jump in frame 100, a runner in the
    // air can slam from 101 on.
    const bool flies = state.FramesInAir(currentFrame) >= 1 && currentFrame > state.JumpState.JumpFrame;
    return PlayerEntity::IsAlive(state) && (hangsOnWall || flies);
}

void PlayerSlamBehavior::FixedUpdate(int offset, bool) {
    const int frame = _session.GetFrameCounter();
    if (frame <= _session.GetCountdownFrames()) return;
    PlayerState& state = _player.GetPlayerState(offset);
    // Tested before the end of a slam, since in this frame the powerup doesn't exist yet and the
    // slam would end at once.
    if (frame == state.SlamState.Frame) {
        Slam(state, offset);
    } else if (state.SlamState.Active && !SlamActionExists(state)) {
        // Whatever removed the powerup ends the slam, and the shake and the event come with it.
        state.SlamState.Active = false;
        state.SlamState.EndFrame = frame;
        state.CameraTrauma.AddTrauma(_config.CameraTrauma, frame);
        _player.NotifyGameplayEvent(GameplayEvents::Slammed, offset);
    }
}

void PlayerSlamBehavior::Slam(const PlayerState& state, int offset) {
    // Without an action there is neither a powerup nor a Slam event, and the next frame finds
    // nothing that keeps the slam going.
    if (_config.ActionId < 1) return;
    const PowerupEntity* action =
        _session.CreatePowerup(offset, _config.ActionId, state.BodyState.Position, _player.GetId(), QelmInput::NoInput);
    if (action) _player.OnUsePowerup(offset, action->GetId(), PowerupIndex::None);
    _player.NotifyGameplayEvent(GameplayEvents::Slam, offset);
}

bool PlayerSlamBehavior::SlamActionExists(const PlayerState& state) const {
    return std::ranges::any_of(state.ActivePowerups, [&](int id) {
        // An id may outlive its entity, so a lookup that finds nothing counts as gone.
        const Entity* entity = _session.GetEntity(id);
        return entity && entity->GetEntityType() == _config.ActionId;
    });
}

void PlayerSlamBehavior::PostFixedUpdate(int offset, bool) {
    PlayerSlamState& slam = _player.GetPlayerState(offset).SlamState;
    slam.WasActive = slam.Active;
}

PlayerSlideBehavior::PlayerSlideBehavior(PlayerEntity& player, QelmSession& session, const PlayerSlideConfig& config)
    : PlayerBehavior(player, session, config), _slideCollider(AddSlideCollider(*player.GetBody())) {}

// Includes the frame in which the countdown ends, while slams start one later: with a countdown of
// 180 frames, slides work from 180 and slams from 181.
bool PlayerSlideBehavior::IsRacing(const PlayerState& state) const {
    return _session.GetFrameCounter() >= _session.GetCountdownFrames() && !state.FinishedRace;
}

void PlayerSlideBehavior::PreFixedUpdate(int offset, bool, Fixed, const QelmConfig&) {
    PlayerState& state = _player.GetPlayerState(offset);
    state._collidersInSlide = IsRacing(state) && _player.IsStatusEffectActive(_config.StatusEffectId, state);
    UpdateSlideCollider(state);
}

void PlayerSlideBehavior::Rewind(int, int framesBack) { UpdateSlideCollider(_player.GetPlayerState(framesBack)); }

// A slide that was cancelled in the last frame has left no trace; only a right prediction knows of it.
void PlayerSlideBehavior::OnServerState(const EntityState& received, int frame, int offset) {
    PlayerState& predicted = _player.GetPlayerState(offset);
    const StatusEffectState& effects = static_cast<const PlayerState&>(received).StatusEffectState;
    const StatusEffectConfig* slide = _session.GetConfig().TryGetStatusEffect(_config.StatusEffectId);
    if (int index; slide && effects.TryGetStatusEffectIndex(_config.StatusEffectId, index)) {
        if (FieldsEqual(effects, predicted.StatusEffectState)) return;
        const int lastFrame = frame - 1, created = effects.CreationFrames[index];
        // An effect created in the last frame came too late for that frame's flag. Created in 100,
        // it counts from 101 on, or later if the effect has a delay.
        predicted._collidersInSlide = created < lastFrame && !slide->IsDelayed(lastFrame, created);
    } else if (predicted.StatusEffectState.HasStatusEffect(_config.StatusEffectId)) {
        // The server knows of no slide where one was predicted, so the prediction gives way.
        predicted._collidersInSlide = false;
    }
}

void PlayerSlideBehavior::UpdateSlideCollider(const PlayerState& state) {
    if (state._collidersInSlide) _player.MainCollider->SetLayer(NOXLayer::PlayerSlideLayer);
    // Written in both cases, because the reset at the start of a frame covers only the main
    // collider.
    _slideCollider.Enabled = state._collidersInSlide;
}

void PlayerSlideBehavior::HandlePlayerInput(PlayerState& state, const QelmInput&, int offset, bool) {
    // A wall ahead blocks the slide, so the button does nothing on the ground in front of one.
    if (state.GroundUnder && !state.WallInFront && _player.Pressed(&QelmInput::SlamButton, offset)) {
        state.ControlState.SlideFrame = _session.GetFrameCounter();
    }
}

void PlayerSlideBehavior::FixedUpdate(int offset, bool) {
    PlayerState& state = _player.GetPlayerState(offset);
    if (!IsRacing(state)) return;
    const int frame = _session.GetFrameCounter();
    if (state.ControlState.SlideFrame == frame) {
        _session.CreatePowerup(offset, _config.ActionId, Vector2D::Zero, _player.GetId(), QelmInput::NoInput);
        _player.NotifyGameplayEvent(GameplayEvents::Slide, offset);
    }
    // Renewed in each frame in which the modifier is active, so afterwards it still holds the last
    // frame of the window.
    if (_player.IsStatusEffectActive(_config.JumpModifierId, state)) state._lastKnownSlideJumpWindowFrame = frame;
}

}  // namespace Vantrell::Qelm
