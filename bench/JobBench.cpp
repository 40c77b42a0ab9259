// Job boards of a company that works in the whole country.

#include "engine/World.h"
#include "engine/assets/Resources.h"
#include "engine/core/Files.h"
#include "engine/scene/Scene.h"
#include "game/StartUp.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/contracts/ContractMaker.h"
#include "game/jobs/economy/Fares.h"
#include "game/jobs/quick/QuickJobMaker.h"
#include "game/world/ids/ZelIdShims.h"

#include <benchmark/benchmark.h>

#include <filesystem>

namespace jobs {

// Times how job boards are made on the real map: the ways between cities, a board of quick jobs, a
// board of contracts, and the fares for one ticket price after another. The registration runs once
// in the process, but the map is made anew for each benchmark in a cleared world, so a returned
// map is good only until the next call. Benchmarks that write save data first make a
// CompanyForNow, which sends it to a temporary folder while it lives.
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
        // Each pass overwrites the number, so the counter needs no division by the iterations.
        ways = RegionJobPoolBuilder::Build(map, config->GetBandTable()).size();
    }
    state.counters["ways"] = static_cast<double>(ways);
}
BENCHMARK(WaysOfAllJobs)->Unit(benchmark::kMillisecond);

static void NewBoardOfQuickJobs(benchmark::State& state) {
    world::RouteInfo& map = PrepareMap();
    const auto config = engine::Resources::Load<QuickJobConfigSO>("Jobs/QuickJobs");
    for (auto _ : state) {
        // The maker is made anew in each pass, so its construction is in the time as well.
        benchmark::DoNotOptimize(QuickJobMaker(*config, map).GetNewQuickJobs(CuratedQuickJobExtension()));
    }
}
BENCHMARK(NewBoardOfQuickJobs)->Unit(benchmark::kMillisecond);

namespace {

// It keeps what it saves to itself.
class CompanyForNow {
public:
    CompanyForNow() {
        engine::Files::SetDataFolder(std::filesystem::temp_directory_path() / "busgame job bench");
        // Follows each change of folder, here and in the destructor, so that saving starts afresh
        // in the new one.
        foundation::saving::SaveTextFile::Reset();
    }
    ~CompanyForNow() {
        // Must come before the folder is set back: it deletes whatever folder is current, and
        // afterwards that would be the real one.
        std::filesystem::remove_all(engine::Files::GetDataFolder());
        engine::Files::SetDataFolder(_own);
        foundation::saving::SaveTextFile::Reset();
    }

private:
    // Initialised before the constructor's body runs, so it still gets the folder from before the
    // change.
    std::filesystem::path _own = engine::Files::GetDataFolder();
};

} // namespace

// For whoever has an office in each of the first twenty cities.
static void NewBoardOfContracts(benchmark::State& state) {
    // Stands before PrepareMap, so the start-up already finds the temporary folder, and it is
    // destroyed after the last pass.
    const CompanyForNow company;
    world::RouteInfo& map = PrepareMap();
    world::RouteInfo::Places places;
    map.TryGetAllCitiesTerrainItem(places);
    // With fewer than twenty cities on the map, at() throws.
    for (std::size_t i = 0; i < 20; ++i) {
        const auto city = world::ZelIdShims::ToTerrainID(places.at(i)->terrainID);
        company::HeadQuartersSaveData::RegisterCities({city});
        company::HeadQuartersSaveData::SetBranchOfficeAsBought(city);
    }
    for (auto _ : state) {
        benchmark::DoNotOptimize(ContractMaker(ContractJobConfigSO::Get(), map).GetNewContractJobs());
    }
}
BENCHMARK(NewBoardOfContracts)->Unit(benchmark::kMillisecond);

// What follows from it, as for each movement of the finger on the ticket.
static void AnotherTicketPrice(benchmark::State& state) {
    const CompanyForNow company;
    // The map itself is not needed here, only the registration and the cleared world.
    PrepareMap();
    engine::Ref<garage::VehicleSO> model;
    garage::GarageInfo::Get().truckInfo->TryGetTruckSO(garage::VehicleID::TARO_Deluxe_3x2, model);
    std::string bus;
    // The bus has to be in the save data before Fares is made, which is given the bus by the same
    // string.
    garage::GarageSaveData::CreateTruckSaveData(model->GenerateBaseTruck(), bus);
    JobLevelData job;
    job.jobType = JobType::Freight;
    job.vehicleType = {garage::BusType::Economy};
    job.distanceInMeters = 250'000;
    const Fares fares(job, bus);
    int price = fares.GetLowestPrice();
    for (auto _ : state) {
        benchmark::DoNotOptimize(fares.Get(price));
        // Goes up by one and starts again after the highest: between 10 and 12 it would be 10, 11,
        // 12, 10. So any number of passes stays within the range.
        price = price < fares.GetHighestPrice() ? price + 1 : fares.GetLowestPrice();
    }
}
BENCHMARK(AnotherTicketPrice)->Unit(benchmark::kMicrosecond);

} // namespace jobs
