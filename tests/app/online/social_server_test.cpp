/*
 * Runs the client of the social server against a fake server and a clock that the tests move
 * forward themselves. Requests starts each test signed in, and its two subscriptions write what
 * the network events bring into heard. The tests send through Client(), let time pass, and compare
 * heard, the warnings, the events and the messages the server counted. The fixture's own login is
 * in those counts, so one reconnection shows as 2.
 */
#include "app/online/authentication.h"
#include "app/online/online_test.h"
#include "model/account/app_state.h"
#include "model/messages/account.h"
#include "model/messages/animals.h"
#include "model/messages/friends.h"

namespace Vantrell::Game {

namespace {

class Requests : public SignedInTest {
protected:
    std::vector<int> SelectedAnimals() {
        std::vector<int> ids;
        for (const SelectAnimalRequest& request : server->Sent<SelectAnimalRequest>()) ids.push_back(request.AnimalId);
        return ids;
    }

    std::vector<std::string> heard;
    Subscription successes =
        SocialServer::OnNetworkSuccessEvent.Subscribe([this](const Request* request, const Response&) {
            // A message without a request, or with one of another type, leaves this null and is
            // heard as "news".
            const auto* selection = request ? request->As<SelectAnimalRequest>() : nullptr;
            heard.push_back(selection ? Format("yes {0}", selection->AnimalId) : "news");
        });
    // The warnings are counted inside the handler, so "after 1 warnings" proves that the client
    // logs the error before it raises the event.
    Subscription errors = SocialServer::OnNetworkErrorEvent.Subscribe([this](const Request*, const Response& response) {
        heard.push_back(Format("no {0} after {1} warnings", response.ErrorCode, Warnings().size()));
    });
};

TEST_F(Requests, FindTheirAnswersByNumberInAnyOrder) {
    Client().SendRequest(SelectAnimalRequest{1001});  // the login and its question about chests were 1 and 2
    Client().SendRequest(SelectAnimalRequest{1002});
    const auto isFor1002 = [](const SelectAnimalRequest& request) { return request.AnimalId == 1002; };
    EXPECT_TRUE(Client().HasPendingRequestWhere<SelectAnimalRequest>(isFor1002));

    // The two selections have the numbers 3 and 4, so the second is answered first. The blank and
    // the line break around the message must do no harm.
    server->Say(" {\"m\": 208, \"sq\": 4}\n");
    EXPECT_FALSE(Client().HasPendingRequestWhere<SelectAnimalRequest>(isFor1002));
    server->Say(R"({"m": 208, "sq": 3, "r": 7})");
    server->Say(R"({"m": 208})");
    EXPECT_THAT(heard, ElementsAre("yes 1002", "no 7 after 1 warnings", "news"));
    EXPECT_THAT(Warnings(), ElementsAre("NetworkSocial:Received message with error: "
                                        "T:Vantrell::Game::SelectAnimalResponse, M:208 ErrorCode: 7"));
}

TEST_F(Requests, ThatCannotBeReadReachNobodyAndHarmNoOther) {
    log.Allow({"Parse error", "UnknownResponse"});
    for (const char* text : {"", "{", "[]", R"({"m": 137, "b": "x"})"}) server->SendFrame(EntryPointPort, text);
    server->Say(R"({"m": 192})");
    EXPECT_THAT(heard, ElementsAre("news"));
    EXPECT_THAT(Warnings(), ElementsAre("NetworkSocial:Unknown response received: 192"));
    EXPECT_TRUE(Client().IsConnectedAndAuthenticated());
}

// Whether the server has carried it out, only a login tells.
TEST_F(Requests, ThatAreGivenUpAfterNinetySecondsEndTheConnection) {
    Client().SendRequest(SelectAnimalRequest{1001});
    // The request goes out at 0, so 89.9 seconds is just inside the limit of 90 and 90.1 just past
    // it. The client then drops the connection itself, and 0.2 seconds later it has signed in
    // again.
    game.RunFor(89.9);
    EXPECT_THAT(Events(), IsEmpty());
    game.RunFor(0.2);
    EXPECT_THAT(Events(), Contains("social_request_to_response_timeout m=208 timeout=90"));
    EXPECT_FALSE(Client().Authenticated);

    game.RunFor(0.2);
    EXPECT_TRUE(Client().IsConnectedAndAuthenticated());
    EXPECT_EQ(server->Count(Normal::Authentication), 2);
}

TEST_F(Requests, OutlastALostConnectionOnlyWhenQueued) {
    server->GoOffline();
    EXPECT_FALSE(Client().Authenticated);
    // Sent while the connection is down, animal 1 is lost, whereas the queued ones wait for the
    // next login. They go out newest first: 2, 3, 4 arrive as 4, 3, 2.
    Client().SendRequest(SelectAnimalRequest{1});
    for (const int id : {2, 3, 4}) Client().QueueRequest(SelectAnimalRequest{id});
    game.RunFor(1);
    EXPECT_THAT(SelectedAnimals(), IsEmpty());

    server->IsReachable = true;
    game.RunFor(2);
    EXPECT_EQ(server->Count(Normal::Authentication), 2);
    EXPECT_THAT(SelectedAnimals(), ElementsAre(4, 3, 2));
}

TEST_F(Requests, ThatWaitAreNotSentForAnotherPlayer) {
    SocialServerModule::Restart();
    Client().QueueRequest(SelectAnimalRequest{1001});
    // The animal was queued under the player before, so a change of account ahead of the login
    // must keep it from going out.
    Storage::Account->SetPlayerId("somebody else");
    SocialServerModule::Instance();
    game.RunFor(1);
    EXPECT_EQ(server->Attempts, 1) << "a new module waits until it is told to connect";

    SocialServerModule::Instance().Initialize();
    game.RunFor(1);
    EXPECT_TRUE(Client().IsConnectedAndAuthenticated());
    EXPECT_THAT(SelectedAnimals(), IsEmpty());
}

TEST_F(Requests, TellEachNewPresenceOnce) {
    using enum PlayerOnlineState;
    // The server assumes Online from the start and the second Shop repeats the first, so these
    // three cost one message. The return to Online below is the second.
    for (const PlayerOnlineState state : {Online, Shop, Shop}) Client().SendPlayerStateUpdate(state);
    Client().AskForAccount();  // the server still knows
    Client().SendPlayerStateUpdate(Online);
    EXPECT_EQ(server->Count(Normal::SetPlayerState), 2);
}

// The server begins each connection as Online.
TEST_F(Requests, TellThePresenceAgainAfterALogin) {
    using enum PlayerOnlineState;
    Client().SendPlayerStateUpdate(InParty);
    server->HangUp(EntryPointPort);
    game.RunFor(3);
    EXPECT_EQ(server->Count(Normal::SetPlayerState), 2);
    server->GoOffline();
    // Playing cannot go out while the server is away. The next login tells it in place of InParty,
    // so the count rises by just one, to 3.
    Client().SendPlayerStateUpdate(Playing);
    server->IsReachable = true;
    game.RunFor(5);
    EXPECT_EQ(server->Last<SetPlayerStateRequest>().NewState, Playing);
    EXPECT_EQ(server->Count(Normal::SetPlayerState), 3);
}

using Connection = Requests;

TEST_F(Connection, BeatsWhenEitherDirectionIsIdle) {
    game.RunFor(40);
    // With the login at about 0 and this request at 40, at 50 the client has heard nothing for 50
    // seconds, though it sent something 10 seconds ago. That is enough for a beat, which falls
    // between 49.9 and 50.1.
    Client().SendRequest(SelectAnimalRequest{1001});
    game.RunFor(9.9);
    EXPECT_EQ(server->Count(Normal::Heartbeat), 0);
    game.RunFor(0.2);
    EXPECT_EQ(server->Count(Normal::Heartbeat), 1);
    game.RunFor(40);
    EXPECT_EQ(server->Count(Normal::Heartbeat), 1) << "still nothing was received, but the last one is too young";

    server->Answer<HeartbeatRequest>(0);
    Client().SendRequest(SelectAnimalRequest{1001});
    game.RunFor(45);
    EXPECT_EQ(server->Count(Normal::Heartbeat), 1);
}

TEST_F(Connection, WaitsTwoSecondsLongerAfterEachRefusalUpToAMinute) {
    server->GoOffline();
    ASSERT_EQ(server->Attempts, 2) << "the first attempt follows at once";
    for (int failures = 1; failures <= 32; ++failures) {
        // After n refusals the wait is 2n seconds, but no more than 60: 2 after the first, 58
        // after the 29th, 60 from the 30th on. Each round looks 0.01 seconds before that moment
        // and 0.01 after it.
        game.Clock.Advance(TimeSpan::FromSeconds(std::min(2 * failures, 60) - 0.01));
        Client().Update();
        ASSERT_EQ(server->Attempts, 1 + failures);
        game.Clock.Advance(TimeSpan::FromSeconds(0.02));
        Client().Update();
        ASSERT_EQ(server->Attempts, 2 + failures);
    }
    game.RunFrames(1);
    EXPECT_THAT(Events(), Contains("socket_exception exception=Connection refused"));
}

TEST_F(Connection, GivesUpOnAServerThatIsSilentOrNeverAnswersTheLogin) {
    server->Account.reset();
    Client().Connect();
    game.RunFor(4.9);
    EXPECT_FALSE(Client().IsConnected());
    EXPECT_EQ(server->Count(Normal::Authentication), 2);
    game.RunFor(0.3);
    EXPECT_EQ(server->Count(Normal::Authentication), 3);

    server->Push(Normal::GetOnlineFriends, GetOnlineFriendsResponse());
    // Login 2 went out at 0 and login 3 at about 5. At 94 the old one is past its 90 seconds, yet
    // the connection holds; at 96 the new one is past them too, and login 4 follows.
    game.RunFor(89);
    EXPECT_TRUE(Client().IsConnected()) << "the login of the connection before is none of its business";
    EXPECT_EQ(server->Count(Normal::Authentication), 3);
    game.RunFor(2);
    EXPECT_EQ(server->Count(Normal::Authentication), 4);
}

TEST_F(Connection, HearsTheLastWordsOfAServerThatHangsUp) {
    server->SendFrame(EntryPointPort, R"({"m": 208})");
    server->GoOffline();
    EXPECT_THAT(heard, ElementsAre("news"));
}

TEST_F(Connection, EndsWhileThePlayerIsAwayButNotForAnErrand) {
    Storage::AppState->AddUserState(UserState::SharingSocialMedia);
    game.World.Pause();
    // The errand excuses this pause. Two frames after the return it no longer does, and the next
    // pause closes the connection.
    game.World.Resume();
    EXPECT_TRUE(Client().IsConnectedAndAuthenticated());
    game.RunFrames(2);

    game.World.Pause();
    EXPECT_FALSE(Client().IsConnected());
    game.World.Resume();
    EXPECT_FALSE(Client().Authenticated);
    game.RunFrames(2);
    EXPECT_TRUE(Client().IsConnectedAndAuthenticated());
}

TEST_F(Connection, SignsInAnewAfterTheMachineHasSleptOnceNoRaceIsOn) {
    const int logins = server->Count(Normal::Authentication);
    const auto loginsAfterSleeping = [&](int seconds) {
        game.Clock.Set(game.Clock.UtcNow() + TimeSpan::FromSeconds(seconds));  // while the steady clock stands still
        game.RunFrames(2);
        return server->Count(Normal::Authentication) - logins;
    };
    EXPECT_EQ(loginsAfterSleeping(50), 0);
    EXPECT_EQ(loginsAfterSleeping(70), 1);
    // Either scene of a race holds the new login back, but the sleep is remembered: the login
    // follows once the second of them is unloaded, without any further sleep.
    for (const Scene race : {Scene::PreGame, Scene::InGame}) Open(race);
    EXPECT_EQ(loginsAfterSleeping(70), 1);
    SceneManager::Unload(Scene::PreGame);
    EXPECT_EQ(loginsAfterSleeping(0), 1);
    SceneManager::Unload(Scene::InGame);
    EXPECT_EQ(loginsAfterSleeping(0), 2);
}

TEST_F(Connection, KeepsSecretsOutOfTheLog) {
    log.Allow({"Parse error", "UnknownResponse"});
    // Answers at once, inside Send, so the failure callbacks have run by the time the loop below
    // is over.
    struct : Http {
        void Send(HttpRequest request, OnFinished onFinished, OnProgress) override {
            EXPECT_THAT(request.Body, HasSubstr(FakeServers::AuthToken));
            onFinished(answer);
        }
        HttpResponse answer;
    } web;
    const Use<Http> use(web);
    Client().UseRoutes({}, {});

    int failures = 0;
    // Each answer holds the word secret, be it in text cut short, in a readable message or beside
    // an error. Four of the six must end in the failure callback.
    for (const HttpResponse& answer : std::initializer_list<HttpResponse>{
             {"", 200, R"({"m": 1, "a": "secret)"},
             {"", 200, R"({"m": 1, "t": "secret"})"},
             {"", 200, R"({"m": 2, "a": "secret"})"},
             {"", 200, R"({"m": 33, "a": "secret"})"},
             {"", 500, "secret"},
             {"cut", 200, "secret"},
         }) {
        web.answer = answer;
        Client().PostSecureRequest(GetSupportCodeRequest{StoredCredentials()}, [&] { ++failures; });
    }
    Client().TargetPostAddress.clear();
    Client().PostSecureRequest(GetSupportCodeRequest{StoredCredentials()});

    EXPECT_EQ(failures, 4);
    EXPECT_THAT(Warnings(), Contains("NetworkSocial:Network error: refused, response code 500"));
    EXPECT_THAT(log.Lines(), Not(Contains(HasSubstr("secret"))));
    EXPECT_THAT(phone.Calls, Not(Contains(HasSubstr("secret"))));
}

}  // namespace

}  // namespace Vantrell::Game
