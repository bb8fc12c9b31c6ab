/*
 * Turns forces and torques into changes of speed, which LooseWorld hands to the piece's Box2D body
 * before stepping and reads back afterwards.
 */
#include "platform/physics/debris.h"

#include <algorithm>

#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "platform/physics/loose_world.h"

namespace Vantrell {

const ObjectType<Debris> Debris::Type{
    "Debris",
    Field<&Debris::_radius>(),
    Field<&Debris::_boxSize>(),
    Field<&Debris::_mass>(),
    Field<&Debris::_bounce>(),
    Field<&Debris::_friction>(),
    Field("_gravityScale", &Debris::GravityScale),
    Field("_freezesZ", &Debris::FreezesZ),
    CheckedBy<&Debris::Check>(),
};

void Debris::Check(JsonMistakes& mistakes) const {
    // AddImpulse and AddTorque divide by the mass, so 0 would give endless speeds.
    if (_mass <= 0) mistakes.Add("_mass", "it must be above 0");
    if (_radius <= 0) mistakes.Add("_radius", "it must be above 0");
}

void Debris::AddForce(Vector3 force) { AddImpulse(force * FrameTime::Now().FixedStep); }

void Debris::AddTorque(Vector3 torque) {
    constexpr float fastestSpin = 20;
    const float reach = _boxSize == Vector2() ? _radius : _boxSize.Length() / 2;
    // The divisor is the inertia of a disc: mass 1 and radius 0.25 give 0.03125, so a torque of 1
    // over a step of 0.02 seconds adds 0.64 radians a second.
    _spin += torque.Z * FrameTime::Now().FixedStep / (_mass * reach * reach / 2);
    _spin = std::clamp(_spin, -fastestSpin, fastestSpin);
}

void Debris::OnEnable() { LooseWorld::Get().Add(*this); }

void Debris::OnDisable() {
    LooseWorld::Get().Remove(*this);
    _velocity = {};
    _spin = 0;
}

}  // namespace Vantrell
