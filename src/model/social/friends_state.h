// The player's friends, and who wants to become one. Screens keep the records and see them change.
// News of who is online waits in a queue until the login has brought the lists.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/collections/callback_list.h"
#include "model/preference.h"
#include "model/social/friend.h"

namespace Vantrell::Game {

struct FriendStateChange {
    static int GetPlayerStateSortingPriority(PlayerOnlineState state);  // the lowest comes first

    std::string PlayerId;
    PlayerOnlineState State = PlayerOnlineState::Unknown;
    std::optional<int> Progression;
    std::optional<int> Zone;

    static constexpr auto Fields() {
        return FieldList(Field("p", &FriendStateChange::PlayerId), Field("s", &FriendStateChange::State),
                         Field("g", &FriendStateChange::Progression), Field("z", &FriendStateChange::Zone));
    }
};

// Where a friend stands on the reward road.
struct RunnersRoadFriendStatus {
    std::string PlayerId;
    int TotalTrophies = 0;
    int Icon = 0;

    static constexpr auto Fields() {
        return FieldList(Field("a", &RunnersRoadFriendStatus::PlayerId),
                         Field("b", &RunnersRoadFriendStatus::TotalTrophies),
                         Field("c", &RunnersRoadFriendStatus::Icon));
    }
};

class FriendsState {
public:
    using List = Utils::CallbackList<std::shared_ptr<Friend>>;

    FriendList AllFriends() const;  // and then the requests
    // Also a request, or the player; null for anybody else.
    std::shared_ptr<Friend> GetFriendById(std::string_view id) const;
    bool IsFriend(std::string_view id) const { return FriendInList(Friends.GetItems(), id); }
    static bool FriendInList(const FriendList& list, std::string_view playerId);

    int GetFriendsOnlineCount() const { return Friends.CountAll(&Friend::IsOnline); }
    FriendList GetFriendsByState(PlayerOnlineState state) const;
    FriendList GetFriendsWithoutState(std::span<const PlayerOnlineState> states) const;

    // Not where the list has an equal record already.
    template <class Record>
    static void AddToListUnique(Utils::CallbackList<std::shared_ptr<Record>>& list, std::shared_ptr<Record> item) {
        if (item && !list.Contains([&](const auto& other) { return *other == *item; })) list.Add(std::move(item));
    }
    static void RemoveFriendFromList(List& list, std::string playerId);
    void RemoveFriendFromAllLists(std::string playerId);
    void RemoveAllFriendRequestsFrom(std::string playerId) {
        RemoveFriendFromList(FriendRequests, std::move(playerId));
    }
    void RemoveAllFriendRequests() { FriendRequests.Clear(); }

    // What a login brings. Who was there before keeps the record. Who is still online stays what the list says, since
    // the server tells the exact state only afterwards.
    static void Renew(List& list, const std::vector<Friend>& received);

    // To friends and to the clan's members. Who has left or is racing no longer invites to a party.
    void ApplyStateChanges();

    List Friends;
    List FriendRequests;
    // Whom the player has asked since the last login. Nobody offers to ask them again, unless they refuse or a
    // friendship ends.
    Utils::CallbackList<std::string> AskedPlayers;
    bool HasAsked(const std::string& id) const { return AskedPlayers.Contains(id); }
    std::vector<FriendStateChange> FriendStateChanges;

    // Of the link that brought the player to the game.
    Preference<std::string> InvitedToDownloadGameBy{"InvitedToDownloadGameBy"};
    Preference<std::string> ReferredToGameBy{"ReferredToGameBy"};  // once the server has confirmed it
    Preference<int> ReferredToGame{"ReferredToGame"};              // 1 when the link counts as a referral

private:
    void Apply(const FriendStateChange& change);
};

}  // namespace Vantrell::Game
