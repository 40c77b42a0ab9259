// What a picture of a ride costs in each of the four qualities, in processor time of all threads: without a graphics
// card they do all its work. The lowest one may take three quarters of what the third takes.

#include "engine/World.h"
#include "engine/core/Console.h"
#include "engine/core/Random.h"
#include "engine/device/Window.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "game/StartUp.h"
#include "game/foundation/settings/SettingsSaveData.h"

#include <benchmark/benchmark.h>

#include <ctime>

namespace {

using namespace engine;
using foundation::QualityPreset;
using foundation::SettingsSaveData;

double GetProcessMilliseconds() {
    timespec time{};
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) * 1e-6;
}

void Run(const char* command) {
    std::string output;
    if (!Console::Run(command, output)) {
        throw std::runtime_error(output);
    }
}

void StartRide() {
    World::Clear();
    Window::SetSize(1280, 720);
    for (const StartUpWave wave :
         {StartUpWave::Registration, StartUpWave::BeforeSplash, StartUpWave::BeforeFirstScene}) {
        StartUp::Run(wave);
    }
    Random::Shared().Seed(5);
    Scenes::Load("menu");
    World::StepFor(1.0);
    StartUp::Run(StartUpWave::AfterFirstScene);
    Run("ride.start Chennai Salem");
    World::StepFor(20.0);
}

// In turns, so that a machine that is busy for a while is so for all of them.
void CompareQualities(benchmark::State& state) {
    struct View {
        const char* name;
        const char* commands[2];
    };
    constexpr View views[] = {{"behind, by day", {"ride.hour 11", "camera.view Chase"}},
                              {"driver, by day", {"ride.hour 11", "camera.view DriverSeat"}},
                              {"driver, at night", {"ride.hour 21", "camera.view DriverSeat"}}};
    static bool hasStarted = false;
    if (!hasStarted) {
        StartRide();
        hasStarted = true;
    }
    const View& view = views[state.range(0)];
    state.SetLabel(view.name);
    for (const char* command : view.commands) {
        Run(command);
    }
    World::StepFor(3.0);
    double milliseconds[4] = {};
    const auto draw = [&](int preset) {
        SettingsSaveData::Change([preset](SettingsSaveData& settings) {
            settings.graphicsSaveData.Preset = static_cast<QualityPreset>(preset);
            settings.graphicsSaveData.isShadowsOn = true;
        });
        World::Step();
        Renderer::TakePicture(1280, 720);
        const double start = GetProcessMilliseconds();
        Renderer::TakePicture(1280, 720);
        return GetProcessMilliseconds() - start;
    };
    for (auto _ : state) {
        for (int preset = 0; preset < 4; ++preset) {
            milliseconds[preset] += draw(preset) / static_cast<double>(state.max_iterations);
        }
    }
    state.counters["low_ms"] = milliseconds[0];
    state.counters["mid_ms"] = milliseconds[1];
    state.counters["high_ms"] = milliseconds[2];
    state.counters["ultra_ms"] = milliseconds[3];
    state.counters["low_to_high"] = milliseconds[0] / milliseconds[2];
}

BENCHMARK(CompareQualities)->ArgName("view")->DenseRange(0, 2)->Unit(benchmark::kMillisecond)->Iterations(8);

} // namespace
