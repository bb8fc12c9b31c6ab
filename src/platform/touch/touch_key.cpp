// For scene files: lets a key stand for a finger on the middle of this object, so that a desktop can work the controls.
//   {"component": "TouchKey", "_key": "Space"}   or   {"component": "TouchKey", "_letter": "x"}
// What covers the object gets the touch instead, as it would from a finger.
#include "platform/canvas/canvas.h"
#include "platform/frame/world.h"
#include "platform/objects/object_fields.h"
#include "platform/touch/keyboard.h"
#include "platform/touch/touch_input.h"

namespace Vantrell {

class TouchKey final : public Component {
public:
    static const ObjectType<TouchKey> Type;

private:
    void OnEnable() override { _following = Keyboard::Get().OnKey.Subscribe<&TouchKey::OnKey>(this); }

    void OnDisable() override {
        _following.End();
        if (std::exchange(_isDown, false)) Send(InputEvent::Kind::TouchCancel);
    }

    void OnKey(Keyboard::AnyKey key, bool isDown) {
        const bool isOwn =
            _letter.empty() ? _key != Key::Other && key == _key : key == static_cast<char32_t>(_letter[0]);
        if (!isOwn || std::exchange(_isDown, isDown) == isDown) return;
        if (isDown) _place = GetScreenRect(GetTransform()).Center();
        Send(isDown ? InputEvent::Kind::TouchDown : InputEvent::Kind::TouchUp);
    }

    void Send(InputEvent::Kind kind) const {
        TouchInput::Get().Add(
            {.kind = kind, .touch = InputEvent::Mouse - GetInstanceId(), .place = _place, .key = _key});
    }

    Key _key = Key::Other;
    std::string _letter;  // in lower case

    Subscription _following;
    Vector2 _place;
    bool _isDown = false;
};

const ObjectType<TouchKey> TouchKey::Type{
    "TouchKey",
    Field<&TouchKey::_key>(),
    Field<&TouchKey::_letter>(),
};

}  // namespace Vantrell
