// Founding, finding, joining and leaving a clan. What is said of other clans is for the screens alone.
#include "model/messages/clans.h"

#include "app/online/answer_events.h"
#include "app/online/answer_table.h"
#include "app/online/shared_records.h"
#include "app/online/social_server.h"
#include "app/services/analytic_call.h"
#include "model/items/inventory.h"
#include "model/items/item_kinds.h"
#include "model/messages/error_codes.h"
#include "model/social/clans.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"

namespace Vantrell::Game {

namespace {

using Core::Log::Loggers;

// Shared last step of founding a clan, accepting an invitation and joining an open clan. The
// queued request names no clan, so AreOwnMembers takes its answer for the own clan's and
// StoreMembers fills the list.
void EnterClan(const JoinClanSync& clan) {
    Storage::Clan->JoinClan(clan.ClanState, clan.ClanRank);
    SocialServer::Instance().QueueRequest(GetClanMembersRequest());
}

void FoundClan(Answer<CreateClanResponse> clan) {
    Loggers::Clan.Info("Created new clan {0}", clan->ClanId);
    EnterClan(clan->Sync);
    BaseAnalyticCall::LogEvent("create_clan", "clan_id", clan->ClanId);
    // Currency and price come from the store configuration, not from the answer. Where it holds no
    // charter, the pointer is null and the inventory stays as it is.
    if (const Product* fee = StoreConfiguration::GetProduct(Items::ClanCharter))
        Storage::Inventory->RemoveItem(fee->Currency, fee->Price);
}

void EnterByInvitation(Answer<AcceptClanResponse> clan) {
    Loggers::Clan.Info("Successfully accepted clan {0}", std::string(clan->Sync.ClanState.Name));
    EnterClan(clan->Sync);
}

void EnterOpenClan(Answer<JoinOpenClanResponse> clan) {
    BaseAnalyticCall::LogEvent("join_clan", "clan_id", clan->ClanId);
    EnterClan(clan->Sync);
}

void LeaveClan(Answer<LeaveClanResponse>) {
    // Asked before the state is cleared, since afterwards the player is in no clan and the event
    // would be lost.
    if (Storage::Clan->IsInClan()) BaseAnalyticCall::LogEvent("leave_clan");
    Storage::Clan->LeaveClan();
}

// Unasked it is the own clan's, of which a member has a new name or picture.
bool AreOwnMembers(Answer<GetClanMembersResponse> answer) {
    const auto* request = answer.To<GetClanMembersRequest>();
    // Without a matching request only sequence number 0, that of unasked news, is accepted. With
    // another number nothing tells which clan was asked for, so the list is dropped.
    if (!request) return answer.Envelope().SequenceNumber == 0;
    // Compared with the clan the player is in now, so a late answer about a clan since left
    // doesn't overwrite the new one's members.
    return !request->ClanId || Storage::Clan->SameClan(*request->ClanId);
}

void StoreMembers(Answer<GetClanMembersResponse> answer) {
    Clans& clan = *Storage::Clan;
    // The player may have left between request and answer; a list that comes then is ignored.
    if (!clan.IsInClan() || !AreOwnMembers(answer)) return;
    // By reference, because the states must be in the answer's own list before it is sorted and
    // stored below.
    for (ClanMember& member : answer->ClanMembers) {
        // Who is online is told apart from this, and only when it changes.
        if (const auto known = clan.GetClanMember(member.PlayerId)) member.State = known->State;
    }
    clan.ClanMembers.ClearWith(BestRatedFirst(answer->ClanMembers));
    AnswerEvents::OnClanMembersChanged.Raise();
    clan.OnGotMyClanMembers();
    // Outdate follows only unasked news, and comes after OnGotMyClanMembers. A list that was asked
    // for doesn't lead to it.
    if (!answer.To<GetClanMembersRequest>()) clan.Outdate();
}

// Serves both the fetched and the edited details; the record type follows from the table entry.
// Details of another clan leave MyClanDetails untouched.
template <class Record>
void StoreOwnDetails(Answer<Record> answer) {
    if (answer->Details && Storage::Clan->SameClan(answer->Details->ClanState.Id))
        Storage::Clan->MyClanDetails = answer->Details;
}

void StoreOpenClans(Answer<GetOpenClansResponse> answer) {
    Clans& clan = *Storage::Clan;
    Loggers::Clan.Info("Got open clans {0}", answer->OpenClans.size());
    clan.OpenClanStates.ClearWith(answer->OpenClans);
    clan.OnGotOpenClans();
    // Keeps the first list that isn't empty, while OpenClanStates follows each answer. After
    // answers with 0, 20 and 3 clans, the default holds the 20 and OpenClanStates the 3.
    if (clan.DefaultOpenClans.empty()) clan.DefaultOpenClans = answer->OpenClans;
}

// Invitations

void StoreClanInvite(Answer<GotInviteToClanResponse> news) {
    if (!news->InviteDetails) return;
    const auto isFromSameClan = [&](const ClanInviteDetails& held) {
        return held.ClanState.Id == news->InviteDetails->ClanState.Id;
    };
    // One invitation for each clan: a second one from the same clan is dropped and the one already
    // held stays.
    if (!Storage::Clan->ClanInvites.Contains(isFromSameClan)) Storage::Clan->ClanInvites.Add(*news->InviteDetails);
}

void ForgetClanInvite(Answer<RemoveClanInviteResponse> answer) {
    const auto* request = answer.To<RemoveClanInviteRequest>();
    // The clan is known from the request alone, so without it nothing is removed.
    if (request) Storage::Clan->RemoveClanInvitesFromClan(request->ClanInvite.ClanId);
}

void NoteClanInvite(Answer<InviteToClanResponse> answer) {
    const auto* request = answer.To<InviteToClanRequest>();
    if (request) Loggers::Clan.Info("Successfully invited {0} to clan", request->FriendId);
}

}  // namespace

void AddClanAnswers(AnswerTable& table) {
    table.On<CreateClanResponse>({FoundClan});
    table.On<AcceptClanResponse>({EnterByInvitation});
    table.On<JoinOpenClanResponse>({EnterOpenClan});
    table.On<LeaveClanResponse>({LeaveClan});
    table.On<GetClanMembersResponse>({StoreMembers});
    table.On<GetClanDetailsResponse>({StoreOwnDetails});
    table.On<EditClanResponse>({StoreOwnDetails});
    table.On<GetOpenClansResponse>({StoreOpenClans});
    table.On<GotInviteToClanResponse>({StoreClanInvite});
    table.On<RemoveClanInviteResponse>({ForgetClanInvite});
    // A full clan is an expected outcome of inviting, and so is listed here as a code and not left
    // to count as a failure like others.
    table.On<InviteToClanResponse>(
        {.Execute = NoteClanInvite, .ExpectedCodes = {SocialServerErrorCodes::ClanInviteClanFull}});
    table.On<ChangeClanRankResponse>({[](auto) { Loggers::Clan.Info("Change player rank successfully"); }});
    table.On<KickPlayerFromClanResponse>({[](auto) { Loggers::Clan.Info("Kicked successfully"); }});
    table.On<SetClanMotdResponse>({[](auto) { Loggers::Clan.Info("Set MOTD succesfully"); }});
}

}  // namespace Vantrell::Game
