// Turns an online race into analytics events: its start, its quality, its outcome, and what the trackers on the same
// object have seen.
#include "app/services/kv_analytics.h"
#include "model/account/statistics.h"
#include "model/display/race_geometry.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/match/game_session_data.h"
#include "model/social/party.h"
#include "model/storage.h"
#include "platform/drawing/camera.h"
#include "platform/objects/object_fields.h"
#include "race/driver/game_controller.h"

namespace Vantrell::Game {

// What GameLogger asks of the components beside it at the end of a race. A new tracker only has to
// implement this and sit on the same object; its parameters then join game_over_extras.
class IInGameTracker {
public:
    virtual ~IInGameTracker() = default;
    virtual void AddTrackedParameters(AnalyticsParameters& parameters) const = 0;

protected:
    // Null during the countdown and once the session has stopped updating, so trackers measure
    // only actual running. The comparison is strict: with a countdown of 90 frames, frame 90 gives
    // 0 and is left out, and frame 91 is the first to count.
    static const GameController* FindRunningRace() {
        const GameController* race = GameController::Instance();
        return race && race->GetFramesToStart() < 0 && race->Session().ShouldUpdateSession() ? race : nullptr;
    }
};

// How much of the race the player spent in company.
class OnScreenTracker final : public Component, public IInGameTracker {
public:
    static const ObjectType<OnScreenTracker> Type;

    void AddTrackedParameters(AnalyticsParameters& parameters) const override {
        // At least 1, so a race that ended before any frame was counted reports rates of 0 instead
        // of dividing by zero. As a double it also keeps the fraction: 300 of 1200 frames give
        // 0.25.
        const double frames = std::max(_frames, 1);
        parameters.emplace_back("player_on_screen_rate", _framesWithPlayersOnScreen / frames);
        parameters.emplace_back("all_players_on_screen_rate", _framesWithAllPlayersOnScreen / frames);
    }

private:
    void OnFrame() override {
        const GameController* race = FindRunningRace();
        const Camera* camera = Camera::GetMain();
        // Counting stops when the server confirms the player's finish, so watching the others
        // afterwards doesn't change the rates.
        if (!race || !camera || race->HasLocalPlayerFinished(true)) return;
        const auto& runners = race->Session().GetAllPlayers();
        const auto seen = std::ranges::count_if(runners, [&](const Qelm::PlayerEntity* runner) {
            const Vector3 place = camera->WorldToViewport(Utils::MathUtil::ToVector3(runner->GetPosition(0)));
            // The viewport runs from 0 to 1 both ways, whatever the screen's size. The own runner
            // is left out, as it would otherwise count as company.
            return !runner->IsLocalPlayer && Rect{{0, 0}, {1, 1}}.Contains(place.XY());
        });
        ++_frames;
        _framesWithPlayersOnScreen += seen > 0;
        // The own runner is in the list but not in seen, hence the 1: among 10 runners, 9 must be
        // visible.
        _framesWithAllPlayersOnScreen += seen == std::ssize(runners) - 1;
    }

    int _frames = 0, _framesWithPlayersOnScreen = 0, _framesWithAllPlayersOnScreen = 0;
};

const ObjectType<OnScreenTracker> OnScreenTracker::Type{"OnScreenTracker"};

// Runners who trade places neck and neck haven't overtaken each other.
class OvertakingTracker final : public Component, public IInGameTracker {
public:
    static const ObjectType<OvertakingTracker> Type;

    void AddTrackedParameters(AnalyticsParameters& parameters) const override {
        parameters.emplace_back("starting_position", _startingPosition);
        parameters.emplace_back("overtakings", _overtakings);
    }

private:
    void OnFrame() override {
        const GameController* race = FindRunningRace();
        if (!race) return;
        const Qelm::PlayerEntity& own = *race->LocalPlayerEntity;
        // Zero means that no running frame has been looked at yet. That first frame only records
        // who is ahead; it counts no overtaking.
        const bool isStart = _startingPosition == 0;
        if (isStart) _startingPosition = own.GetRacePosition(0);
        for (const Qelm::PlayerEntity* other : race->Session().GetAllPlayers()) {
            // A lower race position is further ahead.
            const bool isAhead = own.GetRacePosition(0) < other->GetRacePosition(0);
            // The remembered order changes only at more than 0.5 apart in X. Passing someone by
            // 0.3 changes nothing yet; at 0.6 it counts once. Falling clearly behind and passing
            // again counts anew.
            const bool isClear =
                std::abs(NOX::FixedMath::ToFloat(own.GetPosition(0).X - other->GetPosition(0).X)) > 0.5f;
            if (!isStart && !isClear) continue;
            const bool wasAhead = std::exchange(_aheadOfOtherPlayers[other->PlayerIndex], isAhead);
            _overtakings += isAhead && !wasAhead && !isStart;
        }
    }

    int _overtakings = 0, _startingPosition = 0;
    // Indexed by PlayerIndex, which must stay below MaxNumberOfPlayers. It holds the last clear
    // order, not the current one.
    std::array<bool, Qelm::QelmSession::MaxNumberOfPlayers> _aheadOfOtherPlayers{};
};

const ObjectType<OvertakingTracker> OvertakingTracker::Type{"OvertakingTracker"};

// Sends game_started shortly before the start, and up to three events when the controller raises
// OnGameOver. All carry the match id as game_id, which ties them together.
class GameLogger final : public Component {
public:
    static const ObjectType<GameLogger> Type;

private:
    void OnStart() override {
        _race = GameController::Instance();
        const Match* match = Storage::GameSessionData->GetMatch();
        // Offline races and races without match data are not logged. Returning here also skips the
        // subscription, so no outcome is sent for them either.
        if (!_race || _race->IsLocalGame() || !match) return SetEnabled(false);
        _matchId = match->matchId;
        _humans = match->GetNumberOfHumans();
        const Qelm::GameMode mode = _race->GetGameMode();
        // Read at the start, since the controller raises the number of games played around the
        // end: after OnGameOver for a finish, but before it for a forfeit. Custom games never
        // count as first.
        _isFirstGame = mode != Qelm::GameMode::CustomGame && Storage::Statistics->GetGamesPlayed(mode, false) == 0;
        _gameOver = _race->OnGameOver.Subscribe<&GameLogger::LogGameOverStats>(this);
    }

    void OnFrame() override {
        // Waits until fewer than 90 frames, three seconds, are left before the start.
        if (_race->GetFramesToStart() >= 3 * GameController::FramesPerSecond) return;
        // Comes before the check below, so the decision whether to log is made once and not again
        // in each frame.
        SetEnabled(false);
        if (!KVAnalytics::ShouldLogTechnicalEvent()) return;
        Log("game_started", {{"game_mode", NameOf(_race->GetGameMode())}, {"first_game", _isFirstGame}});
    }

    void LogGameOverStats(GameOverType type) const {
        // Kept apart so that game_over_extras can be left out when no tracker has added anything.
        AnalyticsParameters quality, extras;
        _race->AttachQualityMetrics(quality);
        for (const IInGameTracker* tracker : GetComponents<IInGameTracker>()) tracker->AddTrackedParameters(extras);
        Log("game_quality", quality);
        Log("game_over", DescribeOutcome(type));
        if (!extras.empty()) Log("game_over_extras", extras);
    }

    AnalyticsParameters DescribeOutcome(GameOverType type) const {
        const Qelm::PlayerState& state = _race->LocalPlayerEntity->GetPlayerState(0);
        const Qelm::AnimalState& animal = Storage::Animals->GetCurrent();
        const Party* party = Current<Hooks>().CurrentParty();
        // A party of one is no party: it reports size 0 and friend_game "False".
        const int partySize = party && party->Count() > 1 ? party->Count() : 0;
        return {
            {"position", state.RacePosition},
            {"finish_time", static_cast<double>(state.FinishFrame) / GameController::FramesPerSecond},
            {"friend_game", std::string(partySize > 0 ? "True" : "False")},
            {"party_size", partySize},
            {"human_count", _humans},
            {"first_game", _isFirstGame},
            {"animal_id", std::to_string(animal.id)},
            {"animal_level", std::to_string(animal.level)},
            {"animal_trophies", animal.trophies},
            {"animal_free_tryout", !Storage::Inventory->HasItem(animal.id)},
            {"loadout_aggressive", animal.powerupLoadout.Offensive()},
            {"loadout_defensive", animal.powerupLoadout.Defensive()},
            {"loadout_trap", animal.powerupLoadout.Trap()},
            {"loadout_global", animal.powerupLoadout.Global()},
            {"loadout_blueshell", animal.powerupLoadout.Equalizer()},
            {"loadout_special", animal.powerupLoadout.Special()},
            {"map_id", _race->Session().GetMapId()},
            {"game_mode", NameOf(_race->GetGameMode())},
            {"game_status", NameOf(type)},
        };
    }

    // Takes the parameters by value, so adding game_id doesn't touch the caller's list.
    void Log(std::string_view event, AnalyticsParameters parameters) const {
        parameters.emplace_back("game_id", _matchId);
        BaseAnalyticCall::LogEvent(event, parameters);
    }

    // Uses the value as an index, so DeclaredNames must list the values in their numeric order
    // from 0. DisconnectReadTimeout is 2 and finds the third pair.
    static std::string NameOf(auto value) { return DeclaredNames(value).at(static_cast<size_t>(value)).second; }

    Ref<GameController> _race;
    std::string _matchId;
    int _humans = 0;
    bool _isFirstGame = false;
    Subscription _gameOver;
};

const ObjectType<GameLogger> GameLogger::Type{"GameLogger"};

}  // namespace Vantrell::Game
