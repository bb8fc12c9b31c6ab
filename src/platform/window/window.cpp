/*
 * Opens a window through SDL, gives it an OpenGL ES context and turns the system's events into the
 * game's own. Parts holds all that SDL hands out, together with a few flags. TakeEvents drains
 * SDL's queue through Parts::Take, which either adds an InputEvent to the list or changes a flag,
 * so the answers of IsClosed and IsInBackground are only as fresh as the last TakeEvents. Present
 * shows what was drawn and clears the note of a lost picture; ReadPicture has to come before it.
 * Places are turned from SDL's, counted from the top, into pixels from the bottom on the way in.
 */
#include "platform/window/window.h"

#include <GLES3/gl3.h>
#include <SDL2/SDL.h>
#include <algorithm>
#include <malloc.h>
#include <optional>
#include <stdexcept>
#include <string_view>

namespace {
// Set once the video system has started and never reset, since the search for leaks runs at exit,
// when the window may be long gone.
bool hasUsedDriver = false;
}

#if defined(__has_feature)
#if __has_feature(address_sanitizer)
// Graphics drivers leave memory behind when they are unloaded, and the search for leaks can't tell it from ours. So
// only programs that never open a window are searched, such as most tests.
extern "C" int __lsan_is_turned_off() { return hasUsedDriver; }
#endif
#endif

namespace Vantrell {

namespace {

void Expect(bool isFine, const char* what) {
    if (!isFine) throw std::runtime_error(std::string(what) + ": " + SDL_GetError());
}

Key KeyOf(SDL_Keycode code) {
    switch (code) {
        case SDLK_ESCAPE:
        case SDLK_AC_BACK:
            return Key::Escape;
        case SDLK_RETURN:
        case SDLK_KP_ENTER:
            return Key::Enter;
        case SDLK_BACKSPACE:
            return Key::Backspace;
        case SDLK_DELETE:
            return Key::Delete;
        case SDLK_TAB:
            return Key::Tab;
        case SDLK_SPACE:
            return Key::Space;
        case SDLK_LEFT:
            return Key::Left;
        case SDLK_RIGHT:
            return Key::Right;
        case SDLK_UP:
            return Key::Up;
        case SDLK_DOWN:
            return Key::Down;
        case SDLK_HOME:
            return Key::Home;
        case SDLK_END:
            return Key::End;
        default:
            return Key::Other;
    }
}

// A letter that isn't Latin goes by its key's place, since keys and shortcuts are named by Latin letters.
char32_t LetterOf(const SDL_Keysym& key) {
    constexpr SDL_Keycode lastLatin = 0x24F;
    // Control characters have no letter, nor have keys such as arrows, whose codes SDL builds from
    // the scancode and marks with this bit.
    if (key.sym < ' ' || key.sym & SDLK_SCANCODE_MASK) return 0;
    const bool isLetterKey = key.scancode >= SDL_SCANCODE_A && key.scancode <= SDL_SCANCODE_Z;
    // For example, the key at the place of S gives U+044B on a Russian layout. That is above
    // 0x24F, and the key is 18 places after A, so the result is 's'. A letter such as U+00E9 stays
    // as it is.
    if (key.sym > lastLatin && isLetterKey) return U'a' + static_cast<char32_t>(key.scancode - SDL_SCANCODE_A);
    return static_cast<char32_t>(key.sym);
}

// In the middle of what panels leave free. On a small display the window keeps its shape, and all of it can be seen.
SDL_Rect FitToDisplay(const WindowOptions& options) {
    constexpr int centred = SDL_WINDOWPOS_CENTERED, titleBar = 40;  // at most
    SDL_Rect room;
    // A hidden window needs no fitting, and without known bounds there is nothing to fit to: both
    // get the size asked for.
    if (options.isHidden || SDL_GetDisplayUsableBounds(0, &room) != 0)
        return {centred, centred, options.width, options.height};
    room.h -= titleBar;
    // The 1 keeps a window from growing beyond its wish. If 960 x 540 is asked for and 720 x 600
    // is free, 560 are left below the title bar, the scale is min(1, 0.75, 1.04) = 0.75, and the
    // window gets 720 x 405, 77 below the top of the room.
    const float scale = std::min({1.0f, static_cast<float>(room.w) / static_cast<float>(options.width),
                                  static_cast<float>(room.h) / static_cast<float>(options.height)});
    const int width = static_cast<int>(static_cast<float>(options.width) * scale);
    const int height = static_cast<int>(static_cast<float>(options.height) * scale);
    return {room.x + (room.w - width) / 2, room.y + (room.h - height) / 2, width, height};
}

}  // namespace

// Owns the window, its context and the use of SDL's video system. Its flags are set by Take and
// read by Window's methods.
struct Window::Parts {
    explicit Parts(const WindowOptions& options) {
        // Hints for the driver must be there before SDL_InitSubSystem, which chooses it.
        if (options.isHidden) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");        // a finger comes once, as a touch
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // the click that returns to the window counts, too
        Expect(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0, "The display can't be used");
        hasVideo = hasUsedDriver = true;
        // Where no display answers, the system would take this one, and leave an invisible game running.
        if (!SDL_GetHint(SDL_HINT_VIDEODRIVER) && std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen") {
            // Who asked for this driver doesn't get here: a hidden window has set the hint above,
            // and SDL_GetHint also sees the environment variable of that name.
            SDL_QuitSubSystem(SDL_INIT_VIDEO);
            throw std::runtime_error(
                "No display can be reached. Without one, ./play --preview Race/Fight --shot race.png takes a picture, "
                "and ./test plays the whole game.");
        }
        // SDL applies these attributes to windows and contexts made afterwards, so they have to
        // stand before SDL_CreateWindow.
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
        SDL_GL_SetAttribute(SDL_GL_ALPHA_SIZE, 8);
        SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);  // it only gets finished pictures
        Uint32 flags = SDL_WINDOW_OPENGL;
        // A hidden window goes without high density, so its picture has just the size that was
        // asked for.
        flags |= options.isHidden ? Uint32{SDL_WINDOW_HIDDEN} : SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
        const SDL_Rect place = FitToDisplay(options);
        window = SDL_CreateWindow(options.title.c_str(), place.x, place.y, place.w, place.h, flags);
        Expect(window, "The window can't be opened");
        context = SDL_GL_CreateContext(window);
        Expect(context, "OpenGL ES 3 can't be used");
    }
    ~Parts() {
        // The reverse of the order in which they were made: the context needs its window, and both
        // need the video system.
        if (context) SDL_GL_DeleteContext(context);
        if (window) SDL_DestroyWindow(window);
        if (hasVideo) SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
    Parts(const Parts&) = delete;

    // From the system's points, counted from the top, to pixels from the bottom.
    Vector2 PlaceOf(float x, float y) const {
        int points = 1, pixels = 1, height = 1;
        SDL_GetWindowSize(window, &points, nullptr);
        SDL_GL_GetDrawableSize(window, &pixels, &height);
        // In a window 960 points and 1920 pixels wide the density is 2. With a height of 1080
        // pixels, the point (100, 40) becomes (200, 1000). The lower bound of 1 keeps the division
        // from meeting zero.
        const float density = static_cast<float>(pixels) / static_cast<float>(std::max(points, 1));
        return {x * density, static_cast<float>(height) - y * density};
    }
    Vector2 PlaceOf(const SDL_TouchFingerEvent& finger) const {
        int width = 1, height = 1;
        SDL_GL_GetDrawableSize(window, &width, &height);
        // SDL gives fingers as fractions of the window, so no density is needed: (0.25, 0.25) in
        // 1920 x 1080 pixels is (480, 810).
        return {finger.x * static_cast<float>(width), (1 - finger.y) * static_cast<float>(height)};
    }

    // F11 and Alt+Enter fill the screen, or bring the window back, and the game hears nothing of them.
    bool SwitchesFullScreen(const SDL_KeyboardEvent& event) {
        const SDL_Keysym& key = event.keysym;
        // From the press that switched until its release, all events of this key are swallowed, or
        // the game would get repeats and a release without a press. It is known by its scancode,
        // so Alt may be let go before Enter.
        if (switchKey == key.scancode) {
            if (event.type == SDL_KEYUP) switchKey.reset();
            return true;
        }
        const bool isSwitch = key.sym == SDLK_F11 || (KeyOf(key.sym) == Key::Enter && key.mod & KMOD_ALT);
        // If Enter went down before Alt, the game has already heard of the press. Its repeats and
        // its release are therefore passed on and switch nothing.
        if (!isSwitch || event.type == SDL_KEYUP || event.repeat) return false;
        switchKey = key.scancode;
        const Uint32 flags = SDL_GetWindowFlags(window);
        const bool isFull = flags & SDL_WINDOW_FULLSCREEN;
        // Noted only on the way to full screen, because on the way back the flags describe the
        // full window and not the earlier one.
        if (!isFull) wasMaximized = flags & SDL_WINDOW_MAXIMIZED;
        SDL_SetWindowFullscreen(window, isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
        if (isFull && wasMaximized) SDL_MaximizeWindow(window);
        return true;
    }

    // Adds at most one InputEvent for each system event. The helpers read the union member that
    // belongs to the event's type, so each may be called only in the matching cases.
    void Take(const SDL_Event& event, std::vector<InputEvent>& taken) {
        using Kind = InputEvent::Kind;
        const auto isLeft = [&] { return event.button.button == SDL_BUTTON_LEFT; };
        const auto mouse = [&](Kind kind, int x, int y) {
            // The touch keeps its default id, Mouse, by which it differs from fingers.
            taken.push_back({.kind = kind, .place = PlaceOf(static_cast<float>(x), static_cast<float>(y))});
        };
        const auto finger = [&](Kind kind) {
            taken.push_back({.kind = kind, .touch = event.tfinger.fingerId, .place = PlaceOf(event.tfinger)});
        };
        const auto key = [&](Kind kind) {
            // This must come first: a key that switches the screen leaves no event behind.
            if (SwitchesFullScreen(event.key)) return;
            const SDL_Keycode code = event.key.keysym.sym;
            taken.push_back({.kind = kind,
                             .key = KeyOf(code),
                             .letter = LetterOf(event.key.keysym),
                             .withShift = (event.key.keysym.mod & KMOD_SHIFT) != 0,
                             .withControl = (event.key.keysym.mod & KMOD_CTRL) != 0});
        };
        switch (event.type) {
            case SDL_QUIT:
                isClosed = true;
                break;
            case SDL_APP_DIDENTERBACKGROUND:
                isInBackground = true;
                break;
            case SDL_APP_WILLENTERFOREGROUND:
                isInBackground = false;
                break;
            case SDL_WINDOWEVENT:
                // Added with |=, so that a later window event of another kind can't wipe out the
                // note before Present has answered it.
                hasLostPicture |= event.window.event == SDL_WINDOWEVENT_EXPOSED;
                // This event also comes when the program itself changes the size, as the switch to
                // full screen does. It carries no size: GetWidth and GetHeight tell the new one.
                if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) taken.push_back({.kind = Kind::Resize});
                if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) isInBackground = true;
                if (event.window.event == SDL_WINDOWEVENT_RESTORED) isInBackground = false;
                break;
            case SDL_MOUSEBUTTONDOWN:
                if (isLeft()) mouse(Kind::TouchDown, event.button.x, event.button.y);
                break;
            case SDL_MOUSEBUTTONUP:
                if (isLeft()) mouse(Kind::TouchUp, event.button.x, event.button.y);
                break;
            case SDL_MOUSEMOTION:
                // Moves are reported with no button held, too, so a TouchMove of the mouse needn't
                // follow a TouchDown.
                mouse(Kind::TouchMove, event.motion.x, event.motion.y);
                break;
            case SDL_MOUSEWHEEL:
                mouse(Kind::Scroll, event.wheel.mouseX, event.wheel.mouseY);
                // The event that mouse() has just added is the last one, and gets the fractions of
                // fine wheels and touchpads as well.
                taken.back().amount = {event.wheel.preciseX, event.wheel.preciseY};
                break;
            case SDL_FINGERDOWN:
                finger(Kind::TouchDown);
                break;
            case SDL_FINGERMOTION:
                finger(Kind::TouchMove);
                break;
            case SDL_FINGERUP:
                finger(Kind::TouchUp);
                break;
            case SDL_KEYDOWN:
                key(Kind::KeyDown);
                break;
            case SDL_KEYUP:
                key(Kind::KeyUp);
                break;
            case SDL_TEXTINPUT:
                taken.push_back({.kind = Kind::Text, .text = event.text.text});
                break;
            default:
                break;
        }
    }

    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    std::optional<SDL_Scancode> switchKey;  // while it is down
    bool wasMaximized = false;              // before it filled the screen
    bool hasVideo = false;
    bool isClosed = false;
    bool isInBackground = false;
    bool hasLostPicture = false;
};

// The limit is 6 MiB: 1920 x 1080 pixels of four bytes take about 7.9 MiB and get a block of their
// own, 1024 x 1024 take 4 MiB and don't. Setting it also stops glibc from moving the limit by
// itself.
Window::Window(const WindowOptions& options) : _parts(std::make_unique<Parts>(options)) {
    // Large pictures come and go with the screens. In a block of its own, each is given back to the system at once; if
    // smaller ones were too, screens would wait for fresh memory as they open.
    mallopt(M_MMAP_THRESHOLD, 6 << 20);
}
// Defined here, where Parts is complete, since unique_ptr needs that to delete it.
Window::~Window() = default;

int Window::GetWidth() const {
    int width = 0;
    // Asked anew at each call, so the answer follows resizing and the switch to full screen.
    SDL_GL_GetDrawableSize(_parts->window, &width, nullptr);
    return width;
}

int Window::GetHeight() const {
    int height = 0;
    SDL_GL_GetDrawableSize(_parts->window, nullptr, &height);
    return height;
}

bool Window::IsUpsideDown() const {
    const SDL_DisplayOrientation turn = SDL_GetDisplayOrientation(SDL_GetWindowDisplayIndex(_parts->window));
    return turn == SDL_ORIENTATION_LANDSCAPE_FLIPPED || turn == SDL_ORIENTATION_PORTRAIT_FLIPPED;
}

std::vector<InputEvent> Window::TakeEvents() {
    std::vector<InputEvent> taken;
    for (SDL_Event event; SDL_PollEvent(&event);) _parts->Take(event, taken);
    return taken;
}

bool Window::IsPaintedByProcessor() const {
    // Needs the current context that Parts has made, as glGetString gives null without one. The
    // two names below are Mesa's software renderers.
    const std::string_view driver = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    return driver.find("llvmpipe") != driver.npos || driver.find("softpipe") != driver.npos;
}

// In the background this stays true whatever Present does, since that clears only the first flag.
bool Window::HasLostPicture() const { return _parts->hasLostPicture || _parts->isInBackground; }
bool Window::IsClosed() const { return _parts->isClosed; }
bool Window::IsInBackground() const { return _parts->isInBackground; }

void Window::SetTitle(const std::string& title) { SDL_SetWindowTitle(_parts->window, title.c_str()); }

void Window::SetVerticalSync(bool isOn) { SDL_GL_SetSwapInterval(isOn ? 1 : 0); }

void Window::Present() {
    SDL_GL_SwapWindow(_parts->window);
    _parts->hasLostPicture = false;
    // Where no display asks for the picture, the driver would leave it undone.
    if (SDL_GetWindowFlags(_parts->window) & SDL_WINDOW_HIDDEN) glFinish();
}

Picture Window::ReadPicture() const {
    Picture image{GetWidth(), GetHeight(), {}};
    image.Pixels.resize(static_cast<size_t>(image.Width) * image.Height);
    // Framebuffer 0 is the window's own; another may be bound for reading from earlier drawing.
    // The binding stays changed afterwards.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
    // Rows must follow each other without gaps, as Pixels has no room for padding.
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, image.Width, image.Height, GL_RGBA, GL_UNSIGNED_BYTE, image.Pixels.data());
    // OpenGL begins with the lowest row.
    for (int y = 0; y < image.Height / 2; ++y) {
        // Each row of one half changes places with its mirror image. Of five rows, 0 and 4 are
        // swapped, then 1 and 3, and row 2 stays.
        std::swap_ranges(&image.Pixels[static_cast<size_t>(y) * image.Width],
                         &image.Pixels[static_cast<size_t>(y) * image.Width] + image.Width,
                         &image.Pixels[static_cast<size_t>(image.Height - 1 - y) * image.Width]);
    }
    return image;
}

void ShowSystemKeyboard(bool isShown) {
    // There is no Window at hand here, so SDL's video system is asked instead.
    if (SDL_WasInit(SDL_INIT_VIDEO)) isShown ? SDL_StartTextInput() : SDL_StopTextInput();
}

}  // namespace Vantrell
