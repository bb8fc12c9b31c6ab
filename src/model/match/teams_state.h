// The teams of two of which the client has heard. A team is known by its players, in any order, and stays at its place
// in memory.
#pragma once

#include <deque>
#include <string>
#include <vector>

#include "foundation/event.h"

namespace Vantrell::Game {

struct Team {
    std::vector<std::string> PlayerIds;
    int Medals = 0;
    int Rank = 0;
    int BestMedals = 0;
    int Wins = 0;
    int Losses = 0;
};

class TeamsState {
public:
    using PlayerIds = std::vector<std::string>;

    Team* GetTeam(const PlayerIds& playerIds);  // null when there is none
    Team& GetOrCreateTeam(const PlayerIds& playerIds);
    // Null when they are a team already.
    Team* AddNewTeam(const PlayerIds& playerIds, int startingMedals, int startingRank, int startingBestMedals,
                     int startingWins, int startingLosses);

    std::deque<Team> Teams;
    Event<const Team&> OnTeamChangeEvent;  // raised by who has changed one
};

}  // namespace Vantrell::Game
