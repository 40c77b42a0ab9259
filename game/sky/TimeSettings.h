#pragma once
// TimeSettings: place and date of a sky, and how its clock runs. That of the game is content/Sky/Time.json.

#include "engine/assets/DataAsset.h"
#include "game/sky/TimeOfDay.h"

namespace sky {

class TimeSettings : public engine::DataAsset {
    DATA_ASSET(TimeSettings, DataAsset)

public:
    static constexpr float HoursPerDay = 24.0f;

    float startTime = 9.0f;         // 0..24
    float dayLengthMinutes = 24.0f; // of the player's time
    float timeScale = 1.0f;
    bool progress = true; // the clock runs by itself
    int year = 2024;
    int month = 3;
    int day = 21;
    bool advanceDate = false; // at midnight
    float latitude = 12.97f;  // degrees north
    float longitude = 77.59f; // degrees east
    float utcOffsetHours = 5.5f;
    float northYawOffset = 0.0f; // degrees

    FIELDS(startTime, dayLengthMinutes, timeScale, progress, year, month, day, advanceDate, latitude, longitude,
           utcOffsetHours, northYawOffset)

    float GetDayLengthSeconds() const { return dayLengthMinutes * 60.0f; }
    float GetHoursPerRealSecond() const;
    engine::DateTime ToDateTime() const { return TimeOfDay::MakeDate(year, month, day); }
    void SetDateTime(engine::DateTime moment);
    void ApplyTo(TimeOfDay& clock) const;
    void Validate();

protected:
    void WhenLoaded() override { Validate(); }
};

} // namespace sky
