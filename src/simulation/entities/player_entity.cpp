/*
 * Builds a runner's body, animal and behaviours, takes it through each frame and passes on what
 * happens to it. SetupEntity has to come before the frame passes, which use the body and the
 * animal's config. In a frame the mods get their hook first in PreFixedUpdate and last in
 * PostFixedUpdate, around the base class's passes. The snapshot at an offset is the shared state:
 * GatherStates copies the body's motion into it, while ApplyStates and Rewind write it back to the
 * body. Events go to the base class first and then to the powerups whose ids the snapshot lists.
 */
#include "simulation/entities/player_entity.h"

#include "simulation/behaviors/ai/rubber_band.h"
#include "simulation/behaviors/player/player_behaviors.h"
#include "simulation/config/avatar_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/entities/bot_entity.h"
#include "simulation/session/qelm_session.h"
#include "simulation/session/replay.h"

namespace Vantrell::Qelm {

using Core::Log::Loggers;

namespace {

constexpr Fixed BrakeFriction = NOX::FixedMath::Half;
constexpr int CapsuleCircleSteps = 8;

}  // namespace

// Each of the seven mods takes the session. The input history is filled to its capacity with empty
// inputs, so looking back in the first frames finds an entry.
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

// Outfit is read here for the animal and the powerups. Behaviours are added last, when the body,
// AvatarConfig and a filled loadout exist.
void PlayerEntity::SetupEntity(int /*offset*/, Vector2D position) {
    CreatePlayerBody(position);
    ChooseAnimal();
    if (Outfit.powerupLoadout.empty()) Outfit.SetDefaultPowerups();
    AddPlayerBehaviors(*this, _session);
}

void PlayerEntity::CreatePlayerBody(Vector2D position) {
    // Static, as the shape depends on constants alone: it is computed once and serves every
    // runner.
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

// Leaves AvatarConfig set in either case, which GetAbilityId and GetPassive rely on, as they read
// it without a check.
void PlayerEntity::ChooseAnimal() {
    const QelmConfig& config = _session.GetConfig();
    AvatarConfig = config.TryGetAvatarConfig(_session.Onboarding ? DefaultAnimalId : Outfit.Animal());
    if (AvatarConfig) return;
    Loggers::Game.Error("Unknown animal {0}, using {1} instead", Outfit.Animal(), DefaultAnimalId);
    AvatarConfig = &config.GetAvatar(DefaultAnimalId);
}

void PlayerEntity::AddBotBehavioursMutatingState(BotDifficultySetting difficulty) {
    // Kept in onboarding too, where no rubber band is added, because CreateInfo hands it on to the
    // replay.
    _botDifficulty = difficulty;
    if (!_session.Onboarding) AddBehavior(std::make_unique<RubberBandEntityBehavior>(*this, _session, difficulty));
}

// The hook is a pointer to a virtual method, so each mod runs its own override where it has one.
void PlayerEntity::EachMod(void (Mod::*hook)(int), int offset) {
    std::apply([&](auto&... mods) { ((mods.*hook)(offset), ...); }, _mods);
}

void PlayerEntity::PreFixedUpdate(int offset, bool inRewind, Fixed physicsStep, const QelmConfig& config) {
    // Has to come before the base pass: a later reset would wipe out whatever that pass multiplies
    // into the mods.
    EachMod(&Mod::PreFixedUpdate, offset);
    Entity::PreFixedUpdate(offset, inRewind, physicsStep, config);
    if (IsBot) {
        // The bot's input is stamped for a later frame: with a delay of 2, frame 400 fills in the
        // input of 402.
        const int dueFrame = _session.GetFrameCounter() + BotEntity::InputDelayBots;
        DeferredInput = QelmInput::CreateEmptyInputWithFrame(static_cast<int16_t>(dueFrame));
    }
}

void PlayerEntity::FixedUpdate(int offset, bool inRewind) {
    const int frame = _session.GetFrameCounter();
    if (!inRewind) UpdateLatestInput(frame);
    HandleInput(offset, inRewind);
    // With a countdown of 300 this holds at frame 241 only. It holds again when that frame is
    // computed again.
    if (frame + CreatePassivesBeforeRaceStartFrames == _session.GetCountdownFrames() + 1)
        CreatePassiveAbilities(offset);
    Entity::FixedUpdate(offset, inRewind);
}

void PlayerEntity::CreatePassiveAbilities(int offset) {
    // A passive id of 0 means that the animal has none.
    if (GetPassive() == 0 || _session.Onboarding) return;
    PowerupEntity* created =
        _session.CreatePowerup(offset, GetPassive(), _body->GetPosition(), GetId(), QelmInput::NoInput);
    if (auto* passive = dynamic_cast<PassiveEntity*>(created)) OnCreatePassiveEntity(offset, *passive);
}

void PlayerEntity::PostFixedUpdate(int offset, bool inRewind) {
    Entity::PostFixedUpdate(offset, inRewind);
    // After the base pass, because the base hook clears the exclusions that keep powerups of one
    // type from counting twice in a frame.
    EachMod(&Mod::PostFixedUpdate, offset);
}

// Only position and velocity come back from the body; gravity and angular velocity go the other
// way alone, in ApplyToBody.
void PlayerEntity::GatherStates(int offset) {
    BodyState& body = GetPlayerState(offset).BodyState;
    body.Position = _body->GetPosition();
    body.Velocity = _body->GetVelocity();
}

void PlayerEntity::ApplyStates(int offset) {
    PlayerState& state = GetPlayerState(offset);
    // Stored in the snapshot because Rewind calls ApplyToBody for an older frame, whose factor the
    // mod no longer holds.
    state._frictionMultiplier = GetMod<FrictionMod>().Multiplier;
    ApplyToBody(state, _session.GetFrameCounter());
}

void PlayerEntity::ApplyToBody(PlayerState& state, int frame) {
    BodyState& body = state.BodyState;
    // Clears the velocity in the snapshot itself, not just on the body, so the stop is part of the
    // state.
    if (PlayerControlState::InWindow(state.ControlState.StopUntilFrame, frame)) body.Velocity = {};
    const bool brakes = PlayerControlState::InWindow(state.ControlState.BrakeUntilFrame, frame);
    // Friction is 0, so the multiplier only shows while the runner brakes: 0.5 times a multiplier
    // of 0.5 gives 0.25.
    _body->SetStaticFriction((brakes ? BrakeFriction : Friction) * state._frictionMultiplier);
    _body->SetGravityScale(body.GetGravityMultiplier() * GravityScale);
    _body->SetPosition(body.Position);
    _body->SetVelocity(body.Velocity);
    _body->SetAngularVelocity(Fixed::FromRaw(body.AngularVelocity));
    body.PreviousVelocity = body.Velocity;
}

void PlayerEntity::Rewind(int frameBeforeRewind, int framesBack) {
    Entity::Rewind(frameBeforeRewind, framesBack);
    // Going back 3 from 500 keeps 496 as the last frame. The handled input goes back to it as
    // well, and the stop and brake windows are tested against it instead of the session's counter.
    const int lastKeptFrame = frameBeforeRewind - framesBack - 1;
    _handledInputFrame = lastKeptFrame;
    ApplyToBody(GetPlayerState(framesBack), lastKeptFrame);
    // The snapshot from before the first frame has no gravity yet; the new body had.
    if (lastKeptFrame < GetFrameCreated()) _body->SetGravityScale(GravityScale);
}

// Covers only the body's motion and the race position; a difference elsewhere in the snapshot does
// not show here.
int PlayerEntity::GetHashCode(int offset) const {
    const PlayerState& state = GetPlayerState(offset);
    return static_cast<int>(state.BodyState.HashMotion() * 31 + static_cast<uint32_t>(state.RacePosition));
}

// Gives the body's present velocity whatever the offset, unlike GetPosition, which reads the
// snapshot.
Vector2D PlayerEntity::GetVelocity(int /*offset*/) const { return _body ? _body->GetVelocity() : Vector2D(); }

// Writes the snapshot only; the body follows when the state is next applied.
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
        // Any behaviour can refuse the pickup. Those before it have already run, but no passive is
        // told and no event is sent.
        if (!behavior->OnAddInventory(offset, sourceId, specific)) return false;
    }
    const int powerupId = GetPlayerState(offset).InventoryState.PowerupID;
    EachPassive(offset, [&](PowerupEntity& passive) { passive.OnOwnerGetPowerup(offset, powerupId); });
    NotifyGameplayEvent(GameplayEvents::Pickup, offset, powerupId);
    return true;
}

void PlayerEntity::Respawn(int offset) {
    Entity::Respawn(offset);
    // Passives hear of a respawn twice: through this hook and then through the general event.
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
        // Goes backwards so that a powerup can take itself off during the call: of three, when the
        // last goes, index 1 is still the second. If two go at once, index 1 is past the end and
        // is skipped, and index 0 still gets its turn.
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
    // Comes after the loop, so of the active powerups only those still listed get this owner
    // event; the passives get it too.
    NotifyGameplayEvent(GameplayEvents::Finish, offset);
}

// Negative puts a first: at X 10 against 8 the sign is -1. At equal X, ids 7 and 4 give -3, so 7
// leads. Different ids never compare as equal, which keeps the order definite.
int PlayerEntity::CompareTo(int offset, const PlayerEntity& a, const PlayerEntity& b) {
    const int ahead = NOX::FixedMath::Sign(b.GetPosition(offset).X - a.GetPosition(offset).X);
    return ahead != 0 ? ahead : b.GetId() - a.GetId();
}

// Starts an empty log; calling it again drops what was recorded before.
void PlayerEntity::RecordInput() { _inputLog = std::make_unique<QelmInputLog>(); }

QelmReplayPlayerInfo PlayerEntity::CreateInfo() const {
    QelmReplayPlayerInfo info;
    if (!PlayerId.empty()) info.PlayerId = PlayerId;
    info.Outfit = Outfit;
    info.BotDifficultySetting = _botDifficulty;  // of the server's bots too: their rubber band depends on it
    return info;
}

}  // namespace Vantrell::Qelm
