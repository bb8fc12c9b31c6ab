// Turns the controls on the screen into the local runner's inputs. W and up jump and S slams, also where those controls
// aren't shown.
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
    struct BoundKey {
        Keyboard::AnyKey key;
        ControlKind kind;
        Ref<VantGesture> pressed{};  // the control that it holds down
        HeldButton alone{};          // where there is none
    };

    void OnCreate() override;
    void OnKey(Keyboard::AnyKey key, bool isDown);
    bool Take(ControlKind kind);

    std::vector<BoundKey> _boundKeys{
        {Key::Up, ControlKind::Jump}, {U'w', ControlKind::Jump}, {U's', ControlKind::Slam}};
    Subscription _keys;
};

}  // namespace Vantrell::Game
