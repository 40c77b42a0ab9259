// What traffic costs: the main thread's time for a frame in the middle of a city with so many vehicles and people
// around. The counters are milliseconds a frame; "drawing" is what the renderer needs to prepare a picture, and "whole"
// is both together: less that of the empty city, it is what traffic and people add to a frame. "slowest" is the frame
// that took longest, without drawing. `bench/run LivingStreet` shows how all of it grows.

#include "bench/ProcessorTime.h"
#include "engine/World.h"
#include "engine/assets/Resources.h"
#include "engine/core/Profiler.h"
#include "engine/core/Random.h"
#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "game/StartUp.h"
#include "game/ai_vehicles/PathTraffic.h"
#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"
#include "game/ai_vehicles/brain/DriverBuilder.h"
#include "game/people/street/UtilityPedestrian.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/traffic/TrafficReach.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/weather/EnvironmentDirector.h"
#include "game/weather/Rain.h"
#include "game/weatherfx/reflections/WetMirror.h"
#include "game/weatherfx/wet/WeatherFxIntegration.h"
#include "game/world/lamps/StreetLightManager.h"
#include "game/world/tiles/TileTemplates.h"
#include "game/world/vehicles/VehicleClasses.h"

#include <benchmark/benchmark.h>

#include <algorithm>

using namespace engine;

namespace {

void Start() {
    World::Clear();
    StartUp::Run(StartUpWave::Registration);
    StartUp::Run(StartUpWave::BeforeFirstScene);
    Random::Shared().Seed(5);
}

void LayCity() {
    Start();
    Instantiate(world::TileTemplates::Prepare("city"));
    SceneObject& camera = SceneObject::Create("Camera");
    camera.SetTag("MainCamera");
    camera.AddComponent<Camera>();
    camera.SetPosition({-7, 3, -20});
}

// The quickest of some pictures: others are held up by whatever else the machine does. The camera moves, as in a ride:
// from where it was, an empty city needs hardly any preparation.
double MeasureDrawing() {
    constexpr int pictures = 20;
    double quickest = infinity;
    SceneObject& camera = Camera::GetMain()->GetObject();
    for (int i = 0; i < pictures; ++i) {
        camera.SetPosition(camera.GetPosition() + Vector3{0, 0, 0.1f});
        World::Step();
        Renderer::TakePicture(320, 180);
        quickest = std::min<double>(quickest, Renderer::GetCounters().prepareMilliseconds);
    }
    return quickest;
}

void Measure(benchmark::State& state) {
    World::StepFor(10);
    const double drawing = MeasureDrawing();
    Profiler::SetEnabled(true);
    double steps = 0.0, slowest = 0.0;
    for (auto _ : state) {
        const double began = GetThreadMilliseconds();
        World::Step();
        const double step = GetThreadMilliseconds() - began;
        steps += step;
        slowest = std::max(slowest, step);
    }
    const auto frames = static_cast<double>(state.iterations());
    state.counters["drawing"] = drawing;
    state.counters["whole"] = steps / frames + drawing;
    state.counters["slowest"] = slowest;
    for (const ProfilerMarker* marker : Profiler::GetMarkers()) {
        if (marker->GetName().starts_with("Vehicle") || marker->GetName().starts_with("Managed")) {
            state.counters[marker->GetName()] = marker->GetSeconds() * 1e3 / frames;
        }
    }
    Profiler::SetEnabled(false);
    state.counters["people"] = static_cast<double>(Scenes::FindAll<people::UtilityPedestrian>().size());
    state.counters["vehicles"] = static_cast<double>(Scenes::FindAll<ai_vehicles::PhysicsVehicleController>().size());
    World::Clear();
}

// Around the camera, with drivers who only follow their lanes.
void CityTraffic(benchmark::State& state) {
    LayCity();
    SceneObject::Create("Traffic").AddComponent<ai_vehicles::PathTraffic>().wantedCount =
        static_cast<int>(state.range(0));
    Measure(state);
}

// Waypoints around the middle of the city, in any order, so that none is near another one.
std::vector<traffic::RuntimeWaypoint> FindPlaces(traffic::WaypointType kind, std::int64_t count, float spacing) {
    const auto graph = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    std::vector<int> near;
    graph->GetWaypointsInRadius({}, traffic::TrafficReach::frozenFrom, near, {.typeMask = kind});
    Random::Shared().Shuffle(near);
    std::vector<traffic::RuntimeWaypoint> places;
    for (const int id : near) {
        const traffic::RuntimeWaypoint waypoint = *graph->TryGetWaypoint(id);
        const auto isNear = [&](const traffic::RuntimeWaypoint& other) {
            return Distance(other.worldPosition, waypoint.worldPosition) < spacing;
        };
        if (static_cast<std::int64_t>(places.size()) < count && std::ranges::none_of(places, isNear)) {
            places.push_back(waypoint);
        }
    }
    return places;
}

void AddDrivers(std::int64_t count) {
    for (const traffic::RuntimeWaypoint& place : FindPlaces(traffic::WaypointType::Vehicle, count, 10)) {
        const auto kind = world::VehicleClasses::Choose(EnumValues<world::VehicleKind>(), Random::Shared().Value());
        Instantiate(*ai_vehicles::LoadTrafficTemplate(kind), place.worldPosition, place.worldRotation)
            .GetComponent<ai_vehicles::BehaviourTreeVehicleBrain>()
            ->OnSpawned(place, nullptr);
    }
}

void AddPeople(std::int64_t count) {
    people::Figures::Finish();
    SceneObject::Create("Senses").AddComponent<people::PedSensorManager>();
    std::int64_t figure = 0;
    for (const traffic::RuntimeWaypoint& place : FindPlaces(traffic::WaypointType::Pedestrian, count, 1)) {
        const auto kind = static_cast<people::Figure>(figure++ % people::figureCount);
        Instantiate(*Resources::LoadTemplate("People/Street/" + std::string(ToText(kind))), place.worldPosition, {})
            .GetComponent<people::UtilityPedestrian>()
            ->OnSpawned(place, nullptr);
    }
}

// The same with drivers who think, and with people on the footpaths.
void LivingStreet(benchmark::State& state) {
    LayCity();
    AddDrivers(state.range(0));
    AddPeople(state.range(1));
    Measure(state);
}

// A picture of the same street at night, with all that weather does there. "user" is the processor time of the
// quickest, whatever else the machine does; the time by the clock says something on an idle machine only.
void DrawNight(benchmark::State& state) {
    LayCity();
    AddDrivers(60);
    AddPeople(80);
    const bool rains = state.range(0) != 0;
    Camera::GetMain()->farClip = traffic::TrafficReach::farPlane;
    SceneObject& weather = SceneObject::Create("Weather");
    sky::AddSky(weather, {.hour = 21.0f, .weather = rains ? "Heavy Rain" : "Clear"});
    weather.AddComponent<weather::EnvironmentDirector>();
    weather.AddComponent<world::StreetLightManager>();
    weather.AddComponent<weatherfx::WetMirror>();
    weather::Rain::Add(weather);
    weatherfx::WeatherFxIntegration::EnsureInstalled();
    sky::SkyWeatherSystem::Active->SnapToCurrentWeather();
    World::StepFor(10);
    double quickest = infinity;
    for (auto _ : state) {
        const double began = GetUserMilliseconds();
        Renderer::TakePicture(640, 360);
        quickest = std::min(quickest, GetUserMilliseconds() - began);
    }
    state.counters["user"] = quickest;
    state.counters["prepare"] = Renderer::GetCounters().prepareMilliseconds;
    state.counters["draws"] = Renderer::GetCounters().draws;
    World::Clear();
}

BENCHMARK(DrawNight)->ArgName("rain")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(30);
BENCHMARK(CityTraffic)->Arg(0)->Arg(22)->Arg(60)->Arg(256)->Unit(benchmark::kMillisecond)->Iterations(1800);
BENCHMARK(LivingStreet)
    ->ArgNames({"vehicles", "people"})
    ->ArgsProduct({{0, 22, 60, 256}, {0}})
    ->ArgsProduct({{0}, {80, 200}})
    ->Args({60, 80})
    ->Args({256, 200})
    ->Unit(benchmark::kMillisecond)
    ->Iterations(1800);

} // namespace
