// The player's answers to what others have asked. The model changes at once, before any server has heard of it.
#pragma once

#include <memory>

#include "model/social/friend.h"
#include "model/social/party_state.h"

namespace Vantrell::Game {

// Offline these two change nothing, so that the request can be answered later.
void AcceptFriendRequest(std::shared_ptr<Friend> sender);
void RejectFriendRequest(std::shared_ptr<Friend> sender);  // and that player's invitations to a party

void AcceptPartyInvite(PartyInvite invite);  // leaves the party that the player is in
void RejectPartyInvite(PartyInvite invite);

}  // namespace Vantrell::Game
