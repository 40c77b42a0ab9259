/*
 * Carries the start hour, date, place and pace of a clock from loaded data to a TimeOfDay.
 * Validate runs on loading; ApplyTo copies the fields as they are then, without checking them
 * again.
 */
#include "game/sky/TimeSettings.h"

#include "engine/maths/Maths.h"

#include <algorithm>

namespace sky {

using engine::Clamp;

DATA_ASSET_CODE(TimeSettings)

float TimeSettings::GetHoursPerRealSecond() const {
    // 24 minutes a day at scale 1 give 24 / 1440, a sixtieth of an hour. The clock's night
    // multiplier and hourly curve are not counted in.
    return progress && dayLengthMinutes > 0.0f ? HoursPerDay / GetDayLengthSeconds() * timeScale : 0.0f;
}

void TimeSettings::SetDateTime(engine::DateTime moment) {
    year = moment.GetYear();
    month = moment.GetMonth();
    day = moment.GetDay();
    startTime = static_cast<float>(moment.GetTimeOfDay().GetTotalHours());
}

void TimeSettings::ApplyTo(TimeOfDay& clock) const {
    // Plain writes raise no event; the clock tells of the change on its next tick. Its stop hour,
    // fixed sun hours and night speed stay as they were.
    clock.hour = startTime;
    clock.dayLengthMinutes = dayLengthMinutes;
    clock.progressSpeed = timeScale;
    clock.progress = progress;
    clock.year = year;
    clock.month = month;
    clock.day = day;
    clock.progressDate = advanceDate;
    clock.latitude = latitude;
    clock.longitude = longitude;
    clock.utcOffsetHours = utcOffsetHours;
    clock.northYawDegrees = northYawOffset;
}

void TimeSettings::Validate() {
    // Wraps instead of clamping: 25 becomes 1.
    startTime = engine::Repeat(startTime, HoursPerDay);
    dayLengthMinutes = std::max(dayLengthMinutes, 0.01f);
    timeScale = std::max(timeScale, 0.0f);
    year = Clamp(year, 1900, 2200);
    month = Clamp(month, 1, 12);
    day = Clamp(day, 1, engine::DateTime::GetDaysInMonth(year, month));
    latitude = Clamp(latitude, -90.0f, 90.0f);
    longitude = Clamp(longitude, -180.0f, 180.0f);
    utcOffsetHours = Clamp(utcOffsetHours, -12.0f, 14.0f);
    northYawOffset = engine::Repeat(northYawOffset, 360.0f);
}

} // namespace sky
