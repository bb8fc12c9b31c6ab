/*
 * Applies the player's answers to the local lists of requests and invites first, and then passes
 * on those that others must hear of. Rejecting a party invite stays local.
 */
#include "avatars/players/social/invitations.h"

#include "app/online/social_server.h"
#include "app/party/party_module.h"
#include "model/messages/friends.h"
#include "model/social/friends_state.h"
#include "model/storage.h"
#include "widgets/screens/network_warning.h"

namespace Vantrell::Game {

// The sender is taken by value, so it survives the removal of the list's own pointer and can still
// be used below.
void AcceptFriendRequest(std::shared_ptr<Friend> sender) {
    if (!NetworkWarning::RequireConnection()) return;
    Storage::Friends->RemoveAllFriendRequestsFrom(sender->PlayerId);
    FriendsState::AddToListUnique(Storage::Friends->Friends, sender);
    SocialServer::Instance().SendRequest(AcceptFriendInviteRequest{sender->PlayerId});
}

void RejectFriendRequest(std::shared_ptr<Friend> sender) {
    if (!NetworkWarning::RequireConnection()) return;
    Storage::Friends->RemoveAllFriendRequestsFrom(sender->PlayerId);
    Storage::Party->RemoveAllInvitesFrom(sender->PlayerId);
    SocialServer::Instance().SendRequest(RemoveFriendInviteRequest{sender->PlayerId});
}

// Here too the copy matters, because the invite is used after its removal from the list.
void AcceptPartyInvite(PartyInvite invite) {
    Storage::Party->RemoveAllInvitesFrom(invite.PlayerId);
    PartyModule::Instance().AcceptInvite(invite);
}

void RejectPartyInvite(PartyInvite invite) { Storage::Party->RemoveAllInvitesFrom(invite.PlayerId); }

}  // namespace Vantrell::Game
