/*
 * Holds what is known of the current match: its players, the clock that runs from the start
 * message, and the local player's result. StartGameWatch has to come before the stopwatch gives
 * anything but 0.
 */
#include "model/match/game_session_data.h"

#include <limits>

#include "foundation/log.h"
#include "foundation/time/clock.h"

namespace Vantrell::Game {

void GameSessionData::SetMatch(std::optional<Match> match) {
    _match = std::move(match);
    OnMatchSetEvent.Raise();
    if (GetGameMode() != Qelm::GameMode::TwoVsTwo) return;
    // Two ids on the ticket make it a premade team; without a ticket the flag stays as it was.
    if (Ticket && Ticket->playerIds.size() == 2) Playing2V2AsPremadeTeam = true;
    Core::Log::Loggers::System.Info("SetMatch 2v2. Playing as a team: {0}", Playing2V2AsPremadeTeam);
}

const MatchPlayer* GameSessionData::GetMatchPlayer(std::string_view playerId) const {
    if (!_match) return nullptr;
    for (const MatchPlayer& player : _match->matchPlayers) {
        // The pointer leads into the stored match and is good only until the next SetMatch.
        if (player.playerId == playerId) return &player;
    }
    return nullptr;
}

void GameSessionData::SetupLocalGame(int avatarId, int mapId) {
    DevelopmentAvatarId = avatarId;
    DevelopmentMapId = mapId;
}

void GameSessionData::StartGameWatch(TimeSpan gotStartMessageAt, int64_t extraStopWatch) {
    _gameWatchStartedAt = Current<Clock>().Steady();
    // Must be a reading of the same steady clock, since GetMsSinceGottenStartMessage subtracts it
    // from that.
    GotStartMessageAt = gotStartMessageAt;
    _extraStopWatchTime = extraStopWatch;
}

int64_t GameSessionData::GetStopWatchTime() const {
    if (!_gameWatchStartedAt) return 0;
    const TimeSpan elapsed = Current<Clock>().Steady() - *_gameWatchStartedAt;
    // Fractions are cut before the extra is added: 1500.7 ms and 200 give 1700.
    return static_cast<int64_t>(elapsed.TotalMilliseconds()) + _extraStopWatchTime;
}

double GameSessionData::GetMsSinceGottenStartMessage() const {
    return (Current<Clock>().Steady() - GotStartMessageAt).TotalMilliseconds();
}

int GameSessionData::GetFinishPosition() const {
    const Results::Result* result = Results ? Results->GetLocalPlayerResult() : nullptr;
    // Without a result the position is the highest int, so it compares as behind any real
    // placement.
    return result ? result->Placement : std::numeric_limits<int>::max();
}

}  // namespace Vantrell::Game
