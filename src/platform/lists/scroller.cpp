/*
 * Moves content along one axis by changing `_offset`, which drags, wheel, glides, jumps and
 * coasting share. A drag moves it at once and leaves the distance in `_pulled`; OnLateFrame turns
 * that into velocity, and in frames without a pull it runs the glide or else lets the content
 * coast. SetOffset and Arrive have the subclass show the content before OnScroll is raised, while
 * ShiftOffset does neither. Destinations are functions that are asked anew on the way, because
 * showing content can change its measured size.
 */
#include "platform/lists/scroller.h"

#include <algorithm>

#include "platform/canvas/canvas.h"
#include "platform/frame/frame_time.h"
#include "platform/layout/layout.h"
#include "platform/objects/object_fields.h"
#include "platform/tweens/ease.h"

namespace Vantrell {

namespace {

constexpr float SlowestSwing = 8;  // units a second
constexpr float Creeping = 100;    // slow enough to be hit where one has aimed
constexpr double NearEnough = 0.25;
constexpr double SpringRate = 14;  // a second; the way back from beyond an end takes about 0.4 s

// Beyond an end the content follows the finger half as fast at first, and never leaves the viewport.
double Stretched(double pull, double viewport) { return pull * viewport / (std::abs(pull) + 2 * viewport); }
// The inverse of Stretched: in a viewport of 400 a pull of 200 shows as 200 * 400 / 1000 = 80, and
// 80 gives 2 * 400 * 80 / 320 = 200 again. The lower limit of 1 avoids dividing by zero when the
// stretch reaches the viewport's size.
double PullFor(double stretch, double viewport) {
    return 2 * viewport * stretch / std::max(viewport - std::abs(stretch), 1.0);
}

}  // namespace

const ObjectType<Scroller> Scroller::Type{
    "Scroller",
    Field<&Scroller::_direction>(),
    Field<&Scroller::_viewport>(),
    Field<&Scroller::_gravity>(),
    Field<&Scroller::IsElastic>(),
    Field<&Scroller::_friction>(),
    Field<&Scroller::_wheelStep>(),
    Field<&Scroller::OnScroll>(),
};

// Where it is

void Scroller::SetGravity(ContentGravity gravity) {
    _gravity = gravity;
    ShowContent();
}

float Scroller::GetFreeRoom() const { return std::max(0.0f, GetViewportSize() - static_cast<float>(GetContentSize())); }

double Scroller::GetLargestOffset() const { return std::max(GetContentSize() - GetViewportSize(), 0.0); }
double Scroller::KeepInRange(double offset) const { return std::clamp(offset, 0.0, GetLargestOffset()); }
// Content that fits has a largest offset of 0, so at rest it counts as being at its end.
bool Scroller::IsAtEnd() const { return _offset >= GetLargestOffset() - NearEnough; }

double Scroller::GetContentStart() const {
    // Gravity counts 0, 1, 2, so half of it is the share of free room before the content: 100
    // units to spare and Center give 50.
    return std::max(GetViewportSize() - GetContentSize(), 0.0) * static_cast<int>(_gravity) / 2 - _offset;
}

double Scroller::GetNormalizedPosition() const {
    const double largest = GetLargestOffset();
    const double fraction = largest > 0 ? KeepInRange(_offset) / largest : 0;
    return _direction == Axis::Horizontal ? fraction : 1 - fraction;
}

void Scroller::SetOffset(double offset) {
    if (std::exchange(_offset, offset) == offset) return;
    ShowContent();
    OnScroll.Raise();
}

void Scroller::ShiftOffset(double by) {
    _offset += by;
    // The glide's start has to move along, or its next step would mix old and new coordinates and
    // the picture would jump.
    if (_glide) _glide->from += by;
}

// Moved by code

void Scroller::SetNormalizedPosition(double position) {
    const double fraction = _direction == Axis::Horizontal ? position : 1 - position;
    JumpTo([this, fraction] { return fraction * GetLargestOffset(); });
}

void Scroller::StopMovement() {
    _velocity = _pulled = 0;
    _glide.reset();
}

void Scroller::JumpTo(Destination destination) {
    StopMovement();
    _waitingJump = nullptr;
    if (IsWorking()) {
        RebuildLayoutNow(*GetObject());
        Arrive(destination);
    } else {
        _waitingJump = std::move(destination);
    }
}

// What comes into view is measured, and that may move the destination.
void Scroller::Arrive(const Destination& destination) {
    // Limits the loop when each showing moves the destination again. Listeners hear of the jump
    // once, after the last try.
    constexpr int mostTries = 8;
    const double before = _offset;
    for (int i = 0; i < mostTries; ++i) {
        _offset = KeepInRange(destination());
        ShowContent();
        if (_offset == KeepInRange(destination())) break;
    }
    if (_offset != before) OnScroll.Raise();
}

void Scroller::GlideTo(Destination destination, float seconds, std::function<void()> onDone) {
    StopMovement();
    _glide = Glide{std::move(destination), std::move(onDone), _offset, seconds};
}

void Scroller::RunGlide(float step) {
    _glide->passed += step;
    if (_glide->passed < _glide->seconds) {
        const float way = Eased(Ease::InOutSine, _glide->passed / _glide->seconds);
        return SetOffset(_glide->from + (KeepInRange(_glide->destination()) - _glide->from) * way);
    }
    // The glide is taken out before anything is called, so `onDone` can start another one without
    // having it wiped out here.
    const Glide glide = *std::exchange(_glide, std::nullopt);
    Arrive(glide.destination);
    if (glide.onDone) glide.onDone();
}

void Scroller::EndGlide() {
    const auto glide = std::exchange(_glide, std::nullopt);
    if (glide && glide->onDone) glide->onDone();
}

// Moved by the player

void Scroller::OnPressBeforeDrag(const PointerEvent&) {
    // A touch halts the swing, but a second finger must not take the speed from one that is
    // already dragging. A glide goes on until a drag begins.
    if (!_finger) _velocity = 0;
}

// On the way to its rest it may be led, as by a RowSnapper.
bool Scroller::IsSwinging() const { return _isLetGo && !_finger && (_glide || std::abs(_velocity) >= Creeping); }

bool Scroller::LikesDrag(const PointerEvent& pointer) const {
    const Vector2 way = pointer.Position - pointer.PressPosition;
    return std::abs(Along(_direction, way)) >= std::abs(Along(Across(_direction), way));
}

void Scroller::OnBeginDrag(const PointerEvent& pointer) {
    _finger = pointer.Id;  // a second finger takes over
    EndGlide();
}

void Scroller::OnDrag(const PointerEvent& pointer) {
    if (_finger != pointer.Id) return;
    const auto from = ScreenToLocal(GetViewport(), pointer.Position - pointer.Delta);
    const auto to = ScreenToLocal(GetViewport(), pointer.Position);
    if (!from || !to) return;
    const Vector2 way = *to - *from;
    const double offset = GetPulledOffset(_direction == Axis::Horizontal ? -way.X : way.Y);
    // Counts the way the content really went, so a pull against an end or a stretch builds up less
    // speed than the finger has.
    _pulled += static_cast<float>(offset - _offset);
    SetOffset(offset);
}

double Scroller::GetPulledOffset(double pull) const {
    const double viewport = GetViewportSize();
    if (!IsElastic || viewport <= 0) return KeepInRange(_offset + pull);
    // Works on the pull before stretching, so that small moves add up as one large one would: in a
    // viewport of 400 an offset of -80 stands for -200, and pulling 200 further gives -400, which
    // shows as about -133.
    const double free = KeepInRange(_offset) + PullFor(_offset - KeepInRange(_offset), viewport) + pull;
    return KeepInRange(free) + Stretched(free - KeepInRange(free), viewport);
}

void Scroller::OnEndDrag(const PointerEvent& pointer) {
    if (_finger != pointer.Id) return;
    _finger.reset();
    _isLetGo = true;
}

// Most mice have one wheel, so that one moves horizontal content too.
void Scroller::OnWheel(Vector2 notches) {
    const float forwards = _direction == Axis::Horizontal && notches.X != 0 ? notches.X : -notches.Y;
    _velocity = 0;
    EndGlide();
    SetOffset(KeepInRange(_offset + forwards * _wheelStep));
}

// From frame to frame

void Scroller::OnLateFrame() {
    if (_waitingJump) {
        RebuildLayoutNow(*GetObject());
        Arrive(std::exchange(_waitingJump, nullptr));
        // A glide ordered after the waiting jump took its start from the old offset.
        if (_glide) _glide->from = _offset;
    }
    const float step = FrameTime::Now().UnscaledStep;
    // Speed is distance divided by the step. A pull made in a frame without time stays in
    // `_pulled` for the next one.
    if (step <= 0) return;
    // The second condition lets the last move of a finger that has already lifted still count
    // towards the swing.
    if (_finger || _pulled != 0) {
        // The swing follows the last few hundredths of a second, so a finger that rests before it lifts leaves none.
        _velocity += (std::exchange(_pulled, 0) / step - _velocity) * (1 - std::exp(-30 * step));
    } else if (_glide) {
        RunGlide(step);
    } else {
        Coast(step);
        _isLetGo &= _velocity != 0;
    }
}

void Scroller::Coast(float step) {
    const double end = KeepInRange(_offset);
    const double beyond = _offset - end;
    if (beyond == 0 && _velocity == 0) return;
    double offset = 0;
    if (beyond == 0) {
        _velocity *= std::exp(-_friction * step);
        if (std::abs(_velocity) < SlowestSwing) _velocity = 0;
        offset = _offset + _velocity * step;
    } else {
        // A spring with just enough damping not to swing.
        const double decay = std::exp(-SpringRate * step);
        const double drive = _velocity + SpringRate * beyond;
        // The exact solution for a critically damped spring rather than a sum of small steps, so
        // long frames don't make it unstable. `beyond` is negative before the start, and the same
        // formula serves both ends.
        offset = end + (beyond + drive * step) * decay;
        _velocity = static_cast<float>((_velocity - SpringRate * drive * step) * decay);
        // Both must be small: at the end but fast, or slow but far out, it is still moving.
        if (std::abs(offset - end) < NearEnough && std::abs(_velocity) < SlowestSwing) {
            offset = end;
            _velocity = 0;
        }
    }
    // Elastic content may run past an end with its speed, and the spring takes over in the next
    // frame.
    if (!IsElastic && offset != KeepInRange(offset)) {
        offset = KeepInRange(offset);
        _velocity = 0;
    }
    SetOffset(offset);
}

void Scroller::OnDisable() {
    _finger.reset();
    _velocity = _pulled = 0;
    _isLetGo = false;
}

}  // namespace Vantrell
