// What scroll views and recycling lists share: content that moves along one axis through a viewport, by finger, wheel,
// its own swing or code. The offset is how far the content's start, its left or upper edge, has left the viewport.
// Fingers only reach it through a graphic, so the object needs a look, if only a TouchArea; and usually a Clip.
#pragma once

#include <functional>
#include <optional>

#include "platform/layout/layout_element.h"
#include "platform/objects/authored_event.h"
#include "platform/touch/pointer_handlers.h"

namespace Vantrell {

// Where content lies that is shorter than the viewport.
enum class ContentGravity { Start, Center, End };
constexpr auto DeclaredNames(ContentGravity) {
    return std::array{std::pair{ContentGravity::Start, "Start"}, std::pair{ContentGravity::Center, "Center"},
                      std::pair{ContentGravity::End, "End"}};
}

class Scroller : public Component, public DragHandler, public WheelHandler {
public:
    static const ObjectType<Scroller> Type;

    Axis GetDirection() const { return _direction; }
    Transform& GetViewport() const { return _viewport ? *_viewport : GetTransform(); }
    float GetViewportSize() const { return Along(_direction, GetViewport().GetSize()); }
    ContentGravity GetGravity() const { return _gravity; }
    void SetGravity(ContentGravity gravity);

    double GetOffset() const { return _offset; }
    double GetLargestOffset() const;
    float GetFreeRoom() const;  // that short content leaves in the viewport
    bool IsAtEnd() const;
    // From 0 to 1 as X and Y grow: the start is 0 when it scrolls horizontally, and 1 when it scrolls vertically.
    double GetNormalizedPosition() const;
    void SetNormalizedPosition(double position);

    // Units a second, positive towards the end; exactly 0 at rest.
    float GetVelocity() const { return _velocity; }
    bool IsDragging() const { return _finger.has_value(); }
    bool IsGliding() const { return _glide.has_value(); }
    void StopMovement();

    bool IsElastic = true;  // it may be pulled beyond its ends, and springs back
    AuthoredEvent<> OnScroll;

    void OnPressBeforeDrag(const PointerEvent& pointer) override;
    bool IsSwinging() const override;
    bool LikesDrag(const PointerEvent& pointer) const override;
    void OnBeginDrag(const PointerEvent& pointer) override;
    void OnDrag(const PointerEvent& pointer) override;
    void OnEndDrag(const PointerEvent& pointer) override;
    void OnWheel(Vector2 notches) override;

protected:
    // Gives an offset. It is asked again on the way, since content may turn out to have another size than was thought.
    using Destination = std::function<double()>;
    // One that isn't working yet jumps in its first frame.
    void JumpTo(Destination destination);
    // `onDone` is called on arrival and when the player takes over, not when code sends it elsewhere.
    void GlideTo(Destination destination, float seconds, std::function<void()> onDone);

    virtual double GetContentSize() const = 0;
    virtual void ShowContent() = 0;
    double GetContentStart() const;  // from the viewport's start
    double KeepInRange(double offset) const;
    // For content that has grown or shrunk before what is seen: the picture stays as it is.
    void ShiftOffset(double by);

    // Classes on top that fill these in call them too.
    void OnLateFrame() override;
    void OnResize() override { ShowContent(); }
    void OnDisable() override;

private:
    struct Glide {
        Destination destination;
        std::function<void()> onDone;
        double from;
        float seconds;
        float passed = 0;
    };
    void SetOffset(double offset);
    void Arrive(const Destination& destination);
    void EndGlide();
    void RunGlide(float step);
    void Coast(float step);
    double GetPulledOffset(double pull) const;

    Axis _direction = Axis::Vertical;
    Ref<Transform> _viewport;  // none: the object itself
    ContentGravity _gravity = ContentGravity::Start;
    float _friction = 2.5f;  // the swing's speed falls to a third in 1 / friction seconds
    float _wheelStep = 60;

    double _offset = 0;
    float _velocity = 0;
    float _pulled = 0;  // by the finger, in this frame
    std::optional<int64_t> _finger;
    bool _isLetGo = false;  // and hasn't come to rest since
    std::optional<Glide> _glide;
    Destination _waitingJump;
};

}  // namespace Vantrell
