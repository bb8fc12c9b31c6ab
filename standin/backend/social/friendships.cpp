/*
 * Keeps friendships as two one-sided lists, one with each player, so starting or ending one has to
 * change both. A request waits with the player who was asked until Befriend replaces it with an
 * entry on either side; asking somebody who has already asked leads there at once. Presence is not
 * stored with the player: PresenceOf works it out whenever it is needed, and whatever tells
 * clients who is online goes through it.
 */
#include "standin/backend/social/friendships.h"

#include "economy/seeded_chance.h"
#include "foundation/time/clock.h"
#include "model/messages/friends.h"

namespace Vantrell::Game::Backend {

namespace {

// A set, so that a friend who is also in the clan is told once. The clan's members include the
// player, whose own id is therefore among them.
std::set<std::string> FriendsAndClanOf(const World& world, const Player& player) {
    std::set<std::string> ids;
    for (const auto& [id, isFavourite] : player.Friends) ids.insert(id);
    if (const Clan* clan = world.ClanOf(player)) {
        for (const auto& [id, rank] : clan->Members) ids.insert(id);
    }
    return ids;
}

void TellPresence(World& world, const std::string& listenerId, const Player& player) {
    if (!world.Sessions.contains(listenerId)) return;
    const FriendStateChange change{player.Id, PresenceOf(world, player)};
    world.Tell(listenerId, Normal::SetPlayerState, SetPlayerStateResponse{change});
}

}  // namespace

PlayerOnlineState PresenceOf(const World& world, const Player& player) {
    if (world.Sessions.contains(player.Id)) return world.Sessions.at(player.Id).State;
    if (world.InParties.contains(player.Id)) return PlayerOnlineState::InParty;  // its game rests for a moment
    // The draw depends on nothing but the id and the hour, so everyone who asks within that hour
    // gets the same answer and nothing has to be stored. With an OnlinePercent of 30, a draw of 29
    // is online and one of 30 is not.
    const bool isOnline =
        player.IsResident && Economy::SeededChance(Format("{0} {1}", player.Id, ThisHour())).Next(100) <
                                 world.Settings.Rules.Residents.OnlinePercent;
    return isOnline ? PlayerOnlineState::Online : PlayerOnlineState::Offline;
}

void AnnouncePresence(World& world, const Player& player) {
    for (const std::string& id : FriendsAndClanOf(world, player)) TellPresence(world, id, player);
}

void AnnounceCard(World& world, const Player& player) {
    for (const auto& [id, isFavourite] : player.Friends)
        world.Tell(id, Normal::ReceiveAcceptedFriend, GotFriendAcceptedResponse{AsFriend(world, player)});
}

void TellWhoIsOnline(World& world, const Player& player) {
    GetOnlineFriendsResponse news;
    for (const std::string& id : FriendsAndClanOf(world, player)) {
        const PlayerOnlineState state = PresenceOf(world, world.Players.At(id));
        if (IsOnline(state)) news.FriendStateChanges.push_back({id, state});
    }
    world.Tell(player.Id, Normal::GetOnlineFriends, news);
}

Friend AsFriend(const World& world, const Player& player) {
    // At least one second, because zero means online in LastOnline. Someone last seen 400
    // milliseconds ago would otherwise be rounded down to it.
    const int64_t secondsAway = std::max<int64_t>(1, (UnixNow() - player.LastSeenAt) / 1000);
    return {.PlayerId = player.Id,
            .Username = player.Name,
            .UsernameCode = player.NameCode,
            .Picture = player.Icon,
            .LastOnline = IsOnline(PresenceOf(world, player)) ? 0 : secondsAway,
            .ClanState = world.ClanStateOf(player)};
}

void AskForFriendship(World& world, Player& from, Player& to) {
    const int most = world.Settings.Rules.MaxFriends;
    Require(from.Id != to.Id, Codes::FriendRequestSelf);
    Require(!from.Friends.contains(to.Id), Codes::FriendRequestAlreadyFriends);
    Require(std::ssize(from.Friends) < most && std::ssize(to.Friends) < most, Codes::FriendRequestTooManyFriends);
    if (std::ranges::count(from.FriendRequests, to.Id) > 0) return Befriend(world, from, to);
    if (std::ranges::count(to.FriendRequests, from.Id) == 0) {
        // New requests go to the end, so the front is the oldest. A full list gives that one up,
        // and the client is told to drop it too.
        if (std::ssize(to.FriendRequests) >= most) {
            world.Tell(to.Id, Normal::ReceiveDeletedFriend, GotFriendDeletedResponse{to.FriendRequests.front()});
            to.FriendRequests.erase(to.FriendRequests.begin());
        }
        to.FriendRequests.push_back(from.Id);
    } else if (!to.IsResident) {
        return;  // residents forget when the server ends, and may be reminded
    }
    world.Tell(to.Id, Normal::ReceiveFriendRequest, GotFriendRequestResponse{AsFriend(world, from)});
}

void Befriend(World& world, Player& a, Player& b) {
    for (const auto& [one, other] : {std::pair(&a, &b), std::pair(&b, &a)}) {
        Require(std::ssize(one->Friends) < world.Settings.Rules.MaxFriends, Codes::FriendRequestTooManyFriends);
        // An entry that is already there keeps its mark as a favourite, as emplace doesn't
        // overwrite it.
        one->Friends.emplace(other->Id, false);
        std::erase(one->FriendRequests, other->Id);
        world.Tell(one->Id, Normal::ReceiveAcceptedFriend, GotFriendAcceptedResponse{AsFriend(world, *other)});
        TellPresence(world, one->Id, *other);
    }
}

void EndFriendship(World& world, Player& a, Player& b) {
    for (const auto& [one, other] : {std::pair(&a, &b), std::pair(&b, &a)}) {
        one->Friends.erase(other->Id);
        // Open requests between the two go as well, in whichever direction they were made.
        std::erase(one->FriendRequests, other->Id);
        world.Tell(one->Id, Normal::ReceiveDeletedFriend, GotFriendDeletedResponse{other->Id});
    }
}

}  // namespace Vantrell::Game::Backend
