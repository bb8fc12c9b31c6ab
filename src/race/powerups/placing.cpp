// The components that put a powerup or an effect in its place and turn it.
#include <algorithm>
#include <optional>

#include "model/display/race_geometry.h"
#include "platform/drawing/camera.h"
#include "platform/objects/object_fields.h"
#include "platform/toolbox/smooth_damp.h"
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

// Keeps its object on an entity, and where that was last once it has left the race.
class ActorFollow final : public ActorComponent {
public:
    static const ObjectType<ActorFollow> Type;

private:
    void Refresh() override {
        _dampVelocity = {};
        if (const auto place = FindPlace()) GetTransform().SetPosition(*place);
    }

    void OnFrame() override {
        const auto place = FindPlace();
        if (!place) return;
        Transform& own = GetTransform();
        own.SetPosition(_smoothTime > 0 ? SmoothDamp(own.GetPosition(), *place, _dampVelocity, _smoothTime) : *place);
    }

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
        if (const auto& clamp = Context().Source->GetPowerupConfig()->ClampToFinishLineConfig) {
            const NOX::Fixed limit = followed->GetSession().FinishLinePos.X + clamp->OffsetX;
            place.X = std::min(place.X, NOX::FixedMath::ToFloat(limit));
        }
        return place;
    }

    FollowTarget _targetOverride = FollowTarget::Default;
    Vector2 _offset;
    float _smoothTime = 0;  // seconds that it lags behind
    Vector3 _dampVelocity;
};

const ObjectType<ActorFollow> ActorFollow::Type{
    "ActorFollow",
    Field<&ActorFollow::_targetOverride>(),
    Field<&ActorFollow::_offset>(),
    Field<&ActorFollow::_smoothTime>(),
};

// Holds its object at a height of the screen, above or below its parent.
class ActorAnchorToScreen final : public ActorComponent {
public:
    static const ObjectType<ActorAnchorToScreen> Type;

private:
    void Refresh() override { OnLateFrame(); }

    void OnLateFrame() override {
        const Camera* camera = Camera::GetMain();
        if (!camera) return;
        Vector3 place = GetTransform().GetPosition();
        place.Y = camera->ViewportToWorld({0.5f, _height, camera->WorldToViewport(place).Z}).Y;
        GetTransform().SetPosition(place);
    }

    float _height = 0.5f;  // from 0 at the bottom to 1
};

const ObjectType<ActorAnchorToScreen> ActorAnchorToScreen::Type{"ActorAnchorToScreen",
                                                                Field<&ActorAnchorToScreen::_height>()};

enum class Heading { Body, Velocity, OwnerVelocity, Owner, Source };
constexpr auto DeclaredNames(Heading) {
    using enum Heading;
    return std::array{std::pair{Body, "Body"}, std::pair{Velocity, "Velocity"},
                      std::pair{OwnerVelocity, "OwnerVelocity"}, std::pair{Owner, "Owner"},
                      std::pair{Source, "Source"}};
}

// Points its object's X somewhere. Without a clear direction it stays as it is, which at first is to the right.
class ActorRotate final : public ActorComponent {
public:
    static const ObjectType<ActorRotate> Type;

private:
    void Refresh() override {
        GetTransform().SetLocalRotation({});
        Point();
    }

    void OnFrame() override {
        if (!_once) Point();
    }

    void Point() {
        const Vector2 way = Context().Source->IsRemoved() ? Vector2() : FindDirection();
        if (way.Length() < 0.1f) return;
        GetTransform().SetRotation(Quaternion::FromEuler({0, 0, std::atan2(way.Y, way.X) / DegreesToRadians}));
    }

    Vector2 FindDirection() const {
        const Qelm::PowerupEntity& powerup = *Context().Source;
        const Qelm::Entity* owner = powerup.GetOwner();
        const Vector3 here = GetTransform().GetPosition();
        switch (_towards) {
            case Heading::Body: {
                const Qelm::BodyState& body = powerup.GetPowerupState(0).BodyState;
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
    bool _once = false;
};

const ObjectType<ActorRotate> ActorRotate::Type{
    "ActorRotate",
    Field<&ActorRotate::_towards>(),
    Field<&ActorRotate::_once>(),
};

// Spins its object as if it rolled. What has a motor keeps its spin on the ground, also against a wall.
class ActorRotateWithMotor final : public ActorComponent {
public:
    static const ObjectType<ActorRotateWithMotor> Type;

private:
    void Refresh() override { _angle = _rotationSpeed = 0; }

    void OnFrame() override {
        const Qelm::PowerupState& state = Context().Source->GetPowerupState(0);
        const bool isDriven =
            Context().Source->GetPowerupConfig()->PhysicsBodyMotorConfig && state._terrainCollisions.Down;
        if (!isDriven || _rotationSpeed == 0) {
            const Vector2 velocity = MathUtil::ToVector2(state.BodyState.Velocity);
            _rotationSpeed = -std::copysign(velocity.Length(), velocity.X) * _rotationPerUnit;
        }
        _angle += _rotationSpeed * FrameTime::Now().Step;
        GetTransform().SetLocalRotation(Quaternion::FromEuler({0, 0, _angle}));
    }

    float _rotationPerUnit = 45;  // degrees
    float _rotationSpeed = 0, _angle = 0;
};

const ObjectType<ActorRotateWithMotor> ActorRotateWithMotor::Type{"ActorRotateWithMotor",
                                                                  Field<&ActorRotateWithMotor::_rotationPerUnit>()};

}  // namespace

}  // namespace Vantrell::Game
