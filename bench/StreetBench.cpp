// The street as players see it: what a picture of 640 x 360 costs, from each of its views.

#include "engine/World.h"
#include "engine/core/Console.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "game/street/StreetScene.h"
#include "game/street/StreetView.h"

#include <benchmark/benchmark.h>

namespace {

using namespace engine;

void DrawStreet(benchmark::State& state) {
    if (!Scenes::Find("street")) {
        street::RegisterScenes();
    }
    // The library may call this function several times for one view, to find how many iterations
    // it needs. The street is loaded only when none stands, and is left standing for later calls.
    if (!Scenes::FindFirst<street::StreetView>()) {
        World::Clear();
        Scenes::Load("street");
        World::Step();
    }
    // The argument is cast as it is, so the values of ViewPoint must run from 0 without gaps.
    const auto view = static_cast<street::ViewPoint>(state.range(0));
    state.SetLabel(std::string(ToText(view)));
    Scenes::FindFirst<street::StreetView>()->Show(view);
    World::Step();
    // Not timed: the first picture from a new view may have to prepare what later ones find ready.
    Renderer::TakePicture(640, 360);
    double prepare = 0.0;
    for (auto _ : state) {
        Renderer::TakePicture(640, 360);
        prepare += Renderer::GetCounters().prepareMilliseconds;
    }
    const RenderCounters& counters = Renderer::GetCounters();
    // An average over the loop, while the counts below are those of the last picture.
    state.counters["prepare_ms"] = prepare / static_cast<double>(state.iterations());
    state.counters["draws"] = counters.draws;
    state.counters["shadow_draws"] = counters.shadowDraws;
    state.counters["triangles"] = counters.triangles;
    state.counters["instances"] = counters.instances;
    state.counters["texture_MB"] = static_cast<double>(counters.textureMemory >> 20);
    state.counters["mesh_MB"] = static_cast<double>(counters.meshMemory >> 20);
}

// DenseRange includes both ends, hence 1 less.
BENCHMARK(DrawStreet)
    ->ArgName("view")
    ->DenseRange(0, static_cast<int>(EnumValues<street::ViewPoint>().size()) - 1)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->MeasureProcessCPUTime();

} // namespace
