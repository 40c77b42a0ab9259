#pragma once
// BoundAnalyzer: what a frame has to wait for, in words that a developer can act on.

#include "game/devtools/analyzer/PerfBudget.h"
#include "game/devtools/analyzer/PerfSample.h"

#include <string>
#include <string_view>

namespace devtools {

GAME_ENUM(PerfBound, int, Unknown, PresentLimited, CpuMain, CpuRender, Gpu, Mixed)

struct BoundResult {
    PerfBound bound = PerfBound::Unknown;
    float confidence = 0.0f; // 0..1
    std::string headline = {};
    std::string detail = {};
    std::string advice = {};
    // As measured; -1 is missing.
    float cpuMainBusyMs = 0.0f;
    float cpuRenderMs = 0.0f;
    float gpuMs = 0.0f;
    float presentWaitMs = 0.0f;
    float frameMs = 0.0f;
    float budgetMs = 0.0f;
    float criticalPathMs = 0.0f; // of the longest stage
};

class BoundAnalyzer {
public:
    // Without a tier a frame may take 33.3 ms. A suspect graphics card has no say.
    static BoundResult Analyze(const PerfSample& smoothed, const PerfTierBudget* tier, bool isGpuTimingSuspect);

    static std::string Ms(float milliseconds);
    static std::string_view ShortLabel(PerfBound bound);
};

} // namespace devtools
