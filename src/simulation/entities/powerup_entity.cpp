/*
 * Runs a powerup, ability or passive in the race. SetupEntity finds the catalogue row of its type,
 * builds a physics body if the row has one, then adds the row's behaviours. The body carries the
 * live motion: GatherStates copies it into the state at an offset, and ApplyStates puts it back,
 * also after a rewind. CanKillPlayer settles contacts with runners and shares two block lists in
 * the state with PreFixedUpdate and PostFixedUpdate, so contacts belong between those two. A
 * passive lets frame steps and events from its owner through only while it is awake.
 */
#include "simulation/entities/powerup_entity.h"

#include "foundation/collections/lists.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/entities/powerup_catalogue.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

using namespace NOX;
using Core::Log::Loggers;
using Utils::Extensions::Contains;

namespace {

// A circle takes its radius from the width alone, while the height only places the centre: left -1
// and right 3 give centre 1 and radius 2.
std::unique_ptr<NOXCollider> CreateCollider(const ColliderPlan& plan, NOXBody& body) {
    const auto [left, right, bottom, top] = plan.extent;
    if (plan.shape == ColliderPlan::Shape::Circle) {
        const Vector2D centre((left + right) / 2, (bottom + top) / 2);
        return std::make_unique<NOXCircleCollider>(&body, right - centre.X, plan.sensor, plan.layer, plan.mask, centre);
    }
    // Only right and top are passed on, as half the width and height, so a Box has to be centred
    // on the body.
    if (plan.shape == ColliderPlan::Shape::Box)
        return std::make_unique<NOXPolygonCollider>(&body, plan.sensor, plan.layer, plan.mask, right, top);
    // Clockwise from the bottom left. Keep this order, as the corner that comes first can decide a
    // contact.
    const Vector2D corners[] = {{left, bottom}, {left, top}, {right, top}, {right, bottom}};
    return std::make_unique<NOXPolygonCollider>(&body, plan.sensor, plan.layer, plan.mask, corners);
}

// Whether the runner has blocked this powerup without a break since; asking renews the block for this frame.
bool IsConsecutiveBlock(DefenseState& state, int playerId) {
    if (!Contains(state.ConsecutiveBlockList, playerId)) return false;
    // Several contacts can ask in one frame, but the id goes in once.
    if (!Contains(state.CurrrentFrameConsecutiveBlockList, playerId))
        state.CurrrentFrameConsecutiveBlockList.push_back(playerId);
    return true;
}

// Fills both lists: the first makes later contacts of this frame count as blocked, the second
// carries the block through PostFixedUpdate, which overwrites the first.
void BeginConsecutiveBlock(DefenseState& state, int playerId) {
    if (Contains(state.ConsecutiveBlockList, playerId)) return;
    state.ConsecutiveBlockList.push_back(playerId);
    state.CurrrentFrameConsecutiveBlockList.push_back(playerId);
}

}  // namespace

// The configuration is looked up once and kept as a bare pointer, so the session's configuration
// must outlive the entity.
PowerupEntity::PowerupEntity(QelmSession& session, int entityType, int id, int frameCreated, int ownerId,
                             const QelmInput& input)
    : Entity(session, entityType, id, frameCreated),
      _ownerEntityId(ownerId),
      _input(input),
      _powerupConfig(session.GetConfig().GetPowerup(entityType)) {}

std::string PowerupEntity::GetTypeName() const {
    const CatalogueRow* row = FindPowerupType(GetEntityType());
    return Format("{0}Entity", row ? row->name : "Powerup");
}

std::string PowerupEntity::ToString() const { return Format("{0}[{1}]", GetTypeName(), GetId()); }

// Position, owner and creation frame are written before the checks, so an entity that ends up
// without body and behaviours still has them in its state.
void PowerupEntity::SetupEntity(int offset, Vector2D position) {
    PowerupState& state = GetPowerupState(offset);
    state.BodyState.Position = position;
    state.OwnerState.OwnerEntityId = _ownerEntityId;
    state.CreationState.FrameCreated = GetFrameCreated();

    const CatalogueRow* row = FindPowerupType(GetEntityType());
    if (!row || !_powerupConfig || !GetOwner()) return;
    if (row->body) BuildBody(*row->body, position);  // first: behaviours measure its colliders
    Behaviors.reserve(row->behaviors.size());
    for (const BehaviorRecipe& behavior : row->behaviors) AddBehavior(behavior.create(*this, *_powerupConfig));
}

// Keeps the address of the body that CreateBody hands out, as do its colliders, so the body must
// not move in memory while they are in use.
void PowerupEntity::BuildBody(const BodyPlan& plan, Vector2D position) {
    NOXBody& body = CreateBody();
    body.SetPosition(position);
    body.AttachPowerup(this, GetFrameCreated());
    body.SetStaticFriction(plan.friction);
    body.SetDynamicFriction(plan.friction);
    body.SetGravityScale(plan.gravityScale);
    body.SetRestitution(plan.restitution);
    body.SetMass(plan.mass);
    body.SetInertia(plan.inertia);
    body.Kinematic = plan.kinematic;
    if (plan.rotating) body.SetIsRotationalBody();  // before the colliders, or it would take their inertia
    _session.GetPhysicsInstance().AddPendingBody(&body);
    for (const ColliderPlan& collider : plan.colliders) body.AddCollider(CreateCollider(collider, body));
    _body = &body;
}

void PowerupEntity::OnCreated(int offset) {
    Entity::OnCreated(offset);
    // Read after the base call, so that a velocity written to the state during creation still
    // reaches the body.
    if (_body) _body->SetVelocity(GetPowerupState(offset).BodyState.Velocity);
}

void PowerupEntity::OwnerAddPowerup(int offset) {
    PlayerEntity* owner = _session.GetPlayer(_ownerEntityId);
    if (!owner) return Loggers::Game.Warn("OwnerAddPowerup() Player not found");
    owner->ActivePowerups(offset).push_back(GetId());
}

// Erases by value: an id that is no longer in the list changes nothing.
void PowerupEntity::OwnerRemovePowerup(int offset) {
    if (Entity* owner = GetOwner()) std::erase(owner->AsPlayer()->ActivePowerups(offset), GetId());
}

void PowerupEntity::PreFixedUpdate(int offset, bool inRewind, Fixed physicsStep, const QelmConfig& config) {
    Entity::PreFixedUpdate(offset, inRewind, physicsStep, config);
    // Empties the list for the contacts of this frame. Ids added before this point, even in the
    // base call above, are lost.
    if (!ScheduledForDeletion(offset)) GetPowerupState(offset).DefenseState.CurrrentFrameConsecutiveBlockList.clear();
}

void PowerupEntity::PostFixedUpdate(int offset, bool inRewind) {
    Entity::PostFixedUpdate(offset, inRewind);
    if (ScheduledForDeletion(offset)) return;
    DefenseState& blocks = GetPowerupState(offset).DefenseState;
    // Drops the runners whose block was not renewed. Blocked in frame 10 and touched again in 11,
    // a runner stays listed; with no contact in 12 the id goes, and a contact in 13 can hit.
    blocks.ConsecutiveBlockList = blocks.CurrrentFrameConsecutiveBlockList;
}

// The angular velocity is never gathered: a spin lasts for one frame.
void PowerupEntity::GatherStates(int offset) {
    if (!_body) return;
    BodyState& state = GetPowerupState(offset).BodyState;
    state.Position = _body->GetPosition();
    state.Velocity = _body->GetVelocity();
    // Kept as the raw fixed-point number, which ApplyStates turns back with FromRaw; change both
    // together.
    state.Rotation = static_cast<int>(_body->GetRotation().raw);
}

// Overwrites the body's motion, so a position, velocity or rotation set on the body alone since
// the last GatherStates is lost.
void PowerupEntity::ApplyStates(int offset) {
    if (!_body) return;
    const BodyState& state = GetPowerupState(offset).BodyState;
    _body->SetPosition(state.Position);
    _body->WakeUp();
    _body->SetVelocity(state.Velocity);
    _body->SetAngularVelocity(Fixed::FromRaw(state.AngularVelocity));
    _body->SetRotation(Fixed::FromRaw(state.Rotation));
}

void PowerupEntity::Rewind(int frameBeforeRewind, int framesBack) {
    Entity::Rewind(frameBeforeRewind, framesBack);
    // The past lies in the states, not in the body, so the body has to be loaded again from the
    // frame that the race went back to.
    if (!IsRemoved()) ApplyStates(framesBack);
}

// A powerup already scheduled for deletion ignores a further kill. The removal is virtual, so a
// killed passive leaves its owner's passive list too.
void PowerupEntity::Kill(int offset, int killerId, int killerType, int respawnTimeOverride) {
    if (ScheduledForDeletion(offset)) return;
    Entity::Kill(offset, killerId, killerType, respawnTimeOverride);
    OwnerRemovePowerup(offset);
}

// Covers the motion only; two states that differ just in cooldown or blocks get the same hash.
int PowerupEntity::GetHashCode(int offset) const {
    return static_cast<int>(GetPowerupState(offset).BodyState.HashMotion());
}

// Logs at each failed call. Where a missing owner is to be expected, ask the session directly.
Entity* PowerupEntity::GetOwner() const {
    PlayerEntity* owner = _session.GetPlayer(_ownerEntityId);
    if (!owner) {
        Loggers::Game.Error("Frame {0}: the powerup of frame {1} has the owner {2}, who is no runner",
                            _session.GetFrameCounter(), GetFrameCreated(), _ownerEntityId);
    }
    return owner;
}

NOXCollider* PowerupEntity::FindCollider(int index) const {
    return _body && index >= 0 && index < std::ssize(_body->GetColliders()) ? &_body->GetCollider(index) : nullptr;
}

// Ignores the offset and reads the live body, unlike GetPosition, which reads the state; between
// two gathers they can belong to different moments.
Vector2D PowerupEntity::GetVelocity(int) const { return _body ? _body->GetVelocity() : Vector2D::Zero; }

bool PowerupEntity::IsAbility() const {
    return _powerupConfig && _powerupConfig->ConfigType == PowerupConfigType::Ability;
}

// A DestroyFrame below 1 means that no removal is planned. With a ring buffer of 60 frames, say,
// and a DestroyFrame of 500, this holds from frame 440 on.
bool PowerupEntity::ScheduledForDeletion(int offset) const {
    const int destroyFrame = GetState(offset).DestroyFrame;
    return destroyFrame >= 1 && _session.GetFrameCounter() >= destroyFrame - FramesFromDeathToRemoval;
}

void PowerupEntity::SetGameplayBehaviorId(int offset, int gameplayId) {
    ApplyGameplayState(GetPowerupState(offset).UsingState, gameplayId);
}

void PowerupEntity::OnOwnerRespawn(int offset) { EachBehavior(&Behavior::OnOwnerRespawn, offset); }

void PowerupEntity::OnOwnerKilledPlayer(int offset, int killerId, PlayerEntity& otherPlayer) {
    EachBehavior(&Behavior::OnOwnerKilledPlayer, offset, killerId, otherPlayer);
}

void PowerupEntity::OnOwnerFinished(int offset, int racePosition) {
    EachBehavior(&Behavior::OnOwnerFinished, offset, racePosition);
}

// More than a question: when it returns true, the hit is already recorded on the runner and sent
// as an event, so ask once per contact.
bool PowerupEntity::CanKillPlayer(int offset, PlayerEntity& player, bool isLethal) {
    using Reaction = FrameEvent::ReactionFlags;
    const int now = _session.GetFrameCounter();
    const PlayerState& playerState = player.GetPlayerState(offset);
    // A powerup cannot hit in the frame of its creation: made in frame 100, it can hit from 101
    // on.
    if (GetFrameCreated() >= now || !player.CanBeHit(playerState, now)) return false;

    DefenseState& blocks = GetPowerupState(offset).DefenseState;
    if (player.TryBlock(*this, playerState, now, offset)) {
        if (IsAlive(offset)) {
            OnBlock(offset, GetId());
            // Asked before BeginConsecutiveBlock adds the id; the other way round, even a first
            // block would pass for a repeat and send no event.
            if (!IsConsecutiveBlock(blocks, player.GetId()))
                _session.AddFrameEvent_Hit(*this, player, Reaction::Blocked);
        }
        BeginConsecutiveBlock(blocks, player.GetId());
        return false;
    }
    // Reached when the runner is not blocking now; an earlier block still protects while contact
    // goes on, and asking renews it.
    if ((isLethal && PlayerEntity::IsImmortal(playerState)) || IsConsecutiveBlock(blocks, player.GetId())) return false;

    player.OnHit(offset, _ownerEntityId, _powerupConfig);
    player.AddHit(offset, *this, player.GetId());
    _session.AddFrameEvent_Hit(*this, player, Reaction::None);
    return true;
}

Vector2D PowerupEntity::GetPowerupSpawnPos(const PlayerState& playerState, const PowerupConfig& config,
                                           const QelmInput& input) {
    // One unit above the owner, and one to the left, one to the right or none to the side.
    return playerState.BodyState.Position + Vector2D(GetAimOffset(config, input), FixedMath::One);
}

Fixed PowerupEntity::GetAimOffset(const PowerupConfig& config, const QelmInput& input) {
    constexpr int up = 18, down = 54;
    if (!config.CanAim() || !config.IsThrowable()) return 0;
    // Strictly between up and down is left: 36 gives -1, while 60 gives 1. Exactly 18 or 54 counts
    // as right.
    if (input.HasAim) return input.Aim > up && input.Aim < down ? -FixedMath::One : FixedMath::One;
    // ThrowConfig is read unchecked, so a throwable configuration must have one.
    if (config.ThrowConfig->OnNoAim == ThrowConfig::NoAimHandling::Drop) return 0;
    return config.AimConfig ? FixedMath::Sign_FixedValue(config.AimConfig->DefaultDirection.Fixed.X) : FixedMath::One;
}

// The end frame itself is free: with an end of 300, frame 299 is on cooldown and 300 is not.
// Without a PassiveState there is no cooldown.
bool PassiveEntity::IsOnCooldown(int offset) const {
    const PassiveState* state = GetState<PassiveState>(offset);
    return state && _session.GetFrameCounter() < state->EndCooldownFrame;
}

void PassiveEntity::OnCreated(int offset) {
    PowerupEntity::OnCreated(offset);
    PassiveState* state = GetState<PassiveState>(offset);
    const PowerupConfig* config = GetPowerupConfig();
    // An absolute frame that allows for the countdown: a starting cooldown of 120 and a countdown
    // of 180 end at frame 300.
    if (state && config && config->PassiveCooldownConfig)
        state->EndCooldownFrame = config->PassiveCooldownConfig->StartingCooldown + _session.GetCountdownFrames();
}

// A passive can stand in both of its owner's lists and has to leave both.
void PassiveEntity::OwnerRemovePowerup(int offset) {
    PowerupEntity::OwnerRemovePowerup(offset);
    if (PlayerEntity* owner = _session.GetPlayer(GetOwnerId())) std::erase(owner->PassivePowerups(offset), GetId());
}

void PassiveEntity::PreFixedUpdate(int offset, bool inRewind, Fixed physicsStep, const QelmConfig& config) {
    if (IsAwake(offset)) PowerupEntity::PreFixedUpdate(offset, inRewind, physicsStep, config);
}

void PassiveEntity::FixedUpdate(int offset, bool inRewind) {
    if (!IsRemoved() && IsAwake(offset)) PowerupEntity::FixedUpdate(offset, inRewind);
}

// Each step asks anew, so a cooldown that starts during FixedUpdate already skips this step in the
// same frame.
void PassiveEntity::PostFixedUpdate(int offset, bool inRewind) {
    if (IsAwake(offset)) PowerupEntity::PostFixedUpdate(offset, inRewind);
}

// An event that arrives during the cooldown is dropped, not kept for later.
void PassiveEntity::OnOwnerUsePowerup(int offset, int id, PowerupIndex powerupIndex) {
    if (IsAwake(offset)) PowerupEntity::OnOwnerUsePowerup(offset, id, powerupIndex);
}

void PassiveEntity::OnOwnerGetPowerup(int offset, int id) {
    if (IsAwake(offset)) PowerupEntity::OnOwnerGetPowerup(offset, id);
}

void PassiveEntity::OnOwnerGameplayEvent(GameplayEvents events, int offset, const EventParameter& parameter) {
    if (IsAwake(offset)) PowerupEntity::OnOwnerGameplayEvent(events, offset, parameter);
}

void PassiveEntity::OnOwnerRespawn(int offset) {
    if (IsAwake(offset)) PowerupEntity::OnOwnerRespawn(offset);
}

void PassiveEntity::OnOwnerKilledPlayer(int offset, int killerId, PlayerEntity& otherPlayer) {
    if (IsAwake(offset)) PowerupEntity::OnOwnerKilledPlayer(offset, killerId, otherPlayer);
}

// Remembers just the last solid collider: touching A, A, B, A gives true, false, true, true.
// During the base call the flag still holds the previous contact's answer.
void PunchBoxEntity::OnCollision(int offset, NOXCollider& myCollider, NOXCollider& otherCollider,
                                 std::span<const Vector2D, 2> contacts, int contactCount, Vector2D normal) {
    PowerupEntity::OnCollision(offset, myCollider, otherCollider, contacts, contactCount, normal);
    // Sensors leave both the flag and the remembered collider as they were.
    if (myCollider.Sensor || otherCollider.Sensor) return;
    PlayCollisionSound = &otherCollider != _lastOtherCollider;
    _lastOtherCollider = &otherCollider;
}

}  // namespace Vantrell::Qelm
