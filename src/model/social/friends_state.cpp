#include "model/social/friends_state.h"

#include <algorithm>

#include "foundation/collections/lists.h"
#include "model/account/player_account.h"
#include "model/social/clans.h"
#include "model/social/party_state.h"
#include "model/storage.h"

namespace Vantrell::Game {

namespace {

auto HasFriendId(std::string_view playerId) {
    return [=](const std::shared_ptr<Friend>& player) { return player->PlayerId == playerId; };
}

}  // namespace

int FriendStateChange::GetPlayerStateSortingPriority(PlayerOnlineState state) {
    using enum PlayerOnlineState;
    constexpr PlayerOnlineState order[] = {InParty, Playing, Social, Animals, Online};
    const auto place = std::find(std::begin(order), std::end(order), state);
    return place == std::end(order) ? 10 : static_cast<int>(place - order) + 1;
}

FriendList FriendsState::AllFriends() const {
    FriendList all = Friends.ToArray();
    all.insert(all.end(), FriendRequests.begin(), FriendRequests.end());
    return all;
}

std::shared_ptr<Friend> FriendsState::GetFriendById(std::string_view id) const {
    if (id == Storage::Account->PlayerId()) return std::make_shared<Friend>(Storage::Account->GetSelfAsFriend());
    const std::shared_ptr<Friend> found = Friends.Find(HasFriendId(id));
    return found ? found : FriendRequests.Find(HasFriendId(id));
}

bool FriendsState::FriendInList(const FriendList& list, std::string_view playerId) {
    return std::any_of(list.begin(), list.end(), HasFriendId(playerId));
}

FriendList FriendsState::GetFriendsByState(PlayerOnlineState state) const {
    FriendList friends = Friends.ToArray();
    std::erase_if(friends, [&](const auto& player) { return player->State != state; });
    return friends;
}

FriendList FriendsState::GetFriendsWithoutState(std::span<const PlayerOnlineState> states) const {
    FriendList friends = Friends.ToArray();
    std::erase_if(friends, [&](const auto& player) { return Utils::Extensions::Contains(states, player->State); });
    return friends;
}

void FriendsState::RemoveFriendFromList(List& list, std::string playerId) { list.RemoveAll(HasFriendId(playerId)); }

void FriendsState::RemoveFriendFromAllLists(std::string playerId) {
    RemoveFriendFromList(Friends, playerId);
    RemoveFriendFromList(FriendRequests, playerId);
    AskedPlayers.Remove(playerId);
}

void FriendsState::Renew(List& list, const std::vector<Friend>& received) {
    FriendList players;
    for (const Friend& player : received) {
        const std::shared_ptr<Friend> known = list.Find(HasFriendId(player.PlayerId));
        const std::shared_ptr<Friend>& record = players.emplace_back(known ? known : std::make_shared<Friend>());
        const PlayerOnlineState state = player.LastOnline == 0 ? record->State : PlayerOnlineState::Offline;
        *record = player;
        record->State = state;
    }
    list.ChangeTo(std::move(players));
}

void FriendsState::ApplyStateChanges() {
    if (const auto self = Storage::Clan->GetClanMember(Storage::Account->PlayerId()))
        self->State = PlayerOnlineState::Online;
    if (FriendStateChanges.empty()) return;
    for (const FriendStateChange& change : std::exchange(FriendStateChanges, {})) Apply(change);
    Friends.ForceNotifyChanged();
}

void FriendsState::Apply(const FriendStateChange& change) {
    const auto player = GetFriendById(change.PlayerId);
    const auto member = Storage::Clan->GetClanMember(change.PlayerId);
    if (player) {
        player->State = change.State;
        player->LastOnline = 0;
    }
    if (member) member->State = change.State;
    const bool isAway = change.State == PlayerOnlineState::Offline || change.State == PlayerOnlineState::Playing;
    if (isAway && (player || member)) Storage::Party->RemoveAllInvitesFrom(change.PlayerId);
    if (member) Clans::OnlineStateChanged(change.PlayerId, change.State);
}

}  // namespace Vantrell::Game
