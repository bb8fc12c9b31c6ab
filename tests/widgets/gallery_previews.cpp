/*
 * Lists the named previews of the widgets, each with a function that brings a fresh game into the
 * wanted state and, for some, a number as well. Most entries share GalleryAfter, which opens the
 * gallery and taps its way to a page.
 */
#include "model/items/inventory.h"
#include "support/screens/previews.h"
#include "widgets/screens/network_warning.h"

namespace Vantrell::Game {

namespace {

// The gallery after these taps.
auto GalleryAfter(std::vector<std::string> taps) {
    // The taps are captured by copy because the function runs long after GalleryAfter has
    // returned. The wait comes before each tap, so nothing runs here after the last one.
    return [=](TestGame& game) {
        game.Open("Gallery");
        for (const std::string& path : taps) {
            game.RunFor(0.6);
            game.Tap(path);
        }
    };
}

void LoseConnection(TestGame& game) {
    game.Open("GalleryScreen");
    NetworkWarning::Load();
}

// An empty list of taps leaves the gallery on the page it opens with. The two network warnings
// share one setup and differ only in their number.
const Previews galleryPreviews{
    {"Gallery/Buttons", GalleryAfter({})},
    {"Gallery/Bubble", GalleryAfter({"OpenBubble"})},
    {"Gallery/Dialogue", GalleryAfter({"OpenDialogue"})},
    {"Gallery/Popups", GalleryAfter({"PopupsTab"})},
    {"Gallery/Question", GalleryAfter({"PopupsTab", "Question"})},
    {"Gallery/Letters", GalleryAfter({"LettersTab"})},
    {"Gallery/Pictures", GalleryAfter({"PicturesTab"})},
    {"Gallery/Lists", GalleryAfter({"ListsTab"})},
    {"Gallery/Frames", GalleryAfter({"FramesTab"})},
    {"Gallery/Popup", GalleryAfter({"FramesTab", "OpenPopup"})},
    {"Gallery/Screen", GalleryAfter({"FramesTab", "OpenScreen"})},
    {"Gallery/Rewards", GalleryAfter({"RewardsTab"})},
    {"Gallery/FlyingCoins", GalleryAfter({"RewardsTab", "Progress", "Earn"}), 0.7},
    {"Gallery/Spent",
     [](TestGame& game) {
         // The coins are set before the gallery opens, so 1250 is the amount it starts from.
         Storage::Inventory->SetItem(Items::Coins, 1250);
         GalleryAfter({"RewardsTab", "Spend"})(game);
     },
     0.5},
    {"Gallery/FloatMessage", GalleryAfter({"RewardsTab", "Message"})},
    {"NetworkWarning/Waiting", LoseConnection},
    {"NetworkWarning/GivenUp", LoseConnection, 31},
    {"Looks", [](TestGame& game) { game.Open("Looks"); }},
    {"Motions", [](TestGame& game) { game.Open("Motions"); }},
};

}  // namespace

}  // namespace Vantrell::Game
