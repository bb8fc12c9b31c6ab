/*
 * Adds up what a runner did, from the events it hears and the state that other behaviours have
 * written, and works out the camera's trauma from the last shock. Hits and blocks pass through
 * CountedIds before they count, as one contact can be reported many times.
 */
#include "simulation/behaviors/player/observers.h"

#include <algorithm>

#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

namespace {

// A powerup with id 12 and parent 5 counts as 5; only one step up is taken.
int CreditedType(const PowerupConfig& config) { return config.ParentEntityId > 0 ? config.ParentEntityId : config.Id; }

int CreditedType(Entity* entity) {
    if (!entity) return EntityType::Unknown;
    const PowerupEntity* powerup = entity->AsPowerup();
    const PowerupConfig* config = powerup ? powerup->GetPowerupConfig() : nullptr;
    return config ? CreditedType(*config) : entity->GetEntityType();
}

}  // namespace

void PlayerStatTrackerBehavior::CountedIds::BeginOccasion(int occasion) {
    // Only the latest occasion is remembered: going back to an earlier one counts its ids afresh.
    if (occasion != _occasion) _ids.clear();
    _occasion = occasion;
}

bool PlayerStatTrackerBehavior::CountedIds::TryAdd(int id) {
    if (std::ranges::find(_ids, id) != _ids.end()) return false;
    _ids.push_back(id);
    return true;
}

PlayerStatTrackerBehavior::PlayerStatTrackerBehavior(PlayerEntity& player, QelmSession& session)
    : RunnerBehavior(player, session), _stats(session.GameStats.GetPlayerStats(player.PlayerIndex)) {}

void PlayerStatTrackerBehavior::FixedUpdate(int offset, bool) {
    const int frame = _session.GetFrameCounter();
    if (frame == 0) return;  // in a snapshot it stands for "never"
    const PlayerState& state = _player.GetPlayerState(offset);
    // A jump or slam matches only in its own frame, so this must run in that frame after the
    // behaviours that set these numbers.
    if (frame == state.JumpState.NormalJumpFrame) ++_stats.Jumps;
    if (frame == state.JumpState.DoubleJumpFrame) ++_stats.DoubleJumps;
    if (frame == state.SlamState.Frame) ++_stats.Slams;
}

void PlayerStatTrackerBehavior::OnUsePowerup(int, int id, PowerupIndex powerupIndex) {
    const int type = CreditedType(_session.GetEntity(id));
    ++_stats.ActionsUsed;
    ++_stats.ActionsUsedById[type];
    if (powerupIndex == PowerupIndex::Powerup) ++_stats.PowerupsUsed;
    // ActionsUsed counts any use, but an ability or special counts as such only if it is the
    // runner's own.
    if (powerupIndex == PowerupIndex::Ability && type == _player.GetAbilityId()) ++_stats.AbilitiesUsed;
    if (powerupIndex == PowerupIndex::Special && type == _player.GetSpecialId()) ++_stats.SpecialsUsed;
}

void PlayerStatTrackerBehavior::OnOwnerKilledPlayer(int, int killerId, PlayerEntity& otherPlayer) {
    if (&otherPlayer == &_player) return;
    ++_stats.Kills;
    ++_stats.KillsByAction[CreditedType(_session.GetEntity(killerId))];
}

void PlayerStatTrackerBehavior::OnBlock(int offset, int) {
    const DefenseState& defense = _player.GetPlayerState(offset).DefenseState;
    _blockedIds.BeginOccasion(defense.ShieldId);
    PowerupEntity* shield = _session.GetPowerup(defense.ShieldId);
    const Entity* blocked = _session.GetEntity(defense.BlockId);
    // TryAdd comes last, so that a block which doesn't count is not remembered.
    if (!shield || !blocked || blocked->GetOwner() == &_player || !_blockedIds.TryAdd(defense.BlockId)) return;
    ++_stats.Blocks;
    // Booked under the shield, not under what it stopped.
    ++_stats.BlocksByAction[CreditedType(shield)];
}

// The victim hears of a hit, and counts it for the one who hit.
void PlayerStatTrackerBehavior::OnHit(int, int hitterId, const PowerupConfig* hitBy) {
    const PlayerEntity* hitter = _session.GetPlayer(hitterId);
    if (!hitter || hitter == &_player || !hitBy) return;
    // Hits with type 3 by runners 1, 2 and 1 count as two. A hit with type 4 starts a new list,
    // after which type 3 by runner 1 counts again.
    _hitIds.BeginOccasion(hitBy->Id);
    if (!_hitIds.TryAdd(hitterId)) return;
    GameStatistics::PlayerStatistics& hitterStats = _session.GameStats.GetPlayerStats(hitter->PlayerIndex);
    ++hitterStats.Hits;
    ++hitterStats.HitsByAction[CreditedType(*hitBy)];
}

// A splat counts here, though OnOwnerKilledPlayer leaves out a runner that killed itself.
void PlayerStatTrackerBehavior::OnDeath(int, int, int, int) { ++_stats.Deaths; }

void CameraShakeEntityBehavior::PostFixedUpdate(int offset, bool) {
    CameraTraumaState& camera = _player.GetPlayerState(offset).CameraTrauma;
    const int frames = _session.GetFrameCounter() - camera.LastTraumatizedFrame;
    const Fixed fallingFor = QelmConfig::OneOverFrameLengthInMilliseconds * frames - _config.CameraTraumaFalloffDelay;
    // Starting from the trauma at the shock, not from the last frame's, gives the same result when
    // a frame is simulated again. With a trauma of 1 and a falloff of 0.5, a fallingFor of 0.4
    // leaves 0.8. During the delay fallingFor is negative, and without the Max trauma would grow.
    const Fixed decay = _config.CameraTraumaFalloff * NOX::FixedMath::Max(fallingFor, 0);
    camera.Trauma = NOX::FixedMath::Max(camera.TraumaAtTraumatizedFrame - decay, 0);
}

}  // namespace Vantrell::Qelm
