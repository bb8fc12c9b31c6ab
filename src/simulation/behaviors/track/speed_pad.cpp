/*
 * Boosts whatever arrives on the pad, once per visit. The ids of those already boosted are kept in
 * the snapshot for as long as they stay, so a rewind brings back the right list. A boost sends the
 * pad's event, sets the new velocity and, for a runner, protects that velocity for some frames.
 */
#include "simulation/behaviors/track/speed_pad.h"

#include <algorithm>

#include "simulation/entities/player_entity.h"

namespace Vantrell::Qelm {

using namespace NOX;

void GameplaySpeedBoostEntityBehavior::OnTouch(Entity& other, const NOXCollider&, int offset) {
    // A closed pad notes no touches, so its list empties and whoever still stands there is boosted
    // when it opens again.
    if (IsOpen(offset) && !other.ScheduledForDeletion(offset)) NoteTouch(other);
}

void GameplaySpeedBoostEntityBehavior::FixedUpdate(int offset, bool /*inRewind*/) {
    IntList& boosted = _gameplay.GetGameplayState(offset).SpeedExcluded;
    // Must come before the loop: a runner that respawns on the pad is struck off here and boosted
    // again in the same frame.
    std::erase_if(boosted, [&](int id) { return !IsStillOnPad(id, offset); });
    for (Entity* toucher : _touched) {
        if (std::ranges::count(boosted, toucher->GetId()) > 0) continue;
        boosted.push_back(toucher->GetId());
        ApplySpeedBoost(offset, *toucher);
    }
}

// A runner that respawns on the pad arrives anew.
bool GameplaySpeedBoostEntityBehavior::IsStillOnPad(int entityId, int offset) const {
    const auto toucher = std::ranges::find(_touched, entityId, &Entity::GetId);
    if (toucher == _touched.end()) return false;
    const PlayerEntity* player = (*toucher)->AsPlayer();
    return !player || player->GetPlayerState(offset).LifeState.LifeBegin != Frame();
}

void GameplaySpeedBoostEntityBehavior::ApplySpeedBoost(int offset, Entity& entity) {
    const PlayerEntity* player = entity.AsPlayer();
    const bool slam = player && player->GetPlayerState(offset).SlamState.HasRecentlySlammed(Frame());
    GameplayEntityAnimationData& animation = *_gameplay.GetAnimation();
    if (player) animation.SpeedPadSlammed.Set(slam);
    animation.SpeedPadTriggered.Set(!slam);
    // The event goes out before the velocity is read, so effects that it cancels have ended by the
    // time the boost is worked out.
    entity.NotifyGameplayEvent(GetEventFlag(), offset);

    BodyState& body = *entity.GetState(offset).FindBodyState();
    body.Velocity = GetBoostedVelocity(body.Velocity, slam);
    if (player) TakeOverVelocity(player->GetPlayerState(offset));
}

// A slam takes the absolute boost on both axes.
Vector2D GameplaySpeedBoostEntityBehavior::GetBoostedVelocity(Vector2D velocity, bool slam) const {
    // A slam boost of zero counts as not set, and the normal boost takes its place. The force
    // types of the axes aren't asked.
    if (slam) return _data.speedBoostSlam.Magnitude() > 0 ? _data.speedBoostSlam : _data.speedBoost;
    const Vector2D added = GetWithAdditiveSpeedBoost(velocity);
    // Each axis chooses for itself. With an absolute X of 20, an additive Y of 8 and X within its
    // limits, (5, -3) becomes (20, 5).
    return {_data.SpeedPadForceTypeHorizontal == PadForce::Absolute ? _data.speedBoost.X : added.X,
            _data.SpeedPadForceTypeVertical == PadForce::Absolute ? _data.speedBoost.Y : added.Y};
}

// It never slows down what is beyond its limit already.
Vector2D GameplaySpeedBoostEntityBehavior::GetWithAdditiveSpeedBoost(Vector2D velocity) const {
    const Vector2D added = _data.speedPadBoostAdded;
    const Fixed min = _data.speedPadBoostMin.X;
    const Fixed max = _data.speedPadBoostMax.X;
    // The velocity then comes back whole, so Y gets nothing added either.
    if ((velocity.X > max && added.X > 0) || (velocity.X < min && added.X < 0)) return velocity;
    // X is held between the limits: with a maximum of 30, 25 + 10 gives 30, while a runner already
    // at 35 has left above with 35.
    return {FixedMath::Max(FixedMath::Min(velocity.X + added.X, max), min), velocity.Y + added.Y};
}

// For a few frames neither gravity nor the runner's own legs change what the pad has given.
void GameplaySpeedBoostEntityBehavior::TakeOverVelocity(PlayerState& state) const {
    // Needs the boosted velocity, so the caller writes it to the body first.
    state.GameplaySpeedBoostVector = state.BodyState.Velocity;
    state.GameplaySpeedBoostFrame = Frame();
    if (_data.TriggerHitAnimation)
        state.NonSerialized_TriggerHit(Vector2D::Normalize(state.BodyState.Velocity), Frame());
    // Even a duration of 0 freezes for one frame: in frame 100 it gives 101, and a duration of 10
    // gives 110.
    state.ControlState.FreezeVelocityUntilFrame =
        CapFrame(Frame() + std::max(_data.VelocityTakeOverDuration, 1), Frame());
    // The double jump comes back only if the pad has a duration of its own, not with the minimum
    // of one frame.
    if (_data.VelocityTakeOverDuration >= 1) state.JumpState.HasDoubleJumped = false;
}

GameplayEvents GameplaySpeedBoostEntityBehavior::GetEventFlag() const {
    switch (_data.Type) {
        case ChunkType::Jelly:
            return GameplayEvents::Jelly;
        case ChunkType::Mushroom:
            return GameplayEvents::Mushroom;
        case ChunkType::SpeedPad:
            return GameplayEvents::SpeedPad;
        default:
            // The event is still sent for other types, but with no flag set.
            return GameplayEvents::None;
    }
}

}  // namespace Vantrell::Qelm
