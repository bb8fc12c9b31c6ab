// What tools want to know of mouse and keyboard, and a game for fingers doesn't: where the mouse hovers, and whether
// Control or Shift is down.
#pragma once

#include "platform/frame/frame_system.h"
#include "platform/objects/geometry.h"

namespace Vantrell::Game {

class DeskInput final : public FrameSystem {
public:
    static const FrameSystemType<DeskInput> Type;
    static const DeskInput& Get();

    Vector2 Pointer;          // in pixels; of the mouse or the last finger
    bool WasPressed = false;  // in this frame, anywhere
    bool IsControlHeld = false, IsShiftHeld = false;

private:
    void Run(FrameStage) override;
};

}  // namespace Vantrell::Game
