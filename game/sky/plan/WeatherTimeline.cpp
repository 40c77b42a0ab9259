/*
 * Turns a ride and its planned timeline into numbers and readable text: the hour at a moment, the
 * average speed, two descriptions, and how many changes a ride of some length should have. None of
 * these methods changes its object. Both descriptions go through the steps in order and treat the
 * first as the weather at the start.
 */
#include "game/sky/plan/WeatherTimeline.h"

#include "engine/core/Format.h"
#include "engine/core/StableHash.h"

#include <algorithm>
#include <cmath>

namespace sky {

using engine::Format;

DATA_ASSET_CODE(WeatherPlanProfile)

float RideInput::GetTotalMeters() const {
    float total = 0.0f;
    for (const RideTile& tile : tiles) {
        total += tile.GetLength();
    }
    return total;
}

float RideInput::HourAt(float seconds) const {
    // With a day of 120 minutes, 600 seconds are 2 hours, so a ride begun at 23 is then at 1.
    return dayLengthMinutes > 0.0f ? engine::Repeat(startHour + seconds * 24.0f / (dayLengthMinutes * 60.0f), 24.0f)
                                   : startHour;
}

// Lifts 0 to 1, so a name never yields the default seed 0.
std::uint32_t RideInput::SeedFrom(std::string_view id) { return std::max(engine::StableHash(id), 1u); }

float WeatherTimeline::GetMetersPerSecond() const {
    return totalMeters > 0.0f && totalSeconds > 0.0f ? totalMeters / totalSeconds : 0.0f;
}

std::string WeatherTimeline::GetNameOf(const engine::Ref<WeatherType>& weather) {
    return weather ? weather->GetName() : "none";
}

std::string WeatherTimeline::Describe() const {
    std::string text;
    for (const WeatherStep& step : steps) {
        const int seconds = static_cast<int>(step.atSeconds), minutes = static_cast<int>(step.predictedHour * 60.0f);
        text += text.empty() ? "" : " | ";
        text += Format("{0}:{1:00} {2} ({3:00}:{4:00})", seconds / 60, seconds % 60, GetNameOf(step.weather),
                       minutes / 60, minutes % 60);
        if (&step != &steps.front() && step.tileIndex >= 0) {
            text += Format(" tile {0}", step.tileIndex);
        }
    }
    return text;
}

std::string WeatherTimeline::Forecast() const {
    std::string text = GetNameOf(GetStartWeather());
    engine::Ref<WeatherType> last = GetStartWeather();
    for (std::size_t i = 1; i < steps.size(); ++i) {
        const WeatherStep& step = steps[i];
        // Weather that is only passed through is left out, unless the ride ends in it.
        if ((step.anchor || i + 1 == steps.size()) && step.weather != last) {
            // The floor of 1 second keeps an empty ride from dividing by zero.
            const float share = step.atSeconds * 100.0f / std::max(totalSeconds, 1.0f);
            text += Format(", {0} from {1}%", GetNameOf(step.weather), static_cast<int>(std::nearbyint(share)));
            last = step.weather;
        }
    }
    return text;
}

float WeatherPlanProfile::TargetChanges(float rideSeconds) const {
    if (changeTargets.empty()) {
        return -1.0f;
    }
    const float minutes = rideSeconds / 60.0f;
    // The targets have to be sorted by rideMinutes. With the default ones, 6 minutes lie halfway
    // between 4 and 8, which gives 2.5 changes; beyond 40 minutes it stays at 20.
    if (minutes <= changeTargets.front().rideMinutes) {
        return changeTargets.front().changes;
    }
    for (std::size_t i = 1; i < changeTargets.size(); ++i) {
        const ChangeTarget& from = changeTargets[i - 1];
        const ChangeTarget& to = changeTargets[i];
        if (to.rideMinutes >= minutes) {
            return engine::Lerp(from.changes, to.changes,
                                engine::InverseLerp(from.rideMinutes, to.rideMinutes, minutes));
        }
    }
    return changeTargets.back().changes;
}

} // namespace sky
