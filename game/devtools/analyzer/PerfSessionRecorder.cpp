/*
 * Writes measured samples into a table file: lines with # that describe the machine and the scene,
 * then column names and rows. Start opens the file, Write collects samples in a fixed batch,
 * FlushRows puts the batch into the file, and Stop writes what is left with the closing lines.
 * Describing lines can also stand between rows, when the active scene changes. A batch that can't
 * be written ends the recording with a warning instead of an exception for the caller.
 */
#include "game/devtools/analyzer/PerfSessionRecorder.h"

#include "engine/core/DateTime.h"
#include "engine/core/Files.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "engine/device/Window.h"
#include "engine/scene/Scene.h"
#include "game/devtools/analyzer/PerfCollector.h"
#include "game/devtools/analyzer/PerfSceneCensus.h"
#include "game/foundation/AppVersion.h"
#include "game/foundation/device/DeviceTierManager.h"
#include "game/rendering/FrameRateManager.h"

#include <algorithm>
#include <cctype>
#include <span>
#include <stdexcept>
#include <utility>

using namespace engine;
using foundation::DeviceTierManager;

namespace devtools {

// What a file's name can hold everywhere.
static std::string MakeLabel(std::string_view label) {
    std::string safe(label.empty() ? "session" : label);
    // Whatever isn't a letter, digit or underscore becomes a dash: Depot 2/night gives
    // Depot-2-night. The parameter is unsigned because isalnum isn't defined for negative values.
    std::ranges::replace_if(safe, [](unsigned char letter) { return !std::isalnum(letter) && letter != '_'; }, '-');
    return safe;
}

std::filesystem::path PerfSessionRecorder::GetSessionFolder() {
    return Files::GetDataFolder() / "CorvanePerformanceAnalyzer";
}

bool PerfSessionRecorder::Start(std::string_view label) {
    // A recording that still runs gets its last rows and closing lines before the path and the
    // counts are set anew.
    Stop();
    try {
        std::filesystem::create_directories(GetSessionFolder());
        const std::string time = FormatDate(WallClock::GetNow(), "yyyyMMdd-HHmmss");
        _currentPath = GetSessionFolder() / ("perf-" + MakeLabel(label) + "-" + time + ".csv");
        _writer.clear();
        _writer.open(_currentPath, std::ios::binary | std::ios::trunc);
        _rows = 0;
        _pendingCount = 0;
        // Set before the first sample, or Write would take it for a change of scene.
        _scene = Scenes::GetActive().GetId();
        _sceneName = Scenes::GetActive().GetName();
        WriteHeader();
        WriteCensus();
        _writer << PerfSample::CsvHeader << '\n';
        // A file that couldn't be opened leaves the stream in a failed state, where the writes
        // above do nothing; Flush turns that into the exception caught below.
        Flush();
        return true;
    } catch (const std::exception& error) {
        _writer.close();
        Log::Warning(std::string("[Corvane Performance Analyzer] Could not start a recording: ") + error.what());
        return false;
    }
}

void PerfSessionRecorder::WriteHeader() {
    const DeviceFacts& device = Device::Get();
    const PerfBudget& budget = PerfBudget::GetActive();
    const PerfTierBudget& tier = budget.Resolve();
    const Vector2 screen = Window::GetSize();
    // Starts after the last opening parenthesis; below, the text is cut at its first blank.
    // Without a parenthesis rfind gives npos, and npos + 1 is 0, so the whole text is taken.
    const std::string platform = device.system.substr(device.system.rfind('(') + 1);
    const int quality = DeviceTierManager::GetCurrentQualityLevelIndex();
    // Indexes begin at 0, so the one for Flagship with Ultra, taken as the last, plus 1 is the
    // number of levels.
    const int qualityLevels =
        DeviceTierManager::QualityLevelIndex(foundation::DeviceCategory::Flagship, foundation::QualityPreset::Ultra) +
        1;
    _writer
        << "\xEF\xBB\xBF# Corvane Performance Analyzer session\n"
        << Format("# recorded={0:yyyy-MM-dd HH:mm:ss}\n", WallClock::GetNow())
        << Format("# app=Bus Game version={0} engine={0}\n", foundation::appVersion)
        << Format("# developmentBuild={0} platform={1}\n", device.isDebugBuild, platform.substr(0, platform.find(' ')))
        << Format("# device={0} os={1}\n", device.model, device.system)
        << Format("# cpu={0} cores={1} ram={2}MB\n", device.processor, device.processorCount, device.memoryMegabytes)
        << Format("# gpu={0} api={1} vram={2}MB\n", device.graphicsName,
                  device.graphicsApi.substr(0, device.graphicsApi.find(' ')), device.graphicsMemoryMegabytes)
        << Format("# screen={0}x{1} dpi={2} refresh={3}Hz\n", screen.x, screen.y, device.dotsPerInch,
                  device.refreshRate)
        << Format("# driver={0} shaderLevel={1} multiThreadedRendering={2}\n", device.graphicsApi, device.shaderLevel,
                  false)
        << Format("# qualityLevel={0} (index {1}) of {2}\n", PerfSceneCensus::GetQualityName(), quality, qualityLevels)
        << "# renderPipeline=none (Built-in)\n"
        << Format("# analyzerTier={0} targetFps={1} tierNominalFps={2} memoryBudgetMB={3}\n", budget.ResolvedTier(),
                  tier.EffectiveTargetFps(), tier.targetFps, tier.memoryBudgetMB)
        << Format("# targetFrameRate={0} vSyncCount={1}\n", rendering::FrameRateGoal::current,
                  Window::HasVerticalSync() ? 1 : 0)
        << Format("# warmupSamplesDiscarded={0}\n", PerfCollector::DefaultWarmupSamples)
        << "# times are milliseconds, memory is MB, empty cell = counter unavailable in this build\n";
}

void PerfSessionRecorder::Write(const PerfSample& sample) {
    if (!IsRecording()) {
        return;
    }
    // Checked before the sample is stored, so that the old scene's rows stand above the line about
    // the change and this one below it.
    if (Scenes::GetActive().GetId() != _scene) {
        MarkSceneChange(Scenes::GetActive());
    }
    _pending[_pendingCount++] = sample;
    ++_rows;
    if (_pendingCount == BatchSize) {
        FlushRows();
    }
}

void PerfSessionRecorder::Flush() {
    if (!_writer.flush()) {
        throw std::runtime_error(_currentPath.string() + " can't be written");
    }
}

void PerfSessionRecorder::FlushRows() {
    if (_pendingCount == 0) {
        return;
    }
    _batch.clear();
    // The count goes to 0 before anything is written. If the write fails, Stop calls FlushRows
    // again, which then finds nothing pending and returns; otherwise the two would call each other
    // without end.
    for (const PerfSample& sample : std::span(_pending).first(std::exchange(_pendingCount, 0))) {
        sample.AppendCsvRow(_batch);
        _batch += '\n';
    }
    try {
        _writer << _batch;
        Flush();
    } catch (const std::exception& error) {
        Log::Warning(std::string("[Corvane Performance Analyzer] Recording stopped — write failed: ") + error.what());
        Stop();
    }
}

void PerfSessionRecorder::MarkSceneChange(const Scene& scene) {
    FlushRows();
    _scene = scene.GetId();
    _writer << Format("# scene changed at row {0}: '{1}' -> '{2}'\n", _rows, _sceneName, scene.GetName());
    _sceneName = scene.GetName();
    WriteCensus();
    // Flush would throw here, and Write has nothing around it to catch that; the stream stays
    // failed, so the next batch reports it.
    _writer.flush();
}

void PerfSessionRecorder::WriteCensus() {
    const std::filesystem::path census = AutoCensus ? PerfSceneCensus::WriteReport() : std::filesystem::path();
    if (!census.empty()) {
        // The name is enough, as the report lies in the same folder.
        _writer << "# census=" << census.filename().string() << '\n';
    }
}

void PerfSessionRecorder::WriteFooter() {
    if (!Source) {
        return;
    }
    const PerfCapabilities& measured = Source->GetCapabilities();
    _writer << Format("# --- session end: {0} rows ---\n", _rows)
            << Format("# renderCounters={0} memoryCounters={1} frameTimings={2}\n", measured.renderCounters,
                      measured.memoryCounters, measured.frameTimings)
            << (measured.gpuTimingSuspect
                    ? "# WARNING gpuMs is NOT per-frame cost on this platform - the driver reported values longer than "
                      "the frame itself (submit-to-complete latency). It was excluded from the bound verdict. Do not "
                      "compare the gpuMs column against cpuMainMs/cpuRenderMs.\n"
                    : "# gpuMs passed the plausibility check against frameMs.\n");
}

// Without a recording it does nothing, which lets Start call it unasked. Up to BatchSize - 1 rows
// may still be pending, and they have to go out before the closing lines.
void PerfSessionRecorder::Stop() {
    if (!IsRecording()) {
        return;
    }
    FlushRows(); // which ends here, too, when it can't write
    if (IsRecording()) {
        _writer.clear(); // also after a failure there may be room for these few lines
        WriteFooter();
        _writer.close();
    }
}

} // namespace devtools
