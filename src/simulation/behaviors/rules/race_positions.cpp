/*
 * Ranks the runners that still race, and counts for how many frames in a row the leader or the
 * leading pair has been far ahead. The counting looks runners up by their place, so places have to
 * be gathered before the trackers run. The counts lie in the session state at the given offset and
 * fall back to 0 as soon as the gap is too small.
 */
#include "simulation/behaviors/rules/race_positions.h"

#include <algorithm>

#include "simulation/config/qelm_config.h"
#include "simulation/entities/team.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

namespace {

// Places start at 1 and indices at 0. A fromPosition of 0 would wrap to a huge index and find
// nobody.
PlayerEntity* FirstStillRacing(QelmSession& session, int fromPosition, int offset) {
    const std::vector<PlayerEntity*>& order = session.GetPlayersByRacePosition(offset);
    for (size_t i = fromPosition - 1; i < order.size(); ++i) {
        if (order[i] && !order[i]->HasFinishedRace(offset) && order[i]->GetRacePosition(offset) >= fromPosition)
            return order[i];
    }
    return nullptr;
}

// A gap of exactly the threshold counts as far; with nobody behind, the answer is false.
bool IsFarAhead(const QelmSession& session, const PlayerEntity& ahead, const PlayerEntity* behind, int offset) {
    return behind && ahead.GetPosition(offset).X - behind->GetPosition(offset).X >=
                         session.GetConfig().DropTableConfig.FarAheadThreshold;
}

bool IsLeaderFarAhead(QelmSession& session, int offset) {
    const PlayerEntity* leader = FindLeader(session, offset);
    if (!leader) return false;
    return IsFarAhead(session, *leader,
                      session.GetEnemyPlayerBehind(leader->GetRacePosition(offset), TeamIdOf(*leader), offset), offset);
}

bool IsLeadingGroupFarAhead(QelmSession& session, int offset) {
    const PlayerEntity* second = FirstStillRacing(session, 2, offset);
    if (!second) return false;
    const PlayerEntity* leader = FindLeader(session, offset);
    // In TwoVsTwo the front two count as a group only when they are mates. If place 1 has
    // finished, leader and second are the same runner and pass this test.
    if (session.GetGameMode() == GameMode::TwoVsTwo && leader && leader->Team != second->Team) return false;
    return IsFarAhead(session, *second, session.GetPlayerByRacePosition(second->GetRacePosition(offset) + 1, offset),
                      offset);
}

}  // namespace

void GatherRacePositionsBehavior::GatherRacePositions(int offset) {
    const std::vector<PlayerEntity*>& players = _session.GetAllPlayers();
    _stillRacing.assign(players.begin(), players.end());
    std::erase_if(_stillRacing, [&](const PlayerEntity* player) { return player->HasFinishedRace(offset); });
    std::ranges::sort(_stillRacing, [&](const PlayerEntity* a, const PlayerEntity* b) {
        // A negative result puts a in front of b.
        return PlayerEntity::CompareTo(offset, *a, *b) < 0;
    });

    // With four runners and one finished, the count starts at 1, so the best of the others gets
    // place 2. Finished runners are not written to.
    int position = static_cast<int>(players.size() - _stillRacing.size());
    for (PlayerEntity* player : _stillRacing) player->GetPlayerState(offset).RacePosition = ++position;
}

void LeaderTracker::FixedUpdate(int offset, bool /*inRewind*/) {
    int& frames = _session.GetState(offset).FirstPlaceFarFrames;
    frames = IsLeaderFarAhead(_session, offset) ? frames + 1 : 0;
}

void LeadingGroupTracker::FixedUpdate(int offset, bool /*inRewind*/) {
    int& frames = _session.GetState(offset).LeadingGroupFrames;
    frames = IsLeadingGroupFarAhead(_session, offset) ? frames + 1 : 0;
}

PlayerEntity* FindLeader(QelmSession& session, int offset) { return FirstStillRacing(session, 1, offset); }

}  // namespace Vantrell::Qelm
