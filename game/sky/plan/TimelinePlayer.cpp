#include "game/sky/plan/TimelinePlayer.h"

#include <utility>

namespace sky {

TimelinePlayer::TimelinePlayer(WeatherTimeline timeline, const TimelinePlayerSettings& settings, float startSeconds)
    : _settings(settings), _timeline(std::move(timeline)), _rideSeconds(startSeconds) {
    while (GetNext() && GetNext()->atSeconds <= startSeconds) {
        ++_index;
    }
    _stepElapsed = std::max(startSeconds - GetCurrent().atSeconds, 0.0f);
}

const WeatherStep* TimelinePlayer::GetNext() const {
    return _index + 1 < _timeline.steps.size() ? &_timeline.steps[_index + 1] : nullptr;
}

float TimelinePlayer::GetNowSeconds() const {
    const float now = UsesDistance() ? _distanceMeters / _timeline.GetMetersPerSecond() : _rideSeconds;
    return std::max(now, GetCurrent().atSeconds);
}

bool TimelinePlayer::IsExhausted() const {
    constexpr float shortest = 60.0f; // seconds
    if (GetNext()) {
        return false;
    }
    if (!_settings.driveByDistance) {
        return _rideSeconds >= _timeline.totalSeconds;
    }
    const float left = std::max(shortest, _timeline.totalSeconds - GetCurrent().atSeconds);
    return (UsesDistance() && _distanceMeters >= _timeline.totalMeters) ||
           _stepElapsed >= left * _settings.overdueFactor;
}

bool TimelinePlayer::TileEntered(int tileIndex, const std::vector<RideTile>& tiles) {
    constexpr float leastShare = 0.75f; // of the time that the current weather was to stay
    const WeatherStep* next = GetNext();
    if (_settings.driveByDistance) {
        float meters = 0.0f;
        for (int i = 0; i < tileIndex && i < static_cast<int>(tiles.size()); ++i) {
            meters += tiles[static_cast<std::size_t>(i)].GetLength();
        }
        ReportDistance(meters);
        return false;
    }
    if (!next || next->tileIndex != tileIndex || _pulledIndex == _index + 1 ||
        next->atSeconds - _rideSeconds > _settings.tilePullSeconds ||
        _stepElapsed < (next->atSeconds - GetCurrent().atSeconds) * leastShare) {
        return false;
    }
    _pulledIndex = _index + 1;
    return true;
}

void TimelinePlayer::ReplaceRemainder(const WeatherTimeline& remainder) {
    _timeline.steps.resize(_index + 1);
    for (std::size_t i = 1; i < remainder.steps.size(); ++i) {
        _timeline.steps.push_back(remainder.steps[i]);
    }
    _pulledIndex = 0;
}

// A change begins early by half its blend.
bool TimelinePlayer::IsDue(std::size_t index) const {
    if (index >= _timeline.steps.size()) {
        return false;
    }
    const WeatherStep& step = _timeline.steps[index];
    const float lead = 0.5f * step.transitionSeconds;
    return index == _pulledIndex ||
           (UsesDistance() ? step.atMeters - _timeline.GetMetersPerSecond() * lead <= _distanceMeters
                           : step.atSeconds - lead <= _rideSeconds);
}

bool TimelinePlayer::IsOverdue(const WeatherStep& next) const {
    return _stepElapsed >= std::max(next.atSeconds - GetCurrent().atSeconds, 1.0f) * _settings.overdueFactor;
}

std::optional<TimelinePlayer::Change> TimelinePlayer::Tick(float deltaTime) {
    if (isPaused) {
        return std::nullopt;
    }
    _rideSeconds += deltaTime;
    _stepElapsed += deltaTime;
    if (_blockedSeconds > 0.0f) {
        _blockedSeconds -= deltaTime;
        return std::nullopt;
    }
    const WeatherStep* next = GetNext();
    if (!next || !(IsDue(_index + 1) || (_settings.driveByDistance && IsOverdue(*next)))) {
        return std::nullopt;
    }
    Change change{*next, next->transitionSeconds};
    if (IsDue(_index + 2)) {
        change.blendSeconds = std::min(change.blendSeconds, _settings.catchUpSeconds);
        _blockedSeconds = change.blendSeconds;
    }
    _stepElapsed = 0.0f;
    ++_index;
    return change;
}

} // namespace sky
