/*
 * Chooses targets, thins them out and kills them, with the id list in the powerup's snapshot as
 * the link between the behaviours. A choosing behaviour empties that list in PreFixedUpdate,
 * gathers touches in OnCollision and fills the list in FixedUpdate, so the calls must come in this
 * order. Cooldowns sit beside the list in the same TargetState, where TargetBehavior and
 * TargetCooldownBehavior work on the same entries. Touch lists are plain members and hold for one
 * frame only. The counted touch goes its own way, with a counter and a frame number in the
 * snapshot instead of targets.
 */
#include "simulation/behaviors/powerups/targeting.h"

#include <algorithm>

#include "simulation/behaviors/filters.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

using namespace NOX;
using namespace SimulationExtensions;
using Core::Log::Loggers;
using TargetEntityBehavior::AddTarget;
using Mode = TargetConfig::TargetingMode;

namespace {

// -1 when it isn't on cooldown.
int FindIgnored(const TargetState& state, int id) {
    // The index is also used for IgnoreFrames, which runs parallel to IgnoreIds. Use it before
    // either list changes.
    const auto found = std::ranges::find(state.IgnoreIds, id);
    return found == state.IgnoreIds.end() ? -1 : static_cast<int>(found - state.IgnoreIds.begin());
}

// Both killing behaviours come through here, so CanKillPlayer is asked before each kill. The
// respawn time is that of the powerup's configuration.
void TryKill(PowerupEntity& powerup, PlayerEntity& runner, int offset) {
    if (powerup.CanKillPlayer(offset, runner, true))
        runner.Kill(offset, powerup.GetId(), powerup.GetEntityType(), powerup.GetPowerupConfig()->RespawnTime);
}

}  // namespace

void TargetEntityBehavior::AddTarget(PowerupEntity& powerup, Entity& target, int offset) {
    powerup.GetPowerupState(offset).TargetState.Targets.push_back(target.GetId());
    if (PlayerEntity* runner = target.AsPlayer()) {
        const int now = powerup.GetSession().GetFrameCounter();
        // Written afresh at each choice, so a runner who is chosen frame after frame stays marked.
        runner->GetPlayerState(offset).TargetFrame = CapFrame(now + 3, now);
    }
}

// The span views the list in the snapshot and copies nothing, so don't hold on to it while targets
// are added or removed.
std::span<const int> TargetEntityBehavior::GetTargets(const Entity& entity, int offset) {
    const TargetState* state = entity.GetState(offset).FindTargetState();
    return state ? state->Targets : std::span<const int>();
}

void TouchList::Add(Entity* entity) {
    // An entity can report several contacts in a frame, through several colliders. Keeping it once
    // keeps it from being targeted twice.
    if (entity && std::ranges::find(_touched, entity) == _touched.end()) _touched.push_back(entity);
}

TargetBehavior::TargetBehavior(PowerupEntity& powerup, QelmSession& session, const TargetConfig& config)
    : PowerupRule(powerup, session, config) {
    // This only reports. Leader mode walks the runners by race position and never tries a powerup,
    // so the flag has no effect there.
    if (config.Mode == Mode::Leader && HasAny(config.Filter, EntityFilters::Powerups)) {
        Loggers::Engine.Error(
            "{0}.TargetConfig has Powerups selected for targeting, but this is deliberately not supported.\n'Leading' "
            "Powerups aren't a thing but we can chat about it if you feel otherwise. Until then, Powerups will remain "
            "ignored.",
            powerup.GetTypeName());
    }
}

void TargetBehavior::SetupBehavior(int offset) {
    if (_config.Mode == Mode::Touching && !_entity.GetBody()) {
        Loggers::Engine.Error("{0}.TargetConfig is set to target touching but does not have a Physics Body!",
                              Powerup().GetTypeName());
    } else if (_config.InitialOwnerCooldown >= 1) {
        // The owner goes on the same cooldown list as earlier targets, so CanTargetEntity turns
        // them away until ExpireCooldowns takes the entry out.
        State(offset).TargetState.IgnoreTarget(Owner().GetId(), _session.GetFrameCounter(),
                                               _config.InitialOwnerCooldown);
    }
}

void TargetBehavior::PreFixedUpdate(int offset, bool, Fixed, const QelmConfig&) {
    IntList& targets = TargetIds(offset);
    _touching.Clear();
    // Has to be read before the list is cleared below. 0 stands for no leader.
    _previousLeadingTarget = _config.Mode == Mode::Leader && !targets.empty() ? targets.front() : 0;
    targets.clear();
}

void TargetBehavior::OnCollision(int, NOXCollider& myCollider, NOXCollider& otherCollider, std::span<const Vector2D, 2>,
                                 int contactCount, Vector2D) {
    // A pair reported without contact points doesn't count as a touch.
    if (contactCount > 0 && ColliderIndexAttribute::Include(_config.ColliderIndices, myCollider))
        _touching.Add(otherCollider.CachedBody->GetEntity());
}

void TargetBehavior::FixedUpdate(int offset, bool) {
    // Outside the active time the list stays empty, because PreFixedUpdate has cleared it already.
    if (!IsActive(_config.Delay, _config.Duration)) return;
    if (!FreezePreviousLeadingTarget(offset)) {
        // Expiry comes before the choice, so a target can be chosen again in the very frame in
        // which its cooldown ends. The new cooldowns come last, since they are given to whatever
        // Target has just put in the list.
        ExpireCooldowns(offset);
        Target(offset);
        ApplyCooldowns(offset);
    }
    // Raised for a frozen leader too. A TargetCooldownBehavior that stands later in the type's
    // list can still remove targets for which this was raised.
    if (!TargetIds(offset).empty()) _entity.NotifyGameplayEvent(GameplayEvents::OnTarget, offset);
}

// A leader who has finished stays the target, so that the strike doesn't pass to the second.
bool TargetBehavior::FreezePreviousLeadingTarget(int offset) {
    const PlayerEntity* leader = _previousLeadingTarget != 0 ? _session.GetPlayer(_previousLeadingTarget) : nullptr;
    if (!leader || !leader->HasFinishedRace(offset)) return false;
    // Goes into the list directly and not through AddTarget, so the runner's TargetFrame isn't
    // renewed. Cooldowns, filters and the velocity threshold aren't asked either.
    TargetIds(offset).push_back(_previousLeadingTarget);
    return true;
}

void TargetBehavior::ExpireCooldowns(int offset) {
    TargetState& state = State(offset).TargetState;
    // From the back, so that taking out entry i leaves the lower indices, which are still to come,
    // as they were. The cast makes an empty list start at -1, which ends the loop at once.
    for (int i = static_cast<int>(state.IgnoreFrames.size()) - 1; i >= 0; --i) {
        if (_session.GetFrameCounter() >= state.IgnoreFrames[i]) state.UnignoreTarget(i);
    }
}

void TargetBehavior::Target(int offset) {
    // A powerup slower than the threshold chooses nobody, in whichever mode. Squares are compared:
    // velocity (3, 4) gives 25, which passes a threshold of 5 but not one of 6, whose square is
    // 36.
    if (Body(offset).Velocity.SqrMagnitude() < FixedMath::Sqr(_config.VelocityThreshold)) return;
    switch (_config.Mode) {
        case Mode::Global:
            return TargetAllValid(offset);
        case Mode::Raycast:
            return TargetInDirection(offset);
        case Mode::Leader:
            // The first runner who passes the filters is taken, not strictly the one in front. If
            // the leader is the owner and the filter excludes them, the next in the race gets it.
            for (PlayerEntity* runner : _session.GetPlayersByRacePosition(offset)) {
                if (TryTarget(runner, offset)) break;
            }
            return;
        case Mode::Touching:
            for (Entity* touched : _touching) TryTarget(touched, offset);
            return;
    }
    // Each known mode returns above, so only a value outside the enum gets here.
    Loggers::Engine.Error("Undefined Targeting Mode: {0}", _config.Mode);
}

void TargetBehavior::TargetAllValid(int offset) {
    for (PlayerEntity* runner : _session.GetAllPlayers()) TryTarget(runner, offset);
    if (!HasAny(_config.Filter, EntityFilters::Powerups)) return;
    // AsPowerup gives null for other entities, which TryTarget passes over.
    for (Entity* entity : _session.GetAllEntities()) TryTarget(entity->AsPowerup(), offset);
}

void TargetBehavior::TargetInDirection(int offset) {
    using enum TargetConfig::RaycastHitsHandling;
    const Vector2D origin = _entity.GetPosition(offset);
    const Vector2D end = origin + _config.Direction.Get(_entity, offset) * _config.Range;
    // The stop options rely on hits that come nearest first. Without StopOnTerrain the ray goes on
    // through the ground.
    for (const RayCastQuery* hit :
         _session.GetPhysicsInstance().RaycastAllBodies(origin, end, NOXLayer::TerrainHitMask, nullptr)) {
        if (hit->EntityHitType == EntityType::Terrain) {
            if (_config.HasOption(StopOnTerrain)) return;
        } else if (TryTarget(hit->Entity, offset) && _config.HasOption(StopAfterFirstTarget)) {
            // Only an accepted target stops the ray; one that is filtered out or on cooldown lets
            // it go on. TryTarget has to stand first in the condition, or nothing would be
            // targeted without StopAfterFirstTarget.
            return;
        }
    }
}

void TargetBehavior::ApplyCooldowns(int offset) {
    if (_config.TargetCooldown < 1) return;
    TargetState& state = State(offset).TargetState;
    // The index is unsigned, so it is tested before it is lowered: two targets give 1, then 0, and
    // an empty list gives none.
    for (size_t i = state.Targets.size(); i-- > 0;)
        state.IgnoreTarget(state.Targets[i], _session.GetFrameCounter(), _config.TargetCooldown);
}

bool TargetBehavior::TryTarget(Entity* entity, int offset) {
    if (!entity || !CanTargetEntity(*entity, offset)) return false;
    AddTarget(Powerup(), *entity, offset);
    return true;
}

bool TargetBehavior::CanTargetEntity(Entity& entity, int offset) const {
    // Cooldown and position count for runners and powerups alike; the filters after this differ by
    // kind.
    if (FindIgnored(State(offset).TargetState, entity.GetId()) >= 0 || IsTargetBehind(entity, offset)) return false;
    if (const PlayerEntity* runner = entity.AsPlayer()) {
        return Include(_config.Filter, Owner(), runner, _session) &&
               !HasAnyCondition(_config.IgnorePlayersWithConditions, *runner, _session.GetFrameCounter(), offset);
    }
    const PowerupEntity* powerup = entity.AsPowerup();
    if (!powerup || powerup == &_entity || !HasAny(_config.Filter, EntityFilters::Powerups)) return false;
    const PowerupConfig* config = powerup->GetPowerupConfig();
    // A powerup without a body isn't kinematic and can be a target.
    const bool isKinematic = powerup->GetBody() && powerup->GetBody()->Kinematic;
    return config && config->ConfigType == PowerupConfigType::PowerUp && !isKinematic;
}

bool TargetBehavior::IsTargetBehind(const Entity& entity, int offset) const {
    return _config.SupportsFilteringBehind() &&
           _config.IfTargetIsBehindOwner != TargetConfig::TargetBehindHandling::TargetAnyway &&
           entity.GetPosition(offset).X < Owner().GetPosition(offset).X - _config.BehindThreshold;
}

void TargetTouchingBehavior::PreFixedUpdate(int offset, bool, Fixed, const QelmConfig&) {
    TargetIds(offset).clear();
    _touching.Clear();
}

void TargetTouchingBehavior::OnCollision(int offset, NOXCollider& myCollider, NOXCollider& otherCollider,
                                         std::span<const Vector2D, 2>, int, Vector2D) {
    Entity* other = otherCollider.CachedBody->GetEntity();
    // All filtering happens at the contact, so invulnerability counts as it stands at that moment.
    // FixedUpdate then takes over the list without further questions.
    if (!ColliderIndexAttribute::Include(_config.ColliderIndices, myCollider)) return;
    if (!Include(_config.Filter, Owner(), other, _session)) return;
    const PlayerEntity* runner = other->AsPlayer();
    if (runner && _config.IgnoreInvulnerableTargets &&
        HasAnyCondition(PlayerConditions::Invulnerable, *runner, _session.GetFrameCounter(), offset))
        return;
    _touching.Add(other);
}

void TargetTouchingBehavior::FixedUpdate(int offset, bool) {
    if (GetAdjustedFramesAlive(_config.Delay) < 0) return;
    for (Entity* touched : _touching) AddTarget(Powerup(), *touched, offset);
}

void TargetCooldownBehavior::FixedUpdate(int offset, bool) {
    TargetState& state = State(offset).TargetState;
    const int now = _session.GetFrameCounter();
    // Backwards, because targets are erased on the way. Take a target whose IgnoreFrames entry is
    // 110: in frame 109 it is erased, in 110 it stays and the entry goes, in 111 it stays and gets
    // a new entry.
    for (size_t i = state.Targets.size(); i-- > 0;) {
        const int id = state.Targets[i];
        const int ignored = FindIgnored(state, id);
        // With an InitialOwnerCooldown of 5 the owner is erased up to the age of 5 frames. This
        // goes before the other cases, so it starts no cooldown for them.
        const bool isSparedOwner = id == Owner().GetId() && GetFramesAlive() <= _config.InitialOwnerCooldown;
        if (isSparedOwner || (ignored >= 0 && now < state.IgnoreFrames.at(ignored))) {
            state.Targets.erase(state.Targets.begin() + i);
        } else if (ignored >= 0) {
            state.UnignoreTarget(ignored);
        } else {
            state.IgnoreTarget(id, now, _config.Cooldown);
        }
    }
}

void KillTargetsBehavior::FixedUpdate(int offset, bool) {
    if (GetAdjustedFramesAlive(_config.Delay) < 0) return;
    for (int id : TargetIds(offset)) {
        // Targets that are powerups give no runner here and are left alone.
        if (PlayerEntity* runner = _session.GetPlayer(id)) TryKill(Powerup(), *runner, offset);
    }
}

// Counts from the frame number that OnCollision left behind, so it must run before this frame's
// contacts overwrite it. With the first touch in frame 100 the counter is 0 there, 1 in frame 101
// and 3 in 103. A frame without a touch brings it back to 0 two frames after the last one.
// NumFrames above the cap of 31 is never reached.
void KillPlayerOnCountedTouchEntityBehavior::PreFixedUpdate(int offset, bool, Fixed, const QelmConfig&) {
    constexpr int mostThatTravels = 31;  // an immortal runner can be touched for longer
    Powerup().Animation.WithinChompRange.Set(0);
    _touchedPlayers.Clear();
    PowerupState& state = State(offset);
    const bool wasTouched = state.Frame == _session.GetFrameCounter() - 1;
    state.Counter = wasTouched ? std::min(state.Counter + 1, mostThatTravels) : 0;
}

void KillPlayerOnCountedTouchEntityBehavior::OnCollision(int offset, NOXCollider& myCollider,
                                                         NOXCollider& otherCollider, std::span<const Vector2D, 2>,
                                                         int contactCount, Vector2D) {
    if (contactCount < 1 || _entity.IsDead(offset)) return;
    if (!ColliderIndexAttribute::Include(_config.ExclusiveColliderIndex, myCollider)) return;
    PlayerEntity* runner = otherCollider.CachedBody->GetPlayer();
    // A runner who can't be hit right now doesn't keep the count going. The count belongs to the
    // powerup, so runners who take turns do.
    if (!runner || runner == &Owner() || !runner->CanBeHit(offset) || runner->IsInvulnerable(offset)) return;
    _touchedPlayers.Add(runner);
    State(offset).Frame = _session.GetFrameCounter();
    Powerup().Animation.WithinChompRange.Set(1);
}

void KillPlayerOnCountedTouchEntityBehavior::FixedUpdate(int offset, bool) {
    // Equality, so below the cap a runner who survives isn't tried again until the count has
    // started over. With NumFrames at 3 and a first touch in frame 100, whoever touches in 103 is
    // killed; if nobody does, the list is empty and nothing happens.
    if (_entity.IsDead(offset) || State(offset).Counter != _config.NumFrames) return;
    for (Entity* touched : _touchedPlayers) TryKill(Powerup(), *touched->AsPlayer(), offset);
}

}  // namespace Vantrell::Qelm
