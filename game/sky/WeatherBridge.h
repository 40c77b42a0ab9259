#pragma once
// WeatherBridge: how the rest of the game asks the sky and gives it orders. Without a sky every call changes nothing,
// gives zeros and returns false.

#include "engine/core/DateTime.h"
#include "game/sky/LightingDriver.h"
#include "game/sky/WeatherType.h"

#include <optional>
#include <string_view>

namespace sky {

class TimeOfDay;

class WeatherBridge {
public:
    static bool IsAvailable();

    // Whether the clock runs by itself, and how long a day takes then.
    static bool ConfigureTimeSimulation(bool simulate, float dayLengthMinutes);
    static bool TryGetTimeOfDay(int& hours, int& minutes);
    static bool TryGetTimeOfDayHours(float& hours);
    // By how high the sun stands: 1 overhead, 0.476 at the horizon, 0 deep below it.
    static bool TryGetSolarTime(float& solarTime);
    static bool TryGetWetness(float& wetness); // of the ground, 0..1
    static bool TryGetRain(float& rain);       // 0..1
    static bool TryGetSunLight(SunLight& light);

    static bool SetTimeOfDay(float hours);
    static bool AdvanceHours(float hours);
    // 0 is new, 14.8 full. Moves the date, always within half a month of the first one.
    static bool SetMoonAge(float ageDays);
    static bool ChangeWeather(const engine::Ref<WeatherType>& type, bool instant);
    static bool ChangeWeather(std::string_view name, bool instant); // as its file in content/Sky/Weather
    static bool SetGlobalReflectionIntensity(float intensity);
    static bool SetQualityTier(int tierIndex); // 0 low to 3 ultra

    static void ResetStatics() { _moonBaseDate.reset(); }

private:
    static inline std::optional<engine::DateTime> _moonBaseDate;
};

} // namespace sky
