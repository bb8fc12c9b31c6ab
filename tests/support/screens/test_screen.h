// A stage that can draw real pixels, without a display. Drawing is slow, so only the frames of pictures are drawn.
//   TestScreen<TestGame> screen(320, 180);
//   screen.Stage.Open("Shop");
//   const Picture picture = screen.TakePicture();
#pragma once

#include "platform/window/window.h"
#include "support/screens/test_stage.h"

namespace Vantrell {

template <std::derived_from<TestStage> Fixture = TestStage>
class TestScreen {
public:
    TestScreen(int width, int height) : _window({.title = "Test", .width = width, .height = height, .isHidden = true}) {
        Stage.Resize(width, height);
    }

    Picture TakePicture() {
        const bool hadPicture = std::exchange(Stage.World.Screen.HasPicture, true);
        Stage.RunFrames(1);
        Stage.World.Screen.HasPicture = hadPicture;
        return _window.ReadPicture();
    }

private:
    Window _window;

public:
    Fixture Stage;
};

}  // namespace Vantrell
