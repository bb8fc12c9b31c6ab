// Founding, finding, joining and running a clan. Chat and events answer a request with all that there is, and come
// unasked with what is new. Leaving and clearing the notice of a kick are bare requests.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "model/messages/message.h"
#include "model/social/clan_records.h"

namespace Vantrell::Game {

struct CreateClanRequest {
    static constexpr auto RequestType = RequestTypes::Normal::CreateClan;
    std::string Name;
    Game::Emblem Emblem;
    bool Open = false;
    int SumTrophyRequiredToJoin = 0;
    std::vector<ClanTags> Tags;
    std::vector<std::string> Languages;
    // The settings that EditClanRequest has too go by other keys here: o, p and t against open,
    // sumTrophyRequirement and tags. Only languages is the same in both, so neither list can be
    // copied to the other.
    static constexpr auto Fields() {
        return FieldList(Field("n", &CreateClanRequest::Name), Field("e", &CreateClanRequest::Emblem),
                         Field("o", &CreateClanRequest::Open), Field("p", &CreateClanRequest::SumTrophyRequiredToJoin),
                         Field("t", &CreateClanRequest::Tags), Field("languages", &CreateClanRequest::Languages));
    }
};
// Founding counts as joining: the answer has the same JoinClanSync as JoinOpenClanResponse, under
// the same keys, so both can be handled alike.
struct CreateClanResponse {
    std::string ClanId;
    JoinClanSync Sync;
    static constexpr auto Fields() {
        return FieldList(Field("a", &CreateClanResponse::ClanId), Field("b", &CreateClanResponse::Sync));
    }
};

// All four settings go out together, and none can be marked as unchanged. Fill them from the
// clan's present state first: a request with nothing but new tags would also say closed, 0
// trophies and no languages. The name and the emblem aren't among them.
struct EditClanRequest {
    static constexpr auto RequestType = RequestTypes::Normal::EditClan;
    bool Open = false;
    int SumTrophyRequiredToJoin = 0;
    std::vector<ClanTags> Tags;
    std::vector<std::string> Languages;
    static constexpr auto Fields() {
        return FieldList(Field("open", &EditClanRequest::Open),
                         Field("sumTrophyRequirement", &EditClanRequest::SumTrophyRequiredToJoin),
                         Field("tags", &EditClanRequest::Tags), Field("languages", &EditClanRequest::Languages));
    }
};
struct EditClanResponse {
    // May be absent, so test it before taking the new state from it.
    std::optional<ClanDetails> Details;
    static constexpr auto Fields() { return FieldList(Field("a", &EditClanResponse::Details)); }
};

struct GetClanDetailsRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetClanDetails;
    // The empty braces leave ClanId without a value, which is what asks for the player's own clan.
    static GetClanDetailsRequest CreateGetMyClanDetails() { return {}; }
    // An empty string is still a value here and not the same as none. To ask for the player's own
    // clan, use CreateGetMyClanDetails.
    static GetClanDetailsRequest CreateGetClanDetails(std::string clanId) { return {clanId}; }
    std::optional<std::string> ClanId;  // absent: the player's own
    static constexpr auto Fields() { return FieldList(Field("a", &GetClanDetailsRequest::ClanId)); }
};
struct GetClanDetailsResponse {
    std::optional<ClanDetails> Details;
    static constexpr auto Fields() { return FieldList(Field("a", &GetClanDetailsResponse::Details)); }
};

// The clan isn't named, just as in EditClanRequest and SendClanChatRequest, so there is no way to
// choose another than the sender's own.
struct SetClanMotdRequest {
    static constexpr auto RequestType = RequestTypes::Normal::SetClanMotd;
    std::string NewMotd;
    static constexpr auto Fields() { return FieldList(Field("a", &SetClanMotdRequest::NewMotd)); }
};
struct SetClanMotdResponse {};

// Coming and going

struct GetOpenClansRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetOpenClans;
    std::vector<ClanTags> Tags;
    // One language at most, where a clan can list several. Leave it unset, not blank, when none is
    // chosen, as an empty string counts as a value.
    std::optional<std::string> Language;
    static constexpr auto Fields() {
        return FieldList(Field("tags", &GetOpenClansRequest::Tags), Field("language", &GetOpenClansRequest::Language));
    }
};
struct GetOpenClansResponse {
    std::vector<OpenClanState> OpenClans;
    static constexpr auto Fields() { return FieldList(Field("a", &GetOpenClansResponse::OpenClans)); }
};

struct JoinOpenClanRequest {
    static constexpr auto RequestType = RequestTypes::Normal::JoinOpenClan;
    std::string ClanId;
    static constexpr auto Fields() { return FieldList(Field("a", &JoinOpenClanRequest::ClanId)); }
};
struct JoinOpenClanResponse {
    std::string ClanId;
    JoinClanSync Sync;
    static constexpr auto Fields() {
        return FieldList(Field("a", &JoinOpenClanResponse::ClanId), Field("b", &JoinOpenClanResponse::Sync));
    }
};

struct InviteToClanRequest {
    static constexpr auto RequestType = RequestTypes::Normal::InviteToClan;
    // The key is p here, while the requests for a new rank and for a kick name their player under
    // a.
    std::string FriendId;
    static constexpr auto Fields() { return FieldList(Field("p", &InviteToClanRequest::FriendId)); }
};
struct InviteToClanResponse {};
// Brings an invitation, while the empty InviteToClanResponse merely answers the one who sent it.
// The details may be absent.
struct GotInviteToClanResponse {
    std::optional<ClanInviteDetails> InviteDetails;
    static constexpr auto Fields() { return FieldList(Field("a", &GotInviteToClanResponse::InviteDetails)); }
};

// The whole invitation goes out, not just an id, and comes back in the answer, so the receiver can
// tell which one was used without having remembered it.
struct AcceptClanRequest {
    static constexpr auto RequestType = RequestTypes::Normal::AcceptClan;
    Game::ClanInvite ClanInvite;
    static constexpr auto Fields() { return FieldList(Field("a", &AcceptClanRequest::ClanInvite)); }
};
struct AcceptClanResponse {
    Game::ClanInvite ClanInvite;
    JoinClanSync Sync;
    static constexpr auto Fields() {
        return FieldList(Field("a", &AcceptClanResponse::ClanInvite), Field("b", &AcceptClanResponse::Sync));
    }
};

// Has the same content as AcceptClanRequest and is told apart by its type alone. The answer is
// empty, so the sender has to remember which invitation it was.
struct RemoveClanInviteRequest {
    static constexpr auto RequestType = RequestTypes::Normal::RemoveClanInvite;
    Game::ClanInvite ClanInvite;
    static constexpr auto Fields() { return FieldList(Field("a", &RemoveClanInviteRequest::ClanInvite)); }
};
struct RemoveClanInviteResponse {};

struct LeaveClanResponse {
    enum : int { LeaderCannotLeave = 90 };
};

// Members

struct GetClanMembersRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetClanMembers;
    std::optional<std::string> ClanId;  // absent: the player's own
    static constexpr auto Fields() { return FieldList(Field("a", &GetClanMembersRequest::ClanId)); }
};
// A plain list, while AuthenticationResponse has an optional one: here nothing sets an absent list
// apart from an empty one.
struct GetClanMembersResponse {
    std::vector<ClanMember> ClanMembers;
    static constexpr auto Fields() { return FieldList(Field("a", &GetClanMembersResponse::ClanMembers)); }
};

struct ChangeClanRankRequest {
    static constexpr auto RequestType = RequestTypes::Normal::ChangeClanRank;
    std::string PlayerId;
    // The rank to have afterwards, not a step up or down. Left unset it asks for Member, which is
    // a real rank.
    ClanRank TargetRank = ClanRank::Member;
    static constexpr auto Fields() {
        return FieldList(Field("a", &ChangeClanRankRequest::PlayerId), Field("b", &ChangeClanRankRequest::TargetRank));
    }
};
struct ChangeClanRankResponse {};

struct KickPlayerFromClanRequest {
    static constexpr auto RequestType = RequestTypes::Normal::KickPlayerFromClan;
    std::string PlayerId;
    static constexpr auto Fields() { return FieldList(Field("a", &KickPlayerFromClanRequest::PlayerId)); }
};
struct KickPlayerFromClanResponse {};

// Chat and events

struct SendClanChatRequest {
    static constexpr auto RequestType = RequestTypes::Normal::SendClanChat;
    std::string Message;
    static constexpr auto Fields() { return FieldList(Field("a", &SendClanChatRequest::Message)); }
};

struct GetClanChatRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetClanChat;
};
// Nothing in it tells the whole chat from new lines alone, so the receiver has to know whether it
// asked, to choose between replacing and adding.
struct GetClanChatResponse {
    std::vector<ClanChat> Chat;
    static constexpr auto Fields() { return FieldList(Field("a", &GetClanChatResponse::Chat)); }
};

struct GetClanEventsRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetClanEvents;
};
struct GetClanEventsResponse {
    std::optional<std::vector<ClanEvent>> Events;  // absent changes nothing, while empty empties the feed
    static constexpr auto Fields() { return FieldList(Field("a", &GetClanEventsResponse::Events)); }
};

}  // namespace Vantrell::Game
