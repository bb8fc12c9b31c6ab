// Shows a world in a window: hands over what the player does, runs the frames and keeps their pace.
#pragma once

#include "platform/frame/world.h"
#include "platform/window/window.h"

namespace Vantrell {

// Until the player closes the window, the world asks for the end or the system does. The log says which.
void RunInWindow(World& world, Window& window);

}  // namespace Vantrell
