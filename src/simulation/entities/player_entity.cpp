#include "simulation/entities/player_entity.h"

#include <algorithm>

#include "simulation/behaviors/ai/rubber_band.h"
#include "simulation/behaviors/player/life.h"
#include "simulation/behaviors/player/player_behaviors.h"
#include "simulation/config/avatar_config.h"
#include "simulation/config/effects/status_effect_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/entities/bot_entity.h"
#include "simulation/session/qelm_session.h"
#include "simulation/session/replay.h"

namespace Vantrell::Qelm {

using Core::Log::Loggers;

namespace {

constexpr Fixed BrakeFriction = NOX::FixedMath::Half;
constexpr int CapsuleCircleSteps = 8;

uint32_t FoldTo32Bits(Fixed value) { return static_cast<uint32_t>(value.raw ^ value.raw >> 32); }

}  // namespace

PlayerEntity::PlayerEntity(QelmSession& session, int id, int frameCreated)
    : Entity(session, EntityType::Player, id, frameCreated),
      _mods(session, session, session, session, session, session, session),
      // A cast that is computed again looks back further than the rollback.
      _inputRingBuffer(session.UseRingBuffer() ? 2 * RingBufferSize : RingBufferSize) {
    while (_inputRingBuffer.GetSize() < _inputRingBuffer.GetCapacity()) _inputRingBuffer.Put({});
    _queuedInputs.reserve(RingBufferSize);
}

PlayerEntity::~PlayerEntity() = default;

std::string PlayerEntity::ToString() const {
    return Format("Player[{0}]({1})", GetId(), AvatarConfig ? AvatarConfig->name : std::string());
}

void PlayerEntity::SetupEntity(int /*offset*/, Vector2D position) {
    CreatePlayerBody(position);
    ChooseAnimal();
    if (Outfit.powerupLoadout.empty()) Outfit.SetDefaultPowerups();
    AddPlayerBehaviors(*this, _session);
}

void PlayerEntity::CreatePlayerBody(Vector2D position) {
    static const std::vector<Vector2D> capsule =
        NOX::CreateSquashedCapsulePoints(Height, Radius, CapsuleCircleSteps, CapsuleSquashFactor, CapsuleCenter);
    _body = &CreateBody();
    MainCollider =
        &_body->AddCollider(std::make_unique<NOX::NOXPolygonCollider>(_body, false, Layer, LayerMask, capsule));
    _body->SetPosition(position);
    _body->AttachPlayer(this);
    _body->SetStaticFriction(Friction);
    _body->SetDynamicFriction(0);
    _body->SetGravityScale(GravityScale);
    _body->SetRestitution(0);
    _body->SetMass(Mass);
    _session.GetPhysicsInstance().AddPendingBody(_body);
}

void PlayerEntity::ChooseAnimal() {
    const QelmConfig& config = _session.GetConfig();
    AvatarConfig = config.TryGetAvatarConfig(_session.Onboarding ? DefaultAnimalId : Outfit.Animal());
    if (AvatarConfig) return;
    Loggers::Game.Error("Unknown animal {0}, using {1} instead", Outfit.Animal(), DefaultAnimalId);
    AvatarConfig = &config.GetAvatar(DefaultAnimalId);
}

void PlayerEntity::AddBotBehavioursMutatingState(BotDifficultySetting difficulty) {
    _botDifficulty = difficulty;
    if (!_session.Onboarding) AddBehavior(std::make_unique<RubberBandEntityBehavior>(*this, _session, difficulty));
}

void PlayerEntity::EachMod(void (Mod::*hook)(int), int offset) {
    std::apply([&](auto&... mods) { ((mods.*hook)(offset), ...); }, _mods);
}

void PlayerEntity::PreFixedUpdate(int offset, bool inRewind, Fixed physicsStep, const QelmConfig& config) {
    EachMod(&Mod::PreFixedUpdate, offset);
    Entity::PreFixedUpdate(offset, inRewind, physicsStep, config);
    if (IsBot) {
        const int dueFrame = _session.GetFrameCounter() + BotEntity::InputDelayBots;
        DeferredInput = QelmInput::CreateEmptyInputWithFrame(static_cast<int16_t>(dueFrame));
    }
}

void PlayerEntity::FixedUpdate(int offset, bool inRewind) {
    const int frame = _session.GetFrameCounter();
    if (!inRewind) UpdateLatestInput(frame);
    HandleInput(offset, inRewind);
    if (frame + CreatePassivesBeforeRaceStartFrames == _session.GetCountdownFrames() + 1)
        CreatePassiveAbilities(offset);
    Entity::FixedUpdate(offset, inRewind);
}

void PlayerEntity::CreatePassiveAbilities(int offset) {
    if (GetPassive() == 0 || _session.Onboarding) return;
    PowerupEntity* created =
        _session.CreatePowerup(offset, GetPassive(), _body->GetPosition(), GetId(), QelmInput::NoInput);
    if (auto* passive = dynamic_cast<PassiveEntity*>(created)) OnCreatePassiveEntity(offset, *passive);
}

void PlayerEntity::PostFixedUpdate(int offset, bool inRewind) {
    Entity::PostFixedUpdate(offset, inRewind);
    EachMod(&Mod::PostFixedUpdate, offset);
}

void PlayerEntity::GatherStates(int offset) {
    BodyState& body = GetPlayerState(offset).BodyState;
    body.Position = _body->GetPosition();
    body.Velocity = _body->GetVelocity();
}

void PlayerEntity::ApplyStates(int offset) {
    PlayerState& state = GetPlayerState(offset);
    state._frictionMultiplier = GetMod<FrictionMod>().Multiplier;
    ApplyToBody(state, _session.GetFrameCounter());
}

void PlayerEntity::ApplyToBody(PlayerState& state, int frame) {
    BodyState& body = state.BodyState;
    if (PlayerControlState::InWindow(state.ControlState.StopUntilFrame, frame)) body.Velocity = {};
    const bool brakes = PlayerControlState::InWindow(state.ControlState.BrakeUntilFrame, frame);
    _body->SetStaticFriction((brakes ? BrakeFriction : Friction) * state._frictionMultiplier);
    _body->SetGravityScale(body.GetGravityMultiplier() * GravityScale);
    _body->SetPosition(body.Position);
    _body->SetVelocity(body.Velocity);
    _body->SetAngularVelocity(Fixed::FromRaw(body.AngularVelocity));
    body.PreviousVelocity = body.Velocity;
}

void PlayerEntity::Rewind(int frameBeforeRewind, int framesBack) {
    Entity::Rewind(frameBeforeRewind, framesBack);
    const int lastKeptFrame = frameBeforeRewind - framesBack - 1;
    _handledInputFrame = lastKeptFrame;
    ApplyToBody(GetPlayerState(framesBack), lastKeptFrame);
    // The snapshot from before the first frame has no gravity yet; the new body had.
    if (lastKeptFrame < GetFrameCreated()) _body->SetGravityScale(GravityScale);
}

int PlayerEntity::GetHashCode(int offset) const {
    const PlayerState& state = GetPlayerState(offset);
    const BodyState& body = state.BodyState;
    uint32_t hash = 23;
    for (const Fixed value : {body.Position.X, body.Position.Y, body.Velocity.X, body.Velocity.Y}) {
        hash = hash * 31 + FoldTo32Bits(value);
    }
    return static_cast<int>(hash * 31 + static_cast<uint32_t>(state.RacePosition));
}

Vector2D PlayerEntity::GetVelocity(int /*offset*/) const { return _body ? _body->GetVelocity() : Vector2D(); }

void PlayerEntity::ForceSetPosition(int offset, Vector2D position) {
    GetPlayerState(offset).BodyState.Position = position;
    EachBehavior(&Behavior::OnForceSetPosition, offset, position);
}

void PlayerEntity::SetGameplayBehaviorId(int offset, int gameplayId) {
    ApplyGameplayState(GetPlayerState(offset).UsingState, gameplayId);
}

int PlayerEntity::GetAbilityId() const { return AvatarConfig->ArsenalConfig.Ability; }
int PlayerEntity::GetPassive() const { return AvatarConfig->ArsenalConfig.Passive; }
const PowerupConfig* PlayerEntity::GetAbilityConfig() const { return _session.GetConfig().GetPowerup(GetAbilityId()); }
const PowerupConfig* PlayerEntity::GetSpecialConfig() const { return _session.GetConfig().GetPowerup(GetSpecialId()); }

void PlayerEntity::EachPassive(int offset, auto tell) {
    const IntList& ids = PassivePowerups(offset);
    for (size_t i = 0; i < ids.size(); ++i) {
        if (PowerupEntity* passive = _session.GetPowerup(ids[i])) tell(*passive);
    }
}

bool PlayerEntity::AddInventory(int offset, int sourceId, int specific) {
    for (const auto& behavior : Behaviors) {
        if (!behavior->OnAddInventory(offset, sourceId, specific)) return false;
    }
    const int powerupId = GetPlayerState(offset).InventoryState.PowerupID;
    EachPassive(offset, [&](PowerupEntity& passive) { passive.OnOwnerGetPowerup(offset, powerupId); });
    NotifyGameplayEvent(GameplayEvents::Pickup, offset, powerupId);
    return true;
}

void PlayerEntity::Respawn(int offset) {
    Entity::Respawn(offset);
    EachPassive(offset, [&](PowerupEntity& passive) { passive.OnOwnerRespawn(offset); });
    NotifyGameplayEvent(GameplayEvents::Respawn, offset);
}

void PlayerEntity::OnKillPlayer(int offset, int killerId, PlayerEntity& otherPlayer) {
    Entity::OnKillPlayer(offset, killerId, otherPlayer);
    EachPassive(offset, [&](PowerupEntity& passive) { passive.OnOwnerKilledPlayer(offset, killerId, otherPlayer); });
    NotifyGameplayEvent(GameplayEvents::OnKill, offset, &otherPlayer);
}

void PlayerEntity::OnCreatePassiveEntity(int offset, PassiveEntity& passive) {
    Entity::OnCreatePassiveEntity(offset, passive);
    PassivePowerups(offset).push_back(passive.GetId());
}

void PlayerEntity::NotifyGameplayEvent(GameplayEvents events, int offset, const EventParameter& parameter) {
    Entity::NotifyGameplayEvent(events, offset, parameter);
    const PlayerState& state = GetPlayerState(offset);
    for (const IntList* ids : {&state.ActivePowerups, &state.PassivePowerups}) {
        for (size_t i = ids->size(); i-- > 0;) {
            if (i >= ids->size()) continue;  // the event has ended several powerups
            PowerupEntity* powerup = _session.GetPowerup((*ids)[i]);
            if (powerup) powerup->OnOwnerGameplayEvent(events, offset, parameter);
        }
    }
}

void PlayerEntity::OnUsePowerup(int offset, int id, PowerupIndex powerupIndex) {
    EachBehavior(&Behavior::OnUsePowerup, offset, id, powerupIndex);
}

void PlayerEntity::OnFinishedRace(int offset, int racePosition) {
    const IntList ids = ActivePowerups(offset);  // a powerup that ends here takes itself off the list
    for (const int id : ids) {
        if (PowerupEntity* powerup = _session.GetPowerup(id)) {
            powerup->OnOwnerFinished(offset, racePosition);
            powerup->NotifyGameplayEvent(GameplayEvents::Finish, offset);
        } else {
            Loggers::Game.Error("Could not find powerupId {0} to OnFinishedRace", id);
        }
    }
    NotifyGameplayEvent(GameplayEvents::Finish, offset);
}

bool PlayerEntity::IsInvulnerable(int offset) const {
    return IsInvulnerable(GetPlayerState(offset), _session.GetFrameCounter());
}

bool PlayerEntity::IsInvulnerable(const PlayerState& state, int currentFrame) const {
    return state.InvulnerabilityState.Active || IsRespawnInvulnerable(state, currentFrame);
}

bool PlayerEntity::IsRespawnInvulnerable(const PlayerState& state, int currentFrame) const {
    const LifeState& life = state.LifeState;
    return !life.Died && life.LifeBegin > 0 &&
           currentFrame - life.LifeBegin < PlayerLifeEntityBehavior::InvulnerableTime(*AvatarConfig);
}

bool PlayerEntity::IsShielded(const PlayerState& state, int currentFrame) {
    return currentFrame < state.DefenseState.ShieldFrame;
}

bool PlayerEntity::CanBeHit(int offset) const { return CanBeHit(GetPlayerState(offset), _session.GetFrameCounter()); }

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
    if (index >= std::min({list.Ids.size(), list.CreationFrames.size(), list.ExpiryFrames.size()})) return false;
    const StatusEffectConfig* effect = _session.GetConfig().TryGetStatusEffect(statusEffectId);
    const int frame = _session.GetFrameCounter();
    return effect && !effect->IsDelayed(frame, list.CreationFrames[index]) &&
           !effect->HasExpired(frame, list.ExpiryFrames[index]);
}

Fixed PlayerEntity::AddCharge(PlayerState& state, Fixed amount) {
    int& charge = state.ChargeState.Charge;
    const Fixed added = std::min(amount, NOX::FixedMath::One - Fixed::FromRaw(charge));
    charge += static_cast<int>(added.raw);
    return added;
}

Fixed PlayerEntity::AddActiveCharge(int amount, int offset) {
    const AbilityChargeConfig& config = AvatarConfig->AbilityChargeConfig;
    const Fixed share = NOX::FixedMath::Create(amount, config.MaxCharge) * config.ActiveMultiplier;
    PlayerState& state = GetPlayerState(offset);
    state._lastActiveAbilityChargeFrame = _session.GetFrameCounter();
    const auto& catchUp = _session.GetConfig().CatchUpConfig.GetActiveThreshold(*this, _session, offset);
    return AddCharge(state, catchUp.ActiveAbilityCharge * share);
}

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

int PlayerEntity::CompareTo(int offset, const PlayerEntity& a, const PlayerEntity& b) {
    const int ahead = NOX::FixedMath::Sign(b.GetPosition(offset).X - a.GetPosition(offset).X);
    return ahead != 0 ? ahead : b.GetId() - a.GetId();
}

void PlayerEntity::RecordInput() { _inputLog = std::make_unique<QelmInputLog>(); }

QelmReplayPlayerInfo PlayerEntity::CreateInfo() const {
    QelmReplayPlayerInfo info;
    if (!PlayerId.empty()) info.PlayerId = PlayerId;
    info.Outfit = Outfit;
    info.BotDifficultySetting = _botDifficulty;  // of the server's bots too: their rubber band depends on it
    return info;
}

}  // namespace Vantrell::Qelm
