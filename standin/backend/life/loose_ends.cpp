/*
 * Makes players, clans and duos agree with each other again after records have vanished or come
 * back. TieLooseEnds mends players first, then clans, then duos, and the later steps build on the
 * earlier ones. Rows are edited during the loops, but erased only after them, so that no loop
 * loses the row it stands on. The references held meanwhile must show the edits, as later checks
 * read through them.
 */
#include "standin/backend/life/loose_ends.h"

#include "model/messages/friends.h"
#include "standin/backend/social/clan_life.h"

namespace Vantrell::Game::Backend {

namespace {

void MendPlayer(World& world, const std::string& id, const Player& player) {
    if (player.Id != id) world.Players.Edit(id).Id = id;
    if (!player.Animals.contains(player.SelectedAnimal)) {
        Player& owner = world.Players.Edit(id);
        // An animal that is selected must have a state, so the choice falls back to that of a
        // default AnimalState.
        owner.AddAnimalState(owner.SelectedAnimal = Qelm::AnimalState().id);
    }
    const Clan* clan = world.ClanOf(player);
    if (!clan && !player.ClanId.empty()) world.Players.Edit(id).ClanId.clear();
    // The player's own ClanId counts: a clan that has lost the member takes it back, at the lowest
    // claim to rank.
    if (clan && !clan->Members.contains(id)) world.Clans.Edit(player.ClanId).Members[id] = ClanRank::Member;
    // A copy, because the loop below erases from both lists.
    std::vector<std::string> gone = player.FriendRequests;
    for (const auto& [id, isFavourite] : player.Friends) gone.push_back(id);
    std::erase_if(gone, [&](const std::string& id) { return world.Players.Find(id) != nullptr; });
    for (const std::string& id : gone) {
        // Within this loop "id" is the missing friend; the owner's is player.Id, which was put
        // right above.
        Player& owner = world.Players.Edit(player.Id);
        owner.Friends.erase(id);
        std::erase(owner.FriendRequests, id);
        world.Tell(owner.Id, Normal::ReceiveDeletedFriend, GotFriendDeletedResponse{id});
    }
    // Friendship holds on both sides. At can rely on each friend here, since the missing ones have
    // just been removed.
    for (const auto& [friendId, isFavourite] : player.Friends) {
        if (!world.Players.At(friendId).Friends.contains(id)) world.Players.Edit(friendId).Friends.emplace(id, false);
    }
}

// False where nobody is left.
bool MendClan(World& world, const std::string& clanId, const Clan& clan) {
    if (clan.State.Id != clanId) world.Clans.Edit(clanId).State.Id = clanId;
    std::vector<std::string> gone;
    for (const auto& [id, rank] : clan.Members) {
        const Player* member = world.Players.Find(id);
        // A member without a clan is given this one, and the next line already sees that. One who
        // names another clan is dropped here.
        if (member && member->ClanId.empty()) world.Players.Edit(id).ClanId = clanId;
        if (!member || member->ClanId != clanId) gone.push_back(id);
    }
    for (const std::string& id : gone) world.Clans.Edit(clan.State.Id).Members.erase(id);
    if (clan.Members.empty()) return false;
    // Whoever LeaderId names must be a member, even where nobody holds the rank of leader.
    const Player& leader = world.Players.At(clan.LeaderId());
    if (clan.Members.at(leader.Id) != ClanRank::Leader) {
        ChangeRank(world, world.Clans.Edit(clan.State.Id), leader, ClanRank::Leader);
    }
    return true;
}

}  // namespace

void TieLooseEnds(World& world) {
    for (const auto& [id, player] : world.Players.All()) MendPlayer(world, id, player);
    std::vector<std::string> deserted, broken;
    for (const auto& [id, clan] : world.Clans.All()) {
        if (!MendClan(world, id, clan)) deserted.push_back(id);
    }
    for (const std::string& id : deserted) world.Clans.Erase(id);
    for (const auto& [id, duo] : world.Duos.All()) {
        // The key is derived from both players, so a duo under a different key is broken too.
        const bool isWhole = world.Players.Find(duo.A) && world.Players.Find(duo.B) && Duo::IdOf(duo.A, duo.B) == id;
        if (!isWhole) broken.push_back(id);
    }
    for (const std::string& id : broken) world.Duos.Erase(id);
}

void EraseAccounts(World& world, const std::vector<std::string>& ids) {
    for (const std::string& id : ids) {
        // Comes before the erasure, as leaving needs the player's record.
        if (!world.Players.At(id).ClanId.empty()) LeaveClan(world, world.Players.Edit(id));
        world.Players.Erase(id);
    }
    // Once for all of them, since each run goes through the whole world.
    if (!ids.empty()) TieLooseEnds(world);
}

}  // namespace Vantrell::Game::Backend
