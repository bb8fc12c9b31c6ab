/*
 * Advances one race by the simulation frames due in each displayed frame and keeps its views in
 * step with the session's events. Offline it counts frames from elapsed time, gathers input itself
 * and saves the result once. Online it hands the clock to RunDueFrames, then checks the connection
 * and the end. Take must have supplied a session before either path runs, and a race that has been
 * broken off stops advancing. The session is kept apart from the controller, so views and a repeat
 * race can still read it afterwards.
 */
#include "race/driver/game_controller.h"

#include <cmath>

#include "app/audio/audio_pool.h"
#include "app/audio/music.h"
#include "app/screens/scene_manager.h"
#include "app/services/analytic_call.h"
#include "model/account/player_account.h"
#include "model/match/game_session_data.h"
#include "model/storage.h"
#include "platform/drawing/drawing.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "race/actors/actor_factory.h"
#include "race/controls/input_controller.h"
#include "race/driver/fps_sampler.h"
#include "race/driver/race_connection.h"
#include "race/hud/in_game.h"
#include "simulation/behaviors/rules/game_modes.h"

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

// Owns the session, while the controller holds only a plain pointer to it. Replacing this value is
// what destroys the preceding race's session.
struct LatestRace {
    std::unique_ptr<QelmSession> session;
    Ref<GameController> controller;
};

}  // namespace

GameController* GameController::Instance() { return InWorld<LatestRace>().controller; }

QelmSession* GameController::GetSession() {
    const GameController* race = Instance();
    return race ? race->_session : nullptr;
}

void GameController::GotoMainMenu(const std::function<void()>& then) {
    // Leaving this way counts as lost only for a race with a server.
    Storage::GameSessionData->IsLost = !Storage::GameSessionData->LocalGame;
    SceneManager::Load(Scene::MainMenu, LoadMode::Single);
    if (then) then();
}

bool GameController::TryRaceAgain() {
    // Asks the kept session instead of GetSession(), which is null once the controller is gone.
    const QelmSession* latest = InWorld<LatestRace>().session.get();
    if (!latest || !latest->LocalGameOffline || Storage::Account->HasPlayerId()) return false;
    QelmMusicController::StopMainTheme(false);
    InGame::LoadLocalRace(latest->GetMapId());
    return true;
}

// Pointer and local player are looked up before the move empties the argument. Storing the pair
// comes last, so whoever finds Instance() also finds LocalPlayerEntity set.
void GameController::Take(std::unique_ptr<QelmSession> session) {
    _session = session.get();
    LocalPlayerEntity = _session->GetPlayer(_session->LocalPlayerId);
    InWorld<LatestRace>() = {std::move(session), this};
}

// Online, the unconfirmed answer comes from this device's own simulation and can be ahead of the
// server's.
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
    if (!_hasBegun) Begin();
    if (!_session || _isBrokenOff) return;

    if (_localGame) {
        RunOfflineFrames();
        // The flag is set only once GameOver() holds, because && doesn't reach the exchange before
        // that. The result is therefore saved a single time, though this runs in each displayed
        // frame.
        if (_session->GameOver() && !std::exchange(_savedResult, true)) SaveOfflineResult();
    } else {
        RunDueFrames(Storage::GameSessionData->GetStopWatchTime(), FrameTime::Now().UnscaledStep * 1000);
        WatchConnection();
        CheckOnlineEnd();
    }
}

// Afterwards the session stands one frame beyond the clock.
void GameController::RunOfflineFrames() {
    _session->ClearAllFrameEvents();  // the last displayed frame has shown them
    _localGameFrames += FrameTime::Now().Step * FramesPerSecond;
    // With the clock at 7.4 and the session at frame 5, behind is 2: the loop simulates two frames
    // and the main frame a third, which leaves the session at 8. At 7.9 behind is -1 and nothing
    // is due.
    int behind = static_cast<int>(_localGameFrames) - GetFrameCounter();
    if (behind < 0) return;

    for (; behind >= 1 && _session->ShouldUpdateSession(); --behind) {
        // While catching up, only the last two frames before the main one take input, and only
        // after the countdown.
        SimulateOffline(behind <= 2 && GetFramesToStart() <= 0);
    }
    BeforeMainFrame();
    // The main frame runs even when the session no longer updates, but then takes no input.
    SimulateOffline(_session->ShouldUpdateSession());
    AfterMainFrame();
}

void GameController::SimulateOffline(bool takesInput) {
    const int targetFrame = GetFrameCounter() + RacePacing::InputBufferFrames;
    // Input is meant for a frame InputBufferFrames ahead. One that is already queued for that
    // frame is kept, so each target gets at most one.
    if (takesInput && !LocalPlayerEntity->GetInputInQueueWithFrame(targetFrame)) {
        LocalPlayerEntity->AddInput(GatherInput(targetFrame), false, GetFrameCounter());
    }
    _session->FixedUpdate();
    // Views must hear of the events before the flush.
    HandleEvents(_session->GetEventsToFlush());
    _session->FlushAllEvents();
}

void GameController::LogBreadcrumb(std::string_view name) { BaseAnalyticCall::LogBreadcrumb(name); }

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
    // Entities that are already gone get no view. Negative ids skip this check, so such events may
    // come without an object.
    if (event.EntityId >= 0 && (!event.Object || event.Object->IsRemoved())) return;
    if (!ActorFactory::Create(event, *_session, *GetObject())) return;
    if (event.Object == LocalPlayerEntity) LocalPlayerActor = ActorFactory::GetActor(event.EntityId);
    _fpsSampler->OnPowerupCreated();
}

void GameController::OnDestroy() {
    // Without Begin, the shared drawing, connection and audio state is left alone.
    if (!_hasBegun) return;
    auto& drawing = Current<World>().Get<Drawing>();
    drawing.MostLines = INT32_MAX;
    drawing.KeepsPace = false;
    if (!_localGame) RaceConnection::Close();
    ActorFactory::OnShutdown();
    if (QelmAudioPooler::HasInitAudioPooler()) QelmAudioPooler::GetAudioSourcePooler()->Cleanup();
    // Comes after the actor factory has shut down. The session object itself stays in LatestRace.
    if (_session) _session->ReturnAllStateRingbuffers();
}

}  // namespace Vantrell::Game
