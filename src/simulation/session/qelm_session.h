// One race: the physics world, everything in it, the rules, and the history that a rollback needs. It advances 30
// frames a second, in an order that every client and the server reproduce bit for bit. It holds almost no gameplay: it
// calls the hooks of behaviours in a fixed order.
//
// The same class is the client of an online race (predicts ahead of the server, keeps 30 snapshots of everything), the
// authority (the game server, and the device itself when offline), and a replay.
//
// All that decides a frame lies in snapshots. Rewind moves the frame counter back, FastForward computes the frames
// again; lists, events and random streams aren't restored.
#pragma once

#include <memory>
#include <optional>
#include <span>
#include <unordered_map>
#include <vector>

#include "engine/physics/physics_world.h"
#include "engine/random.h"
#include "foundation/event.h"
#include "simulation/behaviors/behavior.h"
#include "simulation/config/game_mode.h"
#include "simulation/entities/breadcrumbs.h"
#include "simulation/entities/level_objects.h"
#include "simulation/entities/player_entity.h"
#include "simulation/entities/powerup_entity.h"
#include "simulation/player_data/game_statistics.h"
#include "simulation/session/race_events.h"
#include "simulation/session/state_sync.h"

namespace Vantrell::Qelm {

struct DropTable;
struct EntityHeader;
struct FullState;
struct QelmReplay;

enum class QelmSessionState { Idle, Countdown, Active, GameOver };

class QelmSession {
public:
    static constexpr int MaxFrameCount = 8191;  // frame numbers travel in 13 bits
    static constexpr int MaxNumberOfPlayers = 4;
    static constexpr int RollbackWindow = Entity::RingBufferSize - 1;
    static constexpr Fixed MaxPositionalValue = 134217726_raw;

    struct Setup {
        int64_t randomSeed = 0;
        int mapId = 1;
        GameMode gameMode = GameMode::QuickPlay;
        bool isServer = false;         // the authority
        bool forceRingBuffer = false;  // an authority with the history of a client
    };

    static Event<QelmSession&> OnSessionCreatedEvent;
    static Event<QelmSession&> OnSessionReady;

    // The configuration must outlive the session. The map must exist in it.
    QelmSession(const Setup& setup, const QelmConfig& config);
    ~QelmSession();
    QelmSession(const QelmSession&) = delete;
    QelmSession& operator=(const QelmSession&) = delete;
    // Null, with the reason in the log, for a replay that can't be run.
    static std::unique_ptr<QelmSession> CreateSessionFromReplay(const QelmReplay& replay, const QelmConfig& config,
                                                                bool isServer, bool forceRingBuffer, bool addAllInput);

    // Setting up, before the first frame. A replay or a server for online clients says so before it creates runners.
    // So does an authority that records: a replay always counts down like a client.
    void SetIsReplay() { _isReplay = true; }
    void RecordReplay() { _recordReplay = true; }
    PlayerEntity& CreatePlayer(Vector2D position, const AnimalState& animalState, bool localPlayer,
                               const BotSetup* botSetup = nullptr);
    Vector2D GetPlayerSpawnPos(int playerIndex) const;
    void TriggerOnSessionReady() { OnSessionReady.Raise(*this); }

    // The frame.
    void FixedUpdate(int offset = 0, bool inRewind = false);
    int GetFrameCounter() const { return _frameCounter; }  // of the frame being simulated, or the next one
    int GetCountdownFrames() const;
    float GetFinishTime() const;  // race time in seconds
    int GetFinishTimeInMilliSeconds() const;
    Event<int, int, bool> OnFrameSimulatedEvent;  // frame, offset, inRewind

    // The race's end.
    bool GameOver() const { return _gameState == QelmSessionState::GameOver; }
    bool ShouldUpdateSession() const { return !GameOver(); }
    void SetQelmSessionState(QelmSessionState state) { _gameState = state; }
    void ClientCheckFinish();          // a client, after each frame
    void GotGameResultHardShutdown();  // the server has sent the result
    void FinishPrematurely();          // for testers: puts everybody behind the finish line
    void SetDisconnected(PlayerEntity& runner);
    void ReturnAllStateRingbuffers();

    // Roles and data.
    bool IsServer() const { return _setup.isServer; }
    bool IsClient() const { return !_setup.isServer; }
    bool IsReplay() const { return _isReplay; }
    bool RecordingReplay() const { return _recordReplay; }
    bool UseRingBuffer() const { return IsClient() || _setup.forceRingBuffer; }
    GameMode GetGameMode() const { return _setup.gameMode; }
    int GetMapId() const { return _setup.mapId; }
    int64_t GetRandomSeed() const { return _setup.randomSeed; }
    const QelmConfig& GetConfig() const { return _config; }
    NOX::NOXInstance& GetPhysicsInstance() { return *_physicsInstance; }
    NOX::NOXRandom& GetRandom() { return _random; }
    NOX::NOXRandom& GetBotRandom() { return _botRandom; }
    SessionState& GetState(int offset) const { return _stateRingBuffer.Get(offset); }

    // Creation of entities while the race runs. An id is used up even when the creation is refused.
    Entity* CreateGameplay(int offset, int type, Vector2D position, const TerrainChunk* chunk);
    PowerupEntity* CreatePowerup(int offset, int type, Vector2D position, int ownerId, const QelmInput& input);
    void RemoveEntity(Entity& entity, int offset, bool inRewind);

    // Look-ups; null when there is none.
    Entity* GetEntity(int id) const { return GetIdHolders(id).living; }
    PlayerEntity* GetPlayer(int id) const;
    PowerupEntity* GetPowerup(int id) const;
    template <class T>
    T* TryGetPowerup(int id) const {
        return dynamic_cast<T*>(GetPowerup(id));
    }
    Entity* GetRecentlyRemovedEntity(int id) const { return GetIdHolders(id).removed; }
    GameplayEntity* GetGameplayEntityByGameplayObjectId(int gameplayObjectId) const;
    const std::vector<Entity*>& GetAllEntities() const { return _allEntities; }  // in the order of creation
    const std::vector<PlayerEntity*>& GetAllPlayers() const { return _players; }
    std::vector<PowerupEntity*> GetActiveSpatialPowerups() const;
    template <class T>
    T* TryGetSessionBehaviorOfType() const {
        for (const auto& behavior : _sessionBehaviorList) {
            if (T* found = dynamic_cast<T*>(behavior.get())) return found;
        }
        return nullptr;
    }

    // The standing of the race at an offset.
    const std::vector<PlayerEntity*>& GetPlayersByRacePosition(int offset);  // valid until the next call
    PlayerEntity* GetPlayerByRacePosition(int racePosition, int offset) const;
    PlayerEntity* GetTeamMate(const PlayerEntity& runner) const;
    int GetRacePositionWithoutTeammate(const PlayerEntity& runner, int offset) const;
    // The next rival in that direction who still races; runners of the team don't count.
    PlayerEntity* GetEnemyPlayerAhead(int racePosition, int teamId, int offset);
    PlayerEntity* GetEnemyPlayerBehind(int racePosition, int teamId, int offset);

    // Powerup drops.
    const DropTable* GetDropTable(const PlayerEntity& runner, int offset);  // null, logged, when the tables lack it
    const std::vector<PowerupCategory>& FilterInvalidPowerupDropsForPlayer(PlayerEntity& runner,
                                                                           std::span<const PowerupCategory> categories,
                                                                           int offset);  // valid until the next call
    void OnPowerupCategoryDrop(PlayerEntity& receivingPlayer, PowerupCategory category, int offset);

    // Events for those who show the race.
    const std::vector<QelmEvent>& GetEventsToFlush() const { return _eventsToFlush; }
    void AddEventToFlush(const QelmEvent& event) { _eventsToFlush.push_back(event); }
    void FlushAllEvents() { _eventsToFlush.clear(); }
    void AddFrameEvent_Hit(Entity& source, Entity& target, FrameEvent::ReactionFlags reaction);
    void AddFrameEvent_Block(Entity& source, Entity& blocked);
    const std::vector<FrameEvent>& GetAllFrameEvents() const { return _frameEvents; }  // oldest first
    std::vector<FrameEvent> GetFrameEventsForEntity(const Entity& source) const;
    std::vector<FrameEvent> GetFrameEventsForEntityType(int entityType) const;
    void RemoveAllPastEvents(int upToFrame);
    void ClearAllFrameEvents() { _frameEvents.clear(); }

    // The server's state (server_state.cpp). Messages are read oldest first, then UpdateLastServerFrame is called, then
    // the frames since the first difference are computed again.
    // What is unreadable changes nothing, and the rest of its message is lost.
    enum class ReadResult { Complete, Ignored, Unreadable };
    ReadResult ReadStateData(NOXBitStream& stream, int offset, StateSyncResult& syncResult);
    // A block that is older than the last one applied is read past and ignored.
    ReadResult ReadStateData_Resync(NOXBitStream& stream, int offset, int resyncFrame, StateSyncResult& syncResult);
    // Whether a full state agrees with this session's, in all that both know.
    bool ReadStateData_Compare(NOXBitStream& stream, int offset) const;
    void Rewind(int framesToRewind);  // nothing happens beyond the history
    void FastForward(int framesToFastForward);
    int GetInputHorizon() const;  // the frame up to which the server has confirmed everybody's inputs
    void UpdateLastServerFrame();
    int GetLastConfirmedServerFrame() const { return _lastConfirmedServerFrame; }  // -1 before the first
    int GetServerConfirmedFrameOffset() const;
    int GetLastResyncedFrame() const { return _lastResyncedFrame; }
    // What an authority sends to one runner; confirmedStates: the last frame that the receiver has confirmed, by
    // entity.
    void WriteStateDataForPlayer(const PlayerEntity& receiver, NOXBitStream& stream,
                                 const std::unordered_map<int, int>& confirmedStates,
                                 std::span<Entity* const> entities);
    void WriteFullState(NOXBitStream& stream) const;
    void WriteInputsForAllPlayers(const PlayerEntity& receiver, NOXBitStream& stream);
    int GetHashCode(int offset = 0) const;

    QelmReplay CreateReplay() const;

    int LocalPlayerId = 0;
    bool LocalGameOffline = false;
    bool Onboarding = false;  // the tutorial race, which has no frame limit
    int OnboardingData = 0;   // the powerup that the tutorial hands out
    int NumPlayersFinished = 0;
    int NumDisconnected = 0;
    int NumActiveBots = 0;
    Fixed FallThroughTeleportLineY;  // runners below are rescued
    Vector2D PlayerSpawnPos;
    Vector2D FinishLinePos;
    std::vector<PowerupBoxEntity*> PowerupBoxes;    // in map order
    std::vector<GameplayEntity*> GameplayEntities;  // in map order
    GameStatistics GameStats{MaxNumberOfPlayers};
    Qelm::AI AI{*this};

private:
    // After a rollback an id is given again.
    struct IdHolders {
        Entity* living = nullptr;
        Entity* removed = nullptr;  // the last one
    };

    void LoadGame();
    int DrawEntityId(int offset);
    IdHolders GetIdHolders(int id) const {
        return id >= 0 && id < std::ssize(_entitiesById) ? _entitiesById[id] : IdHolders();
    }
    // Entities live as long as the session.
    template <std::derived_from<Entity> T>
    T& Own(std::unique_ptr<T> entity) {
        return static_cast<T&>(*_ownedEntities.emplace_back(std::move(entity)));
    }
    void AddEntity(Entity& entity);
    void ForceFinish(int offset);
    void AddFrameEvent(FrameEvent event);
    PowerupEntity& MakePowerup(int offset, const EntityHeader& header, Vector2D position, int ownerId,
                               const QelmInput& input);
    void Announce(Entity& entity);  // registers it and queues its event

    // Each gives the type of the record's entity, or nothing when the record can't be read.
    std::optional<int> ReadDeltaRecord(NOXBitStream& stream, int id, int offset, int lastType,
                                       StateSyncResult& syncResult);
    std::optional<int> ReadFullRecord(NOXBitStream& stream, int id, int offset, int lastType,
                                      StateSyncResult& syncResult);
    // With the server's id and without OnCreated.
    PowerupEntity& CreatePowerupFromServer(int offset, const EntityHeader& header, EntityState& state);
    void RemovePowerupsReplacedBy(const FullState& fullState, int offset, int resyncFrame);

    const Setup _setup;
    const QelmConfig& _config;
    bool _isReplay = false;
    bool _recordReplay = false;
    int _frameCounter = 0;
    QelmSessionState _gameState = QelmSessionState::Idle;
    NOX::NOXRandom _random;
    NOX::NOXRandom _botRandom;
    StateRingBuffer<std::unique_ptr<SessionState>> _stateRingBuffer;

    std::vector<std::unique_ptr<Entity>> _ownedEntities;
    std::unique_ptr<NOX::NOXInstance> _physicsInstance;
    std::vector<IdHolders> _entitiesById;
    std::vector<Entity*> _allEntities;
    std::vector<PlayerEntity*> _players;
    std::vector<PlayerEntity*> _playersByRacePosition;
    std::vector<std::unique_ptr<SessionBehavior>> _sessionBehaviorList;
    std::vector<PowerupCategory> _validCategoryCache;

    std::vector<QelmEvent> _eventsToFlush;
    std::vector<FrameEvent> _frameEvents;

    std::unordered_map<int, int> _idsReceivedFromServer;  // entity id to the frame of its first full record
    int _lastResyncedFrame = -1;
    int _lastConfirmedServerFrame = -1;
};

}  // namespace Vantrell::Qelm
