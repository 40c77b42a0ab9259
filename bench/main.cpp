// Runs the benchmarks that were asked for.

#include "engine/World.h"

#include <benchmark/benchmark.h>

int main(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    if (benchmark::ReportUnrecognizedArguments(argc, argv)) {
        return 1;
    }
    benchmark::RunSpecifiedBenchmarks();
    engine::World::Clear(); // some leave a ride to the next one, and it must go before what it needs
    return 0;
}
