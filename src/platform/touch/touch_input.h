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

    // A press counts for what the player can have seen there. Who presses again within DoublePressTime, at the same
    // place or Enter, hasn't seen yet what the press before has changed: if that one's handler is no longer where it
    // was, the new press does nothing, and doesn't prolong the time. Only a handler that ActsAtOnce gets it all the
    // same, where something has closed above it, and in the next row of a list after DoubleClickTime. A list that still
    // swings is only stopped. A frame that hitches, as one that opens a screen may, counts as LongestOfPress: until it
    // ends, nobody sees anything new.
    static constexpr double DoublePressTime = 0.55, DoubleClickTime = 0.25;
    static constexpr float LongestOfPress = 0.1f;
    // For what stays where it is and means something else from now on, such as a list whose rows have moved up, or a
    // button that would take back what it has just done: the second press isn't for anything in there, either.
    void KeepDoublePressFrom(const SceneObject& changed);
    // For what opens by itself: it counts as opened by a press at any place. None: a screen that is yet to open.
    void NoteOpening(SceneObject* opened = nullptr) { _opening = {opened, !opened, _pressClock}; }
    // Whether the latest press belongs to a series at one place, each within DoublePressTime, that began by then, also
    // with what has led there. For what nobody should begin by hammering on.
    bool HasHammeredSince(double time) const {
        return _pressClock - _hammering.latest < DoublePressTime && _hammering.since <= time;
    }
    double PressClock() const { return _pressClock; }  // seconds, by which all this is measured

    // A touch that doesn't come from the window, such as a key's.
    void Add(const InputEvent& touch) { _added.push_back(touch); }

    // For the keyboard: a new press of Enter, and whether it is such a second one, also after a finger's; and that a
    // field has got one.
    bool IsSecondEnter();
    void TakeEnter(SceneObject* field);

    void Run(FrameStage stage) override;

private:
    struct Pointer {
        PointerEvent event;
        bool isDown = false;
        Ref<SceneObject> touched;           // what the press hit
        Ref<SceneObject> pressed, dragged;  // who handles it
        std::vector<Ref<SceneObject>> entered;
    };

    // What was last pressed, by a finger or by Enter, which may press several things at once.
    struct Presses {
        struct One {
            Vector2 place;
            Ref<SceneObject> handler;
            bool isChanged = false;
        };
        std::vector<One> all;
        double at = 0;
    };

    struct Opening {
        Ref<SceneObject> what;
        bool isWholeScreen = false;
        double at = -DoublePressTime;
    };

    struct Hammering {
        Vector2 place;
        double since = 0, latest = -DoublePressTime;
    };

    void Take(const InputEvent& input);
    void Record(const InputEvent& input);
    Pointer& FindOrAdd(const InputEvent& input);
    void Press(Pointer& pointer, Key key);
    bool IsSamePlace(Vector2 one, Vector2 other) const;
    void NoteHammering(Vector2 place);
    bool HasJustOpened(const SceneObject* handler) const;
    bool IsMeantForLast(const PointerEvent& press, const SceneObject* handler, Key key) const;
    static bool HasOpenedOver(const Presses::One& last, const SceneObject& handler);
    bool HasJustChanged(const Presses& last) const;
    void Remember(Presses& last, Vector2 place, SceneObject* handler) const;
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
    Presses _lastPress, _lastEnter;
    Opening _opening;
    Hammering _hammering;
    bool _isSecondEnter = false;
};

}  // namespace Vantrell
