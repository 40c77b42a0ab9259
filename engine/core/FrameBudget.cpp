#include "engine/core/FrameBudget.h"

#include "engine/core/Time.h"

#include <chrono>
#include <limits>
#include <utility>

namespace engine {

namespace {

using Clock = std::chrono::steady_clock;

double limit = std::numeric_limits<double>::infinity();
double spent = 0.0; // seconds, in `frame`
std::int64_t frame = -1;
Clock::time_point watch;

} // namespace

void FrameBudget::SetLimit(double seconds) { limit = seconds; }
bool FrameBudget::HasLimit() { return limit < std::numeric_limits<double>::infinity(); }

void FrameBudget::StartWatch() {
    if (HasLimit()) {
        watch = Clock::now();
    }
}

bool FrameBudget::HasTimeLeft() {
    if (!HasLimit()) {
        return true;
    }
    const bool isFirst = std::exchange(frame, Time::GetFrameCount()) != Time::GetFrameCount();
    const Clock::time_point now = Clock::now();
    spent = (isFirst ? 0.0 : spent) + std::chrono::duration<double>(now - std::exchange(watch, now)).count();
    return isFirst || spent < limit;
}

} // namespace engine
