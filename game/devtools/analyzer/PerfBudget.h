#pragma once
// PerfBudget: what a frame may cost on each class of device, and from where on it is too much.
//
//   const PerfTierBudget& tier = PerfBudget::GetActive().Resolve();
//   if (tier.batches.Grade(sample.batches) == PerfSeverity::Critical) ...

#include "engine/assets/DataAsset.h"
#include "engine/core/Enum.h"
#include "engine/core/Fields.h"
#include "engine/core/Object.h"

#include <string>

namespace devtools {

GAME_ENUM(PerfSeverity, int, Info, Warning, Critical)
GAME_ENUM(DeviceTier, int, Auto, Low, Mid, High)

// A limit of 0 is switched off.
struct PerfThreshold {
    float warn = 0.0f;
    float critical = 0.0f;
    RECORD(PerfThreshold, warn, critical)

    PerfSeverity Grade(float value) const;
    float Fill01(float value) const; // of a bar that is full at the critical value
};

struct PerfTierBudget {
    std::string tierName = "Mid";
    int targetFps = 30;
    float memoryBudgetMB = 1400.0f; // of the whole process
    // Of each frame.
    PerfThreshold stateChanges{90, 160};
    PerfThreshold drawCalls{250, 450};
    PerfThreshold batches{300, 550};
    PerfThreshold triangles{500000, 900000};
    PerfThreshold textureMB{400, 650};
    PerfThreshold gfxMB{600, 900};
    PerfThreshold gcHeapMB{150, 300};
    PerfThreshold gcAllocPerFrameKB{8, 32};
    RECORD(PerfTierBudget, tierName, targetFps, memoryBudgetMB, stateChanges, drawCalls, batches, triangles, textureMB,
           gfxMB, gcHeapMB, gcAllocPerFrameKB)

    int EffectiveTargetFps() const; // what the game aims at now, or else the tier's own
    float FrameBudgetMs() const;
};

class PerfBudget : public engine::DataAsset {
    DATA_ASSET(PerfBudget, DataAsset)

public:
    static constexpr const char* ResourcePath = "CorvanePerfBudget";

    DeviceTier forceTier = DeviceTier::Auto;
    PerfTierBudget low;
    PerfTierBudget mid;
    PerfTierBudget high;

    // That of the content folder, or else the usual one.
    static PerfBudget& GetActive();
    static void SetActive(engine::Ref<PerfBudget> budget) { _active = budget; }
    static bool HasAsset();
    static PerfBudget& CreateDefault();

    static DeviceTier DetectTier(); // never High: that one has to be forced
    DeviceTier ResolvedTier() const { return forceTier == DeviceTier::Auto ? DetectTier() : forceTier; }
    const PerfTierBudget& Resolve() const;
    void ResetToDefaults();

    FIELDS(forceTier, low, mid, high)

private:
    static inline engine::Ref<PerfBudget> _active;
};

} // namespace devtools
