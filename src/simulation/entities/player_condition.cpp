// Whether a runner can be hit, blocks, or is under an effect, as attacks ask; and its ability's charge, which grows
// with what it blocks.
#include <algorithm>

#include "simulation/behaviors/player/life.h"
#include "simulation/config/avatar_config.h"
#include "simulation/config/effects/status_effect_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/entities/player_entity.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

bool PlayerEntity::IsInvulnerable(int offset) const {
    return IsInvulnerable(GetPlayerState(offset), _session.GetFrameCounter());
}

// Either source is enough: the state's own flag, or the window after a respawn. Shields are not
// asked here; CanBlock adds them.
bool PlayerEntity::IsInvulnerable(const PlayerState& state, int currentFrame) const {
    return state.InvulnerabilityState.Active || IsRespawnInvulnerable(state, currentFrame);
}

// LifeBegin has to be above 0, so a life that still has 0 there gets no window. The window takes
// in its first frame but not its end: with LifeBegin 400 and a time of 60, frames 400 to 459 are
// covered and 460 is not.
bool PlayerEntity::IsRespawnInvulnerable(const PlayerState& state, int currentFrame) const {
    const LifeState& life = state.LifeState;
    return !life.Died && life.LifeBegin > 0 &&
           currentFrame - life.LifeBegin < PlayerLifeEntityBehavior::InvulnerableTime(*AvatarConfig);
}

// ShieldFrame is the first frame without the shield: at 500, frame 499 is still shielded and 500
// is not.
bool PlayerEntity::IsShielded(const PlayerState& state, int currentFrame) {
    return currentFrame < state.DefenseState.ShieldFrame;
}

bool PlayerEntity::CanBeHit(int offset) const { return CanBeHit(GetPlayerState(offset), _session.GetFrameCounter()); }

// The InvulnerabilityState flag and the shield are left out on purpose of the result: such a
// runner can be hit, and it is TryBlock that turns the hit away. Only the respawn window rules the
// hit out here.
bool PlayerEntity::CanBeHit(const PlayerState& state, int currentFrame) const {
    return IsAlive(state) && !state.FinishedRace && !IsRespawnInvulnerable(state, currentFrame);
}

bool PlayerEntity::CanBlock(const PlayerState& state, int currentFrame) const {
    return IsInvulnerable(state, currentFrame) || IsShielded(state, currentFrame);
}

bool PlayerEntity::TryBlock(Entity& attacker, int offset) {
    return TryBlock(attacker, GetPlayerState(offset), _session.GetFrameCounter(), offset);
}

bool PlayerEntity::TryBlock(Entity& attacker, const PlayerState& state, int currentFrame, int offset) {
    if (!CanBlock(state, currentFrame)) return false;
    // A runner that blocks by invulnerability may have no shield powerup; then this part is
    // skipped and the block still counts in full below.
    if (PowerupEntity* shield = _session.GetPowerup(state.DefenseState.ShieldId)) {
        shield->OnBlock(offset, GetId());
        _session.AddFrameEvent_Block(*shield, attacker);
    }
    OnBlock(offset, attacker.GetId());
    NotifyGameplayEvent(GameplayEvents::OnBlock, offset, &attacker);
    return true;
}

bool PlayerEntity::HasStatusEffect(Effect type, int offset) const {
    return HasStatusEffect(type, GetPlayerState(offset));
}

// Being on the list is enough, even if the effect is still delayed or has expired;
// IsStatusEffectActive checks those. Ids without a config are passed over.
bool PlayerEntity::HasStatusEffect(Effect type, const PlayerState& state) const {
    return std::ranges::any_of(state.StatusEffectState.Ids, [&](int id) {
        const StatusEffectConfig* effect = _session.GetConfig().TryGetStatusEffect(id);
        return effect && effect->Type == type;
    });
}

bool PlayerEntity::IsStatusEffectActive(int statusEffectId, int offset) const {
    return IsStatusEffectActive(statusEffectId, GetPlayerState(offset));
}

bool PlayerEntity::IsStatusEffectActive(int statusEffectId, const PlayerState& state) const {
    const StatusEffectState& list = state.StatusEffectState;
    const size_t index = std::ranges::find(list.Ids, statusEffectId) - list.Ids.begin();
    // The three lists belong together by index. An id that is not found gives the size of Ids as
    // index, so this test catches it too, as well as a list that is too short: with three ids and
    // two expiry frames, index 2 gives false.
    if (index >= std::min({list.Ids.size(), list.CreationFrames.size(), list.ExpiryFrames.size()})) return false;
    const StatusEffectConfig* effect = _session.GetConfig().TryGetStatusEffect(statusEffectId);
    const int frame = _session.GetFrameCounter();
    return effect && !effect->IsDelayed(frame, list.CreationFrames[index]) &&
           !effect->HasExpired(frame, list.ExpiryFrames[index]);
}

// Charge holds the raw value of a fraction whose full mark is One. Only the room left is filled:
// at 0.9, an amount of 0.25 adds and returns 0.1.
Fixed PlayerEntity::AddCharge(PlayerState& state, Fixed amount) {
    int& charge = state.ChargeState.Charge;
    const Fixed added = std::min(amount, NOX::FixedMath::One - Fixed::FromRaw(charge));
    charge += static_cast<int>(added.raw);
    return added;
}

// Turns points into a share of the full charge: 20 points of a MaxCharge of 100, with an
// ActiveMultiplier of 1 and a catch-up factor of 1.5, ask for 0.3. The frame is noted even if the
// charge is full and nothing is added.
Fixed PlayerEntity::AddActiveCharge(int amount, int offset) {
    const AbilityChargeConfig& config = AvatarConfig->AbilityChargeConfig;
    const Fixed share = NOX::FixedMath::Create(amount, config.MaxCharge) * config.ActiveMultiplier;
    PlayerState& state = GetPlayerState(offset);
    state._lastActiveAbilityChargeFrame = _session.GetFrameCounter();
    const auto& catchUp = _session.GetConfig().CatchUpConfig.GetActiveThreshold(*this, _session, offset);
    return AddCharge(state, catchUp.ActiveAbilityCharge * share);
}

// The amount is already a share of the full charge, so neither MaxCharge nor ActiveMultiplier
// comes in, only the catch-up factor.
Fixed PlayerEntity::AddPassiveCharge(Fixed amount, int offset) {
    PlayerState& state = GetPlayerState(offset);
    state._lastPassiveAbilityChargeFrame = _session.GetFrameCounter();
    const auto& catchUp = _session.GetConfig().CatchUpConfig.GetActiveThreshold(*this, _session, offset);
    return AddCharge(state, amount * catchUp.PassiveAbilityCharge);
}

bool PlayerEntity::TryAddBlockedChargeId(int killerId, int offset) {
    IntList& ids = GetPlayerState(offset).ChargeState.BlockIds;
    if (std::ranges::find(ids, killerId) != ids.end()) return false;
    if (ids.size() < MaxBlockIds) {
        ids.push_back(killerId);
    } else {
        ids.front() = killerId;  // a longer list could not be sent
    }
    return true;
}

}  // namespace Vantrell::Qelm
