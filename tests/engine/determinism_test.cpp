// A scene with every kind of collider, in which things tumble, rest, sleep and are looked for by casts. Its hash is the
// same on every machine and compiler, and with it the race on all devices and the server. A change that alters the hash
// parts this client from the server.
#include <gmock/gmock.h>
#include <map>
#include <set>

#include "support/physics_scene.h"

namespace Vantrell::NOX {

namespace {

constexpr uint64_t ExpectedHash = 15432613939450309508u;
constexpr int Frames = 3000;

class Hash {
public:
    void Add(int64_t number) { Value = (Value ^ static_cast<uint64_t>(number)) * 1099511628211u; }
    void Add(Fixed number) { Add(number.raw); }
    void Add(Vector2D vector) {
        Add(vector.X);
        Add(vector.Y);
    }
    uint64_t Value = 14695981039346656037u;
};

struct TumblingScene : PhysicsScene {
    TumblingScene() {
        std::vector<Vector2D> track = {{260, 60}};  // a hill every 24 units and a slope at each end
        for (int x = 240; x >= 0; x -= 4) track.emplace_back(x, std::abs(x / 4 % 6 - 3) * 2);
        track.emplace_back(-20, 60);
        AddGround(track);
        for (int x = 24; x < 240; x += 48) {
            AddBox({x, 12}, 3, 0.5, LevelObject);  // gives way when it is hit, as it has a mass
            AddCircle({x + 12, 9}, 1, LevelObject).Kinematic = true;
        }
        Lift.Kinematic = true;
        Lift.SetGravityScale(0);

        for (int i = 0; i < 36; ++i) {
            const Vector2D position(5 + i * 13 % 230, 14 + i % 5 * 2);
            NOXBody& body = i % 3 == 0   ? AddCircle(position, 0.5 + i % 2 * 0.4)
                            : i % 3 == 1 ? AddBox(position, 0.5 + i % 4 * 0.2, 0.5)
                                         : AddCapsule(position, 2, 1.2);
            if (i % 3 != 2) body.SetIsRotationalBody();
            if (i % 4 == 0) body.SetRestitution(FixedMath::Create(i % 5 + 5, 10));
            if (i % 7 == 0) body.SetMass(FixedMath::Create(4));
            if (i % 11 == 0) {
                body.AddCollider(std::make_unique<NOXCircleCollider>(
                    &body, FixedMath::Create(2), true, NOXLayer::PowerUpLayer, NOXLayer::PowerUpLayer, Vector2D(0, 1)));
            }
            Tumbling.push_back(&body);
        }
        World.CreateBucketContainers(0, FixedMath::Create(240));
    }

    void Throw(int frame) {
        for (int i = 0; i < std::ssize(Tumbling); ++i) {
            NOXBody& body = *Tumbling[i];
            if (body.GetPosition().Y < 0) body.SetPosition({i * 6 + 10, 20});  // it had fallen out of the track
            body.SetVelocity({(i + frame) % 41 - 20, i * frame % 17});
            body.ApplyForce({i * 10, 100});
            body.ApplyTorque(FixedMath::Create(i - 18));
        }
    }

    NOXBody& Lift = AddBox({60, 6}, 4, 0.5);
    std::vector<NOXBody*> Tumbling;
};

TEST(Physics, GivesTheSameBitsEverywhere) {
    TumblingScene scene;
    Hash hash;
    std::map<std::pair<ColliderKind, ColliderKind>, int> touches;
    std::set<const NOXBody*> moved, slept;
    int rayHits = 0;
    int polygonHits = 0;

    for (int frame = 1; frame <= Frames; ++frame) {
        if (frame % 400 == 1) scene.Throw(frame);  // in between, things come to rest
        scene.Lift.SetVelocity(Vector2D(0, frame / 100 % 2 * 4 - 2));
        scene.World.FixedUpdate(0, frame, false);
        const Fixed limit = FixedMath::Create(300);
        if (frame > Frames / 2)
            scene.World.ClampBodyPositions(-limit, limit, -limit, limit);  // wakes all, as in a race

        const NOXBody& caster = *scene.Tumbling[frame % scene.Tumbling.size()];
        const Vector2D start = caster.GetPosition();
        const Vector2D end = start + Vector2D(frame % 61 - 30, frame % 7 - 5);
        for (const RayCastQuery* hit : scene.World.RaycastAllBodies(start, end, -1, &caster)) {
            ++rayHits;
            hash.Add(hit->CollisionPoint);
            hash.Add(hit->Normal);
        }
        hash.Add(scene.World.RaycastAllBodiesFast(start, end, -1, &caster, true));
        const NOXPolygon polygon(FixedMath::Create(3), FixedMath::One);
        const int found = std::ssize(scene.World.PolygonCastAllBodies(end, Matrix2D(start.X), polygon, -1, &caster));
        polygonHits += found;
        hash.Add(found);

        scene.Collisions.clear();
        scene.World.PostFixedUpdate(0);
        for (const PhysicsScene::Collision& collision : scene.Collisions) {
            ++touches[std::minmax(collision.mine->Kind, collision.other->Kind)];
            for (Vector2D contact : collision.contacts) hash.Add(contact);
            hash.Add(collision.normal);
        }
        for (const NOXBody* body : scene.World.GetAllBodies()) {
            hash.Add(body->GetPosition());
            hash.Add(body->GetVelocity());
            hash.Add(body->GetRotation());
            hash.Add(body->GetAngularVelocity());
            if (body->IsSleeping()) slept.insert(body);
        }
        for (const NOXBody* body : scene.Tumbling) {
            if (body->GetVelocity().SqrMagnitude() > FixedMath::Create(100)) moved.insert(body);
        }
    }
    EXPECT_EQ(hash.Value, ExpectedHash);

    // The hash is worth something only when a lot has happened.
    EXPECT_EQ(touches.size(), 5u) << "pairs of kinds that touched";
    for (const auto& [kinds, count] : touches) EXPECT_GT(count, 10000);
    EXPECT_EQ(moved.size(), scene.Tumbling.size());
    EXPECT_GE(slept.size(), 10u);
    EXPECT_GT(rayHits, 1000);
    EXPECT_GT(polygonHits, 500);
}

}  // namespace

}  // namespace Vantrell::NOX
