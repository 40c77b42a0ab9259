#include "game/analytics/SessionClock.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "game/analytics/AnalyticsHelper.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/SessionEvents.h"

#include <algorithm>

using engine::Time;
using engine::WallClock;

namespace analytics {

void SessionClock::BeginSessionClock() {
    _sessionClockRunning = true;
    _foregroundStartedAt = Time::GetRealNow();
    _sessionForegroundSec = 0.0;
    _sessionBackgroundCount = 0;
    _atStart = askProgress();
}

void SessionClock::OnPause(bool isPaused) {
    if (askIsAdShowing()) {
        return;
    }
    if (isPaused && _sessionClockRunning) {
        ++_sessionBackgroundCount;
        _sessionForegroundSec += Time::GetRealNow() - _foregroundStartedAt;
        _backgroundedAtUtc = WallClock::GetUtcNow();
        ReportSession();
    } else if (!isPaused) {
        const double secondsAway = (WallClock::GetUtcNow() - _backgroundedAtUtc).GetTotalSeconds();
        if (!_sessionClockRunning || secondsAway >= SESSION_TIMEOUT_SECONDS) {
            BeginSessionClock();
        }
        _foregroundStartedAt = Time::GetRealNow();
    }
}

void SessionClock::ReportSession() const {
    const bool isMidRide = askIsMidRide();
    const SessionProgress now = askProgress();
    AnalyticsManagerWrapper::GetInstance().LogEvent(
        SessionEndEventArgs{.durationSec = std::max(engine::RoundToInt(_sessionForegroundSec), 0),
                            .backgroundCount = _sessionBackgroundCount,
                            .exitReason = "backgrounded",
                            .endedMidRide = isMidRide,
                            .lastScreen = isMidRide ? "ride" : AnalyticsHelper::LastScreen,
                            .ridesCompletedThisSession = std::max(now.finishedRides - _atStart.finishedRides, 0),
                            .cashDelta = now.cash - _atStart.cash});
}

} // namespace analytics
