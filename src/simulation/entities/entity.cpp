/*
 * Runs one object of the simulation: hands the steps and events of the race to its behaviors,
 * keeps its states and carries them over the network. Working states lie in a ring addressed by
 * offset, or in one single state, while _storedStates holds copies by frame number for deltas to
 * refer to. A received state is decoded into a scratch state and completed there before it
 * replaces the local one. Removal gives up the ring but keeps its newest state.
 */
#include "simulation/entities/entity.h"

#include <algorithm>
#include <cassert>

#include "simulation/entities/entity_header.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

using Core::Log::Loggers;
using StatePoolerManager::CreateEmptyState;

Entity::Entity(QelmSession& session, int entityType, int id, int frameCreated)
    : _session(session),
      _entityType(entityType),
      _id(id),
      _frameCreated(frameCreated),
      _stateKind(StatePoolerManager::GetStateKind(entityType)) {
    // Exactly one of _history and _lastState is filled. Later code tests _history to tell which,
    // and removal moves the entity from the first to the second.
    if (UseRingBuffer()) {
        _history.emplace([&] { return CreateEmptyState(_stateKind); });
    } else {
        _lastState = CreateEmptyState(_stateKind);
    }
}

Entity::~Entity() = default;

std::string Entity::ToString() const { return Format("Entity[{0}] of type {1}", _id, _entityType); }

NOX::NOXBody& Entity::CreateBody() { return _session.GetPhysicsInstance().CreateBody(); }

bool Entity::UseRingBuffer() const { return _session.UseRingBuffer(); }

// The arguments go on as lvalues and aren't forwarded, since a behavior that moved from one would
// leave the next with an empty value.
template <class Hook, class... Args>
void Entity::EachBehaviorUnlessInert(int offset, Hook hook, Args&&... args) {
    if (!ScheduledForDeletion(offset)) EachBehavior(hook, args...);
}

void Entity::OnCreated(int offset) { EachBehavior(&Behavior::SetupBehavior, offset); }

void Entity::PreFixedUpdate(int offset, bool inRewind, Fixed physicsStep, const QelmConfig& config) {
    if (ScheduledForDeletion(offset)) return;
    GatherStates(offset);
    EachBehavior(&Behavior::PreFixedUpdate, offset, inRewind, physicsStep, config);
}

void Entity::FixedUpdate(int offset, bool inRewind) {
    UpdateDeleteEntity(offset, inRewind);
    // Removal sets _removed in ReturnStateRingbuffer, so an entity that has just been taken out
    // doesn't run its behaviors once more.
    if (!_removed) EachBehaviorUnlessInert(offset, &Behavior::FixedUpdate, offset, inRewind);
}

void Entity::PostFixedUpdate(int offset, bool inRewind) {
    EachBehaviorUnlessInert(offset, &Behavior::PostFixedUpdate, offset, inRewind);
}

void Entity::UpdateDeleteEntity(int offset, bool inRewind) {
    const int destroyFrame = GetState(offset).DestroyFrame;
    const int now = _session.GetFrameCounter();
    // Below 1 means that no removal is planned. With DestroyFrame 120, frame 119 returns here, 120
    // removes the entity, and 121 would warn and still remove it.
    if (destroyFrame < 1 || destroyFrame > now) return;
    if (destroyFrame < now) Loggers::Engine.Warn("updating a destroyed entity???? frame {0} id:{1}", now, _id);
    _session.RemoveEntity(*this, offset, inRewind);
}

void Entity::ReportMissingHistory(int offset) const {
    // A removed entity has given its ring back, so a request for an older state is no error then.
    if (!_removed && !_session.LocalGameOffline)
        Loggers::Game.Error("GetState() Unsupported server offset {0}", offset);
}

void Entity::ShiftLocalState(int currentFrame, int offset, bool inRewind) {
    if (!_history) return Loggers::Engine.Error("Error shifiting local state");
    // While frames are computed again, those before the entity's creation leave its ring alone:
    // created in frame 80, it doesn't shift for 78 but does for 80.
    if (!inRewind || currentFrame >= _frameCreated) _history->ShiftLocalState(offset, inRewind);
}

void Entity::Rewind(int frameBeforeRewind, int framesBack) {
    EachBehavior(&Behavior::Rewind, frameBeforeRewind, framesBack);
    const int targetFrame = frameBeforeRewind - framesBack;
    // Going back 4 frames from 100 gives 96. A powerup created in 96 or later is removed.
    if (_frameCreated >= targetFrame && EntityType::IsPowerupType(_entityType)) {
        return _session.RemoveEntity(*this, framesBack, true);
    }
    // Hits after the target frame are forgotten, because the frames computed again can record them
    // anew and AddHit would otherwise refuse them as duplicates. With target 96, a hit of 97 goes
    // and one of 96 stays.
    std::erase_if(HitData, [&](const BodyStateHitData& hit) { return hit.frame > targetFrame; });
}

void Entity::OnRemoveEntity(int offset, bool inRewind) {
    // The behaviors are told first, while the ring still exists.
    EachBehavior(&Behavior::OnRemoveEntity, offset, inRewind);
    ReturnStateRingbuffer();
}

void Entity::ReturnStateRingbuffer() {
    _removed = true;
    _scratchState.reset();
    if (!_history) return;
    // The newest state has to be taken out before the ring is destroyed.
    _lastState = std::move(*_history).TakeNewest();
    _history.reset();
}

void Entity::StoreState(int frame, const EntityState& state) {
    // A new frame gets an empty state from the pool; a frame stored before is overwritten in
    // place. The state is copied, so later changes to the working one don't reach it.
    PooledState& stored = _storedStates[frame];
    if (!stored) stored = CreateEmptyState(_stateKind);
    state.CopyStateTo(*stored);
}

const EntityState* Entity::GetStoredState(int frame) const {
    const auto found = _storedStates.find(frame);
    return found == _storedStates.end() ? nullptr : found->second.get();
}

std::vector<int> Entity::GetStoredStateFrames() const {
    std::vector<int> frames;
    for (const auto& [frame, state] : _storedStates) frames.push_back(frame);
    return frames;
}

void Entity::TakeOverStoredStates(Entity& predecessor) {
    // Both entities need the same kind of state, or the deltas decoded later would refer to states
    // of another layout.
    assert(predecessor._stateKind == _stateKind);
    // merge moves over only the frames this entity lacks; where both hold a frame, its own copy
    // stays.
    _storedStates.merge(predecessor._storedStates);
}

bool Entity::TryGetLastConfirmedState(EntityState*& state, int& offset) const {
    offset = _session.GetServerConfirmedFrameOffset();
    // A confirmed frame older than the ring reaches has no state here: the result is false and
    // state is null, though offset is set all the same.
    state = offset < RingBufferSize ? &GetState(offset) : nullptr;
    return state != nullptr;
}

void Entity::WriteEntityHeader(NOXBitStream& stream) const {
    EntityHeader{_id, _entityType, _frameCreated}.Write(stream);
}

void Entity::WriteEntityHeaderDelta(NOXBitStream& stream, int deltaFrames) const {
    EntityHeader::WriteDelta(stream, _id, deltaFrames);
}

int Entity::GetHeaderSize() const { return EntityHeader{_id, _entityType, _frameCreated}.Bits(); }

int Entity::GetDeltaHeaderSize(int deltaFrames) const { return EntityHeader::DeltaBits(_id, deltaFrames); }

// Counts what EncodeFullState writes, header and then state, so the two must change together.
int Entity::GetCurrentStateBitSize() const { return GetHeaderSize() + GetCurrentState().EncodeBitRequired(); }

int Entity::GetDeltaCurrentStateBitSize(const EntityState& deltaState, int deltaFrames) const {
    return GetDeltaHeaderSize(deltaFrames) + GetCurrentState().EncodeDeltaBitsRequired(deltaState);
}

void Entity::EncodeFullState(NOXBitStream& stream) const {
    WriteEntityHeader(stream);
    GetCurrentState().Encode(stream);
}

void Entity::EncodeCurrentState(NOXBitStream& stream, const PlayerEntity& /*sentTo*/) {
    EncodeFullState(stream);
    // Kept under the frame it was sent in, because a later delta may be built against it.
    StoreState(_session.GetFrameCounter(), GetCurrentState());
}

void Entity::EncodeCurrentStateDelta(NOXBitStream& stream, const EntityState& deltaState, int frameDelta,
                                     const PlayerEntity& /*sentTo*/) {
    // This header carries only the id and the frame distance, not type or creation frame, so the
    // receiver must already know the entity.
    WriteEntityHeaderDelta(stream, frameDelta);
    GetCurrentState().EncodeDelta(stream, deltaState);
    StoreState(_session.GetFrameCounter(), GetCurrentState());
}

EntityState& Entity::GetScratchState() {
    // Made on first use and then reused, so its content lasts only until the next decoding.
    // Removal releases it, and a state that arrives afterwards creates it again.
    if (!_scratchState) _scratchState = CreateEmptyState(_stateKind);
    return *_scratchState;
}

void Entity::DecodeToState(NOXBitStream& stream, int currentFrame, int offset, StateSyncResult& syncResult) {
    EntityState& decoded = GetScratchState();
    decoded.Decode(stream);
    // A full state is accepted without comparison, so it never reports the entity as out of sync.
    AcceptServerState(decoded, currentFrame, offset, false, syncResult);
}

void Entity::DecodeToStateDelta(NOXBitStream& stream, int currentFrame, int offset, int referenceFrame,
                                StateSyncResult& syncResult) {
    // The delta can't be read without the state it was built on, so the caller must make sure that
    // the frame is stored.
    assert(HasStoredState(referenceFrame));
    EntityState& decoded = GetScratchState();
    decoded.DecodeDelta(stream, *GetStoredState(referenceFrame));
    // A comparison means something only if the entity existed before the current frame and heard
    // from the server lately; otherwise a difference is to be expected.
    const bool compare =
        _frameCreated < _session.GetFrameCounter() && HasRecentUpdate(currentFrame, FramesOfRecentUpdate);
    AcceptServerState(decoded, currentFrame, offset, compare, syncResult);
}

bool Entity::HasRecentUpdate(int currentFrame, int frameThreshold) const {
    // The limit is included: with a threshold of 10 and the last update in frame 90, frame 100
    // still counts and 101 doesn't.
    return frameThreshold >= currentFrame - _lastReceivedUpdateFrame;
}

void Entity::AcceptServerState(EntityState& decoded, int currentFrame, int offset, bool compare,
                               StateSyncResult& syncResult) {
    if (_removed) return StoreState(currentFrame, decoded);  // later deltas may still refer to it
    decoded.CompleteReceived(GetState(offset), currentFrame);
    // Must come before TakeServerState, which overwrites the local state and would make the two
    // equal.
    if (compare && !GetState(offset).StateEquals(decoded)) syncResult.AddEntityOutOfSync(*this);
    TakeServerState(decoded, currentFrame, offset);
    syncResult.AddEntityUpdated(*this);
}

void Entity::TakeServerState(EntityState& decoded, int frame, int offset) {
    decoded.CompleteReceived(GetState(offset), frame);
    // The behaviors are called before the copy, while GetState still returns the entity's own
    // version beside the server's.
    EachBehavior(&Behavior::OnServerState, decoded, frame, offset);
    decoded.CopyStateTo(GetState(offset));
    StoreState(frame, decoded);
    _lastReceivedUpdateFrame = frame;
}

void Entity::StartFromServerState(EntityState& decoded, int frame) {
    TakeServerState(decoded, frame, 0);
    // Fills the other offsets of the ring with the same state, so that looking back finds the
    // server's values instead of empty ones. Without a ring there is nothing to fill.
    for (int offset = 1; _history && offset < RingBufferSize; ++offset) decoded.CopyStateTo(GetState(offset));
    ApplyStates(0);
}

void Entity::Kill(int offset, int killerId, int killerType, int respawnTimeOverride) {
    // An entity already due for deletion can't die again, so the killer isn't credited twice.
    if (ScheduledForDeletion(offset)) return;
    if (Entity* killer = _session.GetEntity(killerId)) {
        killer->OnKill(_id, offset);
        // The killer may be a powerup, so its owner is told as well, but only if the victim and
        // that owner are both players.
        Entity* owner = AsPlayer() ? killer->GetOwner() : nullptr;
        if (owner && owner->AsPlayer()) owner->OnKillPlayer(offset, killerId, *AsPlayer());
    }
    EachBehavior(&Behavior::OnDeath, offset, killerId, killerType, respawnTimeOverride);
    NotifyGameplayEvent(GameplayEvents::Death, offset);
}

void Entity::OnKill(int killedEntityId, int offset) {
    EachBehaviorUnlessInert(offset, &Behavior::OnKill, killedEntityId, offset);
}

void Entity::OnKillPlayer(int offset, int killerId, PlayerEntity& otherPlayer) {
    if (ScheduledForDeletion(offset)) return;
    EachBehavior(&Behavior::OnOwnerKilledPlayer, offset, killerId, otherPlayer);
    // The news climbs from owner to owner until one has none or is due for deletion; killerId
    // stays that of the entity that struck.
    if (Entity* owner = GetOwner()) owner->OnKillPlayer(offset, killerId, otherPlayer);
}

void Entity::Respawn(int offset) { EachBehaviorUnlessInert(offset, &Behavior::OnRespawn, offset); }

void Entity::OnOwnerUsePowerup(int offset, int id, PowerupIndex powerupIndex) {
    EachBehaviorUnlessInert(offset, &Behavior::OnOwnerUsePowerup, offset, id, powerupIndex);
}

void Entity::OnOwnerGetPowerup(int offset, int id) {
    EachBehaviorUnlessInert(offset, &Behavior::OnOwnerGetPowerup, offset, id);
}

void Entity::OnOwnerKilled(int offset, int id, int killerType, int respawnTimeOverride) {
    EachBehaviorUnlessInert(offset, &Behavior::OnOwnerKilled, offset, id, killerType, respawnTimeOverride);
}

void Entity::OnHit(int offset, int hitterId, const PowerupConfig* hitBy) {
    EachBehaviorUnlessInert(offset, &Behavior::OnHit, offset, hitterId, hitBy);
}

void Entity::OnBlock(int offset, int sourceId) {
    EachBehaviorUnlessInert(offset, &Behavior::OnBlock, offset, sourceId);
}

void Entity::ShieldEnded(int offset) { EachBehaviorUnlessInert(offset, &Behavior::OnShieldEnded, offset); }

void Entity::OnCollision(int offset, NOX::NOXCollider& myCollider, NOX::NOXCollider& otherCollider,
                         std::span<const Vector2D, 2> contacts, int contactCount, Vector2D normal) {
    EachBehaviorUnlessInert(offset, &Behavior::OnCollision, offset, myCollider, otherCollider, contacts, contactCount,
                            normal);
}

void Entity::OnCreatePassiveEntity(int offset, PassiveEntity& passive) {
    EachBehavior(&Behavior::OnCreatePassiveEntity, offset, passive);
}

// Unlike most hooks above, events also reach an entity due for deletion, so Death is still heard
// if OnDeath has just scheduled the removal.
void Entity::NotifyGameplayEvent(GameplayEvents events, int offset, const EventParameter& parameter) {
    EachBehavior(&Behavior::OnGameplayEvent, events, offset, parameter);
}

void Entity::OnOwnerGameplayEvent(GameplayEvents events, int offset, const EventParameter& parameter) {
    EachBehavior(&Behavior::OnOwnerGameplayEvent, events, offset, parameter);
}

void Entity::ApplyGameplayState(UsingState& state, int gameplayId) {
    state.GameplayId = gameplayId;
    state.GameplayFrame = _session.GetFrameCounter();
    // An id that names no gameplay entity is logged and reset to 0, while the frame stays set. Ids
    // of 0 or less aren't looked up.
    if (gameplayId > 0 && !GameplayEntity::GetGameplay(_session, gameplayId)) {
        Loggers::Game.Error("not a gameplay entity");
        state.GameplayId = 0;
    }
}

Vector2D Entity::GetBodyPosition(int offset) const {
    // The offset matters only without a body; a body knows just its present position.
    return GetBody() ? GetBody()->GetPosition() : GetPosition(offset);
}

Fixed Entity::GetBodyRotation() const { return GetBody() ? GetBody()->GetRotation() : Fixed(); }

bool Entity::IsBodySleeping() const { return GetBody() && GetBody()->IsSleeping(); }

// True in a single frame: created in 50, the entity has its first update in 51.
bool Entity::FirstUpdate() const { return _session.GetFrameCounter() == _frameCreated + 1; }

const std::vector<NOX::RayCastQuery*>& Entity::RaycastAllBodies(Vector2D start, Vector2D end, int layerMask) const {
    return _session.GetPhysicsInstance().RaycastAllBodies(start, end, layerMask, GetBody());
}

bool Entity::RaycastAllBodiesFast(Vector2D start, Vector2D end, int layerMask, bool checkSensor) const {
    return _session.GetPhysicsInstance().RaycastAllBodiesFast(start, end, layerMask, GetBody(), checkSensor);
}

void Entity::AddHit(int offset, const PowerupEntity& powerup, int id) {
    const Entity* owner = powerup.GetOwner();
    const PlayerEntity* victim = _session.GetPlayer(id);
    // Without an owner there is nobody to credit, and a dead player isn't hit again. An id that
    // belongs to no player passes.
    if (!owner || (victim && victim->IsDead(offset))) return;
    // Each powerup is entered once, so touching over several frames counts as one hit.
    if (std::ranges::find(HitData, powerup.GetId(), &BodyStateHitData::powerupId) != HitData.end()) return;
    HitData.push_back({_session.GetFrameCounter(), owner->GetId(), powerup.GetEntityType(), powerup.GetId()});
}

}  // namespace Vantrell::Qelm
