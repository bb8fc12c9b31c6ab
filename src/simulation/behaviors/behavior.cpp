/*
 * Finds the runner behind a powerup behaviour once, at construction, measures age from the
 * entity's creation frame, and respawns or kills an entity on the frame that its LifeState names.
 */
#include "simulation/behaviors/behavior.h"

#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

namespace {

PlayerEntity* FindOwningPlayer(Entity& entity) {
    if (PlayerEntity* player = entity.AsPlayer()) return player;
    // Ownership is followed one step only; an owner that isn't a runner gives null.
    Entity* owner = entity.GetOwner();
    return owner ? owner->AsPlayer() : nullptr;
}

}  // namespace

PowerupBehavior::PowerupBehavior(Entity& entity, QelmSession& session)
    : EntityBehavior(entity, session), _owningPlayer(FindOwningPlayer(entity)), _powerupEntity(entity.AsPowerup()) {}

int PowerupBehavior::GetFramesAlive() const { return _session.GetFrameCounter() - _entity.GetFrameCreated(); }

// A delay of 10 and a duration of 5 hold at ages 10 to 15, which is six frames.
bool PowerupBehavior::IsActive(int delay, int duration) const {
    const int adjusted = GetAdjustedFramesAlive(delay);
    return adjusted >= 0 && adjusted <= duration;
}

void LifeEntityBehavior::UpdateRespawn(const LifeState& lifeState, int offset) {
    // Equality holds in one frame only, so this has to be called in every frame. A LifeBegin of 0
    // means none is planned.
    if (lifeState.Died && lifeState.LifeBegin > 0 && lifeState.LifeBegin == _session.GetFrameCounter()) {
        _entity.Respawn(offset);
    }
}

void LifeEntityBehavior::UpdateLifetime(const LifeState& lifeState, int offset) {
    if (!lifeState.Died && lifeState.LifeEnd > 0 && lifeState.LifeEnd == _session.GetFrameCounter()) {
        _entity.Kill(offset, _entity.GetId(), _entity.GetEntityType(), 0);
    }
}

}  // namespace Vantrell::Qelm
