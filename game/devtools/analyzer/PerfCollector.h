#pragma once
// PerfCollector: takes a sample of each frame, keeps the newest, smooths them, and now and then asks what they mean.
//
//   PerfCollector collector(PerfCollector::DefaultCapacity);
//   collector.Tick(seconds);                  // each frame
//   collector.GetSmoothed().frameMs ...       // what a display shows
//   collector.GetBound().headline ...

#include "game/devtools/analyzer/BoundAnalyzer.h"
#include "game/devtools/analyzer/InsightEngine.h"
#include "game/devtools/analyzer/PerfHistory.h"
#include "game/devtools/analyzer/PerfSources.h"

#include "engine/core/Event.h"

namespace devtools {

class PerfCollector {
public:
    static constexpr int DefaultCapacity = 1800; // samples
    static constexpr int DefaultWarmupSamples = 10;

    explicit PerfCollector(int capacity) : _history(capacity) {}

    float AnalysisInterval = 0.4f;            // seconds
    float SmoothingTau = 0.5f;                // seconds
    int WarmupSamples = DefaultWarmupSamples; // neither kept nor smoothed: a start is no usual frame
    engine::Ref<PerfBudget> Budget;           // none is the active one

    void Start();
    void Tick(float seconds);
    void Analyze(); // done by Tick, too
    void Dispose(); // the next Tick starts anew; what was gathered stays

    engine::Event<> InsightsChanged;

    PerfHistory& GetHistory() { return _history; }
    const PerfSample& GetLatest() const { return _latest; }
    const PerfSample& GetSmoothed() const { return _smoothed; }
    const BoundResult& GetBound() const { return _bound; }
    const InsightEngine& GetInsights() const { return _insights; }
    const PerfCapabilities& GetCapabilities() const { return _capabilities; }
    const PerfModeSplit& GetRenderSplit() const { return _renderSplit; }
    const PerfSample& GetLowModeRender() const { return _lowModeRender; }
    const PerfBudget& GetBudget() const { return Budget ? *Budget : PerfBudget::GetActive(); }
    const PerfTierBudget& GetTier() const { return GetBudget().Resolve(); }
    // Of a frame: of a Tick, and of whoever shows what it knows.
    float GetSelfCostMs() const { return _selfCostMs; }
    void AddSelfCost(float milliseconds) { _costOfOthers += milliseconds; } // counts with the next Tick
    int GetSampleCount() const { return _sampleCount; }

    static PerfSample Blend(const PerfSample& previous, const PerfSample& current, float weight);

private:
    static float E(float previous, float current, float weight);
    PerfSample Measure(float seconds);
    void Keep(const PerfSample& sample, float seconds);
    void RefreshCapabilities();

    PerfCounters _counters;
    FrameTimingSource _frameTiming;
    PerfHistory _history;
    InsightEngine _insights;
    float _analysisTimer = 0.0f;
    bool _started = false;
    bool _hasSmoothed = false;
    int _warmupRemaining = 0;
    PerfSample _latest;
    PerfSample _smoothed;
    PerfModeSplit _renderSplit;
    PerfSample _lowModeRender;
    BoundResult _bound;
    PerfCapabilities _capabilities;
    float _selfCostMs = 0.0f;
    float _costOfOthers = 0.0f; // since the last Tick
    int _sampleCount = 0;
};

} // namespace devtools
