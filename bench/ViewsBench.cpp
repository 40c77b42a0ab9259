// A town's road as players see it: what a picture of 640 x 360 costs, from places around the bus.

#include "engine/World.h"
#include "engine/core/Console.h"
#include "engine/core/Random.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "game/StartUp.h"
#include "game/devtools/route/RouteRide.h"

#include <benchmark/benchmark.h>

namespace {

using namespace engine;

struct View {
    const char* name;
    const char* places; // from where to where, seen from the bus
};

constexpr View views[] = {{"Front", "-1.5 1.8 22 0 1.8 0"},
                          {"Pavement", "-5 1.7 -8 -4 1.6 40"},
                          {"Along the road", "0 2.4 9 0 2 60"},
                          {"Air", "-40 70 -60 0 0 60"}};

// Throws what the command printed when it fails, since a picture of the wrong place would still
// give numbers.
void Run(const std::string& command) {
    std::string output;
    if (!Console::Run(command, output)) {
        throw std::runtime_error(output);
    }
}

void StartRoute() {
    World::Clear();
    StartUp::Run(StartUpWave::Registration);
    StartUp::Run(StartUpWave::BeforeFirstScene);
    // Seeded right before the ride, so that random choices begin from the same state in each run.
    Random::Shared().Seed(5);
    Run("route.start Madurai Chennai 4");
    World::StepFor(5.0);
}

void DrawRoute(benchmark::State& state) {
    // The ride outlives this function: other views, and further calls for the same view, find it
    // and don't plan and stream it again. The main function clears it at the end.
    if (!Scenes::FindFirst<devtools::RouteRide>()) {
        StartRoute();
    }
    const View& view = views[state.range(0)];
    state.SetLabel(view.name);
    Run(std::string("route.look ") + view.places);
    // One frame after the new look. The loop below takes pictures without steps, so the game
    // stands still and only drawing is measured.
    World::Step();
    Renderer::TakePicture(640, 360);
    double prepare = 0.0;
    for (auto _ : state) {
        Renderer::TakePicture(640, 360);
        prepare += Renderer::GetCounters().prepareMilliseconds;
    }
    const RenderCounters& counters = Renderer::GetCounters();
    // Averaged over the loop; the other counters are of the last picture. Shifting by 20 divides
    // by 1,048,576 and drops the rest.
    state.counters["prepare_ms"] = prepare / static_cast<double>(state.iterations());
    state.counters["draws"] = counters.draws;
    state.counters["shadow_draws"] = counters.shadowDraws;
    state.counters["triangles"] = counters.triangles;
    state.counters["instances"] = counters.instances;
    state.counters["texture_MB"] = static_cast<double>(counters.textureMemory >> 20);
    state.counters["mesh_MB"] = static_cast<double>(counters.meshMemory >> 20);
}

BENCHMARK(DrawRoute)
    ->ArgName("view")
    ->DenseRange(0, std::size(views) - 1)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->MeasureProcessCPUTime();

} // namespace
