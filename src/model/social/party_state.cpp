/*
 * Keeps the invitations a player has received and sent, and counts the chat lines not yet seen.
 * Both kinds of invitation age against the same limit through IsTooOld, but an old one stays in
 * its list until a caller runs the removal for that list. A sent one starts in
 * AddPendingSentInviteTo, may be marked by NoteArrivalOfInviteTo and ends with its removal.
 */
#include "model/social/party_state.h"

#include <algorithm>

#include "foundation/time/clock.h"
#include "model/account/player_account.h"
#include "model/hooks.h"
#include "model/storage.h"

namespace Vantrell::Game {

namespace {

bool IsTooOld(TimeSpan invitedAt) {
    // The limit itself is too old: after 59 seconds an invitation still stands, after exactly 60
    // it doesn't.
    return Current<Clock>().Steady() - invitedAt >= TimeSpan::FromSeconds(PendingInvite::TimeoutDurationInSeconds);
}

auto IsFrom(std::string_view playerId) {
    // The predicate holds a view, not the characters, so the id has to outlive it. The same goes
    // for IsTo.
    return [=](const PartyInvite& invite) { return invite.PlayerId == playerId; };
}

auto IsTo(std::string_view playerId) {
    return [=](const PendingInvite& invite) { return invite.SentToPlayerId == playerId; };
}

}  // namespace

PendingInvite::PendingInvite(std::string sentToPlayerId)
    : SentToPlayerId(std::move(sentToPlayerId)), _timeStamp(Current<Clock>().Steady()) {}

bool PendingInvite::HasTimedOut() const { return IsTooOld(_timeStamp); }

int PartyState::GetUnseenChatCount() const {
    if (Storage::Account->GetAccountSetting(AccountSetting::ChatOptOut)) return 0;
    // 12 lines with 10 seen give 2. If the list has shrunk to 4 since, the difference is -6 and
    // the answer 0.
    return std::max(0, Chat.Count() - _lastSeenChatCount);
}

void PartyState::MarkChatAsRead() {
    _lastSeenChatCount = Chat.Count();
    Chat.ForceNotifyChanged();
}

void PartyState::AddInvite(PartyInvite invite) {
    // Name and time are set before the hook gets the invitation. If the hook joins at once,
    // nothing is listed, and older invitations of that player stay.
    invite.InviterUsername = WithoutTags(invite.InviterUsername);  // that of a push message wasn't read as JSON
    invite.ReceivedAtTimestamp = Current<Clock>().Steady();
    if (Current<Hooks>().TryJoinPartyAtOnce(invite)) return;
    RemoveAllInvitesFrom(invite.PlayerId);
    Invites.Add(std::move(invite));
}

bool PartyState::HasInviteFrom(std::string_view playerId) const { return Invites.Contains(IsFrom(playerId)); }

// The id is a copy of its own, so the predicate's view holds even if a caller passes the id of an
// entry that is being removed.
void PartyState::RemoveAllInvitesFrom(std::string senderId) { Invites.RemoveAll(IsFrom(senderId)); }

void PartyState::RemoveTimedOutSentInvites() {
    Invites.RemoveAll([](const PartyInvite& invite) { return IsTooOld(invite.ReceivedAtTimestamp); });
}

void PartyState::RenewInvites() {
    std::vector<PartyInvite> invites = Invites.ToArray();
    for (PartyInvite& invite : invites) invite.ReceivedAtTimestamp = Current<Clock>().Steady();
    if (!invites.empty()) Invites.ClearWith(std::move(invites));
}

bool PartyState::AddPendingSentInviteTo(std::string playerId) {
    // Age plays no part: an entry blocks a second invitation to the same player until it is
    // removed.
    if (playerId.empty() || HasPendingInvite(playerId)) return false;
    PendingSentInvites.Add(PendingInvite(std::move(playerId)));
    return true;
}

bool PartyState::HasPendingInvite(std::string_view playerId) const {
    return PendingSentInvites.Contains(IsTo(playerId));
}

void PartyState::NoteArrivalOfInviteTo(std::string_view playerId) {
    // Or-ing leaves the mark of the other entries alone; a plain assignment would clear it for
    // everyone but this player.
    PendingSentInvites.ForEach([=](PendingInvite& invite) { invite.HasArrived |= IsTo(playerId)(invite); });
}

bool PartyState::HasArrivedInvite(std::string_view playerId) const {
    return PendingSentInvites.Contains(
        [=](const PendingInvite& invite) { return invite.HasArrived && IsTo(playerId)(invite); });
}

bool PartyState::RemovePendingSentInviteTo(std::string_view playerId) {
    return PendingSentInvites.Remove(IsTo(playerId));
}

}  // namespace Vantrell::Game
