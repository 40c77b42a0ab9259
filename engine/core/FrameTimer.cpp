#include "engine/core/FrameTimer.h"

#include <chrono>

namespace engine {

static double GetMilliseconds() {
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

std::optional<FrameTimings> FrameTimer::GetNewest() { return _newest; }

void FrameTimer::BeginFrame() {
    const double now = GetMilliseconds();
    if (_frameStart > 0.0) {
        _newest = {.main = now - _frameStart, .presentWait = _waited, .graphicsCard = _graphicsCard};
    }
    _frameStart = now;
    _waited = 0.0;
}

FrameTimer::Waiting::Waiting() : _start(GetMilliseconds()) {}

FrameTimer::Waiting::~Waiting() { _waited += GetMilliseconds() - _start; }

} // namespace engine
