// What animals cost, the graphics driver included. LP_NUM_THREADS=0 keeps a driver without a card on one core.
#include <benchmark/benchmark.h>

#include "avatars/catalogue/animal_mapper.h"
#include "avatars/presenter/ui_animal.h"
#include "avatars/render/mesh_to_texture.h"
#include "platform/canvas/canvas.h"
#include "platform/drawing/camera.h"
#include "platform/frame/world.h"
#include "platform/window/window.h"
#include "support/fresh_model.h"

namespace Vantrell::Game {

namespace {

// Times drawn frames with dressed animals on a track, one animal in the menu, a change of hat
// without drawing, and the bare meshing of blueprints. Studio sets up the hidden window, the
// model, the shipped files and the world, which the benchmarks then reach through
// Current<World>(). The drawing benchmarks build their scene first, then call WarmUp, which makes
// the probe that Studio::RunFrame reads, and only then enter the timed loop.
Qelm::AnimalState FullyDressed(int animalId, int hatId = 3003) {
    Qelm::AnimalState state;
    state.id = animalId;
    state.outfit = {0, hatId, 4000, 5003, 6001};
    return state;
}

class Studio {
public:
    Studio() { _world.Screen = {.Width = 1280, .Height = 720, .HasPicture = true}; }

    // Reading a texel waits for the driver.
    void RunFrame() {
        _world.RunFrame(TimeSpan::FromSeconds(1 / 30.0));
        _probe->ReadPicture();
    }
    // Has to come before the first RunFrame, as the probe is null until then. The five frames stay
    // outside the timed loop, so what is done once for a new scene isn't counted.
    void WarmUp() {
        _probe = std::make_unique<RenderTarget>(1, 1);
        for (int frame = 0; frame < 5; ++frame) RunFrame();
    }

    static UIAnimal& AddMenuAnimal(float side) {
        SceneObject* screen = SceneObject::Create("Screen");
        screen->AddComponent<Canvas>();
        SceneObject* widget = FindTemplate("Avatars/Animal")->Clone(screen);
        widget->GetTransform().SetSize({side, side});
        return *widget->GetComponent<UIAnimal>();
    }

private:
    // Members go in reverse order, so the probe and the world are gone before the window closes.
    Window _window{{.title = "Animals", .width = 1280, .height = 720, .isHidden = true}};
    FreshModel _model;
    Use<DataFiles> _shippedFiles{DataFiles::Default()};
    World _world;
    std::unique_ptr<RenderTarget> _probe;
};

void Turn(SceneObject& animal, float degrees) {
    animal.GetTransform().SetLocalRotation(Quaternion::FromEuler({0, degrees, 0}));
}

// Each is some 110 pixels tall. With none it is the cost of the frame around them.
void Racers(benchmark::State& state) {
    Studio studio;
    Camera* camera = SceneObject::Create("Camera")->AddComponent<Camera>();
    camera->GetObject()->Tag = "MainCamera";
    camera->OrthographicSize = 9.5f;
    // The middle of four racers, which stand at 0, 6, 12 and 18.
    camera->GetTransform().SetPosition({9, 0, -20});
    std::vector<SceneObject*> animals;
    for (int i = 0; i < state.range(0); ++i) {
        SceneObject* racer = SceneObject::Create("Racer");
        racer->GetTransform().SetPosition({6.0f * float(i), 0, 0});
        animals.push_back(AnimalBuilder(FullyDressed(1000 + i)).Build());
        animals.back()->SetParent(racer, KeepPlace::InParent);
        FindTemplate("Avatars/RacerPicture")->Clone(racer)->GetComponent<MeshToTexture>()->SetRoot(*animals.back());
    }
    studio.WarmUp();
    for (int frame = 0; auto _ : state) {
        // The count goes up per animal, not per frame. Four animals get 106, 107, 108, 109 and
        // then 110, 111, 105, 106 degrees, so none keeps its angle from one frame to the next.
        for (SceneObject* animal : animals) Turn(*animal, float(105 + ++frame % 7));
        Current<World>().Get<Drawing>().PaintAnew();  // as the moving track has it
        studio.RunFrame();
    }
}
BENCHMARK(Racers)->Arg(0)->Arg(4)->Unit(benchmark::kMillisecond);

void MenuAnimal(benchmark::State& state) {
    Studio studio;
    UIAnimal& animal = Studio::AddMenuAnimal(600);
    animal.Show(FullyDressed(1000));
    studio.WarmUp();
    for (int frame = 0; auto _ : state) {
        Turn(*animal.GetAvatarRenderHelper().GetAvatar(), float(155 + ++frame % 7));
        studio.RunFrame();
    }
}
BENCHMARK(MenuAnimal)->Unit(benchmark::kMillisecond);

void ChangingAHat(benchmark::State& state) {
    const Studio studio;
    UIAnimal& animal = Studio::AddMenuAnimal(600);
    for (int change = 0; auto _ : state) {
        // Odd changes put the hat on and even ones take it off, so Show gets another outfit than
        // the last time.
        animal.Show(FullyDressed(1000, ++change % 2 ? 3003 : 0));
        Current<World>().Screen.HasPicture = false;
        // The world's own RunFrame, as the probe of Studio::RunFrame doesn't exist without WarmUp.
        Current<World>().RunFrame();
    }
}
BENCHMARK(ChangingAHat)->Unit(benchmark::kMillisecond);

// What the threads in the background do once for each animal; all twelve in turn.
void Meshing(benchmark::State& state) {
    const Studio studio;
    size_t triangles = 0;
    for (int turn = 0; auto _ : state) {
        // Takes the ids 1000 to 1011. The twelve iterations set below mesh each of them once, so
        // the average is over the whole set.
        for (const Shell& shell : AnimalMapper::GetAnimalObject(1000 + turn++ % 12)->Template->GetBlueprint().Shells) {
            triangles += MeshShell(shell, MeshDetail(state.range(0))).Indices.size() / 3;
        }
    }
    // The sum is divided by the iterations, which gives the triangles of an average animal.
    state.counters["triangles"] = {double(triangles), benchmark::Counter::kAvgIterations};
}
BENCHMARK(Meshing)->ArgName("fine")->Arg(0)->Arg(1)->Iterations(12)->Unit(benchmark::kMillisecond);

}  // namespace

}  // namespace Vantrell::Game
