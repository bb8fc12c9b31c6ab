/*
 * Works out what a runner touches and since when. PreFixedUpdate starts GroundUnder afresh,
 * OnCollision then sorts each contact point by its place around the capsule, and FixedUpdate fills
 * gaps with a ray, notes what has ended and sends the events. The results lie in the player's
 * state: flags and contact lists for this frame, and in JumpState the frames of entering and
 * leaving.
 */
#include "simulation/behaviors/player/terrain_detection.h"

#include "simulation/config/qelm_config.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

namespace {

namespace FixedMath = NOX::FixedMath;
namespace NOXLayer = NOX::NOXLayer;

// Counted from LastLeftGround: after leaving in frame 200 the ray is still tried in 230, but not
// in 231.
constexpr int FallbackFrameWindow = 30;
constexpr Vector2D FallbackGroundDirection{Fixed(0), -(PlayerEntity::Radius + FixedMath::Half)};
// A fast runner sinks a little into what it touches.
constexpr Vector2D SkinWidth{FixedMath::OneTenth * 2, FixedMath::Create(1, 4)};
// Leaves 0.1 off each side and 0.125 off the top and bottom.
constexpr Vector2D HalfSkinnedCapsuleSize = (PlayerEntity::CapsuleSize - SkinWidth) / 2;

// A contact lasts while it was entered later than it was left.
bool Enter(int& lastEntered, int lastLeft, int frame) {
    // Entered in 50 and left in 40 is still the same contact, so the 50 stays. Equal frames count
    // as left.
    if (lastLeft < lastEntered) return false;
    lastEntered = frame;
    return true;
}

void Leave(int lastEntered, int& lastLeft, int frame) {
    // Notes only the first frame without contact; after that the condition is false until the next
    // Enter.
    if (lastLeft < lastEntered) lastLeft = frame;
}

void HandleFrameStates(PlayerState& state, int frame) {
    PlayerJumpState& times = state.JumpState;
    if (!state.GroundUnder) Leave(times.LastEnteredGround, times.LastLeftGround, frame);
    if (!state.CeilingAbove) Leave(times.LastEnteredCeiling, times.LastLeftCeiling, frame);
    if (!state.WallInFront) Leave(times.LastEnteredWall, times.LastLeftWall, frame);

    // The air differs in how equal frames count: the first support ever is noted as leaving it.
    const bool isInAir = times.LastEnteredAir >= times.LastLeftAir;
    // A runner that goes from the ground straight to a wall was never in the air, so neither time
    // changes.
    if (state.GroundUnder || state.WallInFront) {
        if (isInAir) times.LastLeftAir = frame;
    } else if (!isInAir) {
        times.LastEnteredAir = frame;
    }
}

}  // namespace

void PlayerTerrainDetectionBehavior::PreFixedUpdate(int offset, bool, Fixed, const QelmConfig&) {
    // A landing may bounce the body off the ground for a frame.
    PlayerState& state = _player.GetPlayerState(offset);
    // After a landing in frame 100 the flag is set in 101 even without a contact. In other frames
    // this clears it, and a contact or the ray has to set it again.
    state.GroundUnder = state.JumpState.LastEnteredGround == _session.GetFrameCounter() - 1;
}

void PlayerTerrainDetectionBehavior::OnCollision(int offset, NOX::NOXCollider&, NOX::NOXCollider& otherCollider,
                                                 std::span<const Vector2D, 2> contacts, int contactCount,
                                                 Vector2D normal) {
    const int layer = otherCollider.GetLayer();
    // Sensors only report overlaps and have no surface to stand on.
    if (otherCollider.Sensor || (layer != NOXLayer::TerrainLayer && layer != NOXLayer::CloudLayer)) return;
    PlayerState& state = _player.GetPlayerState(offset);
    const Vector2D center = state.BodyState.Position + PlayerEntity::CapsuleCenter;
    // The span always has two slots, but only the first contactCount of them are filled.
    for (const Vector2D contact : contacts.first(contactCount)) {
        HandleContact(state, contact - center, normal, _session.GetFrameCounter());
    }
}

void PlayerTerrainDetectionBehavior::HandleContact(PlayerState& state, Vector2D point, Vector2D normal,
                                                   int frame) const {
    PlayerJumpState& times = state.JumpState;
    // Ground is tested first, so a point on the shared edge of both zones is ground. Once ground
    // is found, further points can only be a wall or a ceiling.
    if (!state.GroundUnder && IsGround(point)) {
        state.Ground.Add(point, normal);
        state.GroundUnder = true;
        int& frozenUntil = state.ControlState.FreezeVelocityUntilFrame;
        // Enter has to come first in the condition: it notes the landing even when nothing is
        // frozen. A landing ends a freeze early, so the runner picks up speed again.
        if (Enter(times.LastEnteredGround, times.LastLeftGround, frame) && frame < frozenUntil) frozenUntil = 0;
    } else if (IsWallRight(point)) {
        // Where it will be a frame later, so that a fast climber sees the ledge in time.
        state.Wall.Add(point + state.BodyState.Velocity / QelmConfig::FramesPerSecond, normal);
        state.WallInFront = true;
        Enter(times.LastEnteredWall, times.LastLeftWall, frame);
    } else if (!state.CeilingAbove && IsCeiling(point)) {
        state.Ceiling.Add(point, normal);
        state.CeilingAbove = true;
        Enter(times.LastEnteredCeiling, times.LastLeftCeiling, frame);
    }
}

bool PlayerTerrainDetectionBehavior::IsGround(Vector2D point) const {
    // GroundCosine is compared with the plain distance below the centre: at 0.3, a point 0.5 below
    // passes. There is no limit to the left, so a low point behind the runner is ground as well.
    return point.X <= HalfSkinnedCapsuleSize.X && -point.Y >= _config.GroundCosine;
}

bool PlayerTerrainDetectionBehavior::IsWallRight(Vector2D point) const {
    // The limit on height keeps the rounded top and bottom of the capsule from taking a step or an
    // edge for a wall.
    return point.X >= HalfSkinnedCapsuleSize.X && FixedMath::Abs(point.Y) <= HalfSkinnedCapsuleSize.Y &&
           point.X >= _config.WallCosine;
}

bool PlayerTerrainDetectionBehavior::IsCeiling(Vector2D point) const {
    return FixedMath::Abs(point.X) <= HalfSkinnedCapsuleSize.X && point.Y >= _config.CeilingCosine;
}

void PlayerTerrainDetectionBehavior::FixedUpdate(int offset, bool) {
    PlayerState& state = _player.GetPlayerState(offset);
    const int frame = _session.GetFrameCounter();
    // Has to come before HandleFrameStates, which would otherwise note a runner just above the
    // ground as having left it. A runner on a wall is not tested.
    if (!state.GroundUnder && !state.WallInFront) state.GroundUnder = IsJustAboveGround(state, frame);
    HandleFrameStates(state, frame);
    SendContactEvents(state, offset);
}

// A runner that a bump or a seam has lifted off the ground is still on it; one that has jumped is not.
bool PlayerTerrainDetectionBehavior::IsJustAboveGround(const PlayerState& state, int frame) const {
    const PlayerJumpState& times = state.JumpState;
    // A jump in frame 200 leaves the ground by 201, which is not later than 200 + 1, so the ray
    // can't pull the runner back down.
    if (frame - times.LastLeftGround > FallbackFrameWindow || times.LastLeftGround <= times.JumpFrame + 1) return false;
    const Vector2D position = state.BodyState.Position;
    return _player.RaycastAllBodiesFast(position, position + FallbackGroundDirection, NOXLayer::HitTerrain, false);
}

// Sent in every frame in which a contact lasts, not only when it begins.
void PlayerTerrainDetectionBehavior::SendContactEvents(const PlayerState& state, int offset) {
    const auto touches = [&](TerrainContacts side) {
        _player.NotifyGameplayEvent(GameplayEvents::TerrainContact, offset, side);
    };
    if (state.GroundUnder) touches(TerrainContacts::Below);
    if (state.WallInFront) {
        touches(TerrainContacts::Behind);
        touches(TerrainContacts::Front);
    }
    if (state.CeilingAbove) touches(TerrainContacts::Above);
}

}  // namespace Vantrell::Qelm
