#include "support/screens/previews.h"

namespace Vantrell::Game {

namespace {

// The gallery after these taps.
auto GalleryAfter(std::vector<std::string> taps) {
    return [=](TestGame& game) {
        game.Open("Gallery");
        for (const std::string& path : taps) {
            game.RunFor(TimeSpan::FromSeconds(0.6));
            game.Tap(path);
        }
    };
}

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
    {"Looks", [](TestGame& game) { game.Open("Looks"); }},
};

}  // namespace

}  // namespace Vantrell::Game
