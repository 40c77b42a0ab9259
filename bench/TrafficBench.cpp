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
#include "game/world/tiles/TileTemplates.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace {

void LayCity() {
    World::Clear();
    StartUp::Run(StartUpWave::Registration);
    StartUp::Run(StartUpWave::BeforeFirstScene);
    Random::Shared().Seed(5);
    Instantiate(world::TileTemplates::Prepare("city"));
    SceneObject& camera = SceneObject::Create("Camera");
    camera.SetTag("MainCamera");
    camera.AddComponent<Camera>();
    camera.SetPosition({-7, 3, -20});
}

void CityTraffic(benchmark::State& state) {
    LayCity();
    auto& traffic = SceneObject::Create("Traffic").AddComponent<ai_vehicles::PathTraffic>();
    traffic.wantedCount = static_cast<int>(state.range(0));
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

BENCHMARK(CityTraffic)->Arg(0)->Arg(22)->Arg(60)->Arg(256)->Unit(benchmark::kMillisecond)->Iterations(1800);

} // namespace
