/*
 * Turns a ride and its rules into a timeline of weather steps. Plan looks for the hold scale whose
 * number of changes comes nearest to the profile's target, and PlanAtScale draws one complete plan
 * for each scale it tries. PlanRemainder does the same from a moment within a ride, with the scale
 * already found. Both leave the work to Walk, which adds up the holds of a WeatherSequencer, moves
 * changes to tile seams and records them through AddStep.
 */
#include "game/sky/plan/WeatherPlanner.h"

#include "game/sky/plan/WeatherSequencer.h"

#include <cmath>

namespace sky {

using engine::Ref;

WeatherTimeline WeatherPlanner::Plan(const RideInput& ride) const {
    constexpr float usualSpeed = 45.0f; // km/h
    constexpr int rounds = 16;
    if (!_rules) {
        return {};
    }
    const float speed = _profile ? _profile->averageSpeedKmh : usualSpeed;
    // Without an estimate the time comes from the length: 9000 m at 45 km/h, which is 12.5 m/s,
    // take 720 s. The lower bound keeps a speed of 0 from dividing by zero.
    const float seconds =
        ride.estimatedSeconds > 0.0f ? ride.estimatedSeconds : ride.GetTotalMeters() / std::max(speed / 3.6f, 0.1f);
    const float target = _profile ? _profile->TargetChanges(seconds) : -1.0f;
    // A negative target sets no number of changes, so the holds keep their own length.
    if (target < 0.0f) {
        return PlanAtScale(ride, seconds, 1.0f);
    }
    const auto getMiss = [target](const WeatherTimeline& plan) {
        return std::fabs(static_cast<float>(plan.GetChangeCount()) - target);
    };
    const engine::Vector2 range = _profile->holdScaleRange;
    // The range may be given either way round. The bound of 0.05 keeps the holds from shrinking to
    // nothing and the square root below above 0.
    float low = std::max(std::min(range.x, range.y), 0.05f);
    float high = std::max(std::max(range.x, range.y), low);
    WeatherTimeline best = PlanAtScale(ride, seconds, low);
    // Short holds give many changes. If even the shortest give no more than the target, there is
    // nothing to search for; the longest are tested the same way below.
    if (target >= static_cast<float>(best.GetChangeCount())) {
        return best;
    }
    WeatherTimeline longest = PlanAtScale(ride, seconds, high);
    if (target <= static_cast<float>(longest.GetChangeCount())) {
        return longest;
    }
    best = getMiss(longest) < getMiss(best) ? std::move(longest) : std::move(best);
    for (int round = 0; round < rounds; ++round) {
        // The geometric mean halves the range by ratio: between 0.5 and 2 it tries 1.
        const float middle = std::sqrt(high * low);
        WeatherTimeline plan = PlanAtScale(ride, seconds, middle);
        // Asked before the plan may be moved into `best`, which would leave nothing to count. Less
        // than half a change off is as near as a whole number gets.
        const bool isClose = getMiss(plan) < 0.5f;
        (target < static_cast<float>(plan.GetChangeCount()) ? low : high) = middle;
        // The count need not fall evenly with the scale, as other hours open other ways, so the
        // best plan so far is kept rather than the last.
        if (getMiss(plan) < getMiss(best)) {
            best = std::move(plan);
        }
        if (isClose) {
            break;
        }
    }
    return best;
}

WeatherTimeline WeatherPlanner::PlanAtScale(const RideInput& ride, float seconds, float holdScale) const {
    WeatherTimeline timeline{ride.seed, seconds, ride.GetTotalMeters(), holdScale, {}};
    // A new sequencer with the same seed for each scale, so that the plans differ by their times
    // and not by their luck. Needs rules, which AddStep reads without asking.
    WeatherSequencer sequencer(_rules, ride.seed);
    sequencer.Begin(ride.startWeather, ride.HourAt(0.0f));
    Walk(ride, sequencer, 0.0f, timeline);
    return timeline;
}

std::optional<WeatherTimeline> WeatherPlanner::PlanRemainder(const RideInput& ride, const WeatherTimeline& played,
                                                             float fromSeconds, const Ref<WeatherType>& current,
                                                             const Ref<WeatherType>& target, std::uint32_t seed) const {
    if (!_rules || !current) {
        return std::nullopt;
    }
    // Keeps the total time and the hold scale of the played plan, so that the new steps stand on
    // the same clock and at the same pace.
    WeatherTimeline timeline{
        seed != 0 ? seed : ride.seed, played.totalSeconds, ride.GetTotalMeters(), played.holdScale, {}};
    WeatherSequencer sequencer(_rules, timeline.seed);
    const float hour = ride.HourAt(fromSeconds);
    sequencer.BeginAt(current, hour);
    if (target && target != current && !sequencer.RequestTarget(target, hour)) {
        return std::nullopt;
    }
    Walk(ride, sequencer, fromSeconds, timeline);
    return timeline;
}

void WeatherPlanner::Walk(const RideInput& ride, WeatherSequencer& sequencer, float fromSeconds,
                          WeatherTimeline& timeline) const {
    constexpr int longest = 4096; // rules may hold weather for no time at all
    const bool snaps = !_profile || _profile->snapToTiles;
    const float quietEnd = _profile ? _profile->quietEndSeconds : 30.0f;
    const float speed = timeline.GetMetersPerSecond();
    float at = fromSeconds;
    AddStep(ride, sequencer.GetCurrent(), at, 0.0f, timeline);
    for (int i = 0; i < longest; ++i) {
        at += sequencer.GetHoldSeconds() * timeline.holdScale;
        // The snapped time replaces `at`, so the next hold counts from the seam and a change is
        // not followed too soon.
        at = speed > 0.0f && snaps ? SnapToTile(ride, at, speed) : at;
        // No change begins in the quiet end: of 600 s with 30 s quiet, one at 569 s is kept and
        // one at 570 s ends the plan.
        if (at >= timeline.totalSeconds - quietEnd) {
            return;
        }
        const Ref<WeatherType> before = sequencer.GetCurrent();
        const Ref<WeatherType> weather = sequencer.Advance(ride.HourAt(at));
        // Weather that stays only lengthens its hold and makes no step.
        if (weather != before) {
            AddStep(ride, weather, at, sequencer.TransitionSecondsInto(weather), timeline);
        }
    }
}

void WeatherPlanner::AddStep(const RideInput& ride, const Ref<WeatherType>& weather, float seconds, float transition,
                             WeatherTimeline& timeline) const {
    constexpr float tolerance = 0.01f; // metres
    const WeatherRule* rule = _rules->Find(weather);
    WeatherStep step{.weather = weather,
                     .atSeconds = seconds,
                     .atMeters = seconds * timeline.GetMetersPerSecond(),
                     .predictedHour = ride.HourAt(seconds),
                     .transitionSeconds = transition,
                     .anchor = rule && rule->anchor};
    float begin = 0.0f;
    for (const RideTile& tile : ride.tiles) {
        ++step.tileIndex;
        const float end = begin + tile.GetLength();
        // A snapped step may fall just short of its seam by rounding. With tiles of 100 m, 99.995
        // m counts to the second one, at offset 0. The last tile takes whatever lies beyond the
        // end.
        if (step.atMeters < end - tolerance || &tile == &ride.tiles.back()) {
            const float offset = step.atMeters - begin;
            step.offsetMeters = offset < tolerance ? 0.0f : offset;
            break;
        }
        begin = end;
    }
    timeline.steps.push_back(step);
}

// To the beginning of the next tile, when it is near.
float WeatherPlanner::SnapToTile(const RideInput& ride, float seconds, float speed) const {
    const float window = _profile ? _profile->snapWindowSeconds : 45.0f;
    float seam = 0.0f;
    // Only seams between two tiles count, not the end of the last. A change is moved later, not
    // earlier: at 10 m/s and a window of 45 s, one at 100 s waits for a seam at 1400 m, but not
    // for one at 1500 m.
    for (std::size_t i = 0; i + 1 < ride.tiles.size(); ++i) {
        seam += ride.tiles[i].GetLength();
        if (seam >= seconds * speed) {
            return seam / speed <= seconds + window ? seam / speed : seconds;
        }
    }
    return seconds;
}

} // namespace sky
