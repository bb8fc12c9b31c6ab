/*
 * Turns the input of a frame into calls on the components under the fingers, the mouse and the
 * keys that stand for one. Run() advances a clock of its own, then passes each event to Take(),
 * which records the touch and leads one Pointer per id through hovering, press, drag and release.
 * A press is first compared with the last ones, timed by that clock, and is swallowed if it was
 * meant for something that has changed since. Tell() looks the handlers up at each call and does
 * nothing for a null object.
 */
#include "platform/touch/touch_input.h"

#include <algorithm>

#include "foundation/log.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/canvas_group.h"
#include "platform/canvas/graphic.h"
#include "platform/frame/frame_time.h"
#include "platform/frame/world.h"

namespace Vantrell {

namespace {

using Kind = InputEvent::Kind;

SceneObject* FindTouchedObject(Vector2 place) {
    const std::vector<Graphic*> graphics = FindGraphicsAt(place);
    return graphics.empty() ? nullptr : graphics.front()->GetObject();
}

template <class Handler>
std::vector<Component*> GetHandlers(const SceneObject* object) {
    std::vector<Component*> handlers;
    if (object) handlers = object->GetAllComponents();
    std::erase_if(handlers, [](Component* one) { return !one->IsWorking() || !dynamic_cast<Handler*>(one); });
    return handlers;
}

// The object and its parents, as far as they have such a handler; the nearest first.
template <class Handler>
std::vector<SceneObject*> FindHandlingObjects(SceneObject* hit) {
    std::vector<SceneObject*> objects;
    for (SceneObject* object = hit; object; object = object->GetParent()) {
        if (!GetHandlers<Handler>(object).empty() && IsInteractableInGroups(*object)) objects.push_back(object);
    }
    return objects;
}

template <class Handler>
SceneObject* FindNearest(SceneObject* hit) {
    const auto objects = FindHandlingObjects<Handler>(hit);
    return objects.empty() ? nullptr : objects.front();
}

// An exception ends only the handler that throws, as with hooks.
template <class Handler, class... Parameters>
void Tell(SceneObject* object, void (Handler::*method)(Parameters...), const auto&... arguments) {
    for (Component* component : GetHandlers<Handler>(object)) {
        try {
            // The list was made before the first call, and a handler told earlier may have
            // switched this one off.
            if (component->IsWorking()) (dynamic_cast<Handler*>(component)->*method)(arguments...);
        } catch (const std::exception& exception) {
            Core::Log::Loggers::Engine.Error(
                Format("{0} on {1} failed", component->GetType().GetName(), object->GetPath()), exception);
        }
    }
}

SceneObject* FindSwinging(SceneObject* hit) {
    const auto isSwinging = [](Component* one) { return dynamic_cast<DragHandler*>(one)->IsSwinging(); };
    for (SceneObject* object : FindHandlingObjects<DragHandler>(hit)) {
        if (std::ranges::any_of(GetHandlers<DragHandler>(object), isSwinging)) return object;
    }
    return nullptr;
}

SceneObject* FindDragTaker(SceneObject* start, const PointerEvent& event) {
    const auto objects = FindHandlingObjects<DragHandler>(start);
    for (SceneObject* object : objects) {
        for (Component* handler : GetHandlers<DragHandler>(object)) {
            if (dynamic_cast<DragHandler*>(handler)->LikesDrag(event)) return object;
        }
    }
    // When nobody likes the drag, the nearest takes it all the same, so a text field outside any
    // list still gets one that goes up.
    return objects.empty() ? nullptr : objects.front();
}

bool HasEnded(const Touch& touch) { return touch.Phase == TouchPhase::Ended || touch.Phase == TouchPhase::Cancelled; }

// Else it is a key that stands for one, and a single key may press several things.
bool IsFinger(int64_t touch) { return touch >= InputEvent::Mouse; }

bool IsOtherFingerDown(std::span<const Touch> touches, int64_t id) {
    return IsFinger(id) && std::ranges::any_of(touches, [&](const Touch& touch) {
               return touch.Id != id && IsFinger(touch.Id) && !HasEnded(touch);
           });
}

}  // namespace

const FrameSystemType<TouchInput> TouchInput::Type({FrameStage::Input});

TouchInput& TouchInput::Get() { return Current<World>().Get<TouchInput>(); }

void TouchInput::Select(SceneObject* object) {
    if (object == _selected) return;
    // The new object is in place before the old one hears of it, so a handler that asks during
    // OnDeselect sees the new one. If that handler selects something else, the test below keeps
    // OnSelect from the object that has lost its place.
    Tell(std::exchange(_selected, object), &Selectable::OnDeselect);
    if (object == _selected) Tell(object, &Selectable::OnSelect);
}

void TouchInput::Run(FrameStage) {
    // A hitch of 2 seconds adds only 0.1, so a press just before it still counts as recent
    // afterwards.
    _pressClock += std::min(FrameTime::Now().UnscaledStep, LongestOfPress);
    // Otherwise Select() would take the same object for selected already when it is active again,
    // and return without OnSelect.
    if (!GetSelected()) _selected = nullptr;
    std::erase_if(_touches, HasEnded);
    for (Touch& touch : _touches) touch = {touch.Id, touch.Position, {}, TouchPhase::Stationary, false};

    for (const InputEvent& input : Current<World>().GetInput()) Take(input);
    // Swapped out first: what a handler adds during the loop waits for the next frame.
    for (const auto added = std::exchange(_added, {}); const InputEvent& input : added) Take(input);

    for (Pointer& pointer : _pointers) {
        if (!IsEnabled) Cancel(pointer);
        // What is shown again under the same finger begins anew.
        for (Ref<SceneObject>* holder : {&pointer.pressed, &pointer.dragged}) {
            if (*holder && !(*holder)->IsActive()) *holder = nullptr;
        }
        // Things move under a resting finger, too.
        if (pointer.isDown) Hover(pointer, FindTouchedObject(pointer.event.Position));
    }
    std::erase_if(_pointers, [](const Pointer& pointer) { return !pointer.isDown && pointer.entered.empty(); });
}

void TouchInput::Take(const InputEvent& input) {
    if (input.kind == Kind::Scroll && IsEnabled) {
        Tell(FindNearest<WheelHandler>(FindTouchedObject(input.place)), &WheelHandler::OnWheel, input.amount);
    }
    if (input.kind != Kind::TouchDown && input.kind != Kind::TouchMove && input.kind != Kind::TouchUp &&
        input.kind != Kind::TouchCancel) {
        return;
    }
    if (input.kind == Kind::TouchDown && !AllowsMultiTouch && IsOtherFingerDown(_touches, input.touch)) return;
    Record(input);

    Pointer& pointer = FindOrAdd(input);
    if (!IsEnabled || input.kind == Kind::TouchCancel) return Cancel(pointer);
    if (input.kind == Kind::TouchDown && pointer.isDown) Cancel(pointer);  // its release got lost
    const bool isMouse = input.touch == InputEvent::Mouse;
    // A finger whose press didn't count does nothing more; only the mouse moves about without
    // being down.
    if (!pointer.isDown && !isMouse && input.kind != Kind::TouchDown) return;

    // Comes first, so that a press works with the current hit, and a drag gets its last step
    // before the release.
    Move(pointer, input.place);
    if (input.kind == Kind::TouchDown) Press(pointer, input.key);
    if (input.kind == Kind::TouchUp) {
        Release(pointer);
        if (!isMouse) Hover(pointer, nullptr);
    }
}

void TouchInput::Record(const InputEvent& input) {
    auto touch =
        std::ranges::find_if(_touches, [&](const Touch& one) { return one.Id == input.touch && !HasEnded(one); });
    if (input.kind == Kind::TouchDown) {
        if (touch != _touches.end()) touch->Phase = TouchPhase::Cancelled;
        _touches.push_back({input.touch, input.place, {}, TouchPhase::Began, true});
        return;
    }
    if (touch == _touches.end()) return;
    // Sums up the moves of a frame: from 10 to 14 and on to 20 gives 4 + 6 = 10.
    touch->Delta += input.place - std::exchange(touch->Position, input.place);
    if (input.kind == Kind::TouchMove) {
        if (touch->Phase != TouchPhase::Began) touch->Phase = TouchPhase::Moved;
        return;
    }
    touch->Phase = input.kind == Kind::TouchUp ? TouchPhase::Ended : TouchPhase::Cancelled;
}

TouchInput::Pointer& TouchInput::FindOrAdd(const InputEvent& input) {
    const auto known = std::ranges::find(_pointers, input.touch, [](const Pointer& one) { return one.event.Id; });
    if (known != _pointers.end()) return *known;
    Pointer& added = _pointers.emplace_back();
    added.event.Id = input.touch;
    added.event.Position = input.place;
    return added;
}

void TouchInput::Press(Pointer& pointer, Key key) {
    PointerEvent& event = pointer.event;
    event.PressPosition = event.Position;
    event.Delta = {};
    event.IsDragging = event.IsCancelled = false;
    // Set before the early returns below, so that a press that is swallowed can still become a
    // swipe.
    pointer.isDown = true;
    pointer.touched = event.Hit;
    if (IsFinger(event.Id)) NoteHammering(event.Position);
    if (SceneObject* list = IsFinger(event.Id) ? FindSwinging(event.Hit) : nullptr) {
        pointer.touched = list;
        Remember(_lastPress, event.Position, list);
        return Tell(list, &DragHandler::OnPressBeforeDrag, event);
    }
    if (const auto* handler = FindNearest<PointerHandler>(event.Hit); IsMeantForLast(event, handler, key)) {
        // The list around it may still be swiped.
        if (handler) pointer.touched = handler->GetParent();
        return;
    }

    SceneObject* selectable = FindNearest<Selectable>(event.Hit);
    const bool isInSelected = event.Hit && GetSelected() && event.Hit->IsInside(_selected);
    // A press on nothing selectable clears the selection, unless it lies within the selected
    // object itself.
    if (selectable || !isInSelected) Select(selectable);

    for (SceneObject* object : FindHandlingObjects<DragHandler>(pointer.touched)) {
        Tell(object, &DragHandler::OnPressBeforeDrag, event);
    }
    // Looked up only now, since the handlers told of the selection and of the press before a drag
    // may have changed what can take it.
    pointer.pressed = FindNearest<PointerHandler>(pointer.touched);
    // Remembered before OnPointerDown runs, so that a handler that calls KeepDoublePressFrom()
    // marks this very press.
    if (IsFinger(event.Id)) Remember(_lastPress, event.Position, pointer.pressed);
    if (key == Key::Enter) Remember(_lastEnter, event.Position, pointer.pressed);
    Tell(pointer.pressed, &PointerHandler::OnPointerDown, event);
}

bool TouchInput::IsSamePlace(Vector2 one, Vector2 other) const {
    return (one - other).Length() < 2 * static_cast<float>(DragThreshold);
}

void TouchInput::NoteHammering(Vector2 place) {
    // Each press is measured against the one before: presses at 1.0, 1.4 and 1.8 at one place are
    // a series since 1.0, so HasHammeredSince(1.2) holds until 2.35.
    const bool goesOn = _pressClock - _hammering.latest < DoublePressTime && IsSamePlace(place, _hammering.place);
    _hammering = {place, goesOn ? _hammering.since : _pressClock, _pressClock};
}

bool TouchInput::HasJustOpened(const SceneObject* handler) const {
    if (_pressClock - _opening.at >= DoublePressTime) return false;
    return _opening.isWholeScreen || (handler && _opening.what && handler->IsInside(_opening.what));
}

bool TouchInput::IsMeantForLast(const PointerEvent& press, const SceneObject* handler, Key key) const {
    if ((IsFinger(press.Id) || key == Key::Enter) && HasJustOpened(handler)) return true;
    const auto isThere = [&](const Presses::One& last) { return IsSamePlace(press.Position, last.place); };
    // A button that moves under the finger is still the one that is meant.
    const auto isSame = [&](const Presses::One& last) { return handler && last.handler == handler && !last.isChanged; };
    const bool isSecond = IsFinger(press.Id)
                              ? std::ranges::any_of(_lastPress.all, isThere) &&
                                    std::ranges::none_of(_lastPress.all, isSame) && HasJustChanged(_lastPress)
                              : key == Key::Enter && _isSecondEnter;
    const auto actsAtOnce = [](Component* one) { return dynamic_cast<PointerHandler*>(one)->ActsAtOnce(); };
    if (!isSecond || !handler || !std::ranges::all_of(GetHandlers<PointerHandler>(handler), actsAtOnce))
        return isSecond;

    const Presses& last = IsFinger(press.Id) ? _lastPress : _lastEnter;
    const bool isDoubleClick = _pressClock - last.at < DoubleClickTime;
    return std::ranges::any_of(last.all, [&](const Presses::One& one) {
        return (one.isChanged && isDoubleClick) || HasOpenedOver(one, *handler);
    });
}

// What was pressed is still there, in the screen below or under a window of its own.
bool TouchInput::HasOpenedOver(const Presses::One& last, const SceneObject& handler) {
    if (!last.handler || last.handler == &handler) return false;
    if (last.handler->GetScene() != handler.GetScene()) return true;
    return std::ranges::any_of(FindGraphicsAt(last.place), [&](const Graphic* below) {
        return FindNearest<PointerHandler>(below->GetObject()) == last.handler.Get();
    });
}

// Kept for the presses that this Enter makes: each of them is remembered in turn, which would
// alter the answer.
bool TouchInput::IsSecondEnter() { return _isSecondEnter = HasJustChanged(_lastEnter) || HasJustChanged(_lastPress); }

void TouchInput::TakeEnter(SceneObject* field) {
    if (field) Remember(_lastEnter, GetScreenRect(field->GetTransform()).Center(), field);
}

void TouchInput::Remember(Presses& last, Vector2 place, SceneObject* handler) const {
    if (!handler) return;
    // The clock moves once a frame, so several objects pressed by one Enter gather in one list. A
    // later press starts a new list, without the old marks of a change.
    if (last.at != _pressClock) last = {{}, _pressClock};
    last.all.push_back({place, handler});
}

bool TouchInput::HasJustChanged(const Presses& last) const {
    return _pressClock - last.at < DoublePressTime && std::ranges::any_of(last.all, [](const Presses::One& one) {
               return one.isChanged || !one.handler ||
                      FindNearest<PointerHandler>(FindTouchedObject(one.place)) != one.handler.Get();
           });
}

// The mark holds back even the same button, since IsMeantForLast() accepts the handler of the last
// press only while it is unmarked.
void TouchInput::KeepDoublePressFrom(const SceneObject& changed) {
    for (Presses* last : {&_lastPress, &_lastEnter}) {
        for (Presses::One& one : last->all) one.isChanged |= one.handler && one.handler->IsInside(&changed);
    }
}

void TouchInput::Move(Pointer& pointer, Vector2 place) {
    PointerEvent& event = pointer.event;
    event.Delta = place - std::exchange(event.Position, place);
    Hover(pointer, FindTouchedObject(place));
    if (!pointer.isDown || event.Delta == Vector2()) return;
    // The distance counts from the press, not from the last move. With steps of 4 pixels one way
    // and a threshold of 10, the third step, at 12, begins the drag, and OnDrag gets only that
    // step's 4 as Delta.
    if (!event.IsDragging && (place - event.PressPosition).Length() >= static_cast<float>(DragThreshold)) {
        _lastPress.all.clear();
        BeginDrag(pointer);
    }
    Tell(pointer.dragged, &DragHandler::OnDrag, event);
}

void TouchInput::BeginDrag(Pointer& pointer) {
    // Set even if nobody takes the drag, which keeps the search from running again at each move.
    pointer.event.IsDragging = true;
    pointer.dragged = FindDragTaker(pointer.touched, pointer.event);
    if (!pointer.dragged) return;
    // An object that was pressed but doesn't get the drag hears OnPointerUp now, with IsDragging
    // set, and nothing at the real release.
    if (pointer.pressed.Get() != pointer.dragged.Get()) {
        Tell(std::exchange(pointer.pressed, nullptr), &PointerHandler::OnPointerUp, pointer.event);
    }
    Tell(pointer.dragged, &DragHandler::OnBeginDrag, pointer.event);
}

void TouchInput::Release(Pointer& pointer) {
    pointer.isDown = false;
    Tell(std::exchange(pointer.pressed, nullptr), &PointerHandler::OnPointerUp, pointer.event);
    Tell(std::exchange(pointer.dragged, nullptr), &DragHandler::OnEndDrag, pointer.event);
    // Cleared last, so that OnPointerUp can still tell the end of a drag from a plain press.
    pointer.event.IsDragging = false;
}

void TouchInput::Cancel(Pointer& pointer) {
    pointer.event.IsCancelled = true;
    Hover(pointer, nullptr);
    Release(pointer);
}

void TouchInput::Hover(Pointer& pointer, SceneObject* hit) {
    // A null hit goes on even if it was null before, since objects may still be in entered that
    // have to hear of the exit.
    if (std::exchange(pointer.event.Hit, hit) == hit && hit) return;
    const auto now = FindHandlingObjects<PointerHandler>(hit);
    const auto before = std::exchange(pointer.entered, {now.begin(), now.end()});
    for (SceneObject* object : before) {
        // Parents in both lists hear nothing: on the way from one button to another in the same
        // panel only the buttons are told, the exit first.
        if (std::ranges::count(now, object) == 0) Tell(object, &PointerHandler::OnPointerExit, pointer.event);
    }
    for (SceneObject* object : now) {
        if (std::ranges::count(before, object, &Ref<SceneObject>::Get) == 0) {
            Tell(object, &PointerHandler::OnPointerEnter, pointer.event);
        }
    }
}

}  // namespace Vantrell
