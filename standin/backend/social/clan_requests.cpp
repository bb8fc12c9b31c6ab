// Who may do what in a clan.
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/items/item_kinds.h"
#include "model/messages/clans.h"
#include "model/social/clan_ranks.h"
#include "model/social/clan_rules.h"
#include "model/social/clans.h"
#include "model/store/store_configuration.h"
#include "standin/backend/accounts/names.h"
#include "standin/backend/routes.h"
#include "standin/backend/social/clan_life.h"
#include "standin/backend/social/friendships.h"

namespace Vantrell::Game::Backend {

namespace {

namespace Ranks = Utils::Extensions;

// Each caller passes its own code, so the same missing clan is refused in the terms of the request
// at hand. The clan is only for reading here; whoever changes it takes EditOwnClan or asks
// Clans.Edit for it.
const Clan& OwnClan(Call& call, int codeWithoutOne) {
    const Clan* clan = call.World.ClanOf(call.Look(call.PlayerId));
    Require(clan, codeWithoutOne);
    return *clan;
}

// The lookup for reading comes first, so a player without a clan is refused before Edit is
// reached.
Clan& EditOwnClan(Call& call, int codeWithoutOne) {
    return call.World.Clans.Edit(OwnClan(call, codeWithoutOne).State.Id);
}

// Only an absent id stands for the caller's own clan. An id that is given but names no clan is
// refused, rather than quietly answered with the caller's own.
const Clan& NamedOrOwnClan(Call& call, const std::optional<std::string>& id, int codeWithoutOne) {
    if (!id) return OwnClan(call, codeWithoutOne);
    Require(call.World.Clans.Find(*id), codeWithoutOne);
    return call.World.Clans.At(*id);
}

bool HasRoom(const Clan& clan) { return std::ssize(clan.Members) < Clans::MaxClanMembers; }

bool HasUnlockedClans(Call& call) {
    const Player& player = call.Look(call.PlayerId);  // residents know no road
    return player.IsResident || Config::Awards().RunnersRoad.HasUnlockedClansStep(player.ClaimedRoadSteps);
}

// Of a request to create or to edit.
void SetTerms(Clan& clan, const auto& request) {
    const auto isLanguage = [](std::string_view name) { return std::ranges::count(Clans::LANGUAGE_LIST, name) > 0; };
    // The check of names lets a language appear twice, so it is the comparison of sizes that keeps
    // a list of repeats from growing without end. Nothing is assigned until all of this holds, so
    // a refusal leaves these four terms as they were.
    Require(request.SumTrophyRequiredToJoin >= 0 && AreValidClanTags(request.Tags) &&
                request.Languages.size() <= std::size(Clans::LANGUAGE_LIST) &&
                std::ranges::all_of(request.Languages, isLanguage),
            Codes::InvalidMessage);
    clan.Open = request.Open;
    clan.TrophiesRequired = request.SumTrophyRequiredToJoin;
    clan.Tags = request.Tags;
    clan.Languages = request.Languages;
}

CreateClanResponse CreateClan(Call& call, const CreateClanRequest& request) {
    Player& me = call.Me();
    const auto isChoice = [](int choice) { return choice >= 0 && choice < 256; };
    Require(me.ClanId.empty(), Codes::ClanCreateAlreadyInClan);
    Require(HasUnlockedClans(call) && IsValidClanName(request.Name) &&
                std::ranges::all_of(request.Emblem.ToList(), isChoice),
            Codes::ClanCreateOther);
    Require(!HasForbiddenWord(call.World, request.Name), Codes::ClanCreateFoulName);
    // Names that differ only in case count as the same: where "Wolves" exists, "wolves" is
    // refused. This walks through all clans.
    for (const auto& [id, clan] : call.World.Clans.All()) {
        Require(!Json::EqualInAnyCase(clan.State.Name, request.Name), Codes::ClanCreateUniqueName);
    }
    const Product* charter = StoreConfiguration::GetProduct(Items::ClanCharter);
    // A configuration without the charter gives the same refusal as too little currency. Having
    // exactly the price is enough.
    Require(charter && me.Count(charter->Currency) >= charter->Price, Codes::ClanCreateInsufficientCurrency);
    me.Pay({{charter->Currency, charter->Price}});
    Clan& clan = FoundClan(call.World, me, request.Name, request.Emblem);
    SetTerms(clan, request);
    return {clan.State.Id, {clan.State, ClanRank::Leader}};
}

EditClanResponse EditClan(Call& call, const EditClanRequest& request) {
    Clan& clan = EditOwnClan(call, Codes::ClanChangeTypeNotInClan);
    // Here and in the handlers below, at() relies on the clan found for a player listing that
    // player among its Members; otherwise it throws.
    Require(Ranks::CanChangeMOTD(clan.Members.at(call.PlayerId)), Codes::ClanChangeTypeNoPermission);
    // In the order of the numbers by which the feed knows them.
    const bool changes[] = {clan.Open != request.Open, clan.TrophiesRequired != request.SumTrophyRequiredToJoin,
                            clan.Tags != request.Tags, clan.Languages != request.Languages};
    SetTerms(clan, request);
    // Each changed term gets an event of its own, with its place in the array as its number.
    // Opening a clan and changing its languages in one request records 0 and 3, both with the new
    // value of Open, so a new term belongs at the end of the array.
    for (size_t what = 0; what < std::size(changes); ++what) {
        if (!changes[what]) continue;
        RecordEvent(call.World, clan, ClanEventType::ChangeState, {call.PlayerId, ToText(what), ToText(clan.Open)});
    }
    return {DetailsOf(call.World, clan)};
}

void SetMotd(Call& call, const SetClanMotdRequest& request) {
    Clan& clan = EditOwnClan(call, Codes::ClanSetMotdNoClan);
    Require(Ranks::CanChangeMOTD(clan.Members.at(call.PlayerId)), Codes::ClanSetMotdNoPermission);
    // The event takes the cleaned text from the clan, so feed and clan show the same line. An
    // empty one is not refused here, unlike in Say.
    clan.Motd = CleanLine(request.NewMotd);
    RecordEvent(call.World, clan, ClanEventType::MessageOfTheDay, {clan.Motd});
}

// A clan that names no language speaks all.
GetOpenClansResponse FindOpenClans(Call& call, const GetOpenClansRequest& request) {
    constexpr size_t mostClans = 50;
    // The first entry of LANGUAGE_LIST stands for any language. A request with no language, or
    // with an empty one, is treated as asking for it.
    const std::string any(Clans::LANGUAGE_LIST[0]),
        language = request.Language.value_or("").empty() ? any : *request.Language;
    std::vector<OpenClanState> found;
    for (const auto& [id, clan] : call.World.Clans.All()) {
        const auto names = [&languages = clan.Languages](std::string_view one) {
            return std::ranges::count(languages, one) > 0;
        };
        // One shared tag is enough, and a search without tags fits every clan.
        const bool hasTag =
            request.Tags.empty() || std::ranges::find_first_of(clan.Tags, request.Tags) != clan.Tags.end();
        const bool speaks = language == any || clan.Languages.empty() || names(language) || names(any);
        // TrophiesRequired plays no part here, so the list may show clans that ask for more
        // trophies than the caller has. JoinOpenClan hands that number to FindJoinRefusal.
        if (!clan.Open || !HasRoom(clan) || !hasTag || !speaks) continue;
        found.push_back({clan.State, RatingOf(call.World, clan), static_cast<int>(clan.Members.size()), clan.Tags});
    }
    // Sorted before the cut, so that the fifty that stay are the best rated and not the first
    // found. Clans of equal rating keep the order in which they were found.
    std::ranges::stable_sort(found, std::greater(), &OpenClanState::Rating);
    // Without the minimum, resize would fill a shorter list up to fifty with blank entries.
    found.resize(std::min(found.size(), mostClans));
    return {found};
}

JoinOpenClanResponse JoinOpenClan(Call& call, const JoinOpenClanRequest& request) {
    const Clan& clan = NamedOrOwnClan(call, request.ClanId, Codes::ClanJoinOpenNoClan);
    // FindJoinRefusal decides, and the lines below only translate its answer into codes. The last
    // of them refuses whatever reason is left, so a reason with a code of its own has to be tested
    // above it.
    const auto refusal = FindJoinRefusal({clan.Open, clan.TrophiesRequired, static_cast<int>(clan.Members.size())},
                                         {.HasUnlockedClans = HasUnlockedClans(call),
                                          .IsInAClan = !call.Me().ClanId.empty(),
                                          .Trophies = call.Me().SumTrophies()});
    Require(refusal != JoinRefusal::InAnotherClan, Codes::ClanJoinOpenAlreadyInClan);
    Require(refusal != JoinRefusal::Full, Codes::ClanJoinOpenFull);
    Require(!refusal, Codes::ClanJoinOpenNotOpen);
    return {request.ClanId, JoinClan(call.World, call.World.Clans.Edit(request.ClanId), call.Me())};
}

void InviteToClan(Call& call, const InviteToClanRequest& request) {
    constexpr int mostInvitations = 20;
    // An invitation is kept with the guest and not with the clan, so the clan is only read here.
    const Clan& clan = OwnClan(call, Codes::ClanInviteNotInClan);
    Player& guest = call.Other(request.FriendId, Codes::ClanInviteNoSuchPlayer);
    Require(Ranks::CanInvite(clan.Members.at(call.PlayerId)), Codes::ClanInviteNoPermission);
    Require(guest.Id != call.PlayerId, Codes::ClanInviteSelf);
    Require(guest.ClanId.empty(), Codes::ClanInviteClanAlreadyInClan);
    Require(HasRoom(clan), Codes::ClanInviteClanFull);
    // Invitations from clans that are gone are dropped before the count, or they would use up the
    // guest's places. With nineteen left, one more fits; with twenty, the next clan is refused.
    std::erase_if(guest.ClanInvites, [&](const ClanInvite& invite) { return !call.World.Clans.Find(invite.ClanId); });
    if (std::ranges::count(guest.ClanInvites, clan.State.Id, &ClanInvite::ClanId) == 0) {
        Require(std::ssize(guest.ClanInvites) < mostInvitations, Codes::ClanInvitePlayerBlocked);
        guest.ClanInvites.push_back({clan.State.Id, call.PlayerId});
    } else if (!guest.IsResident) {
        return;  // residents forget when the server ends, and may be reminded
    }
    // Reached by a first invitation and by a repeated one to a resident, who is told again without
    // getting a second entry.
    const ClanInviteDetails invitation{clan.State, AsFriend(call.World, call.Look(call.PlayerId))};
    call.World.Tell(guest.Id, Normal::GotInviteToClan, GotInviteToClanResponse{invitation});
}

AcceptClanResponse AcceptClan(Call& call, const AcceptClanRequest& request) {
    const std::string& id = request.ClanInvite.ClanId;
    // An id is always passed here, so this never falls back on the caller's own clan. An
    // invitation to a clan that has since gone is refused as no invitation.
    const Clan& clan = NamedOrOwnClan(call, id, Codes::ClanAcceptInviteNoInvite);
    const bool isInvited = std::ranges::count(call.Me().ClanInvites, id, &ClanInvite::ClanId) > 0;
    // What the client sends proves nothing; the invitation must be in the player's own
    // ClanInvites. Neither Open nor TrophiesRequired is asked about, so an invitation also leads
    // into a closed clan.
    Require(isInvited && HasUnlockedClans(call), Codes::ClanAcceptInviteNoInvite);
    Require(call.Me().ClanId.empty(), Codes::ClanAcceptInviteAlreadyInClan);
    // An invitation reserves no place: the clan may have filled up since it was sent.
    Require(HasRoom(clan), Codes::ClanAcceptInviteClanFull);
    return {request.ClanInvite, JoinClan(call.World, call.World.Clans.Edit(id), call.Me())};
}

// Declining an invitation that isn't there changes nothing and is no error.
void DeclineClan(Call& call, const RemoveClanInviteRequest& request) {
    std::erase_if(call.Me().ClanInvites,
                  [&](const ClanInvite& invite) { return invite.ClanId == request.ClanInvite.ClanId; });
}

void LeaveOwnClan(Call& call, const Bare&) {
    const Clan& clan = OwnClan(call, Codes::ClanLeaveNoClan);
    // A leader with others in the clan has to hand on the rank through ChangeClanRank first.
    // Alone, the leader may go, and LeaveClan takes the clan along.
    Require(clan.LeaderId() != call.PlayerId || clan.Members.size() == 1, Codes::ClanLeaveLeader);
    LeaveClan(call.World, call.Me());
}

// One step at a time, and never to a third co-leader.
void ChangeClanRank(Call& call, const ChangeClanRankRequest& request) {
    Clan& clan = EditOwnClan(call, Codes::ClanChangeRankNoClan);
    Require(request.PlayerId != call.PlayerId, Codes::ClanChangeRankSelf);
    Require(clan.Members.contains(request.PlayerId), Codes::ClanChangeRankNoSuchPlayer);
    const ClanRank mine = clan.Members.at(call.PlayerId), theirs = clan.Members.at(request.PlayerId);
    Require(request.TargetRank != theirs, Codes::ClanChangeRankNoChange);
    // The target has to be exactly what Promote or Demote makes of the present rank, so a request
    // that skips a rank fails even for a caller who may promote.
    Require((request.TargetRank == Ranks::Promote(theirs) && Ranks::CanPromote(mine, theirs)) ||
                (request.TargetRank == Ranks::Demote(theirs) && Ranks::CanDemote(mine, theirs)),
            Codes::ClanChangeRankNoPermission);
    const auto isCoLeader = [](const auto& member) { return member.second == ClanRank::CoLeader; };
    // Counted before the change: with one co-leader a second is let in, with two the next is
    // refused.
    Require(request.TargetRank != ClanRank::CoLeader || std::ranges::count_if(clan.Members, isCoLeader) < 2,
            Codes::ClanChangeRankNoPermission);
    ChangeRank(call.World, clan, call.Look(request.PlayerId), request.TargetRank);
    // The old leader steps down in the same request, so the clan doesn't keep two. This passes by
    // the limit above, but where the new leader was a co-leader, the old one takes the place that
    // became free: two before, two after.
    if (request.TargetRank == ClanRank::Leader) ChangeRank(call.World, clan, call.Me(), ClanRank::CoLeader);
}

void Kick(Call& call, const KickPlayerFromClanRequest& request) {
    Clan& clan = EditOwnClan(call, Codes::ClanKickNoClan);
    Require(request.PlayerId != call.PlayerId, Codes::ClanKickSelf);
    Require(clan.Members.contains(request.PlayerId), Codes::ClanKickTargetNotInClan);
    // Asked before CanKick, so that aiming at the leader gets its own code whatever the caller's
    // rank.
    Require(request.PlayerId != clan.LeaderId(), Codes::ClanKickLeader);
    Require(Ranks::CanKick(clan.Members.at(call.PlayerId), clan.Members.at(request.PlayerId)),
            Codes::ClanKickNoPermission);
    KickFromClan(call.World, clan, call.World.Players.Edit(request.PlayerId), call.Me());
}

// The client's new list of members knows nothing of who is online.
GetClanMembersResponse ListMembers(Call& call, const GetClanMembersRequest& request) {
    const Clan& clan = NamedOrOwnClan(call, request.ClanId, Codes::ClanGetMembersNotInClan);
    // Not for a look at another clan, as this news covers just the caller's own friends and clan.
    if (clan.Members.contains(call.PlayerId)) TellWhoIsOnline(call.World, call.Look(call.PlayerId));
    return {MembersOf(call.World, clan)};
}

void Say(Call& call, const SendClanChatRequest& request) {
    Clan& clan = EditOwnClan(call, Codes::ClanChatNotInClan);
    const std::string text = CleanLine(request.Message);
    // Checked after cleaning, so a message of which nothing is left is refused as well.
    Require(!text.empty(), Codes::InvalidMessage);
    RecordChat(call.World, clan, call.Me(), text);
    // The writer has read their own line. This takes the last line of the chat to be the one
    // RecordChat has just added.
    call.Me().LastChatRead = clan.Chat.back().Id;
}

GetClanChatResponse ReadChat(Call& call, const GetClanChatRequest&) {
    const Clan& clan = OwnClan(call, Codes::ClanChatNotInClan);
    // Fetching the chat marks it as read up to its newest line. An empty chat has no back() to ask
    // for.
    if (!clan.Chat.empty()) call.Me().LastChatRead = clan.Chat.back().Id;
    return {clan.Chat};
}

}  // namespace

void AddClanRoutes(Routes& routes) {
    routes.Add(CreateClan);
    routes.Add(EditClan);
    routes.Add(SetMotd);
    routes.Add(+[](Call& call, const GetClanDetailsRequest& request) {
        return GetClanDetailsResponse{
            DetailsOf(call.World, NamedOrOwnClan(call, request.ClanId, Codes::ClanDetailsNotInClan))};
    });

    routes.Add(FindOpenClans);
    routes.Add(JoinOpenClan);
    routes.Add(InviteToClan);
    routes.Add(AcceptClan);
    routes.Add(DeclineClan);
    // Bare is shared by several requests and can't tell which one is meant, so such handlers are
    // added together with their message.
    routes.Add(Normal::LeaveClan, LeaveOwnClan);

    routes.Add(ListMembers);
    routes.Add(ChangeClanRank);
    routes.Add(Kick);
    routes.Add(
        Normal::ClearClanKickState, +[](Call& call, const Bare&) { call.Me().KickedFrom.reset(); });

    routes.Add(Say);
    routes.Add(ReadChat);
    routes.Add(+[](Call& call, const GetClanEventsRequest&) {
        return GetClanEventsResponse{OwnClan(call, Codes::ClanMessageLogNotInClan).Events};
    });
}

}  // namespace Vantrell::Game::Backend
