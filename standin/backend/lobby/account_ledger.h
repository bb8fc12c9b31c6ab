// Pays one race into the accounts of its runners, humans and residents alike. Each is saved before it is told.
// What the race has come to stays with the account until its player knows, whatever has cut them off. The Elites'
// ticket goes in the same moment, so a race that comes to nothing costs none.
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "standin/backend/state/world.h"
#include "standin/race/race_ledger.h"

namespace Vantrell::Game::Backend {

class AccountLedger : public StandIn::RaceLedger {
public:
    // The parties are the ids of those who came with one ticket.
    AccountLedger(Backend::World& world, StandIn::MatchFile match, std::vector<std::vector<std::string>> parties)
        : _world(world), _match(std::move(match)), _parties(std::move(parties)) {}

    std::optional<Statistics> Settle(size_t seat, Economy::RaceOutcome outcome) override;
    bool Forfeit(size_t seat) override;
    void StayedAway(size_t seat) override {
        if (_match.Players[seat].IsHuman()) _absent.insert(_match.Players[seat].Id);
    }
    void KeepReplay(std::string json) override;
    void DescribeTeam(Qelm::Network::GameServer::Team2v2Struct& team) override;

private:
    bool TrySave(const std::function<void()>& work);
    void Book(size_t seat, RaceOutcomeResponse outcome, const std::function<void(Player&)>& change);
    void SettleInvitation(const std::string& guestId);
    void TellMateWhoHasLeft(const Duo& duo, const std::string& playerId);
    std::vector<std::string> PartyOf(const std::string& playerId) const;
    Duo* EditDuoOf(const std::string& playerId);  // null unless two who came as a pair race as one

    Backend::World& _world;
    const StandIn::MatchFile _match;
    const std::vector<std::vector<std::string>> _parties;
    std::map<std::string, Economy::TeamStats> _settledDuos;  // by id
    std::set<std::string> _deserters, _absent;
};

}  // namespace Vantrell::Game::Backend
