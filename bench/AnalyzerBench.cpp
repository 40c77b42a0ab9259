// What the performance analyzer adds to each frame, hidden and shown: 0.02 ms and 0.2 ms may it be, rows of a recorded
// table included, and all that the processor does to draw it.

#include "engine/World.h"
#include "engine/core/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasRenderer.h"
#include "game/devtools/analyzer/PerfMonitor.h"

#include <benchmark/benchmark.h>

namespace {

using namespace engine;
using devtools::PerfHudMode;
using devtools::PerfMonitor;

// In a world without anything else; -1 is without the analyzer, too. Frames of 250 ms are those in which it makes all
// texts and graphs anew.
void AnalyzeFrames(benchmark::State& state) {
    World::Clear();
    const auto mode = static_cast<int>(state.range(0));
    if (mode >= 0) {
        PerfMonitor::Bootstrap();
        PerfMonitor::GetInstance()->SetMode(static_cast<PerfHudMode>(mode));
        PerfMonitor::GetInstance()->GetRecorder().AutoCensus = false;
        PerfMonitor::GetInstance()->Record(state.range(1) != 0 ? 1e6f : 0.0f, "Bench");
    }
    World::StepFor(40.0); // until it has all the frames that it keeps
    int frame = 0;
    for (auto _ : state) {
        const double change = 1.0 + 0.1 * (frame++ % 7); // or all numbers would stay as they are
        World::Step(static_cast<double>(state.range(2)) / 1000 * change);
        if (mode > 0) {
            CanvasRenderer::Paint(*PerfMonitor::GetInstance()->GetComponent<Canvas>());
        }
    }
    World::Clear();
}

} // namespace

BENCHMARK(AnalyzeFrames)
    ->ArgNames({"mode", "records", "ms"})
    ->Args({-1, 0, 16})
    ->Args({0, 0, 16})
    ->Args({1, 0, 16})
    ->Args({2, 0, 16})
    ->Args({0, 0, 250})
    ->Args({2, 0, 250})
    ->Args({0, 1, 16})
    ->Unit(benchmark::kMicrosecond);
