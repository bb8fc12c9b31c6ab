// What the server has told of the boards during one visit. A list is good for a minute; the animals of players and
// teams are kept for each period until the screen closes.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <variant>

#include "model/messages/leaderboards.h"
#include "model/messages/message.h"

namespace Vantrell::Game {

// Nothing where there is no such board: friends have none in the Elites, and only the Elites have divisions.
std::optional<Request> CreateLeaderboardRequest(const LeaderboardTuple& tuple);

class LeaderboardCache {
public:
    static constexpr double CacheTimeoutSeconds = 60;
    using Board = std::variant<LeaderboardPlayerResponse, GetDuosLeaderboardResponse>;

    // Numbers the rows, the player's own by its rank, and keeps the details of the first.
    const Board& Store(const LeaderboardTuple& tuple, Board board);
    const Board* FindFresh(const LeaderboardTuple& tuple) const;  // null when it is time to ask again
    void Outdate() { _storedAt.clear(); }                         // makes that the time, for every board

    void CachePlayerDetails(const std::string& id, const LeaderboardPlayerDetails& details, LeaderboardTime time);
    void CacheDuosDetails(const std::string& id, const LeaderboardDuosDetails& details, LeaderboardTime time);

    // Somebody as that board shows them: trophies and medals are the rating of their row. Nothing until both the row
    // and the details are there.
    template <class Details>
    struct Named {
        Details Shown;
        std::string Name;
    };
    std::optional<Named<LeaderboardPlayerDetails>> FindPlayer(const LeaderboardTuple& tuple,
                                                              const std::string& id) const;
    std::optional<Named<LeaderboardDuosDetails>> FindTeam(const LeaderboardTuple& tuple, const std::string& id) const;

private:
    template <class Details>
    using DetailsByPeriod = std::map<std::pair<std::string, LeaderboardTime>, Details>;

    template <class Kind>
    const Kind* FindBoard(const LeaderboardTuple& tuple) const;

    std::map<LeaderboardTuple, Board> _leaderboardResponseCache;
    std::map<LeaderboardTuple, TimeSpan> _storedAt;  // on the steady clock
    DetailsByPeriod<LeaderboardPlayerDetails> _detailsResponseCache;
    DetailsByPeriod<LeaderboardDuosDetails> _duosDetailsResponseCache;
};

inline std::string GetTeamName(const LeaderboardDuosRow& team) { return team.playerAName + " & " + team.playerBName; }

}  // namespace Vantrell::Game
