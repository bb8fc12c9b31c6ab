/*
 * Drives a server through simulated connections to check how accounts are registered, signed in
 * to, recovered, linked, renamed and deleted, and what a server with a data folder keeps through
 * restarts, full disks and damaged rows. Register yields a connected player whose typed requests
 * go out through Ask, Code or Exchange, while SkipDays and RunFor move time on. The later tests
 * use a fixture that puts the server on a temporary folder. Steps within a test build on each
 * other: many expectations depend on the accounts, codes and elapsed time left by the lines before
 * them.
 */
#include "backend/backend_test.h"
#include "foundation/whole_file.h"
#include "model/messages/account.h"
#include "model/messages/friends.h"
#include "model/messages/matchmaking.h"
#include "model/messages/purchases.h"
#include "model/store/store_configuration.h"
#include "support/full_disk.h"
#include "support/temporary_folder.h"

namespace Vantrell::Game::Backend {

namespace {

using SigningIn = BackendTest;

TEST_F(SigningIn, ANewPlayerHasWhatEverybodyHasAndIsWelcomed) {
    const AuthenticationResponse login = Register("Ann").Login;
    EXPECT_EQ(login.Username, "Ann");
    for (const int id : {1000, 34000, Items::NameChange}) EXPECT_EQ(login.Inventory.at(id), 1) << id;
    // The amount is taken from the store's own price, not written as a number, so a change of that
    // price moves the expectation with it.
    EXPECT_EQ(login.Inventory.at(Items::Coins), StoreConfiguration::GetCostToLevelUp(1, Items::Coins));
    EXPECT_FALSE(login.Inventory.contains(7001)) << "it would count as a powerup that the player has collected";
    EXPECT_THAT(login.Animals, SizeIs(3)) << "two are on loan";
    EXPECT_THAT(login.StoreOffers, SizeIs(12));
    EXPECT_THAT(login.CurrentMapPools, SizeIs(4));
    EXPECT_THAT(login.FriendRequests, IsEmpty()) << "strangers wait until the race is known";
    EXPECT_TRUE(login.DirectMessages.at(0).HasUnclaimedReward());
}

TEST_F(SigningIn, NeedsTheAccountsOwnToken) {
    WirePlayer ann = Register("Ann"), ben = Register("Ben");
    const std::string resident = Resident("Puddle").Id;
    // Another player's valid token, an empty token and an unknown id all get the same 43, so the
    // answer doesn't reveal whether an id exists.
    for (const Credentials& guess : {Credentials{ann.PlayerId, ben.AuthToken}, Credentials{ann.PlayerId, ""},
                                     Credentials{resident, ""}, Credentials{"nobody", ann.AuthToken}}) {
        WirePlayer eve(ann.Ports, Turn(), guess);
        EXPECT_EQ(eve.LogIn().ErrorCode, 43);
        EXPECT_EQ(eve.Code(GetStoreOffersRequest()), 43);
        // This request carries credentials of its own, so they have to be refused separately from
        // the connection's failed login.
        EXPECT_EQ(eve.Code(GetSupportCodeRequest{guess}), 43);
    }
    // Ann's credentials are right here; what refuses them is that Ben is already signed in on this
    // connection.
    EXPECT_EQ(ben.Code(AuthenticationRequest{ann.PlayerId, ann.AuthToken}), 43) << "a connection has one player";
    EXPECT_EQ(ann.Code(HeartbeatRequest()), 0);

    WirePlayer again(ann.Ports, Turn(), ann);
    // Turn() only returns something callable; the second parentheses run it, before the older
    // connection's frame is taken below.
    Turn()();
    EXPECT_EQ(RequestMaps::Normal.Parse(ann.Line->TakeFrame().value()).ErrorCode, ErrorCodes::PlayingElsewhere);
    EXPECT_EQ(ann.Code(HeartbeatRequest()), WirePlayer::NoAnswer) << "the older connection is closed";
    EXPECT_EQ(again.Code(Request(Normal::GetOnlineFriends)), 48);
}

TEST_F(SigningIn, WhatADeviceHasMissedIsToldToThatOneAlone) {
    WirePlayer ann = Register("Ann");
    // Logs in again as the given device, listing the sequence numbers it missed, and returns how
    // many answers the server hands back.
    const auto countMissed = [&](const std::string& device, const std::vector<int>& numbers) {
        return ann
            .Ask<AuthenticationResponse>(AuthenticationRequest{.PlayerId = ann.PlayerId,
                                                               .AuthToken = ann.AuthToken,
                                                               .Version = "2.4.2",
                                                               .DeviceId = device,
                                                               .MissedAnswers = numbers})
            .MissedAnswers.size();
    };
    // Makes the phone the device that sends the claim below, so the kept answer belongs to it and
    // not to the tablet.
    countMissed("phone", {});
    const int gift = ann.Exchange(ClaimDirectMessageRewardRequest{ann.Login.DirectMessages.at(0).Id}).SequenceNumber;
    EXPECT_EQ(countMissed("tablet", {gift}), 0u) << "which has numbered another request so";
    EXPECT_EQ(countMissed("phone", {gift}), 1u);
    // Logging in without listing the number ends the phone's claim to it: the counts go 1, 0 and
    // then 0 again for the same number.
    EXPECT_EQ(countMissed("phone", {}), 0u);
    EXPECT_EQ(countMissed("phone", {gift}), 0u);
}

TEST_F(SigningIn, BadBytesEndThatConnectionAlone) {
    WirePlayer ann = Register("Ann");
    const Ports ports = ann.Ports;
    // The explicit length of 5 is needed because these literals start with a zero byte and would
    // otherwise become empty strings. Read as a big-endian length, the first four bytes announce
    // one byte, which is then no complete JSON; \x7F\xFF\xFF\xFF would announce 2,147,483,647.
    const std::pair<int, std::string> cases[] = {
        {ports.Entry, std::string("\0\0\0\1{", 5)},    {ports.Entry, "\x7F\xFF\xFF\xFF"},
        {ports.Party, std::string("\0\0\0\1\xFF", 5)}, {ports.Party, "\1\1\1\1"},
        {ports.Http, "PUT / HTTP/1.1\r\n\r\n"},        {ports.Http, "POST / HTTP/1.1\r\nContent-Length: -1\r\n\r\n"},
        {ports.Http, std::string(70'000, 'x')}};
    for (const auto& [port, bytes] : cases) {
        WireLine line(port, Turn());
        line.Send(bytes);
        server->Update();
        // The line has to be closed after a single update, and without a byte of answer.
        EXPECT_TRUE(line.IsClosed && line.Unread.empty()) << port << ' ' << bytes.substr(0, 20);
    }
    WireLine silent(ports.Entry, Turn());
    server->RunFor(31);
    EXPECT_TRUE(silent.IsClosed);
    // Handed straight to Post, the same broken JSON gets an answer, whereas on a socket it closed
    // the line.
    EXPECT_EQ(server->Server.Post("{"), R"({"m":0,"r":1,"sq":0})");
    EXPECT_EQ(ann.Code(HeartbeatRequest()), 0);
}

TEST_F(SigningIn, TellsOfTheSeasonForTheGameToFetch) {
    WirePlayer ann = Register("Ann");
    // Reads until the server closes the connection, so the result holds the whole response, status
    // line first.
    const auto fetch = [&](const std::string& hash) {
        WireLine line(ann.Ports.Http, Turn());
        line.Send(Format("GET /config/{0}.zip HTTP/1.1\r\nHost: here\r\n\r\n", hash));
        line.Await([&] { return line.IsClosed; });
        return line.Unread;
    };
    const std::string before = ann.Login.ServerConfigHash;
    SkipDays(28);
    const std::string now = ann.LogIn().As<AuthenticationResponse>()->ServerConfigHash;
    EXPECT_NE(now, before);
    // The old hash must still be served after the season changes, since a client that logged in
    // earlier may not have fetched it yet.
    for (const std::string& hash : {before, now}) EXPECT_THAT(fetch(hash), testing::StartsWith("HTTP/1.1 200"));
    for (const char* hash : {"", "../config/x", "other"}) EXPECT_THAT(fetch(hash), testing::StartsWith("HTTP/1.1 404"));
    // Together with the 28 days skipped above, this lands 372 days before the start of the test.
    SkipDays(-400);
    EXPECT_EQ(ann.LogIn().As<AuthenticationResponse>()->ServerConfigHash, "") << "before the first season";
}

TEST_F(SigningIn, ByGameServiceRecoveryCodeOrLink) {
    WirePlayer ann = Register("Ann"), ben = Register("Ben");
    EXPECT_EQ(ben.Code(LoginWithGoogleGamesRequest{"ann's service"}), 18);
    EXPECT_TRUE(ann.Ask<RegisterGameServiceResponse>(RegisterGameServiceRequest{ann, {}, "ann's service"})
                    .SuccessfulRegistration);
    // Registering a service that is already taken doesn't move it to Ben; the answer names the
    // account that holds it.
    EXPECT_EQ(
        ben.Ask<RegisterGameServiceResponse>(RegisterGameServiceRequest{ben, {}, "ann's service"}).ExistingAccountId,
        ann.PlayerId);
    EXPECT_EQ(ben.Ask<LoginWithGoogleGamesResponse>(LoginWithGoogleGamesRequest{"ann's service"}).PlayerId,
              ann.PlayerId);
    EXPECT_EQ(ann.Code(RemovePlayServicesRequest{ann}), 0);
    EXPECT_EQ(ben.Code(LoginWithGoogleGamesRequest{"ann's service"}), 18);

    const std::string support = ann.Ask<GetSupportCodeResponse>(GetSupportCodeRequest{ann})._supportCode;
    EXPECT_NE(ben.Code(AccountRecoveryRequest{""}), 0);
    EXPECT_EQ(
        WirePlayer(ann.Ports, Turn(), ben.Ask<AccountRecoveryResponse>(AccountRecoveryRequest{support})).Login.Username,
        "Ann");

    const auto newCode = [&] { return ann.Ask<StartLinkDeviceResponse>(StartLinkDeviceRequest{ann}).TokenToDisplay; };
    const std::string stale = newCode();
    // A hundredth of a day is 864 seconds, a little over 14 minutes, by which time the code has
    // expired.
    SkipDays(0.01);
    EXPECT_EQ(ben.Code(CompleteLinkDeviceRequest{ben, {}, stale}), 2);
    const std::string code = newCode();
    // The order matters: the two refused attempts must leave the code usable, and the successful
    // one uses it up, so repeating it gives the same 2 as an expired code.
    EXPECT_EQ(ben.Code(CompleteLinkDeviceRequest{{ben.PlayerId, "guess"}, {}, code}), 1);
    EXPECT_EQ(ann.Code(CompleteLinkDeviceRequest{ann, {}, code}), 3);
    EXPECT_EQ(ben.Code(CompleteLinkDeviceRequest{ben, {}, code}), 0);
    EXPECT_EQ(ben.Code(CompleteLinkDeviceRequest{ben, {}, code}), 2);
    const RegisterRequest fromBensDevice{{}, ben.PlayerId};
    // The link holds for one registration: the first from Ben's device returns Ann's account, the
    // next one doesn't.
    EXPECT_EQ(ben.Ask<RegisterResponse>(fromBensDevice).PlayerId, ann.PlayerId);
    EXPECT_NE(ben.Ask<RegisterResponse>(fromBensDevice).PlayerId, ann.PlayerId);
}

TEST_F(SigningIn, ADeletedAccountWaitsThirtyDaysAndLeavesNoTrace) {
    WirePlayer ann = Register("Ann"), ben = Register("Ben");
    // Requests in both directions make the two friends, which gives the deletion something to
    // remove from Ben's list.
    ann.Code(FriendRequest{ben.PlayerId});
    ben.Code(FriendRequest{ann.PlayerId});
    ann.Code(ScheduleDeletionRequest());
    SkipDays(1);
    // One of the thirty days has passed, leaving 29 * 86,400 = 2,505,600 seconds.
    EXPECT_EQ(ann.LogIn().As<ScheduledForDeletionResponse>()->SecondsRemaining, 29 * 86'400);
    EXPECT_EQ(ann.Code(HeartbeatRequest()), 43);
    ann.Code(CancelScheduledDeletionRequest{ann});
    EXPECT_TRUE(ann.LogIn().As<AuthenticationResponse>());

    ann.Code(ScheduleDeletionRequest());
    // Logging in while the deletion is pending must not cancel it; only the explicit request above
    // does.
    ann.LogIn();
    SkipDays(31);
    EXPECT_EQ(ann.LogIn().ErrorCode, 43);
    // Ben needs a fresh login, because the list he got on registering was empty anyway and would
    // prove nothing.
    ben.LogIn();
    EXPECT_THAT(ben.Login.Friends, IsEmpty());
}

TEST_F(SigningIn, WhoHasNeverRacedMakesWayForNewcomers) {
    WirePlayer ann = Register("Ann"), ben = Register("Ben");
    // One game played is what sets Ann apart from the accounts that may be replaced.
    server->Edit(ann.PlayerId, [](Player& account) { account.GamesPlayed[Qelm::GameMode::QuickPlay] = 1; });
    // Adds copies of Ben's account until the world holds the given total, which includes the
    // players already there. Their keys are cleared so that no copy shares Ben's, and each gets a
    // new id, without which the copies would overwrite one another.
    const auto fill = [&](size_t accounts, const std::string& device) {
        server->World().Transact([&] {
            Player filler = AccountOf(ben);
            filler.Keys = {};
            filler.Keys.Device = device;
            filler.LastSeenAt = UnixNow();
            while (server->World().Players.All().size() < accounts) {
                filler.Id = NewObjectId();
                server->World().Players.EditOrAdd(filler.Id) = filler;
            }
        });
    };
    const auto signUp = [&] { return ben.Code(RegisterRequest{"Cleo", "a device"}); };
    // 9,980 accounts have a device and the last 20 have none. All were seen just now, so the full
    // world refuses a newcomer at first.
    fill(9'980, "a device");
    fill(10'000, "");
    EXPECT_NE(signUp(), 0);
    // After about 86 seconds the 20 accounts without a device can give way, but those with one
    // can't: newcomers 0 to 19 get in and number 20 is refused.
    SkipDays(0.001);
    for (int newcomer = 0; newcomer <= 20; ++newcomer) {
        EXPECT_EQ(signUp() == 0, newcomer < 20) << "nobody has ever signed in to the last twenty";
    }
    // Disconnects Ann, so that only her race can protect her account. Ben has never raced, but
    // stays because he is still connected.
    ann.Line.reset();
    SkipDays(3.1);
    EXPECT_EQ(signUp(), 0);
    EXPECT_EQ(ann.LogIn().ErrorCode, 0);
    EXPECT_EQ(ben.Code(HeartbeatRequest()), 0);
}

TEST_F(SigningIn, RenamingHasItsRulesAndItsPrice) {
    WirePlayer ann = Register("Ann");
    // Run in order on one account: "Annie" succeeds, which is why "Anna" straight after it gets
    // 134. A day later the same name gets 16, until there are gems to pay with.
    const std::pair<std::string, int> cases[] = {{"An", 1},        {"<b>Ann", 1}, {"Ann1234", 1}, {"Ann", 15},
                                                 {"TheAdmin", 70}, {"Annie", 0},  {"Anna", 134}};
    for (const auto& [name, code] : cases) EXPECT_EQ(ann.Code(ChangeUsernameRequest{name}), code) << name;
    SkipDays(1);
    EXPECT_EQ(ann.Code(ChangeUsernameRequest{"Anna"}), 16);
    Give(ann, {{Items::Gems, 50}});
    EXPECT_EQ(ann.Ask<ChangeUsernameResponse>(ChangeUsernameRequest{"Anna"}).Cost, 50);
}

TEST_F(SigningIn, TestCommandsNeedAServerForTesters) {
    Start(Settings::Load());
    WirePlayer ann = Register("Ann");
    EXPECT_EQ(ann.Code(AddItemsRequest{ann.AsTester(), {{Items::Coins, 1}}}), 48);
}

class Saving : public BackendTest {
protected:
    // The folder has to be in the settings before Start, which replaces the server that the base
    // class set up.
    Saving() {
        settings.DataFolder = folder.Path;
        Start(settings);
    }
    // The server belongs to the base class and would outlive the folder, a member of this one;
    // resetting it here closes its files before the folder goes.
    ~Saving() override { server.reset(); }

    TemporaryFolder folder;
    Settings settings = TestServer::ForTesters();
};

TEST_F(Saving, KeepsTheWorldButNoSecretAndBelongsToOneServer) {
    Credentials ann;
    std::string before, code;
    {
        WirePlayer player = Register("Ann");
        code = player.Ask<GetSupportCodeResponse>(GetSupportCodeRequest{player})._supportCode;
        ann = player;
        before = WriteJson(player.Login);
        // A second Database on the folder must fail while the server has it open.
        EXPECT_THROW(Database{folder.Path}, std::runtime_error);
    }
    Start(settings);
    EXPECT_EQ(WriteJson(WirePlayer(server->Server.GetPorts(), Turn(), ann).Login), before);
    EXPECT_THAT(server->World().Players.All(), SizeIs(101));
    server.reset();
    const std::string file = ReadWholeFile(folder.Path / "world.sqlite").value();
    // Finding the id proves that accounts can be read in the raw file, so that not finding the
    // secrets means something.
    EXPECT_NE(file.find(ann.PlayerId), file.npos);
    for (const std::string& secret : {ann.AuthToken, code}) EXPECT_EQ(file.find(secret), file.npos);
}

TEST_F(Saving, OnAFullDiskARequestFailsAndChangesNothing) {
    log.Allow({"A request of type 6 failed"});
    WirePlayer ann = Register("Ann");
    Give(ann, {{Items::Gems, 18}});
    const auto buyCoins = [&] { return ann.Code(PurchaseItemRequest{9001}); };
    // The temporary FullDisk lasts until the end of the whole expression, so the disk is full
    // during the purchase and has room again on the next line.
    EXPECT_EQ((FullDisk(), buyCoins()), ErrorCodes::NotSaved);
    EXPECT_EQ(AccountOf(ann).Count(Items::Gems), 18);
    EXPECT_EQ(buyCoins(), 0);
}

TEST_F(Saving, AFullDiskIsWhyNoRaceIsFound) {
    log.Allow({"couldn't be saved"});
    WirePlayer ann = Register("Ann");
    const std::string ticket =
        ann.Ask<CreateMatchTicketResponse>(CreateMatchTicketRequest{{{ann.PlayerId}}}).TicketId();
    (FullDisk(), server->RunFor(2));
    EXPECT_EQ(ann.Ask<GetMatchTicketStatusResponse>(GetMatchTicketStatusRequest{ticket}).MatchTicket->status,
              TicketStatus::NotSaved);
}

TEST_F(Saving, AFullDiskAtMidnightIsTriedOnceAMinute) {
    const auto countTries = [&] {
        return std::ranges::count_if(log.Lines(),
                                     [](auto& line) { return line.find("couldn't be saved") != line.npos; });
    };
    const int today = server->World().Chronicles.At(Chronicle::Id).Day;
    {
        // Being a named object, this keeps the disk full to the end of the block, through both
        // tries.
        const FullDisk full;
        SkipDays(1);
        server->RunFor(10);
        EXPECT_EQ(countTries(), 1);
        // 70 seconds have now run since the skip: one try near the start and one a minute later.
        server->RunFor(60);
        EXPECT_EQ(countTries(), 2);
    }
    // With room again, the next try within the minute succeeds, and the day has moved by one
    // despite the failures.
    server->RunFor(61);
    EXPECT_EQ(server->World().Chronicles.At(Chronicle::Id).Day, today + 1);
}

TEST_F(Saving, EverybodyElsePlaysOnWhereARowIsLostForGood) {
    WirePlayer ann = Register("Ann"), ben = Register("Ben");
    ann.Code(FriendRequest{ben.PlayerId});
    ben.Code(FriendRequest{ann.PlayerId});
    const std::string clan = server->World().Clans.All().begin()->first;
    const std::string leader = server->World().Clans.At(clan).LeaderId();
    server.reset();
    // Without this, intact rows would remain in the copy, and the loss wouldn't be for good.
    std::filesystem::remove(folder.Path / "world.sqlite.copy");
    // Three kinds of damage: JSON that breaks off, an array in place of an object, and text where
    // a number belongs. The server was closed first because the folder admits one user at a time.
    Database(folder.Path)
        .Write(std::vector<Database::Change>{{"accounts", ann.PlayerId, std::string("{\"Name\": ")},
                                             {"accounts", leader, std::string("[]")},
                                             {"world", Chronicle::Id, std::string("{\"Day\": \"x\"}")}});
    // The second start shows that whatever the first one saved still loads and gives the same
    // results.
    for (const int start : {1, 2}) {
        Start(settings);
        EXPECT_EQ(WirePlayer(server->Server.GetPorts(), Turn(), ann).LogIn().ErrorCode, ErrorCodes::AccountDamaged)
            << "at start " << start;
        const WirePlayer again(server->Server.GetPorts(), Turn(), ben);
        EXPECT_EQ(again.Login.Username, "Ben");
        EXPECT_THAT(again.Login.Friends, IsEmpty());
        const Clan& rest = server->World().Clans.At(clan);
        // The former leader's row is unreadable, so the clan must name a member who is still there
        // and holds the leader's rank.
        EXPECT_EQ(rest.Members.at(rest.LeaderId()), ClanRank::Leader);
        server.reset();
    }
    // The broken row must stay byte for byte as it was, not be overwritten by a new or empty
    // account.
    EXPECT_EQ(*Database(folder.Path).Load("accounts").at(ann.PlayerId), "{\"Name\": ");
}

}  // namespace

}  // namespace Vantrell::Game::Backend
