/*
 * Turns smoothed performance figures into a list of advice sorted worst first, and leaves the list
 * alone while nothing has moved enough to matter. Rebuild hashes the rounded inputs, compares the
 * result with the last one, and on a change clears the list, lets the rules append to it one after
 * another, then sorts and counts. Two static helpers make display text from counts and flag sets.
 */
#include "game/devtools/analyzer/InsightEngine.h"

#include "engine/core/Format.h"
#include "game/devtools/analyzer/InsightRules.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <tuple>

using engine::Format;

namespace devtools {

// Changes when a value has moved by about a step of its own.
static std::uint32_t MakeSignature(const PerfSample& sample, const PerfTierBudget& tier, const BoundResult& bound,
                                   const PerfCapabilities& capabilities, const PerfModeSplit& split) {
    std::uint32_t signature = 17;
    const auto add = [&signature](int term) { signature = signature * 31 + static_cast<std::uint32_t>(term); };
    // Rounding to a step hides jitter: at a step of 0.5 a frame of 16.6 ms gives 33 and one of
    // 16.8 ms gives 34. A missing reading adds -1, so a figure that comes or goes changes the
    // signature too.
    const auto addStep = [&add](float value, float step) {
        add(PerfSample::Has(value) ? static_cast<int>(std::nearbyint(value / step)) : -1);
    };
    add(static_cast<int>(bound.bound));
    add(split.detected);
    addStep(split.lowMean, 10);
    addStep(split.highMean, 10);
    addStep(sample.frameMs, 0.5f);
    addStep(sample.stateChanges, 5);
    addStep(sample.batches, 10);
    addStep(sample.drawCalls, 10);
    addStep(sample.triangles, 25000);
    addStep(sample.shadowCasters, 10);
    addStep(sample.gcAllocKB, 1);
    addStep(sample.systemUsedMB, 8);
    addStep(sample.textureMB, 8);
    addStep(sample.gcUsedMB, 4);
    addStep(sample.cpuRenderMs, 0.5f);
    add(tier.EffectiveTargetFps());
    // Weights 1, 2, 4 and 8 give each combination of the four flags its own number.
    add(capabilities.renderCounters + 2 * capabilities.frameTimings + 4 * capabilities.frameTimingsLikelyDisabled +
        8 * capabilities.editorSampling);
    return signature;
}

bool InsightEngine::Rebuild(const PerfSample& smoothed, PerfHistory* history, const PerfTierBudget* tier,
                            const BoundResult& bound, const PerfCapabilities& capabilities, const PerfModeSplit& split,
                            const PerfSample& lowModeRender) {
    static const PerfTierBudget usualTier;
    const PerfTierBudget& limits = tier ? *tier : usualTier;
    const std::uint32_t signature = MakeSignature(smoothed, limits, bound, capabilities, split);
    // _built forces the first build, since a hash could equal the initial 0.
    if (_built && signature == _signature) {
        return false;
    }
    _signature = signature;
    _built = true;
    _insights.clear();
    // With two draw modes the rules take render figures from the low one; the rest stays smoothed.
    InsightRules rules{_insights, smoothed, split.detected ? lowModeRender : smoothed, history, limits, bound};
    rules.AddCapabilities(capabilities);
    rules.AddTwoPopulations(split);
    rules.AddFrameRate();
    rules.AddStateChanges();
    rules.AddBatching();
    rules.AddGeometry();
    rules.AddShadows();
    rules.AddAllocation();
    rules.AddMemory();
    rules.AddSpikes();
    rules.AddThermalDrift();
    // Relies on severity values rising with gravity. Entries without a meter fill 0 and so follow
    // fuller ones of equal severity; ties keep the order of the rules above.
    std::ranges::stable_sort(_insights, std::greater(),
                             [](const PerfInsight& insight) { return std::tuple(insight.severity, insight.Fill01()); });
    _criticalCount = static_cast<int>(std::ranges::count(_insights, PerfSeverity::Critical, &PerfInsight::severity));
    _warningCount = static_cast<int>(std::ranges::count(_insights, PerfSeverity::Warning, &PerfInsight::severity));
    return true;
}

std::string InsightEngine::FormatCount(float count) {
    if (!PerfSample::Has(count)) {
        return "—";
    }
    if (count >= 1e6f) {
        return Format("{0:0.0}M", count / 1e6f);
    }
    return count >= 1e3f ? Format("{0:0}k", count / 1e3f) : Format("{0:0}", count);
}

std::string_view InsightEngine::AffectsLabel(PerfAffects affects) {
    // Built once for the 16 flag sets, so the returned view stays valid after the call; 9 gives
    // "CPU-Main · RAM" and 0 an empty text.
    static const std::array<std::string, 16> labels = [] {
        constexpr std::string_view names[] = {"CPU-Main", "CPU-Render", "GPU", "RAM"};
        std::array<std::string, 16> made;
        for (std::size_t flags = 0; flags < made.size(); ++flags) {
            for (std::size_t bit = 0; bit < std::size(names); ++bit) {
                if (flags >> bit & 1) {
                    made[flags] += made[flags].empty() ? "" : " · ";
                    made[flags] += names[bit];
                }
            }
        }
        return made;
    }();
    return labels[static_cast<std::size_t>(affects) & 15];
}

} // namespace devtools
