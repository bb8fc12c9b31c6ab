// A thing of the race: a runner, a powerup, a box, a level object. It has an id, mostly a body in the physics world, an
// ordered list of behaviours that make it what it is, and a history of snapshots.
//
// A client keeps 30 snapshots, the newest at offset 0, and can go back 29 frames. An authority keeps the newest only.
// An entity lives until its session ends. After its removal it is inert and still answers with its last snapshot, since
// contacts, lists and late messages may name it.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/physics/physics_world.h"
#include "simulation/behaviors/behavior.h"
#include "simulation/entities/animation_data.h"
#include "simulation/entities/entity_type.h"
#include "simulation/states/common_states.h"
#include "simulation/states/state_pools.h"
#include "simulation/states/state_ring_buffer.h"

namespace Vantrell::Qelm {

class StateSyncResult;

// A hit by a powerup, for the kill feed.
struct BodyStateHitData {
    int frame;
    int instigator;  // the entity id of the powerup's owner
    int type;        // the powerup's entity type
    int powerupId;   // its entity id
};

class Entity : public NOX::INOXOwner {
public:
    static constexpr int RingBufferSize = StateRingBuffer<PooledState>::RingBufferSize;

    Entity(QelmSession& session, int entityType, int id, int frameCreated);
    virtual ~Entity();
    Entity(const Entity&) = delete;
    Entity& operator=(const Entity&) = delete;

    int GetId() const { return _id; }
    int GetEntityType() const final { return _entityType; }
    int GetFrameCreated() const { return _frameCreated; }
    bool IsRemoved() const { return _removed; }
    QelmSession& GetSession() const { return _session; }
    Entity* AsEntity() final { return this; }
    virtual std::string ToString() const;

    // Builds body and behaviours. The session then registers the entity; runners and powerups also get OnCreated.
    virtual void SetupEntity(int /*offset*/, Vector2D /*position*/) {}
    virtual void OnCreated(int offset);

    // The passes of a frame, called by the session for all entities before the next pass begins.
    virtual void PreFixedUpdate(int offset, bool inRewind, Fixed physicsStep, const QelmConfig& config);
    virtual void FixedUpdate(int offset, bool inRewind);
    virtual void PostFixedUpdate(int offset, bool inRewind);
    virtual void GatherStates(int /*offset*/) {}  // body to snapshot
    virtual void ApplyStates(int /*offset*/) {}   // snapshot to body

    // Snapshots.
    EntityState& GetState(int offset) const {
        if (_history) return _history->Get(offset);
        if (offset > 0) ReportMissingHistory(offset);
        return *_lastState;
    }
    template <class State>
    State* GetState(int offset) const {
        return dynamic_cast<State*>(&GetState(offset));
    }
    EntityState& GetCurrentState() const { return GetState(0); }
    void ShiftLocalState(int currentFrame, int offset, bool inRewind);
    // The session has already set its frame counter back by framesBack. A powerup that is created in the frames to come
    // is removed; the track and the runners always stay.
    virtual void Rewind(int frameBeforeRewind, int framesBack);
    virtual void OnRemoveEntity(int offset, bool inRewind);
    void ReturnStateRingbuffer();  // at the end of a race, or on removal: only a copy of the last snapshot stays

    // Snapshots by absolute frame, as exchanged with the other side: what deltas refer to.
    void StoreState(int frame, const EntityState& state);
    bool HasStoredState(int frame) const { return _storedStates.contains(frame); }
    const EntityState* GetStoredState(int frame) const;
    std::vector<int> GetStoredStateFrames() const;
    void TakeOverStoredStates(Entity& predecessor);  // the same entity as it was before a rollback
    bool TryGetLastConfirmedState(EntityState*& state, int& offset) const;

    // The record of an entity in a message from the authority: a header, then the snapshot in full or as a delta.
    void WriteEntityHeader(NOXBitStream& stream) const;
    void WriteEntityHeaderDelta(NOXBitStream& stream, int deltaFrames) const;
    int GetHeaderSize() const;
    int GetDeltaHeaderSize(int deltaFrames) const;
    virtual int GetCurrentStateBitSize() const;
    virtual int GetDeltaCurrentStateBitSize(const EntityState& deltaState, int deltaFrames) const;
    void EncodeFullState(NOXBitStream& stream) const;  // for a resynchronisation: never with inputs
    virtual void EncodeCurrentState(NOXBitStream& stream, const PlayerEntity& sentTo);
    virtual void EncodeCurrentStateDelta(NOXBitStream& stream, const EntityState& deltaState, int frameDelta,
                                         const PlayerEntity& sentTo);
    // Read what the authority knew about currentFrame, offset frames ago. A record that ends too early throws and
    // changes nothing.
    virtual void DecodeToState(NOXBitStream& stream, int currentFrame, int offset, StateSyncResult& syncResult);
    virtual void DecodeToStateDelta(NOXBitStream& stream, int currentFrame, int offset, int referenceFrame,
                                    StateSyncResult& syncResult);
    virtual bool HasRecentUpdate(int currentFrame, int frameThreshold) const;
    // The server's snapshot of a frame takes the place of the prediction; values of that frame only stay as they are.
    void TakeServerState(EntityState& decoded, int frame, int offset);
    // For an entity that is first heard of from the server: its whole history and its body become this snapshot.
    void StartFromServerState(EntityState& decoded, int frame);

    virtual int GetHashCode(int /*offset*/) const { return _id + 713; }

    // Behaviours run in the order in which they were added.
    template <std::derived_from<EntityBehavior> T>
    T& AddBehavior(std::unique_ptr<T> behavior) {
        T& added = *behavior;
        Behaviors.push_back(std::move(behavior));
        return added;
    }
    template <class T>
    T* TryGetBehaviorOfType() const {
        for (const auto& behavior : Behaviors) {
            if (T* found = dynamic_cast<T*>(behavior.get())) return found;
        }
        return nullptr;
    }

    // What happens to the entity. Those marked * reach nobody once it is scheduled for deletion.
    virtual void Kill(int offset, int killerId, int killerType, int respawnTimeOverride);  // *
    virtual void OnKill(int killedEntityId, int offset);                                   // *
    virtual void OnKillPlayer(int offset, int killerId, PlayerEntity& otherPlayer);        // *
    virtual void Respawn(int offset);                                                      // *
    virtual void OnOwnerUsePowerup(int offset, int id, PowerupIndex powerupIndex);         // *
    virtual void OnOwnerGetPowerup(int offset, int id);                                    // *
    void OnOwnerKilled(int offset, int id, int killerType, int respawnTimeOverride);       // *
    void OnHit(int offset, int hitterId, const PowerupConfig* hitBy);                      // *
    void OnBlock(int offset, int sourceId);                                                // *
    void ShieldEnded(int offset);                                                          // *
    void OnCollision(int offset, NOX::NOXCollider& myCollider, NOX::NOXCollider& otherCollider,
                     std::span<const Vector2D, 2> contacts, int contactCount, Vector2D normal) override;  // *
    virtual void OnCreatePassiveEntity(int offset, PassiveEntity& passive);
    virtual void NotifyGameplayEvent(GameplayEvents events, int offset, const EventParameter& parameter = {});
    virtual void OnOwnerGameplayEvent(GameplayEvents events, int offset, const EventParameter& parameter);
    virtual bool AddInventory(int /*offset*/, int /*sourceId*/, int /*specific*/) { return false; }
    virtual void SetGameplayBehaviorId(int /*offset*/, int /*gameplayId*/) {}
    virtual void ForceSetPosition(int /*offset*/, Vector2D /*position*/) {}

    virtual Entity* GetOwner() const { return nullptr; }
    virtual AnimationData* GetAnimation() { return nullptr; }
    virtual NOX::NOXBody* GetBody() const { return nullptr; }
    virtual Vector2D GetPosition(int /*offset*/) const { return {}; }
    virtual Vector2D GetVelocity(int /*offset*/) const { return {}; }  // of the body, now
    Vector2D GetBodyPosition(int offset) const;
    Fixed GetBodyRotation() const;
    bool IsBodySleeping() const;
    virtual bool IsAlive(int /*offset*/) const { return false; }
    bool IsDead(int offset) const { return !IsAlive(offset); }
    // A dead powerup stays for the 30 frames that a rollback can reach, inert.
    virtual bool ScheduledForDeletion(int /*offset*/) const { return false; }
    int GetDestroyFrame(int offset) const final { return GetState(offset).DestroyFrame; }
    bool FirstUpdate() const;  // in the frame after its creation

    // The world's casts without the entity's own body.
    const std::vector<NOX::RayCastQuery*>& RaycastAllBodies(Vector2D start, Vector2D end, int layerMask) const;
    bool RaycastAllBodiesFast(Vector2D start, Vector2D end, int layerMask, bool checkSensor) const;

    // Notes that the powerup has hit the runner with this id: once for each powerup, and not when the runner is dead.
    void AddHit(int offset, const PowerupEntity& powerup, int id);

    Vector2D InitialPosition;
    std::vector<std::unique_ptr<EntityBehavior>> Behaviors;
    std::vector<BodyStateHitData> HitData;  // oldest first
    bool IsLocalPlayer = false;
    bool OnboardingForceStop = false;  // the tutorial holds the runner still

protected:
    // A prediction that has gone without news for longer isn't expected to be right.
    static constexpr int FramesOfRecentUpdate = 60;

    NOX::NOXBody& CreateBody();  // the caller adds colliders, attaches itself and queues it
    bool UseRingBuffer() const;
    void UpdateDeleteEntity(int offset, bool inRewind);
    void ApplyGameplayState(UsingState& state, int gameplayId);
    EntityState& GetScratchState();  // to decode into, before anything is taken over
    // TakeServerState for a record, which also tells the pass whether it differs from the prediction.
    void AcceptServerState(EntityState& decoded, int currentFrame, int offset, bool compare,
                           StateSyncResult& syncResult);

    // Calls the hook of each behaviour; those that a hook adds are reached too.
    template <class Hook, class... Args>
    void EachBehavior(Hook hook, Args&&... args) {
        for (size_t i = 0; i < Behaviors.size(); ++i) (*Behaviors[i].*hook)(args...);
    }

    QelmSession& _session;
    int _lastReceivedUpdateFrame = 0;  // the server's frame

private:
    void ReportMissingHistory(int offset) const;
    template <class Hook, class... Args>
    void EachBehaviorUnlessInert(int offset, Hook hook, Args&&... args);

    const int _entityType;
    const int _id;
    const int _frameCreated;
    const StateKind _stateKind;
    bool _removed = false;
    std::optional<StateRingBuffer<PooledState>> _history;
    PooledState _lastState;  // instead of a history: on an authority, and once removed
    PooledState _scratchState;
    std::map<int, PooledState> _storedStates;
};

}  // namespace Vantrell::Qelm
