/*
 * Tells the player how a social request has ended, and sets right what the client had assumed too
 * early. One table names for each kind of request the message on success, the step after a refusal
 * and a check whether it was done; another turns error codes into texts. TellOutcome handles
 * answers and TellLoss requests that got none. A lost request that has a check waits in
 * DeedsInDoubt until the next successful login, when TellOutcome looks at what has become of it.
 */
#include "app/online/answers/social_outcomes.h"

#include <algorithm>

#include "app/online/social_server.h"
#include "app/party/party_module.h"
#include "app/screens/modal_dialogue.h"
#include "model/hooks.h"
#include "model/messages/authentication.h"
#include "model/messages/clans.h"
#include "model/messages/error_codes.h"
#include "model/messages/friends.h"
#include "model/messages/matchmaking.h"
#include "model/social/clans.h"
#include "model/social/friends_state.h"
#include "model/social/party_state.h"
#include "model/storage.h"
#include "platform/frame/world_state.h"

namespace Vantrell::Game {

namespace {

using Normal = RequestTypes::Normal;
using Codes = SocialServerErrorCodes;

// What is true again after a refusal

// The request had become a friend with the player's tap.
void ReturnFriendRequest(const Request& request, int code) {
    FriendsState& friends = *Storage::Friends;
    const std::string& id = request.As<AcceptFriendInviteRequest>()->PlayerId;
    // They are friends after all, so the entry made with the tap is right and stays.
    if (code == Codes::AcceptFriendRequestAlreadyFriends) return;
    // The sender has to be found before the removal, because the same object goes back to the
    // requests. Where the server knows of no such request, it goes from both lists.
    const std::shared_ptr<Friend> sender = friends.Friends.Find([&](const auto& one) { return one->PlayerId == id; });
    FriendsState::RemoveFriendFromList(friends.Friends, id);
    if (code != Codes::AcceptFriendRequestNoSuchRequest) FriendsState::AddToListUnique(friends.FriendRequests, sender);
}

void ReturnMark(const Request& request, int) {
    const auto* mark = request.As<FavoriteFriendRequest>();
    const auto known = Storage::Friends->GetFriendById(mark->FriendIdToFavorite);
    if (!known) return;
    // The request holds the mark the player wanted, so its opposite is what was there before: a
    // refused true goes back to false.
    known->Favorite = !mark->IsFavoriteFriend;
    // The change is inside a friend and not in the list, so the list has to be told to notify its
    // listeners.
    Storage::Friends->Friends.ForceNotifyChanged();
}

// Who was removed is known to the server alone.
void SignInAgain(const Request&, int) { SocialServer::Instance().Disconnect(); }

// Without an answer the friend may know of the party.
void ForgetGuest(const Request& request, int code) {
    const std::string& id = request.As<InviteFriendToPartyRequest>()->FriendId;
    // TellLoss passes 0 for a lost answer. Then only the pending invite is dropped, and the party
    // module doesn't hear of a refusal.
    if (code == 0) return void(Storage::Party->RemovePendingSentInviteTo(id));
    PartyModule::Instance().OnInviteRefused(id);
}
// Those that wait for a party. In one, only the first of several such requests was needed.
void ForgetGuests(const Request&, int) {
    if (!PartyModule::InParty()) Storage::Party->PendingSentInvites.Clear();
}

// The player has joined one of which this client doesn't know.
void LookForOwnClan(const Request& request, int code) {
    constexpr int hasOne[] = {Codes::ClanCreateAlreadyInClan, Codes::ClanJoinOpenAlreadyInClan,
                              Codes::ClanAcceptInviteAlreadyInClan};
    // Signing in again brings the client up to date. It is left out where the client knows of a
    // clan, since the refusal then agrees with what it has.
    if (!Storage::Clan->IsInClan() && std::ranges::count(hasOne, code) > 0) SignInAgain(request, code);
}

void ForgetClanInvite(const Request& request, int code) {
    // Handles another code than the check below, so at most one of the two acts: either the player
    // has a clan already, or the invite no longer exists and is removed here too.
    LookForOwnClan(request, code);
    if (code == Codes::ClanAcceptInviteNoInvite)
        Storage::Clan->RemoveClanInvitesFromClan(request.As<AcceptClanRequest>()->ClanInvite.ClanId);
}

// A refusal can mean that rank, members or settings have changed since the client last heard of
// them, so both parts of the clan are fetched anew.
void LookAtClan(const Request&, int) {
    if (!Storage::Clan->IsInClan()) return;
    SocialServer::Instance().QueueRequest(GetClanDetailsRequest::CreateGetMyClanDetails());
    SocialServer::Instance().QueueRequest(GetClanMembersRequest());
}

bool IsInClan() { return Storage::Clan->IsInClan(); }
bool IsInNoClan() { return !Storage::Clan->IsInClan(); }

// What to do about one kind of request, found by its type. A null member means that there is
// nothing to do in that case.
struct Deed {
    Normal Type;
    const char* Done = nullptr;  // none: the screens show it
    // The two party requests must have this, since TellLoss calls it for them without a check. It
    // gets 0 there instead of an error code.
    void (*OnRefused)(const Request& request, int code) = nullptr;
    // Where the answer gets lost, the next login shows whether it was done, and then there is nothing to try again.
    bool (*IsDone)() = nullptr;
};

constexpr Deed deeds[] = {
    {Normal::FriendRequest, "PLAYER_PROFILE/FRIEND_REQUEST_SENT"},
    {Normal::AcceptFriendRequest, nullptr, ReturnFriendRequest},
    {Normal::RemoveFriendRequest, nullptr, SignInAgain},
    {Normal::RemoveFriend, nullptr, SignInAgain},
    {Normal::FavoriteFriend, nullptr, ReturnMark},
    {Normal::Report},

    {Normal::RequestPartyServer, nullptr, ForgetGuests},
    {Normal::InviteFriendToParty, "PLAYER_PROFILE/INVITATION_SENT", ForgetGuest},

    {Normal::CreateClan, nullptr, LookForOwnClan, IsInClan},
    {Normal::JoinOpenClan, nullptr, LookForOwnClan, IsInClan},
    {Normal::AcceptClan, nullptr, ForgetClanInvite, IsInClan},
    {Normal::RemoveClanInvite},
    {Normal::LeaveClan, nullptr, LookAtClan, IsInNoClan},
    {Normal::EditClan, nullptr, LookAtClan},
    {Normal::SetClanMotd, nullptr, LookAtClan},
    {Normal::InviteToClan, "PLAYER_PROFILE/INVITATION_SENT", LookAtClan},
    {Normal::ChangeClanRank, nullptr, LookAtClan},
    {Normal::KickPlayerFromClan, nullptr, LookAtClan},
    {Normal::SendClanChat, nullptr, LookAtClan},
};

// What the player reads for one error code, as a floating message or, with a header, as a
// dialogue.
struct Refusal {
    int Code;
    const char* Term;
    const char* Header = nullptr;  // with one it is a dialogue, for what takes a moment to read
};

// Codes from several enumerations share this list and are compared as plain numbers. If two rows
// had the same number, the first would win.
constexpr Refusal refusals[] = {
    {FriendResponse::AlreadyFriends, "SOCIAL/ALREADY_FRIENDS"},
    {Codes::AcceptFriendRequestAlreadyFriends, "SOCIAL/ALREADY_FRIENDS"},
    {FriendResponse::NoSuchPlayer, "SOCIAL/PLAYER_IS_GONE"},
    {Codes::ClanInviteNoSuchPlayer, "SOCIAL/PLAYER_IS_GONE"},
    {Codes::AcceptFriendRequestNoSuchRequest, "SOCIAL/REQUEST_IS_GONE"},
    {Codes::FriendRequestTooManyRequests, "SOCIAL/TOO_MANY_FRIENDS"},
    {FriendResponse::TooManyFriends, "SOCIAL/TOO_MANY_FRIENDS"},
    {FavoriteFriendResponse::ErrorCodes::CouldNotFindFriendId, "SOCIAL/NOT_FRIENDS"},
    {ErrorCodes::PlayerOffline, "SOCIAL/FRIEND_IS_OFFLINE"},

    {Codes::ClanCreateFoulName, "SETTINGS/PROFANITY_BODY", "CHANGE_USERNAME/CHANGE_ERROR_HEADER"},
    {Codes::ClanCreateUniqueName, "CLANS/MODAL_NAME_TAKEN", "CLANS/MODAL_UNABLE_TO_CREATE_CLAN_HEADER"},
    {LeaveClanResponse::LeaderCannotLeave, "CLANS/MODAL_CLAN_CANT_LEAVE", "CLANS/MODAL_LEAVE_CLAN_HEADER"},
    {Codes::ClanInviteClanFull, "CLAN/FLOATING_CLAN_FULL", "MISC/ERROR_HEADER"},
    {Codes::ClanAcceptInviteClanFull, "CLANS/FLOATING_CLAN_FULL"},
    {Codes::ClanJoinOpenFull, "CLANS/FLOATING_CLAN_FULL"},
    {Codes::ClanJoinOpenNotOpen, "CLANS/FLOATING_JOIN_FAILED"},
    {Codes::ClanJoinOpenNoClan, "CLANS/FLOATING_CLAN_GONE"},
    {Codes::ClanAcceptInviteNoInvite, "CLANS/FLOATING_INVITE_GONE"},
    {Codes::ClanCreateAlreadyInClan, "CLANS/FLOATING_ALREADY_IN_CLAN"},
    {Codes::ClanAcceptInviteAlreadyInClan, "CLANS/FLOATING_ALREADY_IN_CLAN"},
    {Codes::ClanJoinOpenAlreadyInClan, "CLANS/FLOATING_ALREADY_IN_CLAN"},
    {Codes::ClanInviteClanAlreadyInClan, "CLANS/FLOATING_GUEST_IN_CLAN"},
    {Codes::ClanInvitePlayerBlocked, "CLANS/FLOATING_GUEST_HAS_INVITES"},

    {Codes::ClanLeaveNoClan, "CLANS/FLOATING_NOT_IN_CLAN"},
    {Codes::ClanInviteNotInClan, "CLANS/FLOATING_NOT_IN_CLAN"},
    {Codes::ClanChatNotInClan, "CLANS/FLOATING_NOT_IN_CLAN"},
    {Codes::ClanChangeTypeNotInClan, "CLANS/FLOATING_NOT_IN_CLAN"},
    {Codes::ClanChangeRankNoClan, "CLANS/FLOATING_NOT_IN_CLAN"},
    {Codes::ClanSetMotdNoClan, "CLANS/FLOATING_NOT_IN_CLAN"},
    {Codes::ClanKickNoClan, "CLANS/FLOATING_NOT_IN_CLAN"},

    {Codes::ClanInviteNoPermission, "CLANS/FLOATING_RANK_TOO_LOW"},
    {Codes::ClanChangeTypeNoPermission, "CLANS/FLOATING_RANK_TOO_LOW"},
    {Codes::ClanSetMotdNoPermission, "CLANS/FLOATING_RANK_TOO_LOW"},
    {Codes::ClanChangeRankNoPermission, "CLANS/FLOATING_RANK_TOO_LOW"},
    {Codes::ClanKickNoPermission, "CLANS/FLOATING_RANK_TOO_LOW"},
    {Codes::ClanKickLeader, "CLANS/FLOATING_RANK_TOO_LOW"},
    {Codes::ClanChangeRankNoChange, "CLANS/FLOATING_RANK_IS_SET"},
    {Codes::ClanChangeRankNoSuchPlayer, "CLANS/FLOATING_NOT_A_MEMBER"},
    {Codes::ClanKickTargetNotInClan, "CLANS/FLOATING_NOT_A_MEMBER"},
};

// The pointers lead into the constant table of deeds and so stay valid. A deed that is lost twice
// is in here twice.
struct DeedsInDoubt {
    std::vector<const Deed*> deeds;  // until the next login
};

// Null means that the request is none of the social deeds, and TellOutcome and TellLoss then leave
// it alone.
const Deed* FindDeed(const Request& request) {
    const auto found = std::ranges::find_if(deeds, [&](const Deed& deed) { return request.Is(deed.Type); });
    return found == std::end(deeds) ? nullptr : &*found;
}

void Say(const char* term) { Current<Hooks>().ShowFloatMessage(term); }

// Who asks somebody that has asked already is a friend at once.
bool MakesFriends(const Request& request) {
    // Looks whether the player asked has a request of their own waiting here. This works only
    // while that request is still in the list; for other kinds of request the result is false.
    const auto* asked = request.As<FriendRequest>();
    return asked && FriendsState::FriendInList(Storage::Friends->FriendRequests.GetItems(), asked->PlayerId);
}

void TellRefusal(int code) {
    const auto refusal = std::ranges::find(refusals, code, &Refusal::Code);
    // A code without a row still gets a general answer, so no refusal of a deed passes in silence.
    if (refusal == std::end(refusals)) return Say("SOCIAL/REFUSED");
    if (!refusal->Header) return Say(refusal->Term);
    ModalDialogue::Show(refusal->Header, refusal->Term);
}

// The warning of the lost connection has closed the screens on which the player would see it.
void TellOfDeedsInDoubt() {
    // The list is emptied before the loop, so each deed is told of once. Those skipped for want of
    // a login are gone too.
    for (const Deed* deed : std::exchange(InWorld<DeedsInDoubt>().deeds, {})) {
        if (!SocialServer::Instance().Authenticated) continue;  // the game begins anew
        // The check can be called without a test for null, because TellLoss keeps only deeds that
        // have one.
        if (!deed->IsDone()) {
            Say("SOCIAL/NO_ANSWER");
        } else if (IsInClan()) {
            Say("CLANS/FLOATING_WELCOME");
        }
    }
}

}  // namespace

bool IsSocialDeed(const Request& request) { return FindDeed(request) != nullptr; }

void TellOutcome(const Request& request, const Response& response) {
    // Comes before the table, in which a login has no row: it is the moment when the doubts can be
    // settled.
    if (response.Success() && response.As<AuthenticationResponse>()) return TellOfDeedsInDoubt();
    const Deed* deed = FindDeed(request);
    if (!deed) return;
    if (response.Success()) {
        // The party module hears of the arrival in addition to the message that the table has for
        // it.
        if (const auto* invitation = request.As<InviteFriendToPartyRequest>())
            PartyModule::Instance().OnInviteArrived(invitation->FriendId);
        if (deed->Done) Say(MakesFriends(request) ? "SOCIAL/FRIENDS_NOW" : deed->Done);
        return;
    }
    // The client's state is set right before the text appears. An answer that came always brings
    // its error code along, unlike the 0 from TellLoss.
    if (deed->OnRefused) deed->OnRefused(request, response.ErrorCode);
    TellRefusal(response.ErrorCode);
}

void TellLoss(const Request& request) {
    const Deed* deed = FindDeed(request);
    if (!deed) return;
    // Nothing is said or undone yet, because the request may have been carried out. The next login
    // decides.
    if (deed->IsDone) return InWorld<DeedsInDoubt>().deeds.push_back(deed);
    // No login tells whom the player has invited to a party.
    if (request.Is(Normal::RequestPartyServer) || request.Is(Normal::InviteFriendToParty)) deed->OnRefused(request, 0);
    // Deeds without a check end here: the player is told that no answer came and can try again.
    Say("SOCIAL/NO_ANSWER");
}

}  // namespace Vantrell::Game
