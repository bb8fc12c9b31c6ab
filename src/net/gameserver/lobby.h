// From the server's lobby to the client's race. The lobby says who races in which order and which of them are bots;
// the match says what each of them brings along.
#pragma once

#include <memory>

#include "model/match/match.h"
#include "net/gameserver/game_server_host.h"
#include "protocol/GameNetworking.pb.h"

namespace Vantrell::Qelm {
class QelmSession;
struct QelmConfig;
}  // namespace Vantrell::Qelm

namespace Vantrell::Qelm::Network {

// For a lobby from which no race can be made: null, the reason in the log, and the main menu with an error.
std::unique_ptr<QelmSession> CreateClientSession(const GameServer::LobbyState& lobby, const Game::Match& match,
                                                 int64_t sessionSeed, const QelmConfig& config, GameServerHost& host);

}  // namespace Vantrell::Qelm::Network
