#pragma once
// JobWeatherSelecter: when a new job departs, and in which weather: the data asset "Jobs/Weather". Long rides begin at
// hours from which their way leads through one evening or morning; shorter ones at any hour of the day.

#include "engine/assets/DataAsset.h"
#include "game/jobs/JobTypes.h"
#include "game/weather/RideEnvironment.h"

#include <functional>
#include <utility>
#include <vector>

namespace jobs {

struct JobStartTimePolicy {
    using Window = std::pair<int, int>; // first and last minute of the day, in steps of 5

    static const std::vector<Window>& Windows(DistanceType length);
    // `randomIndex` draws one of n: 0..n-1.
    static int PickStartMinutes(DistanceType length, const std::function<int(int)>& randomIndex);
};

struct EnvironmentWeatherSelectionData {
    weather::WeatherType weatherType = weather::WeatherType::Clear;
    float percentage = 0.0f; // a weight
    RECORD(EnvironmentWeatherSelectionData, weatherType, percentage)
};

class JobWeatherSelecter : public engine::DataAsset {
    DATA_ASSET(JobWeatherSelecter, DataAsset)

public:
    std::vector<EnvironmentWeatherSelectionData> weatherDataList;
    FIELDS(weatherDataList)

    // Nothing from an empty list.
    std::optional<weather::EnvironmentWeatherWithTime> Pick(DistanceType tripLength) const;
};

} // namespace jobs
