// What tiles cost that come and go while the bus drives: processor time of the main thread in frames that aren't drawn,
// over a ride of six tiles, after the first one stands. Nearly all of a frame that takes long is streaming, which may
// take 4 ms; a busy machine adds some frames of its own. What it takes to plan the longest route of the map, and to
// draw each kind of road.

#include "bench/ProcessorTime.h"
#include "engine/World.h"
#include "engine/assets/Resources.h"
#include "engine/core/Console.h"
#include "engine/core/FrameBudget.h"
#include "engine/core/Random.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "game/StartUp.h"
#include "game/gameflow/ride/RouteDriver.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/traffic/TrafficReach.h"
#include "game/world/map/RouteInfo.h"
#include "game/world/routes/TerrainRouteGenerator.h"
#include "game/world/tiles/TileTemplates.h"

#include <benchmark/benchmark.h>

#include <unistd.h>

#include <algorithm>
#include <array>
#include <fstream>

namespace {

using namespace engine;

void StartGame() {
    World::Clear();
    StartUp::Run(StartUpWave::Registration);
    StartUp::Run(StartUpWave::BeforeFirstScene);
    Random::Shared().Seed(5);
}

void StreamRoute(benchmark::State& state) {
    std::vector<double> frames;
    for (auto _ : state) {
        StartGame();
        std::string output;
        Console::Run("route.start Madurai Mangaluru 6", output);
        World::StepFor(5.0);
        FrameBudget::SetLimit(FrameBudget::inPlay);
        const Ref<gameflow::RouteDriver> driver = Scenes::FindFirst<gameflow::RouteDriver>();
        while (!driver->HasArrived()) {
            const double start = GetThreadMilliseconds();
            World::Step();
            frames.push_back(GetThreadMilliseconds() - start);
        }
        FrameBudget::SetLimit(infinity);
    }
    World::Clear();
    std::ranges::sort(frames);
    state.counters["usual_ms"] = frames[frames.size() / 2];
    state.counters["longest_ms"] = frames.back();
    state.counters["over_4_ms"] = static_cast<double>(std::ranges::count_if(frames, [](double ms) { return ms > 4; }));
    state.counters["frames"] = static_cast<double>(frames.size());
}

BENCHMARK(StreamRoute)->Unit(benchmark::kSecond)->Iterations(1);

void PlanRoute(benchmark::State& state) {
    StartGame();
    SceneObject& root = Instantiate(*Resources::LoadTemplate("World/Map Places"));
    world::RouteInfo& map = *root.GetComponent<world::RouteInfo>();
    map.Init();
    world::RouteInfo::Places cities;
    map.TryGetAllCitiesTerrainItem(cities);
    world::TerrainRouteGenerator& generator = world::TerrainRouteGenerator::Add(root, cities);
    generator.Init();
    for (auto _ : state) {
        world::NodePath path;
        map.TryGetPathInstant(world::TerrainID::Kollam, world::TerrainID::Jalandhar, path);
        world::TerrainRouteGenerator::Places places;
        for (const Ref<world::NodeItem>& node : path) {
            places.push_back(node->GetComponent<world::TerrainItem>());
        }
        std::vector<world::TerrainGenData> route;
        if (generator.TryGenerateTerrainGenData(places, 12, route, false, false, true) !=
            world::TerrainRouteGenErrorCode::None) {
            state.SkipWithError("there is no route");
        }
    }
    World::Clear();
}

BENCHMARK(PlanRoute)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

// In megabytes; without a graphics card of its own the process holds what would lie there, too.
double GetMemory() {
    std::ifstream file("/proc/self/statm");
    double all = 0.0, resident = 0.0;
    file >> all >> resident;
    return resident * static_cast<double>(sysconf(_SC_PAGESIZE)) / (1 << 20);
}

// The most memory that a whole ride with pictures takes, from one large city to another.
void DrawRoute(benchmark::State& state) {
    double most = 0.0;
    for (auto _ : state) {
        StartGame();
        std::string output;
        Console::Run("route.start Chennai Bengaluru 5", output);
        World::StepFor(3.0);
        const Ref<gameflow::RouteDriver> driver = Scenes::FindFirst<gameflow::RouteDriver>();
        while (!driver->HasArrived()) {
            World::StepFor(1.0);
            Renderer::TakePicture(1280, 720);
            most = std::max(most, GetMemory());
        }
    }
    World::Clear();
    state.counters["most_memory_MB"] = most;
}

BENCHMARK(DrawRoute)->Unit(benchmark::kSecond)->Iterations(1);

// Three dressed cities side by side, and what pictures from the driver's seat cost there.
void DrawCity(benchmark::State& state) {
    struct View {
        const char* name;
        Vector3 place;
        float heading; // degrees
    };
    constexpr View views[] = {{"Main street", {-7.25f, 2.4f, -190}, 0},
                              {"Crossing", {-7.25f, 2.4f, -36}, 0},
                              {"Cross street", {230, 2.4f, -7.25f}, -90},
                              {"Back street", {-144, 2.4f, 60}, 180},
                              {"Outskirts", {-7.25f, 2.4f, -400}, 0}};
    SceneObject* view = Scenes::FindObject("View");
    if (!view) {
        StartGame();
        for (int i = 0; i < 3; ++i) {
            Instantiate(world::TileTemplates::Prepare("city"), {static_cast<float>(i - 1) * world::tileSize, 0, 0},
                        Quaternion::Identity());
        }
        view = &SceneObject::Create("View");
        view->AddComponent<Camera>().farClip = traffic::TrafficReach::farPlane;
        sky::AddSky(SceneObject::Create("Sky"), {.hour = 16.2f});
    }
    const View& from = views[state.range(0)];
    state.SetLabel(from.name);
    view->SetPose(from.place, Quaternion::Euler(0, from.heading, 0));
    World::Step();
    Renderer::TakePicture(640, 360);
    double prepare = 0.0;
    for (auto _ : state) {
        Renderer::TakePicture(640, 360);
        prepare += Renderer::GetCounters().prepareMilliseconds;
    }
    const RenderCounters& counters = Renderer::GetCounters();
    state.counters["memory_MB"] = GetMemory();
    state.counters["prepare_ms"] = prepare / static_cast<double>(state.iterations());
    state.counters["draws"] = counters.draws;
    state.counters["shadow_draws"] = counters.shadowDraws;
    state.counters["triangles"] = counters.triangles;
    state.counters["texture_MB"] = static_cast<double>(counters.textureMemory >> 20);
    state.counters["mesh_MB"] = static_cast<double>(counters.meshMemory >> 20);
}

BENCHMARK(DrawCity)
    ->ArgName("view")
    ->DenseRange(0, 4)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->MeasureProcessCPUTime();

// What a picture from the driver's seat costs on each kind of road, as a sum of four places; with highway before and
// behind it and land around, as in a ride. None may cost more than the city.
void DrawTile(benchmark::State& state) {
    constexpr std::array tiles{"city",  "highway", "ghat", "ghat-bend", "river",   "village",
                               "coast", "forest",  "lake", "wind-farm", "viaduct", "hill-town"};
    const std::string name = tiles[state.range(0)];
    state.SetLabel(name);
    StartGame();
    for (int x = -1; x <= 1; ++x) {
        for (int z = -1; z <= 1; ++z) {
            const Vector3 place = Vector3{static_cast<float>(x), 0, static_cast<float>(z)} * world::tileSize;
            Instantiate(world::TileTemplates::Prepare(x != 0   ? "land"
                                                      : z != 0 ? "highway"
                                                               : name),
                        place, Quaternion::Identity());
        }
    }
    SceneObject& view = SceneObject::Create("View");
    view.AddComponent<Camera>().farClip = traffic::TrafficReach::farPlane;
    sky::AddSky(SceneObject::Create("Sky"), {.hour = 16.2f});
    World::StepFor(1.0);
    const std::shared_ptr<const world::TilePlan> plan = world::TileTemplates::GetPlan(name);
    const auto draw = [&](float distance) {
        const auto find = [&](float at) { return plan->Beside(0, at, -plan->GetRoad(0).GetLane(at, 1)); };
        const Vector3 eye = find(distance) + Vector3{0, 2.5f, 0};
        view.SetPose(eye, Quaternion::LookRotation(find(distance + 24) + Vector3{0, 1.9f, 0} - eye));
        World::Step();
        Renderer::TakePicture(640, 360);
    };
    constexpr std::array places{300.0f, 440.0f, 580.0f, 720.0f};
    std::ranges::for_each(places, draw); // uploads what it needs
    for (auto _ : state) {
        std::ranges::for_each(places, draw);
    }
    state.counters["triangles"] = Renderer::GetCounters().triangles;
    World::Clear();
}

BENCHMARK(DrawTile)->ArgName("tile")->DenseRange(0, 11)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

} // namespace
