/*
 * Tests friends, clans, party invitations and unseen chat together, since news about one player
 * can touch several of these lists. Each test builds a FreshModel, fills the stored lists from
 * short JSON or by direct calls, and then reads the effects through Storage, events or hooks.
 * BeInAClan is the shared starting point for tests that need a clan: it sets the player's own id,
 * the membership and the member list.
 */
#include <gmock/gmock.h>

#include "model/account/player_account.h"
#include "model/social/clans.h"
#include "model/social/friends_state.h"
#include "model/social/party.h"
#include "model/social/party_state.h"
#include "support/small_economy.h"

namespace Vantrell::Game {

namespace {

using testing::ElementsAre;

void BeInAClan(ClanRank rank, std::string_view members) {
    Storage::Account->SetPlayerId("me");
    // The member list is replaced only after joining, so it holds exactly what the test passes in.
    Storage::Clan->JoinClan({"clan", "Paws", {}}, rank);
    Storage::Clan->ClanMembers.ClearWith(ReadJson<std::vector<std::shared_ptr<ClanMember>>>(members, "test"));
}

TEST(Friends, NewsOfWhoIsOnlineReachFriendsClanAndInvitations) {
    using enum PlayerOnlineState;
    FreshModel model;
    BeInAClan(ClanRank::Member, R"([{"p": "me"}, {"p": "both"}])");
    FriendsState& friends = *Storage::Friends;
    friends.Friends.ClearWith(ReadJson<FriendList>(R"([{"p": "both", "l": 77}, {"p": "friend"}])", "test"));
    // All three have sent an invitation, so the test can see whose is withdrawn when the news
    // arrives.
    for (const char* id : {"both", "friend", "stranger"}) Storage::Party->AddInvite({id, "", "", "", {}});
    int changes = 0;
    std::vector<std::string> members;
    friends.Friends.OnChangedEvent.Add([&] { ++changes; });
    const auto followed = Clans::OnOnlineStateChanged.Subscribe([&](std::string id, auto) { members.push_back(id); });

    friends.FriendStateChanges = {{"both", Playing, {}, {}}, {"friend", Online, {}, {}}, {"stranger", Offline, {}, {}}};
    friends.ApplyStateChanges();
    // The first call uses up the waiting news, so the second finds none and raises no further
    // event.
    friends.ApplyStateChanges();

    // Two friends changed, but the list reports them in a single event.
    EXPECT_EQ(changes, 1);
    EXPECT_THAT(members, ElementsAre("both"));
    EXPECT_EQ(friends.GetFriendsOnlineCount(), 2);
    // The stored 77 is cleared because the friend is online now.
    EXPECT_EQ(friends.GetFriendById("both")->LastOnline, 0);
    EXPECT_EQ(Storage::Clan->GetClanMember("both")->State, Playing);
    // No news mentions the player, whose own entry is online all the same.
    EXPECT_EQ(Storage::Clan->GetClanMember("me")->State, Online);
    // Someone who is playing loses the invitation; those of the online friend and the offline
    // stranger stay.
    EXPECT_FALSE(Storage::Party->HasInviteFrom("both"));
    EXPECT_EQ(Storage::Party->Invites.Count(), 2);
}

TEST(Friends, ARequestIsKnownButNoFriend) {
    FreshModel model;
    BeInAClan(ClanRank::Member, "[]");
    FriendsState& friends = *Storage::Friends;
    // The repeated id and the null must both be skipped, which leaves one request.
    for (const auto& request : ReadJson<FriendList>(R"([{"p": "a"}, {"p": "a"}, null])", "test"))
        FriendsState::AddToListUnique(friends.FriendRequests, request);
    EXPECT_EQ(friends.AllFriends().size(), 1u);
    EXPECT_FALSE(friends.GetFriendById("a")->IsFriend());
    // The player's own id finds an entry too, carrying the clan, although no list contains it.
    EXPECT_EQ(friends.GetFriendById("me")->ClanState->Name, "Paws");
    // The id belongs to the very entry being removed, so the removal must not go on reading it
    // once that entry is gone.
    friends.RemoveFriendFromAllLists(friends.FriendRequests[0]->PlayerId);
    EXPECT_TRUE(Clans::IsNotMeOrFriend("a"));
}

TEST(Friends, FavouritesComeFirstThenWhoWasHereLast) {
    FriendList friends = ReadJson<FriendList>(R"([{"n": "Bee", "t": 2}, {"n": "away", "l": 5}, {"n": "Bee", "t": 1},
        {"n": "ant"}, {"n": "here", "l": 9}, {"n": "<b>dear</b>", "m": true, "l": 99}])",
                                              "test");
    // This state puts "here" ahead of the others who are no favourites, although its "l" is 9.
    friends[4]->State = PlayerOnlineState::Shop;
    // After the favourite and "here" come those with an "l" of 0, then "away" with 5. Equal ones
    // go by name regardless of case, as "ant" precedes "Bee", and then by the number after the
    // sign. Markup in a name is removed.
    EXPECT_EQ(Utils::Extensions::ToSv(Friend::SortWithoutConsideringState(friends), " "),
              "dear#0 here#0 ant#0 Bee#1 Bee#2 away#0");

    friends[0]->SetNowIsSupporter();
    // The status lasts 259200 seconds, three days. A negative time passed does not lengthen it,
    // 259200 - 100.5 is cut to 259099, and it ends at 0.
    const std::pair<float, int64_t> cases[] = {{-5, 259200}, {100.5, 259099}, {300000, 0}};
    for (const auto& [passed, left] : cases) EXPECT_EQ(friends[0]->GetSupporterSecondsLeft(passed), left);
}

TEST(Clans, ARankDecidesWhomOneMayPromoteDemoteAndKick) {
    FreshModel model;
    // Builds one string for ranks 0 to 4, with P, D and K for the rights over each and a comma
    // after each rank, so a row can be compared whole.
    const auto allowed = [] {
        std::string rights;
        for (int rank = 0; rank <= 4; ++rank) {
            const auto other = static_cast<ClanRank>(rank);
            rights += std::string(Storage::Clan->CanPromote(other) ? "P" : "") +
                      (Storage::Clan->CanDemote(other) ? "D" : "") + (Storage::Clan->CanKick(other) ? "K" : "") + ",";
        }
        return rights;
    };
    // Rights reach only ranks below one's own, and the lowest rank cannot be demoted. An officer
    // may not promote rank 1 to his own level; only the leader may raise someone to his. With two
    // members of rank 3 already there, the leader loses the P for rank 2 but keeps it for rank 3.
    const struct {
        ClanRank rank;
        std::string members, rights;
    } cases[] = {{ClanRank::Recruiter, "[]", ",,,,,"},
                 {ClanRank::Officer, "[]", "PK,DK,,,,"},
                 {ClanRank::CoLeader, "[]", "PK,PDK,DK,,,"},
                 {ClanRank::Leader, R"([{"cr": 3}])", "PK,PDK,PDK,PDK,,"},
                 {ClanRank::Leader, R"([{"cr": 3}, {"cr": 3}])", "PK,PDK,DK,PDK,,"}};
    for (const auto& [rank, members, rights] : cases) {
        BeInAClan(rank, members);
        EXPECT_EQ(allowed(), rights);
        // Even a recruiter, who has no rights over members, may invite while there is room.
        EXPECT_TRUE(Storage::Clan->CanInviteToClan());
    }
    while (Storage::Clan->ClanMembers.Count() < 50) Storage::Clan->ClanMembers.Add(std::make_shared<ClanMember>());
    // Fifty members fill the clan, so not even its leader may invite.
    EXPECT_FALSE(Storage::Clan->CanInviteToClan());
    Storage::Clan->State.reset();
    EXPECT_EQ(allowed(), ",,,,,");
}

TEST(Clans, WhoLeavesKeepsNothingOfIt) {
    FreshModel model;
    Clans& clan = *Storage::Clan;
    clan.ClanInvites.ClearWith(
        ReadJson<std::vector<ClanInviteDetails>>(R"([{"c": {"_id": "clan"}}, {"c": {"_id": "x"}}])", ""));
    BeInAClan(ClanRank::Officer, R"([{"p": "me"}])");
    // Joining uses up the invitation from that same clan; the one from "x" stays.
    EXPECT_EQ(clan.ClanInvites.Count(), 1);
    clan.Chat.Set({ClanChat()});
    clan.SetUnseenChat(4);
    clan.IncrementUnseenMessages();
    model.Hooks.InClanChat = [] { return true; };
    // With the chat open, a new message counts as seen, so the total stays at 4 + 1 = 5.
    clan.IncrementUnseenMessages();
    Party::Player card;
    card.set_playerid("me");
    card.set_clanname("<i>Paws");
    Party party("", "", {card}, Qelm::GameMode::QuickPlay);
    // The party removes the markup when it takes in the player.
    EXPECT_EQ(party.Players[0].clanname(), "Paws");
    model.Hooks.CurrentParty = [&] { return &party; };
    // Leaving has to tell the lobby as well; the card sent is kept here so its clan name can be
    // checked.
    model.Hooks.SendLobbyState = [&](const Party::Player& sent) { card = sent; };

    EXPECT_EQ(clan.GetUnseenChatCount(), 5);

    clan.LeaveClan();
    EXPECT_FALSE(clan.IsInClan() || clan.Chat.IsSet || clan.GetClanMember("me"));
    EXPECT_EQ(card.clanname(), "");
    // The restart shows that the unseen count is gone from what is saved, not just from memory.
    model.Restart();
    EXPECT_EQ(Storage::Clan->GetUnseenChatCount(), 0);
}

TEST(Clans, ARandomEmblemHasOnlyPartsThatExist) {
    struct Highest : Chance {
        // Always picks the last option, so an index past the end would show at once.
        int Next(int count) override { return count - 1; }
    } highest;
    const Use<Chance> use(highest);
    FreshModel model;
    // Part n has 2n options, so its highest index is 2n - 1: 1, 3 and 5 for parts 1 to 3, and 7
    // for part 4. Part 0 has none and must give 0, not -1.
    model.Hooks.CountEmblemOptions = [](EmblemPart part) { return 2 * static_cast<int>(part); };
    EXPECT_THAT(Clans::GetRandomEmblem().ToList(), ElementsAre(0, 7, 1, 7, 3, 7, 5, 7));
}

TEST(PartyInvitations, LastAMinute) {
    FreshModel model;
    PartyState& party = *Storage::Party;
    model.Hooks.TryJoinPartyAtOnce = [](const PartyInvite& invite) { return invite.PlayerId == "awaited"; };
    party.AddInvite({"awaited", "", "", "", {}});
    party.AddInvite({"a", "<s>Pip", "", "", {}});
    // "awaited" was joined at once through the hook and never stored, so the first invitation is
    // that of "a".
    EXPECT_EQ(party.GetInvite(0).InviterUsername, "Pip");
    EXPECT_TRUE(party.AddPendingSentInviteTo("b"));
    // A second invitation to the same player is refused while one is pending, and so is an empty
    // id.
    EXPECT_FALSE(party.AddPendingSentInviteTo("b") || party.AddPendingSentInviteTo(""));
    // The steps add up: after 59 seconds everything is still there, after 60 it has run out.
    for (const int seconds : {59, 1}) {
        model.Clock.Advance(TimeSpan::FromSeconds(seconds));
        party.RemoveTimedOutSentInvites();
        party.RemoveTimedOutPendingSentInvites();
        EXPECT_EQ(party.HasInviteFrom("a"), seconds == 59);
        EXPECT_EQ(party.HasPendingInvite("b"), seconds == 59);
    }
}

TEST(Chat, IsUnseenOnlyForWhoWantsIt) {
    FreshModel model;
    Storage::Clan->SetUnseenChat(3);
    Storage::Party->Chat.Add({});
    Storage::Party->MarkChatAsRead();
    // Added after the chat was marked as read, so only these two are unseen.
    Storage::Party->Chat.AddRange({{}, {}});
    for (const bool isOut : {false, true}) {
        Storage::Account->SetAccountSetting(AccountSetting::ChatOptOut, isOut);
        // Opting out hides the counts of both chats.
        EXPECT_EQ(Storage::Party->GetUnseenChatCount(), isOut ? 0 : 2);
        EXPECT_EQ(Storage::Clan->GetUnseenChatCount(), isOut ? 0 : 3);
    }
}

}  // namespace

}  // namespace Vantrell::Game
