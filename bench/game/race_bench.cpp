// Whole races on the screen, with four runners and a player who presses everything.
#include <algorithm>
#include <benchmark/benchmark.h>
#include <malloc.h>
#include <numeric>

#include "platform/window/window.h"
#include "support/clocks.h"
#include "support/race/local_race.h"

namespace Vantrell::Game {

namespace {

void RunRace(TestGame& game, int mapId, const std::function<void()>& runFrame) {
    const GameController& race = StartLocalRace(game, mapId);
    for (int frame = 0; !race.HasLocalPlayerFinished(true); ++frame) {
        const auto kind = frame % 2 == 0 ? InputEvent::Kind::KeyDown : InputEvent::Kind::KeyUp;
        if (frame % 14 < 2) game.World.AddInput({.kind = kind, .key = Key::Space});
        if (frame % 40 < 2) game.World.AddInput({.kind = kind, .letter = frame % 80 < 2 ? U'd' : U'f'});
        runFrame();
    }
}

void Report(benchmark::State& state, const std::string& name, std::vector<double> frames) {
    state.counters[name + "_first"] = frames.front();  // the loading's last, which brings the track into the picture
    frames.erase(frames.begin());
    std::ranges::sort(frames);
    state.counters[name + "_mean"] = std::reduce(frames.begin(), frames.end()) / frames.size();
    state.counters[name + "_p99"] = frames[frames.size() * 99 / 100];
    state.counters[name + "_max"] = frames.back();
}

// Milliseconds of each frame: "processor" is that of all threads, the driver's too, and "clock" what the player waits.
void RaceFrames(benchmark::State& state) {
    const bool draws = state.range(1);
    Window window({.title = "Bench", .width = 1280, .height = 720, .isHidden = true});
    TestGame game;
    game.Resize(1280, 720);
    game.World.Screen.HasPicture = draws;
    std::vector<double> processor, clock;
    for (auto _ : state) {
        RunRace(game, state.range(0), [&] {
            const double worked = GetMilliseconds(CLOCK_PROCESS_CPUTIME_ID), began = GetMilliseconds(CLOCK_MONOTONIC);
            game.RunFrames(1);
            if (draws) window.Present();
            processor.push_back(GetMilliseconds(CLOCK_PROCESS_CPUTIME_ID) - worked);
            clock.push_back(GetMilliseconds(CLOCK_MONOTONIC) - began);
        });
    }
    Report(state, "processor", processor);
    Report(state, "clock", clock);
}
BENCHMARK(RaceFrames)
    ->ArgNames({"map", "draws"})
    ->ArgsProduct({{1, 3, 5}, {0, 1}})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

// Kilobytes in use after the races 8, 14 and 20, all on the same map. Every 60th frame is drawn.
void MemoryOverTwentyRaces(benchmark::State& state) {
    Window window({.title = "Bench", .width = 640, .height = 360, .isHidden = true});
    TestGame game;
    game.Resize(640, 360);
    int races = 0;
    for (auto _ : state) {
        RunRace(game, 1 + ++races % 6, [&] {
            game.World.Screen.HasPicture = game.World.Time.FrameCount % 60 == 0;
            game.RunFrames(1);
        });
        if (races > 2 && races % 6 == 2) state.counters[Format("kB_{0:00}", races)] = mallinfo2().uordblks / 1024;
    }
}
BENCHMARK(MemoryOverTwentyRaces)->Iterations(20)->Unit(benchmark::kSecond);

}  // namespace

}  // namespace Vantrell::Game
