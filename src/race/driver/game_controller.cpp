#include "race/driver/game_controller.h"

#include <cmath>

#include "app/audio/ambience.h"
#include "app/audio/audio_pool.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "app/services/analytic_call.h"
#include "foundation/services/chance.h"
#include "model/account/device_settings.h"
#include "model/config/config.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/match/game_session_data.h"
#include "model/storage.h"
#include "net/gameserver/lobby.h"
#include "platform/drawing/drawing.h"
#include "platform/frame/routine.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "race/actors/actor_factory.h"
#include "race/controls/input_controller.h"
#include "race/driver/fps_sampler.h"
#include "race/driver/game_setup.h"
#include "race/driver/race_connection.h"
#include "race/hud/countdown.h"
#include "race/tutorial/onboarding.h"
#include "simulation/behaviors/rules/game_modes.h"
#include "simulation/config/qelm_config.h"

namespace Vantrell::Game {

using namespace Qelm;

const ObjectType<GameController> GameController::Type{
    "GameController",
    Required<&GameController::_input>(),
    Required<&GameController::_fpsSampler>(),
    Field<&GameController::_activeInRace>(),
    Operation<&GameController::SendPrematureFinish>(),
    Operation<&GameController::Leave>(),
};

namespace {

struct LatestRace {
    std::unique_ptr<QelmSession> session;
    Ref<GameController> controller;
};

std::optional<int> FindOpenTrack() {
    for (const MapSceneIndex& track : Config::QelmConfig().GetMapSceneIndices()) {
        if (Current<World>().Scenes.Find(track.Filename)) return track.MapId;
    }
    return {};
}

// The screens before the race are seen once more in its first frame, which may take long.
Routine ActivateAfterThisFrame(std::vector<Ref<SceneObject>> parts) {
    co_await EndOfFrame();
    for (SceneObject* part : parts) part->SetActive(true);
}

}  // namespace

GameController* GameController::Instance() { return InWorld<LatestRace>().controller; }

QelmSession* GameController::GetSession() {
    const GameController* race = Instance();
    return race ? race->_session : nullptr;
}

void GameController::GotoMainMenu(const std::function<void()>& then) {
    SceneManager::Load(Scene::MainMenu, LoadMode::Single);
    if (then) then();
}

bool GameController::HasLocalPlayerFinished(bool mustBeServerConfirmed) const {
    return mustBeServerConfirmed ? LocalPlayerEntity->ServerConfirmedDone : LocalPlayerEntity->HasFinishedRace(0);
}

const QelmTeam* GameController::GetWinningTeam() const {
    const auto* duos = _session->TryGetSessionBehaviorOfType<DuosBehavior>();
    return duos ? duos->GetWinningTeam() : nullptr;
}

int64_t GameController::GetHalfRTT() const {
    const auto* module = FindModule();
    return module ? module->GetHalfRTT() : _stagedHalfRTT;
}

// A little more than the true count, which leaves room for jitter.
int GameController::GetRTTInFrames() const { return static_cast<int>(std::ceil(2 * GetHalfRTT() / 30.0)); }

int GameController::GetLastResyncFrame() const { return GetDriver() ? GetDriver()->GetLastResyncFrame() : 0; }

Network::GameServerModule* GameController::FindModule() const {
    return _localGame ? nullptr : RaceConnection::FindModule();
}

void GameController::OnFrame() {
    if (!_hasBegun) {
        if (const auto mapId = FindOpenTrack()) Begin(*mapId);
    }
    if (!_session || _isBrokenOff) return;

    if (_localGame) {
        RunOfflineFrames();
        if (_session->GameOver() && !std::exchange(_savedResult, true)) SaveOfflineResult();
    } else {
        RunDueFrames(Storage::GameSessionData->GetStopWatchTime(), FrameTime::Now().UnscaledStep * 1000);
        WatchConnection();
        CheckOnlineEnd();
    }
}

void GameController::Begin(int mapId) {
    _hasBegun = true;
    GameSessionData& data = *Storage::GameSessionData;
    data.Result.reset();
    data.LocalPlayerResult.reset();
    _localGame = data.LocalGame;

    StagedRace staged = std::exchange(InWorld<StagedRace>(), {});
    _stagedHalfRTT = staged.HalfRTT;
    auto session = std::move(staged.Session);
    if (!session) session = _localGame ? CreateOfflineSession(mapId) : CreateOnlineSession();
    if (!session) return;
    _localGameFrames += session->GetFrameCounter();
    SceneManager::Unload(Scene::PreGame);
    SceneManager::Unload(Scene::MainMenu);
    _session = session.get();
    LocalPlayerEntity = _session->GetPlayer(_session->LocalPlayerId);
    InWorld<LatestRace>() = {std::move(session), this};
    if (!_localGame) SetUpOnlineServices();

    World& world = Current<World>();
    world.HasVerticalSync = false;
    world.FramesPerSecond = FramesPerSecond;
    world.Time.FixedStep = 1.0f / FramesPerSecond;
    constexpr int linesInLowQuality = 540;
    auto& drawing = world.Get<Drawing>();
    if (!Storage::DeviceSettings->PerformanceQuality()) drawing.MostLines = linesInLowQuality;
    drawing.KeepsPace = true;

    LoadingAssets::PrewarmLoadouts(*_session);
    HandleEvents(_session->GetEventsToFlush());
    _session->FlushAllEvents();
    StartRoutine(ActivateAfterThisFrame(_activeInRace));
    Countdown::Create();
    StartSound();
}

void GameController::StartSound() {
    QelmAudioPooler::GetAudioSourcePooler();
    if (LocalPlayerActor) QelmAudioPooler::SetLocalPlayerView(&LocalPlayerActor->GetTransform());
    if (const MapHeader* map = _session->GetConfig().GetMapHeader(_session->GetMapId())) {
        GetObject()->AddComponent<QelmAmbientController>()->Begin(map->theme,
                                                                  [this] { return GetFramesToStart() <= 0; });
    }
}

void GameController::LogBreadcrumb(std::string_view name) { BaseAnalyticCall::LogBreadcrumb(name); }

std::unique_ptr<QelmSession> GameController::CreateOfflineSession(int mapId) const {
    GameSessionData& data = *Storage::GameSessionData;
    data.StartGameWatch(Current<Clock>().UtcNow(), 0);
    data.SessionSeed = Current<Chance>().Next(10'000);
    if (Config::QelmConfig().MapExists(data.DevelopmentMapId)) mapId = data.DevelopmentMapId;
    data.ClearLocalGame();

    const GameSetup& setup = *Ref(FindAsset<GameSetup>(GameSetup::GetName()));
    AnimalState own = setup.Player.Outfit;
    const Animals& animals = *Storage::Animals;
    if (!Onboarding::Instance() && animals.HasAnimalState(animals.AnimalId())) own.id = animals.AnimalId();
    return setup.CreateSession(mapId, data.SessionSeed, own);
}

std::unique_ptr<QelmSession> GameController::CreateOnlineSession() const {
    const GameSessionData& data = *Storage::GameSessionData;
    RaceConnection* connection = RaceConnection::Find();
    if (connection && data.LobbyState && data.GetMatch()) {
        return Network::CreateClientSession(*data.LobbyState, *data.GetMatch(), data.SessionSeed, Config::QelmConfig(),
                                            *connection);
    }
    Core::Log::Loggers::Game.Warn("The race can't begin without its connection, lobby and match");
    GotoMainMenu([] { ModalDialogue::Show("MISC/ERROR_HEADER", "PRE_GAME/UNKNOWN_ERROR_BODY"); });
    return nullptr;
}

void GameController::SetUpOnlineServices() {
    BeginOnlineRace(*_session, GameConfiguration::GetMaxSimulationFramesAhead());
    _messages =
        Network::GameServerModule::OnReceiveGameServerMessageEvent.Subscribe<&GameController::GameServerCallback>(this);

    // Loading the track may have taken a while, in which nothing was read.
    const auto& module = *FindModule();
    if (module.UdpClient) module.UdpClient->ManuallyRefreshLastReadTimestampToNow();
    for (Socket::VantSocket* socket :
         std::array<Socket::VantSocket*, 2>{module.UdpClient.get(), module.TcpClient.get()}) {
        if (!socket) continue;
        socket->In.ResetSecondCounter();
        socket->Out.ResetSecondCounter();
    }
}

// Afterwards the session stands one frame beyond the clock.
void GameController::RunOfflineFrames() {
    _session->ClearAllFrameEvents();  // the last displayed frame has shown them
    _localGameFrames += FrameTime::Now().Step * FramesPerSecond;
    int behind = static_cast<int>(_localGameFrames) - GetFrameCounter();
    if (behind < 0) return;

    for (; behind >= 1 && _session->ShouldUpdateSession(); --behind) {
        SimulateOffline(behind <= 2 && GetFramesToStart() <= 0);
    }
    BeforeMainFrame();
    SimulateOffline(_session->ShouldUpdateSession());
    AfterMainFrame();
}

void GameController::SimulateOffline(bool takesInput) {
    const int targetFrame = GetFrameCounter() + RacePacing::InputBufferFrames;
    if (takesInput && !LocalPlayerEntity->GetInputInQueueWithFrame(targetFrame)) {
        LocalPlayerEntity->AddInput(GatherInput(targetFrame), false, GetFrameCounter());
    }
    _session->FixedUpdate();
    HandleEvents(_session->GetEventsToFlush());
    _session->FlushAllEvents();
}

QelmInput GameController::GatherInput(int frame) {
    OnInputGathered.Raise(GetFrameCounter());
    return _input->GatherSetInput(frame);
}

void GameController::HandleEvents(std::span<const QelmEvent> events) {
    if (events.empty()) return;
    for (const QelmEvent& event : ActorFactory::RelinkRecreated(events)) {
        if (event.EventType == QelmEvent::Type::CreateObject) {
            HandleCreate(event);
        } else {
            ActorFactory::Delete(event);
        }
    }
}

void GameController::HandleCreate(const QelmEvent& event) {
    if (event.EntityId >= 0 && (!event.Object || event.Object->IsRemoved())) return;
    if (!ActorFactory::Create(event, *_session, *GetObject())) return;
    if (event.Object == LocalPlayerEntity) LocalPlayerActor = ActorFactory::GetActor(event.EntityId);
    _fpsSampler->OnPowerupCreated();
}

void GameController::OnDestroy() {
    if (!_hasBegun) return;
    auto& drawing = Current<World>().Get<Drawing>();
    drawing.MostLines = INT32_MAX;
    drawing.KeepsPace = false;
    if (!_localGame) RaceConnection::Close();
    ActorFactory::OnShutdown();
    if (QelmAudioPooler::HasInitAudioPooler()) QelmAudioPooler::GetAudioSourcePooler()->Cleanup();
    if (_session) _session->ReturnAllStateRingbuffers();
}

}  // namespace Vantrell::Game
