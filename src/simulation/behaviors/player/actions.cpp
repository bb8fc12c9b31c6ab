/*
 * Turns button releases into powerups in two steps, and fills the ability's charge.
 * HandlePlayerInput checks whether a slot may be used and notes a cast in the InventoryState;
 * FixedUpdate carries it out on the noted frame and then books the cost, such as charge or
 * cooldown. The powerup, ability and special slots share one set of cast fields and one lock, so a
 * single cast is pending at a time. The remaining methods pass the runner's events on to its
 * active powerups and add charge over time, for kills and for blocks.
 */
#include "simulation/behaviors/player/actions.h"

#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

using Core::Log::Loggers;

namespace {

// Charge is a plain int in the raw units of Fixed, so a full one equals the raw value of 1.
constexpr int FullCharge = NOX::FixedMath::One.raw;

// What a kill or a block with this entity is worth; nothing unless it is a powerup that gives charge.
std::optional<int> ChargeReward(const QelmSession& session, int entityId) {
    const PowerupEntity* powerup = session.GetPowerup(entityId);
    const PowerupConfig* config = powerup ? powerup->GetPowerupConfig() : nullptr;
    if (!config || !config->AbilityActiveChargeConfig) return std::nullopt;
    return config->AbilityActiveChargeConfig->Amount;
}

}  // namespace

// The lock's last frame already counts as free here: with a lock until 510, this holds from 510
// on.
bool PlayerCastBehavior::IsFreeToCast(const PlayerState& state) const {
    return PlayerEntity::IsAlive(state) &&
           _session.GetFrameCounter() >= state.InventoryState.PowerupUseLockedUntilFrame;
}

// Notes the slot, type and frame of the cast in the snapshot, where a rollback can find them
// again. An unknown type changes nothing. The lock ends on the cast frame itself: a CastTime of 10
// requested in frame 500 gives 510 for both, as long as CapFrame leaves the sum as it is.
void PlayerCastBehavior::RequestCast(PlayerState& state, int type) const {
    const PowerupConfig* config = _session.GetConfig().GetPowerup(type);
    if (!config) return;
    const int frame = _session.GetFrameCounter();
    InventoryState& inventory = state.InventoryState;
    inventory.PowerupCastIndex = static_cast<int>(_slot);
    inventory.PowerupCastType = type;
    inventory.PowerupCastFrame = CapFrame(frame + config->CastTime, frame);
    inventory.PowerupUseLockedUntilFrame = inventory.PowerupCastFrame;
}

bool PlayerCastBehavior::IsCastDue(const PlayerState& state) const {
    const InventoryState& inventory = state.InventoryState;
    const int frame = _session.GetFrameCounter();
    // The slot index must match because all three slots read the same fields; without it, each of
    // them would fire on this frame. The test for frame > 0 keeps a cast frame of 0 from matching
    // at the start.
    return frame > 0 && frame == inventory.PowerupCastFrame && inventory.PowerupCastIndex == static_cast<int>(_slot);
}

// Returns nothing, so the callers book the use whether or not a powerup came into being.
void PlayerCastBehavior::Cast(const PlayerState& state, int type, int offset, bool inRewind) {
    const PowerupConfig* config = _session.GetConfig().GetPowerup(type);
    if (!config) return;
    const int frame = _session.GetFrameCounter();
    const QelmInput* aim = _player.GetLastAimInput(offset);
    if (!aim) {
        Loggers::Engine.Error("Could not find aim input for {0}, PowerupCastFrame {1} offset {2}, rewind {3}", _player,
                              frame, offset, inRewind);
    }
    // Without an aim the cast still goes ahead, with an empty input for this frame.
    const QelmInput input = aim ? *aim : QelmInput::CreateEmptyInputWithFrame(static_cast<int16_t>(frame));
    const Vector2D position = PowerupEntity::GetPowerupSpawnPos(state, *config, input);

    // UseAction is announced before the powerup exists, while OnUsePowerup needs its id and so
    // follows the creation, and only if that succeeded.
    _player.NotifyGameplayEvent(GameplayEvents::UseAction, offset);
    const PowerupEntity* created = _session.CreatePowerup(offset, type, position, _player.GetId(), input);
    if (created) _player.OnUsePowerup(offset, created->GetId(), _slot);
}

void PlayerPowerupEntityBehavior::HandlePlayerInput(PlayerState& state, const QelmInput&, int offset, bool) {
    InventoryState& inventory = state.InventoryState;
    // Cleared before any test, so a use marked by FixedUpdate doesn't outlast the next handling of
    // input.
    inventory.LastUsePowerupFrame = 0;
    // In the frame of its cast the powerup is still held, and must not be cast a second time.
    const bool isUnlocked = _session.GetFrameCounter() > inventory.PowerupUseLockedUntilFrame;
    const bool holdsPowerup = inventory.PowerupID > EntityType::POWERUPS;
    // Both lock tests are needed: IsFreeToCast also asks whether the runner is alive but allows
    // frame 510 of a lock until 510, while isUnlocked waits for 511.
    if (holdsPowerup && isUnlocked && IsFreeToCast(state) && _player.Released(&QelmInput::Action, offset)) {
        RequestCast(state, inventory.PowerupID);
    }
}

void PlayerPowerupEntityBehavior::FixedUpdate(int offset, bool inRewind) {
    PlayerState& state = _player.GetPlayerState(offset);
    if (!IsCastDue(state)) return;
    // Casts the type noted at the request, not whatever the slot holds by now.
    Cast(state, state.InventoryState.PowerupCastType, offset, inRewind);
    state.InventoryState.LastUsePowerupFrame = _session.GetFrameCounter();  // at this the inventory empties its slot
    state._lastUsedPowerupId = state.InventoryState.PowerupID;
}

// A powerup that ends on the news leaves the list, and the one after it is passed over. The server does the same.
void PlayerPowerupEntityBehavior::TellActivePowerups(std::string_view occasion, int offset, auto tell) {
    const IntList& ids = _player.ActivePowerups(offset);
    // The list may shrink during a call, so the loop goes by index and reads the size anew. With
    // 4, 5, 6, if 4 leaves, 5 moves to index 0 and the next one told is 6.
    for (size_t i = 0; i < ids.size(); ++i) {
        if (Entity* powerup = _session.GetEntity(ids[i])) {
            tell(*powerup);
        } else {
            Loggers::Game.Error("{0} _createdPowerups missing {1} frame {2} offset {3}", occasion, ids[i],
                                _session.GetFrameCounter(), offset);
        }
    }
}

void PlayerPowerupEntityBehavior::OnDeath(int offset, int killerId, int killerType, int respawnTimeOverride) {
    TellActivePowerups("OnKilled", offset, [&](Entity& powerup) {
        powerup.OnOwnerKilled(offset, killerId, killerType, respawnTimeOverride);
    });
}

void PlayerPowerupEntityBehavior::OnUsePowerup(int offset, int id, PowerupIndex powerupIndex) {
    TellActivePowerups("OnUsePowerup", offset,
                       [&](Entity& powerup) { powerup.OnOwnerUsePowerup(offset, id, powerupIndex); });
}

void PlayerPowerupEntityBehavior::OnShieldEnded(int offset) {
    TellActivePowerups("OnShieldEnded", offset, [&](Entity& powerup) { powerup.ShieldEnded(offset); });
}

void PlayerAbilityEntityBehavior::HandlePlayerInput(PlayerState& state, const QelmInput&, int offset, bool) {
    // Charge is checked first, so a missing ability is logged only in frames in which the runner
    // could otherwise cast it.
    if (!IsFreeToCast(state) || state.ChargeState.Charge < FullCharge) return;
    if (_player.GetAbilityId() == 0) {
        Loggers::Game.Error("_config.Abilities[0] ABILITY FOR CHARACTER NOT ASSIGNED");
    } else if (_player.Released(&QelmInput::AbilityButton, offset)) {
        RequestCast(state, _player.GetAbilityId());
    }
}

void PlayerAbilityEntityBehavior::FixedUpdate(int offset, bool inRewind) {
    PlayerState& state = _player.GetPlayerState(offset);
    if (!IsCastDue(state)) return;
    Cast(state, _player.GetAbilityId(), offset, inRewind);
    state.InventoryState.LastUseAbilityFrame = _session.GetFrameCounter();
    state._triggerAbilityAnimation = true;
    // The charge is spent at the cast, not at the request. Subtracting instead of setting 0 keeps
    // any surplus.
    state.ChargeState.Charge -= FullCharge;
}

PlayerSpecialEntityBehavior::PlayerSpecialEntityBehavior(PlayerEntity& player, QelmSession& session)
    : PlayerCastBehavior(player, session, PowerupIndex::Special) {
    const PowerupConfig* special = player.GetSpecialConfig();
    // Without a special or its cooldown settings, _cooldown keeps its initial value.
    if (special && special->SpecialCooldownConfig) _cooldown = *special->SpecialCooldownConfig;
}

void PlayerSpecialEntityBehavior::SetupBehavior(int offset) {
    // The first cooldown counts from the end of the countdown. A countdown of 180 and a
    // StartingCooldown of 300 give 480, if CapFrame leaves it so, and the special is ready from
    // 481 because the input test is strict.
    _player.GetPlayerState(offset).SpecialState.EndCooldownFrame =
        CapFrame(_session.GetCountdownFrames() + _cooldown.StartingCooldown, _session.GetFrameCounter());
}

void PlayerSpecialEntityBehavior::HandlePlayerInput(PlayerState& state, const QelmInput&, int offset, bool) {
    const bool hasCooledDown = _session.GetFrameCounter() > state.SpecialState.EndCooldownFrame;
    if (hasCooledDown && IsFreeToCast(state) && _player.Released(&QelmInput::SpecialButton, offset)) {
        RequestCast(state, _player.GetSpecialId());
    }
}

void PlayerSpecialEntityBehavior::FixedUpdate(int offset, bool inRewind) {
    PlayerState& state = _player.GetPlayerState(offset);
    if (!IsCastDue(state)) return;
    Cast(state, _player.GetSpecialId(), offset, inRewind);
    const int frame = _session.GetFrameCounter();
    state.InventoryState.LastUseSpecialFrame = frame;
    state._triggerSpecialAnimation = true;
    // The cooldown runs from the cast, not from the request. Until then the shared lock holds back
    // a second request.
    state.SpecialState.EndCooldownFrame = CapFrame(frame + _cooldown.Cooldown, frame);
}

void PlayerAbilityPassiveChargeBehavior::FixedUpdate(int offset, bool) {
    // Passive charge begins with the frame on which the countdown ends.
    if (_session.GetFrameCounter() < _session.GetCountdownFrames()) return;
    _player.AddPassiveCharge(_config.PassiveChargeRate, offset);
}

void PlayerAbilityActiveChargeBehavior::OnOwnerKilledPlayer(int offset, int killerId, PlayerEntity& otherPlayer) {
    // The killer is looked up as a powerup, so a kill under any other entity's id earns nothing.
    // Killing oneself earns nothing either.
    const std::optional<int> reward = ChargeReward(_session, killerId);
    if (reward && &otherPlayer != &_player) _player.AddActiveCharge(*reward, offset);
}

void PlayerAbilityActiveChargeBehavior::OnBlock(int offset, int sourceId) {
    // The shield that blocked sets the reward, not what was blocked.
    const std::optional<int> reward = ChargeReward(_session, _player.GetPlayerState(offset).DefenseState.ShieldId);
    // TryAddBlockedChargeId comes last, so a source is offered to it only when it is a powerup and
    // there is a reward to give. If it refuses, no charge is added.
    if (reward && _session.GetPowerup(sourceId) && _player.TryAddBlockedChargeId(sourceId, offset)) {
        _player.AddActiveCharge(*reward, offset);
    }
}

}  // namespace Vantrell::Qelm
