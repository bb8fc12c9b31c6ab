// What the player does, as the window tells it. Places are in pixels from the lower left corner of the picture.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <utility>

#include "platform/objects/geometry.h"

namespace Vantrell {

enum class Key : uint8_t { Other, Escape, Enter, Backspace, Delete, Tab, Space, Left, Right, Up, Down, Home, End };
constexpr auto DeclaredNames(Key) {
    using enum Key;
    return std::array{std::pair{Other, "Other"},   std::pair{Escape, "Escape"},
                      std::pair{Enter, "Enter"},   std::pair{Backspace, "Backspace"},
                      std::pair{Delete, "Delete"}, std::pair{Tab, "Tab"},
                      std::pair{Space, "Space"},   std::pair{Left, "Left"},
                      std::pair{Right, "Right"},   std::pair{Up, "Up"},
                      std::pair{Down, "Down"},     std::pair{Home, "Home"},
                      std::pair{End, "End"}};
}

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
    bool withShift = false, withControl = false;
    std::string text{};
};

}  // namespace Vantrell
