// Lets a finger turn a model, which then may ease back to how it stood. Its object needs a look that takes touches.
#pragma once

#include "platform/objects/component.h"
#include "platform/touch/pointer_handlers.h"

namespace Vantrell::Game {

class DragToRotate final : public Component, public DragHandler {
public:
    static const ObjectType<DragToRotate> Type;

    enum class Axis : uint8_t { Both, Horizontal, Vertical };
    friend constexpr auto DeclaredNames(Axis) {
        return std::array{std::pair{Axis::Both, "Both"}, std::pair{Axis::Horizontal, "Horizontal"},
                          std::pair{Axis::Vertical, "Vertical"}};
    }

    void SetTarget(Transform* target);  // it eases back to how this stands now
    Transform* GetTarget() const { return _target; }
    void SetAngles(Vector3 angles);
    bool IsDragging() const { return _dragging; }

    void OnBeginDrag(const PointerEvent& pointer) override;
    void OnDrag(const PointerEvent& pointer) override;
    void OnEndDrag(const PointerEvent& pointer) override;

private:
    void OnStart() override { SetTarget(_target); }
    void OnFrame() override;

    Ref<Transform> _target;
    Axis _axis = Axis::Horizontal;
    bool _shouldSnapBack = true;
    float _sensitivity = 0.25f;  // degrees a pixel

    bool _snapBack = false, _dragging = false;
    Vector3 _dampVel, _localEulerAngles, _startAngles;
};

}  // namespace Vantrell::Game
