/*
 * Finds teams by their members and appends those that aren't known yet, so that a group of players
 * isn't added here twice.
 */
#include "model/match/teams_state.h"

#include <algorithm>

namespace Vantrell::Game {

Team* TeamsState::GetTeam(const PlayerIds& playerIds) {
    for (Team& team : Teams) {
        const PlayerIds& members = team.PlayerIds;
        // With both ends given, lists of different length are no match.
        if (std::is_permutation(members.begin(), members.end(), playerIds.begin(), playerIds.end())) return &team;
    }
    return nullptr;
}

Team& TeamsState::GetOrCreateTeam(const PlayerIds& playerIds) {
    Team* known = GetTeam(playerIds);
    // AddNewTeam can't give null here, as the lookup has just failed. A team made this way starts
    // at rank 1, with all else 0.
    return known ? *known : *AddNewTeam(playerIds, 0, 1, 0, 0, 0);
}

Team* TeamsState::AddNewTeam(const PlayerIds& playerIds, int startingMedals, int startingRank, int startingBestMedals,
                             int startingWins, int startingLosses) {
    if (GetTeam(playerIds)) return nullptr;
    Teams.push_back({playerIds, startingMedals, startingRank, startingBestMedals, startingWins, startingLosses});
    return &Teams.back();
}

}  // namespace Vantrell::Game
