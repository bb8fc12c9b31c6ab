/*
 * Kills what the touch callbacks have noted, either throughout an active window or at the moment a
 * crusher arrives. Runners are also moved to the respawn point, while other victims are just
 * killed.
 */
#include "simulation/behaviors/track/hazards.h"

#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

void GameplayKillEntityBehavior::OnTouch(Entity& other, const NOX::NOXCollider&, int offset) {
    // The window is tested here alone; FixedUpdate kills whatever was noted.
    if (IsInActiveWindow(offset)) NoteTouch(other);
}

void GameplayKillEntityBehavior::FixedUpdate(int offset, bool /*inRewind*/) {
    for (Entity* victim : _touched) {
        victim->Kill(offset, _gameplay.GetId(), _gameplay.GetEntityType(), 0);
        if (victim->AsPlayer()) victim->ForceSetPosition(offset, _data.respawn);
    }
}

void GameplayCrushEntityBehavior::SetupBehavior(int /*offset*/) {
    _crusher = _session.GetGameplayEntityByGameplayObjectId(_data.CrusherGameplayObjectId);
}

void GameplayCrushEntityBehavior::FixedUpdate(int offset, bool /*inRewind*/) {
    if (!_crusher) return;
    GameplayState& state = _gameplay.GetGameplayState(offset);
    const bool wasOverlapping = state.CrusherOverlap;
    state.CrusherOverlap = NOX::NOXBody::BoundingBoxOverlap(*_crusher->GetBody(), *_gameplay.GetBody());
    // Goes on only when the overlap changes from false to true. The flag lives in the snapshot, so
    // a crusher that stays inside doesn't kill again, even after a rewind.
    if (wasOverlapping || !state.CrusherOverlap) return;
    for (size_t i = _touched.size(); i-- > 0;) Crush(*_touched[i], offset);
}

void GameplayCrushEntityBehavior::Crush(Entity& victim, int offset) {
    victim.Kill(offset, _gameplay.GetId(), _gameplay.GetEntityType(), _data.TimeToRespawn);
    if (PlayerEntity* player = victim.AsPlayer()) {
        player->GetPlayerState(offset).LifeState.Splat = true;
        player->ForceSetPosition(offset, _data.respawn);
    }
}

}  // namespace Vantrell::Qelm
