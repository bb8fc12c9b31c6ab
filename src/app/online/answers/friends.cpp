// Friends, what they are doing, and their invitations to the game and to parties.
#include "model/messages/friends.h"

#include "app/online/answer_table.h"
#include "app/online/social_server.h"
#include "app/party/party_module.h"
#include "app/services/analytic_call.h"
#include "model/account/friend_referral_manager.h"
#include "model/account/player_account.h"
#include "model/messages/error_codes.h"
#include "model/messages/matchmaking.h"
#include "model/storage.h"

namespace Vantrell::Game {

namespace {

// The player asked is known only from the request. Without it the list stays as it is, and the
// event is still logged, with an empty id.
void StoreSentRequest(Answer<FriendResponse> answer) {
    const auto* request = answer.To<FriendRequest>();
    // Asking the same player twice must not leave two entries.
    if (request && !Storage::Friends->HasAsked(request->PlayerId))
        Storage::Friends->AskedPlayers.Add(request->PlayerId);
    BaseAnalyticCall::LogEvent("send_friend_request", "friendId", request ? request->PlayerId : "");
}

// Only counts. The friend list isn't touched here; Befriend is what adds a player and clears their
// requests.
void CountAcceptedRequest(Answer<AcceptFriendResponse> answer) {
    BaseAnalyticCall::LogEvent("accept_friend_request", "friendId", answer->PlayerId);
}

void CountSearch(Answer<PlayerSearchResponse> answer) {
    AnalyticsParameters parameters{{"num_matches", int64_t{std::ssize(answer->Matches)}}};
    const auto* request = answer.To<PlayerSearchRequest>();
    // Sent only when the search had a code; otherwise the parameter is left out, not sent as
    // false.
    if (request && request->UsernameCode) parameters.emplace_back("set_username_code", true);
    BaseAnalyticCall::LogEvent("search_for_players", parameters);
}

void StoreFriendRequest(Answer<GotFriendRequestResponse> news) {
    if (!news->FriendRequest) return;
    // The list gets a copy of its own, shared from then on, and takes a player just once. The
    // event below is logged for a repeated request as well.
    FriendsState::AddToListUnique(Storage::Friends->FriendRequests, std::make_shared<Friend>(*news->FriendRequest));
    BaseAnalyticCall::LogEvent("received_friend_request");
}

// One who is a friend already has a new name, icon or clan.
void Befriend(const Friend& player) {
    FriendsState::List& friends = Storage::Friends->Friends;
    // A known friend is changed in place, so whoever shares the object sees the new values, and
    // fields not copied here, such as Favorite, keep theirs.
    if (const auto known = friends.Find([&](const auto& one) { return *one == player; })) {
        known->Username = player.Username;
        known->UsernameCode = player.UsernameCode;
        known->Picture = player.Picture;
        known->ClanState = player.ClanState;
        // The list itself hasn't changed, only an object it points to, so its listeners have to be
        // told by hand.
        friends.ForceNotifyChanged();
    } else {
        friends.Add(std::make_shared<Friend>(player));
    }
    // Done for known and new friends alike, so that no request stays open from someone who is a
    // friend already.
    Storage::Friends->RemoveAllFriendRequestsFrom(player.PlayerId);
}

void StoreNewFriend(Answer<GotFriendAcceptedResponse> news) {
    if (news->NewFriend) Befriend(*news->NewFriend);
}

void StoreFacebookFriend(Answer<AddFacebookFriendResponse> answer) {
    if (!answer->FacebookFriend) return;
    // Must be set before the copy is made in the next step, or the friend in the list would lack
    // the mark.
    answer->FacebookFriend->IsFacebookFriend = true;
    FriendsState::AddToListUnique(Storage::Friends->Friends, std::make_shared<Friend>(*answer->FacebookFriend));
}

// Also comes from who refuses to become a friend, and may be of the same clan: such a player's invitations stay.
void ForgetFriend(Answer<GotFriendDeletedResponse> news) {
    const std::string& playerId = news->FriendIdToDelete;
    // Has to come before the removal below: once the player is out of the lists, GetFriendById
    // would find no one and a former friend's invitations would stay.
    if (Storage::Friends->GetFriendById(playerId)) Storage::Party->RemoveAllInvitesFrom(playerId);
    Storage::Friends->RemoveFriendFromAllLists(playerId);
}

void StoreFavorite(Answer<FavoriteFriendResponse> answer) {
    FriendsState::List& friends = Storage::Friends->Friends;
    const auto player = friends.Find([&](const auto& one) { return one->PlayerId == answer->PlayerId; });
    // The friend may have been removed while the request was under way; then there is nothing to
    // mark.
    if (!player) return;
    // Takes the server's value and doesn't flip the local one, so a repeated answer does no harm.
    player->Favorite = answer->Favorite;
    friends.ForceNotifyChanged();
}

// Before the login there is no list to apply them to.
void StoreOnlineStates(const std::vector<FriendStateChange>& changes) {
    if (changes.empty()) return;
    // Appended in the order of arrival, behind changes still waiting, so a player's newer state
    // comes after the older one. Without a login they stay in this queue.
    std::ranges::copy(changes, std::back_inserter(Storage::Friends->FriendStateChanges));
    if (SocialServer::Instance().Authenticated) Storage::Friends->ApplyStateChanges();
}

void StoreOnlineState(Answer<SetPlayerStateResponse> news) {
    // Wraps the single change in a list, so that it takes the same way as the states of
    // GetOnlineFriendsResponse.
    if (news->FriendStateChange) StoreOnlineStates({*news->FriendStateChange});
}

// Invitations by link

void BefriendReferrer(Answer<AddReferralFriendResponse> answer) {
    // Without a friend in the answer there is no referrer, and neither of the two events is
    // logged.
    if (!answer->Friend) return;
    Storage::Friends->ReferredToGameBy.Set(answer->Friend->PlayerId);
    Befriend(*answer->Friend);
    // The first level that counts as a returning player: level 4 is logged as new, level 5 as
    // reengaged.
    constexpr int firstOldLevel = 5;
    BaseAnalyticCall::LogEvent("referral_is_invited_player");
    BaseAnalyticCall::LogEvent(Storage::Account->Level() < firstOldLevel ? "referral_is_invited_player_new"
                                                                         : "referral_is_invited_player_reengaged");
}

void StoreReferrals(Answer<GetReferralStatusResponse> status) {
    Core::Log::Loggers::Game.Info("Got referral response with: ReferentRewards:{0} | InviteeRewards:{1}",
                                  status->ReferentRewards.size(), status->InviteeRewards.size());
    FriendReferralManager& referrals = *Storage::FriendReferralManager;
    // Each status replaces the former one whole; counts and rewards aren't added up.
    referrals.ReferentRewards = status->ReferentRewards;
    referrals.InviteeRewards = status->InviteeRewards;
    referrals.InvitedCompleted = status->InvitedCompleted;
    referrals.InvitedTotal = status->InvitedTotal;
    referrals.ClaimableReferralRewards = false;
    // Logged for every status with at least one invited player, so it may come repeatedly for the
    // same player.
    if (status->InvitedTotal > 0) BaseAnalyticCall::LogEvent("referral_has_referral");
}

// Parties

void StorePartyInvite(Answer<ReceivePartyInviteResponse> invite) {
    // An invitation from someone who is in the party already has no use and isn't kept, but it is
    // still counted below.
    if (!PartyModule::IsPlayerInParty(invite->PlayerId)) Storage::Party->AddInvite(*invite);
    BaseAnalyticCall::LogEvent("received_party_invite");
}

}  // namespace

void AddFriendAnswers(AnswerTable& table) {
    using Codes = SocialServerErrorCodes;
    // These refusals are ordinary outcomes of asking, such as when both are friends already, and
    // are told apart from real failures.
    table.On<FriendResponse>({.Execute = StoreSentRequest,
                              .ExpectedCodes = {FriendResponse::AlreadyFriends, FriendResponse::NoSuchPlayer,
                                                FriendResponse::TooManyFriends}});
    table.On<AcceptFriendResponse>(
        {.Execute = CountAcceptedRequest, .ExpectedCodes = {AcceptFriendResponse::TooManyFriends}});
    table.On<PlayerSearchResponse>({CountSearch});
    table.On<GotFriendRequestResponse>({StoreFriendRequest});
    table.On<GotFriendAcceptedResponse>({StoreNewFriend});
    table.On<AddFacebookFriendResponse>(
        {.Execute = StoreFacebookFriend,
         .ExpectedCodes = {Codes::AddFacebookFriendNoSuchPlayer, Codes::AddFacebookFriendAlreadyFriends,
                           Codes::ErrorSettingPlayerCountry}});
    table.On<GotFriendDeletedResponse>({ForgetFriend});
    table.On<FavoriteFriendResponse>({StoreFavorite});
    table.On<SetPlayerStateResponse>({StoreOnlineState});
    table.On<GetOnlineFriendsResponse>({[](auto news) { StoreOnlineStates(news->FriendStateChanges); }});
    // The empty function takes the place of the usual logging, so a failed referral leaves no
    // trace in the log from here.
    table.On<AddReferralFriendResponse>({.Execute = BefriendReferrer, .LogFailedResponse = [](auto) {}});
    table.On<GetReferralStatusResponse>({StoreReferrals});
    table.On<ReceivePartyInviteResponse>({StorePartyInvite});
    table.On<GetPartyServerResponse>({[](auto server) { PartyModule::Instance().CreateParty(server->ServerAddress); }});
}

}  // namespace Vantrell::Game
