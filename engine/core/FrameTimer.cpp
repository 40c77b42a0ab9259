#include "engine/core/FrameTimer.h"

#include <chrono>
#include <ctime>

namespace engine {

static double GetMilliseconds() {
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

static double GetProcessorMilliseconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) * 1e-6;
}

std::optional<FrameTimings> FrameTimer::GetNewest() { return _newest; }

void FrameTimer::BeginFrame() {
    const double now = GetMilliseconds();
    const double processorTime = GetProcessorMilliseconds();
    if (_frameStart > 0.0) {
        _newest = {.main = now - _frameStart,
                   .presentWait = _waited,
                   .graphicsCard = _graphicsCard,
                   .rest = _rested,
                   .worked = processorTime - _processorTime};
    }
    _frameStart = now;
    _processorTime = processorTime;
    _waited = _rested = 0.0;
}

FrameTimer::Waiting::Waiting(bool isRest) : _start(GetMilliseconds()), _isRest(isRest) {}

FrameTimer::Waiting::~Waiting() {
    const double waited = GetMilliseconds() - _start;
    _waited += waited;
    _rested += _isRest ? waited : 0.0;
}

} // namespace engine
