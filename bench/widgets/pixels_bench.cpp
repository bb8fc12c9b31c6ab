// What the pixels of a menu cost, in processor time of all threads: without a graphics card that is mostly the driver.
#include <benchmark/benchmark.h>

#include "platform/canvas/image.h"
#include "platform/drawing/drawing.h"
#include "platform/frame/world.h"
#include "platform/window/window.h"

namespace Vantrell {

namespace {

enum class Moving { Nothing, Clouds, AFigure, Everything };

// The gallery, in a window of so many lines.
void MenuFrame(benchmark::State& state, Moving moving) {
    const int height = static_cast<int>(state.range(0));
    Window window({.title = "Bench", .width = height * 16 / 9, .height = height, .isHidden = true});
    World world;
    world.Screen = {.Width = window.GetWidth(), .Height = window.GetHeight()};
    world.Scenes.Load("Gallery", LoadMode::Single);
    const TimeSpan step = TimeSpan::FromSeconds(1 / 30.0);
    for (int i = 0; i < 60; ++i) world.RunFrame(step);

    // As large as the animal of the main menu.
    SceneObject* figure = SceneObject::Create("Figure", FindObject("Gallery"));
    figure->GetTransform().SetLayout({.SizeDelta = {800, 800}});
    if (moving == Moving::AFigure) figure->AddComponent<Image>()->SetSprite(FindAsset<Sprite>("Icons/Fox"));
    const auto runFrame = [&] {
        const float shift = float(world.Time.FrameCount % 2);
        figure->GetTransform().SetAnchoredPosition({shift, 0});
        if (moving == Moving::Everything) world.Get<Drawing>().PaintAnew();
        world.RunFrame(moving == Moving::Nothing ? TimeSpan() : step);
        if (world.Get<Drawing>().GetPaintedPixels() > 0) window.Present();
    };
    world.Screen.HasPicture = true;
    for (int i = 0; i < 5; ++i) runFrame();
    window.ReadPicture();
    for (auto _ : state) runFrame();
    state.counters["pixels"] = world.Get<Drawing>().GetPaintedPixels();
}

void InTwoSizes(benchmark::internal::Benchmark* benchmark) {
    benchmark->Arg(720)->Arg(1080)->Iterations(60)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
}
BENCHMARK_CAPTURE(MenuFrame, NothingMoves, Moving::Nothing)->Apply(InTwoSizes);
BENCHMARK_CAPTURE(MenuFrame, CloudsDrift, Moving::Clouds)->Apply(InTwoSizes);
BENCHMARK_CAPTURE(MenuFrame, AFigureMoves, Moving::AFigure)->Apply(InTwoSizes);
BENCHMARK_CAPTURE(MenuFrame, EverythingMoves, Moving::Everything)->Apply(InTwoSizes);

}  // namespace

}  // namespace Vantrell
