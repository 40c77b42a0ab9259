#pragma once
// InsightEngine: what a developer should know about the last frames and what to do about it, the worst first. Made anew
// only when the numbers have changed enough to say something else.

#include "game/devtools/analyzer/BoundAnalyzer.h"
#include "game/devtools/analyzer/PerfHistory.h"

#include <string>
#include <string_view>
#include <vector>

namespace devtools {

// Bits.
GAME_ENUM(PerfAffects, int, None = 0, CpuMain = 1, CpuRender = 2, Gpu = 4, Ram = 8)

constexpr PerfAffects operator|(PerfAffects a, PerfAffects b) {
    return static_cast<PerfAffects>(static_cast<int>(a) | static_cast<int>(b));
}

struct PerfInsight {
    PerfSeverity severity = PerfSeverity::Info;
    PerfAffects affects = PerfAffects::None;
    std::string title;
    std::string effect;
    std::string action;
    bool hasMeter = false;
    float value = 0.0f;
    float warn = 0.0f;
    float critical = 0.0f;

    float Fill01() const { return hasMeter ? PerfThreshold{warn, critical}.Fill01(value) : 0.0f; }
};

class InsightEngine {
public:
    InsightEngine() { _insights.reserve(16); }

    // True when the list is a new one. Both pointers may be null.
    bool Rebuild(const PerfSample& smoothed, PerfHistory* history, const PerfTierBudget* tier, const BoundResult& bound,
                 const PerfCapabilities& capabilities, const PerfModeSplit& split, const PerfSample& lowModeRender);

    const std::vector<PerfInsight>& GetInsights() const { return _insights; }
    int GetCriticalCount() const { return _criticalCount; }
    int GetWarningCount() const { return _warningCount; }

    static std::string FormatCount(float count);               // "250k"
    static std::string_view AffectsLabel(PerfAffects affects); // "CPU-Main · RAM"

private:
    std::vector<PerfInsight> _insights;
    std::uint32_t _signature = 0;
    bool _built = false;
    int _criticalCount = 0;
    int _warningCount = 0;
};

} // namespace devtools
