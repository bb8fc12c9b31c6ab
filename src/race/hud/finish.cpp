// The end of a race as the player sees it: a banner with the place, and the way on to the results.
#include <algorithm>

#include "app/audio/ambience.h"
#include "app/audio/ui_sounds.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "foundation/text/ordinals.h"
#include "model/match/game_session_data.h"
#include "model/storage.h"
#include "platform/frame/frame_time.h"
#include "platform/frame/routine.h"
#include "platform/objects/object_fields.h"
#include "race/controls/gesture.h"
#include "race/driver/game_controller.h"
#include "race/track/map_info.h"
#include "simulation/config/qelm_config.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

class PlacementScreen final : public Component {
public:
    static const ObjectType<PlacementScreen> Type;

private:
    void OnStart() override {
        if (!GameController::Instance()) return;
        StartRoutine(PutControlsAway());
        StartRoutine(Announce());
    }

    // In duos, the player may come home at any time before or after the banner.
    Routine PutControlsAway() {
        const Qelm::PlayerEntity& own = *GameController::Instance()->LocalPlayerEntity;
        co_await Until([&] { return own.ServerConfirmedDone; });
        VantGesture::SequenceAllOut();
    }

    Routine Announce() {
        const Ref<GameController> race = GameController::Instance();
        const Qelm::PlayerEntity& own = *race->LocalPlayerEntity;
        const bool isDuos = race->GetGameMode() == Qelm::GameMode::TwoVsTwo;
        co_await Until([&] { return isDuos ? race->Session().NumPlayersFinished > 0 : own.ServerConfirmedDone; });
        const int delay = race->Session().GetConfig().RaceConfig.RaceEndStartDelay;
        co_await Seconds(static_cast<float>(delay) / GameController::FramesPerSecond);

        if (isDuos) {
            co_await Until([&] { return race->GetWinningTeam() != nullptr; });
            const bool hasWon = race->GetWinningTeam() == own.Team;
            StartRoutine(hasWon ? Show(_winBanner, "PlacementBanner") : Show(_loseBanner, "DuoLost"));
            co_await Until([&] { return own.ServerConfirmedDone; });
            FadeMusic(*race);
        } else {
            // Once all are home, the server may have seen them come in otherwise than this device.
            const auto& result = Storage::GameSessionData->LocalPlayerResult;
            const int place = std::max(result ? result->placement() : own.GetRacePosition(0), 1);
            const Ref<SceneObject> banner = _placeBanners[std::min<size_t>(place, _placeBanners.size()) - 1];
            banner->GetComponentInChildren<LocalizedText>(Inactive::Include)
                ->SetParameters({{"PLACEMENT", std::to_string(place)},
                                 {"SUFFIX", std::string(Utils::StringUtils::GetSuffixTerm(place))}});
            FadeMusic(*race);
            co_await Show(banner, "PlacementBanner");
        }
    }

    // Under the fanfare. Wind and birds stay for as long as somebody runs.
    static void FadeMusic(const GameController& race) {
        if (auto* track = race.GetObject()->GetComponent<QelmAmbientController>()) track->StopMusic();
    }

    Routine Show(Ref<SceneObject> banner, const char* sound) {
        banner->SetActive(true);
        PlayUiSound(sound, true);
        co_await RealSeconds(_showDuration);
        banner->GetComponent<Core::Sequencer>()->PlaySequenceWithTag("Hide");
    }

    std::vector<Ref<SceneObject>> _placeBanners;  // the last serves all places after it too
    Ref<SceneObject> _winBanner, _loseBanner;
    float _showDuration = 2;
};

const ObjectType<PlacementScreen> PlacementScreen::Type{
    "PlacementScreen",
    Field<&PlacementScreen::_placeBanners>(),
    Required<&PlacementScreen::_winBanner>(),
    Required<&PlacementScreen::_loseBanner>(),
    Field<&PlacementScreen::_showDuration>(),
};

// It shows once the player is home and the server has said what that was worth, and presses itself when all are home.
class ExitButton final : public Component {
public:
    static const ObjectType<ExitButton> Type;

private:
    static constexpr float DefaultDelay = 5;
    static constexpr float ResultMessageTimeout = 10;
    static constexpr float TimeUntilMovingOnToPostGame = 5;
    static constexpr float FadeTime = 0.5f;

    void OnLateFrame() override {
        GameController* race = GameController::Instance();
        if (!race) return;
        const Qelm::QelmSession& session = race->Session();
        const bool isSettled = race->IsLocalGame() || Storage::GameSessionData->HasStatistics();
        const auto running = session.GameOver() ? 0 : std::ranges::count_if(session.GetAllPlayers(), IsRunning);
        if (!_button->GetObject()->IsActiveSelf()) DecideToShow(*race, isSettled, running);

        if (running > 0) return;
        _timeWaitedAfterAllCrossedFinishLine += FrameTime::Now().Step;
        if (!isSettled || _timeWaitedAfterAllCrossedFinishLine <= TimeUntilMovingOnToPostGame) return;
        if (!std::exchange(_isFading, true)) _fadeSequencer->Play();
        if (_timeWaitedAfterAllCrossedFinishLine > TimeUntilMovingOnToPostGame + FadeTime) OnClick();
    }

    // Who is home may have left since.
    static bool IsRunning(const Qelm::PlayerEntity* runner) {
        return !runner->ServerConfirmedDone && !runner->IsDisconnected;
    }

    void DecideToShow(GameController& race, bool isSettled, std::ptrdiff_t running) {
        const bool isDecided = race.HasLocalPlayerFinished(true) &&
                               (race.GetGameMode() != Qelm::GameMode::TwoVsTwo || race.GetWinningTeam());
        _timeWaited = isDecided ? _timeWaited + FrameTime::Now().Step : 0;
        if (!isSettled) {
            if (_timeWaited <= ResultMessageTimeout || !race.TryBreakOff()) return;
            return GameController::GotoMainMenu(
                [] { ModalDialogue::Show("MISC/ERROR_HEADER", "IN_GAME/NO_POST_GAME_RESULTS_BODY"); });
        }
        if (race.IsLocalGame() ? !isDecided : _timeWaited <= DefaultDelay && running > 1) return;
        _button->GetObject()->SetActive(true);
        VantGesture::SequenceAllOut();
    }

    void OnClick() {
        GameController* race = GameController::Instance();
        if (!race || !race->TryBreakOff()) return;
        GameSessionData& data = *Storage::GameSessionData;
        const Qelm::QelmSession& session = race->Session();
        data.Results =
            std::make_shared<Results>(race->IsLocalGame() ? Results::CreateOfflineResults(session)
                                      : data.Result       ? Results::CreateOnlineResults(session)
                                                          : Results::CreateOnlinePartiallyCompleteResults(session));
        if (const MapInfo* map = FindComponent<MapInfo>()) data.Results->Look = map->Look;
        SceneManager::Load(Scene::PostGame, LoadMode::Single);
        if (!data.Result) return;
        race->CheckForPingWarning();
        GameController::CheckPerformanceWarning();
    }

    Ref<QelmButton> _button;
    Ref<Core::Sequencer> _fadeSequencer;

    float _timeWaited = 0;
    float _timeWaitedAfterAllCrossedFinishLine = 0;
    bool _isFading = false;
};

const ObjectType<ExitButton> ExitButton::Type{
    "ExitButton",
    Required<&ExitButton::_button>(),
    Required<&ExitButton::_fadeSequencer>(),
    Operation<&ExitButton::OnClick>(),
};

}  // namespace Vantrell::Game
