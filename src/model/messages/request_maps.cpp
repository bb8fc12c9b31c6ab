/*
 * Turns the text of an answer into a Response whose Body holds the record that belongs to its
 * type. Two constant tables, one for each channel, pair a type with the function that reads it.
 * Parse reads the envelope first, looks its type up in the table that the mapping was built over,
 * and then lets the row's function go through the same text again for the body. A row without a
 * function leaves the body alone, and a type without a row gets UnknownResponse. A new kind of
 * answer needs a row in the table of its channel and nothing at run time.
 */
#include "model/messages/request_maps.h"

#include <algorithm>

#include "foundation/json/read_json.h"
#include "foundation/log.h"
#include "model/messages/account.h"
#include "model/messages/animals.h"
#include "model/messages/authentication.h"
#include "model/messages/clans.h"
#include "model/messages/friends.h"
#include "model/messages/leaderboards.h"
#include "model/messages/leagues.h"
#include "model/messages/matchmaking.h"
#include "model/messages/profiles.h"
#include "model/messages/purchases.h"
#include "model/messages/rewards.h"
#include "model/messages/sign_in.h"

namespace Vantrell::Game {

namespace {

// Handed to ReadJson with the envelope and the body alike, as the label for where the text came
// from.
constexpr std::string_view source = "the entry point";

// Gives every record a function of one and the same signature, so that its address fits Row::Read.
// ReadAs<PurchaseItemResponse>, for one, parses the text into that record and wraps it in a
// MessageBody.
template <class Record>
MessageBody ReadAs(std::string_view json) {
    // The branch that isn't taken is dropped at compile time, so ReadJson is never instantiated
    // for a type that IsRecord turns down.
    if constexpr (IsRecord<Record>) return MessageBody(ReadJson<Record>(json, source));
    // Nothing is parsed here, yet the body still holds a Record, so it can be told which answer
    // came.
    return MessageBody(Record());
}

// Stands in a row as a null Row::Read. This differs from ReadAs on a type without fields: there
// the body receives a default record, here Parse doesn't assign it at all.
constexpr std::nullptr_t envelopeOnly = nullptr;

using Normal = RequestTypes::Normal;
// Every row must be of the normal channel, since Parse takes the channel from the first row for
// the whole table. The search stops at the first match, so a second row for the same type would
// never be reached; otherwise the order is free. Several types may share a record: Banned and
// BannedIngame both read BanResponse, and four leaderboards read LeaderboardPlayerResponse. The
// last three rows take their type from the record's own constant.
constexpr RequestMapping::Row normalAnswers[] = {
    {Normal::Authentication, ReadAs<AuthenticationResponse>},
    {Normal::RequestGame, ReadAs<GetGameServerResponse>},
    {Normal::PurchaseItem, ReadAs<PurchaseItemResponse>},
    {Normal::ApplyProductMessage, ReadAs<ApplyProductResponse>},
    {Normal::AcceptFriendRequest, ReadAs<AcceptFriendResponse>},
    {Normal::RemoveFriend, ReadAs<RemoveFriendResponse>},
    {Normal::RemoveFriendRequest, envelopeOnly},
    {Normal::FriendRequest, ReadAs<FriendResponse>},
    {Normal::AddFacebookFriend, ReadAs<AddFacebookFriendResponse>},
    {Normal::BannedIngame, ReadAs<BanResponse>},
    {Normal::PlayerSearch, ReadAs<PlayerSearchResponse>},
    {Normal::ReceiveFriendRequest, ReadAs<GotFriendRequestResponse>},
    {Normal::ReceiveAcceptedFriend, ReadAs<GotFriendAcceptedResponse>},
    {Normal::ReceiveDeletedFriend, ReadAs<GotFriendDeletedResponse>},
    {Normal::Heartbeat, ReadAs<HeartbeatResponse>},
    {Normal::GetOnlineFriends, ReadAs<GetOnlineFriendsResponse>},
    {Normal::SetPlayerState, ReadAs<SetPlayerStateResponse>},
    {Normal::RefreshConfig, envelopeOnly},
    {Normal::Banned, ReadAs<BanResponse>},
    {Normal::Maintenance, ReadAs<MaintenanceResponse>},
    {Normal::Report, ReadAs<ReportResponse>},
    {Normal::GetRemainingReports, ReadAs<RequestRemainingReportsResponse>},
    {Normal::GetGlobalLeaderboard, ReadAs<LeaderboardPlayerResponse>},
    {Normal::GetFriendLeaderboard, ReadAs<LeaderboardPlayerResponse>},
    {Normal::GetLeaderboardDetails, ReadAs<LeaderboardDetailsResponse>},
    {Normal::RemoveAllFriendRequests, envelopeOnly},
    {Normal::SetRatedAppState, envelopeOnly},
    {Normal::CreateClan, ReadAs<CreateClanResponse>},
    {Normal::LeaveClan, ReadAs<LeaveClanResponse>},
    {Normal::InviteToClan, ReadAs<InviteToClanResponse>},
    {Normal::GotInviteToClan, ReadAs<GotInviteToClanResponse>},
    {Normal::AcceptClan, ReadAs<AcceptClanResponse>},
    {Normal::RemoveClanInvite, ReadAs<RemoveClanInviteResponse>},
    {Normal::SendClanChat, envelopeOnly},
    {Normal::GetClanDetails, ReadAs<GetClanDetailsResponse>},
    {Normal::GetClanChat, ReadAs<GetClanChatResponse>},
    {Normal::GetOpenClans, ReadAs<GetOpenClansResponse>},
    {Normal::JoinOpenClan, ReadAs<JoinOpenClanResponse>},
    {Normal::ChangeClanRank, ReadAs<ChangeClanRankResponse>},
    {Normal::GetClanEvents, ReadAs<GetClanEventsResponse>},
    {Normal::GetClanMembers, ReadAs<GetClanMembersResponse>},
    {Normal::SetClanMotd, ReadAs<SetClanMotdResponse>},
    {Normal::KickPlayerFromClan, ReadAs<KickPlayerFromClanResponse>},
    {Normal::ClearClanKickState, envelopeOnly},
    {Normal::RemoveAllClanInvites, envelopeOnly},
    {Normal::EditClan, ReadAs<EditClanResponse>},
    {Normal::ChangeUsername, ReadAs<ChangeUsernameResponse>},
    {Normal::RequestPartyServer, ReadAs<GetPartyServerResponse>},
    {Normal::InviteFriendToParty, envelopeOnly},
    {Normal::ReceivePartyInvite, ReadAs<ReceivePartyInviteResponse>},
    {Normal::ToggleRandomOutfit, envelopeOnly},
    {Normal::ChangePlayerIcon, ReadAs<ChangePlayerIconResponse>},
    {Normal::SetNewsTimestamp, envelopeOnly},
    {Normal::ClearRecruitmentNotification, envelopeOnly},
    {Normal::SetLanguage, ReadAs<SetLanguageResponse>},
    {Normal::ScheduleDeletion, ReadAs<ScheduleDeletionResponse>},
    {Normal::AccountScheduledForDeletion, ReadAs<ScheduledForDeletionResponse>},
    {Normal::ClaimBattlePassReward, ReadAs<ClaimBattlePassRewardResponse>},
    {Normal::ClaimAllBattlePassRewards, ReadAs<ClaimAllBattlePassRewardsResponse>},
    {Normal::UpdateSettings, ReadAs<UpdateSettingsResponse>},
    {Normal::FavoriteFriend, ReadAs<FavoriteFriendResponse>},
    {Normal::AddReferralFriend, ReadAs<AddReferralFriendResponse>},
    {Normal::GetReferralStatus, ReadAs<GetReferralStatusResponse>},
    {Normal::CreateMatchTicket, ReadAs<CreateMatchTicketResponse>},
    {Normal::MatchTicketStatus, ReadAs<GetMatchTicketStatusResponse>},
    {Normal::JoinMatchTicket, ReadAs<JoinMatchTicketResponse>},
    {Normal::CancelMatchTicket, ReadAs<CancelMatchTicketResponse>},
    {Normal::GetPlayerDetails, ReadAs<GetPlayerDetailsResponse>},
    {Normal::SelectAnimalMessage, ReadAs<SelectAnimalResponse>},
    {Normal::SetOutfitMessage, ReadAs<SetOutfitResponse>},
    {Normal::PurchaseStoreOfferMessage, ReadAs<PurchaseItemResponse>},
    {Normal::GetStoreOffersMessage, ReadAs<GetStoreOffersResponse>},
    {Normal::GetPlayerProfile, ReadAs<GetPlayerProfileResponse>},
    {Normal::GetRunnersRoadStatus, ReadAs<GetRunnersRoadStatusResponse>},
    {Normal::ClaimRunnersRoadReward, ReadAs<ClaimRunnersRoadRewardResponse>},
    {Normal::GetDirectMessageInbox, ReadAs<GetDirectMessageInboxResponse>},
    {Normal::ReadDirectMessage, envelopeOnly},
    {Normal::ClaimDirectMessageReward, ReadAs<ClaimDirectMessageResponse>},
    {Normal::DeleteDirectMessage, envelopeOnly},
    {Normal::GetStoreOffersUpdateMessage, ReadAs<GetStoreOffersUpdateResponse>},
    {Normal::GetStoreOfferByTagsMessage, ReadAs<GetStoreOfferByTagsMessageResponse>},
    {Normal::ClaimNewMaps, ReadAs<ClaimNewMapsResponse>},
    {Normal::AddPlayerInput, envelopeOnly},
    {Normal::ClaimDailyReward, ReadAs<ClaimDailyRewardResponse>},
    {Normal::RefreshNewMaps, ReadAs<RefreshNewMapsResponse>},
    {Normal::UpdateLeagueCycleNotification, ReadAs<UpdateLeagueCycleResponse>},
    {Normal::ClampAnimalProgression, ReadAs<ClampAnimalProgressionResponse>},
    {Normal::GetPlayerProfileFor2v2Teams, ReadAs<GetPlayerProfileFor2v2TeamsResponse>},
    {Normal::RefreshPawTokenBuffer, ReadAs<RefreshPawTokenBufferResponse>},
    {Normal::GetLootChestLikelihoods, ReadAs<GetLootChestLikelihoodsResponse>},
    {Normal::UpdateDailyGemBankLogin, ReadAs<UpdateDailyGemBankLoginResponse>},
    {Normal::GetGlobalDuosLeaderboard, ReadAs<GetDuosLeaderboardResponse>},
    {Normal::GetDuosLeaderboardDetails, ReadAs<GetDuosLeaderboardDetailsResponse>},
    {Normal::GetFriendsDuosLeaderboard, ReadAs<GetDuosLeaderboardResponse>},
    {Normal::GetTeamInfoForPopup, ReadAs<GetTeamInfoForPopupResponse>},
    {Normal::SetAnimalPowerupsMessage, ReadAs<SetAnimalPowerupsResponse>},
    {Normal::SetAnimalOutfitMessage, ReadAs<SetAnimalOutfitResponse>},
    {Normal::GetRenameCooldownTimeLeft, ReadAs<GetRenameCooldownTimeLeftResponse>},
    {Normal::GetBattlePassQuests, ReadAs<GetBattlePassQuestsResponse>},
    {Normal::GetExperimentAssignments, ReadAs<GetExperimentAssignmentsResponse>},
    {Normal::LevelUpAnimalMessage, ReadAs<LevelUpAnimalResponse>},
    {Normal::ClaimOxaCrossPromo, ReadAs<ClaimCrossPromotionResponse>},
    {Normal::ElitesCycleRolloverNotification, ReadAs<ElitesCycleRolloverNotification>},
    {Normal::GetGlobalElitesLeaderboard, ReadAs<LeaderboardPlayerResponse>},
    {Normal::GetDivisionElitesLeaderboard, ReadAs<LeaderboardPlayerResponse>},
    {Normal::ClaimElitesTickets, ReadAs<ClaimElitesTicketsResponse>},
    {Normal::GetElitesHUBPlayers, ReadAs<GetElitesHUBPlayersResponse>},
    {Normal::GetNumberOfElitesWindowsClosed, ReadAs<GetNumberOfElitesWindowsClosedResponse>},
    {Normal::GetCurrencyAmount, ReadAs<GetCurrencyAmountResponse>},
    {RaceOutcomeResponse::NewsType, ReadAs<RaceOutcomeResponse>},
    {KnowsRaceOutcomeRequest::RequestType, envelopeOnly},
    {KnowsRankingResetRequest::RequestType, envelopeOnly},
};

using Secure = RequestTypes::Secure;
// The same rules hold as for normalAnswers, with every row on the secure channel. The two tables
// are searched apart, so a number may stand in both and mean a different record in each. No row
// here is envelopeOnly: even the answers without members get a reader.
constexpr RequestMapping::Row secureAnswers[] = {
    {Secure::Register, ReadAs<RegisterResponse>},
    {Secure::LoginGameCenter, ReadAs<LoginWithGameCenterResponse>},
    {Secure::LoginGooglePlayGames, ReadAs<LoginWithGoogleGamesResponse>},
    {Secure::RegisterGameServices, ReadAs<RegisterGameServiceResponse>},
    {Secure::RemoveGameCenter, ReadAs<RemoveGameCenterResponse>},
    {Secure::RemovePlayServices, ReadAs<RemovePlayServicesResponse>},
    {Secure::StartDeviceLink, ReadAs<StartLinkDeviceResponse>},
    {Secure::CompleteDeviceLink, ReadAs<CompleteLinkDeviceResponse>},
    {Secure::CancelScheduledDeletion, ReadAs<CancelScheduledDeletionResponse>},
    {Secure::GetSupportCode, ReadAs<GetSupportCodeResponse>},
    {Secure::AccountRecovery, ReadAs<AccountRecoveryResponse>},
};

}  // namespace

// The mapping keeps only a span over the table above and copies nothing, which works because the
// table lives as long as the program. With constinit the compiler refuses any initializer that
// would have to run at startup, so the mapping is complete before other static objects are built.
// RequestMaps::Normal is this mapping, while the bare Normal in the table is short for
// RequestTypes::Normal.
constinit const RequestMapping RequestMaps::Normal{normalAnswers};
constinit const RequestMapping RequestMaps::Secure{secureAnswers};

// Reads the text twice: once as a Response for the envelope, once as the record for the body. For
// a PurchaseItem answer the first pass yields the type, the search finds its row, and
// ReadAs<PurchaseItemResponse> fills Body. JsonError can come out of either pass.
Response RequestMapping::Parse(std::string_view json) const {
    Core::Log::Logger& logger = Core::Log::Loggers::NetworkSocial;
    // Stands outside the try block below: if the envelope can't be read there is no type to log
    // yet, and the error goes straight to the caller.
    Response response = ReadJson<Response>(json, source);
    // The channel comes from the table and not from the text. It has to be set before the search,
    // as the branch for unknown types decides by it what to log. The table must have at least one
    // row, because front() on an empty span is undefined.
    response.IsSecure = _rows.front().Type.IsSecure;
    // Compares the bare numbers only; the choice of table has already settled the channel.
    const auto row = std::ranges::find(_rows, response.RequestType, [](const Row& one) { return one.Type.Number; });
    // A type without a row is no failure to the caller: it is logged, and the envelope is returned
    // as it was read.
    if (row == _rows.end()) {
        // A secure answer may hold a token.
        if (response.IsSecure) {
            logger.Error("UnknownResponse: MessageType: {0}", response.RequestType);
        } else {
            logger.Error("UnknownResponse: json: {0}", json);
        }
        // Set explicitly, so that a handler can tell an unknown type from an envelopeOnly row,
        // whose body is never assigned.
        response.Body = MessageBody(UnknownResponse());
        return response;
    }
    try {
        // The check is for envelopeOnly rows; calling their null pointer would be undefined. The
        // function gets the whole text and picks the fields of its record out of it.
        if (row->Read) response.Body = row->Read(json);
    } catch (const JsonError&) {
        // Adds the type, which the error alone wouldn't give, and leaves the text itself out on
        // both channels.
        logger.Error("Parse error: MessageType: {0}", response.RequestType);
        // Passes the same exception on. Without it the caller would get a Response that looks
        // complete but has no body.
        throw;
    }
    return response;
}

}  // namespace Vantrell::Game
