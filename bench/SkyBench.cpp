// What the sky takes of each frame, apart from drawing it.

#include "engine/World.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/WeatherBridge.h"
#include "game/world/lamps/StreetLightMap.h"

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

// A street with lamps on both sides each 30 m, as they are painted whenever the camera has gone 24 m.
void PaintLampsOfATown(benchmark::State& state) {
    std::vector<world::LampLight> lamps;
    for (int row = 0; row < 4; ++row) {
        for (int i = 0; i < 30; ++i) {
            lamps.push_back(
                {{60.0f * static_cast<float>(row) - 90, 6.6f, 30.0f * static_cast<float>(i - 15)}, 6.6f, 26, 20});
        }
    }
    for (auto _ : state) {
        benchmark::DoNotOptimize(world::PaintStreetLights(lamps, {256, 24}, {}));
    }
}

BENCHMARK(PaintLampsOfATown)->Name("the light of a town's lamps, painted anew")->Unit(benchmark::kMillisecond);

} // namespace
