/*
 * Registers previews of the popup that invites friends: with nobody, with three friends and with a
 * hundred. Each one signs in with its list of friends, builds a small lobby scene around the popup
 * and shows it.
 */
#include "model/social/friends_state.h"
#include "support/fake_servers.h"
#include "support/screens/previews.h"
#include "ui/menu/invitations/invite_friend_popup.h"

namespace Vantrell::Game {

namespace {

using enum PlayerOnlineState;

Friend Somebody(std::string name, int code, int picture, PlayerOnlineState state, bool isFavorite = false) {
    return {.PlayerId = std::to_string(code),
            .Username = name,
            .UsernameCode = code,
            .Picture = picture,
            .Favorite = isFavorite,
            .State = state};
}

void OpenWith(TestGame& game, std::vector<Friend> friends) {
    AuthenticationResponse account = YoungAccount();
    account.Friends = friends;
    SignIn(account);
    // The states go through the queue of changes and take effect only when ApplyStateChanges runs,
    // which has to be before the popup is shown.
    for (const Friend& player : friends)
        Storage::Friends->FriendStateChanges.push_back({player.PlayerId, player.State});
    Storage::Friends->ApplyStateChanges();

    // The scene must be in place before the lobby is opened, as it holds the popup that is looked
    // up afterwards.
    game.Files["scenes/lobby.json"] = R"({"objects": [{"components": [{"component": "Canvas"}],
        "children": [{"template": "Widgets/Meadow"}, {"template": "Invitations/Popup"}]}]})";
    game.Open("Lobby");
    game.Find("InviteFriends")->GetComponent<InviteFriendPopup>()->Show();
}

const Previews invitationPreviews{
    {"Invitations/Empty", [](TestGame& game) { OpenWith(game, {}); }},
    {"Invitations/Typical",
     [](TestGame& game) {
         OpenWith(game, {Somebody("Bramble", 42, 10003, Offline), Somebody("Clover", 7, 11001, Online),
                         Somebody("Dot", 1290, 11002, Playing, true)});
     }},
    {"Invitations/Full",
     [](TestGame& game) {
         std::vector<Friend> friends;
         for (int i = 0; i < 100; ++i) {
             // Long names alternate, states run through the values 0 to 10, and the first two are
             // favorites. The codes 9900 to 9999 keep the ids distinct.
             friends.push_back(Somebody(i % 2 ? "Wilhelmina Wagtail" : "WWWWWWWWWWWWWWW", 9900 + i, 11000 + i % 7,
                                        static_cast<PlayerOnlineState>(i % 11), i < 2));
         }
         OpenWith(game, friends);
     }},
};

}  // namespace

}  // namespace Vantrell::Game
