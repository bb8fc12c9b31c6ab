// From tickets to races. A ticket waits for its party to join it, then a moment for other tickets of its mode.
// Residents take the seats that are left. What a request is refused for is thrown as a Refusal.
// A match that is found costs nothing yet. Until players have connected to its race, they can call it off.
#pragma once

#include <list>
#include <set>
#include <string>
#include <vector>

#include "model/messages/matchmaking.h"
#include "standin/backend/lobby/parties.h"

namespace Vantrell::StandIn {
class RaceServer;
}

namespace Vantrell::Game::Backend {

class Matchmaker {
public:
    static constexpr TimeSpan AssemblyTime = TimeSpan::FromSeconds(10);
    static constexpr TimeSpan SearchTime = TimeSpan::FromSeconds(2);
    // While nobody else is signed in. It is over before a client's second look at its ticket.
    static constexpr TimeSpan LonelySearchTime = TimeSpan::FromMilliseconds(700);
    static constexpr TimeSpan Patience = TimeSpan::FromSeconds(30);  // of a ticket that has ended, and of its match
    static constexpr size_t MaxRaces = 256, MaxTickets = 4096;

    Matchmaker(Backend::World& world, const Parties& parties, StandIn::RaceServer& races,
               const Qelm::QelmConfig& raceRules)
        : _world(world), _parties(parties), _races(races), _raceRules(raceRules) {}

    std::string Create(const std::string& playerId, CreateTicketRequest wish);  // tells the ticket's id
    MatchTicket Join(const std::string& playerId, const std::string& ticketId);
    MatchTicket Look(const std::string& playerId, const std::string& ticketId);
    void Cancel(const std::string& playerId, const std::string& ticketId);
    void SettleAbandonedRace(const std::string& playerId);  // of a game that has ended in its middle

    void Update();

private:
    struct Ticket : MatchTicket {
        void SetStatus(TicketStatus newStatus);
        bool IsWaiting() const;
        MatchmakingDeveloperOptions Options() const;
        bool MeetsStrangers() const;

        CreateTicketRequest Wish;
        std::string Creator;
        std::set<std::string> Missing;   // who has yet to join
        std::set<std::string> Quitters;  // who has called off a race that the others run
        TimeSpan Since;                  // of its status
    };

    void CheckPlayers(const std::string& creator, const CreateTicketRequest& wish) const;
    void CheckElites(const Player& player, const MatchmakingDeveloperOptions& options) const;
    void CheckTestersWishes(const CreateTicketRequest& wish) const;
    Ticket& TicketOf(const std::string& playerId, const std::string& ticketId);
    void Admit(Ticket& ticket, const std::string& playerId);
    bool TryCallOff(Ticket& ticket, const std::string& playerId);
    void ForgetEndedTicketsOf(const std::string& creator);

    std::vector<Ticket*> FindCompany(Ticket& first);
    void Start(const std::vector<Ticket*>& tickets);
    StandIn::MatchFile SeatPlayers(const std::vector<Ticket*>& tickets) const;
    int DifficultyFor(const StandIn::MatchFile::Player& human, Qelm::GameMode mode) const;  // of the rivals
    void SeatResidents(StandIn::MatchFile& match) const;
    int ChooseMap(const std::vector<Ticket*>& tickets) const;
    Match Describe(const StandIn::MatchFile& match) const;

    Backend::World& _world;
    const Parties& _parties;
    StandIn::RaceServer& _races;
    const Qelm::QelmConfig& _raceRules;
    std::list<Ticket> _tickets;  // the oldest first
};

}  // namespace Vantrell::Game::Backend
