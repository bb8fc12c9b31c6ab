/*
 * Tests the popup that invites friends, using the previews as starting points: it follows changes
 * of state, invites a friend and closes.
 */
#include <gmock/gmock.h>

#include "model/social/friends_state.h"
#include "support/fake_servers.h"
#include "support/screens/previews.h"
#include "ui/menu/invitations/invite_friend_popup.h"

namespace Vantrell::Game {

namespace {

TEST(InviteFriends, FollowsWhoIsOnlineAndInvitesTheOthersToo) {
    TestGame game;
    SignIn();
    ShowPreview("Invitations/Typical", game);
    // Turns the preview around: Clover was online and Bramble offline.
    Storage::Friends->FriendStateChanges = {{"7", PlayerOnlineState::Offline}, {"42", PlayerOnlineState::Online}};
    Storage::Friends->ApplyStateChanges();
    game.RunFrames(1);
    EXPECT_THAT(game.TextOf("InviteFriends"), testing::HasSubstr("Clover#7\nOffline"));

    game.TapAt(game.PlaceOf("ShareLink") + Vector2(0, 60));  // the last friend
    // Clover is offline by now and is invited all the same, after which the popup closes by
    // itself.
    EXPECT_TRUE(Storage::Party->HasPendingInvite("7"));
    EXPECT_FALSE(game.Find("InviteFriends")->IsActive());
}

TEST(InviteFriends, ClosesAtATouchOutsideOrAtEscape) {
    TestGame game;
    ShowPreview("Invitations/Empty", game);
    SceneObject& popup = *game.Find("InviteFriends");
    // A touch inside the popup, which must leave it open, unlike the one in the corner below.
    game.TapAt(game.PlaceOf("NoFriends"));
    EXPECT_TRUE(popup.IsActive());
    game.TapAt({10, 10});
    EXPECT_FALSE(popup.IsActive());

    popup.GetComponent<InviteFriendPopup>()->Show();
    game.RunFor(1);
    game.Press(Key::Escape);
    game.RunFrames(2);
    EXPECT_FALSE(popup.IsActive());
}

}  // namespace

}  // namespace Vantrell::Game
