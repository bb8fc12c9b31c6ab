/*
 * Opens the galleries of players and products in the states that the previews show. The helpers
 * return functions, so that a preview's setup runs only when it is called with a game. For
 * players, the account and the currencies are stored first, then the gallery is opened and given
 * 0.6 seconds, and last comes the deed that sets the preview apart.
 */
#include "model/account/player_account.h"
#include "model/items/inventory.h"
#include "model/social/friends_state.h"
#include "model/social/party_state.h"
#include "support/screens/previews.h"

namespace Vantrell::Game {

namespace {

void OpenPlayersGallery(TestGame& game) {
    Storage::Account->SetPlayerId("me");
    Storage::Account->SetUsername("Pip");
    Storage::Inventory->SetItem(Items::Coins, 1'284'500);
    Storage::Inventory->SetItem(Items::Gems, 45);
    game.Open("GalleryPlayers");
    game.RunFor(0.6);
}

// Makes a new friend at each call, so the previews do not share one that a game could change.
std::shared_ptr<Friend> Clementine() {
    return std::make_shared<Friend>(
        Friend{.PlayerId = "mate", .Username = "Clementine", .Picture = 11001, .State = PlayerOnlineState::Online});
}

// The deed is copied into the function and runs once the gallery is open, so that its widgets see
// the change happen.
auto PlayersAfter(std::function<void(TestGame&)> deed) {
    return [=](TestGame& game) {
        OpenPlayersGallery(game);
        deed(game);
    };
}

auto CloseLookAt(std::string thing) {
    return [=](TestGame& game) {
        game.Open("GalleryProducts");
        game.RunFor(0.6);
        // The buttons are named after what they show: Hat taps HatChoice.
        game.Tap(thing + "Choice");
    };
}

const Previews playersPreviews{
    {"PassPreview/Coins", CloseLookAt("Coins")},
    {"PassPreview/Basket", CloseLookAt("Basket")},
    {"PassPreview/Animal", CloseLookAt("Animal")},
    {"PassPreview/Running",
     [](TestGame& game) {
         // Builds the function and calls it at once, as tapping Run needs the preview of the
         // animal to be open.
         CloseLookAt("Animal")(game);
         game.RunFor(0.3);
         game.Tap("Animal/Run");
     }},
    {"PassPreview/Hat", CloseLookAt("Hat")},
    {"PassPreview/Glasses", CloseLookAt("Glasses")},
    {"PassPreview/Shirt", CloseLookAt("Shirt")},
    {"PassPreview/Shoes", CloseLookAt("Shoes")},
    {"PassPreview/Dance", CloseLookAt("Dance")},
    {"Players/Plates", OpenPlayersGallery},
    {"Players/Actions", PlayersAfter([](TestGame& game) { game.Tap("Rival"); })},
    {"Players/Flash", PlayersAfter([](TestGame& game) { game.Tap("Win"); }), 1.9},
    {"Players/AfterRace", PlayersAfter([](TestGame& game) { game.Tap("Win"); }), 6},
    {"Players/FriendOnline", PlayersAfter([](TestGame&) { Storage::Friends->Friends.Add(Clementine()); })},
    {"Players/FriendRequest", PlayersAfter([](TestGame&) { Storage::Friends->FriendRequests.Add(Clementine()); })},
    {"Players/PartyInvite", PlayersAfter([](TestGame&) {
         Storage::Party->AddInvite({"stranger", "Old Bramble"});
     })},
};

}  // namespace

}  // namespace Vantrell::Game
