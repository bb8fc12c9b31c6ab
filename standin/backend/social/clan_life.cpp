/*
 * Changes who belongs to a clan, keeps its two feeds, and builds the views of it that are sent
 * out. Membership is held twice, in the clan's Members and in the player's ClanId, and the two
 * must change together. Changes of membership and rank go through RecordEvent, which stores the
 * event and tells those who are members at that moment. So whether an event is recorded before or
 * after the change decides who hears of it.
 */
#include "standin/backend/social/clan_life.h"

#include "foundation/time/clock.h"
#include "model/messages/clans.h"
#include "standin/backend/social/friendships.h"

namespace Vantrell::Game::Backend {

namespace {

template <class Entry>
std::string NextIdIn(const std::vector<Entry>& feed) {
    // Starts from the last entry's id, so it must be called before the new entry is appended.
    return NewObjectId(feed.empty() ? "" : feed.back().ObjectId());
}

template <class Entry>
void AppendTo(std::vector<Entry>& feed, const Entry& entry) {
    constexpr size_t kept = 100;
    // The oldest goes first, so a feed never grows beyond 100 here. The entry mustn't be a
    // reference into the feed itself, since erasing shifts what lies there.
    if (feed.size() >= kept) feed.erase(feed.begin());
    feed.push_back(entry);
}

void Enrol(World& world, Clan& clan, Player& player, ClanRank rank) {
    // The player must have left any earlier clan: ClanId is overwritten below, and the old clan
    // would still list the player.
    clan.Members[player.Id] = rank;
    player.ClanId = clan.State.Id;
    // Chat from before the player joined counts as read.
    player.LastChatRead = clan.Chat.empty() ? "" : clan.Chat.back().Id;
    // Needs the new ClanId set above. Invitations from other clans stay.
    std::erase_if(player.ClanInvites, [&](const ClanInvite& invite) { return invite.ClanId == player.ClanId; });
    AnnounceCard(world, player);
}

}  // namespace

Clan& FoundClan(World& world, Player& founder, const std::string& name, const Emblem& emblem) {
    const std::string id = NewObjectId();
    Clan& clan = world.Clans.EditOrAdd(id);
    clan.State = {id, name, emblem};
    clan.CreatorName = founder.Name;
    // DetailsOf divides this by 1000: 1700000000000 is sent as 1700000000.
    clan.CreatedAt = UnixNow();
    // The state must be filled in by now, as Enrol copies its id; and the founder must be a member
    // before the event, to be told of it.
    Enrol(world, clan, founder, ClanRank::Leader);
    RecordEvent(world, clan, ClanEventType::Create, {founder.Id, name});
    return clan;
}

JoinClanSync JoinClan(World& world, Clan& clan, Player& player) {
    Enrol(world, clan, player, ClanRank::Member);
    RecordEvent(world, clan, ClanEventType::Join, {player.Id, player.Name});
    return {clan.State, ClanRank::Member};
}

void LeaveClan(World& world, Player& player) {
    // Takes the id out and empties the field in one step, as the clan still has to be found by it.
    const std::string id = std::exchange(player.ClanId, {});
    Clan& clan = world.Clans.Edit(id);
    clan.Members.erase(player.Id);
    AnnounceCard(world, player);
    // The last one out takes the clan along. It must end here, since the reference is dead after
    // Erase and nobody is left to lead.
    if (clan.Members.empty()) return world.Clans.Erase(id);
    RecordEvent(world, clan, ClanEventType::Leave, {player.Id, player.Name});
    // If the member whom LeaderId names now doesn't hold the rank, as when the leader has just
    // left, that member is raised to it. When others leave, nothing changes.
    if (clan.Members.at(clan.LeaderId()) != ClanRank::Leader) {
        ChangeRank(world, clan, world.Players.At(clan.LeaderId()), ClanRank::Leader);
    }
}

void KickFromClan(World& world, Clan& clan, Player& member, const Player& by) {
    RecordEvent(world, clan, ClanEventType::Kick, {member.Name, member.Id, by.Name});  // the member hears it too
    // Unlike LeaveClan, this neither erases an empty clan nor settles who leads next, so it isn't
    // meant for the last member or the leader.
    clan.Members.erase(member.Id);
    member.ClanId.clear();
    member.KickedFrom = {clan.State, AsFriend(world, by)};
    AnnounceCard(world, member);
}

void AnnounceMembers(World& world, const Player& player) {
    const Clan* clan = world.ClanOf(player);
    if (!clan) return;
    for (const auto& [id, rank] : clan->Members) {
        // Spares building and sorting the whole list for members without a session.
        if (!world.Sessions.contains(id)) continue;
        world.Tell(id, Normal::GetClanMembers, GetClanMembersResponse{MembersOf(world, *clan)});
    }
}

void ChangeRank(World& world, Clan& clan, const Player& member, ClanRank rank) {
    // The exchange stores the new rank and gives back the old one for the comparison. An unchanged
    // rank would be recorded as a demotion, so call this only for a real change, and only for a
    // member.
    const bool rises = rank > std::exchange(clan.Members.at(member.Id), rank);
    RecordEvent(world, clan, rises ? ClanEventType::Promote : ClanEventType::Demote,
                {member.Id, member.Name, ToText(static_cast<int>(rank)), member.Name});
}

void RecordEvent(World& world, Clan& clan, ClanEventType type, std::vector<ForeignName> arguments) {
    const ClanEvent event{NextIdIn(clan.Events), type, std::move(arguments)};
    AppendTo(clan.Events, event);
    for (const auto& [id, rank] : clan.Members) {
        // Members get just the new event, not the whole feed.
        world.Tell(id, Normal::GetClanEvents, GetClanEventsResponse{std::vector{event}});
    }
}

void RecordChat(World& world, Clan& clan, const Player& from, std::string text) {
    // The name is stored with the line, so older lines keep it when the sender is renamed.
    const ClanChat line{NextIdIn(clan.Chat), from.Id, from.Name, std::move(text)};
    AppendTo(clan.Chat, line);
    for (const auto& [id, rank] : clan.Members) world.Tell(id, Normal::GetClanChat, GetClanChatResponse{{line}});
}

int RatingOf(const World& world, const Clan& clan) {
    int rating = 0;
    for (const auto& [id, rank] : clan.Members) Economy::AddTo(rating, world.Players.At(id).SumTrophies());
    return rating;
}

std::vector<ClanMember> MembersOf(const World& world, const Clan& clan) {
    std::vector<ClanMember> members;
    for (const auto& [id, rank] : clan.Members) {
        const Player& player = world.Players.At(id);
        members.push_back({id, player.Name, player.Icon, player.SumTrophies(), player.Level, rank});
    }
    // From the highest rating down; equals keep the order of the clan's Members.
    std::ranges::stable_sort(members, std::greater(), &ClanMember::Rating);
    return members;
}

ClanDetails DetailsOf(const World& world, const Clan& clan) {
    ClanDetails details{.ClanState = clan.State,
                        .Rating = RatingOf(world, clan),
                        .Open = clan.Open,
                        .MessageOfTheDay = {clan.Motd},
                        .TrophiesRequiredToJoin = clan.TrophiesRequired,
                        .Languages = clan.Languages,
                        .CreatorName = clan.CreatorName,
                        .CreationTime = clan.CreatedAt / 1000,
                        .LeaderPlayerId = clan.LeaderId(),
                        .LeaderName = world.Players.At(clan.LeaderId()).Name,
                        .NumberOfMembers = static_cast<int>(clan.Members.size()),
                        .Tags = clan.Tags};
    // The leader stands in the middle, and the best of the others beside.
    std::vector<ClanMember> members = MembersOf(world, clan);
    // Stable, so the others stay sorted: with 900, 800 for the leader and 700, the order becomes
    // 800, 900, 700, for centre, left and right.
    std::stable_partition(members.begin(), members.end(),
                          [](const ClanMember& member) { return member.Rank == ClanRank::Leader; });
    const std::array places = {&details.Center, &details.Left, &details.Right, &details.Leftmost, &details.Rightmost};
    // A clan of fewer than five leaves the outer places as they were.
    for (size_t i = 0; i < std::min(places.size(), members.size()); ++i) {
        const ClanMember& member = members[i];
        *places[i] = {member.PlayerId, member.Username, member.Picture, member.Rank,
                      world.Players.At(member.PlayerId).Animal()};
    }
    return details;
}

std::vector<ClanInviteDetails> InvitationsOf(const World& world, const Player& player) {
    std::vector<ClanInviteDetails> invitations;
    for (const ClanInvite& invite : player.ClanInvites) {
        const Clan* clan = world.Clans.Find(invite.ClanId);
        const Player* host = world.Players.Find(invite.PlayerId);
        // An invitation whose clan or host is gone is left out of the answer, but stays with the
        // player.
        if (clan && host) invitations.push_back({clan->State, AsFriend(world, *host)});
    }
    return invitations;
}

}  // namespace Vantrell::Game::Backend
