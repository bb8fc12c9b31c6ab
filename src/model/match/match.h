// What matchmaking tells about a race before it begins: the ticket, the match that it leads to, who takes part and on
// which server.
#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "model/social/clan_state.h"
#include "simulation/config/game_mode.h"
#include "simulation/player_data/animal_state.h"

namespace Vantrell::Game {

struct GameServer {
    std::string Address;
    int Port = 0;
    // The keys are given as text, in lower case, and so don't follow the members' names: renaming
    // Address would leave the key as it is.
    static constexpr auto Fields() {
        return FieldList(Field("address", &GameServer::Address), Field("port", &GameServer::Port));
    }
};

struct GameServerTarget {
    Game::GameServer GameServer;
    std::string MatchId;
};

struct MatchPlayer {
    std::string playerId;
    ForeignName username;
    // Absent for a player without a clan state; the results then leave the clan's name unset.
    std::optional<Game::ClanState> ClanState;
    int usernameCode = 0;
    int icon = 0;
    // The results read level, rank and trophies from this state, as the struct has no fields of
    // its own for them.
    Qelm::AnimalState state;
    bool bot = false;
    int marks = 0;

    static constexpr auto Fields() {
        return FieldList(Field<&MatchPlayer::playerId>(), Field<&MatchPlayer::username>(),
                         Field<&MatchPlayer::ClanState>(), Field<&MatchPlayer::usernameCode>(),
                         Field<&MatchPlayer::icon>(), Field<&MatchPlayer::state>(), Field<&MatchPlayer::bot>(),
                         Field<&MatchPlayer::marks>());
    }
};

struct Match {
    // Counts the entries whose bot flag is false. That is also the default, so a player whose flag
    // was never set counts as human.
    int GetNumberOfHumans() const {
        return std::count_if(matchPlayers.begin(), matchPlayers.end(), [](const auto& player) { return !player.bot; });
    }

    std::string matchId;
    GameServer gameServer;
    // The order carries meaning: Results::Result::GetTeamId divides a player's index by two, so
    // players 0 and 1 are team 0, and 2 and 3 are team 1. Sorting or removing entries would move
    // players to other teams.
    std::vector<MatchPlayer> matchPlayers;
    Qelm::GameMode gameMode = Qelm::GameMode::QuickPlay;

    static constexpr auto Fields() {
        return FieldList(Field<&Match::matchId>(), Field<&Match::gameServer>(), Field<&Match::matchPlayers>(),
                         Field<&Match::gameMode>());
    }
};

// The values count up from 0 in the order of declaration, so NotSaved is 9. A status put in
// between would renumber those after it.
enum class TicketStatus : int {
    WaitingForParty,
    AssemblyTimeout,
    WaitingForMatch,
    WaitingForGameServer,
    MatchFound,
    Failure,
    Cancelled,
    NoGameServerFound,
    DidNotFindAnyPlayers,
    NotSaved  // by the server, such as for want of space
};

struct MatchTicket {
    std::string ticketId;
    std::vector<std::string> playerIds;
    Qelm::GameMode gameMode = Qelm::GameMode::QuickPlay;
    TicketStatus status = TicketStatus::WaitingForParty;
    // Nothing here ties this to the status, so test it before reading it, even when the status is
    // MatchFound.
    std::optional<Match> match;
    std::string cancelledBy;  // a player's id

    static constexpr auto Fields() {
        // The id's key differs from its member's name, so it is written out.
        return FieldList(Field("_id", &MatchTicket::ticketId), Field<&MatchTicket::playerIds>(),
                         Field<&MatchTicket::gameMode>(), Field<&MatchTicket::status>(), Field<&MatchTicket::match>(),
                         Field<&MatchTicket::cancelledBy>());
    }
};

// What a tester asks of matchmaking.
struct MatchmakingDeveloperOptions {
    std::optional<GameServer> gameServer;
    bool skipWait = false;
    std::optional<Qelm::AnimalState> animalState;
    // Absent is not the same as map 0: test the optional, not the number.
    std::optional<int> mapId;
    bool ignoreElitesPlayWindow = false;
    bool ignoreElitesTickets = false;

    static constexpr auto Fields() {
        return FieldList(
            Field<&MatchmakingDeveloperOptions::gameServer>(), Field<&MatchmakingDeveloperOptions::skipWait>(),
            Field<&MatchmakingDeveloperOptions::animalState>(), Field<&MatchmakingDeveloperOptions::mapId>(),
            Field<&MatchmakingDeveloperOptions::ignoreElitesPlayWindow>(),
            Field<&MatchmakingDeveloperOptions::ignoreElitesTickets>());
    }
};

}  // namespace Vantrell::Game
