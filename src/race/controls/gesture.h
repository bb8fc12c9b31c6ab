// One of the five controls of a race: an area that takes a finger, with a base that is drawn in it.
// Powerup, ability and special are sticks: a finger that moves after its press aims, from the middle of the base.
#pragma once

#include <array>
#include <optional>

#include "foundation/event.h"
#include "platform/canvas/graphic.h"
#include "platform/touch/pointer_handlers.h"
#include "race/controls/held_button.h"
#include "widgets/sequencer/sequencer.h"

namespace Vantrell::Game {

enum class ControlKind { Powerup, Ability, Special, Jump, Slam };
constexpr auto DeclaredNames(ControlKind) {
    using Name = std::pair<ControlKind, const char*>;
    return std::array{Name{ControlKind::Powerup, "Powerup"}, Name{ControlKind::Ability, "Ability"},
                      Name{ControlKind::Special, "Special"}, Name{ControlKind::Jump, "Jump"},
                      Name{ControlKind::Slam, "Slam"}};
}
// Of those that are held, the first one's aim counts.
inline constexpr std::array Sticks{ControlKind::Powerup, ControlKind::Ability, ControlKind::Special};

class VantGesture final : public Component, public PointerHandler, public DragHandler {
public:
    static const ObjectType<VantGesture> Type;

    static VantGesture* Find(ControlKind kind);  // null while it isn't shown
    static bool IsPressed(ControlKind kind);
    static bool IsTouched(ControlKind kind);  // also while it is locked
    static VantGesture* FindAiming();
    static void SequenceOut(ControlKind kind);  // it leaves the screen, and takes no more presses
    static void SequenceAllOut();

    ControlKind GetKind() const { return _kind; }
    Vector3 GetBasePosition() const { return _base->GetPosition(); }
    bool IsAiming() const;
    int GetAim() const;            // in steps of 5 degrees
    Vector2 GetDirection() const;  // of length 1, or none while it doesn't aim

    // The race hears nothing of a locked one. A finger that stays on the powerup's stick holds the next one as it
    // comes.
    void SetLocked(bool isLocked);
    void Press();  // as a key does it
    void Release();
    bool ShowsAim = true;  // false while what it would use can't be aimed
    // Only the looks, for a recorded runner; the aim is in degrees.
    void PlaySequencer(bool isDown);
    std::optional<float> FakedAim;

    bool TakeInput() { return _button.Take(); }

    static inline Event<ControlKind> OnUsed;  // a press that counted

    void OnPointerDown(const PointerEvent& pointer) override;
    void OnPointerUp(const PointerEvent& pointer) override;
    void OnDrag(const PointerEvent& pointer) override;

private:
    void OnEnable() override;
    void OnStart() override { _defaultPosition = _base->GetAnchoredPosition(); }
    void OnFrame() override;
    void OnDisable() override;
    bool IsStick() const { return _kind <= ControlKind::Special; }
    bool ShouldExecuteImmediately() const;

    ControlKind _kind = ControlKind::Jump;
    Ref<Transform> _base;
    Ref<SceneObject> _indicator;  // turns with the aim, and shows only then
    Ref<Core::Sequencer> _onDownSequencer, _onUpSequencer, _outSequencer;
    bool _moveWithInput = true;  // the base jumps under the finger, and drifts home afterwards
    float _defaultPositionSpeed = 3;
    float _defaultPositionDelay = 1;

    HeldButton _button;
    bool _isLocked = false;
    bool _isOut = false;
    int _presses = 0;         // fingers and keys that are down
    bool _isPressed = false;  // by them, unless the press has acted at once
    Vector2 _pointerDownPosition, _lastPointerPosition;
    Vector3 _defaultPosition;
    float _secondsToReturn = 0;
};

}  // namespace Vantrell::Game
