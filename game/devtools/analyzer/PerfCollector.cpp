/*
 * Turns each frame into a sample and passes it on to the history, the smoothed values and, at
 * intervals, the analysis. Tick drives it all: it measures, leaves out the warm-up frames, keeps
 * the rest and calls Analyze once enough seconds have gathered. Analyze reads the smoothed sample
 * and the whole history, so it depends on what Keep has stored before.
 */
#include "game/devtools/analyzer/PerfCollector.h"

#include "engine/core/Time.h"
#include "engine/device/Device.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <utility>

using namespace engine;

namespace devtools {

void PerfCollector::Start() {
    if (_started) {
        return;
    }
    _started = true;
    _warmupRemaining = WarmupSamples;
    _counters.Start();
    RefreshCapabilities();
}

void PerfCollector::Dispose() {
    _counters.Dispose();
    _started = false;
}

void PerfCollector::Tick(float seconds) {
    // Does nothing while already started; after Dispose it brings back the counters and a new
    // warm-up.
    Start();
    const auto start = std::chrono::steady_clock::now();
    _latest = Measure(seconds);
    if (_warmupRemaining > 0) {
        --_warmupRemaining;
        // Leaves before the timer moves, so the first analysis comes a full interval after the
        // warm-up. The latest sample is set even so.
        return;
    }
    Keep(_latest, seconds);
    _analysisTimer += seconds;
    if (_analysisTimer >= AnalysisInterval) {
        _analysisTimer = 0.0f;
        Analyze();
    }
    const float cost = std::chrono::duration<float, std::milli>(std::chrono::steady_clock::now() - start).count() +
                       std::exchange(_costOfOthers, 0.0f);
    // The first cost is taken whole, later ones with a tenth of their weight: 1 ms followed by 2
    // ms gives 1.1 ms.
    _selfCostMs = _selfCostMs <= 0.0f ? cost : std::lerp(_selfCostMs, cost, 0.1f);
}

PerfSample PerfCollector::Measure(float seconds) {
    PerfSample sample;
    sample.frame = static_cast<int>(Time::GetFrameCount());
    sample.time = static_cast<float>(Time::GetRealNow());
    if (seconds > 0.0f) {
        sample.frameMs = seconds * 1000.0f;
        sample.fps = 1.0f / seconds;
    }
    _frameTiming.Fill(sample);
    _counters.Fill(sample);
    // Without this, zeros from an idle counter would enter the averages as if they were real
    // measurements.
    if (sample.drawCalls == 0.0f) { // nobody has counted
        for (const auto field : renderFields) {
            sample.*field = PerfSample::Missing;
        }
    }
    return sample;
}

void PerfCollector::Keep(const PerfSample& sample, float seconds) {
    _history.Add(sample);
    ++_sampleCount;
    // The weight follows the time passed, so smoothing takes equally long at any frame rate: a
    // frame of 33.3 ms with a tau of 0.5 s weighs about 0.064. Without a time the sample simply
    // replaces the old values.
    const float weight = seconds > 0.0f ? 1.0f - std::exp(-seconds / std::max(SmoothingTau, 0.01f)) : 1.0f;
    _smoothed = _hasSmoothed ? Blend(_smoothed, sample, weight) : sample;
    _hasSmoothed = true;
}

PerfSample PerfCollector::Blend(const PerfSample& previous, const PerfSample& current, float weight) {
    PerfSample blended = current;
    for (const auto field : measuredFields) {
        blended.*field = E(previous.*field, current.*field, weight);
    }
    // Derived from the blended time so that both agree: 10 and 30 ms at a weight of 0.5 give 20 ms
    // and thus 50 fps, where blending the rates would give 67.
    blended.fps = blended.frameMs > 0.0f ? 1000.0f / blended.frameMs : PerfSample::Missing;
    return blended;
}

float PerfCollector::E(float previous, float current, float weight) {
    // A gap in the measurements keeps the last smoothed value, and the first value after none is
    // taken as it is.
    if (!PerfSample::Has(current)) {
        return previous;
    }
    return PerfSample::Has(previous) ? previous + (current - previous) * weight : current;
}

void PerfCollector::Analyze() {
    RefreshCapabilities();
    const int all = _history.GetCount();
    // The split has to come first, as its threshold decides which frames count for the low means.
    _renderSplit = _history.DetectModes(PerfField::DrawCalls, all);
    _lowModeRender = _history.LowModeRenderMeans(all, _renderSplit);
    _bound = BoundAnalyzer::Analyze(_smoothed, &GetTier(), _frameTiming.IsGpuTimingSuspect());
    if (_insights.Rebuild(_smoothed, &_history, &GetTier(), _bound, _capabilities, _renderSplit, _lowModeRender)) {
        InsightsChanged.Raise();
    }
}

void PerfCollector::RefreshCapabilities() {
    _capabilities = {.renderCounters = _counters.AreRenderCountersAvailable(),
                     .memoryCounters = _counters.AreMemoryCountersAvailable(),
                     .frameTimings = _frameTiming.IsAvailable(),
                     .frameTimingsLikelyDisabled = _frameTiming.IsLikelyDisabled(),
                     .developmentBuild = Device::Get().isDebugBuild,
                     .gpuTimingSuspect = _frameTiming.IsGpuTimingSuspect()};
}

} // namespace devtools
