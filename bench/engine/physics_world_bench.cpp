// How long the physics of one race frame takes. bench/results/engine.md keeps the figures.
#include <benchmark/benchmark.h>

#include "engine/physics/collision_layers.h"
#include "engine/physics/physics_world.h"
#include "support/allocations.h"

namespace Vantrell::NOX {

namespace {

using FixedMath::Create;

// Runs a race's physics without a game around it and reports the time, contacts and allocations of
// a frame. RaceScene builds the ground, runners and powerups in one NOXInstance, and SimulateFrame
// keeps the runners moving through the three steps of a frame. The bodies report to an Owner that
// does nothing, so no game logic is in the figures. RaceFrame lets the scene settle before it sets
// the counters to zero and starts to measure.
class Owner : public INOXOwner {
public:
    explicit Owner(int type) : _type(type) {}
    int GetEntityType() const override { return _type; }
    int GetDestroyFrame(int) const override { return 0; }
    void OnCollision(int, NOXCollider&, NOXCollider&, std::span<const Vector2D, 2>, int, Vector2D) override {}

private:
    int _type;
};

// A hilly track of 400 segments, four runners on it, and ten balls and ten boxes of the size of powerups.
class RaceScene {
public:
    static constexpr int SegmentCount = 400;
    static constexpr int SegmentLength = 2;
    static constexpr Fixed RunSpeed = Create(20);

    RaceScene() {
        std::vector<Vector2D> points;  // from right to left, so that the ground is solid from above
        // Heights repeat after eight points: 0, 1, 2, 3, 4, 3, 2, 1. With points 2 apart, that is
        // a hill 4 high in every 16 units.
        for (int i = SegmentCount; i >= 0; --i) points.emplace_back(i * SegmentLength, i % 8 < 4 ? i % 4 : 4 - i % 4);
        NOXBody& ground = _world.CreateBody();
        ground.AttachTerrain(nullptr);
        ground.Static = ground.Kinematic = true;
        ground.SetMass(0);
        ground.SetInertia(0);
        ground.AddCollider(std::make_unique<NOXLineCollider>(&ground, false, NOXLayer::TerrainLayer,
                                                             NOXLayer::TerrainHitMask, points, false, Vector2D::Zero));
        _world.AddPendingBody(&ground);

        const std::vector<Vector2D> capsule =
            CreateSquashedCapsulePoints(Create(1.15), Create(0.7), 8, FixedMath::Half, {0.0, 0.575});
        for (int i = 0; i < 4; ++i) {
            NOXBody& runner = _world.CreateBody();
            runner.AddCollider(std::make_unique<NOXPolygonCollider>(&runner, false, NOXLayer::PlayerLayer,
                                                                    NOXLayer::PlayerHitMask, capsule));
            runner.AttachPlayer(&_runnerOwner);
            runner.SetMass(Create(4));
            runner.SetGravityScale(Create(5));
            runner.SetStaticFriction(0);
            runner.SetDynamicFriction(0);
            _runners.push_back(&runner);
            Place(runner, 10 + 2 * i);
        }
        for (int i = 0; i < 20; ++i) {
            NOXBody& powerup = _world.CreateBody();
            const int mask = NOXLayer::PowerupNoCloudsHitMask;
            // Even numbers become balls and odd ones boxes, ten of each.
            if (i % 2 == 0) {
                powerup.AddCollider(std::make_unique<NOXCircleCollider>(&powerup, FixedMath::Half, false,
                                                                        NOXLayer::PowerUpLayer, mask));
            } else {
                powerup.AddCollider(std::make_unique<NOXPolygonCollider>(&powerup, false, NOXLayer::PowerUpLayer, mask,
                                                                         FixedMath::Half, FixedMath::Half));
            }
            powerup.SetIsRotationalBody();
            powerup.AttachPowerup(&_powerupOwner, 0);
            // Spread from 30 to 695, so the runners meet them along most of the track's 800 units.
            Place(powerup, 30 + 35 * i);
        }
        // Reaches 100 units past both ends of the track, from -100 to 900.
        _world.CreateBucketContainers(Create(-100), Create(SegmentCount * SegmentLength + 100));
    }

    void SimulateFrame() {
        for (NOXBody* runner : _runners) {
            // Past 790 a runner starts over near the beginning, above the ground. So the track
            // never runs out, however many frames the benchmark asks for.
            if (runner->GetPosition().X > Create(SegmentCount * SegmentLength - 10)) runner->SetPosition({10, 8});
            // Only the speed along the track is set anew. The vertical one is kept, so gravity and
            // the hills still act on the runner.
            runner->SetVelocity(RunSpeed, runner->GetVelocity().Y);
        }
        _world.FixedUpdate(0, ++_frame, false);
        _world.ClampBodyPositions(Create(-2047), Create(2047), Create(-2047), Create(2047));
        _world.PostFixedUpdate(0);
        contacts += _world.GetActiveContacts().size();
    }

    int64_t contacts = 0;

private:
    void Place(NOXBody& body, int x) {
        // Twice the height of the highest hill, so a body starts clear of the ground and falls
        // onto it.
        body.SetPosition({x, 8});
        _world.AddPendingBody(&body);
    }

    // Both owners stand before the world, so they outlive the bodies that hold pointers to them.
    Owner _runnerOwner{NOXBody::PlayerType};
    Owner _powerupOwner{NOXBody::FirstPowerupType};
    NOXInstance _world;
    std::vector<NOXBody*> _runners;
    int _frame = 0;
};

void RaceFrame(benchmark::State& state) {
    RaceScene scene;
    // Gives the bodies time to land and spread out before anything is counted.
    for (int i = 0; i < 300; ++i) scene.SimulateFrame();

    scene.contacts = allocations = 0;
    for (auto _ : state) scene.SimulateFrame();
    // A total and not an average, so that even one allocation in a long run shows.
    state.counters["allocations"] = static_cast<double>(allocations);
    state.counters["contacts"] =
        benchmark::Counter(static_cast<double>(scene.contacts), benchmark::Counter::kAvgIterations);
}
BENCHMARK(RaceFrame)->Unit(benchmark::kMicrosecond);

}  // namespace

}  // namespace Vantrell::NOX
