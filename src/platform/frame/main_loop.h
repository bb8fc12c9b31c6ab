// Shows a world in a window: hands over what the player does, runs the frames and keeps their pace.
#pragma once

#include "platform/frame/world.h"
#include "platform/window/window.h"

namespace Vantrell {

// Until the player closes the window or the world asks for the end.
void RunInWindow(World& world, Window& window);

}  // namespace Vantrell
