/*
 * Plays through the inbox page of the social screen in a simulated game, with fake servers
 * answering. A test puts invitations into Storage or lets the server deliver a letter, gives the
 * screen frames to catch up, and then taps objects by name. What it checks is the page itself, the
 * requests the server received and what is left in Storage. Requests and letters that arrive while
 * the page is open matter as much as those that wait there beforehand.
 */
#include <gmock/gmock.h>

#include "model/messages/purchases.h"
#include "support/log_capture.h"
#include "ui/friends/social_players.h"
#include "ui/social/clans/clan_inspect.h"
#include "ui/social/clans/clans_screen.h"
#include "ui/social/inbox/inbox_container.h"
#include "widgets/screens/network_warning.h"

namespace Vantrell::Game {
namespace {

class InboxScreen : public testing::Test {
protected:
    void Open() { OpenSocial(game, SocialCategory::Inbox); }
    // The order counts: the letter's row must have been drawn, by the frame that Deliver runs,
    // before it can be tapped.
    void OpenGift() {
        Open();
        Deliver();
        game.TapAndSettle("Message/Gift");
    }
    // The reward has two entries, 500 of item 101 and one of -5, but the gift test expects a
    // single attachment, so the second entry must not be displayed.
    void Deliver() {
        server.Answer<GetDirectMessageInboxRequest>(
            GetDirectMessageInboxResponse{{LetterAbout("WELCOME", TimeSpan::FromSeconds(90), {{101, 500}, {-5, 1}})}});
        game.RunFrames(1);
    }
    // The section must be on the page and carry an InboxContainer, because both pointers are
    // followed unchecked.
    bool IsUnfolded(std::string_view section) {
        return game.Find(section)->GetComponent<InboxContainer>()->IsToggled();
    }
    void LoseConnection() {
        // A mark other than 0, so that a test that finds 0 later knows that the tap made offline
        // has reset it.
        NetworkWarning::DontStartBefore() = 1000;
        server.GoOffline();
    }

    TestGame game;
    // Signing in needs the game, so this member has to stay declared below it.
    FakeServers& server = SignInWithFriends(game);
};

TEST_F(InboxScreen, UnfoldsTheMostUrgentSectionUnlessAnotherWasLast) {
    InviteToParty(UsualFriends()[1]);
    for (int code = 0; code < 12; ++code) AskForFriendship(SomePlayer("Hazel", 300 + code));
    Open();
    EXPECT_TRUE(IsUnfolded("PartyInvites"));
    EXPECT_FALSE(IsUnfolded("FriendRequests"));
    game.Tap("FriendRequests/Header");
    // It must not fold again what the first tap unfolded, or the wrong section would be remembered
    // for the next opening.
    game.Tap("FriendRequests/Header");  // a double click
    EXPECT_EQ(game.TextOf("FriendRequests/Header"), "Friend requests (12)");
    // The header counts all 12 requests, while the list stops at 10 rows.
    EXPECT_EQ(game.Find("FriendRequests/Rows")->GetChildCount(), 10);

    game.Tap("Social/BackButton");
    Open();
    // The party invitation is still waiting, but the section unfolded last now goes before the
    // more urgent one.
    EXPECT_FALSE(IsUnfolded("PartyInvites"));
    EXPECT_TRUE(IsUnfolded("FriendRequests"));
}

TEST_F(InboxScreen, UnfoldsClanInvitationsForWhomComesFromTheClans) {
    // Gives the inbox a second section, so that unfolding the clan invitations is a real choice.
    AskForFriendship(SomePlayer("Hazel", 311));
    Storage::Clan->ClanInvites.Add({AppleThieves(), UsualFriends()[1]});
    ClansScreen::Load(ClanContext::FindCreateBase);
    game.Settle();
    game.TapAndSettle("Invitations");
    EXPECT_TRUE(IsUnfolded("ClanInvites"));
    EXPECT_FALSE(IsUnfolded("FriendRequests"));
}

TEST_F(InboxScreen, InvitationsAreAnsweredAsTheyCome) {
    Open();
    game.Tap("Nothing/ToFriends");
    EXPECT_TRUE(game.CanTouch("SearchBar/Search"));
    game.Tap("InboxTab");
    AskForFriendship(SomePlayer("Hazel", 311));
    InviteToParty(SomePlayer("Hazel", 311));
    game.RunFrames(1);
    game.Tap("FriendRequest/Reject");
    EXPECT_EQ(server.Last<RemoveFriendInviteRequest>().PlayerId, "311");
    game.RunFrames(1);
    // The page is empty although Hazel had also sent a party invitation: rejecting the friend
    // request takes both away.
    EXPECT_TRUE(game.CanTouch("Nothing/ToFriends"));

    Storage::Clan->ClanInvites.Add({AppleThieves(), UsualFriends()[1]});
    game.RunFrames(1);
    game.Tap("ClanInvite/Reject");
    // The rejection names the sender, Clover with the id 7, whereas Accept below opens the clan c1
    // for inspection.
    EXPECT_EQ(server.Last<RemoveClanInviteRequest>().ClanInvite.PlayerId, "7");
    game.Tap("ClanInvite/Accept");
    EXPECT_EQ(ArgumentsOf<ClanInspectArguments>().ClanToInspect, "c1");
}

TEST_F(InboxScreen, WhatArrivesPushesNothingAwayThatThePlayerIsAboutToPress) {
    AskForFriendship(SomePlayer("Hazel", 311));
    Open();
    // Measured before the letter and the party invitation arrive, to be compared with the place
    // afterwards.
    const Vector2 accept = game.PlaceOf("FriendRequest/Accept");
    Deliver();
    EXPECT_TRUE(game.CanTouch("Message/Gift"));
    InviteToParty(UsualFriends()[1]);
    game.RunFrames(2);
    EXPECT_EQ(game.PlaceOf("FriendRequest/Accept"), accept);
    EXPECT_EQ(game.TextOf("PartyInvites/Header"), "Party invitations (1)");
    // A section that arrives on an open page comes folded, with only its header showing, so its
    // buttons need this tap first.
    game.Tap("PartyInvites/Header");
    EXPECT_TRUE(game.CanTouch("PartyInvite/Accept"));
}

TEST_F(InboxScreen, ADoubleClickAnswersOnePersonOnly) {
    AskForFriendship(SomePlayer("Hazel", 311));
    Open();
    const Vector2 firstAccept = game.PlaceOf("FriendRequest/Accept");
    AskForFriendship(SomePlayer("Birch", 312));
    game.RunFrames(1);
    // Taps a place and not a name: once the first request is gone, the other one moves under the
    // pointer, and the second press must not accept it.
    for (int press = 0; press < 2; ++press) game.TapAt(firstAccept);
    EXPECT_EQ(Storage::Friends->FriendRequests.Count(), 1);
    // After a second the same place takes presses again, and the remaining request can be
    // accepted.
    game.RunFor(1);
    game.TapAt(firstAccept);
    EXPECT_EQ(Storage::Friends->FriendRequests.Count(), 0);
}

TEST_F(InboxScreen, WhoJoinsAPartyIsTakenToIt) {
    InviteToParty(SomePlayer("Hazel", 311));  // no friend
    Open();
    EXPECT_THAT(game.TextOf("PartyInvite"), testing::HasSubstr("In a party"));
    game.Tap("PartyInvite/Accept");
    game.Settle();
    // The social screen is gone, because accepting leads out of it to the party.
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::Friends));
}

TEST_F(InboxScreen, ARequestThatIsAnsweredOfflineStays) {
    AskForFriendship(SomePlayer("Hazel", 311));
    Open();
    LoseConnection();
    game.Tap("FriendRequest/Accept");
    game.Tap("FriendRequest/Reject");
    // Neither tap may remove the request or make a friend while the server can't be reached.
    EXPECT_EQ(Storage::Friends->FriendRequests.Count(), 1);
    EXPECT_FALSE(Storage::Friends->IsFriend("311"));
    EXPECT_EQ(NetworkWarning::DontStartBefore(), 0);
}

TEST_F(InboxScreen, AGiftIsReadClaimedAndOnlyThenDeleted) {
    LogCapture log;
    log.Allow({"ErrorCallback for Prewarm request", "ClaimDirectMessage"});
    OpenGift();
    EXPECT_EQ(server.Last<ReadDirectMessageRequest>().Id, "WELCOME");
    EXPECT_EQ(game.Find("Attachments/Items")->GetChildCount(), 1);
    // The letter still holds its reward, and deleting it now would lose that.
    EXPECT_FALSE(game.CanTouch("Delete"));

    game.Tap("Claim");
    EXPECT_EQ(server.Last<ClaimDirectMessageRewardRequest>().Id, "WELCOME");
    server.Refuse<ClaimDirectMessageRewardRequest>(1);
    // Claiming brings up the reward scene over the letter, so the test removes it to get back to
    // the buttons.
    SceneManager::Unload(Scene::ItemReward);
    game.Settle();
    EXPECT_FALSE(game.CanTouch("Delete")) << "it would destroy the gift";
    game.Tap("Claim");
    server.Answer<ClaimDirectMessageRewardRequest>(ClaimDirectMessageResponse{"WELCOME", {{101, 500}}});
    SceneManager::Unload(Scene::ItemReward);
    game.Settle();
    game.Tap("Delete");
    EXPECT_EQ(server.Last<DeleteDirectMessageRequest>().Id, "WELCOME");
    game.Settle();
    EXPECT_THAT(game.TextOf("InboxPage"), testing::HasSubstr("No letters"));
}

TEST_F(InboxScreen, AGiftThatIsClaimedOfflineStays) {
    OpenGift();
    LoseConnection();
    game.Tap("Claim");
    // Offline, the claim must change nothing: the reward stays, no reward scene opens and the
    // button can be pressed again later.
    EXPECT_TRUE(Storage::DirectMessages->Messages[0]->HasUnclaimedReward());
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::ItemReward));
    EXPECT_TRUE(game.CanTouch("Claim"));
    EXPECT_EQ(NetworkWarning::DontStartBefore(), 0);
}

TEST_F(InboxScreen, TheBackKeyClosesTheLetterAndThenTheScreen) {
    OpenGift();
    game.Press(Key::Escape);
    game.Settle();
    // The first Escape closes only the letter, which makes its row in the list reachable again.
    EXPECT_TRUE(game.CanTouch("Message/Gift"));
    game.Press(Key::Escape);
    game.Settle();
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::Friends));
}

TEST_F(InboxScreen, AReminderOpensItsChestAndOutlastsAFreshInbox) {
    const auto reminder = std::make_shared<DirectMessage>(LetterAbout("UNCLAIMED_CHEST", {}, {{101, 1}, {13001, 1}}));
    Storage::DirectMessages->AddFake(reminder);
    Open();
    game.Tap("Message/Gift");
    // A fresh inbox with another letter arrives while the reminder is open; the tap on Claim must
    // still concern the reminder.
    Deliver();
    game.Settle();
    game.Tap("Claim");
    // The reminder was added on this side only, so no request may report it as read.
    EXPECT_EQ(server.Count(ReadDirectMessageRequest::RequestType), 0);
    // Asserted and not just expected, since the next line looks into the request.
    ASSERT_EQ(server.Count(ApplyProductRequest::RequestType), 1);
    EXPECT_EQ(server.Last<ApplyProductRequest>().ProductId, 13001);
}

}  // namespace
}  // namespace Vantrell::Game
