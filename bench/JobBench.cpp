// Job boards of a company that works in the whole country.

#include "engine/World.h"
#include "engine/assets/Resources.h"
#include "engine/scene/Scene.h"
#include "game/StartUp.h"
#include "game/jobs/quick/QuickJobMaker.h"

#include <benchmark/benchmark.h>

namespace jobs {

static world::RouteInfo& PrepareMap() {
    [[maybe_unused]] static const bool isRegistered = [] {
        StartUp::Run(StartUpWave::Registration);
        return true;
    }();
    engine::World::Clear();
    engine::SceneObject& root = engine::Instantiate(*engine::Resources::LoadTemplate("World/Map Places"));
    world::RouteInfo& map = *root.GetComponent<world::RouteInfo>();
    map.Init();
    return map;
}

// Each city to each other one.
static void WaysOfAllJobs(benchmark::State& state) {
    world::RouteInfo& map = PrepareMap();
    const auto config = engine::Resources::Load<QuickJobConfigSO>("Jobs/QuickJobs");
    std::size_t ways = 0;
    for (auto _ : state) {
        ways = RegionJobPoolBuilder::Build(map, config->GetBandTable()).size();
    }
    state.counters["ways"] = static_cast<double>(ways);
}
BENCHMARK(WaysOfAllJobs)->Unit(benchmark::kMillisecond);

static void NewBoardOfQuickJobs(benchmark::State& state) {
    world::RouteInfo& map = PrepareMap();
    const auto config = engine::Resources::Load<QuickJobConfigSO>("Jobs/QuickJobs");
    for (auto _ : state) {
        benchmark::DoNotOptimize(QuickJobMaker(*config, map).GetNewQuickJobs(CuratedQuickJobExtension()));
    }
}
BENCHMARK(NewBoardOfQuickJobs)->Unit(benchmark::kMillisecond);

} // namespace jobs
