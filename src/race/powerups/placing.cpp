// The components that put a powerup or an effect in its place and turn it.
#include <algorithm>
#include <optional>

#include "model/display/race_geometry.h"
#include "platform/drawing/camera.h"
#include "platform/objects/object_fields.h"
#include "platform/tweens/smooth_damp.h"
#include "race/powerups/actor_component.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Game {

namespace {

using Utils::MathUtil;

// Default: the powerup itself, or for an effect on somebody that one.
enum class FollowTarget { Default, Action, Owner };
constexpr auto DeclaredNames(FollowTarget) {
    using enum FollowTarget;
    return std::array{std::pair{Default, "Default"}, std::pair{Action, "Action"}, std::pair{Owner, "Owner"}};
}

// Default jumps to the place in each frame, Lerp goes a share of what is left, and SmoothDamp
// eases in with a velocity that it keeps between frames.
enum class MovementMode { Default, Lerp, SmoothDamp };
constexpr auto DeclaredNames(MovementMode) {
    using enum MovementMode;
    return std::array{std::pair{Default, "Default"}, std::pair{Lerp, "Lerp"}, std::pair{SmoothDamp, "SmoothDamp"}};
}

// Keeps its object on an entity, and where that was last once it has left the race.
class ActorFollow final : public ActorComponent {
public:
    static const ObjectType<ActorFollow> Type;

private:
    // Goes straight to the place in whatever mode, so that the object doesn't glide in from where
    // its last use ended. The velocity of that use is dropped for the same reason.
    void Refresh() override {
        _dampVelocity = {};
        if (const auto place = FindPlace()) GetTransform().SetPosition(*place);
    }

    void OnFrame() override {
        const auto place = FindPlace();
        // The followed entity is gone, so the object keeps its last place.
        if (!place) return;
        const Vector3 from = GetTransform().GetPosition();
        GetTransform().SetPosition(_movementMode == MovementMode::Default ? *place : Approach(from, *place));
    }

    Vector3 Approach(Vector3 from, Vector3 place) {
        if (_movementMode == MovementMode::SmoothDamp) return SmoothDamp(from, place, _dampVelocity, _smoothTime);
        // With a strength of 5 and a step of 0.02 seconds it goes a tenth of what is left. The
        // clamp matters for a strong pull or a long frame: a product of 2 would carry it past the
        // place and as far beyond.
        return from + (place - from) * std::clamp(_lerpStrength * FrameTime::Now().Step, 0.0f, 1.0f);
    }

    // An override of Owner goes first. Without an override, a hit or a target mark follows the
    // other entity. What remains, including an override of Action, follows the source. The result
    // can be null, which FindPlace() checks.
    const Qelm::Entity* FindFollowed() const {
        const ActorContext& context = Context();
        if (_targetOverride == FollowTarget::Owner) return context.Source->GetOwner();
        const bool isOnOther = context.IsHit() || context.Occasion == Occasion::Target;
        return _targetOverride == FollowTarget::Default && isOnOther ? context.Other : context.Source;
    }

    std::optional<Vector3> FindPlace() const {
        const Qelm::Entity* followed = FindFollowed();
        if (!followed || followed->IsRemoved()) return {};
        Vector3 place = GetShownPosition(*followed) + _offset;
        // The limit comes from the source's configuration, whoever is followed. With the finish
        // line at 100 and an offset of -2, the object stops at 98 while the entity runs on. Only X
        // is held back, and the object's own offset is already counted in.
        if (const auto& clamp = Context().Source->GetPowerupConfig()->ClampToFinishLineConfig) {
            const NOX::Fixed limit = followed->GetSession().FinishLinePos.X + clamp->OffsetX;
            place.X = std::min(place.X, NOX::FixedMath::ToFloat(limit));
        }
        return place;
    }

    FollowTarget _targetOverride = FollowTarget::Default;
    Vector2 _offset;
    MovementMode _movementMode = MovementMode::Default;
    float _lerpStrength = 1;  // the share of the way in a second
    float _smoothTime = 1;    // seconds that it lags behind
    Vector3 _dampVelocity;
};

const ObjectType<ActorFollow> ActorFollow::Type{
    "ActorFollow",
    Field<&ActorFollow::_targetOverride>(),
    Field<&ActorFollow::_offset>(),
    Field<&ActorFollow::_movementMode>(),
    Field<&ActorFollow::_lerpStrength>(),
    Field<&ActorFollow::_smoothTime>(),
};

enum class ScreenAxis { Both, X, Y };
constexpr auto DeclaredNames(ScreenAxis) {
    using enum ScreenAxis;
    return std::array{std::pair{Both, "Both"}, std::pair{X, "X"}, std::pair{Y, "Y"}};
}

// With a limit, the object stays in its place as long as that is on the right side of the point.
enum class ScreenLimit { Fixed, Min, Max };
constexpr auto DeclaredNames(ScreenLimit) {
    using enum ScreenLimit;
    return std::array{std::pair{Fixed, "Fixed"}, std::pair{Min, "Min"}, std::pair{Max, "Max"}};
}

// Holds its object at a point of the screen, or on a line through that point.
class ActorAnchorToScreen final : public ActorComponent {
public:
    static const ObjectType<ActorAnchorToScreen> Type;

private:
    // The place that its parent gives it, kept because OnLateFrame() moves the object away from
    // there.
    void OnCreate() override { _defaultLocalPosition = GetTransform().GetLocalPosition(); }
    void Refresh() override { OnLateFrame(); }

    void OnLateFrame() override {
        const Camera* camera = Camera::GetMain();
        if (!camera) return;
        // Each frame starts again from the original place. Otherwise the limit would compare with
        // the last result, and on an axis that isn't held an offset of 1 would move the object one
        // unit further in every frame.
        GetTransform().SetLocalPosition(_defaultLocalPosition);
        const Vector3 own = GetTransform().GetPosition();
        const Vector3 point =
            camera->ViewportToWorld({_normalizedPosition.X, _normalizedPosition.Y, camera->WorldToViewport(own).Z});
        // The axis named is the one that is held. The other keeps the object's own coordinate.
        const float x = _axis == ScreenAxis::Y ? own.X : Limit(own.X, point.X);
        const float y = _axis == ScreenAxis::X ? own.Y : Limit(own.Y, point.Y);
        // The offset is added after the limit and on both axes, so it can take the object past the
        // point.
        GetTransform().SetPosition({x + _offset.X, y + _offset.Y, own.Z});
    }

    // With the point at 5, Min turns 3 into 5 and leaves 8 alone, while Max leaves 3 and turns 8
    // into 5.
    float Limit(float own, float point) const {
        if (_mode == ScreenLimit::Fixed) return point;
        return _mode == ScreenLimit::Min ? std::max(own, point) : std::min(own, point);
    }

    ScreenAxis _axis = ScreenAxis::Both;
    ScreenLimit _mode = ScreenLimit::Fixed;
    Vector2 _normalizedPosition{0.5f, 0.5f};  // from the lower left corner
    Vector2 _offset;                          // in the world
    Vector3 _defaultLocalPosition;
};

const ObjectType<ActorAnchorToScreen> ActorAnchorToScreen::Type{
    "ActorAnchorToScreen",
    Field<&ActorAnchorToScreen::_axis>(),
    Field<&ActorAnchorToScreen::_mode>(),
    Field<&ActorAnchorToScreen::_normalizedPosition>(),
    Field<&ActorAnchorToScreen::_offset>(),
};

enum class Heading { Body, Velocity, OwnerVelocity, Owner, Source };
constexpr auto DeclaredNames(Heading) {
    using enum Heading;
    return std::array{std::pair{Body, "Body"}, std::pair{Velocity, "Velocity"},
                      std::pair{OwnerVelocity, "OwnerVelocity"}, std::pair{Owner, "Owner"},
                      std::pair{Source, "Source"}};
}

// The order counts: Point() uses the value as an index into its table of degrees.
enum class PointedAxis { Up, Down, Left, Right };
constexpr auto DeclaredNames(PointedAxis) {
    using enum PointedAxis;
    return std::array{std::pair{Up, "Up"}, std::pair{Down, "Down"}, std::pair{Left, "Left"}, std::pair{Right, "Right"}};
}

// Points an axis of its object somewhere. Without a clear direction it stays as it is, which at first is unturned.
class ActorRotate final : public ActorComponent {
public:
    static const ObjectType<ActorRotate> Type;

private:
    void Refresh() override {
        // Point() may find no direction and leave the rotation alone, so that of the last use has
        // to go first.
        GetTransform().SetLocalRotation({});
        Point();
    }

    void OnFrame() override {
        if (!_once) Point();
    }

    void Point() {
        // A removed source gives no direction, which the next line treats like one that is too
        // short.
        const Vector2 way = Context().Source->IsRemoved() ? Vector2() : FindDirection();
        // For a velocity this is a least speed, and for Owner and Source a least distance. Below
        // it the angle would jump about.
        if (way.Length() < 0.1f) return;
        constexpr float degreesOfAxes[] = {90, -90, 180, 0};
        // The angle of the way less that of the axis when unturned. A way of (0, 1) is at 90
        // degrees, so an object pointing Up isn't turned and one pointing Right turns by 90.
        // Subtracting the offset makes it clockwise.
        const float degrees = std::atan2(way.Y, way.X) / DegreesToRadians - degreesOfAxes[int(_transformAxis)];
        GetTransform().SetRotation(Quaternion::FromEuler({0, 0, degrees - _offset}));
    }

    // Gives a vector whose length is only compared with the minimum in Point(). An owner that is
    // missing gives a zero vector, so the object keeps its rotation.
    Vector2 FindDirection() const {
        const Qelm::PowerupEntity& powerup = *Context().Source;
        const Qelm::Entity* owner = powerup.GetOwner();
        const Vector3 here = GetTransform().GetPosition();
        switch (_towards) {
            case Heading::Body: {
                const Qelm::BodyState& body = powerup.GetPowerupState(0).BodyState;
                // Powerups with this configuration take their direction from the aim in their
                // state and not from the rotation of their body.
                if (powerup.GetPowerupConfig()->OldAutoAimConfig)
                    return Utils::Extensions::ToAimDirection(body.AutoAim);
                const float angle = NOX::FixedMath::ToFloat(powerup.GetBodyRotation());
                return {std::cos(angle), std::sin(angle)};
            }
            case Heading::Velocity:
                return MathUtil::ToVector2(powerup.GetVelocity(0));
            case Heading::OwnerVelocity:
                return owner ? MathUtil::ToVector2(owner->GetVelocity(0)) : Vector2();
            case Heading::Owner:
                return owner ? (GetShownPosition(*owner) - here).XY() : Vector2();
            case Heading::Source: {  // of a hit; of a block, what was blocked
                const bool isBlock = Context().Occasion == Occasion::Block;
                return (GetShownPosition(isBlock ? *Context().Other : static_cast<const Qelm::Entity&>(powerup)) - here)
                    .XY();
            }
        }
        return {};
    }

    Heading _towards = Heading::Body;
    PointedAxis _transformAxis = PointedAxis::Right;
    float _offset = 0;  // degrees clockwise
    bool _once = false;
};

const ObjectType<ActorRotate> ActorRotate::Type{
    "ActorRotate",
    Field<&ActorRotate::_towards>(),
    Field<&ActorRotate::_transformAxis>(),
    Field<&ActorRotate::_offset>(),
    Field<&ActorRotate::_once>(),
};

// Spins its object as if it rolled. What has a motor keeps its spin on the ground, also against a wall.
class ActorRotateWithMotor final : public ActorComponent {
public:
    static const ObjectType<ActorRotateWithMotor> Type;

private:
    // A speed of 0 also tells OnFrame() that there is no spin to keep yet, so it takes one from
    // the velocity even on the ground.
    void Refresh() override { _angle = _rotationSpeed = 0; }

    void OnFrame() override {
        const Qelm::PowerupState& state = Context().Source->GetPowerupState(0);
        const bool isDriven =
            Context().Source->GetPowerupConfig()->PhysicsBodyMotorConfig && state._terrainCollisions.Down;
        // On the ground a driven powerup keeps the spin it has, so that being stopped by a wall
        // doesn't stop it. In the air, or without a motor, the spin follows the velocity anew in
        // each frame.
        if (!isDriven || _rotationSpeed == 0) {
            // Moving right at 4 units a second with 45 degrees for each unit gives -180 degrees a
            // second. The minus makes that clockwise, as a wheel rolls to the right.
            _rotationSpeed = -FindSpeed(MathUtil::ToVector2(state.BodyState.Velocity)) * _rotationPerUnit;
        }
        _angle += _rotationSpeed * FrameTime::Now().Step;
        GetTransform().SetLocalRotation(Quaternion::FromEuler({0, 0, _angle}));
    }

    float FindSpeed(Vector2 velocity) const {
        // A length has no sign, so that of X tells which way to roll: (-3, 4) gives -5.
        if (_velocityAxis == ScreenAxis::Both) return std::copysign(velocity.Length(), velocity.X);
        return _velocityAxis == ScreenAxis::X ? velocity.X : velocity.Y;
    }

    ScreenAxis _velocityAxis = ScreenAxis::Both;  // whose speed drives it
    float _rotationPerUnit = 45;                  // degrees
    float _rotationSpeed = 0, _angle = 0;
};

const ObjectType<ActorRotateWithMotor> ActorRotateWithMotor::Type{
    "ActorRotateWithMotor",
    Field<&ActorRotateWithMotor::_velocityAxis>(),
    Field<&ActorRotateWithMotor::_rotationPerUnit>(),
};

}  // namespace

}  // namespace Vantrell::Game
