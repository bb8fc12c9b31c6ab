// What a frame of each preview costs, in processor time of all threads: without a graphics card mostly the driver's.
#include <benchmark/benchmark.h>

#include "platform/drawing/drawing.h"
#include "platform/window/window.h"
#include "support/screens/previews.h"

namespace Vantrell::Game {

namespace {

struct Setting {
    const char* name;
    bool timePasses, paintsAll;
    int lines = 720, mostLines = INT32_MAX;
};
constexpr Setting settings[] = {
    {"Still", false, false},
    {"Moving", true, false},
    {"Whole", true, true},
    {"Whole1080", true, true, 1080},
    {"Whole1080As540", true, true, 1080, 540},
};

void RunPreview(benchmark::State& state, const std::string& preview, Setting setting) {
    Window window({.title = "Bench", .width = setting.lines * 16 / 9, .height = setting.lines, .isHidden = true});
    TestGame game;
    game.Resize(window.GetWidth(), window.GetHeight());
    ShowPreview(preview, game);
    game.World.Screen.HasPicture = true;
    Drawing& drawing = game.World.Get<Drawing>();
    drawing.MostLines = setting.mostLines;

    const auto runFrame = [&] {
        if (setting.paintsAll) drawing.PaintAnew();
        setting.timePasses ? game.RunFrames(1) : game.World.RunFrame(TimeSpan());
        if (drawing.GetPaintedPixels() > 0) window.Present();
        return drawing.GetPaintedPixels();
    };
    for (int i = 0; i < 5; ++i) runFrame();  // the driver compiles its shaders
    double pixels = 0;
    for (auto _ : state) pixels += runFrame();
    state.counters["pixels"] = {pixels, benchmark::Counter::kAvgIterations};
}

}  // namespace

}  // namespace Vantrell::Game

int main(int count, char** arguments) {
    using namespace Vantrell::Game;
    for (const std::string& preview : Previews::GetNames()) {
        for (const Setting& setting : settings) {
            benchmark::RegisterBenchmark((preview + '/' + setting.name).c_str(), RunPreview, preview, setting)
                ->Iterations(60)
                ->MeasureProcessCPUTime()
                ->Unit(benchmark::kMillisecond);
        }
    }
    benchmark::Initialize(&count, arguments);
    benchmark::RunSpecifiedBenchmarks();
}
