/*
 * Checks how typed text becomes a player query, then the friends screen with its search, profile
 * panel, inbox, reports and referrals, and last the news that float over the menu. The screen
 * tests share a fixture that signs in and opens the friends tab. They tap rows or send keys, let
 * the fake server answer, refuse or push, and read widgets and storage again. An answer settles a
 * request that is already out, so the order of taps and answers is part of each test.
 */
#include <gmock/gmock.h>

#include "app/screens/modal_dialogue.h"
#include "model/messages/matchmaking.h"
#include "ui/friends/social_players.h"
#include "ui/profile/report_scene.h"
#include "ui/social/friends/friend_element.h"
#include "ui/social/friends/friend_search.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

TEST(PlayerQuery, IsANameAndPerhapsACode) {
    // Cleaning comes first: " Ann !#1 2" becomes "Ann#12" and then splits into Ann and 12. A
    // second # ends the code. A code with a letter in it, or one beyond what a 32-bit int holds,
    // counts as none, while the name stays. Hebrew letters are dropped, which leaves an empty
    // name.
    const std::pair<const char*, PlayerQuery> cases[] = {
        {"ann", {"ann", {}}},
        {" Ann !#1 2", {"Ann", 12}},
        {"a#", {"a", {}}},
        {"#12", {"", 12}},
        {"a#12#3", {"a", 12}},
        {"a#1x", {"a", {}}},
        {"a#99999999999", {"a", {}}},
        {"שלום", {"", {}}},
    };
    for (const auto& [typed, query] : cases)
        EXPECT_EQ(PlayerQuery::Split(PlayerQuery::SanitizeInput(typed)), query) << typed;
}

class FriendsScreen : public testing::Test {
protected:
    // Members are made before the constructor's body runs, so the player is signed in by the time
    // the screen opens.
    FriendsScreen() { OpenSocial(game, SocialCategory::Friends); }

    // Lists only the views in sight and skips rows without a FriendElement, so an index counts
    // friends from the top of the visible part.
    std::vector<FriendElement*> RowsOf(std::string_view path) {
        std::vector<FriendElement*> rows;
        for (const RowView* view : game.Find(path)->GetComponent<RecyclingList>()->GetVisibleViews()) {
            if (auto* row = view->Root->GetComponent<FriendElement>()) rows.push_back(row);
        }
        return rows;
    }
    std::vector<std::string> NamesIn(std::string_view path) {
        std::vector<std::string> names;
        for (const FriendElement* row : RowsOf(path)) names.push_back(row->GetFriend()->Username);
        return names;
    }
    // Clicks the button itself and not its place on the screen, so this doesn't prove that the row
    // can be touched. An index past the visible rows throws.
    void TapRow(std::string_view path, int index) {
        RowsOf(path).at(index)->GetComponent<QelmButton>()->FakeClick();
        game.Settle();
    }
    void Write(const std::string& text) {
        game.Tap("SearchBar/Field");
        game.Type(text);
    }
    void Hit(Key key) {
        game.Press(key);
        game.Settle();
    }

    TestGame game;
    FakeServers& server = SignInWithFriends(game);
};

TEST_F(FriendsScreen, OpensAtTheWishedTabOrElseWhereSomethingWaits) {
    EXPECT_EQ(server.Last<SetPlayerStateRequest>().NewState, PlayerOnlineState::Social);
    Hit(Key::Escape);
    EXPECT_EQ(server.Last<SetPlayerStateRequest>().NewState, PlayerOnlineState::Online);

    // With a request waiting, the wish for the friends tab still wins. Loading the scene without a
    // wish leads to the inbox.
    AskForFriendship(SomePlayer("Hazel", 311));
    OpenSocial(game, SocialCategory::Friends);
    EXPECT_TRUE(game.CanTouch("SearchBar/Search"));
    Hit(Key::Escape);
    SceneManager::Load(Scene::Friends);
    game.Settle();
    EXPECT_TRUE(game.CanTouch("FriendRequest/Accept"));
}

TEST_F(FriendsScreen, TheListFollowsPresenceAndWhatIsTyped) {
    EXPECT_THAT(NamesIn("Own/List"), ElementsAre("Clover", "Dot", "Joanna", "Ann", "Bramble"));
    // Player 42 is Bramble, who moves from the last place to the second on coming online.
    server.Push(RequestTypes::Normal::SetPlayerState,
                SetPlayerStateResponse{FriendStateChange{"42", PlayerOnlineState::Online}});
    EXPECT_EQ(NamesIn("Own/List")[1], "Bramble");

    // Case doesn't matter and the letters may stand inside the name, so Joanna is found too. The
    // code typed after them narrows the list further.
    Write("aNN");
    EXPECT_THAT(NamesIn("Own/List"), ElementsAre("Joanna", "Ann"));
    game.Type("#12");
    EXPECT_THAT(NamesIn("Own/List"), ElementsAre("Joanna"));
}

TEST_F(FriendsScreen, ASearchIsSentOnceAndLeadsToPanelOrProfile) {
    Write("Clo ver!");
    Hit(Key::Enter);
    // The same search is still waiting for its answer, so the button must not send it again.
    game.Tap("SearchBar/Search");
    ASSERT_EQ(server.Count(PlayerSearchRequest::RequestType), 1);
    EXPECT_EQ(server.Last<PlayerSearchRequest>().Username, "Clover");
    server.Answer<PlayerSearchRequest>(PlayerSearchResponse{{SomePlayer("Clover", 7), SomePlayer("Clover", 5120)}});
    EXPECT_EQ(game.TextOf("Found"), "Clover#7\nOnline\nClover#5120\nNot a friend yet");
    SocialServer::Instance().SendRequest(FriendRequest{"5120"});  // as the profile does
    server.Answer<FriendRequest>(0);
    EXPECT_EQ(game.TextOf("Found"), "Clover#7\nOnline\nClover#5120\nFriend request sent!");

    // The first result is a friend and opens in the panel. For the stranger at the end of the test
    // the profile is requested instead.
    TapRow("Results", 0);
    EXPECT_EQ(game.TextOf("Profile/Code"), "#7");
    game.Tap("SearchBar/Clear");
    EXPECT_TRUE(game.CanTouch("Bring"));

    Write("Clover");
    Hit(Key::Enter);
    server.Refuse<PlayerSearchRequest>(1);
    EXPECT_NE(game.TextOf("Found"), "") << "a refusal ends the wait";
    game.Tap("SearchBar/Search");
    EXPECT_EQ(server.Count(PlayerSearchRequest::RequestType), 3);
    // The open search, which is the third, has to be sent again after the line breaks, and that
    // makes four.
    server.HangUp(EntryPointPort);
    game.RunFor(3);
    EXPECT_EQ(server.Count(PlayerSearchRequest::RequestType), 4) << "a short break only delays the answer";
    server.Refuse<PlayerSearchRequest>(1);  // of the lost one, and unheard
    server.Answer<PlayerSearchRequest>(PlayerSearchResponse{{SomePlayer("Clover", 5120)}});
    TapRow("Results", 0);
    EXPECT_EQ(server.Last<GetPlayerProfileRequest>().PlayerId, "5120");
}

TEST_F(FriendsScreen, TheChosenFriendStaysChosenAndIsAskedForOnce) {
    TapRow("Own/List", 0);
    // Only Clover's details arrive. Dot must not show her clan, and tapping Clover again must use
    // what is known, so two requests remain two.
    server.Answer<GetPlayerDetailsRequest>(GetPlayerDetailsResponse{"7", {}});
    TapRow("Own/List", 1);
    EXPECT_THAT(game.TextOf("Profile/Clan"), "No clan");
    TapRow("Own/List", 0);
    EXPECT_EQ(server.Count(GetPlayerDetailsRequest::RequestType), 2);

    game.Tap("InboxTab");
    game.TapAndSettle("FriendsTab");
    EXPECT_EQ(game.TextOf("Profile/Clan"), "Apple Thieves");
    EXPECT_TRUE(RowsOf("Own/List")[0]->IsHighlighted());
    EXPECT_FALSE(RowsOf("Own/List")[1]->IsHighlighted());

    game.Tap("Profile/FriendButtons/Favourite");
    EXPECT_FALSE(server.Last<FavoriteFriendRequest>().IsFavoriteFriend);

    // The same id comes with a new name and no clan, and has to replace the old entry even while
    // it is chosen.
    server.Push(RequestTypes::Normal::ReceiveAcceptedFriend, GotFriendAcceptedResponse{SomePlayer("Cleo", 7)});
    EXPECT_EQ(game.TextOf("Profile/Name"), "Cleo");
    EXPECT_EQ(game.TextOf("Profile/Clan"), "No clan") << "she has left it";
}

TEST_F(FriendsScreen, TheLargeButtonFollowsPresenceAndParty) {
    // The player alone makes a party, so the invitation can go out directly. Without one, as
    // further down, a party server is asked for first.
    server.PutInParty({FakeServers::CardOf(FakeServers::PlayerId, "Tansy")});
    TapRow("Own/List", 0);
    game.Tap("Profile/Invite");
    EXPECT_EQ(game.TextOf("Profile/Invite"), "Invite to party") << "nobody knows yet what comes of it";
    server.Answer<InviteFriendToPartyRequest>(0);
    EXPECT_EQ(game.TextOf("Profile/Invite"), "Sent!");
    game.RunFor(61);
    EXPECT_EQ(game.TextOf("Profile/Invite"), "Invite to party");
    PartyModule::Instance().LeaveParty();
    JoinUsualParty(server);
    EXPECT_EQ(game.TextOf("Profile/Invite"), "In your party");
    PartyModule::Instance().LeaveParty();
    EXPECT_EQ(game.TextOf("Profile/Invite"), "Invite to party");

    const auto tellState = [&](PlayerOnlineState state) {
        server.Push(RequestTypes::Normal::SetPlayerState, SetPlayerStateResponse{FriendStateChange{"7", state}});
    };
    tellState(PlayerOnlineState::Offline);
    EXPECT_EQ(game.TextOf("Profile/Invite"), "Invite to party\nOffline");
    game.Tap("Profile/Invite");
    // The refusal ends this attempt, so the button must offer the invitation again.
    server.Refuse<GetPartyServerRequest>(1);
    tellState(PlayerOnlineState::Playing);
    EXPECT_EQ(game.TextOf("Profile/Invite"), "Invite to party");

    // Three players fill a party, and Clover is not among them.
    server.PutInParty({FakeServers::CardOf(FakeServers::PlayerId, "Tansy"), FakeServers::CardOf("42", "Bramble"),
                       FakeServers::CardOf("88", "Wilhelmina")});
    EXPECT_EQ(game.TextOf("Profile/Invite"), "Party is full");
}

TEST_F(FriendsScreen, OnlyTheRedButtonRemovesAFriend) {
    TapRow("Own/List", 0);
    game.TapAndSettle("Profile/Remove");
    EXPECT_THAT(game.TextOf("ModalDialogue"), HasSubstr("Clover#7"));
    Hit(Key::Escape);
    EXPECT_FALSE(ModalDialogue::IsShowing());
    EXPECT_TRUE(Storage::Friends->IsFriend("7"));

    // The button named CancelButton is the one that removes the friend, while Escape above has
    // changed nothing.
    game.TapAndSettle("Profile/Remove", "ModalDialogue/CancelButton");
    EXPECT_EQ(server.Last<RemoveFriendRequest>().PlayerId, "7");
    EXPECT_EQ(NamesIn("Own/List")[0], "Dot");

    game.Tap("InboxTab");
    game.Tap("FriendsTab");
    // Nobody is chosen any more, so coming back shows no profile.
    EXPECT_TRUE(game.CanTouch("Bring"));
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::PlayerProfile));
}

TEST_F(FriendsScreen, AReportThatIsGivenUpStaysClosed) {
    // 7'200'000 milliseconds are the 2 hours that the dialogue names at the end.
    const auto tellOfReportsLeft = [&](int reports) {
        server.Answer(RequestTypes::Normal::GetRemainingReports,
                      RequestRemainingReportsResponse{ReportStatus{reports, 7'200'000}});
        game.Settle();
    };
    // The answer comes after the scene was closed. Whether it leaves a report or none, it must
    // open nothing over the friends screen.
    for (const int reports : {1, 0}) {
        ReportScene::LoadReportPlayer("42", "Bramble");
        game.Settle();
        SceneManager::Unload(Scene::Report);
        tellOfReportsLeft(reports);
        EXPECT_THAT(SceneManager::GetLoadedScenes(), ElementsAre(Scene::Friends));
    }
    ReportScene::LoadReportPlayer("42", "Bramble");
    game.Settle();
    tellOfReportsLeft(0);
    EXPECT_THAT(game.TextOf("ModalDialogue"), HasSubstr("2h"));
}

TEST_F(FriendsScreen, AnAcceptanceThatIsRefusedIsTakenBack) {
    AskForFriendship(SomePlayer("Hazel", 311));
    game.Tap("InboxTab");
    game.Tap("FriendRequest/Accept");
    // The friend is added before the server has agreed, so a refusal must remove the entry and
    // bring the request back.
    EXPECT_TRUE(Storage::Friends->IsFriend("311"));
    server.Refuse<AcceptFriendInviteRequest>(AcceptFriendResponse::TooManyFriends);
    EXPECT_FALSE(Storage::Friends->IsFriend("311"));
    game.Settle();
    EXPECT_TRUE(game.CanTouch("FriendRequest/Accept")) << "for when there is room again";
}

TEST_F(FriendsScreen, TheReferralPageShowsWhatTheServerCounts) {
    game.TapAndSettle("Bring");
    EXPECT_FALSE(game.Find("Referral/Step/Completed")->IsActive());
    server.Answer<GetReferralStatusRequest>(GetReferralStatusResponse{.InvitedCompleted = 1});
    EXPECT_TRUE(game.Find("Referral/Step/Completed")->IsActive());

    game.Tap("Explain");
    // The first Escape closes only the explanation, the second the referral page.
    Hit(Key::Escape);
    EXPECT_TRUE(game.CanTouch("Referral/Invite"));
    Hit(Key::Escape);
    EXPECT_TRUE(game.CanTouch("Bring"));
}

TEST(SocialNews, LeaveTheTopOfTheMenuFreeAndGoWithTheirRequest) {
    TestGame game;
    SignInWithFriends(game, {});
    OpenMenu(game);
    // Fifteen wide letters stretch the invitation, and even so it must not cover the buttons at
    // the top.
    AskForFriendship(SomePlayer(std::string(15, 'W'), 311));
    game.Settle();
    EXPECT_TRUE(game.CanTouch("Invitation/AcceptButton"));
    EXPECT_TRUE(game.CanTouch("Top/Profile"));
    EXPECT_TRUE(game.CanTouch("Top/Settings"));
    game.TapAndSettle("Slot2/Invite");
    EXPECT_TRUE(game.CanTouch("Invitation/AcceptButton")) << "above the window of those to invite";

    Storage::Friends->RemoveAllFriendRequests();
    game.Settle();
    EXPECT_FALSE(game.CanTouch("Invitation/AcceptButton"));
}

TEST(SocialNews, AskOnceThePlayerIsBackAtTheMenuButTellOnlyThen) {
    TestGame game;
    SignInWithFriends(game, {});
    OpenMenu(game);
    SceneManager::Load(Scene::Settings);
    game.Settle();
    const auto come = [](const char* name, int code) {
        Storage::Friends->Friends.Add(std::make_shared<Friend>(SomePlayer(name, code, PlayerOnlineState::Online)));
    };
    come("Ann", 1);
    EXPECT_TRUE(game.Find("FriendOnline")->IsActive());
    game.RunFor(6);
    EXPECT_FALSE(game.Find("FriendOnline")->IsActive());

    come("Bob", 2);
    AskForFriendship(SomePlayer("Cat", 3));
    EXPECT_FALSE(game.Find("FriendOnline")->IsActive()) << "the question has taken its place";
    // The question doesn't time out while the settings cover the menu: after 30 seconds it can
    // still be answered. Once the menu is back, 10 seconds are enough for it to go.
    game.RunFor(30);
    SceneManager::Unload(Scene::Settings);
    game.Settle();
    EXPECT_TRUE(game.CanTouch("Invitation/AcceptButton"));
    come("Dan", 4);
    EXPECT_FALSE(game.Find("FriendOnline")->IsActive());
    game.RunFor(10);
    EXPECT_FALSE(game.Find("Invitation")->IsActive());
}

}  // namespace
}  // namespace Vantrell::Game
