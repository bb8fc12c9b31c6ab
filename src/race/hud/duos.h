// What the displays add in a race of two against two.
#pragma once

#include "platform/objects/component.h"

namespace Vantrell::Game {

// Where the display tells what the team mate holds. Null outside such a race, and once the mate is home.
Transform* FindMatesIndicator();

// For a player who is home while the team mate still runs.
class SpectateButton final : public Component {
public:
    static const ObjectType<SpectateButton> Type;

    static bool SpectateButtonPressed();

private:
    void OnCreate() override;
    void OnLateFrame() override;
    void SpectateButtonClick() { _isPressed = true; }

    Ref<SceneObject> _button, _spectateOverlayContent;
    bool _isPressed = false;
};

}  // namespace Vantrell::Game
