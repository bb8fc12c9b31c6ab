#include "race/controls/input_controller.h"

#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<InputController> InputController::Type{"InputController"};

void InputController::OnCreate() { _keys = Keyboard::Get().OnKey.Subscribe<&InputController::OnKey>(this); }

void InputController::OnKey(Keyboard::AnyKey key, bool isDown) {
    if (key == Key::Up || key == U'w') isDown ? _jumpKeys.Press() : _jumpKeys.Release();
    if (key == U's' && isDown) _slamKey.Tap();
}

Qelm::QelmInput InputController::GatherSetInput(int frame) {
    Qelm::QelmInput input;
    input.Frame = frame;
    input.Jump = _jumpKeys.Take();
    input.SlamButton = _slamKey.Take();
    return input;
}

}  // namespace Vantrell::Game
