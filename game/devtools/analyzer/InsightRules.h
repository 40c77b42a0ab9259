#pragma once
// InsightRules: what InsightEngine knows about frames, one rule a method. Each adds an insight, or none when it has
// nothing to say.

#include "game/devtools/analyzer/InsightEngine.h"

namespace devtools {

struct InsightRules {
    std::vector<PerfInsight>& insights;
    const PerfSample& sample;
    const PerfSample& render; // the same, or of the cheaper kind of frames where there are two
    PerfHistory* history;     // may be null
    const PerfTierBudget& tier;
    const BoundResult& bound;

    void AddCapabilities(const PerfCapabilities& capabilities);
    void AddTwoPopulations(const PerfModeSplit& split);
    void AddFrameRate();
    void AddStateChanges();
    void AddBatching();
    void AddGeometry();
    void AddShadows();
    void AddAllocation();
    void AddMemory();
    void AddSpikes();
    void AddThermalDrift();

private:
    void Add(PerfSeverity severity, PerfAffects affects, std::string title, std::string effect, std::string action);
    // With a meter, and as severe as it shows.
    void AddGraded(float value, PerfThreshold threshold, PerfAffects affects, std::string title, std::string effect,
                   std::string action);
    void AddProcessMemory();
};

} // namespace devtools
