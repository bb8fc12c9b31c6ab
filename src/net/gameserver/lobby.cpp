/*
 * Turns the server's lobby and the client's match into a session that is ready to race. Checks on
 * the whole lobby come first, then each entry becomes a runner in the lobby's order, and only then
 * is the session told that it is ready. A mismatch throws a LobbyError, which the handler at the
 * end turns into null, so no half-filled session gets out.
 */
#include "net/gameserver/lobby.h"

#include "foundation/log.h"
#include "simulation/config/qelm_config.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm::Network {

namespace {

using Entry = GameServer::LobbyState::PlayerLobbyState;

// A type of its own, so that the handler below catches only these checks; other exceptions go on
// to the caller.
class LobbyError : public std::runtime_error {
public:
    explicit LobbyError(std::string_view format, const auto&... values) : runtime_error(Format(format, values...)) {}
};

void AddRacer(QelmSession& session, const Entry& entry, const Game::Match& match, bool isLocal) {
    const auto player =
        std::find_if(match.matchPlayers.begin(), match.matchPlayers.end(),
                     [&](const Game::MatchPlayer& candidate) { return candidate.playerId == entry.playerid(); });
    if (player == match.matchPlayers.end()) throw LobbyError("{0} isn't in the match", entry.playerid());
    if (entry.difficultysetting() > static_cast<int>(BotDifficultySetting::Expert) + 1) {
        throw LobbyError("there is no difficulty {0}", entry.difficultysetting());
    }

    // The server steers the bots; here they are runners like any other.
    std::optional<BotSetup> bot;
    // The setting travels shifted by one: 0 means no bot, 1 the difficulty with the value 0, and
    // Expert + 1 is the highest that passes the check above.
    if (entry.difficultysetting() > 0) bot = {false, static_cast<BotDifficultySetting>(entry.difficultysetting() - 1)};
    // The number of runners already there picks the place, so the lobby's order decides who starts
    // where.
    const Vector2D position = session.GetPlayerSpawnPos(static_cast<int>(session.GetAllPlayers().size()));
    PlayerEntity& runner = session.CreatePlayer(position, player->state, isLocal, bot ? &*bot : nullptr);
    runner.PlayerId = player->playerId;
    runner.Name = player->username;
    if (!isLocal) return;
    // Both sides number their entities on their own, so the ids agree only if the same things were
    // created in the same order. The local runner serves as the sample.
    if (entry.identity() != runner.GetId()) throw LobbyError("the server's track has other entities than ours");
    session.LocalPlayerId = entry.identity();
}

}  // namespace

std::unique_ptr<QelmSession> CreateClientSession(const GameServer::LobbyState& lobby, const Game::Match& match,
                                                 int64_t sessionSeed, const QelmConfig& config,
                                                 GameServerHost& host) try {
    const auto isLocal = [id = host.PlayerId()](const Entry& entry) { return entry.playerid() == id; };
    if (lobby.players_size() > QelmSession::MaxNumberOfPlayers) throw LobbyError("{0} racers", lobby.players_size());
    // With none, LocalPlayerId would never be set; with two, the second would overwrite it.
    if (std::count_if(lobby.players().begin(), lobby.players().end(), isLocal) != 1) {
        throw LobbyError("the player isn't in it exactly once");
    }
    if (!config.MapExists(lobby.mapid())) throw LobbyError("there is no map {0}", lobby.mapid());

    auto session =
        std::make_unique<QelmSession>(QelmSession::Setup{sessionSeed, lobby.mapid(), match.gameMode}, config);
    for (const Entry& entry : lobby.players()) AddRacer(*session, entry, match, isLocal(entry));
    session->TriggerOnSessionReady();
    return session;
} catch (const LobbyError& error) {
    Core::Log::Loggers::NetworkGame.Error("The server's lobby can't be raced:", error);
    host.GotoMainMenu("MISC/ERROR_HEADER", "PRE_GAME/UNKNOWN_ERROR_BODY");
    return nullptr;
}

}  // namespace Vantrell::Qelm::Network
