#pragma once
// FramePixels: in how many pixels the window shows the world. While it takes too long to fill them in for 30 frames a
// second, there are fewer, by a few at a time and at worst by half each way; once it is quick again they come back. The
// interface always has all of them, and so have pictures that are taken.

#include "engine/scene/Component.h"

namespace rendering {

class FramePixels : public engine::Component {
    COMPONENT(FramePixels, Component)

public:
    static constexpr float least = 0.5f; // of the window's, each way

    // For the whole game, where there is a window.
    static void Start();

    // What frames of the last moments took on average, and how much of that the game waited for pixels. In seconds.
    void Evaluate(double frame, double waited, double now);

private:
    void EachFrame();

    struct Moments {
        double seconds = 0.0;
        double waitedSeconds = 0.0;
        int frames = 0;
    };

    // Made at run time. All times are real ones, in seconds.
    Moments _moments;
    double _nextEvaluation = 0.0;
    double _slowUntil = 0.0;              // when frames were too long for the last time, or got more pixels
    double _lastGain = -engine::infinity; // none yet, or it was too much
    double _patience = 4.0;               // for how long frames must have been quick
};

} // namespace rendering
