/*
 * Turns contact with a wall into climbing, leaping, hanging or sliding, and contact with its top
 * edge into a vault. PlayerClimbBehavior lowers its flags in each frame and then picks one move
 * from the jump button. PlayerVaultingBehavior looks for a ledge among the same contacts and lifts
 * the runner by overwriting its upward speed. The two meet in ClimbState: the climb stands back
 * while Vaulting is set, and the vault reads Climbing, Sliding and LatchedFrame.
 */
#include "simulation/behaviors/player/climb.h"

#include "simulation/config/qelm_config.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

namespace {

using NOX::FixedMath::OneTenth;

constexpr Fixed FastestFallToClimbFrom = -65535_raw;
constexpr int VaultStickWindow = 10;  // frames for which a vault outlasts its ledge
constexpr int FramesOfARealClimb = 15;

// Only the head still touches the wall's lower edge.
bool HasSlippedOffBelow(const PlayerState& state) {
    // Contacts are measured from the middle of the capsule, so above 0 means that nothing at or
    // below the middle touches.
    return !state.GroundUnder && !state.Wall.Contacts.empty() && state.Wall.GetLowestContact().Y > 0;
}

void EndVault(PlayerClimbState& climb) {
    climb.Vaulting = false;
    climb.VaultFrame = 0;
}

}  // namespace

void PlayerClimbBehavior::SetupBehavior(int offset) { _player.GetPlayerState(offset).ClimbState.CanLatch = true; }

void PlayerClimbBehavior::FixedUpdate(int offset, bool) {
    PlayerState& state = _player.GetPlayerState(offset);
    PlayerClimbState& climb = state.ClimbState;
    climb.Climbing = false;
    climb.Sliding = false;

    const bool isAtWall = state.WallInFront && !HasSlippedOffBelow(state);
    // Vaulting comes from the other behaviour; without this test the climb could overwrite the
    // speed of the lift.
    const bool isBusy = state.InSlam() || climb.Vaulting || state.IdleState.Active || !_player.InputIsHandled(state);
    const int frame = _session.GetFrameCounter();
    if (!isAtWall || isBusy) {
        climb.Unlatch(true);
    } else if (!_player.GetInput(offset)->Jump) {
        HangOrSlide(state, frame);
    } else if (_player.Pressed(&QelmInput::Jump, offset) && CanLeap(state, frame)) {
        Leap(state, frame);
    } else {
        Climb(state, frame);
    }
}

bool PlayerClimbBehavior::CanLatch(const PlayerState& state) const {
    return state.ClimbState.CanLatch && state.BodyState.Velocity.Y <= _config.Latch.VelocityThreshold;
}

bool PlayerClimbBehavior::CanLeap(const PlayerState& state, int frame) const {
    const PlayerClimbState& climb = state.ClimbState;
    const bool hasRested = climb.IsLatched && climb.LatchedFrames(frame) >= _config.Latch.LeapResetTimer;
    return state.GroundUnder || hasRested || state.BodyState.Velocity.Y < _config.Latch.VelocityThreshold;
}

void PlayerClimbBehavior::Leap(PlayerState& state, int frame) const {
    state.BodyState.Velocity.Y = _config.Leap.Force * _player.GetMod<ClimbMod>().LeapMultiplier;
    // A latch left standing would take gravity away in the next frame without the button.
    state.ClimbState.Unlatch(true);
    state.ClimbState.LeapFrame = frame;
}

void PlayerClimbBehavior::Climb(PlayerState& state, int frame) const {
    const Fixed climbSpeed = _config.Climb.Force * _player.GetMod<ClimbMod>().ClimbMultiplier;
    Fixed& upward = state.BodyState.Velocity.Y;
    // At first touch a runner that may latch gets the climb speed however fast it falls. Later a
    // fast fall has to be stopped first, by letting go of the button, which latches at speed 0.
    const bool catchesTheWall = state.FramesOnWall(frame) <= 0 && CanLatch(state);
    if (!catchesTheWall) {
        // A leap that still rises faster than the climb keeps its speed.
        if (upward >= climbSpeed) return;
        if (state.ClimbState.IsLatched) state.ClimbState.Unlatch(true);
        if (upward < FastestFallToClimbFrom) return;
    }
    upward = climbSpeed;
    state.ClimbState.Climbing = true;
}

void PlayerClimbBehavior::HangOrSlide(PlayerState& state, int frame) const {
    PlayerClimbState& climb = state.ClimbState;
    BodyState& body = state.BodyState;
    if (!climb.IsLatched && CanLatch(state)) {
        body.Velocity.Y = 0;
        climb.Latch(frame);
    }
    if (climb.IsLatched) {
        // With a Duration of 20 the latch stands at 20 latched frames and goes at 21. Gravity is
        // off in that last frame too.
        if (climb.LatchedFrames(frame) > _config.Latch.Duration) climb.Unlatch(false);
        body.ModifyGravityMultiplier(0);
    } else if (body.Velocity.Y < 0) {
        body.ModifyGravityMultiplier(_config.Slide.GravityMultiplier);
        climb.Sliding = true;
    }
}

void PlayerClimbBehavior::OnGameplayEvent(GameplayEvents events, int offset, const EventParameter&) {
    if (!HasAny(events, GameplayEvents::Force | GameplayEvents::Slam)) return;
    PlayerState& state = _player.GetPlayerState(offset);
    if (!state.WallInFront) return;
    state.ClimbState.Unlatch(false);
    // Without this, HangOrSlide could latch again in the next frame and swallow the push.
    state.ClimbState.CanLatch = false;
}

void PlayerVaultingBehavior::FixedUpdate(int offset, bool) {
    PlayerState& state = _player.GetPlayerState(offset);
    const int frame = _session.GetFrameCounter();
    if (frame < _session.GetCountdownFrames() || state.FinishedRace) return;
    PlayerClimbState& climb = state.ClimbState;
    if (state.FramesOnWall(frame) <= 0 && state.FramesSinceLeftWall(frame) >= VaultStickWindow) return EndVault(climb);

    const bool hasBegun = climb.VaultFrame > 0;
    if (const std::optional<Fixed> ledgeHeight = FindLedge(state)) {
        if (WantsToVault(state, frame)) return Vault(state, *ledgeHeight, frame);
    } else if (!state.WallInFront) {
        if (hasBegun && frame - climb.VaultFrame >= _config.VaultSpawnDelay) {
            if (_config.VaultId > 0) {
                _session.CreatePowerup(offset, _config.VaultId, state.BodyState.Position, _player.GetId(),
                                       QelmInput::NoInput);
            }
            // Zero keeps the push from coming twice. Vaulting stays up for this frame, and the
            // next one without a ledge lowers it.
            climb.VaultFrame = 0;
            return;
        }
        // A ledge seen for a single frame has only set VaultFrame; once past the wall, that must
        // not become a vault below.
        if (!climb.Vaulting) return;
    }
    // With VaultFrame at 100, Vaulting lasts through frame 109 and falls at 110.
    climb.Vaulting = hasBegun && frame - climb.VaultFrame < VaultStickWindow;
}

bool PlayerVaultingBehavior::WantsToVault(const PlayerState& state, int frame) const {
    const PlayerClimbState& climb = state.ClimbState;
    const bool fliesPast = state.BodyState.Velocity.Y > _config.VelocityIgnoreThreshold && !climb.Climbing;
    // The latch test matters when the climb has already run in this frame: a runner that has just
    // caught the wall hangs before it vaults.
    return !state.InSlam() && !fliesPast && !climb.Sliding && climb.LatchedFrame != frame;
}

void PlayerVaultingBehavior::Vault(PlayerState& state, Fixed ledgeHeight, int frame) const {
    // A runner on the wall since frame 100 marks its vault from frame 116 on. The second test
    // renews a mark less than 15 frames old, so touching the wall anew doesn't end it.
    const bool endsAClimb = frame - state.JumpState.LastEnteredWall > FramesOfARealClimb;
    if (endsAClimb || frame - state._successfulClimbVaultFrame < FramesOfARealClimb) {
        state._successfulClimbVaultFrame = frame;
    }

    // The lift begins in the second frame in which the ledge is seen.
    PlayerClimbState& climb = state.ClimbState;
    // A ledge first seen at frame 100 only sets VaultFrame. At 101 its height is stored and the
    // lift starts; at 102 VaultFrame moves on, but the height stays.
    if (climb.VaultFrame == frame - 1) {
        if (!climb.Vaulting) state._ledgeHeight = ledgeHeight;
        climb.VaultFrame = frame;
        climb.Vaulting = true;
    }
    if (climb.VaultFrame == 0) {
        climb.VaultFrame = frame;
    } else if (climb.Vaulting) {
        state.BodyState.Velocity.Y = _config.AdjustmentPerFrame * QelmConfig::FramesPerSecond;
    }
}

std::optional<Fixed> PlayerVaultingBehavior::FindLedge(const PlayerState& state) const {
    const bool hasSlammedSinceLanding = state.JumpState.LastEnteredGround < state.SlamState.Frame;
    if (state.Wall.Contacts.empty() || hasSlammedSinceLanding) return std::nullopt;
    const Vector2D contact = state.Wall.GetHighestContact();
    // With a half height of 1, a contact 0.25 below the middle is 0.75 above the feet. A highest
    // contact at or over the limit below means that the wall still goes on.
    const Fixed height = contact.Y + PlayerEntity::CapsuleHalfSize.Y;
    if (height >= _config.HeightTolerance * PlayerEntity::UsableCapsuleHeight) return std::nullopt;

    const Vector2D worldContact = state.BodyState.Position + PlayerEntity::CapsuleCenter + contact;
    if (IsLedgeBlocked(worldContact) || (contact.Y > 0 && IsCeilingLedge(worldContact))) return std::nullopt;
    return height;
}

// There is no room on top of it.
bool PlayerVaultingBehavior::IsLedgeBlocked(Vector2D worldContact) const {
    const Vector2D onTop = worldContact + Vector2D(PlayerEntity::Radius, OneTenth);
    const Vector2D headroom(Fixed(0), PlayerEntity::CapsuleHalfSize.Y);
    return _player.RaycastAllBodiesFast(onTop, onTop + headroom, NOX::NOXLayer::HitTerrain, false);
}

// There is no wall below it: the runner touches an overhang.
bool PlayerVaultingBehavior::IsCeilingLedge(Vector2D worldContact) const {
    // With Radius and half width both 0.5, the ray starts 0.4 behind the contact and ends 0.1 past
    // it.
    const Vector2D below = worldContact + Vector2D(OneTenth - PlayerEntity::Radius, -OneTenth);
    const Vector2D reach(PlayerEntity::CapsuleHalfSize.X, Fixed(0));
    return !_player.RaycastAllBodiesFast(below, below + reach, NOX::NOXLayer::HitTerrain, false);
}

void PlayerVaultingBehavior::OnGameplayEvent(GameplayEvents events, int offset, const EventParameter&) {
    if (!HasAny(events, GameplayEvents::Jump | GameplayEvents::Slam)) return;
    PlayerClimbState& climb = _player.GetPlayerState(offset).ClimbState;
    if (climb.Vaulting) EndVault(climb);
}

}  // namespace Vantrell::Qelm
