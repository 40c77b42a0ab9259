#pragma once
// PerfMonitor: measures each frame for as long as the game runs. F2 shows what it knows: at first a few lines, then
// also what to do about it, then nothing. "perf.record 10" on the console writes ten seconds into a table.

#include "game/devtools/analyzer/PerfCollector.h"
#include "game/devtools/analyzer/PerfSessionRecorder.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"

namespace devtools {

GAME_ENUM(PerfHudMode, int, Hidden, Compact, Full)

class PerfMonitor : public engine::Component {
    COMPONENT(PerfMonitor, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::Canvas>;

    static void Bootstrap(); // once, for all scenes
    static engine::Ref<PerfMonitor> GetInstance() { return _instance; }
    static void AddConsoleCommands();

    PerfCollector& GetCollector() { return _collector; }
    PerfSessionRecorder& GetRecorder() { return _recorder; }

    PerfHudMode GetMode() const { return _mode; }
    void SetMode(PerfHudMode mode); // stays for the next start
    void ToggleHud();               // to the next mode

    // Until so many real seconds are over.
    bool Record(float seconds, std::string_view label);

private:
    void WhenCreated();
    void WhenDestroyed();
    void WhenQuitting() { _recorder.Stop(); }
    void EachFrame();
    void ShowNumbers();

    // All made at run time.
    static inline engine::Ref<PerfMonitor> _instance;
    PerfCollector _collector{PerfCollector::DefaultCapacity};
    PerfSessionRecorder _recorder;
    PerfHudMode _mode = PerfHudMode::Hidden;
    double _lastFrame = 0.0;   // real seconds
    double _recordUntil = 0.0; // the same
    double _nextNumbers = 0.0; // the same
    engine::Ref<engine::SceneObject> _panel;
    engine::Ref<engine::Label> _text;
};

} // namespace devtools
