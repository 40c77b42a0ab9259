#pragma once
// SessionClock: how long the game was played, and what came of it. Each time the game goes to the background it reports
// the session so far. A player who comes back within half an hour goes on with it.

#include "engine/core/DateTime.h"

#include <functional>

namespace analytics {

struct SessionProgress {
    int finishedRides = 0;
    int cash = 0;
};

class SessionClock {
public:
    static constexpr double SESSION_TIMEOUT_SECONDS = 1800.0;

    // What the clock asks those who know; each is set by the folder that has the answer.
    static inline std::function<SessionProgress()> askProgress = [] { return SessionProgress(); };
    static inline std::function<bool()> askIsMidRide = [] { return false; };
    static inline std::function<bool()> askIsAdShowing = [] { return false; };

    void BeginSessionClock();
    // What an advertisement does to the game doesn't count.
    void OnPause(bool isPaused);

private:
    void ReportSession() const;

    bool _sessionClockRunning = false;
    double _foregroundStartedAt = 0.0;  // real seconds since the start of the game
    double _sessionForegroundSec = 0.0; // of the stretches that have ended
    int _sessionBackgroundCount = 0;
    engine::DateTime _backgroundedAtUtc;
    SessionProgress _atStart;
};

} // namespace analytics
