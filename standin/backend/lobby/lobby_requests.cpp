// The ways into a race and into a party.
#include "model/messages/matchmaking.h"
#include "standin/backend/lobby/matchmaker.h"
#include "standin/backend/lobby/parties.h"
#include "standin/backend/routes.h"
#include "standin/backend/social/friendships.h"

namespace Vantrell::Game::Backend {

namespace {

// Clients know the usual port by themselves.
std::string PartyAddress(const Call& call) {
    const std::string& address = call.World.Settings.AnnouncedAddress;
    const int port = call.Parties.Port();
    // With the usual port the address goes out bare; with 7001, say, the port is appended after a
    // colon.
    return port == ServerPorts().Party ? address : Format("{0}:{1}", address, port);
}

// The guest is sent to this server, whatever the request names.
void InviteToParty(Call& call, const InviteFriendToPartyRequest& request) {
    const Player &me = call.Look(call.PlayerId), &guest = call.Look(request.FriendId);
    // Without the test for an empty id, two players who are in no clan would pass as clan mates.
    const bool areAcquainted = me.Friends.contains(guest.Id) || (!me.ClanId.empty() && me.ClanId == guest.ClanId);
    const Parties::Party* party = call.Parties.PartyOf(me.Id);
    // The party must be the one the host is in at this moment, so an id from an earlier party is
    // refused.
    Require(areAcquainted && guest.Id != me.Id && party && party->Id == request.PartyId, Codes::InvalidMessage);
    // Whose game rests is in a party still, but wouldn't hear of it.
    const bool canHear = guest.IsResident || call.World.Sessions.contains(guest.Id);
    Require(canHear && IsOnline(PresenceOf(call.World, guest)), ErrorCodes::PlayerOffline);
    // The party hears of the guest before the guest hears of the party, so a quick answer can't
    // come too early.
    call.Parties.Welcome(guest.Id, party->Id);
    call.World.Tell(guest.Id, Normal::ReceivePartyInvite,
                    ReceivePartyInviteResponse{{me.Id, me.Name, PartyAddress(call), party->Id}});
}

// Adds one runner's touches to a kept replay. A player must be listed with that replay and can do
// it once; a second try is refused.
void AddTouches(Call& call, const AddPlayerReplayInput& request) {
    // 131072 characters of Base64, which carry at most 98304 bytes.
    constexpr size_t longest = 128 << 10;
    const KeptReplay* replay = call.World.Replays.Find(request.ReplayId);
    Require(replay && request.Base64EncodedInput.size() <= longest &&
                std::ranges::count(replay->Players, call.PlayerId) > 0 &&
                std::ranges::count(replay->Inputs, call.PlayerId, &KeptReplay::Touches::PlayerId) == 0,
            Codes::InvalidMessage);
    // The replay is opened for change only now, so a refused request leaves it untouched.
    call.World.Replays.Edit(request.ReplayId)
        .Inputs.push_back({request.Base64EncodedInput, request.ReplayId, call.PlayerId});
}

}  // namespace

void AddLobbyRoutes(Routes& routes) {
    // The plus turns the lambda into a plain function pointer, the form in which InviteToParty and
    // AddTouches are handed over below.
    routes.Add(+[](Call& call, const CreateMatchTicketRequest& request) {
        return CreateMatchTicketResponse{{call.Matchmaker.Create(call.PlayerId, request.ticketRequest)}};
    });
    routes.Add(+[](Call& call, const JoinMatchTicketRequest& request) {
        return JoinMatchTicketResponse{call.Matchmaker.Join(call.PlayerId, request.TicketId)};
    });
    routes.Add(+[](Call& call, const GetMatchTicketStatusRequest& request) {
        return GetMatchTicketStatusResponse{call.Matchmaker.Look(call.PlayerId, request.TicketId)};
    });
    // A cancellation that comes too late is no error. The client sees from the ticket's status
    // what has become of it.
    routes.Add(+[](Call& call, const CancelMatchTicketRequest& request) {
        call.Matchmaker.Cancel(call.PlayerId, request.TicketId);
    });
    routes.Add(+[](Call& call, const GetPartyServerRequest&) { return GetPartyServerResponse{PartyAddress(call)}; });
    routes.Add(InviteToParty);
    routes.Add(AddTouches);
    routes.Add(+[](Call& call, const KnowsRaceOutcomeRequest& request) {
        // Book keeps an outcome in the account until this request names its match. An unknown or
        // repeated id removes nothing, so a client may send it again.
        std::erase_if(call.Me().OutcomesToTell,
                      [&](const RaceOutcomeResponse& outcome) { return outcome.MatchId == request.MatchId; });
    });
}

}  // namespace Vantrell::Game::Backend
