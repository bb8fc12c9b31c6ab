// Friends, those who were invited by a link, and the inbox. What begins with Got comes unasked.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "model/config/award_configuration.h"
#include "model/messages/message.h"
#include "model/social/direct_messages.h"
#include "model/social/friends_state.h"

namespace Vantrell::Game {

struct PlayerSearchRequest {
    static constexpr auto RequestType = RequestTypes::Normal::PlayerSearch;
    std::string Username;
    // Leave it absent when just the name is known. 0 won't do for that, as it is a value and would
    // name a code.
    std::optional<int> UsernameCode;
    static constexpr auto Fields() {
        return FieldList(Field("n", &PlayerSearchRequest::Username), Field("t", &PlayerSearchRequest::UsernameCode));
    }
};
struct PlayerSearchResponse {
    std::vector<Friend> Matches;
    static constexpr auto Fields() { return FieldList(Field("f", &PlayerSearchResponse::Matches)); }
};

struct FriendRequest {
    static constexpr auto RequestType = RequestTypes::Normal::FriendRequest;
    std::string PlayerId;
    // True unless changed, so code that sends a request without the player having picked the
    // friend by hand has to set it to false.
    bool ManuallyAdded = true;
    static constexpr auto Fields() {
        return FieldList(Field("p", &FriendRequest::PlayerId), Field("s", &FriendRequest::ManuallyAdded));
    }
};
// Has no content, just the numbers of what can go wrong. TooManyFriends is 71 in
// AcceptFriendResponse as well, and a change to one has to be made to both.
struct FriendResponse {
    enum : int { AlreadyFriends = 36, NoSuchPlayer = 37, TooManyFriends = 71 };
};
struct GotFriendRequestResponse {
    // This is the one who asks, as a Friend record; inside this struct the name hides the request
    // type FriendRequest.
    std::optional<Friend> FriendRequest;
    static constexpr auto Fields() { return FieldList(Field("f", &GotFriendRequestResponse::FriendRequest)); }
};

struct AcceptFriendInviteRequest {
    static constexpr auto RequestType = RequestTypes::Normal::AcceptFriendRequest;
    std::string PlayerId;
    static constexpr auto Fields() { return FieldList(Field("p", &AcceptFriendInviteRequest::PlayerId)); }
};
struct AcceptFriendResponse {
    enum : int { TooManyFriends = 71 };
    // An id and no more, so the name and the rest have to come from what the client already holds.
    // GotFriendAcceptedResponse, in contrast, has room for the full record.
    std::string PlayerId;
    static constexpr auto Fields() { return FieldList(Field("p", &AcceptFriendResponse::PlayerId)); }
};
struct GotFriendAcceptedResponse {
    std::optional<Friend> NewFriend;
    static constexpr auto Fields() { return FieldList(Field("f", &GotFriendAcceptedResponse::NewFriend)); }
};

// Takes away an invitation, not a friend. Its type is called RemoveFriendRequest, which is also
// the name of the struct below, whose own type is RemoveFriend. Mixing up the two would end a
// friendship instead of an invitation.
struct RemoveFriendInviteRequest {
    static constexpr auto RequestType = RequestTypes::Normal::RemoveFriendRequest;
    std::string PlayerId;
    static constexpr auto Fields() { return FieldList(Field("p", &RemoveFriendInviteRequest::PlayerId)); }
};

struct RemoveFriendRequest {
    static constexpr auto RequestType = RequestTypes::Normal::RemoveFriend;
    std::string PlayerId;
    bool IsFacebookFriend = false;
    static constexpr auto Fields() {
        return FieldList(Field("p", &RemoveFriendRequest::PlayerId),
                         Field("f", &RemoveFriendRequest::IsFacebookFriend));
    }
};
struct RemoveFriendResponse {};
struct GotFriendDeletedResponse {
    std::string FriendIdToDelete;
    static constexpr auto Fields() { return FieldList(Field("p", &GotFriendDeletedResponse::FriendIdToDelete)); }
};

struct AddFacebookFriendRequest {
    static constexpr auto RequestType = RequestTypes::Normal::AddFacebookFriend;
    int64_t FacebookId = 0;
    static constexpr auto Fields() { return FieldList(Field("f", &AddFacebookFriendRequest::FacebookId)); }
};
struct AddFacebookFriendResponse {
    // May be without a value, so test it before adding anybody.
    std::optional<Friend> FacebookFriend;
    static constexpr auto Fields() { return FieldList(Field("f", &AddFacebookFriendResponse::FacebookFriend)); }
};

struct FavoriteFriendRequest {
    static constexpr auto RequestType = RequestTypes::Normal::FavoriteFriend;
    std::string FriendIdToFavorite;
    // The state wanted and not a switch: false takes the mark away, and sending the same twice
    // asks for the same.
    bool IsFavoriteFriend = false;
    static constexpr auto Fields() {
        return FieldList(Field("f", &FavoriteFriendRequest::FriendIdToFavorite),
                         Field("g", &FavoriteFriendRequest::IsFavoriteFriend));
    }
};
struct FavoriteFriendResponse {
    // The struct gives the enum a scope, so that the names are written ErrorCodes::Ok and so on,
    // while the values still convert to int.
    struct ErrorCodes {
        enum : int { Ok = 0, CouldNotFindFriendId = 2 };
    };
    // The answer repeats the friend and the state, so it can be applied without knowing the
    // request. Its keys are a and b, not the f and g of the request.
    std::string PlayerId;
    bool Favorite = false;
    static constexpr auto Fields() {
        return FieldList(Field("a", &FavoriteFriendResponse::PlayerId), Field("b", &FavoriteFriendResponse::Favorite));
    }
};

// Who is online. Both answers also come unasked.

struct SetPlayerStateRequest {
    static constexpr auto RequestType = RequestTypes::Normal::SetPlayerState;
    // Has to be set before sending, as Unknown is just the default.
    PlayerOnlineState NewState = PlayerOnlineState::Unknown;
    static constexpr auto Fields() { return FieldList(Field("s", &SetPlayerStateRequest::NewState)); }
};
struct SetPlayerStateResponse {
    // A single change, while GetOnlineFriendsResponse has a list. Both are under f, so the kind of
    // message must be known before reading.
    std::optional<Game::FriendStateChange> FriendStateChange;
    static constexpr auto Fields() { return FieldList(Field("f", &SetPlayerStateResponse::FriendStateChange)); }
};
struct GetOnlineFriendsResponse {
    std::vector<FriendStateChange> FriendStateChanges;
    static constexpr auto Fields() { return FieldList(Field("f", &GetOnlineFriendsResponse::FriendStateChanges)); }
};

// Invitations by link

struct AddReferralFriendRequest {
    static constexpr auto RequestType = RequestTypes::Normal::AddReferralFriend;
    std::string FriendId;  // whose link brought this player
    static constexpr auto Fields() { return FieldList(Field("f", &AddReferralFriendRequest::FriendId)); }
};
struct AddReferralFriendResponse {
    std::optional<Game::Friend> Friend;
    static constexpr auto Fields() { return FieldList(Field("a", &AddReferralFriendResponse::Friend)); }
};

struct GetReferralStatusRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetReferralStatus;
};
struct GetReferralStatusResponse {
    // Two lists of one type, told apart by key: under rr what the inviting player gets, under ir
    // what the invited one gets.
    std::vector<AwardConfiguration::ReferralReward> ReferentRewards;
    std::vector<AwardConfiguration::ReferralReward> InviteeRewards;
    // A part of the total: with 3 here and 5 in InvitedTotal, 2 of those invited aren't done yet.
    int InvitedCompleted = 0;
    int InvitedTotal = 0;
    static constexpr auto Fields() {
        return FieldList(Field("rr", &GetReferralStatusResponse::ReferentRewards),
                         Field("ir", &GetReferralStatusResponse::InviteeRewards),
                         Field("ic", &GetReferralStatusResponse::InvitedCompleted),
                         Field("it", &GetReferralStatusResponse::InvitedTotal));
    }
};

// The inbox

struct GetDirectMessageInboxRequest {
    static constexpr auto RequestType = RequestTypes::Normal::GetDirectMessageInbox;
};
struct GetDirectMessageInboxResponse {
    std::vector<DirectMessage> Messages;
    static constexpr auto Fields() { return FieldList(Field("a", &GetDirectMessageInboxResponse::Messages)); }
};

// This request and the next two have a single id under the same key. Nothing but RequestType sets
// them apart, so a copy with the wrong type would compile and delete a message instead of marking
// it as read.
struct ReadDirectMessageRequest {
    static constexpr auto RequestType = RequestTypes::Normal::ReadDirectMessage;
    std::string Id;
    static constexpr auto Fields() { return FieldList(Field("a", &ReadDirectMessageRequest::Id)); }
};

struct DeleteDirectMessageRequest {
    static constexpr auto RequestType = RequestTypes::Normal::DeleteDirectMessage;
    std::string Id;
    static constexpr auto Fields() { return FieldList(Field("a", &DeleteDirectMessageRequest::Id)); }
};

struct ClaimDirectMessageRewardRequest {
    static constexpr auto RequestType = RequestTypes::Normal::ClaimDirectMessageReward;
    std::string Id;
    static constexpr auto Fields() { return FieldList(Field("a", &ClaimDirectMessageRewardRequest::Id)); }
};
// Brings the id along with the reward, so the right message can be found even with several claims
// under way. The reward is what is added, not a new total.
struct ClaimDirectMessageResponse {
    std::string DirectMessageId;
    ItemCounts Reward;
    static constexpr auto Fields() {
        return FieldList(Field("a", &ClaimDirectMessageResponse::DirectMessageId),
                         Field("b", &ClaimDirectMessageResponse::Reward));
    }
};

}  // namespace Vantrell::Game
