// Turns the controls on the screen into the local runner's inputs. W and up jump, also where no control is shown; all
// other keys are those of controls, and work when these do.
#pragma once

#include <vector>

#include "platform/touch/keyboard.h"
#include "race/controls/gesture.h"
#include "simulation/input/qelm_input.h"

namespace Vantrell::Game {

class InputController final : public Component {
public:
    static const ObjectType<InputController> Type;

    Qelm::QelmInput GatherSetInput(int frame);

private:
    struct JumpKey {
        Keyboard::AnyKey key;
        Ref<VantGesture> pressed{};  // the control that it holds down
        HeldButton alone{};          // where there is none
    };

    void OnCreate() override;
    void OnKey(Keyboard::AnyKey key, bool isDown);
    bool TakeJump();

    std::vector<JumpKey> _jumpKeys{{Key::Up}, {U'w'}};
    Subscription _keys;
};

}  // namespace Vantrell::Game
