// How long a frame, a rollback and a whole race take. bench/results/race.md keeps the figures.
#include <benchmark/benchmark.h>

#include "support/allocations.h"
#include "support/test_race.h"

namespace Vantrell::Qelm {

namespace {

constexpr int Frames = QelmSession::RollbackWindow;
constexpr int LivingPowerups = 20;

// A client with four runners in full run on the first track. Each has a shield; saws roll ahead of them, and traps and
// punch boxes lie in their way. All of these last for as long as is measured.
std::unique_ptr<TestRace> CrowdedRace() {
    constexpr int Sawblade = 7001, Shield = 7100, Beartrap = 7200, PunchBox = 7201;
    auto race = std::make_unique<TestRace>(TestRaceSetup{.runners = 4, .mapId = 1, .localRunner = 0, .isClient = true});
    race->SkipCountdown();
    race->Step(30);
    for (int runner = 0; runner < 4; ++runner) race->Spawn(runner, Shield, race->Position(runner));
    for (int i = 0; std::ssize(race->Powerups()) < LivingPowerups; ++i) {
        race->Spawn(i % 4, std::array{Sawblade, Beartrap, PunchBox}[i % 3], race->Position() + Units(20 + 3 * i, 2));
    }
    race->Step(5);
    return race;
}

void Report(benchmark::State& state, TestRace& race, int64_t allocated) {
    if (std::ssize(race.Powerups()) != LivingPowerups) state.SkipWithError("the powerups have not lasted");
    state.counters["allocations"] = {static_cast<double>(allocated), benchmark::Counter::kAvgIterations};
}

void RaceFrame(benchmark::State& state) {
    std::unique_ptr<TestRace> race;
    int64_t allocated = 0;
    while (state.KeepRunningBatch(Frames)) {
        state.PauseTiming();
        race = CrowdedRace();
        state.ResumeTiming();
        const int64_t before = allocations;
        race->Step(Frames);
        allocated += allocations - before;
    }
    Report(state, *race, allocated);
}
BENCHMARK(RaceFrame)->Unit(benchmark::kMicrosecond)->Iterations(100 * Frames);

void Rollback29(benchmark::State& state) {
    const auto race = CrowdedRace();
    race->Step(Frames);
    const int64_t before = allocations;
    for (auto _ : state) {
        race->Session().Rewind(Frames);
        race->Session().FastForward(Frames);
    }
    Report(state, *race, allocations - before);
}
BENCHMARK(Rollback29)->Unit(benchmark::kMicrosecond);

// Four bots on the first track, as a server runs them, from loading the map to the finish.
void WholeRace(benchmark::State& state) {
    const QelmConfig& config = ShippedRaceConfig();
    int frames = 0, powerups = 0, otherAllocatingFrames = 0;
    for (auto _ : state) {
        QelmSession session({.randomSeed = 7, .mapId = 1, .isServer = true}, config);
        const BotSetup bot{.Difficulty = BotDifficultySetting::Expert};
        for (int i = 0; i < 4; ++i) session.CreatePlayer(session.GetPlayerSpawnPos(i), {}, false, &bot);
        const int firstPowerupId = session.GetState(0).EntityIdGenerator;
        otherAllocatingFrames = 0;
        while (!session.GameOver()) {
            const int64_t before = allocations;
            const int nextId = session.GetState(0).EntityIdGenerator;
            session.FlushAllEvents();
            session.ClearAllFrameEvents();
            session.FixedUpdate();
            const bool isUnderWay = session.GetFrameCounter() > session.GetCountdownFrames();
            const bool hasCreated = session.GetState(0).EntityIdGenerator != nextId;
            otherAllocatingFrames += isUnderWay && !hasCreated && allocations != before;
        }
        frames = session.GetFrameCounter();
        powerups = session.GetState(0).EntityIdGenerator - firstPowerupId;
    }
    state.counters["frames"] = frames;
    state.counters["powerups"] = powerups;
    state.counters["other_allocating_frames"] = otherAllocatingFrames;
    state.counters["race_seconds"] = {frames / 30.0, benchmark::Counter::kIsIterationInvariantRate};
}
BENCHMARK(WholeRace)->Unit(benchmark::kMillisecond);

}  // namespace

}  // namespace Vantrell::Qelm
