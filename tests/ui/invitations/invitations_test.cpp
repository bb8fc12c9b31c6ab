#include <gmock/gmock.h>

#include "model/social/friends_state.h"
#include "support/fake_servers.h"
#include "support/screens/previews.h"
#include "ui/menu/invitations/invite_friend_popup.h"

namespace Vantrell::Game {

namespace {

TEST(InviteFriends, FollowsWhoIsOnlineAndInvitesNobodyElse) {
    TestGame game;
    ShowPreview("Invitations/Typical", game);
    const auto tapLastFriend = [&] { game.TapAt(game.PlaceOf("ShareLink") + Vector2(0, 60)); };
    Storage::Friends->FriendStateChanges = {{"7", PlayerOnlineState::Offline}, {"42", PlayerOnlineState::Online}};
    Storage::Friends->ApplyStateChanges();
    game.RunFrames(1);

    tapLastFriend();
    EXPECT_FALSE(Storage::Party->HasPendingInvite("7"));
    EXPECT_TRUE(game.Find("InviteFriends")->IsActive());

    Storage::Friends->FriendStateChanges = {{"7", PlayerOnlineState::Online}};
    Storage::Friends->ApplyStateChanges();
    game.RunFor(1);
    tapLastFriend();
    EXPECT_TRUE(Storage::Party->HasPendingInvite("7"));
    EXPECT_FALSE(game.Find("InviteFriends")->IsActive());
}

TEST(InviteFriends, ClosesAtATouchOutsideOrAtEscape) {
    TestGame game;
    ShowPreview("Invitations/Empty", game);
    SceneObject& popup = *game.Find("InviteFriends");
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
