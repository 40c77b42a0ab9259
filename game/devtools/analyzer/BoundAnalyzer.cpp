/*
 * Decides which stage holds a frame up and words the verdict as headline, detail and advice. The
 * measured times are copied into a result, the stages are ranked, and then the cases are tried in
 * a fixed order: nothing measured, headroom, two stages too close to call, one clear stage. Each
 * case is worded by its own helper, which relies on the fields that Analyze has filled in before.
 * No state is kept between calls.
 */
#include "game/devtools/analyzer/BoundAnalyzer.h"

#include "engine/core/Format.h"
#include "engine/maths/Maths.h"

using engine::Clamp01;
using engine::Format;

namespace devtools {

namespace {

constexpr float closestRace = 0.12f; // stages nearer than this share of each other both count

// The two longest stages.
struct Ranking {
    PerfBound stage = PerfBound::Unknown;
    // Both start at the value of a missing time, and the comparisons are strict, so a stage that
    // was not measured never enters the ranking.
    float top = -1.0f;
    float second = -1.0f;

    // Adding 8, 12 and 10 leaves a top of 12 and a second of 10. On a tie the stage that was added
    // first stays.
    void Add(PerfBound newStage, float time) {
        if (time > top) {
            second = top;
            top = time;
            stage = newStage;
        } else if (time > second) {
            second = time;
        }
    }
};

void ExplainUnknown(BoundResult& result) {
    result.headline = "BOUND UNKNOWN";
    result.detail =
        "Frame timings are unavailable, so the frame can't be split into main thread / render thread / GPU.";
    result.advice = "Give it a moment: the first frames have not reported yet.";
}

void ExplainHeadroom(BoundResult& result) {
    const float top = result.criticalPathMs;
    // A top of 10 ms in a frame of 16 ms leaves 0.375 idle, hence a confidence of 0.75. From half
    // a frame idle the confidence is full.
    const float idle = 1.0f - top / result.frameMs;
    result.bound = PerfBound::PresentLimited;
    result.confidence = Clamp01(2.0f * idle);
    // With a frame of 16 ms the wait has to exceed 2.4 ms to be blamed on the display. A missing
    // wait is negative and takes the other wording.
    if (result.presentWaitMs > result.frameMs * 0.15f) {
        result.headline = "VSYNC LIMITED — HEADROOM AVAILABLE";
        result.detail =
            Format("The longest stage is {0:0.0} ms inside a {1:0.0} ms frame, and {2:0.0} ms of that frame "
                   "is spent parked waiting for the display. Roughly {3:0}% of the frame is idle.",
                   top, result.frameMs, result.presentWaitMs, idle * 100.0f);
        result.advice = "Nothing here is a bottleneck. To measure real cost, raise Window::SetTargetFrameRate (or turn "
                        "VSync off) so the stages have to compete, then re-read the bound.";
        return;
    }
    result.headline = "NOT BOUND — HEADROOM AVAILABLE";
    result.detail = Format("The longest stage is {0:0.0} ms inside a {1:0.0} ms frame, against a {2:0.0} ms budget. No "
                           "stage is saturated and nothing is waiting on the display — roughly {3:0}% of the frame is "
                           "unaccounted for.",
                           top, result.frameMs, result.budgetMs, idle * 100.0f);
    result.advice = "There is no bottleneck to fix at this workload. Load a heavier scene, or profile on your lowest "
                    "target device, before drawing conclusions from this.";
}

void ExplainMixed(BoundResult& result, float second) {
    result.bound = PerfBound::Mixed;
    // Fixed and low, as the ranking doesn't separate the two stages. The detail names the
    // threshold, not the measured gap.
    result.confidence = 0.35f;
    result.headline = "MIXED — NO SINGLE BOTTLENECK";
    result.detail = Format("The two longest stages are within {0:0}% of each other ({1:0.0} ms vs {2:0.0} ms). They "
                           "overlap, so cutting only one of them will not raise the frame rate.",
                           closestRace * 100.0f, result.criticalPathMs, second);
    result.advice =
        "Attack both, or find work that sits on both sides — draw-call count is the usual one: it costs the "
        "render thread to submit and the GPU to switch state.";
}

void ExplainStage(BoundResult& result, float rankedGpu, bool isGpuTimingSuspect) {
    // 40 ms against a budget of 33.3 ms gives 1.2, worded as 20% over. Up to 5% over goes
    // unmentioned.
    const float excess = result.frameMs / result.budgetMs;
    const std::string over = excess > 1.05f
                                 ? Format(" The frame is {0:0.0} ms against a {1:0.0} ms budget — {2:0}% over.",
                                          result.frameMs, result.budgetMs, (excess - 1.0f) * 100.0f)
                                 : "";
    const char* note = isGpuTimingSuspect
                           ? " GPU time is excluded from this verdict — this platform reports GPU latency rather than "
                             "per-frame cost (it reads longer than the frame itself), so it cannot be compared against "
                             "the CPU stages."
                           : "";
    const std::string main = BoundAnalyzer::Ms(result.cpuMainBusyMs);
    const std::string render = BoundAnalyzer::Ms(result.cpuRenderMs);
    // Uses the ranked time instead of result.gpuMs, so a suspect measurement reads "not measured"
    // here, while the result keeps the raw number.
    const std::string gpu = BoundAnalyzer::Ms(rankedGpu);
    if (result.bound == PerfBound::CpuMain) {
        result.headline = "CPU BOUND — MAIN THREAD";
        result.detail = Format("The main thread does {0:0.0} ms of work — longer than the render thread ({1}) and the "
                               "GPU ({2}). This is your game code, physics, animation and culling.{3}{4}",
                               result.cpuMainBusyMs, render, gpu, over, note);
        result.advice = "Profile the main thread in the console's \"profile\" (Timeline view) and attack the widest "
                        "sample: Update loops, physics step, animator count, instantiation, and per-frame allocations. "
                        "Graphics settings will not move this.";
    } else if (result.bound == PerfBound::CpuRender) {
        result.headline = "CPU BOUND — RENDER THREAD";
        result.detail = Format("The render thread takes {0:0.0} ms — longer than the main thread ({1}) and the GPU "
                               "({2}). It is spending that time building and submitting graphics commands.{3}{4}",
                               result.cpuRenderMs, main, gpu, over, note);
        result.advice = "This is a draw-call and state-change problem: cut state-change calls (fewer unique "
                        "materials/shader variants), merge batches (draw batcher, GPU instancing, static batching, "
                        "atlasing), and cut extra passes such as real-time shadow casters.";
    } else {
        // The note is left out here: a suspect GPU time is never ranked, so this branch can't be
        // reached with one.
        result.headline = "GPU BOUND";
        result.detail = Format("The GPU takes {0:0.0} ms — longer than the main thread ({1}) and the render thread "
                               "({2}). The CPU finishes early and waits.{3}",
                               result.gpuMs, main, render, over);
        result.advice = "Cut pixel work first: overdraw (transparents, particles, full-screen effects), render scale / "
                        "resolution, shader complexity, and post-processing. Reducing script cost will not help here.";
    }
}

} // namespace

BoundResult BoundAnalyzer::Analyze(const PerfSample& smoothed, const PerfTierBudget* tier, bool isGpuTimingSuspect) {
    BoundResult result{.cpuMainBusyMs = smoothed.CpuMainBusyMs(),
                       .cpuRenderMs = smoothed.cpuRenderMs,
                       .gpuMs = smoothed.gpuMs,
                       .presentWaitMs = smoothed.cpuPresentWaitMs,
                       .frameMs = smoothed.frameMs,
                       .budgetMs = tier ? tier->FrameBudgetMs() : 33.3f,
                       .criticalPathMs = PerfSample::Missing};
    // Missing takes the GPU out of the ranking but not out of the result.
    const float gpu = isGpuTimingSuspect ? PerfSample::Missing : result.gpuMs;
    Ranking ranking;
    ranking.Add(PerfBound::CpuMain, result.cpuMainBusyMs);
    ranking.Add(PerfBound::CpuRender, result.cpuRenderMs);
    ranking.Add(PerfBound::Gpu, gpu);
    if (ranking.stage == PerfBound::Unknown) {
        ExplainUnknown(result);
        return result;
    }
    result.criticalPathMs = ranking.top;
    // Comes before the race between stages, since close stages don't matter while the frame has
    // room. A frame of 16 ms within a budget of 16.7 ms has headroom if its longest stage is below
    // 12.8 ms. The test for a positive frame time also protects the division in ExplainHeadroom.
    if (result.frameMs > 0.0f && result.frameMs <= result.budgetMs * 1.05f && ranking.top < result.frameMs * 0.8f) {
        ExplainHeadroom(result);
        return result;
    }
    // A second time of 0 or less is no rival. When there is one, the top is above 0 too, so the
    // division below is defined.
    const bool hasSecond = ranking.second > 0.0f;
    const float closeness = hasSecond ? (ranking.top - ranking.second) / ranking.top : 1.0f;
    // 10 and 9 ms differ by 0.1 of the longer and are mixed; 10 and 8 ms differ by 0.2 and have a
    // clear winner.
    if (closeness < closestRace) {
        ExplainMixed(result, ranking.second);
        return result;
    }
    result.bound = ranking.stage;
    // 12 and 9 ms give a closeness of 0.25 and a confidence of 0.625; a lead of 40% gives full
    // confidence. Mixed results have left already, so the lowest is 0.3. Without a rival there is
    // nothing to compare, hence the middle value.
    result.confidence = hasSecond ? Clamp01(closeness * 2.5f) : 0.5f;
    ExplainStage(result, gpu, isGpuTimingSuspect);
    return result;
}

std::string BoundAnalyzer::Ms(float milliseconds) {
    // Keeps the -1 of a missing time out of the text.
    return PerfSample::Has(milliseconds) ? Format("{0:0.0} ms", milliseconds) : "not measured";
}

std::string_view BoundAnalyzer::ShortLabel(PerfBound bound) {
    switch (bound) {
    case PerfBound::PresentLimited:
        return "VSync";
    case PerfBound::CpuMain:
        return "CPU-Main";
    case PerfBound::CpuRender:
        return "CPU-Render";
    case PerfBound::Gpu:
        return "GPU";
    case PerfBound::Mixed:
        return "Mixed";
    // Unknown ends here too.
    default:
        return "—";
    }
}

} // namespace devtools
