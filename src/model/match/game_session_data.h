// The match that is being set up, raced or shown, from its ticket to its results. Each match has its own
// (Storage::ClearGameSessionData); what hasn't come yet is absent.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string_view>

#include "foundation/event.h"
#include "foundation/time/date_time.h"
#include "model/match/match.h"
#include "model/match/results.h"
#include "protocol/GameNetworking.pb.h"
#include "simulation/config/powerups/powerup_category.h"

namespace Vantrell::Qelm {
class QelmSession;
}

namespace Vantrell::Game {

class GameSessionData {
public:
    static inline Event<> OnMatchSetEvent;

    // The ticket comes first: it tells whether two players came as a team.
    void SetMatch(std::optional<Match> match);
    const Match* GetMatch() const { return _match ? &*_match : nullptr; }
    Qelm::GameMode GetGameMode() const { return _match ? _match->gameMode : Qelm::GameMode::QuickPlay; }
    const MatchPlayer* GetMatchPlayer(std::string_view playerId) const;  // null for who isn't in the match

    void SetupLocalGame(int avatarId, int mapId);
    void ClearLocalGame() { SetupLocalGame(0, 0); }

    // The race began on the server when it sent its start message; the extra milliseconds are that message's way here.
    void StartGameWatch(TimeSpan gotStartMessageAt, int64_t extraStopWatch);
    int64_t GetStopWatchTime() const;  // in milliseconds; 0 before the start
    int64_t GetStartMessageOffsetMs() const { return _extraStopWatchTime; }
    double GetMsSinceGottenStartMessage() const;

    // False while the player's statistics, or those of a team that came together, are still missing.
    bool HasStatistics() const {
        return PlayerResultProgression && (!Playing2V2AsPremadeTeam || TeamResultProgression);
    }
    int GetFinishPosition() const;  // the largest int for a player without a result

    std::optional<MatchTicket> Ticket;
    std::optional<Game::GameServerTarget> GameServerTarget;
    std::optional<Qelm::Network::GameServer::LobbyState> LobbyState;
    bool Playing2V2AsPremadeTeam = false;

    int64_t SessionSeed = 1;
    std::shared_ptr<Qelm::QelmSession> GameSession;
    bool LocalGame = true;        // until a server starts the race
    bool IsLost = false;          // the race has ended here without its results
    TimeSpan GotStartMessageAt;   // on the steady clock
    int DevelopmentAvatarId = 0;  // of a tester's race without a server, as the map; 0 for none
    int DevelopmentMapId = 0;

    std::optional<Qelm::Network::GameServer::GameResultMessage> Result;
    std::optional<Qelm::Network::GameServer::PostGamePlayerStatsMessage> PlayerResultProgression;
    std::optional<Qelm::Network::GameServer::PostGameTeamStatsMessage> TeamResultProgression;
    std::optional<Qelm::Network::GameServer::PlayerResult> LocalPlayerResult;
    std::optional<ProgressionStats> Earned;  // what the statistics came to, once they have entered the model
    std::shared_ptr<Game::Results> Results;
    std::optional<Qelm::PowerupCategory> HitBy;  // what struck the player last

private:
    std::optional<Match> _match;
    std::optional<TimeSpan> _gameWatchStartedAt;  // on the steady clock
    int64_t _extraStopWatchTime = 0;
};

}  // namespace Vantrell::Game
