// Job boards of a company that works in the whole country.

#include "engine/World.h"
#include "engine/assets/Resources.h"
#include "engine/core/Files.h"
#include "engine/scene/Scene.h"
#include "game/StartUp.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/jobs/contracts/ContractMaker.h"
#include "game/jobs/quick/QuickJobMaker.h"
#include "game/world/ids/ZelIdShims.h"

#include <benchmark/benchmark.h>

#include <filesystem>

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

// For who has an office in each of the first twenty cities.
static void NewBoardOfContracts(benchmark::State& state) {
    const auto own = engine::Files::GetDataFolder();
    engine::Files::SetDataFolder(std::filesystem::temp_directory_path() / "busgame job bench");
    foundation::saving::SaveTextFile::Reset();
    world::RouteInfo& map = PrepareMap();
    world::RouteInfo::Places places;
    map.TryGetAllCitiesTerrainItem(places);
    for (std::size_t i = 0; i < 20; ++i) {
        const auto city = world::ZelIdShims::ToTerrainID(places.at(i)->terrainID);
        company::HeadQuartersSaveData::RegisterCities({city});
        company::HeadQuartersSaveData::SetBranchOfficeAsBought(city);
    }
    for (auto _ : state) {
        benchmark::DoNotOptimize(ContractMaker(ContractJobConfigSO::Get(), map).GetNewContractJobs());
    }
    std::filesystem::remove_all(engine::Files::GetDataFolder());
    engine::Files::SetDataFolder(own);
    foundation::saving::SaveTextFile::Reset();
}
BENCHMARK(NewBoardOfContracts)->Unit(benchmark::kMillisecond);

} // namespace jobs
