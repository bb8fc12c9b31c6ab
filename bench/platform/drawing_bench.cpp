// What a crowded screen costs: 2,000 objects, half of them labels with outline and shadow, in ten clipped lists.
// Pictures are rehearsed, so the figures hold all of our own work and none of the graphics driver's.
#include <benchmark/benchmark.h>

#include "platform/canvas/canvas.h"
#include "platform/canvas/clip.h"
#include "platform/canvas/shape.h"
#include "platform/drawing/drawing.h"
#include "platform/frame/world.h"
#include "platform/text/text.h"
#include "platform/window/window.h"

namespace Vantrell {

namespace {

// Measures frames of a full canvas without a graphics driver, and at the end one real picture with
// it. CrowdedScreen builds ten lists of fifty rows, each row a shape, an icon and two labels, and
// its RunFrame advances the world and rehearses the drawing. CrowdedFrame makes one small change
// before each frame, so its variants show what that change costs next to NothingChanges. The first
// frame belongs to the constructor, so only FirstCrowdedFrame counts it.
class CrowdedScreen {
public:
    CrowdedScreen() {
        SceneObject* root = SceneObject::Create("Screen");
        root->AddComponent<Canvas>();
        for (int list = 0; list < 10; ++list) {
            SceneObject* window = Add<Clip>(root, {190.0f * list - 855, 0}, {180, 1000})->GetObject();
            // The rows hang on the touch area and not on the clip, so moving this object scrolls
            // them while the clipped window stays in place.
            Lists.push_back(Add<TouchArea>(window, {}, {180, 1000})->GetObject());
            for (int row = 0; row < 50; ++row) AddRow(Lists.back(), row, list * 50 + row);
        }
        // Done here, so that the loop in CrowdedFrame starts with a screen that has been laid out
        // once.
        RunFrame();
    }

    int RunFrame() {
        _world.RunFrame();
        return _world.Get<Drawing>().Rehearse();
    }

    std::vector<SceneObject*> Lists;
    // Two for each row, in the order of the rows: even places hold the names and odd ones the
    // numbers.
    std::vector<Text*> Labels;

private:
    template <class T>
    static T* Add(SceneObject* parent, Vector2 position, Vector2 size) {
        SceneObject* object = SceneObject::Create("Part", parent);
        object->GetTransform().SetLayout({.AnchoredPosition = position, .SizeDelta = size});
        return object->AddComponent<T>();
    }

    void AddRow(SceneObject* list, int row, int number) {
        // Rows go from 490 down to -490, 20 apart and 18 high, which just fills the list's height
        // of 1,000.
        Shape* back = Add<Shape>(list, {0, 490 - 20.0f * row}, {176, 18});
        back->SetRadius(6);
        back->SetFill({Color::White, Color::Black});
        Add<Image>(back->GetObject(), {-78, 0}, {16, 16})->SetSprite(FindAsset<Sprite>("Icons/Coin"));
        for (const std::string& text : {"Runner " + std::to_string(number), std::to_string(number * 37)}) {
            // The size is read before the new label is added: an even count puts a name at -20, an
            // odd one a number at 60.
            Labels.push_back(Add<Text>(back->GetObject(), {Labels.size() % 2 ? 60.0f : -20.0f, 0}, {90, 18}));
            Labels.back()->SetStyle({"Label"});
            Labels.back()->SetSize(14);
            Labels.back()->SetText(text);
        }
    }

    World _world;
};

void CrowdedFrame(benchmark::State& state, void (*change)(CrowdedScreen& screen, int frame)) {
    CrowdedScreen screen;
    int frame = 0, drawCalls = 0;
    for (auto _ : state) {
        change(screen, ++frame);
        // Overwritten in each pass, so the counter shows the draw calls of the last frame and not
        // their sum.
        drawCalls = screen.RunFrame();
    }
    state.counters["draw calls"] = drawCalls;
}
BENCHMARK_CAPTURE(CrowdedFrame, NothingChanges, [](CrowdedScreen&, int) {})->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(CrowdedFrame, ALabelCounts, [](CrowdedScreen& screen, int frame) {
    // The count goes up with the frames, so the label never gets the text it already has.
    screen.Labels[0]->SetText(std::to_string(frame));
})->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(CrowdedFrame, AListScrolls, [](CrowdedScreen& screen, int frame) {
    // Moves by one unit per frame and jumps back to 0 after 99.
    screen.Lists[0]->GetTransform().SetAnchoredPosition({0, float(frame % 100)});
})->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(CrowdedFrame, AnObjectBlinks, [](CrowdedScreen& screen, int frame) {
    // Shown in odd frames and hidden in even ones.
    screen.Labels[0]->GetObject()->SetActive(frame % 2);
})->Unit(benchmark::kMicrosecond);

void FirstCrowdedFrame(benchmark::State& state) {
    // The temporary is torn down at once, so the time holds the building, the first frame and the
    // clearing away.
    for (auto _ : state) CrowdedScreen();
}
BENCHMARK(FirstCrowdedFrame)->Unit(benchmark::kMillisecond);

// From nothing to finished pixels, with the driver: window, shaders, fonts, sprites.
void FirstPicture(benchmark::State& state) {
    for (auto _ : state) {
        Window window({.title = "Bench", .width = 1280, .height = 720, .isHidden = true});
        World world;
        world.Scenes.Load("Looks", LoadMode::Single);
        world.Screen = {.Width = window.GetWidth(), .Height = window.GetHeight(), .HasPicture = true};
        world.RunFrame();
        // Reading the pixels back makes the driver finish them, so its work falls within the
        // measured time.
        benchmark::DoNotOptimize(window.ReadPicture());
    }
}
// Only the first pass in a process starts from nothing, hence one iteration. Real time also counts
// the waiting for the driver, which this thread's processor time would miss.
BENCHMARK(FirstPicture)->Iterations(1)->UseRealTime()->Unit(benchmark::kMillisecond);

}  // namespace

}  // namespace Vantrell
