/*
 * Works out the main thread's time without its wait and writes a sample as one table row.
 */
#include "game/devtools/analyzer/PerfSample.h"

#include "engine/core/Format.h"

#include <algorithm>

namespace devtools {

float PerfSample::CpuMainBusyMs() const {
    if (!Has(cpuMainMs) || !Has(cpuPresentWaitMs)) {
        return cpuMainMs;
    }
    // A negative difference would read as Missing, so 8 - 9 gives 0 and not -1.
    return std::max(cpuMainMs - cpuPresentWaitMs, 0.0f);
}

std::string PerfSample::F(float value) { return Has(value) ? engine::FormatNumber(value, "0.###") : std::string(); }

void PerfSample::AppendCsvRow(std::string& text) const {
    text += std::to_string(frame) + ',' + F(time);
    for (const auto field : measuredFields) {
        text += ',' + F(this->*field);
    }
}

} // namespace devtools
