#include "game/sky/WeatherSchedule.h"

#include <algorithm>

namespace sky {

using engine::Ref;

DATA_ASSET_CODE(WeatherSchedule)

bool WeatherWeight::IsEligible(const Ref<WeatherType>& excluded) const {
    return weather && weight > 0.0f && !(excluded && weather == excluded);
}

float WeatherWeightTable::GetTotalWeight(const Ref<WeatherType>& excluded) const {
    float total = 0.0f;
    for (const WeatherWeight& entry : entries) {
        total += entry.IsEligible(excluded) ? entry.weight : 0.0f;
    }
    return total;
}

Ref<WeatherType> WeatherWeightTable::Pick(WeatherRandom& random, const Ref<WeatherType>& excluded) const {
    const bool hasOthers = GetTotalWeight(excluded) > 0.0f;
    const Ref<WeatherType> left = hasOthers ? excluded : nullptr;
    const float total = GetTotalWeight(left);
    if (total <= 0.0f) {
        return nullptr;
    }
    float rest = total * random.NextFloat();
    Ref<WeatherType> picked;
    for (const WeatherWeight& entry : entries) {
        if (entry.IsEligible(left)) {
            picked = entry.weather;
            rest -= entry.weight;
            if (rest < 0.0f) {
                break;
            }
        }
    }
    return picked;
}

const WeatherWeightTable& WeatherSeasonSchedule::GetTable(WeatherDayPeriod period) const {
    switch (period) {
    case WeatherDayPeriod::Morning:
        return morning;
    case WeatherDayPeriod::Afternoon:
        return afternoon;
    case WeatherDayPeriod::Evening:
        return evening;
    default:
        return night;
    }
}

std::vector<WeatherSeasonSchedule> WeatherSchedule::CreateDefaultSeasons() {
    std::vector<WeatherSeasonSchedule> seasons;
    for (const WeatherSeason season : engine::EnumValues<WeatherSeason>()) {
        seasons.emplace_back().season = season;
    }
    return seasons;
}

bool WeatherSchedule::HasAnyEntries() const {
    return !fallback.IsEmpty() || std::ranges::any_of(seasons, [](const WeatherSeasonSchedule& each) {
        return !each.night.IsEmpty() || !each.morning.IsEmpty() || !each.afternoon.IsEmpty() || !each.evening.IsEmpty();
    });
}

WeatherSeason WeatherSchedule::SeasonForMonth(int month, bool isSouthern) {
    const int since = ((month - 1) % 12 + 12) % 12; // January
    const int season = since < 2 || since == 11 ? static_cast<int>(WeatherSeason::Winter) : (since - 2) / 3;
    return static_cast<WeatherSeason>(isSouthern ? season ^ 2 : season);
}

int WeatherSchedule::GetMiddleMonth(WeatherSeason season) { return (3 * static_cast<int>(season) + 3) % 12 + 1; }

WeatherDayPeriod WeatherSchedule::PeriodForHour(float hour) {
    const float ofDay = engine::Repeat(hour, 24.0f);
    if (ofDay < 6.0f || ofDay >= 20.0f) {
        return WeatherDayPeriod::Night;
    }
    return ofDay < 12.0f   ? WeatherDayPeriod::Morning
           : ofDay < 17.0f ? WeatherDayPeriod::Afternoon
                           : WeatherDayPeriod::Evening;
}

const WeatherWeightTable& WeatherSchedule::GetTable(WeatherSeason season, WeatherDayPeriod period) const {
    const auto found = std::ranges::find(seasons, season, &WeatherSeasonSchedule::season);
    if (found == seasons.end() || found->GetTable(period).IsEmpty()) {
        return fallback;
    }
    return found->GetTable(period);
}

Ref<WeatherType> WeatherSchedule::Pick(int month, bool isSouthern, float hour, const Ref<WeatherType>& current,
                                       WeatherRandom& random) const {
    const WeatherSeason season = SeasonForMonth(month, isSouthern && flipSeasonsInSouthernHemisphere);
    return Pick(season, hour, current, random);
}

Ref<WeatherType> WeatherSchedule::Pick(WeatherSeason season, float hour, const Ref<WeatherType>& current,
                                       WeatherRandom& random) const {
    return GetTable(season, PeriodForHour(hour)).Pick(random, avoidImmediateRepeat ? current : nullptr);
}

float WeatherSchedule::RollHoldSeconds(WeatherRandom& random) const {
    const float shortest = std::max(1.0f, std::min(minHoldSeconds, maxHoldSeconds));
    return random.Range(shortest, std::max(maxHoldSeconds, shortest));
}

void WeatherSchedule::Validate() {
    minHoldSeconds = std::max(minHoldSeconds, 1.0f);
    maxHoldSeconds = std::max(maxHoldSeconds, minHoldSeconds);
    seasons = seasons.empty() ? CreateDefaultSeasons() : seasons;
}

} // namespace sky
