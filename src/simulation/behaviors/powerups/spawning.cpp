/*
 * Lets a powerup create further powerups, set itself moving or hand its owner an item. Each
 * behaviour waits for its own condition, which is an age in frames, a list of targets or an event,
 * and then acts on the snapshot at `offset`. The spawning ones all end in Spawn, which adds the
 * configured offset to the position of the entity they pass. The throw reads the owner's velocity
 * and writes the powerup's own.
 */
#include "simulation/behaviors/powerups/spawning.h"

#include "simulation/behaviors/event_match.h"
#include "simulation/behaviors/powerups/aim.h"
#include "simulation/input/aim.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

namespace {

// What the configuration names, beside the entity `at`.
void Spawn(const auto& config, const PlayerEntity& owner, const Entity& at, int offset) {
    owner.GetSession().CreatePowerup(offset, config.EntityType, at.GetPosition(offset) + config.Offset, owner.GetId(),
                                     QelmInput::NoInput);
}

}  // namespace

void SpawnActionOnTargetBehavior::FixedUpdate(int offset, bool) {
    using Position = SpawnActionOnTargetConfig::SpawnPosition;
    for (int id : TargetIds(offset)) {
        // The powerup itself unless the configuration says otherwise. The loop runs per target
        // even then, so three targets with Position::Owner give three powerups at the owner's
        // place. A target id that finds no entity spawns nothing.
        const Entity* at = &_entity;
        if (_config.Position == Position::Owner) at = &Owner();
        if (_config.Position == Position::Target) at = _session.GetEntity(id);
        if (at) Spawn(_config, Owner(), *at, offset);
    }
}

void SpawnEntityAfterFramesBehavior::FixedUpdate(int offset, bool) {
    if (GetFramesAlive() == _config.Frames) Spawn(_config, Owner(), _entity, offset);
}

void SpawnEntityOnGameplayEventBehavior::OnGameplayEvent(GameplayEvents events, int offset,
                                                         const EventParameter& parameter) {
    if (HasAll(_config.Events, events) && PassesHitFilter(_config.HitFilter, events, parameter))
        Spawn(_config, Owner(), _entity, offset);
}

void SpawnEntityOnOwnerGameplayEventBehavior::OnOwnerGameplayEvent(GameplayEvents events, int offset,
                                                                   const EventParameter& parameter) {
    if (EventMatches(_config.Events, _config.Contacts, events, parameter) &&
        PassesHitFilter(_config.HitFilter, events, parameter))
        Spawn(_config, Owner(), _entity, offset);
}

void SpawnEntityOnOwnerSlammedBehavior::OnOwnerGameplayEvent(GameplayEvents events, int offset, const EventParameter&) {
    if (HasAny(events, GameplayEvents::Slammed)) Spawn(_config, Owner(), Owner(), offset);
}

void ThrowBehavior::FixedUpdate(int offset, bool) {
    if (GetFramesAlive() != 1) return;
    const Vector2D ownerVelocity = Owner().GetPlayerState(offset).BodyState.Velocity;
    // An auto-aim configuration counts as aim even without input. Without any aim only Drop takes
    // over the owner's velocity; other handling still throws, along the constrained direction.
    const bool hasAim = Settings().AutoAimConfig || (Settings().CanAim() && Powerup().GetInput().HasAim);
    const bool isDropped = !hasAim && _config.OnNoAim == ThrowConfig::NoAimHandling::Drop;
    Body(offset).Velocity = isDropped ? ownerVelocity : GetThrowVelocity(GetThrowDirection(offset), ownerVelocity);
}

Vector2D ThrowBehavior::GetThrowDirection(int offset) const {
    const QelmInput& input = Powerup().GetInput();
    // The player's own aim goes before the auto-aim, whose angle is read from the body state.
    if (Settings().AutoAimConfig && !input.HasAim) return SimulationExtensions::ToAimDirection(Body(offset).AutoAim);
    return SimulationExtensions::GetConstrainedAimDirection(input, _entity, Settings(), offset);
}

// Against or across the owner's motion, or from rest, the throw has just AbsoluteForce. Otherwise
// the owner's velocity is added, if the sum is fast enough. With forces 20 absolute and 10
// additive and direction (1, 0), an owner at (15, 0) gives (25, 0); one at (5, 0) would give only
// 15, so the result is (20, 0).
Vector2D ThrowBehavior::GetThrowVelocity(Vector2D direction, Vector2D ownerVelocity) const {
    if (direction.Dot(ownerVelocity) <= 0) return direction * _config.AbsoluteForce;
    const Vector2D carried = ownerVelocity + direction * _config.AdditiveForce;
    if (carried.SqrMagnitude() >= NOX::FixedMath::Sqr(_config.AbsoluteForce)) return carried;
    return direction * NOX::FixedMath::Max(_config.AbsoluteForce, _config.AdditiveForce);
}

void GiveOwnerInventoryOnSpawnBehavior::FixedUpdate(int offset, bool) {
    if (!IsFirstFrame(_config.Delay)) return;
    const bool isSpecific = _config.Source == GiveOwnerInventoryOnSpawnConfig::Mode::Specific;
    const int type =
        isSpecific ? _config.EntityId : Owner().Outfit.powerupLoadout.GetSelectedPowerupForCategory(_config.Category);
    // Both bounds are exclusive; a type outside them gives the owner nothing.
    if (type > EntityType::POWERUPS && type < EntityType::LAST_POWERUP)
        Owner().AddInventory(offset, _entity.GetId(), type);
}

}  // namespace Vantrell::Qelm
