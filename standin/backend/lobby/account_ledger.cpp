#include "standin/backend/lobby/account_ledger.h"

namespace Vantrell::Game::Backend {

void AccountLedger::Book(size_t seat, RaceOutcomeResponse outcome, const std::function<void(Player&)>& change) {
    constexpr size_t kept = 3;
    const StandIn::MatchFile::Player& racer = _match.Players[seat];
    Player& player = _world.Players.Edit(racer.Id);
    const int trophies = player.SumTrophies(), points = player.Elites.ElitesPoints;
    change(player);
    if (!racer.IsHuman() || _match.Mode == Qelm::GameMode::CustomGame) return;

    outcome.MatchId = _match.MatchId;
    outcome.Mode = _match.Mode;
    outcome.Trophies = player.SumTrophies() - trophies;
    outcome.ElitesPoints = player.Elites.ElitesPoints - points;
    _world.Tell(player.Id, RaceOutcomeResponse::NewsType, outcome);
    if (player.OutcomesToTell.size() >= kept) player.OutcomesToTell.erase(player.OutcomesToTell.begin());
    player.OutcomesToTell.push_back(std::move(outcome));
}

std::optional<StandIn::RaceLedger::Statistics> AccountLedger::Settle(size_t seat, Economy::RaceOutcome outcome) {
    const std::string& id = _match.Players[seat].Id;
    if (!_world.Players.Find(id) || _stayedAway.contains(seat)) return {};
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
        const Economy::TeamStats* team = statistics.Team ? &*statistics.Team : nullptr;
        const int medals = team ? team->medalspatch().medalsdiff() : 0;
        Book(seat, {.Place = outcome.Place, .HasWon = outcome.HasWon, .Medals = medals}, [&](Player& player) {
            statistics.Player = Economy::SettleRace(player, outcome, _world.EconomyRules(), team);
        });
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
        RaceOutcomeResponse last{.Place = static_cast<int>(_match.Players.size())};
        if (Duo* duo = haveAllLeft ? EditDuoOf(player.Id) : nullptr) {
            const int medals = duo->Medals;
            Economy::ForfeitRace(*duo);
            last.Medals = duo->Medals - medals;
        }
        Book(seat, last, [&](Player& account) { Economy::ForfeitRace(account, _match.Mode, player.Animal.id); });
    });
}

// The Elites cost a ticket, but not for a race that one never saw.
void AccountLedger::StayedAway(size_t seat) {
    const StandIn::MatchFile::Player& player = _match.Players[seat];
    if (!player.IsHuman() || !_world.Players.Find(player.Id) || !_stayedAway.insert(seat).second) return;
    if (_match.Mode != Qelm::GameMode::Elites) return;
    _world.TryTransact(
        [&] { Book(seat, {}, [](Player& account) { Economy::AddTo(account.Elites.CurrentElitesTickets, 1); }); });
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
