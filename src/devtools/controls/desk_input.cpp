/*
 * Goes through the frame's input events once, and keeps the pointer's last place and the state of
 * the modifier keys for tools to read.
 */
#include "devtools/controls/desk_input.h"

#include "platform/frame/world.h"

namespace Vantrell::Game {

// Before the touches, whose handlers ask it.
const FrameSystemType<DeskInput> DeskInput::Type({FrameStage::Input}, -1);

const DeskInput& DeskInput::Get() { return Current<World>().Get<DeskInput>(); }

void DeskInput::Run(FrameStage) {
    using Kind = InputEvent::Kind;
    WasPressed = false;
    for (const InputEvent& input : Current<World>().GetInput()) {
        if (input.kind == Kind::TouchDown || input.kind == Kind::TouchMove) Pointer = input.place;
        WasPressed |= input.kind == Kind::TouchDown;
        // Only key events change the modifiers, so they stay as they were through frames without
        // any.
        if (input.kind != Kind::KeyDown && input.kind != Kind::KeyUp) continue;
        IsControlHeld = input.withControl;
        IsShiftHeld = input.withShift;
    }
}

}  // namespace Vantrell::Game
