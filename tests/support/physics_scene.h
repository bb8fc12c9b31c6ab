// A small physics world for tests: a line adds a body that touches all others. It keeps what the bodies' owners are
// told.
#pragma once

#include <deque>
#include <vector>

#include "engine/physics/collision_layers.h"
#include "engine/physics/physics_world.h"

namespace Vantrell::NOX {

// Builds a physics world from one-line calls, steps it frame by frame and collects the contacts
// that the bodies report. Circles, boxes and capsules pass through Add, which creates the body,
// gives it an Owner and queues it; the collider follows before the next frame runs. Ground gets no
// Owner, so a hit on it is noted only from the other body's side. The Owners append to Collisions
// across all calls of Simulate, and nothing here empties that list.
class PhysicsScene {
public:
    static constexpr int Powerup = NOXBody::FirstPowerupType;
    static constexpr int LevelObject = 3;  // stands

    struct Collision {
        const NOXCollider* mine;
        const NOXCollider* other;
        std::vector<Vector2D> contacts;
        Vector2D normal;
    };

    // What stands must be there before the first frame.
    NOXBody& Add(Vector2D position, int entityType = Powerup) {
        NOXBody& body = World.CreateBody();
        body.AttachPowerup(&_owners.emplace_back(*this, entityType), _frame);
        body.SetPosition(position);
        World.AddPendingBody(&body);
        return body;
    }
    NOXBody& AddCircle(Vector2D position, double radius = 0.5, int entityType = Powerup) {
        NOXBody& body = Add(position, entityType);
        body.AddCollider(std::make_unique<NOXCircleCollider>(&body, FixedMath::Create(radius), false, Layer, Mask));
        return body;
    }
    NOXBody& AddBox(Vector2D position, double halfWidth = 0.5, double halfHeight = 0.5, int entityType = Powerup) {
        NOXBody& body = Add(position, entityType);
        body.AddCollider(std::make_unique<NOXPolygonCollider>(&body, false, Layer, Mask, FixedMath::Create(halfWidth),
                                                              FixedMath::Create(halfHeight)));
        return body;
    }
    NOXBody& AddCapsule(Vector2D position, double height, double width, int entityType = NOXBody::PlayerType) {
        NOXBody& body = Add(position, entityType);
        body.AddCollider(NOXPolygonCollider::CreateCapsuleCollider(&body, false, Layer, Mask, FixedMath::Create(height),
                                                                   FixedMath::Create(width), {}));
        return body;
    }
    // Solid for circles from above when the points run from right to left.
    NOXBody& AddGround(std::span<const Vector2D> points) {
        NOXBody& ground = World.CreateBody();
        ground.AttachTerrain(nullptr);
        ground.Static = ground.Kinematic = true;
        ground.SetMass(0);
        ground.SetRestitution(FixedMath::One);
        ground.AddCollider(std::make_unique<NOXLineCollider>(&ground, false, Layer, Mask, points, false, Vector2D{}));
        World.AddPendingBody(&ground);
        return ground;
    }
    // The points run from x = 50 to x = -50, the order that makes the line solid from above.
    // Beyond 50 on either side there is no ground.
    NOXBody& AddFlatGround() { return AddGround(std::array<Vector2D, 2>{{{50, 0}, {-50, 0}}}); }

    // Without the limits to positions, which would wake every body.
    void Simulate(int frames = 1) {
        // Runs only while no frame has been counted; later calls go on with the same containers.
        if (_frame == 0) World.CreateBucketContainers(0, FixedMath::Create(400));
        for (int i = 0; i < frames; ++i) {
            // Counts on across calls and starts at 1: Simulate(3) and then Simulate(2) run frames
            // 1 to 3, then 4 and 5.
            World.FixedUpdate(0, ++_frame, false);
            World.PostFixedUpdate(0);
        }
    }

    NOXInstance World;
    std::vector<Collision> Collisions;

private:
    static constexpr int Layer = NOXLayer::PowerUpLayer;
    static constexpr int Mask = NOXLayer::PowerUpLayer;

    class Owner final : public INOXOwner {
    public:
        Owner(PhysicsScene& scene, int entityType) : _scene(scene), _entityType(entityType) {}
        int GetEntityType() const override { return _entityType; }
        int GetDestroyFrame(int) const override { return 0; }
        void OnCollision(int, NOXCollider& mine, NOXCollider& other, std::span<const Vector2D, 2> contacts, int count,
                         Vector2D normal) override {
            // The span has two places whatever happened, and count tells how many are filled. With
            // a count of 1 only the first is copied.
            _scene.Collisions.push_back({&mine, &other, {contacts.begin(), contacts.begin() + count}, normal});
        }

    private:
        PhysicsScene& _scene;
        int _entityType;
    };

    // A deque, because bodies keep pointers to their owners: adding at its end leaves the earlier
    // ones where they are, which a growing vector would not.
    std::deque<Owner> _owners;
    int _frame = 0;
};

}  // namespace Vantrell::NOX
