#include "game/devtools/analyzer/PerfMonitor.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "game/devtools/analyzer/PerfSceneCensus.h"
#include "game/ui/Theme.h"

#include <cstdio>
#include <stdexcept>
#include <utility>

using namespace engine;
using namespace ui;

namespace devtools {

COMPONENT_CODE(PerfMonitor)

static constexpr const char* PrefKeyMode = "Corvane.PerformanceAnalyzer.HudMode";

void PerfMonitor::Bootstrap() {
    SceneObject& object = SceneObject::Create("[Corvane Performance Analyzer]");
    object.AddComponent<Canvas>().order = 1990; // below the console
    object.AddComponent<PerfMonitor>();
    Scenes::KeepAcrossLoads(object);
}

void PerfMonitor::WhenCreated() {
    _instance = this;
    _recorder.Source = &_collector;
    _lastFrame = Time::GetRealNow();
    _collector.Start();

    Image& panel = AddPanel(GetObject(), "Panel", PanelKind::Glass);
    panel.GetComponent<RectTransform>()->Place({0, 0.5f}, {gap, 0}, {760, 300});
    panel.takesPointers = false;
    _text = &AddText(panel.GetObject(), "", TextKind::Small, colors::snow);
    _text->GetComponent<RectTransform>()->Stretch(gap, smallGap, gap, smallGap);
    _panel = &panel.GetObject();
    _panel->SetActive(false);
    SetMode(static_cast<PerfHudMode>(StoredSettings::GetInt(PrefKeyMode)));
}

void PerfMonitor::WhenDestroyed() {
    _recorder.Stop();
    _collector.Dispose();
}

void PerfMonitor::SetMode(PerfHudMode mode) {
    if (_mode == mode || ToText(mode).empty()) {
        return;
    }
    _mode = mode;
    StoredSettings::SetInt(PrefKeyMode, static_cast<int>(mode));
    _panel->SetActive(mode != PerfHudMode::Hidden);
    _panel->GetComponent<RectTransform>()->SetSize({760, mode == PerfHudMode::Full ? 860.0f : 250.0f});
    _nextNumbers = 0.0;
}

void PerfMonitor::ToggleHud() {
    SetMode(_mode == PerfHudMode::Full ? PerfHudMode::Hidden : static_cast<PerfHudMode>(static_cast<int>(_mode) + 1));
}

void PerfMonitor::EachFrame() {
    // Not the game's own time, which makes long frames shorter.
    const double now = Time::GetRealNow();
    _collector.Tick(static_cast<float>(now - std::exchange(_lastFrame, now)));
    _recorder.Write(_collector.GetLatest());
    if (_recordUntil > 0.0 && now >= _recordUntil) {
        _recordUntil = 0.0;
        _recorder.Stop();
    }
    if (Input::WasKeyPressed(Key::F2)) {
        ToggleHud();
    }
    if (_mode != PerfHudMode::Hidden && now >= _nextNumbers) {
        _nextNumbers = now + _collector.AnalysisInterval;
        ShowNumbers();
    }
}

// --- What is shown ---

static std::string Show(float value, std::string_view pattern) {
    return PerfSample::Has(value) ? FormatNumber(value, pattern) : "—";
}

void PerfMonitor::ShowNumbers() {
    const PerfSample& sample = _collector.GetSmoothed();
    const BoundResult& bound = _collector.GetBound();
    PerfHistory& history = _collector.GetHistory();
    std::string text = Format("{0} FPS   {1} ms   slowest 1%: {2} FPS\n", Show(sample.fps, "0"),
                              Show(sample.frameMs, "0.0"), Show(history.OnePercentLowFps(history.GetCount()), "0"));
    text += Format("Main {0}   GPU {1}   waits {2}\n", BoundAnalyzer::Ms(sample.CpuMainBusyMs()),
                   BoundAnalyzer::Ms(sample.gpuMs), BoundAnalyzer::Ms(sample.cpuPresentWaitMs));
    text += Format("Draws {0} for {1} things   triangles {2}\n", Show(sample.batches, "#,##0"),
                   Show(sample.drawCalls, "#,##0"), Show(sample.triangles, "#,##0"));
    text += Format("Memory {0} MB   textures {1} MB   meshes {2} MB\n", Show(sample.systemUsedMB, "0"),
                   Show(sample.textureMB, "0"), Show(sample.meshMB, "0"));
    text += Format("{0}{1}   {2:F3} ms for this", _recorder.IsRecording() ? "REC   " : "", bound.headline,
                   _collector.GetSelfCostMs());
    if (_mode == PerfHudMode::Full) {
        text += "\n\n" + bound.detail + "\n" + bound.advice + "\n";
        const auto& insights = _collector.GetInsights().GetInsights();
        for (const PerfInsight& insight : insights) {
            text += Format("\n{0}: {1}", insight.severity, insight.title);
            if (&insight == &insights.front()) { // the worst
                text += "\n" + insight.action;
            }
        }
    }
    _text->SetText(std::move(text));
}

// --- Tables ---

bool PerfMonitor::Record(float seconds, std::string_view label) {
    _recordUntil = Time::GetRealNow() + seconds;
    return _recorder.Start(label);
}

static PerfMonitor& GetMonitor() {
    if (!PerfMonitor::GetInstance()) {
        throw std::invalid_argument("The game has not started yet.");
    }
    return *PerfMonitor::GetInstance();
}

static std::string RecordTable(const std::vector<std::string>& arguments) {
    float seconds = 0.0f;
    if (arguments.empty() || std::sscanf(arguments[0].c_str(), "%f", &seconds) != 1 || !(seconds > 0.0f)) {
        throw std::invalid_argument("perf.record needs a number of seconds");
    }
    PerfMonitor& monitor = GetMonitor();
    if (!monitor.Record(seconds, arguments.size() > 1 ? arguments[1] : Scenes::GetActive().GetName())) {
        throw std::invalid_argument("The table can't be written; the log says why.");
    }
    return monitor.GetRecorder().GetCurrentPath().string();
}

void PerfMonitor::AddConsoleCommands() {
    Console::Add("perf.record", "SECONDS [NAME]: writes a row for each frame into a table", RecordTable);
    Console::Add("perf.show", "the next of: nothing, numbers, numbers and advice; as F2", [](const auto&) {
        GetMonitor().ToggleHud();
        return std::string(ToText(GetMonitor().GetMode()));
    });
    Console::Add("perf.census", "writes what the scene has to draw into a file", [](const auto&) {
        const std::filesystem::path file = PerfSceneCensus::WriteReport();
        if (file.empty()) {
            throw std::invalid_argument("The file can't be written; the log says why.");
        }
        return file.string();
    });
}

} // namespace devtools
