/*
 * Measures frames by real time and decides when the display changes and when a recording ends.
 * Bootstrap makes one component that outlives scene changes. Each frame it ticks the collector,
 * lets the recorder write the newest sample, ends a recording that is due and then looks for the
 * key or touches. Console commands look that component up when they run, not when they are added.
 * Mode and scale change through setters that store them as well.
 */
#include "game/devtools/analyzer/PerfMonitor.h"

#include "engine/World.h"
#include "engine/core/Console.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Time.h"
#include "engine/device/Window.h"
#include "engine/input/Input.h"
#include "engine/maths/Maths.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "game/devtools/analyzer/PerfSceneCensus.h"

#include <algorithm>
#include <cstdio>
#include <stdexcept>
#include <utility>

using namespace engine;

namespace devtools {

COMPONENT_CODE(PerfMonitor)

static constexpr const char* PrefKeyMode = "Corvane.PerformanceAnalyzer.HudMode";
static constexpr const char* PrefKeyScale = "Corvane.PerformanceAnalyzer.HudScale";

void PerfMonitor::Bootstrap() {
    if (_instance || World::IsQuitting()) {
        return;
    }
    SceneObject& object = SceneObject::Create("[Corvane Performance Analyzer]");
    object.AddComponent<PerfMonitor>();
    object.GetComponent<Canvas>()->order = 1990; // below the console
    Scenes::KeepAcrossLoads(object);
}

void PerfMonitor::WhenCreated() {
    if (_instance) {
        GetObject().Destroy(); // that one goes on
        return;
    }
    _instance = this;
    _recorder.Source = &_collector;
    // Set here so that the first Tick gets the time since creation, not the clock's whole reading
    // since zero.
    _lastFrame = Time::GetRealNow();
    _collector.Start();
    _overlay.UserScale = StoredSettings::GetFloat(PrefKeyScale, 1.0f);
    _gui = GetComponent<ImmediateGui>();
    _gui->OnDraw.Add(this, &PerfMonitor::Draw);
    // _mode starts as Hidden, so SetMode returns early on a stored Hidden and would not disable
    // the gui itself.
    _gui->SetEnabled(false);
    SetMode(static_cast<PerfHudMode>(StoredSettings::GetInt(PrefKeyMode)));
}

void PerfMonitor::WhenDestroyed() {
    // The recorder's Source points at the collector, so the recorder stops first.
    _recorder.Stop();
    _collector.Dispose();
}

// --- What is shown ---

void PerfMonitor::SetMode(PerfHudMode mode) {
    // The stored number may stand for no mode. Such a value has no text and is dropped, which
    // leaves the mode as it was.
    if (_mode == mode || ToText(mode).empty()) {
        return;
    }
    _mode = mode;
    StoredSettings::SetInt(PrefKeyMode, static_cast<int>(mode));
    _gui->SetEnabled(mode != PerfHudMode::Hidden);
}

void PerfMonitor::ToggleHud() {
    // Goes 0, 1, 2 and back to 0. Without the case for Full the sum would be 3, which SetMode
    // refuses.
    SetMode(_mode == PerfHudMode::Full ? PerfHudMode::Hidden : static_cast<PerfHudMode>(static_cast<int>(_mode) + 1));
}

void PerfMonitor::SetHudScale(float scale) {
    _overlay.UserScale = Clamp(scale, PerfOverlay::SmallestScale, PerfOverlay::LargestScale);
    StoredSettings::SetFloat(PrefKeyScale, _overlay.UserScale);
}

// --- Each frame ---

void PerfMonitor::EachFrame() {
    // Not the game's own time, which makes long frames shorter.
    const double now = Time::GetRealNow();
    if (_mode != PerfHudMode::Hidden) {
        _collector.AddSelfCost(_gui->GetCostMs());
    }
    // exchange stores the new time and hands out the old one. Subtracting in double keeps short
    // frames exact even when the clock reads high. Tick comes before Write, so the row holds this
    // frame.
    _collector.Tick(static_cast<float>(now - std::exchange(_lastFrame, now)));
    _recorder.Write(_collector.GetLatest());
    // Checked after Write, so the frame that reaches the end is still recorded: ten seconds begun
    // at 100 end with the first frame at 110 or later.
    if (_recorder.IsRecording() && now >= _recordUntil) {
        _recorder.Stop();
    }
    if (WasAskedFor()) {
        ToggleHud();
    }
}

bool PerfMonitor::WasAskedFor() {
    if (Input::WasKeyPressed(Key::F2)) {
        return true;
    }
    constexpr std::size_t fingers = 3;
    const std::span<const Touch> touches = Input::GetTouches();
    // True for no touches as well, hence the check for empty below. A finger that was already down
    // makes it false, so three fingers must land within the same frame.
    const bool areNew = std::ranges::all_of(touches, [](Touch touch) { return touch.phase == TouchPhase::Began; });
    if (!areNew || touches.empty()) {
        return false;
    }
    return touches.size() == fingers || (touches.size() == 1 && IsFifthCornerTap(touches[0]));
}

// Taps on buttons don't count: the ride has some there that are pressed again and again.
bool PerfMonitor::IsFifthCornerTap(const Touch& touch) {
    constexpr float corner = 0.8f; // from there on, in shares of the screen
    constexpr int enough = 5;
    constexpr double patience = 0.5; // seconds between two taps
    const std::vector<PointerHit> hits = EventSystem::RaycastAll(touch.position);
    const bool isOnButton = !hits.empty() && hits.front().object->GetComponentInParents<Button>();
    const Vector2 screen = Window::GetSize();
    // On a screen of 1000 by 500 a tap counts with x above 800 and y above 400. A single tap
    // elsewhere, or on a button, starts the count over.
    if (touch.position.x <= corner * screen.x || touch.position.y <= corner * screen.y || isOnButton) {
        _cornerTaps = 0;
        return false;
    }
    const double now = Time::GetRealNow();
    // Each tap renews the deadline, so five taps may take up to two seconds: four pauses of 0.5.
    _cornerTaps = now > _cornerTapDeadline ? 1 : _cornerTaps + 1;
    _cornerTapDeadline = now + patience;
    if (_cornerTaps < enough) {
        return false;
    }
    _cornerTaps = 0;
    return true;
}

// --- Tables ---

bool PerfMonitor::Record(float seconds, std::string_view label) {
    // The panel passes infinity, which never falls due, so its recordings last until they are
    // stopped.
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
    // Written as !(seconds > 0) because sscanf also reads "nan", which a test for <= 0 would let
    // through. Text behind the number is ignored: "10s" gives 10.
    if (arguments.empty() || std::sscanf(arguments[0].c_str(), "%f", &seconds) != 1 || !(seconds > 0.0f)) {
        throw std::invalid_argument("needs a number of seconds");
    }
    PerfMonitor& monitor = GetMonitor();
    if (!monitor.Record(seconds, arguments.size() > 1 ? arguments[1] : Scenes::GetActive().GetName())) {
        throw std::invalid_argument("The table can't be written; the log says why.");
    }
    return monitor.GetRecorder().GetCurrentPath().string();
}

void PerfMonitor::AddConsoleCommands() {
    Console::Add("perf.record", "SECONDS [NAME]: writes a row for each frame into a table", RecordTable);
    Console::Add("perf.show", "the next of: nothing, a chip, a panel with advice; as F2", [](const auto&) {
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
