// What the sky takes of each frame, apart from drawing it.

#include "engine/World.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/WeatherBridge.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace {

// The clock runs and clouds gather: all is worked out anew.
void TickOfATurningSky(benchmark::State& state) {
    World::Clear();
    sky::SkyWeatherSystem& sky = sky::AddSky(SceneObject::Create("Sky"));
    sky.time.progress = true;
    sky::WeatherBridge::ChangeWeather("Storm", false);
    for (auto _ : state) {
        sky.Tick(1e-4f);
    }
    World::Clear();
}

BENCHMARK(TickOfATurningSky)->Name("the sky while its weather turns")->Unit(benchmark::kMicrosecond);

} // namespace
