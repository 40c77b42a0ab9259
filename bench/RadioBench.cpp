// What the radio adds to each frame of a ride, on the main thread: 0.05 ms may it be. Its sound is made on another one.

#include "engine/World.h"
#include "engine/scene/Scene.h"
#include "game/radio/RadioController.h"
#include "game/vehicle/hud/RideHud.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <thread>

namespace {

using namespace engine;
using radio::PlaybackState;
using radio::RadioController;

void HearRadio(benchmark::State& state) {
    World::Clear();
    Scenes::Register(
        {.buildIndex = 904, .name = "radio bench", .build = [](Scene& scene) { vehicle::AddRideHud(scene); }});
    Scenes::Load("radio bench");
    World::StepFor(1.0);
    if (state.range(0) != 0) {
        RadioController::Get()->PlayStationAt(0);
        while (RadioController::Get()->GetState() != PlaybackState::Playing) {
            World::Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    for (auto _ : state) {
        World::Step();
    }
    World::Clear();
}

} // namespace

BENCHMARK(HearRadio)->ArgName("plays")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);
