// What the player does, as the window tells it. Places are in pixels from the lower left corner of the picture.
#pragma once

#include <cstdint>
#include <string>

#include "platform/objects/geometry.h"

namespace Vantrell {

enum class Key : uint8_t { Other, Escape, Enter, Backspace, Delete, Tab, Space, Left, Right, Up, Down, Home, End };

struct InputEvent {
    enum class Kind : uint8_t {
        TouchDown,
        TouchMove,
        TouchUp,
        TouchCancel,
        Scroll,   // Place is the pointer's, Amount how far the wheel turned
        KeyDown,  // the back key of a phone comes as Escape
        KeyUp,
        Text,  // typed on the keyboard of the system
        Resize,
    };
    static constexpr int64_t Mouse = -1;  // the id of the touch that stands for the left button

    Kind kind;
    int64_t touch = Mouse;
    Vector2 place{};
    Vector2 amount{};
    Key key = Key::Other;
    char32_t letter = 0;  // of a key that has one, in lower case
    std::string text{};
};

}  // namespace Vantrell
