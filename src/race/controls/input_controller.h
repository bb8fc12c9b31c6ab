// Turns the controls on the screen and the keys W, up and S into the local runner's inputs.
#pragma once

#include "foundation/event.h"
#include "platform/objects/component.h"
#include "platform/touch/keyboard.h"
#include "race/controls/held_button.h"
#include "simulation/input/qelm_input.h"

namespace Vantrell::Game {

class InputController final : public Component {
public:
    static const ObjectType<InputController> Type;

    Qelm::QelmInput GatherSetInput(int frame);

private:
    void OnCreate() override;
    void OnKey(Keyboard::AnyKey key, bool isDown);

    HeldButton _jumpKeys, _slamKey;
    Subscription _keys;
};

}  // namespace Vantrell::Game
