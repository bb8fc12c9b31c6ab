// How a component hears of fingers and the mouse: it fills in one of these interfaces. What a finger hits is the
// topmost graphic under it; from there the nearest object, itself or a parent, with a working handler of the kind gets
// the call.
//   class Knob final : public Component, public DragHandler {
//       void OnDrag(const PointerEvent& pointer) override { Turn(pointer.Delta.X); }
#pragma once

#include <cstdint>

#include "platform/objects/scene_object.h"

namespace Vantrell {

// Places are in pixels from the lower left corner of the screen.
struct PointerEvent {
    int64_t Id = 0;
    Vector2 Position;
    Vector2 PressPosition;
    Vector2 Delta;             // since the last event
    Ref<SceneObject> Hit;      // what is under it now
    bool IsDragging = false;   // since the press it has been as far away as the drag threshold
    bool IsCancelled = false;  // the system took the finger away, or input was switched off: this release is no click
};

class PointerHandler {
public:
    virtual ~PointerHandler() = default;
    // Whether going back undoes what a press does, as with closing, browsing and skipping. Then it needn't wait until
    // the player has seen what comes to light as something else closes (touch_input.h).
    virtual bool ActsAtOnce() const { return false; }
    virtual void OnPointerDown(const PointerEvent&) {}
    // Goes to whoever got the press, wherever the finger is. When another object takes the finger for a drag, as a list
    // does from a button in it, the release comes at that moment, with IsDragging set.
    virtual void OnPointerUp(const PointerEvent&) {}
    // These two go to the parents as well. A finger enters before its press and leaves after its release.
    virtual void OnPointerEnter(const PointerEvent&) {}
    virtual void OnPointerExit(const PointerEvent&) {}
};

class DragHandler {
public:
    virtual ~DragHandler() = default;
    virtual void OnPressBeforeDrag(const PointerEvent&) {}  // goes to the parents as well
    // Whether it still moves by a swing that the player gave it. Then a press only stops it, and nothing on it hears.
    virtual bool IsSwinging() const { return false; }
    // Of nested handlers the nearest that likes the drag gets it, or else the nearest of all.
    virtual bool LikesDrag(const PointerEvent&) const { return true; }
    virtual void OnBeginDrag(const PointerEvent&) {}
    virtual void OnDrag(const PointerEvent& pointer) = 0;
    virtual void OnEndDrag(const PointerEvent&) {}
};

class WheelHandler {
public:
    virtual ~WheelHandler() = default;
    virtual void OnWheel(Vector2 notches) = 0;  // positive to the right and away from the player
};

// A press on or inside its object selects that; a press anywhere else ends the selection.
class Selectable {
public:
    virtual ~Selectable() = default;
    virtual void OnSelect() {}
    virtual void OnDeselect() {}
};

}  // namespace Vantrell
