/*
 * Resolves one touching pair by changing the velocities of its bodies and then their positions. A
 * pair test must have filled in the contacts, normal and penetration beforehand, since the passes
 * here only read them. The restitution settled by the first pass is used by the impulses of the
 * second. A takes the negative of each impulse and shift and B the positive one, so the normal's
 * direction decides whether the bodies part.
 */
#include "engine/physics/contact.h"

namespace Vantrell::NOX {

using namespace FixedMath;

void NOXManifold::Recycle(NOXBody* a, NOXBody* b, NOXCollider* colliderA, NOXCollider* colliderB) {
    A = a;
    B = b;
    ColliderA = colliderA;
    ColliderB = colliderB;
    // PositionalCorrection goes by the penetration and not by ContactCount, so an old depth must
    // not survive here.
    Penetration = 0;
    Normal = {};
    Contacts = {};
    ContactCount = 0;
    IsSensorCollision = false;
    _restitution = 0;
}

void NOXManifold::Initialize() {
    // The less bouncy body decides. One contact slower than the resting speed then removes the
    // bounce for the whole pair.
    _restitution = Min(A->GetRestitution(), B->GetRestitution());
    for (int i = 0; i < ContactCount && _restitution != 0; ++i) {
        const Vector2D velocity = GetRelativeVelocity(Contacts[i] - A->GetPosition(), Contacts[i] - B->GetPosition());
        if (velocity.SqrMagnitude() < NOXBody::SquaredRestingSpeed) _restitution = 0;
    }
}

void NOXManifold::ApplyImpulse() {
    if (IsSensorCollision) return;
    // Neither body can be pushed, so both are halted instead of dividing by a sum without mass.
    if (A->GetInverseMass() + B->GetInverseMass() == 0) {
        InfiniteMassCorrection();
    } else {
        InclusiveImpulses();
    }
}

void NOXManifold::InfiniteMassCorrection() {
    A->SetVelocity(Vector2D::Zero);
    B->SetVelocity(Vector2D::Zero);
}

void NOXManifold::InclusiveImpulses() {
    struct Point {
        Vector2D ra, rb;  // from the bodies' positions
        Vector2D velocity;
        Fixed impulse;
    };
    std::array<Point, 2> storage;
    const std::span points(storage.data(), ContactCount);
    // The points bear the load in equal parts.
    const auto share = [&](Fixed impulse) { return points.size() == 2 ? impulse / 2 : impulse; };
    const auto apply = [&](const Point& point, Vector2D impulse) {
        A->ApplyImpulse(-impulse, point.ra);
        B->ApplyImpulse(impulse, point.rb);
    };

    // Every point answers to the velocities from before the first impulse, later to those from before the first
    // friction.
    for (int i = 0; i < ContactCount; ++i) {
        points[i].ra = Contacts[i] - A->GetPosition();
        points[i].rb = Contacts[i] - B->GetPosition();
        points[i].velocity = GetRelativeVelocity(points[i].ra, points[i].rb);
    }
    for (Point& point : points) {
        const Fixed speed = Vector2D::Dot(point.velocity, Normal);
        // The bodies already part at this point. The return ends the whole method, friction
        // included.
        if (speed > 0) return;
        const Fixed mass = GetInverseMassPlusRotationalEnergy(point.ra, point.rb, Normal);
        // With speed -4, restitution 0.5, a divisor of 2 and two points, this is 1.5 * 4 / 2 = 3,
        // shared as 1.5 each.
        point.impulse = share((-One - _restitution) * speed / mass);
        apply(point, Normal * point.impulse);
    }

    const Fixed staticFriction = Sqrt(Sqr(B->GetStaticFriction()) + Sqr(A->GetStaticFriction()));
    const Fixed dynamicFriction = Sqrt(Sqr(B->GetDynamicFriction()) + Sqr(A->GetDynamicFriction()));
    for (Point& point : points) point.velocity = GetRelativeVelocity(point.ra, point.rb);
    for (const Point& point : points) {
        const Vector2D tangent = Vector2D::Normalize(point.velocity - Normal * Vector2D::Dot(point.velocity, Normal));
        const Fixed mass = GetInverseMassPlusRotationalEnergy(point.ra, point.rb, tangent);
        Fixed friction = share(-Vector2D::Dot(point.velocity, tangent) / mass);
        if (Abs(friction) <= Epsilon) return;
        // Friction holds up to the static limit and slides beyond it. With a normal impulse of 10
        // and coefficients 0.5 and 0.3, a friction of -4 stays, but -6 becomes -3.
        if (Abs(friction) >= point.impulse * staticFriction) friction = -point.impulse * dynamicFriction;
        apply(point, tangent * friction);
    }
}

void NOXManifold::PositionalCorrection() {
    constexpr Fixed slop = Create(1, 100);
    constexpr Fixed percent = Create(40, 100);
    const Fixed inverseMassA = A->GetInverseMass();
    const Fixed inverseMassB = B->GetInverseMass();
    if (IsSensorCollision || inverseMassA + inverseMassB <= 0 || Penetration <= slop) return;

    // Removes 40 percent of the overlap beyond 0.01, split by inverse mass. With a penetration of
    // 0.11 and inverse masses 1 and 0, A moves by 0.04 and B stays.
    const Vector2D correction = Normal * ((Penetration - slop) / (inverseMassA + inverseMassB)) * percent;
    A->SetPositionNoWakeUp(A->GetPosition() - correction * inverseMassA);
    B->SetPositionNoWakeUp(B->GetPosition() + correction * inverseMassB);
}

// The velocity of B's contact point as seen from A's, turning included. A negative part along the
// normal means that the bodies approach.
Vector2D NOXManifold::GetRelativeVelocity(Vector2D ra, Vector2D rb) const {
    return B->GetVelocity() + Vector2D::Cross(B->GetAngularVelocity(), rb) - A->GetVelocity() -
           Vector2D::Cross(A->GetAngularVelocity(), ra);
}

// The change of relative speed that a unit impulse along the direction causes at the point. Longer
// lever arms raise it, so the impulse divided by it gets smaller.
Fixed NOXManifold::GetInverseMassPlusRotationalEnergy(Vector2D ra, Vector2D rb, Vector2D direction) const {
    return Sqr(Vector2D::Cross(ra, direction)) * A->GetInverseInertia() +
           Sqr(Vector2D::Cross(rb, direction)) * B->GetInverseInertia() + A->GetInverseMass() + B->GetInverseMass();
}

}  // namespace Vantrell::NOX
