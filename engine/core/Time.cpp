#include "engine/core/Time.h"

#include <algorithm>
#include <atomic>
#include <chrono>

namespace engine {

namespace {

using Clock = std::chrono::steady_clock;

// Other threads ask for the real time, too, for what they log.
std::atomic<bool> usesRealClock = false;
std::atomic<double> realNow = 0.0; // where the real clock isn't used: the frames' own time, not capped
std::atomic<Clock::time_point> startOfRealClock{};

} // namespace

double Time::GetRealNow() {
    if (!usesRealClock) {
        return realNow;
    }
    return std::chrono::duration<double>(Clock::now() - startOfRealClock.load()).count();
}

void Time::UseRealClock(bool use) {
    const auto sinceStart = std::chrono::duration<double>(GetRealNow());
    realNow = sinceStart.count();
    startOfRealClock = Clock::now() - std::chrono::duration_cast<Clock::duration>(sinceStart);
    usesRealClock = use;
}

void Time::SetScale(float scale) { _scale = std::clamp(scale, 0.0f, 100.0f); }

void Time::BeginFrame(double seconds) {
    realNow += seconds;
    const double held = std::min(seconds, static_cast<double>(longestFrame));
    _unscaledDelta = static_cast<float>(held);
    _delta = static_cast<float>(held * _scale);
    _unscaledNow += held;
    _now += held * _scale;
    ++_frameCount;
}

void Time::Reset() {
    realNow = 0.0;
    startOfRealClock = Clock::now();
    _delta = 0.0f;
    _unscaledDelta = 0.0f;
    _now = 0.0;
    _unscaledNow = 0.0;
    _physicsNow = 0.0;
    _unsteppedTime = 0.0;
    _scale = 1.0f;
    _isInPhysicsStep = false;
}

} // namespace engine
