#pragma once
// WeatherSchedule: which weather is likely by season and part of the day, and how long it stays.

#include "game/sky/WeatherRandom.h"
#include "game/sky/WeatherType.h"

namespace sky {

GAME_ENUM(WeatherSeason, int, Spring, Summer, Autumn, Winter)
GAME_ENUM(WeatherDayPeriod, int, Night, Morning, Afternoon, Evening)

struct WeatherWeight {
    engine::Ref<WeatherType> weather;
    float weight = 1.0f;
    RECORD(WeatherWeight, weather, weight)

    bool IsEligible(const engine::Ref<WeatherType>& excluded) const;
};

struct WeatherWeightTable {
    std::vector<WeatherWeight> entries;
    RECORD(WeatherWeightTable, entries)

    float GetTotalWeight(const engine::Ref<WeatherType>& excluded = nullptr) const;
    bool IsEmpty() const { return GetTotalWeight() <= 0.0f; }
    // The excluded one only when there is no other; none when the table is empty, without drawing a number.
    engine::Ref<WeatherType> Pick(WeatherRandom& random, const engine::Ref<WeatherType>& excluded = nullptr) const;
};

struct WeatherSeasonSchedule {
    WeatherSeason season = WeatherSeason::Spring;
    WeatherWeightTable night;
    WeatherWeightTable morning;
    WeatherWeightTable afternoon;
    WeatherWeightTable evening;
    RECORD(WeatherSeasonSchedule, season, night, morning, afternoon, evening)

    const WeatherWeightTable& GetTable(WeatherDayPeriod period) const;
};

class WeatherSchedule : public engine::DataAsset {
    DATA_ASSET(WeatherSchedule, DataAsset)

public:
    float minHoldSeconds = 120.0f;
    float maxHoldSeconds = 480.0f;
    bool avoidImmediateRepeat = true;
    bool flipSeasonsInSouthernHemisphere = true;
    std::vector<WeatherSeasonSchedule> seasons = CreateDefaultSeasons();
    WeatherWeightTable fallback; // where no season has a table

    FIELDS(minHoldSeconds, maxHoldSeconds, avoidImmediateRepeat, flipSeasonsInSouthernHemisphere, seasons, fallback)

    bool HasAnyEntries() const;
    const WeatherWeightTable& GetTable(WeatherSeason season, WeatherDayPeriod period) const;
    engine::Ref<WeatherType> Pick(int month, bool isSouthern, float hour, const engine::Ref<WeatherType>& current,
                                  WeatherRandom& random) const;
    engine::Ref<WeatherType> Pick(WeatherSeason season, float hour, const engine::Ref<WeatherType>& current,
                                  WeatherRandom& random) const;
    float RollHoldSeconds(WeatherRandom& random) const;

    static WeatherSeason SeasonForMonth(int month, bool isSouthern);
    static int GetMiddleMonth(WeatherSeason season); // in the north
    static WeatherDayPeriod PeriodForHour(float hour);
    static std::vector<WeatherSeasonSchedule> CreateDefaultSeasons();
    void Validate();

protected:
    void WhenLoaded() override { Validate(); }
};

} // namespace sky
