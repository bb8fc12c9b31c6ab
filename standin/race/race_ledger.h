// Who keeps the accounts of one race. Each runner is either settled or forfeits, once, unless nobody came to race it.
// What can't be saved hasn't happened: the race asks again until it is.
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

    // Nothing when it couldn't be saved; empty ones for who isn't paid.
    virtual std::optional<Statistics> Settle(size_t seat, Game::Economy::RaceOutcome outcome) = 0;
    virtual bool Forfeit(size_t /*seat*/) { return true; }  // false likewise
    virtual void StayedAway(size_t /*seat*/) {}             // the race has begun without this player
    virtual void KeepReplay(std::string /*json*/) {}        // before the players hear the result
    virtual void DescribeTeam(Qelm::Network::GameServer::Team2v2Struct& /*team*/) {}  // whose players are named
};

}  // namespace Vantrell::StandIn
