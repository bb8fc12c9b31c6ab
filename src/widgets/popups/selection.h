// What closes when the player touches something else selects itself as it opens, is a Selectable, and asks this in
// every frame.
#pragma once

#include "platform/touch/touch_input.h"

namespace Vantrell::Game {

// Also when nothing is selected.
inline bool HasSelectionLeft(const SceneObject& area) {
    const SceneObject* selected = TouchInput::Get().GetSelected();
    return !selected || !selected->IsInside(&area);
}

}  // namespace Vantrell::Game
