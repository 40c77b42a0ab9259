/*
 * Draws a new job's weather by weight and its departure from the time windows allowed for the
 * trip's length. Pick draws the weather first, then the minute, and passes both to
 * RideStartWeather, so the final weather can depend on the hour.
 */
#include "game/jobs/rules/JobWeatherSelecter.h"

#include "game/foundation/structures/WeightedRandom.h"

namespace jobs {

DATA_ASSET_CODE(JobWeatherSelecter)

static constexpr int step = 5; // minutes

const std::vector<JobStartTimePolicy::Window>& JobStartTimePolicy::Windows(DistanceType length) {
    // Minutes since midnight: 240 is 04:00 and 1195 is 19:55.
    static const std::vector<Window> anyHour{{240, 1195}};
    static const std::vector<Window> forLong{{360, 780}, {840, 960}, {1080, 1320}};
    static const std::vector<Window> forVeryLong{{360, 475}, {840, 960}, {1080, 1320}};
    return length == DistanceType::Long ? forLong : length == DistanceType::VeryLong ? forVeryLong : anyHour;
}

int JobStartTimePolicy::PickStartMinutes(DistanceType length, const std::function<int(int)>& randomIndex) {
    const std::vector<Window>& windows = Windows(length);
    // The added one counts the window's last minute too: 360 to 780 has 85 slots.
    const auto countSlots = [](const Window& window) { return (window.second - window.first) / step + 1; };
    int total = 0;
    for (const Window& window : windows) {
        total += countSlots(window);
    }
    // One draw over all windows together makes every slot equally likely, so longer windows are
    // chosen more often. For a long ride the windows have 85, 25 and 49 slots, 159 in all. Slot 90
    // passes the first window, becomes 5 and gives 840 + 25 = 865, or 14:25.
    int slot = randomIndex(total);
    for (const Window& window : windows) {
        if (slot < countSlots(window)) {
            return window.first + slot * step;
        }
        slot -= countSlots(window);
    }
    // Reached only if randomIndex returns the total or more.
    return windows.front().first;
}

std::optional<weather::EnvironmentWeatherWithTime> JobWeatherSelecter::Pick(DistanceType tripLength) const {
    EnvironmentWeatherSelectionData picked;
    if (!foundation::WeightedRandom::TryPick(weatherDataList, [](const auto& row) { return row.percentage; }, picked)) {
        return {};
    }
    const int minutes = JobStartTimePolicy::PickStartMinutes(
        tripLength, [](int count) { return engine::Random::Shared().Range(0, count); });
    return weather::EnvironmentWeatherWithTime{weather::RideStartWeather::ForDeparture(picked.weatherType, minutes),
                                               minutes / 60, minutes % 60};
}

} // namespace jobs
