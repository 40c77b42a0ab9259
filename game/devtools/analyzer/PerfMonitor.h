#pragma once
// PerfMonitor: measures each frame for as long as the game runs. F2 shows what it knows: at first a chip in the corner,
// then a panel that also says what to do about it, then nothing. So do three fingers at once, and five taps into the
// upper right corner. "perf.record 10" on the console writes ten seconds into a table.

#include "game/devtools/analyzer/PerfCollector.h"
#include "game/devtools/analyzer/PerfOverlay.h"
#include "game/devtools/analyzer/PerfSessionRecorder.h"

namespace engine {
struct Touch;
}

namespace devtools {

class PerfMonitor : public engine::Component {
    COMPONENT(PerfMonitor, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::ImmediateGui>;
    static constexpr bool isOnePerObject = true;

    // Makes the one there is, for all scenes. Not while the game ends.
    static void Bootstrap();
    static engine::Ref<PerfMonitor> GetInstance() { return _instance; }
    static void AddConsoleCommands();

    PerfCollector& GetCollector() { return _collector; }
    PerfSessionRecorder& GetRecorder() { return _recorder; }

    // Both stay for the next start.
    PerfHudMode GetMode() const { return _mode; }
    void SetMode(PerfHudMode mode);
    void ToggleHud(); // to the next mode
    float GetHudScale() const { return _overlay.UserScale; }
    void SetHudScale(float scale); // 0.5..3

    // Until so many real seconds are over, or the recorder is stopped. False when no table can be written.
    bool Record(float seconds, std::string_view label);

private:
    void WhenCreated();
    void WhenDestroyed();
    void WhenQuitting() { _recorder.Stop(); }
    void EachFrame();
    void Draw(engine::ImmediateGui& gui) { _overlay.Draw(gui, _mode); }
    bool WasAskedFor(); // by key or fingers
    bool IsFifthCornerTap(const engine::Touch& touch);

    // All made at run time.
    static inline engine::Ref<PerfMonitor> _instance;
    PerfCollector _collector{PerfCollector::DefaultCapacity};
    PerfSessionRecorder _recorder;
    PerfOverlay _overlay{*this};
    engine::Ref<engine::ImmediateGui> _gui; // enabled while it shows anything
    PerfHudMode _mode = PerfHudMode::Hidden;
    double _lastFrame = 0.0;   // real seconds
    double _recordUntil = 0.0; // the same
    int _cornerTaps = 0;
    double _cornerTapDeadline = 0.0; // real seconds
};

} // namespace devtools
