/*
 * Measures how the main thread copes with a growing crowd and works out what one pedestrian costs.
 * Each new frame timing goes into a ring of recent frame rates and into a window of at least one
 * second; when the window closes, its averages become the figures that the panel shows. The ramp
 * reads the same average to decide whether to spawn another batch or to switch itself off. Cost
 * needs two measurements, one with nobody there and one with people, so it stays unknown until
 * both have been taken.
 */
#include "game/devtools/people/PedStressTester.h"

#include "engine/core/Format.h"
#include "engine/core/FrameTimer.h"
#include "engine/core/Log.h"
#include "engine/maths/Maths.h"
#include "game/devtools/analyzer/PerfMonitor.h"
#include "game/devtools/testground/TestGround.h"

#include <algorithm>

using namespace engine;

namespace devtools {

COMPONENT_CODE(PedStressTester)

static const TestPages pages = {
    {"many people", TestBase::Footpaths, "how many people of the street this machine carries",
     &AddTester<PedStressTester>},
};

void PedStressTester::WhenStarted() { GetComponent<ImmediateGui>()->OnDraw.Add(this, &PedStressTester::Draw); }

// --- Measuring ---

void PedStressTester::EachFrame() {
    if (const std::optional<FrameTimings> frame = FrameTimer::GetNewest()) {
        // Timings come in milliseconds. A main time of 20 with 5 spent waiting to present gives
        // 0.02 seconds and 15 ms of work.
        TakeFrame(static_cast<float>(frame->main / 1000), static_cast<float>(frame->main - frame->presentWait));
    }
}

void PedStressTester::TakeFrame(float seconds, float busyMs) {
    // The floor keeps the division below finite; a frame of length zero counts as 10000 FPS.
    seconds = std::max(seconds, 0.0001f);
    _fpsHistory[static_cast<std::size_t>(_fpsIdx++ % FPS_HISTORY)] = 1.0f / seconds;
    // The head count is noted at the window's first frame, so that CloseWindow can tell whether it
    // has changed since.
    _windowPeds = _windowFrames == 0 ? _crowd.GetCount() : _windowPeds;
    _windowSeconds += seconds;
    _windowBusy += busyMs;
    ++_windowFrames;
    if (_windowSeconds >= 1.0f) {
        CloseWindow();
    }
    // Ramp runs after the window may have closed, so it judges by the newest average.
    Ramp(seconds);
}

void PedStressTester::CloseWindow() {
    const auto frames = static_cast<float>(_windowFrames);
    // Divides by the time really measured and not by one second: 31 frames in 1.02 seconds are
    // 30.4 FPS.
    _fpsAvg = frames / _windowSeconds;
    if (_windowPeds == _crowd.GetCount()) { // else it says little of either number
        _busyMs = _windowBusy / frames;
        _busyPeds = _windowPeds;
        // Only a window that began and ended with nobody there renews the baseline; otherwise the
        // earlier one stands, or -1 if there was none.
        _busyWithoutMs = _busyPeds == 0 ? _busyMs : _busyWithoutMs;
    }
    _windowSeconds = _windowBusy = 0.0f;
    _windowFrames = 0;
}

void PedStressTester::Ramp(float seconds) {
    // While the ramp is off its timer stays at zero, so switching it on waits a whole interval
    // before the first batch.
    _rampTimer = _autoRamp ? _rampTimer + seconds : 0.0f;
    if (!_autoRamp || _rampTimer < _rampInterval) {
        return;
    }
    _rampTimer = 0.0f;
    // An average of zero means that no window has closed yet. That counts as fast enough, or a
    // short interval would end the ramp before anything was measured.
    if (_fpsAvg == 0.0f || _fpsAvg >= _targetFPS) {
        _crowd.Spawn(_rampBatchSize);
        return;
    }
    _autoRamp = false;
    Log::Info(Format("[PedStressTester] {0} people at {1:F1} FPS: too many for {2:F0}.", _crowd.GetCount(), _fpsAvg,
                     _targetFPS));
}

float PedStressTester::GetCostOfOne() const {
    const bool isKnown = _busyPeds > 0 && _busyWithoutMs >= 0.0f;
    // With 6 ms a frame when empty and 8 ms with 100 people, one costs 2 / 100 = 0.02 ms. If the
    // crowded window happened to be the faster one, the difference is held at zero.
    return isKnown ? std::max(_busyMs - _busyWithoutMs, 0.0f) / static_cast<float>(_busyPeds) : PerfSample::Missing;
}

// --- The panel ---

void PedStressTester::Draw(ImmediateGui& gui) {
    gui.SetScale(PerfSkin::FitToScreen());
    const GuiRect screen = gui.GetSafeArea();
    const GuiRect panel{screen.GetRight() - 350, screen.y + 10, 340, 330};
    gui.Fill(panel, PerfSkin::Backdrop, 12);
    gui.Outline(panel, PerfSkin::Line, 1, 12);
    PerfLayout layout(panel, 12);
    const auto say = [&](std::string_view name, const std::string& value, Color color = PerfSkin::TextHi) {
        PerfPanels::InfoRow(gui, layout.Row(17, 0), name, value, color);
    };
    const bool isTooSlow = _fpsAvg > 0 && _fpsAvg < _targetFPS;
    const Ref<people::PedSensorManager> sensors = people::PedSensorManager::GetInstance();
    // The index points at the slot to be written next, so the newest frame lies one before it.
    // Adding the length first avoids a negative remainder: at index 0 this reads slot 119, which
    // is still zero and is shown as missing.
    const float lastFps = _fpsHistory[static_cast<std::size_t>((_fpsIdx + FPS_HISTORY - 1) % FPS_HISTORY)];
    gui.Text(layout.Row(20, 4), "How many people?", PerfSkin::Big);
    say("Active people", Format("{0}", _crowd.GetCount()));
    say("Frame rate of the last second", _fpsAvg > 0 ? Format("{0:F1} FPS", _fpsAvg) : "—",
        isTooSlow ? PerfSkin::Bad : PerfSkin::Good);
    say("Last frame", PerfPanels::MsLabel(lastFps > 0 ? 1000 / lastFps : PerfSample::Missing));
    say("Their senses", Format("{0:F2} ms a frame", sensors ? sensors->GetLastBatchMs() : 0.0));
    if (const Ref<PerfMonitor> monitor = PerfMonitor::GetInstance()) {
        say("Memory", PerfPanels::Num(monitor->GetCollector().GetLatest().totalUsedMB, "0") + " MB");
    }
    constexpr float budget = 2.0f; // milliseconds of a frame
    const float cost = GetCostOfOne();
    say("Each costs", cost > 0 ? Format("{0:F4} ms a frame", cost) : "—");
    // At 0.02 ms each, 2 ms are enough for 100. Unknown and zero costs show a dash, which also
    // keeps the division from meeting a zero.
    say("2 ms a frame are enough for", cost > 0 ? Format("{0:F0}", std::min(budget / cost, 9999.0f)) : "—");

    layout.y += 6;
    DrawGraph(gui, layout.Row(60, 10));
    // Larger than any count on the other buttons; its negative serves as the mark for the button
    // "None".
    constexpr int everybody = 100000;
    const auto addButtons = [&](std::initializer_list<int> counts, auto act) {
        const GuiRect row = layout.Row(24, 6);
        int place = 0;
        for (const int count : counts) {
            const std::string label = count == -everybody ? "None" : Format("{0:+0;-0}", count);
            if (PerfSkin::FlatButton(gui, PerfLayout::Cell(row, place++, 4), label)) {
                act(count);
            }
        }
    };
    addButtons({1, 10, 50, 100}, [this](int count) { _crowd.Spawn(count); });
    // The counts are negative for the sake of their labels and are turned positive again for the
    // call.
    addButtons({-1, -10, -50, -everybody}, [this](int count) { _crowd.DespawnNewest(-count); });
    if (PerfSkin::FlatButton(
            gui, layout.Row(26, 0),
            Format("{0:+0} every {1:F0} s while there are {2:F0} FPS", _rampBatchSize, _rampInterval, _targetFPS),
            _autoRamp)) {
        _autoRamp = !_autoRamp;
    }
}

void PedStressTester::DrawGraph(ImmediateGui& gui, GuiRect rect) const {
    constexpr float most = 120.0f; // FPS
    gui.Fill(rect, PerfSkin::Track, 4);
    const float width = rect.width / FPS_HISTORY;
    for (int i = 0; i < FPS_HISTORY; ++i) { // the oldest first
        // Starting at the next slot to be written gives the oldest frame once the ring is full:
        // after 125 frames that is slot 5. Before then the unused slots come first and have no
        // height, so the graph grows in from the right.
        const float fps = _fpsHistory[static_cast<std::size_t>((_fpsIdx + i) % FPS_HISTORY)];
        const float height = Clamp01(fps / most) * rect.height;
        const Color color = fps >= _targetFPS          ? PerfSkin::Good
                            : fps >= _targetFPS * 0.5f ? PerfSkin::Warn
                                                       : PerfSkin::Bad;
        // The extra half unit makes neighbouring bars overlap, so that no gaps show between them
        // at fractional widths.
        gui.Fill({rect.x + width * static_cast<float>(i), rect.GetBottom() - height, width + 0.5f, height}, color);
    }
    // Uses the same scale as the bars, so a bar that reaches the line has met the target: 30 of
    // 120 FPS is a quarter of the height.
    const float target = rect.GetBottom() - Clamp01(_targetFPS / most) * rect.height;
    gui.Fill({rect.x, target, rect.width, 1}, Color::White().WithAlpha(0.5f));
    gui.Text({rect.x + 3, target - 13, 80, 12}, Format("{0:F0} FPS", _targetFPS), PerfSkin::Tiny, PerfSkin::TextHi);
}

} // namespace devtools
