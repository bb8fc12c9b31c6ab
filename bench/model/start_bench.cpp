// What the client does before it can show a menu, from the shipped files. Start it from the project's folder.
#include <benchmark/benchmark.h>

#include "model/config/config.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"

namespace Vantrell::Game {

namespace {

void ReadTheMenusFiles(benchmark::State& state) {
    for (auto _ : state) Config::Reload();
}
BENCHMARK(ReadTheMenusFiles)->Unit(benchmark::kMillisecond);

void StartWithTheRacesFiles(benchmark::State& state) {
    for (auto _ : state) {
        Config::Reset();
        Storage::Clear();
        Config::Reload();
        benchmark::DoNotOptimize(&Config::QelmConfig());
    }
}
BENCHMARK(StartWithTheRacesFiles)->Unit(benchmark::kMillisecond);

void FindAProduct(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(StoreConfiguration::GetProduct(1001));
}
BENCHMARK(FindAProduct);

}  // namespace

}  // namespace Vantrell::Game
