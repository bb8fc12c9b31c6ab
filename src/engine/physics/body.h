// A rigid body: place, speed, mass, material, and the colliders that give it a shape.
// The physics world integrates it in half steps; behaviours of the race move it in between.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/physics/colliders.h"

namespace Vantrell::Qelm {
class Entity;
class PlayerEntity;
class PowerupEntity;
class QelmTerrain;
}  // namespace Vantrell::Qelm

namespace Vantrell::NOX {

class ICollisionListener {
public:
    // contacts is the contact record's own array of two, of which contactCount are valid.
    virtual void OnCollision(int offset, NOXCollider& myCollider, NOXCollider& otherCollider,
                             std::span<const Vector2D, 2> contacts, int contactCount, Vector2D normal) = 0;

protected:
    ~ICollisionListener() = default;
};

// What a body belongs to, as far as the physics world must know it. The things of the race fill it in.
class INOXOwner : public ICollisionListener {
public:
    virtual int GetEntityType() const = 0;
    // The frame at which the owner leaves the race, as known at an offset; 0 while there is none.
    virtual int GetDestroyFrame(int offset) const = 0;

    // The one that the owner is, the others null.
    virtual Qelm::Entity* AsEntity() { return nullptr; }
    virtual Qelm::PlayerEntity* AsPlayer() { return nullptr; }
    virtual Qelm::PowerupEntity* AsPowerup() { return nullptr; }

protected:
    ~INOXOwner() = default;
};

class NOXBody {
public:
    static constexpr int FramesToSleep = 90;
    static constexpr Fixed MaxAngularVelocity = 327680_raw;
    static constexpr Fixed GlobalGravityY = FixedMath::Create(-981, 100);
    static constexpr Vector2D GlobalGravity{0, GlobalGravityY};
    // What gravity brings about in a 30th of a time unit; a slower body stands still.
    static constexpr Fixed SquaredRestingSpeed =
        Vector2D::SqrMagnitude(GlobalGravity * FixedMath::Create(1, 30)) + FixedMath::Create(1, 10000);

    // Entity types that decide the role of a body: runners and powerups move, everything else stands.
    static constexpr int PlayerType = 1;
    static constexpr int TerrainType = 2;
    static constexpr int FirstPowerupType = 7000;
    static constexpr int LastPowerupType = 7999;

    // A body of a race comes from NOXInstance::CreateBody; one without a world is the ground that several races share.
    explicit NOXBody(NOXInstance* physicsInstance = nullptr) : _physicsInstance(physicsInstance) {}
    NOXBody(const NOXBody&) = delete;
    NOXBody& operator=(const NOXBody&) = delete;

    // The owner also becomes a collision listener.
    void AttachPlayer(INOXOwner* owner) { Attach(owner); }
    void AttachPowerup(INOXOwner* owner, int frameCreated) {
        _frameCreated = frameCreated;
        Attach(owner);
    }
    void AttachPowerupBox(INOXOwner* owner) { Attach(owner); }
    void AttachLevelObject(INOXOwner* owner) { Attach(owner); }
    void AttachTerrain(Qelm::QelmTerrain* terrain) {
        _entityType = TerrainType;
        _terrain = terrain;
    }
    void AddCollisionListener(ICollisionListener* listener) { _collisionListeners.push_back(listener); }

    int GetEntityType() const { return _entityType; }
    bool IsMoving() const { return _isMoving; }  // takes part as a moving body, by its entity type
    Qelm::Entity* GetEntity() const { return _owner ? _owner->AsEntity() : nullptr; }
    Qelm::PlayerEntity* GetPlayer() const { return _owner ? _owner->AsPlayer() : nullptr; }
    Qelm::PowerupEntity* GetPowerup() const { return _owner ? _owner->AsPowerup() : nullptr; }
    Qelm::QelmTerrain* GetTerrain() const { return _terrain; }
    NOXInstance* GetInstance() const { return _physicsInstance; }

    template <class Collider>
    Collider& AddCollider(std::unique_ptr<Collider> collider) {
        Collider& added = *collider;
        AddToColliders(std::move(collider));
        return added;
    }
    void RemoveCollider(const NOXCollider& collider);  // contacts of this frame may still name it
    std::span<const std::unique_ptr<NOXCollider>> GetColliders() const { return _colliders; }
    NOXCollider& GetCollider(int index) const { return *_colliders.at(index); }

    void UpdateColliderRotation();
    void CreateBoundingBox();
    BoundingBox2D GetBoundingBox();  // in world coordinates
    static bool BoundingBoxOverlap(NOXBody& b1, NOXBody& b2) {
        return BoundingBox2D::HasOverlap(b1.GetBoundingBox(), b2.GetBoundingBox());
    }

    Vector2D GetPosition() const { return _position; }
    void SetPosition(Vector2D position);
    void SetPosition(Fixed x, Fixed y) { SetPosition(Vector2D(x, y)); }
    void SetPositionNoWakeUp(Vector2D position) { _position = position; }  // the colliders aren't told
    void SetPositionNoWakeUp(Fixed x, Fixed y) { _position = {x, y}; }
    Fixed GetRotation() const { return _rotation; }
    Fixed GetAngle() const { return _rotation; }
    void SetRotation(Fixed radians);
    Vector2D GetVelocity() const { return _velocity; }
    void SetVelocity(Vector2D velocity);
    void SetVelocity(Fixed x, Fixed y) { SetVelocity(Vector2D(x, y)); }
    Fixed GetAngularVelocity() const { return _angularVelocity; }
    void SetAngularVelocity(Fixed angularVelocity);
    Vector2D GetVelocityAtPoint(Vector2D fromPosition) const;
    bool CanRotate() const { return _canRotate; }
    bool IsSleeping() const { return _sleeping; }
    void SetSleeping(bool sleeping) { _sleeping = sleeping; }
    void WakeUp();

    void SetMass(Fixed mass);
    void SetInertia(Fixed inertia);
    // What contacts reckon with: 0 for a kinematic body, as for one that nothing moves.
    Fixed GetInverseMass() const { return Kinematic ? Fixed(0) : _inverseMass; }
    Fixed GetInertia() const { return Kinematic ? Fixed(0) : _inertia; }
    Fixed GetInverseInertia() const { return Kinematic ? Fixed(0) : _invInertia; }
    void ComputeCircularInertia(Fixed radius);
    // Lets the body turn, with the inertia of its first circle or polygon. A polygon is centred on its mass by this.
    void SetIsRotationalBody();
    Fixed GetStaticFriction() const { return _staticFriction; }
    void SetStaticFriction(Fixed friction) { _staticFriction = friction; }
    Fixed GetDynamicFriction() const { return _dynamicFriction; }
    void SetDynamicFriction(Fixed friction) { _dynamicFriction = friction; }
    Fixed GetRestitution() const { return _restitution; }
    void SetRestitution(Fixed restitution) { _restitution = restitution; }
    void SetGravityScale(Fixed scale);

    // Takes the place of an earlier force. It acts in the first half step only.
    void ApplyForce(Vector2D force);
    void ApplyForce(Fixed x, Fixed y) { ApplyForce(Vector2D(x, y)); }
    void ApplyTorque(Fixed torque) { _torque += torque; }
    void ApplyImpulse(Vector2D impulse, Vector2D fromPosition);

    // The steps of a frame, called by the world.
    bool IsEnabled(int offset, int currentFrame) const;
    void IntegrateForces(Fixed dt);
    void IntegrateVelocities(Fixed dt);  // ends with the forces' second half
    void ClearForces();
    void FallAsleepIfStandingStill();
    void Collision(int offset, NOXCollider& myCollider, NOXCollider& otherCollider,
                   std::span<const Vector2D, 2> contacts, int contactCount, Vector2D normal);

    // The hits of all colliders that take part: of a layer in the mask, and sensors only when asked for.
    void RayCastAll(Vector2D start, Vector2D end, int layerMask, bool checkSensor, std::vector<RayCastQuery*>& results,
                    NOXInstance& world, std::vector<LineSegment>& segments);
    bool RayCastAllFast(Vector2D start, Vector2D end, int layerMask, bool checkSensor,
                        std::vector<LineSegment>& segments);
    void PolygonCastAll(Vector2D position, const Matrix2D& rotation, const NOXPolygon& polygon, int layerMask,
                        bool checkSensor, std::vector<RayCastQuery*>& results, NOXInstance& world);

    bool Static = false;     // never integrates; its box is in world coordinates
    bool Kinematic = false;  // infinitely heavy in contacts, yet moved by its own speed

private:
    void Attach(INOXOwner* owner);
    void AddToColliders(std::unique_ptr<NOXCollider> collider);

    NOXInstance* _physicsInstance;
    Vector2D _position;
    Vector2D _velocity;
    Vector2D _forces;  // already times the inverse mass
    Vector2D _customGravity = GlobalGravity;
    Fixed _rotation;
    Fixed _angularVelocity;
    Fixed _torque;
    Fixed _mass = FixedMath::One;
    Fixed _inverseMass = FixedMath::One;
    Fixed _inertia = FixedMath::One;
    Fixed _invInertia = FixedMath::One;
    Fixed _restitution;
    Fixed _staticFriction = FixedMath::Create(3, 10);
    Fixed _dynamicFriction = FixedMath::Create(1, 10);
    BoundingBox2D _boundingBox;   // around the position; in world coordinates on a static body
    bool _boxIsOutdated = false;  // looked at for turning bodies only; others keep their box until CreateBoundingBox
    int _sleepTimer = FramesToSleep;
    int _entityType = 0;
    int _frameCreated = -1;  // the body takes part from the next frame on
    bool _isMoving = false;
    bool _sleeping = false;
    bool _canRotate = false;
    bool _hasColliderWithRotation = false;
    std::vector<std::unique_ptr<NOXCollider>> _colliders;
    std::vector<std::unique_ptr<NOXCollider>> _removedColliders;
    std::vector<ICollisionListener*> _collisionListeners;
    INOXOwner* _owner = nullptr;
    Qelm::QelmTerrain* _terrain = nullptr;
};

}  // namespace Vantrell::NOX
