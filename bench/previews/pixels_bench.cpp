// What a frame of each preview costs, in processor time of all threads: without a graphics card mostly the driver's.
// PREVIEW/Opening is our own work in the longest frame until it stands, with nothing loaded before.
#include <algorithm>
#include <benchmark/benchmark.h>
#include <thread>

#include "platform/drawing/drawing.h"
#include "platform/window/window.h"
#include "support/clocks.h"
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

// The driver compiles its shaders, and other threads make the animals' meshes.
void WarmUp(const std::function<double()>& runFrame) {
    double rest = 0;
    for (int i = 0; i < 5 || (rest > 2 && i < 500); ++i) {
        runFrame();
        const double before = GetMilliseconds(CLOCK_PROCESS_CPUTIME_ID);
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        rest = GetMilliseconds(CLOCK_PROCESS_CPUTIME_ID) - before;
    }
}

void RunPreview(benchmark::State& state, const std::string& preview, Setting setting) {
    Window window({.title = "Bench", .width = setting.lines * 16 / 9, .height = setting.lines, .isHidden = true});
    TestGame game;
    game.Resize(window.GetWidth(), window.GetHeight());
    ShowPreview(preview, game);
    game.World.Screen.HasPicture = true;
    Drawing& drawing = game.World.Get<Drawing>();
    drawing.MostLines = setting.mostLines;

    const auto runFrame = [&]() -> double {
        if (setting.paintsAll) drawing.PaintAnew();
        setting.timePasses ? game.RunFrames(1) : game.World.RunFrame(TimeSpan());
        if (drawing.GetPaintedPixels() > 0) window.Present();
        return drawing.GetPaintedPixels();
    };
    // A machine that paints by itself comes late, and animals then take turns.
    for (int i = 0; i < 30 && setting.timePasses; ++i) game.World.RunFrame(TimeSpan::FromMilliseconds(50));
    WarmUp(runFrame);
    double pixels = 0;
    for (auto _ : state) pixels += runFrame();
    state.counters["pixels"] = {pixels, benchmark::Counter::kAvgIterations};
}

// Leaves out what a preview does to the model between its frames.
class LongestFrame final : public FrameSystem {
public:
    static const FrameSystemType<LongestFrame> BeforeAll, AfterAll;

    void Run(FrameStage stage) override {
        const double now = GetMilliseconds(CLOCK_THREAD_CPUTIME_ID);
        if (stage == FrameStage::Input) began = now;
        if (stage == FrameStage::Destroy) Milliseconds = std::max(Milliseconds, now - began);
    }

    static inline double Milliseconds = 0;

private:
    static inline double began = 0;
};
const FrameSystemType<LongestFrame> LongestFrame::BeforeAll({FrameStage::Input}, INT32_MIN);
const FrameSystemType<LongestFrame> LongestFrame::AfterAll({FrameStage::Destroy}, INT32_MAX);

void OpenPreview(benchmark::State& state, const std::string& preview) {
    for (auto _ : state) {
        LongestFrame::Milliseconds = 0;
        TestGame game;
        game.Resize(1280, 720);
        ShowPreview(preview, game);
    }
    state.counters["ms"] = LongestFrame::Milliseconds;
}

}  // namespace

}  // namespace Vantrell::Game

int main(int count, char** arguments) {
    using namespace Vantrell::Game;
    for (const std::string& preview : Previews::GetNames()) {
        benchmark::RegisterBenchmark((preview + "/Opening").c_str(), OpenPreview, preview)->Iterations(1);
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
