/*
 * Checks the messages between client and server: the JSON that requests are written as, how
 * answers are read, and what goes to the log. An envelope of type, result and sequence number goes
 * around a body whose class depends on the type. RequestMaps finds that class, with one map for
 * the normal and one for the secure channel, as the same number can mean different things on each.
 * Many tests compare whole JSON texts, so a renamed key, another order or a field too many is
 * noticed.
 */
#include <gmock/gmock.h>
#include <set>

#include "foundation/json/document.h"
#include "model/messages/account.h"
#include "model/messages/animals.h"
#include "model/messages/authentication.h"
#include "model/messages/clans.h"
#include "model/messages/error_codes.h"
#include "model/messages/friends.h"
#include "model/messages/leagues.h"
#include "model/messages/matchmaking.h"
#include "model/messages/profiles.h"
#include "model/messages/request_maps.h"
#include "model/messages/rewards.h"
#include "model/messages/sign_in.h"
#include "model/messages/test_commands.h"
#include "support/log_capture.h"
#include "support/sample_login.h"
#include "support/test_clock.h"

namespace Vantrell::Game {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using Normal = RequestTypes::Normal;
using Secure = RequestTypes::Secure;

// The expected texts fix both the short keys and which fields are left out. The source name of a
// purchase, for one, is not sent, nor is a sequence number that has not been set.
TEST(Requests, StandOnTheWireAsTheServerKnowsThem) {
    Qelm::AnimalState fox;
    fox.id = 1001;
    fox.outfit = {2001, 3001};
    const Credentials ann{"ann", "secret"};
    // The two names with special letters differ on purpose: a username goes out as it is, but a
    // recovery code has its non-ASCII characters escaped. The fox lies beyond 16 bits and so
    // becomes the pair D83E and DD8A.
    const std::pair<Request, std::string_view> cases[] = {
        {HeartbeatRequest(), R"({"m":37})"},
        {Request(Normal::LeaveClan), R"({"m":99})"},
        {AuthenticationRequest{
             .PlayerId = "ann", .AuthToken = "x", .Version = "1.0.0", .DeviceId = "d", .Platform = "Linux"},
         R"({"m":1,"p":"ann","a":"x","v":"1.0.0","b":"2.4.2","d":"d","e":"Linux"})"},
        {UpdateSettingsRequest{SettingsType::Onboarding, 257}, R"({"m":187,"a":4,"b":257})"},
        {ChangeUsernameRequest{"Zoë"}, R"({"m":137,"a":"Zoë"})"},
        {PurchaseItemRequest{.ProductId = 3001, .AnalyticsSourceName = "Hat"}, R"({"m":6,"a":3001,"c":1})"},
        {SetOutfitRequest::For(fox), R"({"m":209,"s":[2001,3001],"a":1001,"p":0,"sp":0})"},
        {SetAnimalPowerupsRequest::For(fox), R"({"m":238,"a":1001,"p":[7001,0,0,7200,7401,0,0]})"},
        {CreateMatchTicketRequest{{.playerIds = {"ann"}, .gameMode = Qelm::GameMode::TwoVsTwo}},
         R"({"m":203,"a":{"playerIds":["ann"],"gameMode":2,"customGameMapId":0,"customGameBots":false}})"},
        {ClaimDailyRewardRequest::CreateClaimReward(RewardType::GemVideo), R"({"m":224,"rewardType":1})"},
        {FriendRequest{"ben"}, R"({"m":22,"p":"ben","s":true})"},
        {PlayerSearchRequest{"Ben"}, R"({"m":31,"n":"Ben"})"},
        {ReportRequest::CreatePlayerReport("ben", {ReportReasons::Scamming}), R"({"m":75,"t":"ben","re":[1002]})"},
        {GetLeaderboardDetailsMessage{{LeaderboardTime::Previous}, "ben"}, R"({"m":85,"a":1,"p":"ben"})"},
        {GetClanDetailsRequest::CreateGetMyClanDetails(), R"({"m":106})"},
        {GetOpenClansRequest{{ClanTags::DUOS}, "en"}, R"({"m":108,"tags":[3],"language":"en"})"},
        {StartLinkDeviceRequest{ann}, R"({"m":33,"p":"ann","a":"secret","f":1})"},
        {AccountRecoveryRequest{"Zoë🦊"}, R"({"m":57,"recoveryCode":"Zo\u00EB\uD83E\uDD8A"})"},
    };
    for (const auto& [request, json] : cases) EXPECT_EQ(request.Serialize(), json);

    // With nothing omitted the unset sequence number shows up as null.
    EXPECT_EQ(Request(IncrementGamesPlayedRequest{{"ann", "secret"}}).Serialize(Omit::Nothing),
              R"({"m":59,"sq":null,"playerId":"ann","authToken":"secret"})");
}

// Plays both sides: the client's text is read as a server would read it, and the server's answer
// is parsed as the client would.
TEST(Requests, AreReadAndAnsweredByAServer) {
    Request sent = LevelUpAnimalRequest{1001, 3, 101};
    sent.SequenceNumber = 5;
    const std::string text = sent.Serialize();
    // A plain Request keeps the type and sequence number, which Response::To needs to address the
    // answer; the body is read from the same text as its own class.
    const auto received = ReadJson<Request>(text, "ann");
    ASSERT_TRUE(received.Is(LevelUpAnimalRequest::RequestType));
    EXPECT_EQ(ReadJson<LevelUpAnimalRequest>(text, "ann").TargetLevel, 3);

    // Type 243 and number 5 come from the request. The empty map is still written, and the costs
    // keep the order in which they were given.
    EXPECT_EQ(Response::To(received, LevelUpAnimalResponse{.Costs = {{8001, 20}, {101, 50}}}).Serialize(),
              R"({"m":243,"r":0,"sq":5,"a":{},"b":{"8001":20,"101":50}})");
    const Response refusal =
        RequestMaps::Normal.Parse(Response::To(received, ErrorCodes::InsufficientCurrency).Serialize());
    EXPECT_FALSE(refusal.Success());
    EXPECT_EQ(refusal.SequenceNumber, 5);
    // A refusal, too, is read as the class that belongs to its type, so callers can look for that
    // class before they look at success.
    EXPECT_EQ(refusal.GetClassName(), "Vantrell::Game::LevelUpAnimalResponse");
    // A message that answers no request carries the sequence number 0.
    EXPECT_EQ(Response::Unasked(Normal::Banned, BanResponse()).Serialize(), R"({"m":58,"r":0,"sq":0})");
}

// As finds a body by its own class or by a base of it. A sibling class gives null, and so does a
// request that has a type but no body.
TEST(Requests, AreKnownByTheirClassAndItsBases) {
    const Request request = GetFriendsDuosLeaderboard{{.RequestTuple = {.Context = LeaderboardContext::Friends}}};
    EXPECT_EQ(request.As<LeaderboardRequest>()->RequestTuple.Context, LeaderboardContext::Friends);
    EXPECT_EQ(request.As<GetGlobalDuosLeaderboard>(), nullptr);
    // A copy points to the very same body, so copying a request does not copy what it carries.
    EXPECT_EQ(Request(request).As<GetFriendsDuosLeaderboard>(), request.As<GetFriendsDuosLeaderboard>());
    EXPECT_EQ(Request(Normal::LeaveClan).As<LeaderboardRequest>(), nullptr);
}

TEST(Answers, ALoginBringsTheWholeAccount) {
    const Response response = RequestMaps::Normal.Parse(SampleLogin);
    // Refers into the response, which has to outlive it.
    const auto& login = *response.As<AuthenticationResponse>();
    EXPECT_EQ(login.Inventory.begin()->first, 102) << "in the order in which they came";
    EXPECT_EQ(login.Friends.at(0).Username, "Ben");
    EXPECT_EQ(login.ClanRank, ClanRank::Leader);
    EXPECT_EQ(WriteJson(login.SyncedSettings), R"({"Account":2,"Onboarding":257})");
    EXPECT_EQ(login.ElitesPlayWindow->GetTimeWindowDurationMillis(), 4000);
    // The event is held by a base pointer, so the cast shows that reading chose the right class
    // for it.
    EXPECT_TRUE(dynamic_cast<const Qelm::LiveEvents::AnimalTryoutEvent*>(login.Events.at(0).get()));

    // Lists the top-level keys, so that a field which is read but not written back, or never read,
    // is missed.
    const auto keysOf = [](std::string_view json) {
        const Json::Node object = Json::ParseDocument(json, "a login");
        std::vector<std::string> keys;
        for (const auto& entry : object.items()) keys.push_back(entry.key());
        return keys;
    };
    EXPECT_EQ(keysOf(response.Serialize()), keysOf(SampleLogin));
    // After one pass the text has settled: reading and writing it again changes nothing.
    EXPECT_EQ(RequestMaps::Normal.Parse(response.Serialize()).Serialize(), response.Serialize());
}

// These mix short keys, capitals and underscores, and have a null in a list and an inner "r" that
// must not be taken for the envelope's. A key the class does not know would be lost, so each text
// has to come back letter for letter.
TEST(Answers, ThoseWithOddKeysKeepAllThatTheyBring) {
    for (
        const std::string_view json : {
            R"({"m":6,"r":0,"sq":2,"rewards":{"3001":1,"101":5},"unpackOperations":[{"UnpackedProductId":13001,"StatusCode":2,"Rewards":{"101":5}}]})",
            R"({"m":203,"r":0,"sq":2,"a":{"ticketId":"t1"}})",
            R"({"m":140,"r":0,"sq":0,"p":"ben","n":"Ben","a":"127.0.0.1","i":"p1"})",
            R"({"m":76,"r":0,"sq":2,"s":{"r":5}})",
            R"({"m":241,"r":0,"sq":2,"a":[null]})",
            R"({"m":237,"r":0,"sq":2,"team":{"Player_A_Id":"a","Player_B_Id":"b","Medals":1,"Rank":2,"BestMedals":3,"Wins":4,"Losses":5}})",
            R"({"m":227,"r":0,"sq":0,"ResetTrophiesAnimals":{"1001":40},"DuosResetTeams":[{"DuosName":"Us","playerIconId":1,"newLegendaryMedals":2}],"TimeUntilNextCycle":60,"Cycle":7})",
            R"({"m":249,"r":0,"sq":2,"a":{"7":{"_id":"a","username":"A","usernameCode":1,"rating":2,"level":3,"icon":4,"league":5,"clanName":"C"}},"b":2})",
            R"({"m":236,"r":0,"sq":2,"c":100,"a":[],"d":{"rank":-1}})",
        }) {
        EXPECT_EQ(RequestMaps::Normal.Parse(json).Serialize(), json);
    }
}

// Walks through the rows of both maps, so a row added later is checked as well.
TEST(Answers, EachTypeHasOneRowAndNoKeyOfTheEnvelope) {
    for (const RequestMapping* mapping : {&RequestMaps::Normal, &RequestMaps::Secure}) {
        std::set<int> types;
        for (const RequestMapping::Row& row : mapping->GetRows()) {
            // The insertion fails for a number that is already there, which would leave two
            // classes for one type.
            EXPECT_TRUE(types.insert(row.Type.Number).second) << row.Type.Number;
            // Only the envelope is given, so each class has to be readable with all of its own
            // fields absent.
            const Response response = mapping->Parse(Format(R"({{"m": {0}, "r": 7, "sq": 9}})", row.Type.Number));
            EXPECT_TRUE(response.Is(row.Type));
            // Nothing is omitted, or a field with its default value would stay out of sight. A
            // body key named like one of the envelope's would clash with it, as both stand in the
            // same JSON object.
            const Json::Node record = Json::ParseDocument(response.Body.Write(Omit::Nothing), "a record");
            for (const char* key : {"m", "r", "sq"}) EXPECT_FALSE(Json::HasKey(record, key)) << response.GetClassName();
        }
    }
}

TEST(Answers, MeanSomethingElseOnEachChannel) {
    const Response registered = RequestMaps::Secure.Parse(R"({"m": 1, "p": "ann", "a": "secret", "t": 12})");
    EXPECT_EQ(registered.As<RegisterResponse>()->AuthToken, "secret");
    EXPECT_TRUE(registered.Is(Secure::Register));
    // The normal login is also number 1, so the comparison has to look at the channel too.
    EXPECT_FALSE(registered.Is(Normal::Authentication));
    // A type without a class of its own still gives a plain response.
    EXPECT_EQ(RequestMaps::Normal.Parse(R"({"m": 19})").GetClassName(), "Vantrell::Game::Response");
}

// Answers can carry tokens, so what may be told depends on the channel: an unknown normal message
// is logged in full, an unknown secure one by its type alone.
TEST(Answers, ThatAreUnknownOrBrokenGiveNoSecretAway) {
    const LogCapture log;
    EXPECT_TRUE(RequestMaps::Normal.Parse(R"({"m":192})").As<UnknownResponse>());
    EXPECT_TRUE(RequestMaps::Secure.Parse(R"({"m":2,"a":"secret"})").As<UnknownResponse>());
    // Empty, not an object, cut off, and wrong types in the envelope and in the body. The error's
    // own text must not quote the input either.
    for (const char* json : {"", "[]", R"({"m":1,"a":"secret)", R"({"m":"secret"})", R"({"m":1,"t":"secret"})"}) {
        EXPECT_THAT([&] { RequestMaps::Secure.Parse(json); },
                    testing::ThrowsMessage<JsonError>(Not(HasSubstr("secret"))));
    }
    // Of the five broken answers just one leaves a line, and that names no more than the type.
    EXPECT_THAT(log.Lines(), ElementsAre(R"(error NetworkSocial:UnknownResponse: json: {"m":192})",
                                         "error NetworkSocial:UnknownResponse: MessageType: 2",
                                         "error NetworkSocial:Parse error: MessageType: 1"));
}

TEST(Answers, ABoardCountsItsPeriodDown) {
    TestClock clock;
    const Response response = RequestMaps::Normal.Parse(R"({"m": 82, "c": 100})");
    // The steps add up: 30.9 s leave 70, as a second that has begun still counts as remaining, and
    // after 110.9 s the rest is 0 and not negative.
    for (const auto& [seconds, left] : {std::pair{0.0, 100}, std::pair{30.9, 70}, std::pair{80.0, 0}}) {
        clock.Advance(TimeSpan::FromSeconds(seconds));
        EXPECT_EQ(response.As<LeaderboardResponse>()->GetSecondsRemaining(), left);
    }
}

}  // namespace

}  // namespace Vantrell::Game
