/*
 * Works out afresh on each call what an invite button may offer for a player id, so a button has
 * to ask again whenever the callback it gave to FollowPartyOffers runs.
 */
#include "app/party/party_offer.h"

#include "app/party/party_module.h"
#include "model/account/game_settings.h"
#include "model/social/clans.h"
#include "model/social/friends_state.h"
#include "model/storage.h"

namespace Vantrell::Game {

// A friend's entry decides even for one who is also in the clan; an id that is neither counts as
// offline.
bool IsOnline(std::string_view playerId) {
    if (const auto player = Storage::Friends->GetFriendById(playerId)) return player->IsOnline();
    const auto member = Storage::Clan->GetClanMember(playerId);
    return member && IsOnline(member->State);
}

// The first match wins, so somebody already invited still reads as IsSent in a party that has
// filled up since.
PartyOffer GetPartyOffer(std::string_view playerId) {
    const PartyState& party = *Storage::Party;
    if (PartyModule::IsPlayerInParty(playerId)) return PartyOffer::IsMember;
    if (party.HasArrivedInvite(playerId)) return PartyOffer::IsSent;
    if (party.HasPendingInvite(playerId)) return PartyOffer::IsUnderWay;
    return PartyModule::IsPartyFull() ? PartyOffer::IsFull : PartyOffer::Invite;
}

std::string_view ToLocalizationTerm(PartyOffer offer) {
    switch (offer) {
        case PartyOffer::IsSent:
            return "SOCIAL/INVITATION_SENT";
        case PartyOffer::IsMember:
            return "SOCIAL/IN_YOUR_PARTY";
        case PartyOffer::IsFull:
            return "PARTY/PARTY_FULL_HEADER";
        // Invite and IsUnderWay share this text, so a button must go by the offer itself.
        default:
            return "SOCIAL/INVITE_TO_PARTY";
    }
}

// Each handler holds its own copy of onChange, but what that captures by reference must outlive
// the subscriptions.
std::vector<Subscription> FollowPartyOffers(const std::function<void()>& onChange) {
    std::vector<Subscription> changes;
    const auto follow = [&](auto&... events) {
        (changes.push_back(events.Subscribe([onChange](const auto&...) { onChange(); })), ...);
    };
    follow(Storage::Friends->Friends.OnChangedEvent, Clans::OnOnlineStateChanged, Clans::OnMembersChanged,
           Storage::Party->PendingSentInvites.OnChangedEvent, Storage::GameSettings->OnGameModeChanged,
           PartyModule::OnPartyJoinedEvent, PartyModule::OnPlayerJoinedEvent, PartyModule::OnPlayerLeftEvent,
           PartyModule::OnLeavePartyEvent);
    return changes;
}

}  // namespace Vantrell::Game
