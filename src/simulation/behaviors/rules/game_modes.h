// Who has finished, and when the race is over. Every peer sees a runner finish; only the authority counts it, and a
// client counts it when the server has confirmed it.
#pragma once

#include <array>

#include "simulation/behaviors/behavior.h"
#include "simulation/entities/team.h"

namespace Vantrell::Qelm {

class GameModeBehavior : public SessionBehavior {
public:
    using SessionBehavior::SessionBehavior;

    void FixedUpdate(int offset, bool /*inRewind*/) override { CheckFinish(offset); }

protected:
    void FinishPlayer(int offset, PlayerState& state, PlayerEntity& player);
    void FinishPlayersAtTheLine(int offset);
    void EndRaceWhenNobodyRuns();
};

// Everybody races alone.
class DashBehavior : public GameModeBehavior {
public:
    using GameModeBehavior::GameModeBehavior;

    void CheckFinish(int offset) override;
};

// Two against two. The team that is home first, with nobody in last place, wins; the others then have little time left.
class DuosBehavior : public GameModeBehavior {
public:
    explicit DuosBehavior(QelmSession& session);

    void AddPlayerToTeam(PlayerEntity& player, int team) override;
    int GetPlayerStartIndex(int playerIndex) override;
    void CheckFinish(int offset) override;

    const std::array<QelmTeam, 2>& GetTeams() const { return _teams; }
    const QelmTeam* GetWinningTeam() const;  // null while there is none

private:
    void CheckFinish2V2(int offset);

    std::array<QelmTeam, 2> _teams{{{0, {}}, {1, {}}}};
    // Drawn in this order.
    const bool _spawnPointFirstTeamFirst;
    const bool _flipTeamA;
    const bool _flipTeamB;
};

}  // namespace Vantrell::Qelm
