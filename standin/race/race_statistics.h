// What the server tells a player about the worth of the race, once that player has finished.
#pragma once

#include "protocol/GameNetworking.pb.h"
#include "standin/common/match_file.h"

namespace Vantrell::StandIn {

// The place counts from 1.
Qelm::Network::GameServer::PostGamePlayerStatsMessage CreatePlayerStats(const MatchFile::Player& player, int place,
                                                                        int mapId, const Rewards& rewards,
                                                                        const Qelm::QelmConfig& config);

}  // namespace Vantrell::StandIn
