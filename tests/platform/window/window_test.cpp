/*
 * Opens hidden windows, draws into them with plain OpenGL and feeds them keys through SDL's own
 * event queue. What was drawn is read back and sent through PNG, so the pixel checks cover writing
 * and parsing too. Key presses are pushed one at a time and must come back as one input event
 * each.
 */
#include "platform/window/window.h"

#include <GLES3/gl3.h>
#include <SDL2/SDL.h>
#include <gtest/gtest.h>
#include <stdexcept>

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
    // OpenGL counts rows from the bottom and the picture from the top, so the scissored rows 10 to
    // 19 are rows 0 to 9 here.
    EXPECT_EQ(picture.At(0, 0), (Picture::Pixel{0, 0, 255, 255}));
    EXPECT_EQ(picture.At(39, 0), (Picture::Pixel{255, 102, 0, 255}));
    EXPECT_EQ(picture.At(0, 19), (Picture::Pixel{255, 102, 0, 255}));
}

TEST(Window, TakesALetterThatIsNotLatinByItsPlace) {
    Window window({.title = "Test", .width = 40, .height = 20, .isHidden = true});
    const struct {
        SDL_Scancode place;
        SDL_Keycode written;
        char32_t letter;
    } keys[] = {
        {SDL_SCANCODE_D, 'd', U'd'},   {SDL_SCANCODE_D, U'ي', U'd'},           {SDL_SCANCODE_F, U'ф', U'f'},
        {SDL_SCANCODE_Q, 'a', U'a'},   {SDL_SCANCODE_LEFTBRACKET, U'ü', U'ü'}, {SDL_SCANCODE_M, ',', U','},
        {SDL_SCANCODE_F1, SDLK_F1, 0},
    };
    // Drains what opening the window has queued, or the first press wouldn't come back alone.
    window.TakeEvents();
    for (const auto& key : keys) {
        SDL_Event press{.type = SDL_KEYDOWN};
        press.key.keysym = {.scancode = key.place, .sym = key.written, .mod = 0, .unused = 0};
        SDL_PushEvent(&press);
        const std::vector<InputEvent> taken = window.TakeEvents();
        ASSERT_EQ(taken.size(), 1u);
        EXPECT_EQ(taken[0].letter, key.letter) << &key - keys;
    }
}

TEST(Picture, RefusesWhatIsNoPicture) { EXPECT_THROW(Picture::FromPng("no picture"), std::runtime_error); }

}  // namespace

}  // namespace Vantrell
