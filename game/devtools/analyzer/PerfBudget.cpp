/*
 * Grades measured values against limits and picks the limits that fit the device. GetActive finds
 * one shared budget, either from the content folder or built from defaults, and Resolve hands out
 * one of its three tiers by the forced or detected class. The tier comes back as a reference into
 * the budget, so it must not outlive it.
 */
#include "game/devtools/analyzer/PerfBudget.h"

#include "engine/assets/Resources.h"
#include "engine/device/Device.h"
#include "engine/maths/Maths.h"
#include "game/rendering/FrameRateManager.h"

#include <algorithm>

using namespace engine;

namespace devtools {

DATA_ASSET_CODE(PerfBudget)

PerfSeverity PerfThreshold::Grade(float value) const {
    // The higher limit goes first, or it would never be reached: with 90 and 160, a value of 200
    // is critical and 100 a warning. A critical limit of 0 still leaves the warning at work.
    if (critical > 0.0f && value >= critical) {
        return PerfSeverity::Critical;
    }
    return warn > 0.0f && value >= warn ? PerfSeverity::Warning : PerfSeverity::Info;
}

float PerfThreshold::Fill01(float value) const { return critical > 0.0f ? Clamp01(value / critical) : 0.0f; }

int PerfTierBudget::EffectiveTargetFps() const {
    if (rendering::FrameRateGoal::current > 0) {
        return rendering::FrameRateGoal::current;
    }
    // A tier without a usable target counts as 30 fps, which makes a frame budget of 33.3 ms.
    return targetFps < 1 ? 30 : targetFps;
}

float PerfTierBudget::FrameBudgetMs() const { return 1000.0f / static_cast<float>(std::max(EffectiveTargetFps(), 1)); }

PerfBudget& PerfBudget::GetActive() {
    if (!_active) {
        _active = Resources::Load<PerfBudget>(ResourcePath);
    }
    if (!_active) {
        // The defaults are kept as the active budget, so later calls neither load nor build again
        // until SetActive clears it.
        _active = &CreateDefault();
    }
    return *_active;
}

bool PerfBudget::HasAsset() { return static_cast<bool>(Resources::Load<PerfBudget>(ResourcePath)); }

PerfBudget& PerfBudget::CreateDefault() {
    auto& budget = CreateAsset<PerfBudget>("CorvanePerfBudget (defaults)");
    budget.ResetToDefaults();
    return budget;
}

DeviceTier PerfBudget::DetectTier() {
    const DeviceFacts& device = Device::Get();
    const bool isUnknown = device.memoryMegabytes < 1;
    // Unknown memory counts as Mid. Otherwise both limits must be passed: 4096 MB with 4
    // processors is still Low.
    return isUnknown || (device.memoryMegabytes > 3000 && device.processorCount > 4) ? DeviceTier::Mid
                                                                                     : DeviceTier::Low;
}

const PerfTierBudget& PerfBudget::Resolve() const {
    switch (ResolvedTier()) {
    case DeviceTier::High:
        return high;
    case DeviceTier::Low:
        return low;
    default:
        return mid;
    }
}

void PerfBudget::ResetToDefaults() {
    low = {.tierName = "Low  (2–3 GB, 4 cores)",
           .targetFps = 30,
           .memoryBudgetMB = 900,
           .stateChanges = {60, 110},
           .drawCalls = {150, 300},
           .batches = {180, 350},
           .triangles = {250000, 500000},
           .textureMB = {250, 400},
           .gfxMB = {350, 550},
           .gcHeapMB = {90, 180},
           .gcAllocPerFrameKB = {6, 24}};
    // Everything but the name comes from the initialisers in PerfTierBudget, so changing those
    // changes this tier.
    mid = {.tierName = "Mid  (4–6 GB, 6–8 cores)"};
    high = {.tierName = "High (6 GB+, 8 cores)",
            .targetFps = 60,
            .memoryBudgetMB = 2200,
            .stateChanges = {140, 240},
            .drawCalls = {400, 700},
            .batches = {500, 900},
            .triangles = {1200000, 2000000},
            .textureMB = {700, 1100},
            .gfxMB = {900, 1400},
            .gcHeapMB = {220, 400},
            .gcAllocPerFrameKB = {12, 48}};
}

} // namespace devtools
