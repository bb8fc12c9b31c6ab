// What animators and particles cost in a frame, without the graphics driver.
#include <benchmark/benchmark.h>

#include "foundation/format.h"
#include "platform/animation/animator.h"
#include "platform/drawing/camera.h"
#include "platform/frame/world.h"
#include "platform/particles/particle_system.h"
#include "support/memory_files.h"

namespace Vantrell {

namespace {

constexpr int boneCount = 25, parameterCount = 54, layerCount = 8, clipCount = 60;

// Worse than a runner's: every clip turns every bone, and every layer plays and is always fading.
std::string BusyController() {
    std::string text;
    for (int i = 0; i < parameterCount; ++i) text += Format("float P{0}\n", i);
    for (int clip = 0; clip < clipCount; ++clip) {
        text += Format("clip C{0} 1 loop\n", clip);
        for (int key = 0; key < 4; ++key) {
            text += Format("{0}%: B0 y {1} s 1\n", key * 25, key);
            for (int bone = 0; bone < boneCount; ++bone) text += Format("B{0} {1} 0 {2}\n", bone, key * 7, clip);
        }
    }
    for (int layer = 0; layer < layerCount; ++layer) {
        text += Format("layer L{0} weight .5 fade .5\n", layer);
        for (int state = 0; state < 6; ++state) {
            text += Format("state S{0}: C{1}\n-> S{2} at 50%\n", state, layer * 6 + state, (state + 1) % 6);
        }
    }
    return text;
}

void FourRunnersAnimate(benchmark::State& state) {
    MemoryFiles files;
    files.Files["animations/busy.anim"] = BusyController();
    World world;
    std::vector<Animator*> animators;
    for (int i = 0; i < 4; ++i) {
        std::vector bones{SceneObject::Create("Runner")};
        for (int bone = 0; bone < boneCount; ++bone)
            bones.push_back(SceneObject::Create(Format("B{0}", bone), bones[(bone + 1) / 2]));
        animators.push_back(bones[0]->AddComponent<Animator>());
        animators.back()->SetController(FindAsset<AnimationController>("Busy"));
    }
    for (auto _ : state) {
        for (Animator* animator : animators) {
            for (const int32_t hash : animator->GetParameterHashes()) animator->SetFloat(hash, 1);
        }
        world.RunFrame(TimeSpan::FromSeconds(1 / 30.0));
    }
}
BENCHMARK(FourRunnersAnimate)->Unit(benchmark::kMicrosecond);

void ThousandParticles(benchmark::State& state) {
    World world;
    SceneObject::Create("Camera")->AddComponent<Camera>()->GetTransform().SetPosition({0, 0, -10});
    auto* system = SceneObject::Create("Stars")->AddComponent<ParticleSystem>();
    system->Sprites = {FindAsset<Sprite>("Particles/Star")};
    system->Loops = true;
    system->Rate = float(system->MaxCount = 1000);
    system->Speed = {1, 4};
    for (auto _ : state) {
        world.RunFrame(TimeSpan::FromSeconds(1 / 30.0));
        world.Get<Drawing>().Rehearse();
    }
}
BENCHMARK(ThousandParticles)->Unit(benchmark::kMicrosecond);

}  // namespace

}  // namespace Vantrell
