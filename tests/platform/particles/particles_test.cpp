/*
 * Runs particle systems frame by frame and checks their counts, places, lifetimes, collisions and
 * meshes. Make turns snippets of JSON into a template and clones it, so the systems are set up by
 * the same fields that authored files use. Run then advances the stage, after which the tests read
 * the particles directly. Expected numbers follow from the fields given and from the defaults,
 * such as an emission cycle of one second.
 */
#include <gtest/gtest.h>

#include "platform/drawing/camera.h"
#include "platform/particles/particle_image.h"
#include "platform/particles/particle_system.h"
#include "support/screens/test_stage.h"

namespace Vantrell {
namespace {

class Particles : public testing::Test {
protected:
    // Each call writes a template under a fresh name, so earlier ones are never overwritten. The
    // text in beside goes before the components and must bring its own trailing comma. The
    // returned Ref turns false once the system is destroyed.
    Ref<ParticleSystem> Make(const std::string& fields, const std::string& beside = "", SceneObject* parent = nullptr) {
        const std::string name = "test/" + std::to_string(++_count);
        stage.Files["templates/" + name + ".json"] =
            "{" + beside + R"("components": [{"component": "ParticleSystem", "_sprites": ["Particles/Dot"], )" +
            fields + "}]}";
        return FindTemplate(name)->Clone(parent)->GetComponent<ParticleSystem>();
    }
    void Run(double seconds) { stage.RunFrames(int(std::lround(seconds * TestStage::FramesPerSecond))); }

    TestStage stage;

private:
    int _count = 0;
};

TEST_F(Particles, ComeAsTheEmitterSays) {
    // Two bursts per cycle make 6 after 2.5 seconds, at 0, 1 and 2. Without looping, a rate of 10
    // stops at 10 particles, yet the system counts as playing while they live. The prewarmed one
    // has 10 * 2.025, rounded down to 20, before a single frame has run.
    const struct {
        const char* fields;
        double seconds;
        int count;
        bool isPlaying;
    } cases[] = {
        {R"("_burst": 7)", 0.1, 7, true},
        {R"("_burst": 7)", 1.2, 0, false},
        {R"("_burst": 7, "_delay": 0.5)", 0.4, 0, true},
        {R"("_burst": 7, "_playsOnAwake": false)", 0.1, 0, false},
        {R"("_burst": 2, "_loops": true, "_life": 9)", 2.5, 6, true},
        {R"("_rate": 10, "_life": 9)", 3, 10, true},
        {R"("_rate": 10, "_life": 9, "_maxCount": 4)", 3, 4, true},
        {R"("_rate": 10, "_isEmitting": false)", 0.5, 0, true},
        {R"("_rate": 10, "_life": 2.025, "_loops": true, "_isPrewarmed": true)", 0, 20, true},
    };
    for (const auto& [fields, seconds, count, isPlaying] : cases) {
        const auto system = Make(fields);
        Run(seconds);
        EXPECT_EQ(system->GetParticleCount(), count) << fields;
        EXPECT_EQ(system->IsPlaying(), isPlaying) << fields;
    }
}

TEST_F(Particles, LiveOnAfterAStopAndTakeTheirObjectWithThem) {
    const auto system = Make(R"("_rate": 30, "_loops": true, "_whenDone": "Destroy")");
    const auto below = Make(R"("_rate": 30, "_loops": true, "_life": 2)", "", system->GetObject());
    Run(0.5);
    // Stop reaches the systems below as well. It ends emission but leaves living particles alone.
    system->Stop();
    EXPECT_FALSE(below->IsPlaying());
    Run(1.5);
    EXPECT_EQ(system->GetParticleCount(), 0);
    EXPECT_TRUE(system->IsAlive());
    // Gives one particle of the child more time, so that it alone is left after another 1.5
    // seconds and keeps the parent's object from being destroyed. Clear then empties the child
    // too, and "_whenDone" takes effect.
    below->GetParticles().back().RemainingLife = 2;
    Run(1.5);
    EXPECT_EQ(below->GetParticleCount(), 1);
    system->Clear();
    Run(0.1);
    EXPECT_FALSE(system);
}

TEST_F(Particles, RepeatWithTheirSeed) {
    const auto system = Make(R"("_burst": 3, "_speed": [1, 9], "_seed": 5, "_area": [2, 2])");
    Run(0.5);
    const Vector3 first = system->GetParticles()[2].Position;
    // Shows that the particles differ among themselves; otherwise the comparison after the restart
    // would prove little.
    EXPECT_NE(system->GetParticles()[1].Position, first);
    // Switching the object off and on starts the system afresh from its seed.
    system->GetObject()->SetActive(false);
    system->GetObject()->SetActive(true);
    Run(0.5);
    EXPECT_LT((system->GetParticles()[2].Position - first).Length(), 1e-4);
}

TEST_F(Particles, InTheWorldStayBehindAndGrowWithTheScale) {
    const auto system =
        Make(R"("_isInWorld": true, "_rateOverDistance": 0.5, "_life": 9, "_gravity": 1, "_loops": true)",
             R"("place": {"scale": [2, 2, 2]},)");
    Run(0.1);
    // Moving 8 units at 0.5 particles per unit emits 4, spread along the way, the first at x = 2.
    // In one second gravity pulls it down by 0.5, which the scale of 2 makes 1.
    system->GetTransform().SetPosition({8, 0});
    stage.RunFrames(1);
    Run(1);
    ASSERT_EQ(system->GetParticleCount(), 4);
    EXPECT_LT((system->GetParticles()[0].Position - Vector3(2, -1)).Length(), 1e-3);
    // The given position is taken as a world position and the turn as it is, but the size is
    // multiplied by the scale: 3 becomes 6.
    system->Emit(1, {.Position = Vector3(1, 2, 3), .Turn = 40, .Size = 3});
    const Particle& last = system->GetParticles().back();
    EXPECT_EQ(last.Position, Vector3(1, 2, 3));
    EXPECT_EQ(Vector2(last.Turn, last.Size), Vector2(40, 6));
}

TEST_F(Particles, BounceOffTheGroundAndSetOffOthers) {
    SceneObject* ground = SceneObject::Create("Ground");
    ground->Layer = TerrainLayer;
    // The box starts at y = -5 and is 3 high, so its top is at -2. The drop has a radius of 0.1
    // and comes to rest at -1.9, where the smoke appears when it dies, whereas the splash appears
    // at the point of contact. With no bounce, just one collision is told.
    ground->AddComponent<SceneCollider>()->SetBox({{-9, -5}, {18, 3}});
    const auto splash = Make(R"("_life": 9)"), smoke = Make(R"("_life": 9)");
    const auto drop = Make(R"("_burst": 1, "_life": 4, "_gravity": 10, "_size": 0.2, "_collision": {"bounce": 0})");
    drop->SubEmitters = {{splash, ParticleMoment::Collision, 3}, {smoke, ParticleMoment::Death}};
    std::vector<Vector3> normals;
    drop->OnCollision.Add([&](const SceneHit& hit) { normals.push_back(hit.Normal); });
    Run(5);
    EXPECT_EQ(normals, std::vector{Vector3(0, 1)});
    ASSERT_EQ(splash->GetParticleCount(), 3);
    EXPECT_NEAR(splash->GetParticles()[0].Position.Y, -2, 1e-3);
    ASSERT_EQ(smoke->GetParticleCount(), 1);
    EXPECT_NEAR(smoke->GetParticles()[0].Position.Y, -1.9, 0.05);
}

TEST_F(Particles, ShareADrawCallInTheWorldAndInACanvas) {
    SceneObject* camera = SceneObject::Create("Camera");
    camera->GetTransform().SetPosition({0, 0, -10});
    camera->AddComponent<Camera>();
    SceneObject* canvas = SceneObject::Create("Canvas");
    canvas->AddComponent<Canvas>();
    for (int i = 0; i < 2; ++i) Make(R"("_burst": 50)");
    const auto coins =
        Make(R"("_burst": 5, "_size": 40)", R"("rectangle": {}, "look": {"component": "ParticleImage"},)", canvas);
    Run(0.1);
    // The two systems in the world share one call, and the canvas needs the other.
    EXPECT_EQ(stage.World.Get<Drawing>().Rehearse(), 2);

    coins->GetParticles()[0].Position = {100, 0};
    stage.RunFrames(1);
    const Mesh& mesh = coins->GetComponent<ParticleImage>()->GetMesh(1);
    // Four vertices for each of the 5 particles. The first corner lies half the size of 40 away
    // from the centre: (100 - 20, 0 - 20).
    ASSERT_EQ(mesh.Vertices.size(), 20);
    EXPECT_EQ(mesh.Vertices[0].Position, Vector3(80, -20));
    Run(1.1);
    EXPECT_TRUE(coins->GetComponent<ParticleImage>()->GetMesh(1).Vertices.empty());
}

}  // namespace
}  // namespace Vantrell
