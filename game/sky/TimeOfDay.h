#pragma once
// TimeOfDay: the sky's clock. It knows hour and date of one place on earth, and from them where sun, moon and stars
// stand.
//
// All may be read and set at any time: what depends on them is worked out when it is asked for. Angles are degrees;
// north is forward and east is right unless `northYawDegrees` turns them.

#include "engine/core/DateTime.h"
#include "engine/core/Event.h"
#include "engine/maths/Curve.h"
#include "engine/maths/Quaternion.h"
#include "game/sky/SkyWeatherModule.h"

namespace sky {

GAME_ENUM(SolarTimeMode, int, Normalized, Apparent)

class TimeOfDay : public ISkyWeatherModule {
public:
    float hour = 9.0f;              // 0..24
    float dayLengthMinutes = 24.0f; // of the player's time
    bool progress = true;           // the clock runs by itself
    float progressSpeed = 1.0f;
    float nightSpeedMultiplier = 1.0f;
    engine::Curve rateByHour = engine::Curve::Constant(1.0f);
    float stopAtHour = 17.5f;       // where a running clock stops; -1 is nowhere
    float fixedSunriseHour = -1.0f; // -1 is as on this date
    float fixedSunsetHour = -1.0f;
    int year = 2024;
    int month = 6;
    int day = 21;
    bool progressDate = true;
    float latitude = 20.59f;  // north
    float longitude = 78.96f; // east
    float utcOffsetHours = 5.5f;
    float northYawDegrees = 0.0f;
    bool simpleMoon = true;          // always full, and opposite the sun
    bool moonLightOpposesSun = true; // while the moon is low
    SolarTimeMode solarTimeMode = SolarTimeMode::Normalized;

    // With the hour 0..23, and with the date. Of a jump only the end is told.
    engine::Event<int> OnHourChanged;
    engine::Event<engine::DateTime> OnDayChanged;

    void Initialize(SkyWeatherSystem& system) override;
    void Tick(float deltaTime) override;
    void Shutdown() override {}

    void SetTimeOfDay(float hours); // the date stays
    void AdvanceHours(float hours); // also back, whether or not the clock runs
    void SetFixedSunHours(float sunrise, float sunset);
    void SetStopAtHour(float hours);
    void SetDate(int newYear, int newMonth, int newDay);
    void AddDays(int days);

    int GetHourOfDay() const { return ClampHourIndex(hour); }
    int GetMinute() const;
    float GetTime01() const { return hour / 24.0f; }
    engine::DateTime GetDate() const { return MakeDate(year, month, day); }
    bool HasFixedSunHours() const { return fixedSunriseHour >= 0.0f && fixedSunriseHour < fixedSunsetHour; }

    // Towards them, of length 1.
    engine::Vector3 GetSunDirection() { return GetSky().sunDirection; }
    engine::Vector3 GetMoonDirection() { return GetSky().moonDirection; }
    engine::Vector3 GetMoonLightDirection();
    float GetSunAltitude() { return static_cast<float>(GetSky().sunAltitude); }
    float GetMoonPhase() { return static_cast<float>(GetSky().moonPhase); } // 0 new, 0.5 full
    engine::Quaternion GetStarRotation() { return GetSky().starRotation; }
    // 0..1 from midnight to midnight, by the sun.
    float GetSolarTime();
    float GetSunriseHour() { return static_cast<float>(GetSky().sunriseHour); }
    float GetSunsetHour() { return static_cast<float>(GetSky().sunsetHour); }
    bool IsNight() { return GetSky().isNight; }

    static int ClampHourIndex(float hours);
    static engine::DateTime MakeDate(int year, int month, int day); // held within the calendar

private:
    // What follows from hour, date and place.
    struct Sky {
        engine::Vector3 sunDirection{0, 1, 0};
        engine::Vector3 moonDirection{0, -1, 0};
        engine::Quaternion starRotation = engine::Quaternion::Identity();
        double sunAltitude = 0.0;
        double sunHourAngle = 0.0;
        double sunriseHourAngle = 0.0;
        double moonPhase = 0.0;
        double apparentSolarTime = 0.0;
        double normalizedSolarTime = 0.0;
        double sunriseHour = 0.0;
        double sunsetHour = 0.0;
        bool isNight = false;
    };

    struct Inputs {
        float hour, latitude, longitude, utcOffsetHours, northYawDegrees, fixedSunriseHour, fixedSunsetHour;
        int year, month, day;
        bool simpleMoon;
        bool operator==(const Inputs&) const = default;
    };

    Inputs GetInputs() const;
    const Sky& GetSky(); // worked out anew when an input has changed
    void Compute();
    double ComputeSun(double astronomicalHour); // returns the days since 2000
    double MapToSun(float fixedSunrise, float fixedSunset) const;
    void ComputeMoon(double days, double sunLongitude);
    void Validate();
    void Move(double hours);
    float GetStep(float deltaTime);
    int GetDayKey() const { return year * 10000 + month * 100 + day; }
    void Notify();

    Sky _sky;
    Inputs _computedFor{};
    bool _isComputed = false;
    double _sunLongitude = 0.0;
    double _siderealTime = 0.0;
    int _lastHour = -1;
    int _lastDayKey = -1;
};

} // namespace sky
