// The record of one touching pair of colliders, and the impulses that part them.
// The world reuses its records from the first one on in every half step.
#pragma once

#include <array>

#include "engine/physics/body.h"

namespace Vantrell::NOX {

class NOXManifold {
public:
    static constexpr Fixed Epsilon = FixedMath::Create(1, 10000);

    NOXManifold() = default;
    NOXManifold(NOXBody* a, NOXBody* b, NOXCollider* colliderA, NOXCollider* colliderB)
        : A(a), B(b), ColliderA(colliderA), ColliderB(colliderB) {}

    // LineSegmentNormal keeps its old value.
    void Recycle(NOXBody* a, NOXBody* b, NOXCollider* colliderA, NOXCollider* colliderB);

    // In this order, each for all contacts of a half step before the next begins.
    void Initialize();
    void ApplyImpulse();
    void PositionalCorrection();

    NOXBody* A = nullptr;
    NOXBody* B = nullptr;
    NOXCollider* ColliderA = nullptr;
    NOXCollider* ColliderB = nullptr;
    Fixed Penetration;
    Vector2D Normal;                   // from A toward B
    std::array<Vector2D, 2> Contacts;  // entries beyond ContactCount keep older values
    int ContactCount = 0;
    bool IsSensorCollision = false;
    Vector2D LineSegmentNormal;  // of the ground segment, for polygon against ground

private:
    void InfiniteMassCorrection();
    void InclusiveImpulses();
    Vector2D GetRelativeVelocity(Vector2D ra, Vector2D rb) const;
    Fixed GetInverseMassPlusRotationalEnergy(Vector2D ra, Vector2D rb, Vector2D direction) const;

    Fixed _restitution;
};

}  // namespace Vantrell::NOX
