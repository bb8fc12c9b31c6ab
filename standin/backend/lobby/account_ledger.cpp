#include "standin/backend/lobby/account_ledger.h"

namespace Vantrell::Game::Backend {

std::optional<StandIn::RaceLedger::Statistics> AccountLedger::Settle(size_t seat, Economy::RaceOutcome outcome) {
    const std::string& id = _match.Players[seat].Id;
    if (!_world.Players.Find(id)) return {};
    const StandIn::FinishTimes& times = _world.Settings.FinishTimes;
    if (times.contains(_match.MapId)) outcome.FinishTimes = times.at(_match.MapId);
    outcome.IsWithFriend = PartyOf(id).size() > 1;

    Statistics statistics;
    const bool isSaved = _world.TryTransact([&] {
        if (Duo* duo = EditDuoOf(id)) {
            const std::string duoId = Duo::IdOf(duo->A, duo->B);
            statistics.Team =
                _settledDuos.contains(duoId) ? _settledDuos.at(duoId) : Economy::SettleTeam(*duo, outcome);
            statistics.Team->set_teamid(duoId);
        }
        statistics.Player = Economy::SettleRace(_world.Players.Edit(id), outcome, _world.EconomyRules(),
                                                statistics.Team ? &*statistics.Team : nullptr);
    });
    if (!isSaved) return {};
    if (statistics.Team) _settledDuos.emplace(statistics.Team->teamid(), *statistics.Team);
    return statistics;
}

void AccountLedger::Forfeit(size_t seat) {
    const StandIn::MatchFile::Player& player = _match.Players[seat];
    if (!_world.Players.Find(player.Id)) return;
    _deserters.insert(player.Id);
    const bool haveAllLeft = std::ranges::all_of(PartyOf(player.Id), [&](auto& id) { return _deserters.contains(id); });
    _world.TryTransact([&] {
        Economy::ForfeitRace(_world.Players.Edit(player.Id), _match.Mode, player.Animal.id);
        if (Duo* duo = haveAllLeft ? EditDuoOf(player.Id) : nullptr) Economy::ForfeitRace(*duo);
    });
}

void AccountLedger::KeepReplay(std::string json) {
    constexpr size_t kept = 20;
    _world.TryTransact([&] {
        KeptReplay& replay = _world.Replays.EditOrAdd(_match.ReplayId) = {{std::move(json)}};
        for (const StandIn::MatchFile::Player& player : _match.Players) {
            if (player.IsHuman()) replay.Players.push_back(player.Id);
        }
        while (_world.Replays.All().size() > kept) _world.Replays.Erase(_world.Replays.All().begin()->first);
    });
}

void AccountLedger::DescribeTeam(Qelm::Network::GameServer::Team2v2Struct& team) {
    team.set_teamid(Duo::IdOf(team.playera_id(), team.playerb_id()));
    if (const Duo* duo = _world.Duos.Find(team.teamid())) {
        team.set_medals(duo->Medals);
        team.set_rank(duo->Rank);
    }
}

std::vector<std::string> AccountLedger::PartyOf(const std::string& playerId) const {
    for (const std::vector<std::string>& party : _parties) {
        if (std::ranges::count(party, playerId) > 0) return party;
    }
    return {playerId};
}

Duo* AccountLedger::EditDuoOf(const std::string& playerId) {
    const std::vector<std::string> pair = PartyOf(playerId);
    const auto exists = [&](const std::string& id) { return _world.Players.Find(id) != nullptr; };
    if (_match.Mode != Qelm::GameMode::TwoVsTwo || pair.size() != 2 || !std::ranges::all_of(pair, exists))
        return nullptr;
    Duo& duo = _world.Duos.EditOrAdd(Duo::IdOf(pair[0], pair[1]));
    if (duo.A.empty()) duo = {{}, pair[0], pair[1]};
    return &duo;
}

}  // namespace Vantrell::Game::Backend
