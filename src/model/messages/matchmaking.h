// The way into a race: a ticket is made for a player or a party, the others join it, and all ask for it until it names
// a match. Also the way into a party, and what a client leaves behind of a race.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "model/match/match.h"
#include "model/messages/message.h"
#include "model/social/party_state.h"

namespace Vantrell::Game {

// Has no RequestType, so it doesn't turn into a Request by itself. CreateMatchTicketRequest
// carries it under a, and these fields then stand one object deeper than the envelope's.
struct CreateTicketRequest {
    std::vector<std::string> playerIds;
    Qelm::GameMode gameMode = Qelm::GameMode::QuickPlay;
    int customGameMapId = 0;
    bool customGameBots = false;
    // Empty means that no region was given, which is not the same as an empty text.
    std::optional<std::string> preferredRegion;
    std::optional<MatchmakingDeveloperOptions> developerOptions;
    static constexpr auto Fields() {
        return FieldList(Field<&CreateTicketRequest::playerIds>(), Field<&CreateTicketRequest::gameMode>(),
                         Field<&CreateTicketRequest::customGameMapId>(), Field<&CreateTicketRequest::customGameBots>(),
                         Field<&CreateTicketRequest::preferredRegion>(),
                         Field<&CreateTicketRequest::developerOptions>());
    }
};
struct CreateTicketResponse {
    std::string ticketId;
    static constexpr auto Fields() { return FieldList(Field<&CreateTicketResponse::ticketId>()); }
};

struct CreateMatchTicketRequest {
    static constexpr auto RequestType = RequestTypes::Normal::CreateMatchTicket;
    CreateTicketRequest ticketRequest;
    static constexpr auto Fields() { return FieldList(Field("a", &CreateMatchTicketRequest::ticketRequest)); }
};
struct CreateMatchTicketResponse {
    // Refers into Ticket, so the text is valid as long as this response lives; copy it to keep it
    // for the later requests.
    const std::string& TicketId() const { return Ticket.ticketId; }
    CreateTicketResponse Ticket;
    static constexpr auto Fields() { return FieldList(Field("a", &CreateMatchTicketResponse::Ticket)); }
};

struct JoinMatchTicketRequest {
    static constexpr auto RequestType = RequestTypes::Normal::JoinMatchTicket;
    // Joining, asking for the status and cancelling send the same body, an id under a. The request
    // type alone tells them apart.
    std::string TicketId;
    static constexpr auto Fields() { return FieldList(Field("a", &JoinMatchTicketRequest::TicketId)); }
};
struct JoinMatchTicketResponse {
    // Game:: is needed, as the member has the type's name: without it MatchTicket would mean two
    // things within this struct. Empty when the answer holds no ticket, so check before use.
    std::optional<Game::MatchTicket> MatchTicket;
    static constexpr auto Fields() { return FieldList(Field("a", &JoinMatchTicketResponse::MatchTicket)); }
};

struct GetMatchTicketStatusRequest {
    static constexpr auto RequestType = RequestTypes::Normal::MatchTicketStatus;
    std::string TicketId;
    static constexpr auto Fields() { return FieldList(Field("a", &GetMatchTicketStatusRequest::TicketId)); }
};
struct GetMatchTicketStatusResponse {
    std::optional<Game::MatchTicket> MatchTicket;
    static constexpr auto Fields() { return FieldList(Field("a", &GetMatchTicketStatusResponse::MatchTicket)); }
};

struct CancelMatchTicketRequest {
    static constexpr auto RequestType = RequestTypes::Normal::CancelMatchTicket;
    std::string TicketId;
    static constexpr auto Fields() { return FieldList(Field("a", &CancelMatchTicketRequest::TicketId)); }
};
// Holds nothing; whether the request worked is told by the envelope's ErrorCode, 0 for success.
struct CancelMatchTicketResponse {};

// A race without a ticket.
struct GetGameServerRequest {
    static constexpr auto RequestType = RequestTypes::Normal::RequestGame;
    Qelm::GameMode GameMode = Qelm::GameMode::QuickPlay;
    int PartyMembers = 0;
    static constexpr auto Fields() {
        // The keys are a and d here, while the answer uses c and e for the same two values, so
        // request and answer can't share one list of fields.
        return FieldList(Field("a", &GetGameServerRequest::GameMode), Field("d", &GetGameServerRequest::PartyMembers));
    }
};
struct GetGameServerResponse {
    std::string Address;
    int Port = 0;
    Qelm::GameMode GameMode = Qelm::GameMode::QuickPlay;
    int PartyMembers = 0;
    static constexpr auto Fields() {
        return FieldList(Field("a", &GetGameServerResponse::Address), Field("b", &GetGameServerResponse::Port),
                         Field("c", &GetGameServerResponse::GameMode),
                         Field("e", &GetGameServerResponse::PartyMembers));
    }
};

// What a race has come to for one player. It is sent unasked when the race is booked, and again after each login until
// the client says that the player knows.
struct RaceOutcomeResponse {
    // Named otherwise than RequestType, so a record of this class doesn't turn into a Request by
    // itself. Response::Unasked can be given this type instead, and the message then has sequence
    // number 0.
    static constexpr auto NewsType = RequestTypes::Normal{252};

    std::string MatchId;
    Qelm::GameMode Mode = Qelm::GameMode::QuickPlay;
    int Place = 0;
    bool HasWon = false;
    // Signed changes, not totals: -8 trophies is a loss of eight, and 0 leaves the count as it
    // was.
    int Trophies = 0, Medals = 0, ElitesPoints = 0;  // gained or lost
    bool IsInAccount = false;                        // the client has signed in since, so its model knows
    static constexpr auto Fields() {
        using Self = RaceOutcomeResponse;
        return FieldList(Field("a", &Self::MatchId), Field("b", &Self::Mode), Field("c", &Self::Place),
                         Field("d", &Self::HasWon), Field("e", &Self::Trophies), Field("f", &Self::Medals),
                         Field("g", &Self::ElitesPoints), Field("h", &Self::IsInAccount));
    }
};
struct KnowsRaceOutcomeRequest {
    static constexpr auto RequestType = RequestTypes::Normal{253};
    // Names the one race that the player knows about, so another outcome still waiting isn't
    // confirmed along with it.
    std::string MatchId;
    static constexpr auto Fields() { return FieldList(Field("a", &KnowsRaceOutcomeRequest::MatchId)); }
};

struct AddPlayerReplayInput {
    static constexpr auto RequestType = RequestTypes::Normal::AddPlayerInput;
    std::string ReplayId;
    // Bytes as text, since JSON can't hold them raw. Base64 makes four characters of three bytes,
    // so 300 bytes of input take 400 characters.
    std::string Base64EncodedInput;
    static constexpr auto Fields() {
        return FieldList(Field("a", &AddPlayerReplayInput::ReplayId),
                         Field("b", &AddPlayerReplayInput::Base64EncodedInput));
    }
};

// Parties

struct GetPartyServerRequest {
    static constexpr auto RequestType = RequestTypes::Normal::RequestPartyServer;
};
struct GetPartyServerResponse {
    std::string ServerAddress;
    static constexpr auto Fields() { return FieldList(Field("a", &GetPartyServerResponse::ServerAddress)); }
};

struct InviteFriendToPartyRequest {
    static constexpr auto RequestType = RequestTypes::Normal::InviteFriendToParty;
    std::string FriendId;
    // Sent with the party's id, so the invitation says where the party is as well as which one.
    std::string PartyServerAddress;
    std::string PartyId;
    static constexpr auto Fields() {
        return FieldList(Field("a", &InviteFriendToPartyRequest::FriendId),
                         Field("b", &InviteFriendToPartyRequest::PartyServerAddress),
                         Field("c", &InviteFriendToPartyRequest::PartyId));
    }
};
// Adds no members to PartyInvite, but is a class of its own; As finds it in a message's body by
// either class.
struct ReceivePartyInviteResponse : PartyInvite {};

}  // namespace Vantrell::Game
