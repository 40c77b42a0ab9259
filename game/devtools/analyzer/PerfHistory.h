#pragma once
// PerfHistory: the newest samples, and what they say together. Whatever takes a count looks at so many of the newest.
// Main thread only: the questions share one buffer.

#include "game/devtools/analyzer/PerfSample.h"

#include <functional>
#include <span>
#include <vector>

namespace devtools {

struct PerfStats {
    float min = -1.0f;
    float max = -1.0f;
    float avg = -1.0f;
    float p50 = -1.0f;
    float p95 = -1.0f;
    float p99 = -1.0f;
    int count = 0; // values that were there

    bool IsValid() const { return count > 0; }
};

// Frames of two kinds, as where two views are drawn in turn: their average would fit none of them.
struct PerfModeSplit {
    bool detected = false;
    float lowMean = 0.0f;
    float highMean = 0.0f;
    int lowCount = 0;
    int highCount = 0;
    float threshold = 0.0f;
    PerfField field = PerfField::FrameMs;

    int GetTotal() const { return lowCount + highCount; }
    float GetRatio() const { return lowMean > 0.0f ? highMean / lowMean : 0.0f; }
    float GetHighShare() const;
    // 2 to 4 when the high ones are so many times the low ones, almost exactly; else 0.
    int GetMultiple() const;
};

class PerfHistory {
public:
    explicit PerfHistory(int capacity);

    int GetCount() const { return _count; }
    void Add(const PerfSample& sample);
    PerfSample GetItem(int index) const; // 0 is the oldest; an empty one beyond both ends
    static float Get(const PerfSample& sample, PerfField field);
    float Get(int index, PerfField field) const { return Get(GetNewest(_count - 1 - index), field); } // of one there is

    PerfStats Aggregate(PerfField field, int count);
    // Between the two nearest of sorted values; `share` is 0..1.
    static float Percentile(std::span<const float> sorted, float share);
    float AverageFps(int count);
    float OnePercentLowFps(int count); // what the slowest hundredth of the frames runs at
    PerfModeSplit DetectModes(PerfField field, int count);
    // What the renderer counted in the low ones, on average.
    PerfSample LowModeRenderMeans(int count, const PerfModeSplit& split) const;

private:
    static constexpr int MinSamplesForSplit = 24;
    static constexpr float MinClusterShare = 0.15f;
    static constexpr float MinGapFraction = 0.5f;
    static constexpr float MinSeparation = 1.25f;

    const PerfSample& GetNewest(int back) const; // 0 is the newest
    // Sorted, without what is missing; valid until the next question.
    std::span<const float> Sort(PerfField field, int count);

    std::vector<PerfSample> _ring;
    int _head = 0;
    int _count = 0;
    std::vector<float> _scratch;
};

} // namespace devtools
