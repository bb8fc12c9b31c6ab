// How a party comes into being: the first invitation asks the entry point for a server, and leaves when the party
// stands there.
#include "app/online/answers/social_outcomes.h"
#include "app/online/social_server.h"
#include "app/party/party_module.h"
#include "app/services/analytic_call.h"
#include "foundation/time/clock.h"
#include "model/account/player_account.h"
#include "model/messages/matchmaking.h"
#include "model/storage.h"

namespace Vantrell::Game {

namespace {

bool IsFresh(TimeSpan invitedAt) {
    return Current<Clock>().Steady() - invitedAt < TimeSpan::FromSeconds(PartyModule::AutoJoinTime);
}

// On a line that has just broken it is lost as well, and the player hears so at once.
void SendOrLose(const Request& request) {
    SocialServer::Instance().SendRequest(request);
    if (!SocialServer::Instance().IsOnItsWay(request)) TellLoss(request);
}

}  // namespace

void PartyModule::InviteFriendToParty(const std::string& friendId) {
    if (TryJoinFriendsPartyBeforeSendingInvite(friendId)) return;
    Storage::Party->AddPendingSentInviteTo(friendId);
    InParty() ? SendInvite(friendId) : SendOrLose(GetPartyServerRequest());
    OnFriendInviteSentEvent.Raise(friendId);
}

void PartyModule::SendInvite(const std::string& friendId) {
    BaseAnalyticCall::LogEvent("send_party_invite");
    SendOrLose(InviteFriendToPartyRequest{friendId, _party->PartyServerAddress, _party->PartyId});
}

void PartyModule::OnInviteArrived(const std::string& friendId) {
    Storage::Party->NoteArrivalOfInviteTo(friendId);
    _hasBeenOfUse = true;
}

void PartyModule::OnInviteRefused(const std::string& friendId) {
    Storage::Party->RemovePendingSentInviteTo(friendId);
    if (!_hasBeenOfUse && InParty() && Storage::Party->PendingSentInvites.Count() == 0) LeaveParty();
}

void PartyModule::AcceptInvite(const PartyInvite& invite) {
    LeaveParty();
    Disconnect();
    JoinParty(invite.ServerAddress, invite.PartyId);
}

bool PartyModule::TryJoinFriendsPartyBeforeSendingInvite(const std::string& friendId) {
    const std::optional<PartyInvite> invite = Storage::Party->Invites.TryFind([&](const PartyInvite& received) {
        return received.PlayerId == friendId && IsFresh(received.ReceivedAtTimestamp);
    });
    if (!invite || !TryMoveTo(*invite)) return false;
    Storage::Party->RemoveAllInvitesFrom(friendId);
    return true;
}

bool PartyModule::TryJoinFriendsPartyAutomaticallyFromInvite(const PartyInvite& invite) {
    const bool isMutual = Storage::Party->PendingSentInvites.Contains([&](const PendingInvite& sent) {
        return sent.SentToPlayerId == invite.PlayerId && IsFresh(sent.GetTimeStamp());
    });
    // Both get here. If each left its own party for the other's, they would meet in neither.
    const bool isHost = InParty() && Storage::Account->PlayerId() < invite.PlayerId;
    return isMutual && !isHost && TryMoveTo(invite);
}

bool PartyModule::TryMoveTo(const PartyInvite& invite) {
    if (InParty() && _party->Count() > 1) return false;
    LeaveParty();
    return JoinParty(invite.ServerAddress, invite.PartyId);
}

}  // namespace Vantrell::Game
