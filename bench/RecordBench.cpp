// A player's record as it is saved after every purchase: about 20 KB of text.

#include "engine/core/Format.h"
#include "engine/core/Json.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace record_bench {

// Measures turning a nested garage into JSON text and back, and apart from that the filling of a
// text with numbers. The default values of the members are the test data: a default Garage has 30
// buses with ten parts each, so 300 parts are written. Writing and reading both start from such a
// garage and so deal with the same text.
struct Part {
    int id = 0;
    float wear = 0.25f;
    std::string paint = "FF8800FF";
    RECORD(Part, id, wear, paint)
};

struct Bus {
    std::string uniqueId = "3f2504e0-4f89-41d3-9a0c-0305e82c3301";
    int model = 7;
    double distanceInMetres = 125'000.5;
    bool isOwned = true;
    // An int doesn't turn into a Part, so the braces give a count: ten default parts.
    std::vector<Part> parts{10};
    RECORD(Bus, uniqueId, model, distanceInMetres, isOwned, parts)
};

struct Garage {
    std::vector<Bus> buses{30};
    RECORD(Garage, buses)
};

static void WriteRecord(benchmark::State& state) {
    const Garage garage;
    std::size_t length = 0;
    for (auto _ : state) {
        length = ToJson(garage).Print().size();
        benchmark::DoNotOptimize(length);
    }
    state.counters["characters"] = static_cast<double>(length);
}
BENCHMARK(WriteRecord)->Name("a garage of 30 buses written")->Unit(benchmark::kMicrosecond);

static void ReadRecord(benchmark::State& state) {
    // Made once before the loop, so that writing isn't timed here.
    const std::string text = ToJson(Garage()).Print();
    for (auto _ : state) {
        Json json;
        std::string error;
        // It starts with its 30 default buses, so making and freeing them is part of the time.
        Garage garage;
        if (!Json::TryParse(text, json, error) || !FromJson(json, garage, error)) {
            state.SkipWithError(error.c_str());
        }
        benchmark::DoNotOptimize(garage);
    }
}
BENCHMARK(ReadRecord)->Name("a garage of 30 buses read")->Unit(benchmark::kMicrosecond);

static void FormatTexts(benchmark::State& state) {
    for (auto _ : state) {
        benchmark::DoNotOptimize(Format("{0} of {1:N0} km, {2:F1}%", 3, 12'500, 7.25f));
    }
}
BENCHMARK(FormatTexts)->Name("a text with three numbers");

} // namespace record_bench
