// What traffic costs: the main thread's time for a frame in the middle of a city with so many vehicles around. The
// counters are milliseconds a frame.

#include "engine/World.h"
#include "engine/core/Profiler.h"
#include "engine/core/Random.h"
#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/StartUp.h"
#include "game/ai_vehicles/PathTraffic.h"
#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"
#include "game/ai_vehicles/brain/DriverBuilder.h"
#include "game/traffic/TrafficReach.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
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

void Measure(benchmark::State& state) {
    World::StepFor(10);
    Profiler::SetEnabled(true);
    for (auto _ : state) {
        World::Step();
    }
    const auto frames = static_cast<double>(state.iterations());
    for (const ProfilerMarker* marker : Profiler::GetMarkers()) {
        if (marker->GetName().starts_with("Vehicle") || marker->GetName().starts_with("Managed")) {
            state.counters[marker->GetName()] = marker->GetSeconds() * 1e3 / frames;
        }
    }
    Profiler::SetEnabled(false);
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

// The same with drivers who think.
void ThinkingTraffic(benchmark::State& state) {
    LayCity();
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    std::vector<int> near;
    roads->GetWaypointsInRadius({}, traffic::TrafficReach::aheadTo, near, {.typeMask = traffic::WaypointType::Vehicle});
    Random::Shared().Shuffle(near);
    std::vector<Vector3> taken;
    for (const int id : near) {
        const traffic::RuntimeWaypoint waypoint = *roads->TryGetWaypoint(id);
        const auto isNear = [&](Vector3 other) { return Distance(other, waypoint.worldPosition) < 12; };
        if (static_cast<std::int64_t>(taken.size()) < state.range(0) && waypoint.isSpawnPoint &&
            std::ranges::none_of(taken, isNear)) {
            taken.push_back(waypoint.worldPosition);
            const auto kind = world::VehicleClasses::Choose(EnumValues<world::VehicleKind>(), Random::Shared().Value());
            Instantiate(*ai_vehicles::LoadTrafficTemplate(kind), waypoint.worldPosition, waypoint.worldRotation)
                .GetComponent<ai_vehicles::BehaviourTreeVehicleBrain>()
                ->OnSpawned(waypoint, nullptr);
        }
    }
    Measure(state);
}

BENCHMARK(CityTraffic)->Arg(0)->Arg(22)->Arg(60)->Arg(256)->Unit(benchmark::kMillisecond)->Iterations(1800);
BENCHMARK(ThinkingTraffic)->Arg(22)->Arg(60)->Arg(120)->Unit(benchmark::kMillisecond)->Iterations(1800);

} // namespace
