// The ways in which a race ends for this player: the finish, the server's result, being dropped, a lost connection.
#include "app/diagnostics/testers_mode.h"
#include "app/online/answers/race_outcomes.h"
#include "app/screens/modal_dialogue.h"
#include "app/services/singularity.h"
#include "model/account/player_account.h"
#include "model/account/statistics.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/match/game_session_data.h"
#include "model/storage.h"
#include "race/driver/game_controller.h"

namespace Vantrell::Game {

using namespace Qelm;

// State changes are also logged, but each message goes on to ReceiveRaceMessage.
void GameController::GameServerCallback(const Network::GameServerMessage& message) {
    if (message.type() == Network::MessageType::GAME_STATE_CHANGE) {
        const auto& update = message.gamestateupdate();
        Core::Log::Loggers::System.Info("Got update with seed {0} with state {1}", update.sessionseed(),
                                        static_cast<int>(update.state()));
    }
    ReceiveRaceMessage(message);
}

void GameController::OnGameResult(const Network::GameServer::GameResultMessage& result) {
    GameSessionData& data = *Storage::GameSessionData;
    // Results are stored before OnServerResult is raised, so listeners can read them. Once Result
    // is set, CheckOnlineEnd no longer takes a closed connection for a lost one.
    data.Result = result;
    for (const auto& entry : result.playerresults()) {
        if (entry.playerid() == LocalPlayerEntity->PlayerId) data.LocalPlayerResult = entry;
    }
    OnServerResult.Raise();
}

void GameController::OnPlayerStats(const Network::GameServer::PostGamePlayerStatsMessage& stats) {
    Storage::GameSessionData->PlayerResultProgression = stats;
}

void GameController::OnTeamStats(const Network::GameServer::PostGameTeamStatsMessage& stats) {
    Storage::GameSessionData->TeamResultProgression = stats;
}

void GameController::OnDroppedByServer() {
    Abandon(GameOverType::Disconnected, "IN_GAME/STANDING_STILL_HEADER", "IN_GAME/STANDING_STILL_BODY");
}

void GameController::CheckOnlineEnd() {
    // The server's word decides, not the local prediction. The exchange makes the finish happen
    // once, though this is checked in each frame.
    if (LocalPlayerEntity->ServerConfirmedDone && !std::exchange(_hasFinished, true)) {
        OnGameOver.Raise(GameOverType::Finish);
        IncrementGamesPlayed();
    }
    // After the result has come, the server may close the connection without harm.
    if (IsConnected() || Storage::GameSessionData->Result) return;
    // A connection that didn't outlast a pause says nothing about the network.
    Abandon(
        Singularity::Instance().RecentlyPaused(2) ? std::nullopt : std::optional(GameOverType::DisconnectReadTimeout),
        "IN_GAME/LOST_CONNECTION_HEADER", "IN_GAME/LOST_CONNECTION_BODY");
}

// Fills in the same result data that a server would send, so readers of GameSessionData needn't
// tell the two apart. OnFrame sees to it that this runs once.
void GameController::SaveOfflineResult() {
    GameSessionData& data = *Storage::GameSessionData;
    auto& result = data.Result.emplace();
    const auto& runners = _session->GetAllPlayers();
    for (auto runner = runners.rbegin(); runner != runners.rend(); ++runner) {
        auto& entry = *result.add_playerresults();
        entry.set_entityid((*runner)->GetId());
        entry.set_placement((*runner)->GetRacePosition(0));
        if (*runner == LocalPlayerEntity) data.LocalPlayerResult = entry;
    }
}

// Offline the session ends at once. Online this is only a request: without a module nothing is
// sent, and the server decides.
void GameController::SendPrematureFinish() {
    if (_localGame) return _session->FinishPrematurely();
    if (auto* module = FindModule()) module->Send(Network::CreateMessage(Network::MessageType::PREMATURE_FINISH));
    TestersMode::TellUnlessObeyed();
}

// Only the first caller gets true. Leaving, being dropped and losing the connection can coincide,
// and this lets just one of them act. It also stops OnFrame from simulating further.
bool GameController::TryBreakOff() { return !std::exchange(_isBrokenOff, true); }

// What it has cost is for the server to say, which knows how far the player has come.
bool GameController::Forfeit(std::optional<GameOverType> reported) {
    if (!TryBreakOff()) return false;
    IncrementGamesPlayed();
    GotoMainMenu();
    // Without a value the player still goes to the menu, but nobody hears OnGameOver, so
    // GameLogger sends no outcome.
    if (reported) OnGameOver.Raise(*reported);
    return true;
}

void GameController::Abandon(std::optional<GameOverType> reported, std::string_view headerTerm,
                             std::string_view bodyTerm) {
    // No dialogue if something else has already ended the race, as that has told the player its
    // own reason.
    if (Forfeit(reported)) ModalDialogue::Show(std::string(headerTerm), std::string(bodyTerm));
}

void GameController::Leave() {
    if (_localGame) {
        // Starting again is tried first; it works only without an account, and otherwise the menu
        // follows.
        if (TryBreakOff() && !TryRaceAgain()) GotoMainMenu();
        return;
    }
    // When another ending came first, the trophies must not be adjusted here as well.
    if (!Forfeit(GameOverType::Disconnected)) return;
    int& trophies = Storage::Animals->GetCurrent().trophies;
    // A local adjustment by the configured amount for this mode and the current count.
    trophies += GameConfiguration::GetDisconnectionTrophies(GetGameMode(), trophies);
    if (const Match* match = Storage::GameSessionData->GetMatch()) CountRaceOutcomeAsSeen(match->matchId);
}

void GameController::IncrementGamesPlayed() {
    // A player who finishes and then leaves reaches this twice, but the race counts once. Custom
    // games don't count at all.
    if (std::exchange(_isCounted, true) || GetGameMode() == GameMode::CustomGame) return;
    // Raises both counts, the one for this session and the other.
    for (const bool thisSession : {false, true}) Storage::Statistics->IncGamesPlayed(GetGameMode(), thisSession);
}

}  // namespace Vantrell::Game
