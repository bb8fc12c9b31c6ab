/*
 * Turns deeds on a profile into requests to the social server; party deeds go to the party code
 * and InspectClan opens a screen. Small gates at the top test the player, the connection and the
 * ranks. They read the local player's state from Storage at the moment of the call and do not rely
 * on the permission flags in ProfileData. Deeds that ask first send their request from the
 * callback of the Yes option, which holds copies of what it needs, since the profile may be
 * replaced or closed in the meantime.
 */
#include "ui/profile/profile_actions.h"

#include "app/online/social_server.h"
#include "app/party/party_module.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "avatars/players/social/player_actions.h"
#include "model/messages/clans.h"
#include "model/messages/friends.h"
#include "model/social/clan_ranks.h"
#include "model/social/clans.h"
#include "model/social/friends_state.h"
#include "model/social/party_state.h"
#include "model/storage.h"
#include "ui/social/clans/clan_inspect.h"
#include "ui/social/clans/clan_words.h"
#include "widgets/labels/player_words.h"
#include "widgets/screens/network_warning.h"

namespace Vantrell::Game::ProfileActions {

namespace {

using Option = ModalDialogue::Option;
namespace Ranks = Utils::Extensions;

bool IsConnected() { return NetworkWarning::RequireConnection(); }
void Queue(Request request) { SocialServer::Instance().QueueRequest(std::move(request)); }

// The connection is asked for last, so an empty id or the player's own profile ends the deed
// before RequireConnection runs.
bool CanActOn(const ProfileData& player) { return !player.PlayerId.empty() && !player.IsSelf() && IsConnected(); }

// The rule gets the local player's rank first and the other's second; swapped, it would judge the
// wrong one. It is a plain function pointer, so a lambda passed here cannot capture anything.
bool CanActInClan(const ProfileData& player, bool (*isAllowed)(ClanRank own, ClanRank other)) {
    return CanActOn(player) && Storage::Clan->IsInClan() && isAllowed(Storage::Clan->ClanRank, player.ClanRank);
}

void Confirm(const char* header, const char* description, TermParameters parameters, std::function<void()> onYes) {
    // No has no callback: declining changes nothing and sends nothing.
    ModalDialogue::Show(header, description, Option("MISC/YES", std::move(onYes)), Option("MISC/NO"), {}, {},
                        std::move(parameters));
}

void ConfirmRank(const char* header, const char* description, const ProfileData& player, ClanRank rank) {
    Confirm(header, description, {{"RANK", ClanRankTerm(rank)}, {"NAME", Verbatim(player.PlayerName)}},
            [id = player.PlayerId, rank] {
                // The request names the rank to reach, fixed when the question was asked, and not
                // a step up or down.
                Queue(ChangeClanRankRequest{id, rank});
            });
}

}  // namespace

void AddFriend(const ProfileData& player) {
    if (CanActOn(player) && !Storage::Friends->IsFriend(player.PlayerId)) Queue(FriendRequest{player.PlayerId, true});
}

void ToggleFavoriteFriend(const ProfileData& player) {
    // This is the record in the friends list itself, not a copy, so the change below is seen by
    // everything that reads the list.
    const std::shared_ptr<Friend> record = Storage::Friends->GetFriendById(player.PlayerId);
    if (!CanActOn(player) || !record) return;
    record->Favorite = !record->Favorite;
    // The list does not change, only a field inside one of its records, so its listeners have to
    // be told explicitly. The request then carries the new value: a friend who was no favorite is
    // sent as true.
    Storage::Friends->Friends.ForceNotifyChanged();
    Queue(FavoriteFriendRequest{record->PlayerId, record->Favorite});
}

void RemoveFriend(const ProfileData& player) {
    if (!CanActOn(player) || !Storage::Friends->GetFriendById(player.PlayerId)) return;
    // Runs only on acceptance. Invites and lists are cleared at once, without waiting for the
    // server's answer. The id is copied because the profile reference may no longer be valid by
    // then.
    const auto remove = [id = player.PlayerId] {
        Storage::Party->RemoveAllInvitesFrom(id);
        Storage::Friends->RemoveFriendFromAllLists(id);
        Queue(RemoveFriendRequest{id, false});
    };
    ModalDialogue::Show("SOCIAL/REMOVE_FRIEND_HEADER", "SOCIAL/REMOVE_FRIEND_BODY",
                        Option("SOCIAL/REMOVE_FRIEND_ACCEPT", remove), Option("MISC/NO"), {}, {},
                        {{"PLAYER", Verbatim(player.PlayerName)}});
}

void InviteToParty(const ProfileData& player) {
    if (CanActOn(player)) PartyModule::Instance().InviteFriendToParty(player.PlayerId);
}

void KickFromParty(const ProfileData& player) {
    if (CanActOn(player)) KickPartyMember(player.PlayerId);
}

void InspectClan(const ProfileData& player) {
    // CanActOn is not used, so one's own clan can be inspected from one's own profile. HasClan
    // also guarantees that ClanState is set, which the call to Load below depends on.
    if (!player.HasClan() || !IsConnected()) return;
    if (SceneManager::IsSceneLoaded(Scene::Inspect_Clan)) SceneManager::Unload(Scene::Inspect_Clan);
    ClanInspect::Load(player.ClanState->Id);
}

void InviteToClan(const ProfileData& player) {
    // Whether one may invite depends on one's own rank alone; the lambda drops the second rank to
    // fit the shape that CanActInClan expects.
    if (!CanActInClan(player, [](ClanRank own, ClanRank) { return Ranks::CanInvite(own); })) return;
    Confirm("CLANS/MODAL_INVITE_TO_CLAN_HEADER", "CLANS/MODAL_INVITE_TO_CLAN_DESC",
            {{"NAME", Verbatim(player.PlayerName)}}, [id = player.PlayerId] { Queue(InviteToClanRequest{id}); });
}

void PromoteInClan(const ProfileData& player) {
    if (!CanActInClan(player, Ranks::CanPromote)) return;
    const ClanRank rank = Ranks::Promote(player.ClanRank);
    // A promotion that ends at Leader hands the clan over, so it asks with a text of its own. The
    // request is the same as for other promotions.
    rank == ClanRank::Leader ? ConfirmRank("CLANS/MODAL_HAND_OVER_HEADER", "CLANS/MODAL_HAND_OVER_DESC", player, rank)
                             : ConfirmRank("CLANS/MODAL_PROMOTE_HEADER", "CLANS/MODAL_PROMOTE_DESC", player, rank);
}

void DemoteInClan(const ProfileData& player) {
    if (!CanActInClan(player, Ranks::CanDemote)) return;
    // The new rank is worked out only after CanDemote has agreed, just as PromoteInClan does with
    // its own rule.
    ConfirmRank("CLANS/MODAL_DEMOTE_HEADER", "CLANS/MODAL_DEMOTE_DESC", player, Ranks::Demote(player.ClanRank));
}

void KickFromClan(const ProfileData& player) {
    if (!CanActInClan(player, Ranks::CanKick)) return;
    Confirm("CLANS/MODAL_KICK_HEADER", "CLANS/MODAL_KICK_DESC", {{"NAME", Verbatim(player.PlayerName)}},
            [id = player.PlayerId] { Queue(KickPlayerFromClanRequest{id}); });
}

void LeaveClan() {
    const Clans& clan = *Storage::Clan;
    if (!IsConnected() || !clan.IsInClan()) return;
    // A leader among 5 members gets only the explanation, and nothing is sent. A leader who is
    // alone passes and is asked with the text for the last member; a lower rank among 5 gets the
    // ordinary question.
    if (clan.ClanRank == ClanRank::Leader && clan.ClanMembers.Count() > 1) {
        return ModalDialogue::Show("CLANS/MODAL_LEAVE_CLAN_HEADER", "CLANS/MODAL_CLAN_CANT_LEAVE");
    }
    const bool isLast = clan.ClanMembers.Count() == 1;
    Confirm("CLANS/MODAL_LEAVE_CLAN_HEADER", isLast ? "CLANS/MODAL_LEAVE_LAST_DESC" : "CLANS/MODAL_LEAVE_CLAN_DESC", {},
            [] { Queue(Request(RequestTypes::Normal::LeaveClan)); });
}

}  // namespace Vantrell::Game::ProfileActions
