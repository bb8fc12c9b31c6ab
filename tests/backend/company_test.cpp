/*
 * Plays through what players do with each other: friends, clans, referrals, reports, leaderboards
 * and the seasons that end for all of them. Ann and Ben send requests over the wire and compare
 * the returned code, the answer or the news that the server pushed, while server->Edit sets up
 * accounts that would take long to earn. Time is skipped by days, so the steps of a test depend on
 * their order and on the noon at which the world starts. The numbers compared with Code are the
 * server's error codes, with 0 for success.
 */
#include "backend/backend_test.h"
#include "model/messages/account.h"
#include "model/messages/clans.h"
#include "model/messages/friends.h"
#include "model/messages/leaderboards.h"
#include "model/messages/profiles.h"
#include "model/messages/rewards.h"
#include "standin/backend/life/seasons.h"

namespace Vantrell::Game::Backend {

namespace {

class Company : public BackendTest {
protected:
    // Writes the claimed step straight into the account, without the level that claiming it would
    // take.
    void UnlockClans(const WirePlayer& player) {
        server->Edit(player.PlayerId, [](Player& account) { account.ClaimedRoadSteps.push_back("clans"); });
    }
    // Provides both things that founding needs, the road step and the coins, and returns the new
    // clan's id. Without the step the code is 86, and without the coins 115, as the ranks test
    // shows.
    std::string Found(WirePlayer& founder, const std::string& name) {
        UnlockClans(founder);
        Give(founder, {{Items::Coins, 1000}});
        return founder.Ask<CreateClanResponse>(CreateClanRequest{name, {}, true, 0, {ClanTags::STYLISH}}).ClanId;
    }

    WirePlayer ann = Register("Ann"), ben = Register("Ben");
};

TEST_F(Company, FriendsFindEachOtherAndSeeWhoIsThere) {
    // The search ignores case in the name but also takes the code that goes with it, so it finds
    // one Ben.
    const auto found = ann.Ask<PlayerSearchResponse>(PlayerSearchRequest{"bEN", ben.Login.UsernameCode}).Matches;
    ASSERT_THAT(found, SizeIs(1));
    // Refused are accepting what nobody asked for (38), befriending oneself (35) and an unknown id
    // (37).
    EXPECT_EQ(ann.Code(AcceptFriendInviteRequest{ben.PlayerId}), 38);
    EXPECT_EQ(ann.Code(FriendRequest{ann.PlayerId}), 35);
    EXPECT_EQ(ann.Code(FriendRequest{"nobody"}), 37);
    // Asking again succeeds but changes nothing: Ben hears of one request, not three.
    for (int times = 0; times < 3; ++times) EXPECT_EQ(ann.Code(FriendRequest{found[0].PlayerId}), 0);
    const auto requests = ben.News<GotFriendRequestResponse>();
    ASSERT_THAT(requests, SizeIs(1));
    EXPECT_EQ(requests[0].FriendRequest->Username, "Ann");
    // Turning a request down tells the one who asked, with the same message as the end of a
    // friendship.
    ben.Code(RemoveFriendInviteRequest{ann.PlayerId});
    EXPECT_THAT(ann.News<GotFriendDeletedResponse>(), SizeIs(1));
    ann.Code(FriendRequest{ben.PlayerId});
    EXPECT_EQ(ben.Code(AcceptFriendInviteRequest{ann.PlayerId}), 0);
    for (WirePlayer* player : {&ann, &ben}) EXPECT_THAT(player->News<GotFriendAcceptedResponse>(), SizeIs(1));
    EXPECT_EQ(ann.Code(FriendRequest{ben.PlayerId}), 36);
    // The board of friends includes the player who asks for it, hence two.
    EXPECT_THAT(ann.Ask<LeaderboardPlayerResponse>(GetFriendsLeaderboardRequest()).PlayerList, SizeIs(2));

    const std::string clan = Found(ben, "Night Owls");
    Give(ben, {{Items::NameChange, 1}});
    ben.Code(ChangeUsernameRequest{"Benno"});
    // Changes to a friend's name or clan come as a further accepted message with the whole friend
    // in it. Several may have arrived, and the last has the newest state.
    const Friend renamed = ann.News<GotFriendAcceptedResponse>().back().NewFriend.value();
    EXPECT_EQ(renamed.Username, "Benno");
    EXPECT_EQ(renamed.UsernameCode, ben.Login.UsernameCode);
    EXPECT_EQ(renamed.ClanState.value().Id, clan);

    const auto bensState = [&] { return ann.News<SetPlayerStateResponse>().back().FriendStateChange->State; };
    ben.Code(SetPlayerStateRequest{PlayerOnlineState::Shop});
    EXPECT_EQ(bensState(), PlayerOnlineState::Shop);
    // Ben's connection just drops, without a goodbye, and his friends still have to see him go
    // offline.
    ben.Line.reset();
    EXPECT_EQ(bensState(), PlayerOnlineState::Offline);
}

TEST_F(Company, AClanGoesByItsRanks) {
    EXPECT_EQ(ann.Code(CreateClanRequest{"Night Owls"}), 86);  // before the road unlocks clans
    UnlockClans(ann);
    // With the road step but no coins, the refusal is another one.
    EXPECT_EQ(ann.Code(CreateClanRequest{"Night Owls"}), 115);
    const std::string clan = Found(ann, "Night Owls");
    // Ben can pay, so the refusals of his clans below are due to their names.
    Give(ben, {{Items::Coins, 1000}});
    EXPECT_EQ(ben.Code(JoinOpenClanRequest{clan}), 107);
    UnlockClans(ben);
    const auto rank = [](const WirePlayer& of, ClanRank to) { return ChangeClanRankRequest{of.PlayerId, to}; };
    // The steps share one world and run from top to bottom, so a new one in between changes what
    // the later ones meet. Ann can't leave a clan that she leads while Ben is in it (90), and can
    // raise him by one rank at a time: straight to Leader is 110, but Recruiter, Officer, CoLeader
    // and Leader in turn are 0. Then he leads, may throw her out, and the clan ends when he leaves
    // as the last (101).
    const struct {
        WirePlayer& who;
        Request request;
        int code;
    } steps[] = {{ben, CreateClanRequest{"night owls"}, 84},
                 {ben, CreateClanRequest{"Admin Team"}, 87},
                 {ben, CreateClanRequest{"<b>Owls"}, 86},
                 {ben, AcceptClanRequest{{clan, ann.PlayerId}}, 97},
                 {ben, JoinOpenClanRequest{Resident("Mistral").ClanId}, 107},
                 {ben, JoinOpenClanRequest{clan}, 0},
                 {ben, SetClanMotdRequest{"Mine"}, 118},
                 {ben, EditClanRequest(), 104},
                 {ben, InviteToClanRequest{Resident("Puddle").Id}, 96},
                 {ben, KickPlayerFromClanRequest{ann.PlayerId}, 124},
                 {ann, Request(Normal::LeaveClan), 90},
                 {ann, rank(ben, ClanRank::Leader), 110},
                 {ann, rank(ben, ClanRank::Recruiter), 0},
                 {ann, rank(ben, ClanRank::Officer), 0},
                 {ann, rank(ben, ClanRank::CoLeader), 0},
                 {ann, rank(ben, ClanRank::Leader), 0},
                 {ann, rank(ben, ClanRank::CoLeader), 110},
                 {ben, KickPlayerFromClanRequest{ann.PlayerId}, 0},
                 {ann, SendClanChatRequest{"Hey!"}, 100},
                 {ben, Request(Normal::LeaveClan), 0},
                 {ann, GetClanDetailsRequest{clan}, 101}};
    // The position in the table is printed, since many steps expect the same code.
    for (const auto& step : steps) EXPECT_EQ(step.who.Code(step.request), step.code) << &step - steps;
    EXPECT_EQ(ann.News<GetClanEventsResponse>().back().Events->at(0).Type, ClanEventType::Kick);
    // The kick is told again at the next login, with the name of who did it.
    ann.LogIn();
    EXPECT_EQ(ann.Login.KickedMessage.value().Player.Username, "Ben");
}

TEST_F(Company, ResidentsAcceptAndAnswer) {
    const std::string resident = Resident("Wobble").Id;
    Found(ann, "Night Owls");
    ann.Code(FriendRequest{resident});
    ann.Code(InviteToClanRequest{resident});
    // Residents answer after a short wait, not at once, so the server has to run before the
    // friendship is there.
    server->RunFor(2.1);
    EXPECT_FALSE(ann.News<GotFriendAcceptedResponse>().empty());
    // Sets the language from whose lines the resident's answer must come.
    ann.Code(SetLanguageRequest{"German"});
    // The tag and the two invisible marks that turn the direction of text have to be dropped,
    // which leaves "Hello".
    ann.Code(SendClanChatRequest{"<size=99>He\u202Ello\u2067"});
    server->RunFor(10);
    const auto chat = ann.Ask<GetClanChatResponse>(GetClanChatRequest()).Chat;
    ASSERT_THAT(chat, SizeIs(2));
    EXPECT_EQ(chat[0].Text, "Hello");
    EXPECT_EQ(chat[1].PlayerId, resident);
    EXPECT_THAT(WorldRules::Load().Residents.ChatLines.at("German"), testing::Contains(chat[1].Text));

    EXPECT_THAT(ben.Ask<GetOpenClansResponse>(GetOpenClansRequest()).OpenClans, SizeIs(6));
    // Ben takes the regular way: a level high enough, then the claim. After that a clan of
    // residents invites him by itself.
    ben.Code(SetAccountLevelRequest{ben.AsTester(), 11});
    ben.Code(ClaimRunnersRoadRewardRequest{"clans"});
    server->RunFor(2.1);
    EXPECT_EQ(ben.Code(AcceptClanRequest{ClanInvite::For(*ben.News<GotInviteToClanResponse>().at(0).InviteDetails)}),
              0);
}

TEST_F(Company, AnInvitationPaysBothOnceTheGuestHasStayed) {
    // A guest names one host, once, and the host can't name the guest in return.
    EXPECT_EQ(ben.Code(AddReferralFriendRequest{ann.PlayerId}), 0);
    EXPECT_NE(ben.Code(AddReferralFriendRequest{ann.PlayerId}), 0);
    EXPECT_NE(ann.Code(AddReferralFriendRequest{ben.PlayerId}), 0);
    // Nothing counts as completed yet; that takes the level which Ben gets in the next step.
    EXPECT_EQ(ann.Ask<GetReferralStatusResponse>(GetReferralStatusRequest()).InvitedCompleted, 0);
    ben.Code(SetAccountLevelRequest{ben.AsTester(), 5});
    for (WirePlayer* player : {&ann, &ben, &ann, &ben}) player->LogIn();
    EXPECT_THAT(ben.Login.DirectMessages, SizeIs(2));
    // The same claim is sent twice. The first pays 300 coins and the second is refused with 141,
    // so a message pays once.
    const ClaimDirectMessageRewardRequest claim{ann.Login.DirectMessages.at(0).Id};
    EXPECT_EQ(ann.Ask<ClaimDirectMessageResponse>(claim).Reward.at(Items::Coins), 300);
    EXPECT_EQ(ann.Code(claim), 141);
}

TEST_F(Company, NobodyFillsAnothersListOfFriendsOrRequests) {
    const int most = server->World().Settings.Rules.MaxFriends;
    std::vector<std::string> strangers;
    // Runs one time more than the list has room for, since it counts from 0 up to and including
    // the limit.
    for (int number = 0; number <= most; ++number) {
        WirePlayer stranger = Register("Eve");
        // A host takes ten guests a day, numbers 0 to 9; the rest are refused, though their friend
        // requests still go through.
        EXPECT_EQ(stranger.Code(AddReferralFriendRequest{ann.PlayerId}) == 0, number < 10) << number;
        EXPECT_EQ(stranger.Code(FriendRequest{ben.PlayerId}), 0) << number;
        strangers.push_back(stranger.PlayerId);
    }
    ann.Code(FriendRequest{ben.PlayerId});
    // With Ann there were two requests more than fit. The newest stay, and Ben is told about the
    // two oldest that made room.
    EXPECT_EQ(AccountOf(ben).FriendRequests.back(), ann.PlayerId);
    EXPECT_THAT(AccountOf(ben).FriendRequests, SizeIs(most));
    EXPECT_THAT(ben.News<GotFriendDeletedResponse>(), SizeIs(2)) << "the first two strangers";
    // The limit on guests is counted by day, so the next one is welcome again.
    SkipDays(1);
    EXPECT_EQ(Register("Fay").Code(AddReferralFriendRequest{ann.PlayerId}), 0);
}

TEST_F(Company, ReportsAreFiveADay) {
    const auto report = ReportRequest::CreatePlayerReport(ben.PlayerId, {ReportReasons::Scamming});
    // The sixth report of the day has to fail, and a day later all five are there again.
    for (int number = 1; number <= 6; ++number) EXPECT_EQ(ann.Code(report) == 0, number <= 5);
    SkipDays(1);
    const auto left = ann.Ask<RequestRemainingReportsResponse>(Request(Normal::GetRemainingReports));
    EXPECT_EQ(left.CurrentReportStatus->RemainingReports, 5);
}

TEST_F(Company, SeasonsGoOnAfterAClockThatWasAhead) {
    // The account now carries dates more than a year ahead of the clock that follows.
    SkipDays(400);
    ann.LogIn();
    EXPECT_EQ(ann.Code(ChangeUsernameRequest{"Annie"}), 0);
    SkipDays(-400);
    ann.LogIn();
    // The wait for a new name may be a day at most, not the 400 days until the recorded rename.
    EXPECT_LE(ann.Ask<GetRenameCooldownTimeLeftResponse>(GetRenameCooldownTimeLeftRequest()).SecondsLeft, 86'400);
    // Takes the news that has piled up so far, so that the count below covers the next 28 days
    // alone.
    ann.News<ElitesCycleRolloverNotification>();
    server->Edit(ann.PlayerId, [](Player& account) { account.Animals.at(1000).trophies = 9000; });
    SkipDays(28);
    // Four weekly cycles end within the one jump, and each is announced.
    EXPECT_THAT(ann.News<ElitesCycleRolloverNotification>(), SizeIs(4));
    ann.LogIn();
    EXPECT_THAT(ann.News<ClampAnimalProgressionResponse>(), SizeIs(1));
}

TEST_F(Company, NoSeasonEndsTwiceAfterAClockThatWasBehind) {
    ann.LogIn();
    server->Edit(ann.PlayerId, [](Player& account) {
        account.Elites = {3, 5, 1000};
        account.Animals.at(1000).trophies = 2389;
    });
    // Back by 40 days and forward again to where it began. Neither the jump nor the return may
    // count as the end of a season, so trophies and points stay.
    for (const int days : {-40, 40}) {
        SkipDays(days);
        ann.LogIn();
        EXPECT_EQ(ann.Login.Animals[0].trophies, 2389);
        EXPECT_EQ(ann.Login.ElitesPlayerCycleState->ElitesPoints, 1000);
    }
}

TEST_F(Company, CyclesEndWithTheirRewards) {
    server->Edit(ann.PlayerId, [](Player& account) {
        account.Elites = {3, 5, 1000};
        account.Animals.at(1000).trophies = 9000;
        // Ann owns this effect already, so her prize will pay coins in its place.
        account.Inventory[34006] = 1;
    });
    EXPECT_EQ(ann.Ask<GetElitesHUBPlayersResponse>(GetElitesHUBPlayersRequest()).ElitesHUBPlayers.at(1).rowId,
              ann.PlayerId);
    // Ben has no points and so no place on the board, which is shown as rank -1.
    EXPECT_EQ(ben.Ask<LeaderboardPlayerResponse>(GetGlobalElitesLeaderboardRequest()).Highlight->rank, -1);
    // Read before the clock moves, since the prize has to name the cycle that it was won in.
    const int season = Economy::ElitesCycle().ElitesCycleNumber;
    SkipDays(7);
    EXPECT_THAT(ann.News<ElitesCycleRolloverNotification>(), SizeIs(1));
    ann.LogIn();
    EXPECT_EQ(ann.Login.ElitesReigningChampion, "Ann");
    // With the 7 days before, this makes 28, which ends the trophy season as well.
    SkipDays(21);
    EXPECT_EQ(
        ann.Ask<LeaderboardPlayerResponse>(GetGlobalLeaderboardRequest{LeaderboardTime::Previous}).Highlight->rank, 1);

    ann.LogIn();
    // Of 9000 trophies 8400 are taken, which leaves the 600 checked below.
    EXPECT_EQ(ann.News<ClampAnimalProgressionResponse>().at(0).ResetTrophiesAnimals.at(1000), 8400);
    EXPECT_EQ(ann.Login.Animals[0].trophies, 600);
    EXPECT_EQ(ann.Login.battlePassProgress->at(0).progression->GetTotalProgress(), 300);
    EXPECT_EQ(ann.Login.ElitesPlayerCycleState->CurrentElitesTickets, 0);
    const DirectMessage& prize = ann.Login.DirectMessages.at(0);
    EXPECT_EQ(prize.Reward.at(Items::Gems), 60) << "the first of all";
    EXPECT_EQ(prize.Reward.at(Items::Coins), 1800) << "for the effect that she has bought";
    EXPECT_EQ(ReadJson<ElitesRewardActionData>(prize.Action->ActionData.json, "prize").Season, season);
    // The reset is repeated at each login until the client confirms its cycle; only then does the
    // message stop.
    ann.LogIn();
    const auto resets = ann.News<ClampAnimalProgressionResponse>();
    ASSERT_THAT(resets, SizeIs(1)) << "until she says that she knows";
    ann.Code(KnowsRankingResetRequest{resets[0].Cycle});
    ann.LogIn();
    EXPECT_THAT(ann.News<ClampAnimalProgressionResponse>(), IsEmpty());
}

TEST_F(Company, AProfileHasNoAnimalThatWasOnLoan) {
    // The animal and its trophies are in the account, but only the one that Ben owns may show in
    // his profile.
    server->Edit(ben.PlayerId, [](Player& account) {
        account.AddAnimalState(1005);
        account.Animals.at(1005).trophies = 40;
    });
    EXPECT_THAT(ann.Ask<GetPlayerProfileResponse>(GetPlayerProfileRequest{ben.PlayerId}).Animals, SizeIs(1));
}

TEST_F(Company, ResidentsOfOneLevelBelongToDifferentClans) {
    std::vector<const Player*> residents;
    for (const auto& [id, player] : server->World().Players.All()) {
        if (player.IsResident) residents.push_back(&player);
    }
    // Neighbours in this order are the residents that a player of some level meets.
    std::ranges::stable_sort(residents, {}, [](const Player* one) { return one->Animal().trophies; });
    constexpr ptrdiff_t rivalsOfOnePlayer = 9;
    // Slides a window of nine over the sorted residents and stops when fewer are left: 20
    // residents would give 12 windows.
    for (auto first = residents.begin(); residents.end() - first >= rivalsOfOnePlayer; ++first) {
        std::map<std::string, int> clans;
        for (const Player* one : std::span(first, rivalsOfOnePlayer)) {
            // Residents without a clan take a place in the window but count for no clan.
            if (one->ClanId.empty()) continue;
            EXPECT_LE(++clans[one->ClanId], 3) << "around " << one->Name;
        }
        EXPECT_GE(clans.size(), 2) << "around " << (*first)->Name;
    }
    EXPECT_THAT(server->World().Clans.All(), SizeIs(WorldRules::Load().Residents.Clans.size()));
}

TEST_F(Company, ResidentsRaceWhileNobodyPlays) {
    SkipDays(100);  // to the middle of a week
    const auto points = [&] {
        std::vector<int> all;
        for (const auto& [id, rating] : CurrentBoard(server->World(), BoardKind::ElitesPoints)) all.push_back(rating);
        return all;
    };
    const auto trophies = [&] { return CurrentBoard(server->World(), BoardKind::Trophies).begin()->second; };
    while (Economy::ElitesCycle().NumberOfWindowsClosed != 0) SkipDays(1);
    // The loop has stopped at the start of a cycle, so these are the points of its first day.
    const std::vector<int> first = points();
    SkipDays(6);
    const std::vector<int> last = points();
    const auto& prizes = Config::Awards().GameModes.ElitesConfig.GetRewardConfigs(ElitesLeagueType::Division);
    EXPECT_GT(std::ssize(last), prizes.back().PositionRange.Min) << "each prize is raced for";
    EXPECT_GT(last.front(), 4 * first.front());
    EXPECT_GT(last.front(), 100) << "nobody wins the world with a race or two";
    EXPECT_GT(last.back(), 12) << "and who races once stands behind all of them";
    // The days skipped so far were whole ones, so it is noon; 0.51 days lead to about a quarter
    // past midnight, into the new week. The 0.49 below lead back to noon.
    SkipDays(0.51);
    EXPECT_THAT(points(), IsEmpty()) << "a new week, whose track is still closed";
    SkipDays(0.49);

    while (Economy::Today() % 28 != 0) SkipDays(1);
    // Taken on the day that the 28-day season begins. The 27 days after it stay within the same
    // season.
    const int afterReset = trophies();
    SkipDays(27);
    EXPECT_GT(trophies(), afterReset + 1000) << "what the season took is won back";
}

TEST_F(Company, WhatResidentsWinFromPlayersGoesAgain) {
    const auto lowest = [&] {
        // Pairs one resident's trophies with the last place among the duos, so the test sees both
        // kinds of winnings.
        return std::pair(Resident("Puddle").SumTrophies(),
                         CurrentBoard(server->World(), BoardKind::Medals).back().second);
    };
    const auto first = lowest();
    World& world = server->World();
    world.Transact([&] {
        Player& puddle = world.Players.Edit(Resident("Puddle").Id);
        puddle.SetTrophies(puddle.Animals.at(puddle.SelectedAnimal), 400);
        // Raises all duos alike, so the last place goes up by 600 too and has to come down again
        // within the 14 days.
        for (const auto& [id, duo] : world.Duos.All()) world.Duos.Edit(id).SetMedals(duo.Medals + 600);
    });
    SkipDays(14);
    EXPECT_EQ(lowest(), first);
}

}  // namespace

}  // namespace Vantrell::Game::Backend
