#pragma once
// FrameTimer: how long the last frames took, and whom they waited for. World, Window and Renderer tell it.
//
//   if (const std::optional<FrameTimings> timings = FrameTimer::GetNewest()) ...

#include <optional>

namespace engine {

// Milliseconds.
struct FrameTimings {
    double main = 0.0;         // of the main thread, from one frame's start to the next, with all its waiting
    double presentWait = 0.0;  // of these, until the screen took the picture
    double graphicsCard = 0.0; // of a picture one to three frames before; 0 where the card doesn't tell
    double rest = 0.0;         // of presentWait, because it was too early for the next frame
    double worked = 0.0;       // processor time of the main thread
};

class FrameTimer {
public:
    // Of the newest whole frame; nothing before there was one.
    static std::optional<FrameTimings> GetNewest();

    static void BeginFrame();
    static void SetGraphicsCardTime(double milliseconds) { _graphicsCard = milliseconds; }

    // Until the end of the block the frame waits for the screen.
    class Waiting {
    public:
        explicit Waiting(bool isRest = false); // there is nothing left to do, but it's too early for the next frame
        ~Waiting();
        Waiting(const Waiting&) = delete;
        Waiting& operator=(const Waiting&) = delete;

    private:
        double _start;
        bool _isRest;
    };

private:
    static inline std::optional<FrameTimings> _newest;
    static inline double _frameStart = 0.0; // milliseconds of a clock that never turns back; 0 before the first frame
    static inline double _waited = 0.0;     // in this frame so far
    static inline double _rested = 0.0;
    static inline double _processorTime = 0.0; // at the frame's start
    static inline double _graphicsCard = 0.0;
};

} // namespace engine
