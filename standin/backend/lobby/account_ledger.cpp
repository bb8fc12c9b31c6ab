/*
 * Books the result of one race, seat by seat, into players and duos, with the changes for a seat
 * in one transaction. The two runners of a duo come through Settle or Forfeit separately, so
 * _settledDuos keeps the first result and the pair's record isn't changed twice. Who stayed away
 * or deserted is noted by id, and that decides whether a pair still counts as one and when it
 * forfeits.
 */
#include "standin/backend/lobby/account_ledger.h"

#include "standin/backend/accounts/inbox.h"

namespace Vantrell::Game::Backend {

// What can't even be worked out never will be. The log has it, and the race goes on without.
bool AccountLedger::TrySave(const std::function<void()>& work) {
    // Tells two failures apart. If work throws, the answer is true and the seat counts as dealt
    // with; if work ran to its end but wasn't saved, it is false.
    bool isWorkedOut = false;
    const bool isSaved = _world.TryTransact([&] {
        work();
        isWorkedOut = true;
    });
    return isSaved || !isWorkedOut;
}

void AccountLedger::Book(size_t seat, RaceOutcomeResponse outcome, const std::function<void(Player&)>& change) {
    constexpr size_t kept = 3;
    const StandIn::MatchFile::Player& racer = _match.Players[seat];
    Player& player = _world.Players.Edit(racer.Id);
    // Taken before the change, so the outcome reports what has really moved: from 1000 trophies to
    // 1008 it says 8.
    const int trophies = player.SumTrophies(), points = player.Elites.ElitesPoints;
    change(player);
    // For residents and in custom games the change is made, but no outcome is told or kept, and no
    // ticket is taken.
    if (!racer.IsHuman() || _match.Mode == Qelm::GameMode::CustomGame) return;
    if (_match.Mode == Qelm::GameMode::Elites) Economy::AddTo(player.Elites.CurrentElitesTickets, -1);

    outcome.MatchId = _match.MatchId;
    outcome.Mode = _match.Mode;
    outcome.Trophies = player.SumTrophies() - trophies;
    outcome.ElitesPoints = player.Elites.ElitesPoints - points;
    _world.Tell(player.Id, RaceOutcomeResponse::NewsType, outcome);
    // With three outcomes waiting, the oldest makes room for the fourth.
    if (player.OutcomesToTell.size() >= kept) player.OutcomesToTell.erase(player.OutcomesToTell.begin());
    player.OutcomesToTell.push_back(std::move(outcome));
}

std::optional<StandIn::RaceLedger::Statistics> AccountLedger::Settle(size_t seat, Economy::RaceOutcome outcome) {
    const std::string& id = _match.Players[seat].Id;
    // Empty statistics mean that there is nothing to book. That differs from the empty optional
    // below, which means that saving failed.
    if (!_world.Players.Find(id) || _absent.contains(id)) return Statistics();
    const StandIn::FinishTimes& times = _world.Settings.FinishTimes;
    if (times.contains(_match.MapId)) outcome.FinishTimes = times.at(_match.MapId);
    // Mates who stayed away don't count as company; those who left during the race still do.
    outcome.IsWithFriend =
        std::ranges::any_of(PartyOf(id), [&](const auto& mate) { return mate != id && !_absent.contains(mate); });

    Statistics statistics;
    const bool isSaved = TrySave([&] {
        // The duo goes first, since SettleRace needs the team's result for the player's own.
        if (Duo* duo = EditDuoOf(id)) {
            const std::string duoId = Duo::IdOf(duo->A, duo->B);
            const bool isNews = !_settledDuos.contains(duoId);
            statistics.Team = isNews ? Economy::SettleTeam(*duo, outcome) : _settledDuos.at(duoId);
            statistics.Team->set_teamid(duoId);
            if (isNews) TellMateWhoHasLeft(*duo, id);
        }
        const Economy::TeamStats* team = statistics.Team ? &*statistics.Team : nullptr;
        const int medals = team ? team->medalspatch().medalsdiff() : 0;
        Book(seat, {.Place = outcome.Place, .HasWon = outcome.HasWon, .Medals = medals}, [&](Player& player) {
            statistics.Player = Economy::SettleRace(player, outcome, _world.EconomyRules(), team);
        });
        SettleInvitation(id);
    });
    if (!isSaved) return {};
    // Noted only after the save. Otherwise a second try after a failure would take the duo for
    // settled and skip its medals.
    if (statistics.Team) _settledDuos.emplace(statistics.Team->teamid(), *statistics.Team);
    return statistics;
}

bool AccountLedger::Forfeit(size_t seat) {
    const StandIn::MatchFile::Player& player = _match.Players[seat];
    if (!_world.Players.Find(player.Id)) return true;
    // Noted before the question whether all have left, so the last to go counts too.
    _deserters.insert(player.Id);
    const bool haveAllLeft = std::ranges::all_of(PartyOf(player.Id), [&](auto& id) { return _deserters.contains(id); });
    std::string forfeitedDuo;
    const bool isSaved = TrySave([&] {
        // Who forfeits is booked in last place, which in a race of eight is 8.
        RaceOutcomeResponse last{.Place = static_cast<int>(_match.Players.size())};
        // As long as one of the pair races on, the duo loses nothing here; that one's result
        // settles it later.
        Duo* const duo = haveAllLeft ? EditDuoOf(player.Id) : nullptr;
        if (duo && !_settledDuos.contains(Duo::IdOf(duo->A, duo->B))) {
            const int medals = duo->Medals;
            Economy::ForfeitRace(*duo);
            last.Medals = duo->Medals - medals;
            forfeitedDuo = Duo::IdOf(duo->A, duo->B);
            TellMateWhoHasLeft(*duo, player.Id);
        }
        Book(seat, last, [&](Player& account) { Economy::ForfeitRace(account, _match.Mode, player.Animal.id); });
    });
    // An empty entry is enough to mark the duo as settled, so a later call for the mate doesn't
    // charge it again.
    if (isSaved && !forfeitedDuo.empty()) _settledDuos[forfeitedDuo] = {};
    return isSaved;
}

// Whose client shows the pair's record at the menu already, as it was then.
void AccountLedger::TellMateWhoHasLeft(const Duo& duo, const std::string& playerId) {
    const std::string& mate = duo.A == playerId ? duo.B : duo.A;
    if (!_deserters.contains(mate)) return;
    _world.Tell(mate, RaceOutcomeResponse::NewsType,
                RaceOutcomeResponse{.MatchId = _match.MatchId, .Mode = _match.Mode});
}

// The race may have brought the level at which both get a gift.
void AccountLedger::SettleInvitation(const std::string& guestId) {
    const std::string hostId = _world.Players.At(guestId).Referrals.InvitedBy;
    if (hostId.empty()) return;
    for (const std::string& id : {guestId, hostId}) {
        // Either account may have been erased since the invitation, and the other is settled all
        // the same.
        if (_world.Players.Find(id)) SettleReferrals(_world, _world.Players.Edit(id));
    }
}

void AccountLedger::KeepReplay(std::string json) {
    // Beyond 20 replays, those at the front of the table are dropped. The humans listed with a
    // replay are the ones who may add their touches to it later.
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
    // A pair without a record yet gets its id, while medals and rank stay unset.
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
    // If one of the two stayed away or has no account any more, the other races as a single player
    // and the pair's record is left alone.
    const auto races = [&](const std::string& id) { return _world.Players.Find(id) && !_absent.contains(id); };
    if (_match.Mode != Qelm::GameMode::TwoVsTwo || pair.size() != 2 || !std::ranges::all_of(pair, races))
        return nullptr;
    Duo& duo = _world.Duos.EditOrAdd(Duo::IdOf(pair[0], pair[1]));
    // An empty A shows that EditOrAdd has just made the record, so the two ids are filled in.
    if (duo.A.empty()) duo = {{}, pair[0], pair[1]};
    return &duo;
}

}  // namespace Vantrell::Game::Backend
