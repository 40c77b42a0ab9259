// What it costs to paint a bus anew: while a finger moves on the colours, and while the company's name is written.

#include "engine/World.h"
#include "game/world/builders/BusAssembly.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace {

// Times WearLivery on a paint that is made once, first with other colours in each pass and then
// with another name. The livery is changed before each call, so that no pass repeats the last one,
// and making the measures and the paint is not timed.
void AnotherColor(benchmark::State& state) {
    const world::BusMeasures measures{world::BusDesign()};
    world::BusLivery livery{.name = "Marigold Travels", .shortName = "MT", .website = "www.marigoldtravels.com"};
    const auto paint = world::MakeBusPaint(livery, measures);
    for (auto _ : state) {
        // The red of the body serves as the hue of the pattern, so the one number that moves below
        // changes both colours.
        livery.SetPatternColor(Color::FromHsv(livery.body.r, 0.8f, 0.7f));
        livery.body.r = livery.body.r > 0.9f ? 0.0f : livery.body.r + 0.01f;
        world::WearLivery(*paint, livery, measures);
    }
}
BENCHMARK(AnotherColor)->Name("another colour for a bus");

void AnotherName(benchmark::State& state) {
    const world::BusMeasures measures{world::BusDesign()};
    world::BusLivery livery{.name = "Marigold Travels", .shortName = "MT", .website = "www.marigoldtravels.com"};
    const auto paint = world::MakeBusPaint(livery, measures);
    int number = 0;
    for (auto _ : state) {
        // The number only grows, so no name comes twice in a run.
        livery.name = "Marigold " + std::to_string(++number);
        world::WearLivery(*paint, livery, measures);
    }
}
BENCHMARK(AnotherName)->Name("another name on a bus")->Unit(benchmark::kMillisecond);

} // namespace
