// Tweens as a full menu has them, and far more.

#include "engine/World.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Scene.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace {

void ThousandTweens(benchmark::State& state) {
    World::Clear();
    for (int i = 0; i < state.range(0); ++i) {
        // One way takes 1 s, or 1,000 of the steps below; looping without end keeps the tweens at
        // work however many steps are measured.
        LocalMoveTo(SceneObject::Create("Card"), {1, 2, 3}, 1.0f).SetLoops(-1, LoopKind::PingPong);
    }
    // Untimed, so that the tweens' first frame isn't measured.
    World::Step();
    for (auto _ : state) {
        World::Step(0.001);
    }
    World::Clear();
}
BENCHMARK(ThousandTweens)
    ->Name("a frame without tweens, and with 1,000")
    ->Arg(0)
    ->Arg(1000)
    ->Unit(benchmark::kMicrosecond);

} // namespace
