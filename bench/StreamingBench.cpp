// What tiles cost that come and go while the bus drives: processor time of the main thread in frames that aren't drawn,
// over a ride of six tiles, after the first one stands. What it takes to plan the longest route of the map, and to draw
// each kind of road.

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
        FrameBudget::SetLimit(0.003);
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
    state.counters["over_8_ms"] = static_cast<double>(std::ranges::count_if(frames, [](double ms) { return ms > 8; }));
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
        map.TryGetPathInstant(world::TerrainID::Madurai, world::TerrainID::Neelekani, path);
        world::TerrainRouteGenerator::Places places;
        for (const Ref<world::NodeItem>& node : path) {
            places.push_back(node->GetComponent<world::TerrainItem>());
        }
        std::vector<world::TerrainGenData> route;
        generator.TryGenerateTerrainGenData(places, 12, route, false, false, true);
        benchmark::DoNotOptimize(route);
    }
    World::Clear();
}

BENCHMARK(PlanRoute)->Unit(benchmark::kMillisecond);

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

// What a picture from the driver's seat costs on each kind of road, as a mean of three places: none may cost more than
// the city.
void DrawTile(benchmark::State& state) {
    struct Tile {
        const char* scene;
        const char* name;
    };
    constexpr Tile tiles[] = {{"tiles", "city"},       {"tiles", "highway"},     {"landmarks", "ghat"},
                              {"landmarks", "river"},  {"landmarks", "village"}, {"landmarks", "coast"},
                              {"landmarks", "forest"}, {"landmarks", "lake"},    {"landmarks", "wind-farm"},
                              {"landmarks", "viaduct"}};
    const Tile& tile = tiles[state.range(0)];
    state.SetLabel(tile.name);
    static std::string laid;
    if (laid != tile.scene) {
        laid = tile.scene;
        StartGame();
        Scenes::Load(laid);
        World::StepFor(3.0);
    }
    constexpr std::array places{"320", "520", "720"};
    std::string output;
    const auto draw = [&](const char* place) {
        Console::Run("tiles.drive " + std::string(tile.name) + " " + place, output);
        World::Step();
        Renderer::TakePicture(640, 360);
    };
    std::ranges::for_each(places, draw); // uploads what it needs
    for (auto _ : state) {
        std::ranges::for_each(places, draw);
    }
    state.counters["triangles"] = Renderer::GetCounters().triangles;
}

BENCHMARK(DrawTile)->ArgName("tile")->DenseRange(0, 9)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

} // namespace
