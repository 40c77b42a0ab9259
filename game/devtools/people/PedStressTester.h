#pragma once
// PedStressTester: how many people of the street this machine carries. They come in batches, by button or by themselves
// for as long as the frame rate holds.

#include "engine/ui/ImmediateGui.h"
#include "game/devtools/people/TestCrowd.h"

#include <array>

namespace devtools {

class PedStressTester : public engine::Component {
    COMPONENT(PedStressTester, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::ImmediateGui>;

    bool _autoRamp = false; // a batch after each interval, until the frame rate is below the target
    int _rampBatchSize = 10;
    float _rampInterval = 2.0f; // real seconds
    float _targetFPS = 30.0f;
    FIELDS(_autoRamp, _rampBatchSize, _rampInterval, _targetFPS)

    TestCrowd& GetCrowd() { return _crowd; }
    float GetAverageFps() const { return _fpsAvg; } // of the last whole second; 0 before that
    // Milliseconds of the main thread for one of them; below 0 before there were frames with and without people.
    float GetCostOfOne() const;

    // A frame that took so long, with so many milliseconds of work.
    void TakeFrame(float seconds, float busyMs);

private:
    static constexpr int FPS_HISTORY = 120; // frames

    void WhenStarted();
    void WhenDestroyed() { _crowd.DespawnAll(); }
    void EachFrame();
    void CloseWindow();
    void Ramp(float seconds);

    void Draw(engine::ImmediateGui& gui);
    void DrawGraph(engine::ImmediateGui& gui, engine::GuiRect rect) const;

    // All made at run time.
    TestCrowd _crowd;
    std::array<float, FPS_HISTORY> _fpsHistory{};
    int _fpsIdx = 0; // frames so far
    float _rampTimer = 0.0f;

    // Of the second that is being measured.
    float _windowSeconds = 0.0f;
    float _windowBusy = 0.0f; // milliseconds
    int _windowFrames = 0;
    int _windowPeds = 0; // at its start

    // Of the last whole one.
    float _fpsAvg = 0.0f;
    float _busyMs = 0.0f; // a frame
    int _busyPeds = 0;
    float _busyWithoutMs = -1.0f; // the same while nobody was there
};

} // namespace devtools
