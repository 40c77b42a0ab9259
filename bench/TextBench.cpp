// Texts as screens have them: laid out whenever they change.

#include "engine/text/TextLayout.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace {

void TwentyLines(benchmark::State& state) {
    std::vector<std::string> texts;
    for (int i = 0; i < 20; ++i) {
        // Each line mixes bold tags and three scripts: Latin, Devanagari and Tamil.
        texts.push_back("Stop " + std::to_string(i) + ": <b>केंद्रीय बस अड्डा</b> leaves at 10:45 for திருச்சி");
    }
    TextStyle style;
    style.isAutoSized = state.range(0) != 0;
    for (auto _ : state) {
        // The texts stay the same from one iteration to the next, and the time reported is for all
        // twenty, not for one.
        for (const std::string& text : texts) {
            benchmark::DoNotOptimize(TextLayout::Make(text, style, {600, 40}));
        }
    }
}
BENCHMARK(TwentyLines)->Name("20 known lines laid out, without and with auto-size")->Arg(0)->Arg(1);

} // namespace
