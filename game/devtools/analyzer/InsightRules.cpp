/*
 * Judges one set of performance figures, rule by rule, and appends a titled entry with its effect
 * and a remedy wherever a rule has something to say. The rules share the output list, the tier's
 * limits and two samples: sample for timing and memory, render for draw figures, which may come
 * from a different mode. Entries go in through Add with a severity picked by the rule, or through
 * AddGraded, which grades a value against a threshold and gives it a meter. Spikes and drift are
 * judged from the history instead, and stay silent until it holds enough samples. The rules don't
 * depend on each other's entries, so their order matters only for ties when the list is sorted.
 */
#include "game/devtools/analyzer/InsightRules.h"

#include "engine/core/Format.h"

#include <algorithm>
#include <optional>

using engine::Format;

namespace devtools {

using enum PerfSeverity;

static bool Has(float value) { return PerfSample::Has(value); }

// Leaves hasMeter false, so Fill01 gives 0 for the entry and it ranks behind metered ones of the
// same severity that have some fill. The texts are taken by value and moved on, which lets callers
// hand over strings they have just built.
void InsightRules::Add(PerfSeverity severity, PerfAffects affects, std::string title, std::string effect,
                       std::string action) {
    insights.push_back({.severity = severity,
                        .affects = affects,
                        .title = std::move(title),
                        .effect = std::move(effect),
                        .action = std::move(action)});
}

// Grades the value first, then completes the entry that Add has just put at the back of the list.
// Both limits are stored with the value because Fill01 rebuilds the threshold from them later. The
// reference must not be kept past the next Add, which may move the list's storage.
void InsightRules::AddGraded(float value, PerfThreshold threshold, PerfAffects affects, std::string title,
                             std::string effect, std::string action) {
    Add(threshold.Grade(value), affects, std::move(title), std::move(effect), std::move(action));
    PerfInsight& added = insights.back();
    added.hasMeter = true;
    added.value = value;
    added.warn = threshold.warn;
    added.critical = threshold.critical;
}

// --- What can't be measured ---

void InsightRules::AddCapabilities(const PerfCapabilities& capabilities) {
    if (capabilities.gpuTimingSuspect) {
        Add(Warning, PerfAffects::Gpu, "GPU timer is reporting latency, not frame cost",
            "This platform's GPU time reads longer than the frame itself, which is impossible for per-frame work — the "
            "driver is reporting submit-to-complete latency across a pipelined queue. It is still shown in the "
            "breakdown, but it has been excluded from the bound: compared against the CPU stages a latency figure wins "
            "every time and would report \"GPU bound\" no matter what is actually slow.",
            "Treat the GPU row as indicative only. On Android, switching the graphics API from OpenGL ES to Vulkan "
            "usually restores real per-frame GPU timings — enabling OpenGL Profiler GPU Recorders does not fix this, "
            "it "
            "is what the driver reports.");
    }
    if (capabilities.developmentBuild && !capabilities.isEditor) {
        Add(Info, PerfAffects::CpuMain | PerfAffects::CpuRender, "Development Build — CPU times are inflated",
            "Profiler instrumentation is compiled in, which adds real cost to the main and render threads. Expect a "
            "release build to be measurably faster. Draw counts, triangle counts and memory are unaffected — those are "
            "the same numbers a release build would produce, they simply are not readable there.",
            "Compare like with like: judge CPU timings against other Development Builds, and confirm the final frame "
            "rate on a release build.");
    }
    if (!capabilities.renderCounters) {
        Add(Warning, PerfAffects::None, "Nothing is drawn",
            "Without a window nobody draws the frames, so state changes, batches and triangles read as “—” rather than "
            "zero. Frame rate, timings and memory are still real.",
            "Play in a window to see what drawing costs.");
    }
    if (!capabilities.frameTimings) {
        // Timings that are merely late are worth a note, but when they are likely disabled waiting
        // may not help, so that case is raised to a warning.
        Add(capabilities.frameTimingsLikelyDisabled ? Warning : Info, PerfAffects::None, "CPU/GPU split unavailable",
            "No frame has reported its timings yet. Until then the frame can't be separated into main thread and GPU, "
            "and the bound above is a guess.",
            "Give it a moment: the GPU is a frame or two behind.");
    }
}

void InsightRules::AddTwoPopulations(const PerfModeSplit& split) {
    if (!split.detected) {
        return;
    }
    // The share arrives as a fraction and is shown as a percentage, with the low mode taking the
    // rest: 0.4 reads as 60% of frames low and 40% high.
    const float highShare = split.GetHighShare() * 100.0f;
    const int multiple = split.GetMultiple();
    std::string effect = Format("{0:N0} draw calls on {1:0}% of frames and ", split.lowMean, 100.0f - highShare);
    effect +=
        Format("{0:N0} on the other {1:0}% — a factor of {2:0.00}. ", split.highMean, highShare, split.GetRatio());
    // A multiple of 0 stands for a ratio that isn't near a whole number. It selects the
    // explanation here and the remedy below, so both tests must stay the same: with 2 the text
    // speaks of two render surfaces and the advice is to close the extra tab, with 0 both speak of
    // a changing view.
    effect += multiple == 0
                  ? "The ratio is not a whole multiple, so this is the workload itself changing rather than an extra "
                    "render surface — the camera moving into a denser part of the scene, or content streaming in."
                  : Format("A near-exact {0}× is the signature of {0} render surfaces drawing the same scene; in the "
                           "editor that is the Game view plus a Scene view tab. The engine's Stats window counts the "
                           "Game view alone, which is why it reads lower and is not in disagreement.",
                           multiple);
    effect += " Every render figure here is now the lower mode; an average across both would match no frame.";
    Add(Warning, PerfAffects::CpuRender, "Two populations in the render counters", std::move(effect),
        multiple == 0 ? "Capture from a fixed viewpoint before comparing runs, or the difference you measure will be "
                        "where you were standing."
                      : "Close the Scene view tab, or measure on device where only one surface renders.");
}

// --- Frames and what is drawn in them ---

static PerfAffects FindAffected(PerfBound bound) {
    // A mixed bound marks the three processing stages at once. A bound not listed here marks none,
    // which leaves the label empty rather than blaming a stage without grounds.
    switch (bound) {
    case PerfBound::CpuMain:
        return PerfAffects::CpuMain;
    case PerfBound::CpuRender:
        return PerfAffects::CpuRender;
    case PerfBound::Gpu:
        return PerfAffects::Gpu;
    case PerfBound::Mixed:
        return PerfAffects::CpuMain | PerfAffects::CpuRender | PerfAffects::Gpu;
    default:
        return PerfAffects::None;
    }
}

void InsightRules::AddFrameRate() {
    const float frame = sample.frameMs;
    if (!Has(frame)) {
        return;
    }
    const float budget = tier.FrameBudgetMs();
    // Taken over the whole history. Without a history the value is Missing, and the sentence about
    // the 1% low then drops out of both texts below.
    const float lowFps = history ? history->OnePercentLowFps(history->GetCount()) : PerfSample::Missing;
    const std::string low = Has(lowFps) ? Format(" 1% low is {0:0} FPS.", lowFps) : "";
    // Five percent over budget still counts as on target, so small timing noise raises no warning.
    // With a budget of 20 ms the target holds up to 21 ms; a 22 ms frame is a warning that reads
    // 10% over, and 26 ms is critical.
    const bool isInside = frame <= budget * 1.05f;
    AddGraded(frame, {budget * 1.05f, budget * 1.25f}, FindAffected(bound.bound),
              Format("Frame time  {0:0.0} ms  ({1:0} FPS)", frame, frame > 0.0f ? 1000.0f / frame : 0.0f),
              isInside
                  ? Format("{0:0.0} ms per frame against a {1:0.0} ms budget — inside target.{2}", frame, budget, low)
                  : Format("{0:0.0} ms per frame against a {1:0.0} ms budget for {2} FPS. You are {3:0}% over, and "
                           "the overspend is on {4}.{5}",
                           frame, budget, tier.EffectiveTargetFps(), (frame / budget - 1.0f) * 100.0f,
                           BoundAnalyzer::ShortLabel(bound.bound), low),
              isInside ? "No action needed at this tier." : bound.advice);
    // Replaces the grade so that severity agrees with the wording chosen by isInside: a frame
    // exactly on the first limit stays Info, and one exactly on the second is still a Warning. It
    // must follow AddGraded directly, because it changes whichever entry is last. The meter keeps
    // its value and limits.
    insights.back().severity = isInside ? Info : frame > budget * 1.25f ? Critical : Warning; // limits still hold
}

void InsightRules::AddStateChanges() {
    const float count = render.stateChanges;
    if (!Has(count)) {
        return;
    }
    std::string effect = "A state-change is a full shader + material state change. It costs the CPU render thread to "
                         "encode and forces the GPU to swap pipeline state, which breaks its batching of work.";
    // The check on count prevents a division by zero, and a missing render time just leaves the
    // sentence out. Milliseconds times 1000 over the count gives microseconds per change: 3 ms
    // over 150 changes is 20 µs. This spreads the whole render-thread time over the changes, so it
    // is an average and not the measured cost of one.
    if (count > 0.0f && Has(render.cpuRenderMs)) {
        effect += Format(" On this device that averages ≈{0:0} µs of render-thread time per call ({1:0.0} ms of the "
                         "frame across all of them).",
                         render.cpuRenderMs * 1000.0f / count, render.cpuRenderMs);
    }
    AddGraded(count, tier.stateChanges, PerfAffects::CpuRender | PerfAffects::Gpu,
              Format("State changes  {0:0}", count), std::move(effect),
              "Cut the number of distinct materials and shader variants rendered per frame: atlas textures, share "
              "materials, keep the draw batcher compatible (no per-renderer overrides on hot objects), and merge "
              "decorative variants.");
}

void InsightRules::AddBatching() {
    const float batches = render.batches;
    const float draws = render.drawCalls;
    if (!Has(batches)) {
        return;
    }
    std::string effect =
        "Every batch is one command the render thread has to build and hand to the driver. Batch count "
        "is the main driver of render-thread CPU time and it does not touch the GPU's shading load.";
    // The ratio describes merging only when there are no more batches than draw calls; otherwise
    // the sentence is left out. The check against zero also protects the divisions below.
    if (batches > 0.0f && batches <= draws) {
        // A saving under 5% is treated as none. 1000 draw calls in 980 batches give about 1.02 and
        // read as no merging, while 1000 in 400 read as a 2.5× saving. This affects the text
        // alone; the severity comes from the batch count.
        effect += draws / batches < 1.05f
                      ? Format(" {0:0} draw calls are arriving as {1:0} batches — essentially no merging is happening, "
                               "so every object costs a full submission.",
                               draws, batches)
                      : Format(" {0:0} draw calls are being merged into {1:0} batches ({2:0.0}× saving).", draws,
                               batches, draws / batches);
    }
    AddGraded(
        batches, tier.batches, PerfAffects::CpuRender, Format("Batches  {0:0}", batches), std::move(effect),
        "Enable GPU instancing on repeated meshes, keep static geometry marked Static for batching, combine small "
        "props at author time, and reduce the number of separate renderers in view.");
}

void InsightRules::AddGeometry() {
    if (!Has(render.triangles)) {
        return;
    }
    // Graded on the raw count, while the title shows it shortened: 1,500,000 triangles read as
    // 1.5M.
    AddGraded(render.triangles, tier.triangles, PerfAffects::Gpu,
              Format("Triangles  {0}", InsightEngine::FormatCount(render.triangles)),
              "Triangles cost the GPU twice: vertex shading per vertex, then rasterisation and memory bandwidth per "
              "covered pixel. On mobile tile-based GPUs a heavy vertex load also inflates the tiling pass before any "
              "pixel is shaded.",
              "Add or tighten LODs, cull aggressively (occlusion, smaller far plane), and check that shadow and "
              "reflection passes are not re-drawing the same dense meshes.");
}

void InsightRules::AddShadows() {
    // A fixed limit rather than one from the tier, which is why this rule picks its severity
    // itself and its entry has no meter. Exactly 300 casters are still Info, and more are a
    // Warning but not Critical.
    constexpr float many = 300.0f;
    if (render.shadowCasters <= 0.0f) {
        return;
    }
    std::string effect = "Each caster is drawn again into every shadow cascade — extra draw calls on the render thread "
                         "and extra depth fill on the GPU, for geometry the player never sees directly.";
    // Compares casters with batches for a sense of scale: 150 casters beside 600 batches read as
    // 25%. The figure can pass 100%, as the two counts are independent. Without batches there is
    // nothing to divide by, and the sentence is left out.
    if (render.batches > 0.0f) {
        effect += Format(" That is roughly {0:0}% as many objects as your entire batch count, re-rendered into the "
                         "shadow map.",
                         render.shadowCasters / render.batches * 100.0f);
    }
    Add(render.shadowCasters > many ? Warning : Info, PerfAffects::CpuRender | PerfAffects::Gpu,
        Format("Shadow casters  {0:0}", render.shadowCasters), std::move(effect),
        "Reduce cascade count and shadow distance, switch small or distant props to Cast Shadows = Off, and prefer "
        "baked "
        "lighting for anything static.");
}

// --- Memory ---

void InsightRules::AddAllocation() {
    constexpr PerfAffects affected = PerfAffects::CpuMain | PerfAffects::Ram;
    const float allocated = sample.gcAllocKB;
    if (!Has(allocated)) {
        return;
    }
    // Next to nothing, up to about ten bytes a frame, is reported as zero. The entry is added even
    // so, to tell a measured zero from a missing figure, which has already returned above without
    // one. Returning here keeps the graded entry from being added as well.
    if (allocated <= 0.01f) {
        Add(Info, affected, "GC allocations  0 KB/frame",
            "Nothing is allocating on the managed heap this frame, so no garbage collection pressure is building. This "
            "is the state you want in steady gameplay.",
            "Keep it here — watch this number when adding new per-frame code.");
        return;
    }
    // Garbage per second needs a frame rate; until one is measured the tier's target stands in. KB
    // per frame times frames per second over 1024 gives MB per second: 20 KB at 60 FPS is about
    // 1.2 MB/s. The severity is still graded per frame, so a faster frame rate changes the text
    // but not the grade.
    const float rate = Has(sample.fps) ? sample.fps : static_cast<float>(tier.EffectiveTargetFps());
    const std::string heap =
        Has(sample.gcUsedMB)
            ? Format(" Live heap is {0:0} MB, and collection cost scales with heap size.", sample.gcUsedMB)
            : "";
    AddGraded(
        allocated, tier.gcAllocPerFrameKB, affected, Format("GC allocations  {0:0.0} KB/frame", allocated),
        Format("That is ≈{0:0.0} MB/s of managed garbage. It costs main-thread CPU to allocate, then costs it again "
               "when the collector runs — a stall the player sees as a hitch, not as a lower average frame "
               "rate.{1}",
               allocated * rate / 1024.0f, heap),
        "Find the source in the Profiler (its calls): the usual culprits are string concatenation, boxing in logs, "
        "ranges, new arrays/lists per frame, and foreach over non-generic collections. Cache and reuse instead.");
}

void InsightRules::AddMemory() {
    AddProcessMemory();
    if (Has(sample.textureMB)) {
        AddGraded(
            sample.textureMB, tier.textureMB, PerfAffects::Gpu | PerfAffects::Ram,
            Format("Texture memory  {0:0} MB", sample.textureMB),
            "Textures are usually the largest single pool. Beyond footprint, large or uncompressed textures cost "
            "GPU bandwidth every frame they are sampled — on mobile, bandwidth is the scarcest resource there is.",
            "Enforce ASTC compression on Android and mip maps on anything seen at distance, drop max sizes on UI "
            "atlases, and check for accidentally uncompressed or Read/Write-enabled assets.");
    }
    // Unlike texture memory, which is listed whenever it is known, the heap is mentioned only once
    // it grades above Info, so a modest heap adds no line to the list.
    if (tier.gcHeapMB.Grade(sample.gcUsedMB) != Info) {
        AddGraded(
            sample.gcUsedMB, tier.gcHeapMB, PerfAffects::CpuMain | PerfAffects::Ram,
            Format("Managed heap  {0:0} MB", sample.gcUsedMB),
            "The managed heap never shrinks back to the OS in the engine — it only grows to its high-water mark. A "
            "large heap also makes every future collection more expensive, so this feeds directly into hitch "
            "length.",
            "Look for large cached collections, retained scene references, and event handlers that keep dead "
            "objects alive.");
    }
}

void InsightRules::AddProcessMemory() {
    // Falls back on the engine's reserved total when there is no figure for the process as a
    // whole. The title is the same in both cases.
    const float used = Has(sample.systemUsedMB) ? sample.systemUsedMB : sample.totalReservedMB;
    const float budget = tier.memoryBudgetMB;
    // A budget of zero or less means there is nothing to compare with, and would also break the
    // percentage below.
    if (!Has(used) || budget <= 0.0f) {
        return;
    }
    // The warning starts at 85% of the budget and the budget itself is the critical limit. For
    // 2000 MB the limits are 1700 and 2000, so 1800 MB lies between them and reads as 90% used.
    AddGraded(
        used, {0.85f * budget, budget}, PerfAffects::Ram, Format("Process memory  {0:0} MB", used),
        Format("Against a {0:0} MB budget for this tier ({1:0}% used). Memory does not slow the frame down — it gets "
               "the app terminated. Android reclaims background apps first and then kills the foreground one; iOS "
               "jetsam is abrupt and unrecoverable.",
               budget, used / budget * 100.0f),
        "Cut the largest resident pools first: texture resolution and compression settings, audio clip load type, "
        "and anything kept alive by a scene that was additively loaded and never unloaded. Confirm with the Memory "
        "Profiler package before guessing.");
}

// --- Over time ---

void InsightRules::AddSpikes() {
    // One percent of fewer samples than this is less than a single frame, so the worst 1% would
    // say little more than the slowest frame.
    constexpr int fewest = 60; // samples
    if (!history || history->GetCount() < fewest) {
        return;
    }
    const PerfStats frames = history->Aggregate(PerfField::FrameMs, history->GetCount());
    // The worst 1% is measured against the average and not against the budget, so a game that is
    // slow but steady raises nothing here. An average of zero gives a ratio of 0, which the next
    // test turns away. With an average of 16 ms, 24 ms gives 1.5 and is ignored, 32 ms gives 2.0
    // and a warning, and 40 ms gives 2.5 and is critical.
    const float ratio = frames.avg > 0.0f ? frames.p99 / frames.avg : 0.0f;
    if (ratio < 1.6f) {
        return;
    }
    Add(ratio >= 2.5f ? Critical : Warning, PerfAffects::CpuMain,
        Format("Frame spikes  {0:0.0} ms worst 1%", frames.p99),
        Format("The slowest 1% of frames take {0:0.0}× the average ({1:0.0} ms vs {2:0.0} ms). Averages hide this "
               "completely, but the player feels every one of them as a stutter.",
               ratio, frames.p99, frames.avg),
        "Spikes are almost always discrete events, not steady load: garbage collection, shader compilation on first "
        "sight "
        "of a material, asset or scene loading, and Instantiate bursts. Warm shaders up front and move loading off the "
        "frame.");
}

// Of so many samples from this one on; nothing when none has it.
static std::optional<float> FindMean(const PerfHistory& history, float PerfSample::* field, int first, int count) {
    // Summed in double because triangle counts over many samples would outgrow the exact range of
    // a float. The caller must keep first + count within the history, as the loop doesn't check
    // it. Samples without a reading are skipped and not counted, so gaps don't pull the mean down.
    double sum = 0.0;
    int found = 0;
    for (int i = first; i < first + count; ++i) {
        if (const float value = history.GetItem(i).*field; Has(value)) {
            sum += value;
            ++found;
        }
    }
    // An empty result keeps "no readings" apart from a true mean of zero, and avoids dividing by
    // zero.
    return found > 0 ? std::optional(static_cast<float>(sum / found)) : std::nullopt;
}

// Compares the mean frame time of the first quarter of the history with that of the last, and
// reports a slowdown unless the triangle count shows that the scene itself has changed. Means over
// whole quarters keep single spikes from passing as drift.
void InsightRules::AddThermalDrift() {
    // Makes each quarter at least 150 samples long.
    constexpr int fewest = 600; // samples
    if (!history || history->GetCount() < fewest) {
        return;
    }
    const int quarter = history->GetCount() / 4;
    // Counted back from the end, so the newest sample is included and a remainder of the division
    // falls in the unused middle: 603 samples give quarters of 150, at 0 to 149 and 453 to 602.
    const int last = history->GetCount() - quarter;
    const std::optional<float> early = FindMean(*history, &PerfSample::frameMs, 0, quarter);
    const std::optional<float> late = FindMean(*history, &PerfSample::frameMs, last, quarter);
    // The test for a positive early mean must come before the division. Less than 15% slower is
    // taken as ordinary variation.
    if (!early || !late || *early <= 0.0f || *late / *early < 1.15f) {
        return;
    }
    const std::optional<float> earlyLoad = FindMean(*history, &PerfSample::triangles, 0, quarter);
    const std::optional<float> lateLoad = FindMean(*history, &PerfSample::triangles, last, quarter);
    // The load can excuse a slowdown only when both quarters have triangle readings and the early
    // mean is large enough to divide by. Otherwise the drift is reported without this check.
    if (earlyLoad && lateLoad && *earlyLoad > 1.0f) {
        const float change = *lateLoad / *earlyLoad;
        // Between three quarters and four thirds the load counts as unchanged. Going from 200k to
        // 240k triangles is 1.2 and lets the report through; going to 300k is 1.5 and ends the
        // rule. A much lighter scene ends it too, since the two quarters are then no longer
        // comparable.
        if (change < 0.75f || change > 1.33f) {
            return; // there is something else to draw
        }
    }
    // From 16 ms to 20 ms is 1.25, a warning that reads 25% slower; from 16 ms to 22 ms is about
    // 1.38 and critical.
    const float ratio = *late / *early;
    Add(ratio >= 1.35f ? Critical : Warning, PerfAffects::CpuMain | PerfAffects::Gpu,
        Format("Sustained-load drop  {0:0}% slower", (ratio - 1.0f) * 100.0f),
        Format("Frames have gone from {0:0.0} ms early in this session to {1:0.0} ms now. When the workload has not "
               "changed, that is the SoC throttling as it heats up — the device you benchmarked in the first minute is "
               "not the device the player has after ten.",
               *early, *late),
        "Re-measure targets after 10+ minutes of play, not from a cold start. If the drop is severe, the sustained "
        "power "
        "draw is too high: lower resolution scale or frame-rate cap rather than chasing the peak number.");
}

} // namespace devtools
