#include "platform/window/window.h"

#include <GLES3/gl3.h>
#include <gtest/gtest.h>

namespace Vantrell {

namespace {

TEST(Window, DrawsWithoutADisplay) {
    Window window({.title = "Test", .width = 40, .height = 20, .isHidden = true});
    glClearColor(1, 0.4f, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glEnable(GL_SCISSOR_TEST);
    glScissor(0, 10, 20, 10);  // the upper left quarter
    glClearColor(0, 0, 1, 1);
    glClear(GL_COLOR_BUFFER_BIT);

    const Picture picture = Picture::FromPng(window.ReadPicture().ToPng());
    EXPECT_EQ(picture.Width, 40);
    EXPECT_EQ(picture.Height, 20);
    EXPECT_EQ(picture.At(0, 0), (Picture::Pixel{0, 0, 255, 255}));
    EXPECT_EQ(picture.At(39, 0), (Picture::Pixel{255, 102, 0, 255}));
    EXPECT_EQ(picture.At(0, 19), (Picture::Pixel{255, 102, 0, 255}));
}

TEST(Picture, RefusesWhatIsNoPicture) { EXPECT_THROW(Picture::FromPng("no picture"), std::runtime_error); }

}  // namespace

}  // namespace Vantrell
