#pragma once
// TimelinePlayer: where a ride is in its planned weather, and when the next step is due: by the time driven, or by the
// distance.

#include "game/sky/plan/WeatherTimeline.h"

#include <optional>

namespace sky {

struct TimelinePlayerSettings {
    bool driveByDistance = false;
    float tilePullSeconds = 60.0f; // a tile brings its change so much earlier
    float overdueFactor = 2.0f;    // by distance: weather that has stayed so many times too long moves on all the same
    float catchUpSeconds = 4.0f;   // of each blend, when several are due at once
    RECORD(TimelinePlayerSettings, driveByDistance, tilePullSeconds, overdueFactor, catchUpSeconds)
};

class TimelinePlayer {
public:
    struct Change {
        WeatherStep step;
        float blendSeconds = 0.0f;
    };

    // One that begins later is in the weather of that moment.
    TimelinePlayer(WeatherTimeline timeline, const TimelinePlayerSettings& settings, float startSeconds = 0.0f);

    bool isPaused = false;

    const WeatherTimeline& GetTimeline() const { return _timeline; }
    const WeatherStep& GetCurrent() const { return _timeline.steps[_index]; }
    const WeatherStep* GetNext() const;
    std::size_t GetIndex() const { return _index; }
    float GetRideSeconds() const { return _rideSeconds; }
    float GetDistanceMeters() const { return _distanceMeters; }
    float GetNowSeconds() const; // on the timeline
    bool IsExhausted() const;

    void ReportDistance(float meters) { _distanceMeters = std::max(_distanceMeters, meters); }
    // True when its change comes now, as it was due soon.
    bool TileEntered(int tileIndex, const std::vector<RideTile>& tiles);
    // What comes after the current step. The first one of `remainder` is that step.
    void ReplaceRemainder(const WeatherTimeline& remainder);

    // At most one step each time, so that none is left out.
    std::optional<Change> Tick(float deltaTime);

private:
    bool UsesDistance() const { return _settings.driveByDistance && _timeline.GetMetersPerSecond() > 0.0f; }
    bool IsDue(std::size_t index) const;
    bool IsOverdue(const WeatherStep& next) const;

    TimelinePlayerSettings _settings;
    WeatherTimeline _timeline;
    std::size_t _index = 0;
    std::size_t _pulledIndex = 0; // 0 is none
    float _distanceMeters = 0.0f; // the farthest so far
    float _rideSeconds = 0.0f;
    float _stepElapsed = 0.0f;    // seconds in the current step
    float _blockedSeconds = 0.0f; // until the next one may come
};

} // namespace sky
