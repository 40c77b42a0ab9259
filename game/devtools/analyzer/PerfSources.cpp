/*
 * Fills a PerfSample from the frame timer, the renderer's counters and the process's memory
 * figures in /proc. A source without an answer leaves its fields untouched, and an implausible
 * time becomes PerfSample::Missing, so a gap isn't taken for a measured zero. The timing source
 * also keeps a running verdict on the graphics card's times, while PerfCounters owns one file
 * descriptor from Start to Dispose.
 */
#include "game/devtools/analyzer/PerfSources.h"

#include "engine/core/Time.h"
#include "engine/render/Renderer.h"

#include <fcntl.h>
#include <unistd.h>

#include <cstdio>
#include <limits>

using namespace engine;

namespace devtools {

constexpr float BytesToMB = 1.0f / (1 << 20);

// --- Who was busy ---

float FrameTimingSource::KeepPlausible(double milliseconds) {
    const auto time = static_cast<float>(milliseconds);
    // 0 and 1000.5 become Missing, 1000 stays. NaN fails both comparisons and is Missing, too.
    return time > 0.0f && time <= UpperSanityMs ? time : PerfSample::Missing;
}

void FrameTimingSource::Fill(PerfSample& sample, const std::optional<FrameTimings>& timings) {
    if (!timings) {
        // Stops at the largest int, since counting past it would be undefined behaviour.
        _consecutiveEmptyPolls += _consecutiveEmptyPolls < std::numeric_limits<int>::max() ? 1 : 0;
        return;
    }
    _consecutiveEmptyPolls = 0;
    _everProducedData = true;
    sample.gpuMs = KeepPlausible(timings->graphicsCard);
    sample.cpuRenderMs = PerfSample::Missing; // the main thread draws
    sample.cpuMainMs = KeepPlausible(timings->main);
    const auto wait = static_cast<float>(timings->presentWait);
    // Doesn't go through KeepPlausible, because a wait of 0 is a real answer here. Without a
    // usable main time the wait is dropped as well.
    sample.cpuPresentWaitMs = PerfSample::Has(sample.cpuMainMs) && wait <= UpperSanityMs ? wait : PerfSample::Missing;
    JudgeGpu(sample);
}

void FrameTimingSource::JudgeGpu(const PerfSample& sample) {
    if (!PerfSample::Has(sample.gpuMs) || sample.frameMs <= 0.0f) {
        return;
    }
    ++_gpuChecked;
    _gpuImplausible += sample.gpuMs > GpuPlausibleFrameRatio * sample.frameMs ? 1 : 0;
    // The verdict changes only once 240 usable samples are in, and stands until the next 240 are.
    // More than 120 implausible ones make it suspect; at a frame of 16 ms, that means above 20 ms.
    // A later window can clear it again.
    if (_gpuChecked == GpuJudgeWindow) {
        _gpuSuspect = _gpuImplausible > GpuJudgeWindow / 2;
        _gpuChecked = _gpuImplausible = 0;
    }
}

// --- What was drawn, and what is in memory ---

void PerfCounters::Start() {
    if (!_started) {
        // Set before opening, so a file that can't be opened isn't tried again on each Fill; only
        // Dispose allows another try.
        _started = true;
        _memoryFile = open("/proc/self/statm", O_RDONLY | O_CLOEXEC);
    }
}

void PerfCounters::Dispose() {
    if (_memoryFile >= 0) {
        close(_memoryFile);
    }
    // Keeps a second Dispose from closing a number that the system may have given to another file
    // by then.
    _memoryFile = -1;
    _started = _hasRenderCounters = false;
}

void PerfCounters::Fill(PerfSample& sample) {
    Start();
    FillRenderCounters(sample);
    FillMemory(sample);
}

void PerfCounters::FillRenderCounters(PerfSample& sample) {
    const RenderCounters& counters = Renderer::GetCounters();
    // Accepts counters of this frame or the one before: at frame 100, those of 99 pass and those
    // of 98 are too old.
    _hasRenderCounters = counters.frame >= 0 && counters.frame >= Time::GetFrameCount() - 1;
    if (!_hasRenderCounters) {
        return; // nothing is drawn without a window
    }
    sample.stateChanges = static_cast<float>(counters.materialChanges);
    sample.drawCalls = static_cast<float>(counters.instances + counters.singles);
    sample.batches = static_cast<float>(counters.draws + counters.shadowDraws);
    sample.triangles = static_cast<float>(counters.triangles);
    sample.vertices = static_cast<float>(counters.vertices);
    sample.shadowCasters = static_cast<float>(counters.shadowInstances);
    sample.textureMB = static_cast<float>(counters.textureMemory) * BytesToMB;
    sample.meshMB = static_cast<float>(counters.meshMemory) * BytesToMB;
    sample.gfxUsedMB = sample.textureMB + sample.meshMB;
}

// There is no heap that is collected: its two fields stay missing.
void PerfCounters::FillMemory(PerfSample& sample) const {
    char text[128];
    // Reads from offset 0 each time, so no seek is needed. One byte of the buffer is left for the
    // terminator.
    const ssize_t length = _memoryFile >= 0 ? pread(_memoryFile, text, sizeof text - 1, 0) : 0;
    if (length <= 0) {
        return;
    }
    text[length] = '\0';
    long resident = 0, shared = 0, data = 0; // pages
    // Skipped fields don't count towards the 3. "4000 900 300 50 0 700 0" gives resident 900,
    // shared 300 and data 700; with pages of 4096 bytes, totalUsedMB is 600 / 256 = 2.34.
    if (std::sscanf(text, "%*d %ld %ld %*d %*d %ld", &resident, &shared, &data) != 3) {
        return;
    }
    static const float pageMB = static_cast<float>(sysconf(_SC_PAGESIZE)) * BytesToMB;
    sample.totalUsedMB = static_cast<float>(resident - shared) * pageMB;
    sample.totalReservedMB = static_cast<float>(data) * pageMB;
    sample.systemUsedMB = static_cast<float>(resident) * pageMB;
}

} // namespace devtools
