/*
 * Feeds friend, team and clan messages to a signed-in game and checks the lists kept in storage.
 * Repeated messages must not add an entry twice, and news about other players or clans must not
 * leak into the player's own. The clan tests start from a joined clan with three members, built by
 * the InAClan constructor. They then change it through pushed events, chat and lost connections.
 */
#include "app/online/online_test.h"
#include "model/account/statistics.h"
#include "model/match/teams_state.h"
#include "model/messages/clans.h"
#include "model/messages/friends.h"
#include "model/messages/profiles.h"
#include "model/social/clans.h"

namespace Vantrell::Game {

namespace {

using FriendNews = SignedInTest;

TEST_F(FriendNews, ComeAndGoOnce) {
    const Friend ben{"ben", "Ben"};
    for (int time = 0; time < 2; ++time) server->Push(Normal::ReceiveFriendRequest, GotFriendRequestResponse{ben});
    EXPECT_EQ(Storage::Friends->FriendRequests.Count(), 1);

    server->Push(Normal::ReceiveAcceptedFriend, GotFriendAcceptedResponse{ben});
    server->Push(Normal::GetOnlineFriends, GetOnlineFriendsResponse{{{"ben", PlayerOnlineState::Online}}});
    Exchange(FavoriteFriendRequest{"ben", true}, FavoriteFriendResponse{"ben", true});
    EXPECT_EQ(Storage::Friends->FriendRequests.Count(), 0);
    EXPECT_EQ(Storage::Friends->GetFriendsOnlineCount(), 1);
    // The same id arrives with a new name, so the one entry is updated in place and keeps its
    // favorite mark and online state.
    server->Push(Normal::ReceiveAcceptedFriend, GotFriendAcceptedResponse{Friend{"ben", "Benno", 77}});
    ASSERT_EQ(Storage::Friends->Friends.Count(), 1);
    EXPECT_EQ(Storage::Friends->Friends[0]->ToString(), "Benno#77");
    EXPECT_TRUE(Storage::Friends->Friends[0]->Favorite && Storage::Friends->Friends[0]->IsOnline());

    Storage::Party->AddInvite({"ben"});
    server->Push(Normal::ReceiveDeletedFriend, GotFriendDeletedResponse{"ben"});
    // Neither count can be negative, so a sum of 0 means that the friend and the party invite are
    // both gone.
    EXPECT_EQ(Storage::Friends->Friends.Count() + Storage::Party->Invites.Count(), 0);
}

TEST_F(FriendNews, WhoRefusesCanBeAskedAgainAndStillInvitesToAParty) {
    Exchange(FriendRequest{"ben"}, FriendResponse());
    EXPECT_TRUE(Storage::Friends->HasAsked("ben"));
    Storage::Party->AddInvite({"ben"});
    // Ben was asked but never became a friend. The same message now only clears the pending
    // request and leaves his party invite, unlike the deletion of a real friend above.
    server->Push(Normal::ReceiveDeletedFriend, GotFriendDeletedResponse{"ben"});
    EXPECT_FALSE(Storage::Friends->HasAsked("ben"));
    EXPECT_EQ(Storage::Party->Invites.Count(), 1);
}

TEST_F(FriendNews, WhoReferredThePlayerBecomesAFriend) {
    Exchange(AddReferralFriendRequest{"ben"}, AddReferralFriendResponse{Friend{"ben"}});
    EXPECT_EQ(Storage::Friends->ReferredToGameBy.Value(), "ben");
    EXPECT_TRUE(Storage::Friends->IsFriend("ben"));
    EXPECT_THAT(Events(), ElementsAre("referral_is_invited_player", "referral_is_invited_player_new"));
}

TEST_F(FriendNews, OnlyThePlayersOwnTeamsCountAsMedals) {
    Exchange(GetPlayerProfileFor2v2TeamsRequest{server->PlayerId},
             GetPlayerProfileFor2v2TeamsResponse{{{.Medals = 30}, {.Medals = 50}}});
    Exchange(GetPlayerProfileFor2v2TeamsRequest{"ben"}, GetPlayerProfileFor2v2TeamsResponse{{{.Medals = 900}}});
    // Best is the larger of 30 and 50, and the sum is 80. Ben's 900 would show in both if another
    // player's teams were counted.
    EXPECT_EQ(Storage::Statistics->BestMedalsCached.Value(), 50);
    EXPECT_EQ(Storage::Statistics->SumMedalsCached.Value(), 80);

    Exchange(GetTeamInfoForPopupRequest{"ben"}, GetTeamInfoForPopupResponse{{{.Medals = 30, .Wins = 4}}});
    // An empty answer must not wipe the team already stored, so its 4 wins are still found.
    Exchange(GetTeamInfoForPopupRequest{"ben"}, GetTeamInfoForPopupResponse());
    EXPECT_EQ(Storage::Teams->GetTeam({"ben", server->PlayerId})->Wins, 4);
}

class InAClan : public SignedInTest {
protected:
    // The party comes first so that joining the clan has a lobby card to update. The members me
    // and clan are declared further down but are initialized before this body runs. The join makes
    // the client request the member list, which is answered here; ben and cy with 1200 are placed
    // before the player with 900.
    InAClan() {
        server->PutInParty({server->CardOf(me, "Tansy")});
        Exchange(JoinOpenClanRequest{"c1"}, JoinOpenClanResponse{"c1", {{"c1", "Burrow"}}});
        server->Answer<GetClanMembersRequest>(GetClanMembersResponse{{{.PlayerId = "ben", .Rating = 1200},
                                                                      {.PlayerId = me, .Rating = 900},
                                                                      {.PlayerId = "cy", .Rating = 1200}}});
        Exchange(GetClanDetailsRequest(),
                 GetClanDetailsResponse{ClanDetails{.ClanState = {"c1"}, .NumberOfMembers = 3}});
    }

    // Writes the members in stored order as id and rank, then the separately kept number of
    // members. One comparison thus covers order, ranks and a number that no longer matches the
    // list.
    std::string Members() const {
        std::string text;
        for (const auto& member : clan.ClanMembers)
            text +=
                Format("{0}:{1} ", member->PlayerId == me ? "me" : member->PlayerId, static_cast<int>(member->Rank));
        return text + Format("of {0}", clan.MyClanDetails->NumberOfMembers);
    }
    void Tell(std::vector<ClanEvent> events) { server->Push(Normal::GetClanEvents, GetClanEventsResponse{events}); }

    const std::string me = FakeServers::PlayerId;
    Clans& clan = *Storage::Clan;
};

TEST_F(InAClan, ThePartySeesItAndOtherClansChangeNothing) {
    const PartyModule::Card& card = server->SentToParty.back().setplayerlobbystate().lobbystate();
    EXPECT_EQ(card.clanname(), "Burrow");
    EXPECT_EQ(card.clanbadge_size(), 8);
    Exchange(GetClanMembersRequest{"c2"}, GetClanMembersResponse{{{"rex"}}});
    Exchange(GetClanDetailsRequest{"c2"}, GetClanDetailsResponse{ClanDetails{{"c2"}}});
    EXPECT_EQ(Members(), "ben:0 cy:0 me:0 of 3");

    for (const char* host : {"rex", "max"})
        server->Push(Normal::GotInviteToClan, GotInviteToClanResponse{ClanInviteDetails{{"c2"}, {host}}});
    // Two hosts invite to the same clan, which leaves one invite, so a single removal empties the
    // list.
    EXPECT_EQ(clan.ClanInvites.Count(), 1);
    Exchange(RemoveClanInviteRequest{{"c2"}}, 0);
    EXPECT_EQ(clan.ClanInvites.Count(), 0);
}

TEST_F(InAClan, WhetherALostRequestWasHeardTellsTheNextLogin) {
    std::vector<std::string> said;
    game.Hooks.ShowFloatMessage = [&](std::string_view term) { said.emplace_back(term); };
    // Hangs up before an answer can come, after setting the clan that the next login will report.
    // That clan is the only clue to whether the request was carried out.
    const auto lose = [&](Request request, std::optional<ClanState> clanAfterwards) {
        Client().SendRequest(std::move(request));
        server->Account->ClanState = std::move(clanAfterwards);
        server->HangUp(EntryPointPort);
        game.RunFor(3);
    };
    lose(Request(Normal::LeaveClan), {});
    lose(CreateClanRequest(), {});
    lose(CreateClanRequest(), ClanState{"c2", "Den"});
    // Three requests give two messages. Leaving is silent because the player has no clan
    // afterwards, as wanted. The first creation left no clan, so it counts as unanswered, and the
    // second finds c2 and is welcomed.
    EXPECT_THAT(said, ElementsAre("SOCIAL/NO_ANSWER", "CLANS/FLOATING_WELCOME"));
}

TEST_F(InAClan, NewEventsChangeTheMembersButFetchedOnesDoNot) {
    using enum ClanEventType;
    // This event is fetched, so ben stays in the list. It also makes the id known, which is why
    // the same event changes nothing when it is pushed in the first step.
    Exchange(GetClanEventsRequest(), GetClanEventsResponse{{{{"00000001", Leave, {"ben"}}}}});
    const std::pair<ClanEvent, const char*> steps[] = {
        {{"00000001", Leave, {"ben"}}, "ben:0 cy:0 me:0 of 3"},
        {{"00000002", Promote, {me, "", "2"}}, "ben:0 cy:0 me:2 of 3"},
        {{"00000003", Promote, {"cy", "", "high"}}, "ben:0 cy:0 me:2 of 3"},
        {{"00000004", Kick, {"ben"}}, "ben:0 cy:0 me:2 of 3"},
        {{"00000005", Kick, {"ben", "cy"}}, "ben:0 me:2 of 2"},
        {{"no date at all", Join}, "ben:0 me:2 of 3"},
        {{"00000007", Leave, {"ben"}}, "me:2 of 2"},
    };
    for (const auto& [event, members] : steps) {
        Tell({event});
        EXPECT_EQ(Members(), members) << event.MessageId;
    }
    EXPECT_EQ(clan.ClanRank, ClanRank::Officer);
    // One of the two requests belongs to the join in the constructor.
    EXPECT_EQ(server->Count(Normal::GetClanMembers), 2);

    // The first event already removes the player and empties the clan. The second must not replace
    // the message, which still names Burrow and Ben.
    Tell({{"00000009", Kick, {"ben", me, "Ben"}}, {"0000000a", Kick, {"ben", me, "Cy"}}});
    EXPECT_FALSE(clan.IsInClan());
    EXPECT_TRUE(clan.Events.empty());
    EXPECT_EQ(clan.KickedMessage->ClanState.Name + clan.KickedMessage->Player.Username, "BurrowBen");
}

TEST_F(InAClan, ChatIsSortedAndCountedOnce) {
    const ClanChat old{"10000000", me}, fresh{"70000000", "ben"}, between{"60000000", "cy"};
    Exchange(GetClanChatRequest(), GetClanChatResponse{{fresh, old}});
    // The player's own message does not count as unseen, so only the one from ben does. In the
    // next push it comes again and is neither counted nor stored twice, and "between" is sorted
    // into the middle by its id.
    EXPECT_EQ(clan.GetUnseenChatCount(), 1);
    server->Push(Normal::GetClanChat, GetClanChatResponse{{fresh, between}});
    EXPECT_EQ(clan.GetUnseenChatCount(), 2);
    ASSERT_EQ(clan.Chat.size(), 3u);
    EXPECT_TRUE(clan.Chat[0].IsLocalPlayer);
    EXPECT_EQ(clan.Chat[1].PlayerId, "cy");

    Exchange(Request(Normal::LeaveClan), 0);
    // Chat that arrives after leaving belongs to no clan of the player and is dropped.
    Exchange(GetClanChatRequest(), GetClanChatResponse{{old}});
    EXPECT_TRUE(clan.Chat.empty());
}

}  // namespace

}  // namespace Vantrell::Game
