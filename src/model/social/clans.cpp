#include "model/social/clans.h"

#include "foundation/services/chance.h"
#include "foundation/time/clock.h"
#include "foundation/within_int.h"
#include "model/account/player_account.h"
#include "model/hooks.h"
#include "model/social/clan_ranks.h"
#include "model/social/friends_state.h"
#include "model/social/party.h"
#include "model/storage.h"

namespace Vantrell::Game {

void Clans::JoinClan(ClanState state, Game::ClanRank rank) {
    State = std::move(state);
    ClanRank = rank;
    RemoveClanInvitesFromClan(State->Id);
    OnJoinedClan.Raise();
    ChangeOwnLobbyCard([this](Party::Player& card) {
        const std::vector<int> badge = State->Emblem.ToList();
        card.set_clanname(State->Name);
        card.mutable_clanbadge()->Assign(badge.begin(), badge.end());
    });
}

void Clans::LeaveClan() {
    State.reset();
    MyClanDetails.reset();
    ClanMembers.Clear();
    ClanRank = ClanRank::Member;
    Chat.clear();
    Chat.IsSet = false;
    OnSeenChat();  // since setting never lowers the count
    SetUnseenChat(0);
    Events.clear();
    Events.IsSet = false;
    OnLeaveClan.Raise();
    ChangeOwnLobbyCard([](Party::Player& card) {
        card.clear_clanname();
        card.clear_clanbadge();
    });
}

void Clans::Outdate() {
    DetailsAskedAt.reset();
    OnOutdated.Raise();
}

void Clans::RemoveClanInvitesFromClan(std::string clanId) {
    ClanInvites.RemoveAll([&](const ClanInviteDetails& invite) { return invite.ClanState.Id == clanId; });
}

void Clans::OnGotMyClanMembers() {
    Storage::Friends->ApplyStateChanges();
    OnMembersChanged.Raise();
}

std::shared_ptr<ClanMember> Clans::GetClanMember(std::string_view playerId) const {
    return ClanMembers.Find([&](const auto& member) { return member->PlayerId == playerId; });
}

bool Clans::IsNotMeOrFriend(std::string_view otherId) { return !Storage::Friends->GetFriendById(otherId); }

bool Clans::CanInviteToClan() const { return IsInClan() && !IsClanFull() && Utils::Extensions::CanInvite(ClanRank); }

bool Clans::CanPromote(Game::ClanRank otherRank) const {
    if (!IsInClan() || !Utils::Extensions::CanPromote(ClanRank, otherRank)) return false;
    const int coLeaders = ClanMembers.CountAll([](const auto& member) { return member->Rank == ClanRank::CoLeader; });
    return otherRank != ClanRank::Officer || coLeaders <= 1;
}

bool Clans::CanDemote(Game::ClanRank otherRank) const {
    return IsInClan() && Utils::Extensions::CanDemote(ClanRank, otherRank);
}

bool Clans::CanKick(Game::ClanRank otherRank) const {
    return IsInClan() && Utils::Extensions::CanKick(ClanRank, otherRank);
}

int Clans::GetUnseenChatCount() const {
    return Storage::Account->GetAccountSetting(AccountSetting::ChatOptOut) ? 0 : _unseenChat.Value();
}

void Clans::IncrementUnseenMessages() {
    if (!Current<Hooks>().InClanChat()) ChangeUnseenChat(SumWithinInt(_unseenChat, 1));
}

void Clans::SetUnseenChat(int newCount) {
    if (newCount < _unseenChat) return;
    LastSetUnseenChat = Current<Clock>().UtcNow();
    ChangeUnseenChat(newCount);
}

void Clans::ChangeUnseenChat(int count) {
    _unseenChat.Set(count);
    OnUnseenChatChange.Raise();
}

Emblem Clans::GetRandomEmblem() {
    using enum EmblemPart;
    std::vector<int> choices;
    for (const EmblemPart part : {Banner, Color, Shape, Color, Icon, Color, Pattern, Color}) {
        const int options = Current<Hooks>().CountEmblemOptions(part);
        choices.push_back(options > 0 ? Current<Chance>().Next(options) : 0);
    }
    return Emblem(choices);
}

}  // namespace Vantrell::Game
