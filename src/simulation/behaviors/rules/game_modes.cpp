/*
 * Marks runners as finished when their X reaches the finish line, and sets the session to GameOver
 * when enough of them are done. CheckFinish keeps a fixed order: the line first, then in duos the
 * forced finish of those still running, and last the test that ends the race, so a finish can end
 * it in the same frame. NumPlayersFinished and ServerConfirmedDone link these steps.
 */
#include "simulation/behaviors/rules/game_modes.h"

#include <algorithm>

#include "simulation/config/qelm_config.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

namespace {

// A disconnected mate counts as done, but at least one member must have finished, so an empty team
// can't win either. A member in place MaxNumberOfPlayers rules the team out.
bool HasWon(const QelmTeam& team) {
    const auto hasFinished = [](const PlayerEntity* player) { return player->HasFinishedRace(0); };
    const auto isDoneAndNotLast = [&](const PlayerEntity* player) {
        const bool isDone = (hasFinished(player) && player->ServerConfirmedDone) || player->IsDisconnected;
        return isDone && player->GetRacePosition(0) != QelmSession::MaxNumberOfPlayers;
    };
    // Leaving the race together is no way to win it.
    return std::ranges::all_of(team.Players, isDoneAndNotLast) && std::ranges::any_of(team.Players, hasFinished);
}

}  // namespace

void GameModeBehavior::FinishPlayer(int offset, PlayerState& state, PlayerEntity& player) {
    // An authority with a history may compute the same finish again.
    if (_session.IsServer() && !player.ServerConfirmedDone) {
        // The flag set below keeps a runner from being counted twice.
        ++_session.NumPlayersFinished;
        player.ServerConfirmedDone = true;
    }
    player.OnFinishedRace(offset, state.RacePosition);
    state.FinishedRace = true;
    // Frame 500 with a countdown of 180 gives 320. CheckFinish2V2 measures its delay on the same
    // scale.
    state.FinishFrame = _session.GetFrameCounter() - _session.GetCountdownFrames();
}

void GameModeBehavior::FinishPlayersAtTheLine(int offset) {
    for (PlayerEntity* player : _session.GetAllPlayers()) {
        PlayerState& state = player->GetPlayerState(offset);
        if (!state.FinishedRace && state.BodyState.Position.X >= _session.FinishLinePos.X)
            FinishPlayer(offset, state, *player);
    }
}

void GameModeBehavior::EndRaceWhenNobodyRuns() {
    const std::vector<PlayerEntity*>& players = _session.GetAllPlayers();
    // Runners that left unconfirmed aren't in NumPlayersFinished, so the sum below counts nobody
    // twice: with four runners, three finished and one gone end the race. On a client this is 0.
    const auto gone = std::ranges::count_if(players, [&](const PlayerEntity* player) {
        return _session.IsServer() && player->IsDisconnected && !player->ServerConfirmedDone;
    });
    if (gone + _session.NumPlayersFinished >= std::ssize(players))
        _session.SetQelmSessionState(QelmSessionState::GameOver);
}

void DashBehavior::CheckFinish(int offset) {
    FinishPlayersAtTheLine(offset);
    EndRaceWhenNobodyRuns();
}

DuosBehavior::DuosBehavior(QelmSession& session)
    : GameModeBehavior(session),
      _spawnPointFirstTeamFirst(session.GetRandom().NextBool()),
      _flipTeamA(session.GetRandom().NextBool()),
      _flipTeamB(session.GetRandom().NextBool()) {}

void DuosBehavior::AddPlayerToTeam(PlayerEntity& player, int team) {
    if (team < 0 || team >= std::ssize(_teams)) return;
    // The runner keeps a pointer into _teams, so this behavior must outlive any use of
    // player.Team.
    _teams[team].Players.push_back(&player);
    player.Team = &_teams[team];
}

// Team mates never stand side by side.
int DuosBehavior::GetPlayerStartIndex(int playerIndex) {
    constexpr std::array firstTeamFirst{0, 2, 1, 3};
    constexpr std::array secondTeamFirst{3, 1, 2, 0};
    if (playerIndex < 0 || playerIndex >= std::ssize(firstTeamFirst)) return playerIndex;
    const bool isFlipped = playerIndex > 1 ? _flipTeamB : _flipTeamA;
    // The ^ 1 swaps 0 with 1 and 2 with 3, which trades places within a pair. With the first team
    // first and team B flipped, index 2 reads entry 3 and starts at 3.
    return (_spawnPointFirstTeamFirst ? firstTeamFirst : secondTeamFirst)[isFlipped ? playerIndex ^ 1 : playerIndex];
}

void DuosBehavior::CheckFinish(int offset) {
    FinishPlayersAtTheLine(offset);
    CheckFinish2V2(offset);
    EndRaceWhenNobodyRuns();
}

void DuosBehavior::CheckFinish2V2(int offset) {
    const QelmTeam* winners = _session.NumPlayersFinished < 1 ? nullptr : GetWinningTeam();
    if (!winners) return;
    int lastFinish = 0;
    for (const PlayerEntity* winner : winners->Players)
        lastFinish = std::max(lastFinish, winner->GetPlayerState(0).FinishFrame);
    const int framesSince = _session.GetFrameCounter() - _session.GetCountdownFrames() - lastFinish;
    // The delay runs from the later finish of the winners: home at 900 and 1000 with a delay of
    // 300, the others are finished from 1300 on.
    if (framesSince < _session.GetConfig().RaceConfig.TwoVsTwoForceFinishDelay) return;

    const std::vector<PlayerEntity*>& players = _session.GetAllPlayers();
    for (size_t i = players.size(); i-- > 0;) {
        PlayerState& state = players[i]->GetPlayerState(offset);
        // Going through FinishPlayer counts these runners on the server, so EndRaceWhenNobodyRuns
        // can end the race right after.
        if (!state.FinishedRace) FinishPlayer(offset, state, *players[i]);
    }
}

const QelmTeam* DuosBehavior::GetWinningTeam() const {
    const auto team = std::ranges::find_if(_teams, HasWon);
    return team == _teams.end() ? nullptr : &*team;
}

}  // namespace Vantrell::Qelm
