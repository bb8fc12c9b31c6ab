/*
 * Builds a race and drives it frame by frame, forwards and back. The constructor creates the rules
 * and then the map; FixedUpdate takes a frame through history, physics, entities, rules and AI in
 * a fixed order. An offset counts the frames back from the newest snapshot, so 0 is the present. A
 * correction calls Rewind and then FastForward with the same count, which returns _frameCounter to
 * where it was. The rest decides when the race is over.
 */
#include "simulation/session/qelm_session.h"

#include <algorithm>
#include <utility>

#include "simulation/behaviors/rules/session_rules.h"
#include "simulation/config/map_config.h"
#include "simulation/config/qelm_config.h"

namespace Vantrell::Qelm {

namespace {

// From the last to the first, with the count taken once: an entity that is created meanwhile joins the next pass, and
// one that removes itself doesn't disturb the walk.
void EachEntity(const std::vector<Entity*>& entities, auto visit) {
    for (size_t i = entities.size(); i-- > 0;) {
        // A visit can remove several entities at once. If the list shrinks from 5 to 2 during
        // index 4, the indices 3 and 2 are gone and are skipped.
        if (i < entities.size()) visit(*entities[i]);
    }
}

}  // namespace

Event<QelmSession&> QelmSession::OnSessionCreatedEvent;
Event<QelmSession&> QelmSession::OnSessionReady;

// Bots draw from a stream of their own, seeded one higher, so the number of their draws doesn't
// shift what others get from _random.
QelmSession::QelmSession(const Setup& setup, const QelmConfig& config)
    : _setup(setup),
      _config(config),
      _random(setup.randomSeed),
      _botRandom(NOX::Wrap::Add(setup.randomSeed, 1)),
      _stateRingBuffer([] { return std::make_unique<SessionState>(); }),
      _physicsInstance(std::make_unique<NOX::NOXInstance>(this)) {
    _eventsToFlush.reserve(64);
    _frameEvents.reserve(64);
    _validCategoryCache.reserve(8);
    _sessionBehaviorList = CreateSessionRules(*this);
    for (const auto& rule : _sessionBehaviorList) rule->SetupBehavior(0);
    LoadGame();
    OnSessionCreatedEvent.Raise(*this);
}

QelmSession::~QelmSession() = default;

void QelmSession::LoadGame() {
    const MapConfig& map = _config.GetMap(_setup.mapId);
    MapConfigBuilder::CreateTerrain(map, *this);
    MapConfigBuilder::CreateStaticGameplay(map, *this);
    FallThroughTeleportLineY = map.FallThroughTeleportLineY;
    PlayerSpawnPos = map.StartPosition;
    FinishLinePos = map.FinishPosition;
    // Two passes, so that an object's OnCreated can count on all the others having been through
    // PostSetupEntity.
    for (GameplayEntity* object : GameplayEntities) object->PostSetupEntity();
    for (GameplayEntity* object : GameplayEntities) object->OnCreated(0);

    constexpr Fixed margin = NOX::FixedMath::Create(100);
    _physicsInstance->CreateBucketContainers(PlayerSpawnPos.X - margin, FinishLinePos.X + margin);
}

Vector2D QelmSession::GetPlayerSpawnPos(int playerIndex) const {
    int slot = playerIndex;
    // Each rule gets the slot that the one before it returned. Slot 0 stands on the spawn point,
    // slot 2 two separations behind it.
    for (const auto& rule : _sessionBehaviorList) slot = rule->GetPlayerStartIndex(slot);
    const Fixed separation = NOX::FixedMath::Create(_config.RaceConfig.RaceStartSeparation, 100);
    return {PlayerSpawnPos.X - separation * slot, PlayerSpawnPos.Y};
}

void QelmSession::FixedUpdate(int offset, bool inRewind) {
    if (!inRewind && _frameCounter >= MaxFrameCount && !Onboarding) return;

    _stateRingBuffer.ShiftLocalState(offset, inRewind);
    if (UseRingBuffer()) {
        EachEntity(_allEntities, [&](Entity& entity) { entity.ShiftLocalState(_frameCounter, offset, inRewind); });
    }

    _physicsInstance->FixedUpdate(offset, _frameCounter, inRewind);
    _physicsInstance->ClampBodyPositions(-MaxPositionalValue, MaxPositionalValue, -MaxPositionalValue,
                                         MaxPositionalValue);

    constexpr Fixed physicsStep = QelmConfig::OneOverFrameLengthInMilliseconds;
    // Each phase runs over the whole list before the next begins, so a hook doesn't depend on its
    // entity's place in the list to find the earlier phase done.
    EachEntity(_allEntities, [&](Entity& entity) { entity.PreFixedUpdate(offset, inRewind, physicsStep, _config); });
    for (const auto& rule : _sessionBehaviorList) rule->PreFixedUpdate(offset, inRewind, physicsStep, _config);
    _physicsInstance->PostFixedUpdate(offset);
    EachEntity(_allEntities, [&](Entity& entity) { entity.FixedUpdate(offset, inRewind); });
    for (const auto& rule : _sessionBehaviorList) rule->FixedUpdate(offset, inRewind);
    EachEntity(_allEntities, [&](Entity& entity) { entity.PostFixedUpdate(offset, inRewind); });
    EachEntity(_allEntities, [&](Entity& entity) { entity.ApplyStates(offset); });
    AI.FixedUpdate(offset);

    OnFrameSimulatedEvent.Raise(_frameCounter, offset, inRewind);
    // Listeners above still get the number of the frame just computed. The limit is met on the
    // step from 8190 to 8191.
    if (++_frameCounter == MaxFrameCount) ForceFinish(offset);
}

void QelmSession::Rewind(int framesToRewind) {
    if (framesToRewind < 1 || framesToRewind > std::min(_frameCounter, RollbackWindow) || !UseRingBuffer()) return;
    const int frameBeforeRewind = _frameCounter;
    _frameCounter -= framesToRewind;
    EachEntity(_allEntities, [&](Entity& entity) { entity.Rewind(frameBeforeRewind, framesToRewind); });
    // With the counter at 100, a rewind by 3 sets it to 97 and drops the events of 97, 98 and 99.
    // Left in place, they would make AddFrameEvent discard the same hits when those frames run
    // again.
    std::erase_if(_frameEvents, [&](const FrameEvent& event) { return event.Frame >= _frameCounter; });
}

void QelmSession::FastForward(int framesToFastForward) {
    // Counting down makes the last frame land on offset 0: for 3 frames the offsets are 2, 1 and
    // 0.
    for (int offset = framesToFastForward - 1; offset >= 0; --offset) FixedUpdate(offset, true);
}

int QelmSession::GetCountdownFrames() const {
    return IsClient() || _isReplay ? QelmConfig::CountdownFrames : QelmConfig::CountdownFramesLocal;
}

float QelmSession::GetFinishTime() const {
    return static_cast<float>(_frameCounter - GetCountdownFrames()) / QelmConfig::FramesPerSecond;
}

int QelmSession::GetFinishTimeInMilliSeconds() const { return static_cast<int>(GetFinishTime() * 1000); }

void QelmSession::ForceFinish(int offset) {
    if (Onboarding) return;
    for (size_t i = _players.size(); i-- > 0;) {
        PlayerState& state = _players[i]->GetPlayerState(offset);
        if (state.FinishedRace) continue;
        _players[i]->OnFinishedRace(offset, state.RacePosition);
        state.FinishedRace = true;
        state.FinishFrame = _frameCounter - GetCountdownFrames();
        ++NumPlayersFinished;
    }
    _gameState = QelmSessionState::GameOver;
}

// Counts a finish only from the snapshot that the server has confirmed, because a rollback may
// undo a predicted one. With the counter at 120 and frame 100 confirmed, it looks at offset 20.
void QelmSession::ClientCheckFinish() {
    const int offset = std::max(_frameCounter - _lastConfirmedServerFrame, 0);
    if (_lastConfirmedServerFrame < 0 || offset > RollbackWindow) return;
    if (_lastConfirmedServerFrame < _lastResyncedFrame) return;  // what lies before a full state stays a guess
    for (PlayerEntity* player : _players) {
        if (player->ServerConfirmedDone || !player->HasFinishedRace(offset)) continue;
        player->ServerConfirmedDone = true;
        ++NumPlayersFinished;
    }
    if (NumPlayersFinished >= std::ssize(_players)) _gameState = QelmSessionState::GameOver;
}

void QelmSession::GotGameResultHardShutdown() {
    _gameState = QelmSessionState::GameOver;
    // Set, not added to, since ClientCheckFinish may have counted some of them before.
    NumPlayersFinished = static_cast<int>(_players.size());
    for (PlayerEntity* player : _players) player->ServerConfirmedDone = player->GetPlayerState(0).FinishedRace = true;
}

void QelmSession::FinishPrematurely() {
    // In the past as well, so that no rollback brings anybody back.
    for (PlayerEntity* player : _players) {
        // Oldest first, so that the last ApplyStates is that of offset 0 and leaves the runner in
        // the present.
        for (int offset = UseRingBuffer() ? RollbackWindow : 0; offset >= 0; --offset) {
            player->GetPlayerState(offset).BodyState.Position.X = FinishLinePos.X + 1_raw;
            player->ApplyStates(offset);
        }
    }
}

void QelmSession::SetDisconnected(PlayerEntity& runner) {
    if (!std::exchange(runner.IsDisconnected, true)) ++NumDisconnected;
}

void QelmSession::ReturnAllStateRingbuffers() {
    for (Entity* entity : _allEntities) entity->ReturnStateRingbuffer();
}

int QelmSession::GetHashCode(int offset) const {
    const auto seed = static_cast<uint64_t>(_setup.randomSeed);
    auto hash = static_cast<uint32_t>(seed ^ seed >> 32);
    for (const Entity* entity : _allEntities) {
        // With the counter at 50 and offset 2, entities created in frame 48 or later weren't there
        // yet and are left out.
        if (entity->GetFrameCreated() >= _frameCounter - offset || entity->ScheduledForDeletion(offset)) continue;
        hash = hash * 31 + static_cast<uint32_t>(entity->GetHashCode(offset));
    }
    return static_cast<int>(hash);
}

}  // namespace Vantrell::Qelm
