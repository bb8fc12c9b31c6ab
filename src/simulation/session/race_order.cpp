// The standing of a race: places, team mates, rivals, and the drop table that follows from them.
#include <algorithm>

#include "simulation/config/qelm_config.h"
#include "simulation/entities/team.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

namespace {

// A runner without a team is everybody's rival, while one who has finished is nobody's.
bool IsRival(const PlayerEntity& runner, int teamId, int offset) {
    return (!runner.Team || runner.Team->Id != teamId) && !runner.HasFinishedRace(offset);
}

Fixed Lead(const PlayerEntity& of, const PlayerEntity& over, int offset) {
    return of.GetPosition(offset).X - over.GetPosition(offset).X;
}

// Right at a threshold a runner between two rivals counts as far, the first and the last as close.
bool IsFarFromRivals(const PlayerEntity& runner, const PlayerEntity* ahead, const PlayerEntity* behind,
                     const DropTableConfig& config, int offset) {
    // Between two rivals both gaps must be wide: with thresholds of 30 and 20, leads of 30 and 25
    // count as far, 40 and 10 as close.
    if (ahead && behind) {
        return Lead(*ahead, runner, offset) >= config.FarAheadThreshold &&
               Lead(runner, *behind, offset) >= config.FarBehindThreshold;
    }
    if (ahead) return Lead(*ahead, runner, offset) > config.FarAheadThreshold;
    // Without any rival the runner is measured against itself. The lead is then 0, which isn't
    // above a threshold of 0 or more, so it counts as close.
    return Lead(runner, behind ? *behind : runner, offset) > config.FarBehindThreshold;
}

}  // namespace

// Sorts by the places in the snapshot, in a buffer that the calls share and that must already have
// a slot for each runner. Runners with places 2, 1 and 3 come out as second, first, third.
const std::vector<PlayerEntity*>& QelmSession::GetPlayersByRacePosition(int offset) {
    // Before the first frame's rules have run nobody has a place.
    std::ranges::copy(_players, _playersByRacePosition.begin());
    for (PlayerEntity* player : _players) {
        const int position = player->GetRacePosition(offset);
        if (position >= 1 && position <= std::ssize(_players)) _playersByRacePosition[position - 1] = player;
    }
    return _playersByRacePosition;
}

PlayerEntity* QelmSession::GetPlayerByRacePosition(int racePosition, int offset) const {
    for (PlayerEntity* player : _players) {
        if (player->GetRacePosition(offset) == racePosition) return player;
    }
    return nullptr;
}

PlayerEntity* QelmSession::GetTeamMate(const PlayerEntity& runner) const {
    if (GetGameMode() != GameMode::TwoVsTwo || !runner.Team) return nullptr;
    for (PlayerEntity* member : runner.Team->Players) {
        if (member != &runner) return member;
    }
    return nullptr;
}

int QelmSession::GetRacePositionWithoutTeammate(const PlayerEntity& runner, int offset) const {
    const int position = runner.GetRacePosition(offset);
    const PlayerEntity* mate = GetTeamMate(runner);
    // In third place with the mate in front the result is 2; with the mate behind it stays 3.
    return mate && mate->GetRacePosition(offset) < position ? position - 1 : position;
}

PlayerEntity* QelmSession::GetEnemyPlayerAhead(int racePosition, int teamId, int offset) {
    const auto& runners = GetPlayersByRacePosition(offset);
    // Place 3 starts at index 1, the runner in second place, and walks towards the front. Place 1
    // starts at -1 and so gives null. The minimum keeps a place beyond the field inside the list.
    for (int index = std::min(racePosition - 1, static_cast<int>(runners.size())) - 1; index >= 0; --index) {
        if (IsRival(*runners[index], teamId, offset)) return runners[index];
    }
    return nullptr;
}

PlayerEntity* QelmSession::GetEnemyPlayerBehind(int racePosition, int teamId, int offset) {
    const auto& runners = GetPlayersByRacePosition(offset);
    // A place counts from 1 and an index from 0, so the place itself is the index of the next
    // runner behind: place 2 starts at the third.
    for (int index = std::max(racePosition, 0); index < std::ssize(runners); ++index) {
        if (IsRival(*runners[index], teamId, offset)) return runners[index];
    }
    return nullptr;
}

const DropTable* QelmSession::GetDropTable(const PlayerEntity& runner, int offset) {
    const DropTableConfig& config = _config.DropTableConfig;
    const DropTableSet& set = GetGameMode() == GameMode::TwoVsTwo ? config.DropTable2v2 : config.DropTable4vs;

    if (const int position = runner.GetRacePosition(offset); position == std::ssize(_players)) {
        // The gap is measured to whoever runs directly in front, team mate or not. A runner alone
        // in the race finds nobody there and goes on to the ordinary tables.
        const PlayerEntity* next = GetPlayerByRacePosition(position - 1, offset);
        if (next && Lead(*next, runner, offset) > config.CatchUpThreshold) return &set.CatchUpTable;
    }

    // A runner behind its team mate looks for rivals from one place too high. The server does so too.
    int place = std::max(GetRacePositionWithoutTeammate(runner, offset), 1);
    const int teamId = TeamIdOf(runner);
    const bool far = IsFarFromRivals(runner, GetEnemyPlayerAhead(place, teamId, offset),
                                     GetEnemyPlayerBehind(place, teamId, offset), config, offset);
    const auto& tables = far ? set.FarDropTableByPositionIndex : set.CloseDropTableByPositionIndex;

    const PlayerEntity* before = GetPlayerByRacePosition(place - 1, offset);
    // Right behind a finished runner one leads those who still race: in fourth place with the
    // third home, the table is that of place 1.
    if (before && before->HasFinishedRace(offset)) place = 1;
    if (place <= std::ssize(tables)) return &tables[place - 1];
    Core::Log::Loggers::Game.Error("There is no drop table for place {0}", place);
    return nullptr;
}

const std::vector<PowerupCategory>& QelmSession::FilterInvalidPowerupDropsForPlayer(
    PlayerEntity& runner, std::span<const PowerupCategory> categories, int offset) {
    _validCategoryCache.assign(categories.begin(), categories.end());
    for (const auto& rule : _sessionBehaviorList) {
        // The rules edit one shared list in turn, so each sees what the earlier ones have left.
        rule->GatherValidPowerupDropsForPlayer(runner, _validCategoryCache, offset);
    }
    return _validCategoryCache;
}

void QelmSession::OnPowerupCategoryDrop(PlayerEntity& receivingPlayer, PowerupCategory category, int offset) {
    if (category == PowerupCategory::None) return;
    for (const auto& rule : _sessionBehaviorList) rule->OnPowerupCategoryDrop(receivingPlayer, category, offset);
}

}  // namespace Vantrell::Qelm
