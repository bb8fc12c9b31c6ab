// The window with its OpenGL ES 3 context. One that is hidden draws without a display, for tests and pictures.
// Only src/platform knows what is behind it.
#pragma once

#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

#include "platform/window/input_event.h"
#include "platform/window/picture.h"

namespace Vantrell {

struct WindowOptions {
    std::string title;
    int width = 960;
    int height = 540;
    bool isHidden = false;
};

class Window {
public:
    explicit Window(const WindowOptions& options);  // throws std::runtime_error with what the system says
    ~Window();

    // In pixels; on dense displays more than was asked for.
    int GetWidth() const;
    int GetHeight() const;
    bool IsUpsideDown() const;  // the device is held the other way round

    // What happened since the last call. Also notes whether the player wants to close the window.
    std::vector<InputEvent> TakeEvents();
    bool IsClosed() const;
    bool IsInBackground() const;
    bool HasLostPicture() const;  // it was covered or hidden, and needs one even if nothing changed

    bool IsPaintedByProcessor() const;  // there is no graphics card, or no driver for it
    void SetTitle(const std::string& title);
    void SetVerticalSync(bool isOn);
    void Present();
    Picture ReadPicture() const;  // what was drawn since the last Present

private:
    struct Parts;
    std::unique_ptr<Parts> _parts;
};

// Typed text comes only while it is shown; on a desktop there is nothing to see. Without a window nothing happens.
void ShowSystemKeyboard(bool isShown);

}  // namespace Vantrell
