// What one pass of the update hub costs when its items do nothing.

#include "engine/World.h"
#include "engine/scene/Scene.h"
#include "game/foundation/updates/ManagedUpdateHub.h"

#include <benchmark/benchmark.h>

namespace {

class Idle : public engine::Component, public foundation::IManagedUpdatable {
    COMPONENT(Idle, Component)

public:
    void ManagedUpdate(float deltaTime) override { benchmark::DoNotOptimize(deltaTime); }
};
COMPONENT_CODE(Idle)

void UpdateHubPass(benchmark::State& state) {
    engine::World::Clear();
    for (int i = 0; i < state.range(0); ++i) {
        foundation::ManagedUpdateHub::Register(&engine::SceneObject::Create("Idle").AddComponent<Idle>());
    }
    for (auto _ : state) {
        engine::World::Step(0.0); // no physics step: the frame pass, and an empty late pass
    }
    engine::World::Clear();
}
BENCHMARK(UpdateHubPass)->Arg(0)->Arg(500)->Unit(benchmark::kMicrosecond);

} // namespace
