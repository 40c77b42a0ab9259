// Saving and loading the player's record, as it happens after every purchase: encrypted, and safe on the disk.

#include "game/foundation/saving/RecordStore.h"

#include <benchmark/benchmark.h>

using Store = foundation::saving::SaveTextFile;

static const std::string record(20'000, 'x');

static void SaveRecord(benchmark::State& state) {
    Store& store = Store::Instance();
    for (auto _ : state) {
        if (!store.SaveData("BenchData", record)) {
            state.SkipWithError("it isn't saved");
        }
    }
}
BENCHMARK(SaveRecord)->Unit(benchmark::kMillisecond);

static void LoadRecord(benchmark::State& state) {
    Store::Instance().SaveData("BenchData", record);
    for (auto _ : state) {
        state.PauseTiming();
        Store::Reset();
        Store::Instance();
        state.ResumeTiming();
        benchmark::DoNotOptimize(Store::Instance().LoadDataString("BenchData"));
    }
}
BENCHMARK(LoadRecord)->Unit(benchmark::kMillisecond);
