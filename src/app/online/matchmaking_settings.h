// What the matchmaking screen is opened with: who searches in which mode, or the ticket that the leader has made.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "model/messages/matchmaking.h"

namespace Vantrell::Game {

struct MatchmakingSettings {
    static MatchmakingSettings CreateSolo(Qelm::GameMode gameMode);
    static MatchmakingSettings CreateParty(Qelm::GameMode gameMode);  // solo, where the party has just ended
    static MatchmakingSettings JoinParty(std::string ticketId) { return {.ticketId = std::move(ticketId)}; }

    // With the region, and what a tester has asked for.
    CreateTicketRequest ToTicketRequest() const;

    Qelm::GameMode gameMode = Qelm::GameMode::QuickPlay;
    std::vector<std::string> playerIds;
    std::optional<std::string> ticketId;
    int customGameMap = 0;
    bool customGameBots = false;
};

}  // namespace Vantrell::Game
