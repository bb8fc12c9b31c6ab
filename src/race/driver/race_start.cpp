// From the open track to the first frame: the session with its runners, how fast the world runs, and sound.
#include "app/audio/ambience.h"
#include "app/audio/audio_pool.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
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
#include "race/actors/actor_factory.h"
#include "race/driver/game_controller.h"
#include "race/driver/game_setup.h"
#include "race/driver/race_connection.h"
#include "race/hud/countdown.h"
#include "race/tutorial/onboarding.h"
#include "simulation/config/qelm_config.h"

namespace Vantrell::Game {

using namespace Qelm;

namespace {

// Starts a race on whichever configured track is already open. Begin clears the former results,
// takes a staged session or makes one, hands it to Take, and then sets the pace, handles the first
// events and starts the sound. An offline session is built from a GameSetup asset, an online one
// from the connection, lobby and match in the shared GameSessionData. If no session results, Begin
// stops before any screen is unloaded. The online services and the sound work on _session, so they
// have to come after Take.
std::optional<int> FindOpenTrack() {
    for (const MapSceneIndex& track : Config::QelmConfig().GetMapSceneIndices()) {
        if (Current<World>().Scenes.Find(track.Filename)) return track.MapId;
    }
    return {};
}

void SetPaceOfDisplay() {
    constexpr int linesInLowQuality = 540;
    World& world = Current<World>();
    world.HasVerticalSync = false;
    world.FramesPerSecond = GameController::FramesPerSecond;
    // The length of a step follows from the frame rate, so the two must be changed together: at 50
    // frames a second it would be 0.02 seconds.
    world.Time.FixedStep = 1.0f / GameController::FramesPerSecond;
    auto& drawing = world.Get<Drawing>();
    if (!Storage::DeviceSettings->PerformanceQuality()) drawing.MostLines = linesInLowQuality;
    drawing.KeepsPace = true;
    drawing.Pace.DareMore();
}

// The screens before the race are seen once more in its first frame, which may take long.
Routine ActivateAfterThisFrame(std::vector<Ref<SceneObject>> parts) {
    // The list is taken by value because the routine outlives the call that started it. A
    // reference would depend on the caller's list staying as it was until the frame ends.
    co_await EndOfFrame();
    for (SceneObject* part : parts) part->SetActive(true);
}

}  // namespace

void GameController::Begin() {
    const auto mapId = FindOpenTrack();
    // With no configured track open, nothing has been touched yet and _hasBegun keeps its value.
    if (!mapId) return;
    _hasBegun = true;
    GameSessionData& data = *Storage::GameSessionData;
    data.Result.reset();
    data.LocalPlayerResult.reset();
    // Kept in a member because CreateOfflineSession calls ClearLocalGame on this data, while the
    // choice is needed again further down.
    _localGame = data.LocalGame;

    // Moves the staged race out of the world and leaves an empty one, so that its session can't be
    // taken a second time.
    StagedRace staged = std::exchange(InWorld<StagedRace>(), {});
    _stagedHalfRTT = staged.HalfRTT;
    auto session = std::move(staged.Session);
    // A staged session comes first, for local and online races alike. One is made here just when
    // there is none.
    if (!session) session = _localGame ? CreateOfflineSession(*mapId) : CreateOnlineSession();
    if (!session) return;
    _localGameFrames += session->GetFrameCounter();
    SceneManager::Unload(Scene::PreGame);
    SceneManager::Unload(Scene::MainMenu);
    // The local pointer is empty after this move, so everything below goes through _session.
    Take(std::move(session));
    if (!_localGame) SetUpOnlineServices();

    SetPaceOfDisplay();

    LoadingAssets::PrewarmLoadouts(*_session);
    // The waiting events are handled before they are flushed. The other way round, those from the
    // session's beginning would be lost to the actors and the display.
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
        // The condition is asked later, when the ambience wants to know: it turns true once no
        // frames are left before the start.
        GetObject()->AddComponent<QelmAmbientController>()->Begin(map->theme,
                                                                  [this] { return GetFramesToStart() <= 0; });
    }
}

std::unique_ptr<QelmSession> GameController::CreateOfflineSession(int mapId) const {
    GameSessionData& data = *Storage::GameSessionData;
    data.StartGameWatch(Current<Clock>().Steady(), 0);
    data.SessionSeed = Current<Chance>().Next(10'000);
    // A development map replaces the open track's id, but only if the configuration knows it.
    if (Config::QelmConfig().MapExists(data.DevelopmentMapId)) mapId = data.DevelopmentMapId;
    data.ClearLocalGame();

    const GameSetup& setup = *Ref(FindAsset<GameSetup>(GameSetup::GetName()));
    AnimalState own = setup.Player.Outfit;
    const Animals& animals = *Storage::Animals;
    // The outfit comes from the setup. Outside the onboarding its animal is replaced by the
    // player's chosen one, provided that the player has a state for it.
    if (!Onboarding::Instance() && animals.HasAnimalState(animals.AnimalId())) own.id = animals.AnimalId();
    return setup.CreateSession(mapId, data.SessionSeed, own);
}

std::unique_ptr<QelmSession> GameController::CreateOnlineSession() const {
    const GameSessionData& data = *Storage::GameSessionData;
    RaceConnection* connection = RaceConnection::Find();
    // All three are needed, as the session is made from them. If one is missing, the player goes
    // back to the main menu with an error, and the null result ends Begin.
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
    // Without this the time spent loading would count as silence from the server.
    if (module.UdpClient) module.UdpClient->ManuallyRefreshLastReadTimestampToNow();
    for (Socket::VantSocket* socket :
         std::array<Socket::VantSocket*, 2>{module.UdpClient.get(), module.TcpClient.get()}) {
        if (!socket) continue;
        // The second counters start anew too, so that the traffic shown for the race doesn't
        // include what came before.
        socket->In.ResetSecondCounter();
        socket->Out.ResetSecondCounter();
    }
}

}  // namespace Vantrell::Game
