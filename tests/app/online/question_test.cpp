/*
 * Counts the profile requests that reach the server to show that a question is repeated after each
 * login, waits while the server is offline, and ends with the object that asked it.
 */
#include "app/online/question.h"

#include <optional>

#include "app/online/online_test.h"
#include "model/messages/profiles.h"

namespace Vantrell::Game {

namespace {

class Questions : public SignedInTest {
protected:
    void BreakTheConnection() {
        server->HangUp(EntryPointPort);
        game.RunFor(3);
        ASSERT_TRUE(Client().IsConnectedAndAuthenticated());
    }
    int CountAsked() { return server->Count(Normal::GetPlayerProfile); }
};

TEST_F(Questions, AreAskedAgainAfterEachLoginWhetherAnsweredOrNot) {
    Question profile;
    profile.Ask(GetPlayerProfileRequest{"moss"});
    BreakTheConnection();
    EXPECT_EQ(CountAsked(), 2);

    // The server holds two copies by now, the first and its repeat, so two answers are given. The
    // third request then shows that being answered does not end the repeats.
    for (int i = 0; i < 2; ++i) server->Answer<GetPlayerProfileRequest>(0);
    BreakTheConnection();
    EXPECT_EQ(CountAsked(), 3);
}

TEST_F(Questions, WaitForTheConnection) {
    server->GoOffline();
    Question profile;
    profile.Ask(GetPlayerProfileRequest{"moss"});
    server->IsReachable = true;
    game.RunFor(3);
    EXPECT_EQ(CountAsked(), 1);
}

TEST_F(Questions, AreForgottenWithWhoAsked) {
    std::optional<Question> profile(std::in_place);
    profile->Ask(GetPlayerProfileRequest{"moss"});
    profile->Ask(GetPlayerProfileRequest{"fern"});
    BreakTheConnection();
    // Two asks and one repeat make 3: a newer ask replaces the older, so only "fern" is sent
    // again.
    EXPECT_EQ(CountAsked(), 3);
    EXPECT_EQ(server->Last<GetPlayerProfileRequest>().PlayerId, "fern");

    profile.reset();
    BreakTheConnection();
    EXPECT_EQ(CountAsked(), 3);
}

}  // namespace

}  // namespace Vantrell::Game
