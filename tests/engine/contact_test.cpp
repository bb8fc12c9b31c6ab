/*
 * Lets a ball meet the ground in one hand-made NOXManifold and checks the velocities and positions
 * that come out. Landing builds the two bodies and the contact, a test changes what it needs, and
 * Solve runs Initialize before ApplyImpulse. PositionalCorrection is called on its own, as it
 * moves positions and not speeds. The expected numbers follow from the ball's mass and inertia of
 * 1.
 */
#include "engine/physics/contact.h"

#include <gmock/gmock.h>

namespace Vantrell::NOX {

namespace {

using FixedMath::Create;

constexpr double Tolerance = 0.001;

// A ball of radius 0.5 at (0, 0.5) on ground that nothing moves.
struct Landing {
    Landing() {
        // Zero mass and inertia mean that no impulse moves or turns the ground.
        ground.SetMass(0);
        ground.SetInertia(0);
        ball.SetPosition({0.0, 0.5});
        contact.Normal = Vector2D::Up;
        contact.ContactCount = 1;
    }
    void Solve() {
        contact.Initialize();
        contact.ApplyImpulse();
    }

    NOXBody ground;
    NOXBody ball;
    // Points to the two bodies beside it, so a copy of a Landing would still act on the bodies of
    // the first one.
    NOXManifold contact{&ground, &ball, nullptr, nullptr};
};

void ExpectNear(Vector2D actual, double x, double y, const char* what) {
    EXPECT_NEAR(FixedMath::ToDouble(actual.X), x, Tolerance) << what;
    EXPECT_NEAR(FixedMath::ToDouble(actual.Y), y, Tolerance) << what;
}

TEST(Contact, GivesBackSpeedAndTakesSomeByFriction) {
    // The ball touches 0.5 below its centre, which makes the divisor for friction 1 + 0.25. To
    // stick, 0.2 / 1.25 is 0.16, which leaves 0.04. To slide, the friction is limited by the
    // normal impulse of 1 and takes only 0.1414.
    const struct {
        const char* what;
        double restitution, velocityX, velocityY, afterX, afterY;
    } cases[] = {
        {"bounces with half its speed", 0.5, 0, -4, 0, 2},
        {"rests when it is slow", 0.5, 0, -0.3, 0, 0},
        {"is let go when it leaves", 0.5, 3, 1, 3, 1},
        // Friction reckons with the inertia of a ball that cannot turn, too, so it never quite stops it.
        {"sticks", 0, 0.2, -1, 0.04, 0},
        {"slides", 0, 5, -1, 4.8586, 0},
    };
    for (const auto& c : cases) {
        Landing landing;
        landing.ground.SetRestitution(FixedMath::One);
        landing.ball.SetRestitution(Create(c.restitution));
        landing.ball.SetVelocity({c.velocityX, c.velocityY});
        landing.Solve();
        ExpectNear(landing.ball.GetVelocity(), c.afterX, c.afterY, c.what);
        EXPECT_EQ(landing.ground.GetVelocity(), Vector2D::Zero);
    }
}

TEST(Contact, SolvesBothPointsForTheSpeedFromBeforeTheFirstImpulse) {
    Landing landing;
    landing.contact.ContactCount = 2;
    landing.contact.Contacts = {Vector2D(-0.5, 0.0), Vector2D(0.5, 0.0)};
    landing.ball.SetVelocity({0, -4});
    landing.Solve();
    // Each point gives 4 / 1.25 / 2, or 1.6, and -4 + 3.2 is -0.8. If the second point saw the
    // speed after the first impulse, -2.4, the result would be -1.44.
    ExpectNear(landing.ball.GetVelocity(), 0, -0.8, "two halves of 4 / 1.25");
}

TEST(Contact, EndsAtTheFirstPointThatLeaves) {
    Landing landing;
    landing.contact.ContactCount = 2;
    landing.contact.Contacts = {Vector2D(-0.5, 0.0), Vector2D(0.5, 0.0)};
    landing.ball.SetVelocity({0, -1});
    // Turning adds 2 to the left point and takes 2 from the right one, so they move at 1 and -3.
    // The left point comes first and ends the work, and the falling one gets no impulse.
    landing.ball.SetAngularVelocity(Create(-4));  // the left point rises, the right one falls
    landing.Solve();
    EXPECT_EQ(landing.ball.GetVelocity(), Vector2D(0, -1));
}

TEST(Contact, StopsBodiesWhenNeitherCanBeMoved) {
    Landing landing;
    // A kinematic ball on ground without mass leaves no mass to divide by, so the velocities are
    // set to zero instead.
    landing.ball.Kinematic = true;
    landing.ball.SetVelocity({3, -4});
    landing.Solve();
    EXPECT_EQ(landing.ball.GetVelocity(), Vector2D::Zero);
}

TEST(Contact, LeavesBodiesAloneWhenASensorTouches) {
    Landing landing;
    landing.contact.IsSensorCollision = true;
    // Deep enough that PositionalCorrection would move the ball if this were no sensor.
    landing.contact.Penetration = FixedMath::One;
    landing.ball.SetVelocity({0, -4});
    landing.Solve();
    landing.contact.PositionalCorrection();
    EXPECT_EQ(landing.ball.GetVelocity(), Vector2D(0, -4));
    EXPECT_EQ(landing.ball.GetPosition(), Vector2D(0.0, 0.5));
}

TEST(Contact, PushesOverlappingBodiesApartByTheirMass) {
    // Both upper rows correct 0.04 in total and leave the rest of the depth. Equal masses share
    // it, 0.02 each, and against unmovable ground the ball takes it whole.
    const struct {
        const char* what;
        double depth, groundMass, groundY, ballY;
    } cases[] = {
        {"equal masses", 0.11, 1, -0.02, 0.52},
        {"ground that nothing moves", 0.11, 0, 0, 0.54},
        {"a depth that is let be", 0.01, 1, 0, 0.5},
    };
    for (const auto& c : cases) {
        Landing landing;
        landing.ground.SetMass(Create(c.groundMass));
        landing.contact.Penetration = Create(c.depth);
        landing.contact.PositionalCorrection();
        ExpectNear(landing.ground.GetPosition(), 0, c.groundY, c.what);
        ExpectNear(landing.ball.GetPosition(), 0, c.ballY, c.what);
    }
}

}  // namespace

}  // namespace Vantrell::NOX
