// What people cost: a frame in which sixty wait at a stand, get into the bus, and ride in it.

#include "engine/World.h"
#include "engine/assets/Resources.h"
#include "game/people/StandBus.h"
#include "game/people/boarding/BusInterior.h"
#include "game/people/passengers/PassengerSpawnSystem.h"
#include "game/people/passengers/PassengerTemplates.h"
#include "game/world/builders/BusAssembly.h"

#include <benchmark/benchmark.h>

using namespace engine;
using namespace people;

static void StepStand(benchmark::State& state, bool isOpen, bool isAboard = false) {
    World::Clear();
    GridData::Dispose();
    RegisterPassengerTemplates();
    SceneObject& object = SceneObject::Create("Bus");
    AddBusInterior(object, world::GetBusModel());
    auto& bus = object.AddComponent<StandBus>();
    auto& stand = SceneObject::Create("Stand").AddComponent<PassengerSpawnSystem>();
    stand.GetObject().SetPosition({-6, 0, 2});
    stand._poolData = Resources::Load<NPCPoolData>(passengerPool);
    stand._spawnSpread = 0;
    stand.SpawnPassengers(&bus, 60, isAboard);
    bus.SetBusState(vehicle::BusState::AtStopPoint);
    bus.SetDoorOpen(isOpen);
    for (int i = 0; i < 600; ++i) { // ten seconds: the first ones are on their way to their seats
        World::Step();
    }
    for (auto _ : state) {
        World::Step();
    }
}

static void SixtyWait(benchmark::State& state) { StepStand(state, false); }
static void SixtyGetIn(benchmark::State& state) { StepStand(state, true); }
static void SixtyRide(benchmark::State& state) { StepStand(state, false, true); }

BENCHMARK(SixtyWait)->Unit(benchmark::kMicrosecond)->Iterations(600);
BENCHMARK(SixtyGetIn)->Unit(benchmark::kMicrosecond)->Iterations(600);
BENCHMARK(SixtyRide)->Unit(benchmark::kMicrosecond)->Iterations(600);
