// What a picture of a ride takes in dry weather and in full rain, by day and at night: rain may cost half as much
// again. "user" is the processor time of all threads for the quickest frame; without a graphics card they also draw.
// The time by the clock says something on an idle machine only.

#include "bench/ProcessorTime.h"
#include "engine/World.h"
#include "engine/core/Console.h"
#include "engine/core/Files.h"
#include "engine/core/Random.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "game/StartUp.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/GameManager.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/WeatherBridge.h"
#include "game/vehicle/mirrors/MirrorRefereces.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <filesystem>

using namespace engine;
using gameflow::GameManager;

namespace {

void Run(const char* command) {
    std::string output;
    Console::Run(command, output);
}

constexpr const char* qualities[] = {"quality Low", "quality Mid", "quality High", "quality Ultra"};

// The bus stands at the stand of a large city.
void BeginRide() {
    Files::SetDataFolder(std::filesystem::temp_directory_path() / "busgame-bench");
    World::Clear();
    StartUp::Run(StartUpWave::Registration);
    Random::Shared().Seed(5);
    StartUp::Run(StartUpWave::BeforeFirstScene);
    foundation::SettingsSaveData::Change([](foundation::SettingsSaveData& settings) {
        settings.graphicsSaveData.Preset = foundation::QualityPreset::High;
    });
    Scenes::Load("boot");
    World::Step();
    StartUp::Run(StartUpWave::AfterFirstScene);
    World::StepFor(5);
    Run("ride.start Chennai Vellore");
    World::StepFor(60, [] {
        const Ref<GameManager> ride = GameManager::GetInstance();
        return ride && ride->GetPhase() >= gameflow::BootPhase::AwaitingIgnition &&
               !gameflow::BundleSceneLoader::GetInstance()->IsLoadingScreenOpen();
    });
    Run("key E"); // starts the engine, which ends the look at the bus from outside
    World::StepFor(5);
}

void DrawRide(benchmark::State& state) {
    if (!GameManager::GetInstance()) {
        BeginRide();
    }
    const bool isInside = state.range(0) != 0, rains = state.range(1) != 0, isNight = state.range(2) != 0;
    Run(rains ? "ride.weather HeavyRain" : "ride.weather Clear");
    sky::WeatherBridge::SetTimeOfDay(isNight ? 21.0f : 12.0f);
    Run(isInside ? "camera.view Interior" : "camera.view Chase");
    World::StepFor(12);              // drops gather on the glass
    Renderer::TakePicture(640, 360); // the first one brings everything to the graphics card
    double quickest = infinity;
    for (auto _ : state) {
        const double began = GetUserMilliseconds();
        World::Step();
        Renderer::TakePicture(640, 360);
        quickest = std::min(quickest, GetUserMilliseconds() - began);
    }
    state.counters["user"] = quickest;
    state.counters["draws"] = Renderer::GetCounters().draws;
}

// Until it is there: reading waits for all that draw. What reading itself takes doesn't count.
double MeasureMirror(Camera& mirror) {
    const double began = GetUserMilliseconds();
    mirror.RenderNow();
    mirror.target->Read();
    const double drawn = GetUserMilliseconds();
    mirror.target->Read();
    return (drawn - began) - (GetUserMilliseconds() - drawn);
}

// What the mirror beside the driver takes, as a share of a picture without it: it may be a tenth.
void DrawMirror(benchmark::State& state) {
    if (!GameManager::GetInstance()) {
        BeginRide();
    }
    Run("ride.weather Clear");
    Run(qualities[state.range(0)]);
    sky::WeatherBridge::SetTimeOfDay(state.range(1) != 0 ? 21.0f : 12.0f);
    Run("camera.view Interior");
    World::StepFor(5);
    vehicle::MirrorRefereces& mirrors = *Scenes::FindFirst<vehicle::MirrorRefereces>();
    mirrors.SetCamStatus(false);
    Camera& mirror = *mirrors.GetMirrorCameras().back();
    double quickest = infinity, quickestMirror = infinity;
    for (auto _ : state) {
        World::Step();
        const double began = GetUserMilliseconds();
        Renderer::TakePicture(1280, 720);
        quickest = std::min(quickest, GetUserMilliseconds() - began);
        quickestMirror = std::min(quickestMirror, MeasureMirror(mirror));
    }
    state.counters["share"] = quickestMirror / quickest;
    state.counters["mirror"] = quickestMirror;
    state.counters["draws"] = Renderer::GetCounters().draws;
    state.counters["triangles"] = Renderer::GetCounters().triangles;
    Run("quality High");
}

// From behind the moving bus in heavy rain, where its wheels throw water.
void DrawSpray(benchmark::State& state) {
    if (!GameManager::GetInstance()) {
        BeginRide();
    }
    Run(qualities[state.range(0)]);
    Run("ride.weather HeavyRain");
    sky::WeatherBridge::SetTimeOfDay(state.range(1) != 0 ? 21.0f : 12.0f);
    Run("ride.visit Tile 1");
    Run("ride.drive");
    Run("camera.view Chase");
    World::StepFor(13);
    double quickest = infinity;
    for (auto _ : state) {
        World::StepFor(0.1);
        const double began = GetUserMilliseconds();
        Renderer::TakePicture(1280, 720);
        quickest = std::min(quickest, GetUserMilliseconds() - began);
    }
    state.counters["user"] = quickest;
    state.counters["draws"] = Renderer::GetCounters().draws;
    Run("quality High");
}

BENCHMARK(DrawMirror)
    ->ArgNames({"quality", "night"})
    ->ArgsProduct({{0, 1, 2, 3}, {0, 1}})
    ->Unit(benchmark::kMillisecond)
    ->Iterations(20)
    ->UseRealTime();

// The days come first: in the evening the cabin's lights go on, and stay on.
BENCHMARK(DrawRide)
    ->ArgNames({"inside", "rain", "night"})
    ->ArgsProduct({{0, 1}, {0, 1}, {0, 1}})
    ->Unit(benchmark::kMillisecond)
    ->Iterations(20)
    ->UseRealTime();

BENCHMARK(DrawSpray)
    ->ArgNames({"quality", "night"})
    ->ArgsProduct({{0, 2}, {0, 1}})
    ->Unit(benchmark::kMillisecond)
    ->Iterations(20)
    ->UseRealTime();

} // namespace
