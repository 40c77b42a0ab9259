#pragma once
// WeatherTimeline: the weather of a whole ride, known before it begins: what comes when, and on which tile.
// WeatherPlanner makes it, WeatherDirector plays it.

#include "game/sky/WeatherType.h"

#include <cstdint>
#include <string_view>

namespace sky {

struct RideTile {
    int id = 0;
    float lengthMeters = 0.0f;
    bool hasRestStop = false;

    float GetLength() const { return std::max(lengthMeters, 0.0f); }
};

// What the planner has to know of a ride.
struct RideInput {
    std::uint32_t seed = 0;
    engine::Ref<WeatherType> startWeather;
    float startHour = 8.0f;          // 0..24
    float dayLengthMinutes = 120.0f; // of driving; 0 is a clock that stands
    std::vector<RideTile> tiles;     // in the order in which they are driven
    float estimatedSeconds = 0.0f;   // 0 when nobody knows

    float GetTotalMeters() const;
    float HourAt(float seconds) const;
    // Of a ride that has a name, but no seed.
    static std::uint32_t SeedFrom(std::string_view id);
};

struct WeatherStep {
    engine::Ref<WeatherType> weather;
    float atSeconds = 0.0f; // of the ride
    float atMeters = 0.0f;
    int tileIndex = -1;        // -1 is none
    float offsetMeters = 0.0f; // from the beginning of that tile
    float predictedHour = 0.0f;
    float transitionSeconds = 0.0f;
    bool anchor = false; // the ride was heading for it
};

struct WeatherTimeline {
    std::uint32_t seed = 0;
    float totalSeconds = 0.0f;
    float totalMeters = 0.0f;
    float holdScale = 1.0f;         // of all the times that the rules name
    std::vector<WeatherStep> steps; // one after the other; the first is the weather at the start

    int GetChangeCount() const { return std::max(static_cast<int>(steps.size()) - 1, 0); }
    engine::Ref<WeatherType> GetStartWeather() const { return steps.empty() ? nullptr : steps.front().weather; }
    float GetMetersPerSecond() const;
    std::string Describe() const; // all steps
    std::string Forecast() const; // "Clear, Rain from 50%, Cloudy from 75%"

    static std::string GetNameOf(const engine::Ref<WeatherType>& weather); // or "none"
};

struct ChangeTarget {
    float rideMinutes = 0.0f;
    float changes = 0.0f;
    RECORD(ChangeTarget, rideMinutes, changes)
};

// How rides are planned.
class WeatherPlanProfile : public engine::DataAsset {
    DATA_ASSET(WeatherPlanProfile, DataAsset)

public:
    float averageSpeedKmh = 45.0f;
    bool snapToTiles = true;         // a change waits for the next tile
    float snapWindowSeconds = 45.0f; // when it comes so soon
    float quietEndSeconds = 30.0f;   // of the ride, without any change
    std::vector<ChangeTarget> changeTargets{{0, 0},   {4, 2},   {8, 3},  {12, 6}, {15, 8},
                                            {20, 10}, {30, 15}, {40, 20}}; // how many changes a ride should have
    engine::Vector2 holdScaleRange{0.5f, 20};                              // to come near that

    FIELDS(averageSpeedKmh, snapToTiles, snapWindowSeconds, quietEndSeconds, changeTargets, holdScaleRange)

    float TargetChanges(float rideSeconds) const; // -1 when it doesn't matter
};

} // namespace sky
