// The party server: up to three players who race together, of whom the first leads. It passes on what they say, but
// writes every card itself, from the account.
// A client names only its id here, so it is let in only while that player is signed in from the same address and isn't
// connected yet.
#pragma once

#include <list>
#include <set>
#include <string>
#include <vector>

#include "protocol/PartyNetworking.pb.h"
#include "standin/backend/state/world.h"
#include "standin/common/listener.h"

namespace Vantrell::Game::Backend {

namespace PartyWire = Qelm::Network::PartyServer;
using PartyMessage = PartyWire::PartyServerMessage;
using StandIn::Connection;

class Parties {
public:
    static constexpr size_t MaxMembers = 3, MaxFrameLength = 4096;
    static constexpr TimeSpan MuteTime = TimeSpan::FromSeconds(60);  // for who is reported by two others

    struct Member {
        const std::string& Id() const { return Card.playerid(); }

        PartyWire::PlayerLobbyState Card;
        Connection* Line = nullptr;  // none for a resident
        TimeSpan Since;              // on the steady clock
        std::set<std::string> ReportedBy;
    };
    struct Party {
        std::string Id;
        PartyWire::GameMode Mode = PartyWire::QUICK_PLAY;
        std::vector<Member> Members;     // humans before residents: only a client can start a race
        std::set<std::string> SentAway;  // they come back only when they are invited again
    };

    explicit Parties(Backend::World& world);

    void Update() { _listener.Update(); }

    // Both take the player out of any other party.
    std::string Create(const std::string& playerId, PartyWire::GameMode mode = {}, Connection* line = nullptr);
    bool Join(const std::string& playerId, const std::string& partyId, Connection* line = nullptr);
    void Receive(const std::string& playerId, const PartyMessage& message);
    void Welcome(const std::string& guestId, const std::string& partyId);  // whom a member has invited

    const Party* PartyOf(const std::string& playerId) const;
    bool IsWithHumans(const std::string& playerId) const;
    int Port() const { return _listener.Port(); }
    bool IsIdle() const { return _listener.IsIdle(); }
    bool HasWaitingRequests() const { return _listener.HasWaitingRequests(); }

    Event<const std::string&, const PartyMessage&> OnNewsForResident;

private:
    void OnFrame(Connection& from, Socket::ByteView frame);
    void Connect(Connection& line, const PartyWire::ConnectionRequest& request);
    bool MayConnect(const std::string& playerId, const Connection& line) const;
    void Seat(Party& party, const std::string& playerId, Connection* line);
    void Remove(std::string playerId, bool isKicked = false);

    void ChangeCard(Party& party, Member& member, const PartyWire::PlayerLobbyState& wish);
    void Chat(const Party& party, const Member& member, const std::string& text);
    void Report(Party& party, const Member& by, const std::string& playerId);
    void Lead(Party& party, const PartyMessage& message);

    void Send(const Member& to, const PartyMessage& message);
    void SendToOthers(const Party& party, const std::string& senderId, const PartyMessage& message);

    Backend::World& _world;
    std::list<Party> _parties;
    std::map<std::string, TimeSpan> _mutedUntil;  // by player, in whichever party
    StandIn::Listener _listener;
};

}  // namespace Vantrell::Game::Backend
