/*
 * Drives single NOXBody objects through forces, impulses, sleep, attachment and colliders, without
 * a world around them. A test sets up the body, calls the step under test directly and compares
 * the fixed-point result, often to the last raw unit. Order matters in many of them: setting a
 * velocity wakes a body, and adding a collider can fix a box or an inertia for later. Owner plays
 * the game object that a body asks for its life span and tells of collisions.
 */
#include "engine/physics/body.h"

#include <gmock/gmock.h>

#include "engine/physics/collision_layers.h"

namespace Vantrell::NOX {

namespace {

using testing::ElementsAre;

using FixedMath::One;
// About 0.015, as One is 65536 raw.
constexpr Fixed HalfStep = 983_raw;

class Owner final : public INOXOwner {
public:
    explicit Owner(int type, int destroyFrame = 0) : _type(type), _destroyFrame(destroyFrame) {}
    int GetEntityType() const override { return _type; }
    int GetDestroyFrame(int) const override { return _destroyFrame; }
    void OnCollision(int, NOXCollider&, NOXCollider&, std::span<const Vector2D, 2>, int, Vector2D) override {
        ++Collisions;
        // Changes the list of listeners while the body is still calling them.
        if (Body) Body->AddCollisionListener(this);
    }

    int Collisions = 0;
    NOXBody* Body = nullptr;  // joined once more at each collision

private:
    int _type;
    int _destroyFrame;
};

// The body takes over the collider, and the reference stays usable even after RemoveCollider.
NOXPolygonCollider& AddBox(NOXBody& body, Fixed halfWidth, Fixed halfHeight) {
    return body.AddCollider(
        std::make_unique<NOXPolygonCollider>(&body, false, NOXLayer::PowerUpLayer, 0, halfWidth, halfHeight));
}

NOXCircleCollider& AddCircle(NOXBody& body, Fixed radius, Vector2D offset = {}) {
    return body.AddCollider(
        std::make_unique<NOXCircleCollider>(&body, radius, false, NOXLayer::PowerUpLayer, 0, offset));
}

TEST(NOXBody, CountsTheMassOfAForceTwiceAndKeepsTheLastForceOnly) {
    NOXBody body;
    body.SetMass(One * 2);
    // Without this, gravity would mix into the Y values below.
    body.SetGravityScale(0);
    body.ApplyForce({100, 100});
    body.ApplyForce({4, 0});
    body.IntegrateForces(HalfStep);
    // 4 divided twice by the mass of 2 is 1, which gives 983 raw for the step, and the method adds
    // half of that, 491. The earlier force of 100 is gone.
    EXPECT_EQ(body.GetVelocity(), Vector2D(491_raw, 0));

    body.IntegrateVelocities(HalfStep);
    // The position moves first, with the old speed: 491 * 983 / 65536 is 7. Then the force adds
    // another 491 to the velocity.
    EXPECT_EQ(body.GetPosition(), Vector2D(7_raw, 0));
    EXPECT_EQ(body.GetVelocity(), Vector2D(982_raw, 0));

    body.ClearForces();
    body.IntegrateForces(HalfStep);
    EXPECT_EQ(body.GetVelocity(), Vector2D(982_raw, 0));
}

TEST(NOXBody, MovesAsItsKindAllows) {
    // A static or sleeping body stays in place but still gains velocity from an impulse. A
    // kinematic one moves and falls but ignores it.
    const struct {
        const char* what;
        void (*setUp)(NOXBody&);
        bool falls, moves, takesImpulses;
    } cases[] = {
        {"free", [](NOXBody&) {}, true, true, true},
        {"without mass", [](NOXBody& body) { body.SetMass(0); }, false, true, false},
        {"kinematic", [](NOXBody& body) { body.Kinematic = true; }, true, true, false},
        {"static", [](NOXBody& body) { body.Static = true; }, false, false, true},
        {"asleep", [](NOXBody& body) { body.SetSleeping(true); }, false, false, true},
    };
    for (const auto& c : cases) {
        NOXBody body;
        body.SetVelocity({100, 0});
        // Comes after SetVelocity, which would wake the sleeping body again.
        c.setUp(body);
        body.IntegrateVelocities(HalfStep);
        EXPECT_EQ(body.GetPosition().X > 0, c.moves) << c.what;
        EXPECT_EQ(body.GetVelocity().Y < 0, c.falls) << c.what;
        body.ApplyImpulse({1, 0}, {});
        EXPECT_EQ(body.GetVelocity().X > One * 100, c.takesImpulses) << c.what;
    }
}

TEST(NOXBody, NeverTurnsFasterThanItsLimit) {
    NOXBody body;
    body.SetIsRotationalBody();
    body.SetAngularVelocity(-One * 7);
    EXPECT_EQ(body.GetAngularVelocity(), -One * 5);
    // Pushing up at a point to the right turns the body the positive way, far enough to pass the
    // limit from -5 to 5.
    body.ApplyImpulse({0, 1000}, {1, 0});
    EXPECT_EQ(body.GetAngularVelocity(), One * 5);
    body.ApplyTorque(-One * 100000);
    body.IntegrateForces(HalfStep);
    EXPECT_EQ(body.GetAngularVelocity(), -One * 5);
}

TEST(NOXBody, FallsAsleepInIts90thStillFrame) {
    NOXBody body;
    const auto framesUntilAsleep = [&] {
        int frames = 0;
        do {
            body.FallAsleepIfStandingStill();
            ++frames;
        } while (!body.IsSleeping() && frames < 1000);
        return frames;
    };
    EXPECT_EQ(framesUntilAsleep(), 90);
    body.SetVelocity({0, 0});  // leaves the count of still frames
    EXPECT_FALSE(body.IsSleeping());
    // The count still stood at 90, so one more still frame is enough. WakeUp, in contrast, starts
    // it from 0.
    EXPECT_EQ(framesUntilAsleep(), 1);
    body.WakeUp();
    EXPECT_EQ(framesUntilAsleep(), 90);

    // The limit for standing still lies between squared speeds of 6900 and 7100 raw. The faster
    // frame also sets the count back, or the next result would be 1.
    body.SetVelocity({FixedMath::Sqrt(7100_raw), 0});
    body.FallAsleepIfStandingStill();
    body.SetVelocity({FixedMath::Sqrt(6900_raw), 0});
    EXPECT_EQ(framesUntilAsleep(), 90);
    body.Kinematic = true;
    EXPECT_EQ(framesUntilAsleep(), 1000);
}

TEST(NOXBody, TakesPartFromTheFrameAfterItsCreationToTheDeathOfItsOwner) {
    // A destroy frame of 0 does not end the life of the owner.
    Owner living(7001);
    Owner dying(7001, 50 + 30);
    const struct {
        Owner& owner;
        int frame;
        bool enabled;
    } cases[] = {{living, 10, false}, {living, 11, true}, {dying, 50, true}, {dying, 51, false}};
    for (const auto& c : cases) {
        NOXBody body;
        body.AttachPowerup(&c.owner, 10);
        EXPECT_EQ(body.IsEnabled(0, c.frame), c.enabled) << c.frame;
        EXPECT_TRUE(body.IsMoving());
    }
    EXPECT_TRUE(NOXBody().IsEnabled(0, 0));
}

TEST(NOXBody, HasABoxAroundAllColliders) {
    NOXBody body;
    AddCircle(body, One, {2, 0});
    auto& box = AddBox(body, One * 2, One);
    body.SetPositionNoWakeUp({10, 10});
    // The box covers X from 8 to 12 and the circle X from 11 to 13.
    EXPECT_EQ(body.GetBoundingBox(), BoundingBox2D(Vector2D(8, 9), Vector2D(13, 11)));

    // Turned by a quarter, the box stands upright. Only bodies that turn by themselves notice.
    body.SetRotation(FixedMath::PiOverTwo);
    EXPECT_EQ(body.GetBoundingBox().yMax, One * 11);
    body.SetIsRotationalBody();
    EXPECT_EQ(body.GetBoundingBox().yMax, 786412_raw);  // nearly 12

    body.RemoveCollider(box);
    EXPECT_EQ(box.Polygon.VertexCount, 4) << "contacts may still name a removed collider";
    // The circle's offset of (2, 0) did not turn with the body.
    EXPECT_EQ(body.GetBoundingBox(), BoundingBox2D(Vector2D(11, 9), Vector2D(13, 11)));
}

TEST(NOXBody, KeepsItsBoxInTheWorldWhenStatic) {
    NOXBody body;
    body.Static = true;
    body.SetPosition({5, 5});
    // The box is fixed here, at position (5, 5), so the order of these calls decides the result.
    AddBox(body, One, One);
    body.SetPosition({50, 50});
    EXPECT_EQ(body.GetBoundingBox(), BoundingBox2D(Vector2D(4, 4), Vector2D(6, 6)));
}

TEST(NOXBody, TakesTheInertiaOfItsFirstRoundOrCorneredCollider) {
    NOXBody body;
    body.SetInertia(One * 7);
    body.SetIsRotationalBody();
    // Without a collider to reckon from, the inertia that was set remains.
    EXPECT_EQ(body.GetInertia(), One * 7);

    AddCircle(body, One * 3);
    auto& polygon = AddBox(body, One, One).Polygon;
    polygon.Set(std::array<Vector2D, 3>{{{0, 0}, {3, 0}, {0, 3}}});
    const Vector2D corner = polygon.Vertices[0];
    // Setting the mass works out the inertia anew from the circle, which was added first: 2 * 3 *
    // 3 is 18. The inverse is 65536 / 18, cut to 3640 raw.
    body.SetMass(One * 2);
    EXPECT_EQ(body.GetInertia(), One * 18);
    EXPECT_EQ(body.GetInverseInertia(), 3640_raw);
    EXPECT_EQ(polygon.Vertices[0], corner);

    body.RemoveCollider(*body.GetColliders()[0]);
    // With the circle gone the triangle counts, and reckoning its inertia shifts its corners so
    // that the centre of mass, (1, 1) before, lies at the origin.
    body.SetIsRotationalBody();
    EXPECT_NE(polygon.Vertices[0], corner) << "a polygon is centred on its mass";
}

TEST(NOXBody, TellsOfACollisionOnlyThoseWhoListenedBefore) {
    NOXBody body;
    Owner owner(1);
    owner.Body = &body;
    body.AttachPlayer(&owner);
    auto& circle = AddCircle(body, One);
    const std::array<Vector2D, 2> contacts;
    body.Collision(0, circle, circle, contacts, 1, Vector2D::Up);
    EXPECT_EQ(owner.Collisions, 1);
    body.Collision(0, circle, circle, contacts, 1, Vector2D::Up);
    // The owner was listed once in the first call and twice in the second, so 1 + 2. If the call
    // also reached listeners that join during it, it would not end.
    EXPECT_EQ(owner.Collisions, 3);
}

}  // namespace

}  // namespace Vantrell::NOX
