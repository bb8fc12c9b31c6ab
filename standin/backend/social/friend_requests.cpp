// Friends, what one player may see of another, invitations by link, and reports.
#include "foundation/log.h"
#include "foundation/text/unicode.h"
#include "model/messages/profiles.h"
#include "standin/backend/accounts/inbox.h"
#include "standin/backend/accounts/names.h"
#include "standin/backend/routes.h"
#include "standin/backend/social/friendships.h"

namespace Vantrell::Game::Backend {

namespace {

// Finds names by how they start, whatever the case of their ASCII letters: "fo" finds "Foxy".
// Other letters have to match exactly.
PlayerSearchResponse Search(Call& call, const PlayerSearchRequest& request) {
    constexpr size_t mostMatches = 30;
    const std::string start = ToLowerAscii(request.Username);
    PlayerSearchResponse found;
    for (const auto& [id, player] : call.World.Players.All()) {
        // A blank search ends before the first player. Every name starts with an empty text, so it
        // would otherwise return the first thirty.
        if (found.Matches.size() == mostMatches || start.empty()) break;
        // Where the request has no code, the player's own is put in its place, so the comparison
        // holds for everybody.
        const bool fits = ToLowerAscii(player.Name).starts_with(start) &&
                          request.UsernameCode.value_or(player.NameCode) == player.NameCode;
        if (fits && id != call.PlayerId) found.Matches.push_back(AsFriend(call.World, player));
    }
    return found;
}

AcceptFriendResponse AcceptFriend(Call& call, const AcceptFriendInviteRequest& request) {
    Require(!call.Me().Friends.contains(request.PlayerId), Codes::AcceptFriendRequestAlreadyFriends);
    // Only somebody who has asked can be accepted; otherwise a client could make friends with
    // anyone by naming an id. Befriend then takes the request off the list.
    Require(std::ranges::count(call.Me().FriendRequests, request.PlayerId) > 0,
            Codes::AcceptFriendRequestNoSuchRequest);
    Befriend(call.World, call.Me(), call.World.Players.Edit(request.PlayerId));
    return {request.PlayerId};
}

void RejectFriend(Call& call, const RemoveFriendInviteRequest& request) {
    // Without such a request nobody is told anything, so a repeated rejection does no harm.
    if (std::erase(call.Me().FriendRequests, request.PlayerId) == 0) return;
    call.World.Tell(call.PlayerId, Normal::ReceiveDeletedFriend, GotFriendDeletedResponse{request.PlayerId});
    // The one who asked hears of it too, with the same message that ends a friendship.
    call.World.Tell(request.PlayerId, Normal::ReceiveDeletedFriend, GotFriendDeletedResponse{call.PlayerId});
}

void RemoveFriend(Call& call, const RemoveFriendRequest& request) {
    if (!call.Me().Friends.contains(request.PlayerId)) return;
    EndFriendship(call.World, call.Me(), call.World.Players.Edit(request.PlayerId));
}

FavoriteFriendResponse FavourFriend(Call& call, const FavoriteFriendRequest& request) {
    Require(call.Me().Friends.contains(request.FriendIdToFavorite),
            FavoriteFriendResponse::ErrorCodes::CouldNotFindFriendId);
    // Friends maps each id to whether it is a favourite, and the brackets would add an id that is
    // missing. Without the check above, this would make a one-sided friend of a stranger.
    call.Me().Friends[request.FriendIdToFavorite] = request.IsFavoriteFriend;
    return {request.FriendIdToFavorite, request.IsFavoriteFriend};
}

void SetPresence(Call& call, const SetPlayerStateRequest& request) {
    // The state comes from the client, so it is held within the range of the enumeration. This
    // relies on the order of its values: Unknown is shut out, GameMode is the last allowed.
    Require(request.NewState > PlayerOnlineState::Unknown && request.NewState <= PlayerOnlineState::GameMode,
            Codes::InvalidMessage);
    // Set before the announcement, because PresenceOf reads the state from the session. The caller
    // must have one, or at() throws.
    call.World.Sessions.at(call.PlayerId).State = request.NewState;
    AnnouncePresence(call.World, call.Look(call.PlayerId));
}

GetPlayerProfileResponse ShowProfile(Call& call, const GetPlayerProfileRequest& request) {
    const Player& player = call.Look(request.PlayerId);
    const Clan* clan = call.World.ClanOf(player);
    // A player without a clan is shown with the rank of Member, so the rank alone doesn't prove
    // that there is a clan.
    GetPlayerProfileResponse profile{.PlayerName = player.Name,
                                     .PlayerNameCode = player.NameCode,
                                     .PlayerExperience = player.Experience,
                                     .PlayerIcon = player.Icon,
                                     .AccountLevel = player.Level,
                                     .SelectedAnimal = player.Animal(),
                                     .ClanState = call.World.ClanStateOf(player),
                                     .ClanRank = clan ? clan->Members.at(player.Id) : ClanRank::Member,
                                     .HighestElitePointsEarned = player.Bests.ElitesPoints,
                                     .HighestMedalPointsEarned = player.Bests.Medals,
                                     .HighestTrophiesSumEarned = player.Bests.TrophySum,
                                     .HighestTrophiesForSingleAnimal = player.Bests.AnimalTrophies,
                                     .TotalSumTrophiesEarned = player.SumTrophies(),
                                     .TotalLegendaryTrophiesEarned = player.Bests.LegendaryTrophies,
                                     .TotalLegendaryMedalsEarned = player.Bests.LegendaryMedals};
    for (const auto& [id, animal] : player.Animals) {
        // An entry in Animals doesn't yet mean that the player has the animal, so Has decides what
        // is shown.
        if (player.Has(id)) profile.Animals.push_back(animal);
    }
    return profile;
}

// The message proves no invitation: anybody may name anybody. So a day brings only as many as friends do.
void CountInvitee(Referrals& host) {
    constexpr int mostADay = 10;
    // The exchange notes today and returns the day noted before. If that was another day, the
    // count starts again: ten invitees yesterday and one now make one, not eleven.
    if (std::exchange(host.LastDay, Economy::Today()) != Economy::Today()) host.InviteesOfThatDay = 0;
    // The tenth of a day passes and the eleventh is refused. Refused ones are counted too, which
    // changes nothing before the next day.
    Require(++host.InviteesOfThatDay <= mostADay, Codes::FriendRequestTooManyFriends);
}

AddReferralFriendResponse AddReferrer(Call& call, const AddReferralFriendRequest& request) {
    Player &me = call.Me(), &host = call.Other(request.FriendId, Codes::FriendRequestNoSuchPlayer);
    // Nobody refers themselves, and two players can't each be the one who invited the other.
    Require(host.Id != me.Id && host.Referrals.InvitedBy != me.Id, Codes::FriendRequestSelf);
    // InvitedBy is written once: whoever has a referrer keeps that one.
    Require(me.Referrals.InvitedBy.empty(), Codes::FriendRequestAlreadyFriends);
    // Counted before anything is noted about either player, so a host who is over the day's limit
    // gets no invitee.
    CountInvitee(host.Referrals);
    me.Referrals.InvitedBy = host.Id;
    if (std::ranges::count(host.Referrals.Invitees, me.Id) == 0) host.Referrals.Invitees.push_back(me.Id);
    // Those who are friends already skip Befriend, which would refuse them if either list were
    // full.
    if (!me.Friends.contains(host.Id)) Befriend(call.World, me, host);
    return {AsFriend(call.World, host)};
}

// A count from an earlier day is taken as zero, so nothing has to reset it at midnight. With five
// allowed, two reports today leave three; two from yesterday leave five.
int ReportsLeft(Call& call) {
    return call.World.Settings.Rules.ReportsADay - (call.Me().ReportsDay == Economy::Today() ? call.Me().Reports : 0);
}

// Nobody judges reports here; whoever runs the server finds them in its log.
void Report(Call& call, const ReportRequest& request) {
    const Player* player = call.World.Players.Find(request.TargetPlayerId.value_or(""));
    const Clan* clan = call.World.Clans.Find(request.TargetClanId.value_or(""));
    // One target that exists is enough; an id that finds nothing only leaves its place in the log
    // empty. The allowance is checked before this report is counted.
    Require((player || clan) && request.Reasons.size() <= 4 && ReportsLeft(call) > 0, Codes::InvalidMessage);
    Player& me = call.Me();
    // Within the same day the count goes up by one; the first report of a new day sets it to one,
    // whatever it was before.
    me.Reports = std::exchange(me.ReportsDay, Economy::Today()) == Economy::Today() ? me.Reports + 1 : 1;
    Core::Log::Loggers::Player.Info("{0} reports player '{1}', clan '{2}', line '{3}' for {4}", me.Id,
                                    player ? player->Id : "", clan ? clan->State.Id : "",
                                    CleanLine(request.MessageId.value_or("")), WriteJson(request.Reasons));
}

}  // namespace

void AddFriendRoutes(Routes& routes) {
    routes.Add(Search);
    routes.Add(+[](Call& call, const FriendRequest& request) {
        AskForFriendship(call.World, call.Me(), call.Other(request.PlayerId, Codes::FriendRequestNoSuchPlayer));
    });
    routes.Add(AcceptFriend);
    routes.Add(RejectFriend);
    routes.Add(RemoveFriend);
    routes.Add(FavourFriend);
    routes.Add(SetPresence);

    routes.Add(ShowProfile);
    routes.Add(+[](Call& call, const GetPlayerDetailsRequest& request) {
        return GetPlayerDetailsResponse{request.PlayerId, call.Look(request.PlayerId).Animal()};
    });

    routes.Add(AddReferrer);
    routes.Add(+[](Call& call, const GetReferralStatusRequest&) { return SettleReferrals(call.World, call.Me()); });

    routes.Add(Report);
    routes.Add(
        Normal::GetRemainingReports, +[](Call& call, const Bare&) {
            // The allowance is full again when the day changes, so the client gets the time until
            // then, in milliseconds. An hour before, that is 3600 seconds, sent as 3,600,000.
            const int seconds = Economy::SecondsUntil(Economy::StartOf(Economy::Today() + 1));
            return RequestRemainingReportsResponse{ReportStatus{ReportsLeft(call), int64_t{seconds} * 1000}};
        });
}

}  // namespace Vantrell::Game::Backend
