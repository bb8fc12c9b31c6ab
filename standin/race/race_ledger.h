// Who keeps the accounts of one race. Each runner is either settled or forfeits, once, unless nobody came to race it.
#pragma once

#include <optional>

#include "economy/race_settlement.h"

namespace Vantrell::StandIn {

class RaceLedger {
public:
    struct Statistics {
        Game::Economy::PlayerStats Player;
        std::optional<Game::Economy::TeamStats> Team;  // for two who came as a team
    };

    virtual ~RaceLedger() = default;

    // Nothing when it couldn't be saved.
    virtual std::optional<Statistics> Settle(size_t seat, Game::Economy::RaceOutcome outcome) = 0;
    virtual void Forfeit(size_t /*seat*/) {}
    virtual void StayedAway(size_t /*seat*/) {}       // the race has begun, or was given up, without this player
    virtual void KeepReplay(std::string /*json*/) {}  // before the players hear the result
    virtual void DescribeTeam(Qelm::Network::GameServer::Team2v2Struct& /*team*/) {}  // whose players are named
};

}  // namespace Vantrell::StandIn
