// The fingers on the screen, the mouse among them, and the one object that is selected. At the start of each frame it
// passes what they did to the components that they hit (pointer_handlers.h).
//   if (!TouchInput::Get().GetSelected()) TouchInput::Get().Select(GetObject());
#pragma once

#include <span>
#include <vector>

#include "platform/frame/frame_system.h"
#include "platform/touch/pointer_handlers.h"
#include "platform/window/input_event.h"

namespace Vantrell {

enum class TouchPhase : uint8_t { Began, Moved, Stationary, Ended, Cancelled };

struct Touch {
    int64_t Id;
    Vector2 Position;
    Vector2 Delta;  // in this frame
    TouchPhase Phase;
    bool IsNew;  // it began in this frame, even if it has ended already
};

class TouchInput final : public FrameSystem {
public:
    static const FrameSystemType<TouchInput> Type;
    static TouchInput& Get();

    // The oldest first. One that ended in this frame is still among them.
    std::span<const Touch> GetTouches() const { return _touches; }

    // Null when nothing is selected, or when that has become inactive.
    SceneObject* GetSelected() const { return _selected && _selected->IsActive() ? _selected.Get() : nullptr; }
    void Select(SceneObject* object);

    // While it is off no handler is called; presses under way are cancelled in the next frame.
    bool IsEnabled = true;
    bool AllowsMultiTouch = true;  // else a second finger doesn't count
    int DragThreshold = 10;        // pixels

    // Many people click twice where once would do. The second press does nothing to what the first one has brought
    // there. A frame that hitches, as one that opens a screen may, counts as LongestOfPress: until it ends, nobody sees
    // anything new.
    static constexpr double DoublePressTime = 0.35;
    static constexpr float LongestOfPress = 0.1f;
    // For lists whose rows move up or are filled anew: the second press isn't for the next entry, either.
    void KeepDoublePressFromNext();

    // A touch that doesn't come from the window, such as a key's.
    void Add(const InputEvent& touch) { _added.push_back(touch); }

    void Run(FrameStage stage) override;

private:
    struct Pointer {
        PointerEvent event;
        bool isDown = false;
        Ref<SceneObject> touched;           // what the press hit
        Ref<SceneObject> pressed, dragged;  // who handles it
        std::vector<Ref<SceneObject>> entered;
    };

    void Take(const InputEvent& input);
    void Record(const InputEvent& input);
    Pointer& FindOrAdd(const InputEvent& input);
    void Press(Pointer& pointer);
    bool IsMeantForLast(const PointerEvent& press);
    void Move(Pointer& pointer, Vector2 place);
    static void BeginDrag(Pointer& pointer);
    static void Release(Pointer& pointer);
    static void Cancel(Pointer& pointer);
    static void Hover(Pointer& pointer, SceneObject* hit);

    std::vector<InputEvent> _added;
    std::vector<Touch> _touches;
    std::vector<Pointer> _pointers;  // fingers that are down, and the mouse
    Ref<SceneObject> _selected;
    double _pressClock = 0;
    struct {
        double time = 0;
        Vector2 place;
        int64_t handler = 0;  // its instance; 0 for none, and after a drag
    } _lastPress;
};

}  // namespace Vantrell
