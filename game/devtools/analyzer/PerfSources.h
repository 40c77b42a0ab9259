#pragma once
// Where the numbers of a PerfSample come from: FrameTimingSource tells who was busy for how long, PerfCounters what was
// drawn and how much memory is in use.

#include "game/devtools/analyzer/PerfSample.h"

#include "engine/core/FrameTimer.h"

#include <optional>

namespace devtools {

class FrameTimingSource {
public:
    bool IsAvailable() const { return _everProducedData; }
    // Nothing came for so long that nothing will.
    bool IsLikelyDisabled() const { return !_everProducedData && _consecutiveEmptyPolls >= GiveUpAfterEmptyPolls; }
    // Some graphics cards tell how late a picture is done, and not how long it took.
    bool IsGpuTimingSuspect() const { return _gpuSuspect; }

    // The sample's frameMs must be there.
    void Fill(PerfSample& sample) { Fill(sample, engine::FrameTimer::GetNewest()); }
    void Fill(PerfSample& sample, const std::optional<engine::FrameTimings>& timings);

private:
    static constexpr float GpuPlausibleFrameRatio = 1.25f;
    static constexpr int GpuJudgeWindow = 240; // samples
    static constexpr int GiveUpAfterEmptyPolls = 120;
    static constexpr float UpperSanityMs = 1000.0f;

    static float KeepPlausible(double milliseconds);
    void JudgeGpu(const PerfSample& sample);

    int _consecutiveEmptyPolls = 0;
    bool _everProducedData = false;
    int _gpuChecked = 0;
    int _gpuImplausible = 0;
    bool _gpuSuspect = false;
};

class PerfCounters {
public:
    bool AreRenderCountersAvailable() const { return _hasRenderCounters; }
    bool AreMemoryCountersAvailable() const { return _memoryFile >= 0; }

    PerfCounters() = default;
    ~PerfCounters() { Dispose(); }
    PerfCounters(const PerfCounters&) = delete;
    PerfCounters& operator=(const PerfCounters&) = delete;

    void Start();
    void Fill(PerfSample& sample); // starts if need be
    void Dispose();

private:
    void FillRenderCounters(PerfSample& sample);
    void FillMemory(PerfSample& sample) const;

    bool _started = false;
    bool _hasRenderCounters = false;
    int _memoryFile = -1; // stays open: reading it again is all that a frame costs
};

} // namespace devtools
