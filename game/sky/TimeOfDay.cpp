/*
 * Keeps a clock of hour and date, and works out the sky from it when someone asks. Tick takes the
 * hours to add from GetStep, Move adds them and carries whole days into the date, and Notify
 * raises the events. The fields can be written directly, so GetSky compares them with the inputs
 * of its last result and runs Compute again when they differ. In Compute the sun has to come
 * first: moon and stars use the direction, longitude and sidereal time it leaves behind.
 */
#include "game/sky/TimeOfDay.h"

#include "engine/maths/Maths.h"
#include "game/sky/SunMoonMath.h"

#include <algorithm>
#include <cmath>

namespace sky {

using engine::Clamp;
using engine::DateTime;
using engine::Vector3;
using Maths = SunMoonMath;

int TimeOfDay::ClampHourIndex(float hours) { return Clamp(engine::TruncateToInt(hours), 0, 23); }

DateTime TimeOfDay::MakeDate(int year, int month, int day) {
    // Year and month are clamped before the day, as the length of the month depends on them: 31
    // February 2023 becomes the 28th.
    const int inYear = Clamp(year, 1, 9999);
    const int inMonth = Clamp(month, 1, 12);
    return DateTime::FromDate(inYear, inMonth, Clamp(day, 1, DateTime::GetDaysInMonth(inYear, inMonth)));
}

int TimeOfDay::GetMinute() const {
    // 17.75 gives 45. An hour of exactly 24 counts as hour 23, so the product is 60 and the
    // remainder makes it 0.
    return engine::TruncateToInt((hour - static_cast<float>(GetHourOfDay())) * 60.0f) % 60;
}

void TimeOfDay::Validate() {
    hour = std::isfinite(hour) ? static_cast<float>(Maths::Wrap24(hour)) : 0.0f;
    dayLengthMinutes = std::max(dayLengthMinutes, 0.01f);
    progressSpeed = std::max(progressSpeed, 0.0f);
    nightSpeedMultiplier = std::max(nightSpeedMultiplier, 0.0f);
    // No lower bound here: a negative value means that the clock stops nowhere.
    stopAtHour = std::min(stopAtHour, 24.0f);
    latitude = Clamp(latitude, -90.0f, 90.0f);
    longitude = Clamp(longitude, -180.0f, 180.0f);
    utcOffsetHours = Clamp(utcOffsetHours, -14.0f, 14.0f);
    northYawDegrees = static_cast<float>(Maths::Wrap180(northYawDegrees));
    const DateTime date = GetDate();
    year = date.GetYear();
    month = date.GetMonth();
    day = date.GetDay();
}

void TimeOfDay::Initialize(SkyWeatherSystem& /*system*/) {
    Validate();
    // Seeded with the present moment, so that the first Notify doesn't report the start itself as
    // a change.
    _lastHour = GetHourOfDay();
    _lastDayKey = GetDayKey();
}

float TimeOfDay::GetStep(float deltaTime) {
    if (deltaTime <= 0.0f || !progress || progressSpeed <= 0.0f) {
        return 0.0f;
    }
    // Game hours per real second: with 24 minutes a day and speed 1 this is 24 / 1440, one game
    // minute each second.
    float rate = progressSpeed * 24.0f / (std::max(dayLengthMinutes, 0.01f) * 60.0f);
    // Asks for the sky at the hour before the step, which may compute it anew.
    if (IsNight()) {
        rate *= nightSpeedMultiplier;
    }
    if (!rateByHour.IsEmpty()) {
        // The floor lets a curve at zero slow the clock but not halt it. The night multiplier has
        // none: at 0 the clock stands still at night.
        rate *= std::max(rateByHour.Evaluate(hour), 0.05f);
    }
    const float step = rate * deltaTime;
    // From 17.49 a step of 0.02 would pass 17.5, so it is cut to 0.01. On the next tick the hour
    // equals the stop, the step is 0 and the clock holds. A clock started at 20 runs past midnight
    // first and stops the day after.
    const bool isStopped = stopAtHour >= 0.0f && hour <= stopAtHour && stopAtHour < hour + step;
    return isStopped ? stopAtHour - hour : step;
}

void TimeOfDay::Tick(float deltaTime) {
    if (const float step = GetStep(deltaTime); step > 0.0f) {
        Move(step);
    }
    // Also when the clock stands, so that fields written from outside are told on the next tick.
    Notify();
}

void TimeOfDay::Move(double hours) {
    double moved = hour + hours;
    if (moved >= 24.0 || moved < 0.0) {
        // Floor serves both directions: 1 o'clock less 2 hours is -1, which is -1 day and 23
        // o'clock; 10 plus 50 is 60, which is 2 days and 12 o'clock.
        const double days = std::floor(moved / 24.0);
        moved -= days * 24.0;
        if (progressDate) {
            AddDays(engine::TruncateToInt(days));
        }
    }
    hour = static_cast<float>(moved);
    hour = hour >= 24.0f ? 0.0f : hour; // a hair below midnight rounds up to it
}

void TimeOfDay::SetTimeOfDay(float hours) {
    // 25 becomes 1 on the same date; a value that isn't finite leaves the hour as it was.
    hour = std::isfinite(hours) ? static_cast<float>(Maths::Wrap24(hours)) : hour;
    Notify();
}

void TimeOfDay::AdvanceHours(float hours) {
    if (std::isfinite(hours)) {
        Move(hours);
    }
    Notify();
}

void TimeOfDay::SetFixedSunHours(float sunrise, float sunset) {
    // Any negative hour becomes -1, which turns the fixed hours off. They are also ignored unless
    // sunrise comes before sunset.
    fixedSunriseHour = sunrise < 0.0f ? -1.0f : std::min(sunrise, 24.0f);
    fixedSunsetHour = sunset < 0.0f ? -1.0f : std::min(sunset, 24.0f);
}

void TimeOfDay::SetStopAtHour(float hours) { stopAtHour = hours < 0.0f ? -1.0f : std::min(hours, 24.0f); }

void TimeOfDay::SetDate(int newYear, int newMonth, int newDay) {
    const DateTime date = MakeDate(newYear, newMonth, newDay);
    year = date.GetYear();
    month = date.GetMonth();
    day = date.GetDay();
    Notify();
}

// Raises no event itself: a caller from outside has it told by the next Notify. The result stays
// within the years 1 to 9999.
void TimeOfDay::AddDays(int days) {
    const DateTime first = DateTime::FromDate(1, 1, 1);
    const DateTime last = DateTime::FromDate(9999, 12, 31);
    const DateTime today = GetDate();
    const std::int64_t wanted = today.ticks + days * engine::TimeSpan::ticksPerDay;
    const DateTime date{std::clamp(wanted, first.ticks, last.ticks)};
    year = date.GetYear();
    month = date.GetMonth();
    day = date.GetDay();
}

void TimeOfDay::Notify() {
    if (const int key = GetDayKey(); key != _lastDayKey) {
        // Stored before the event is raised, so a listener that sets the time and comes back here
        // doesn't set off the same change again.
        _lastDayKey = key;
        OnDayChanged.Raise(GetDate());
    }
    if (const int now = GetHourOfDay(); now != _lastHour) {
        _lastHour = now;
        OnHourChanged.Raise(now);
    }
}

TimeOfDay::Inputs TimeOfDay::GetInputs() const {
    // Each field that Compute or its helpers read has to be in here, else a change of it would
    // leave an old sky standing. The moonlight and solar time switches are applied after the cache
    // and can stay out.
    return {hour, latitude, longitude, utcOffsetHours, northYawDegrees, fixedSunriseHour, fixedSunsetHour,
            year, month,    day,       simpleMoon};
}

const TimeOfDay::Sky& TimeOfDay::GetSky() {
    if (const Inputs inputs = GetInputs(); !_isComputed || !(inputs == _computedFor)) {
        _computedFor = inputs;
        _isComputed = true;
        Compute();
    }
    return _sky;
}

// Takes its own hour rather than the clock's, since fixed sun hours put the sun where it stands at
// another time.
double TimeOfDay::ComputeSun(double astronomicalHour) {
    const double days = Maths::DaysSinceJ2000(year, month, day, astronomicalHour, utcOffsetHours);
    const Maths::Sun sun = Maths::SunEquatorial(days);
    _sunLongitude = sun.eclipticLongitude;
    _siderealTime = Maths::LocalSiderealTimeDeg(days, longitude);
    // 0 at noon, negative before it, 15 degrees an hour. Sidereal time 10 less right ascension 350
    // is -340, wrapped to 20: an hour and twenty minutes past noon.
    _sky.sunHourAngle = Maths::Wrap180(_siderealTime - sun.place.rightAscension);
    const Maths::Horizontal seen = Maths::HourAngleToHorizontal(_sky.sunHourAngle, sun.place.declination, latitude);
    _sky.sunAltitude = seen.altitude;
    _sky.sunDirection = Maths::HorizontalToDirection(seen, northYawDegrees);
    _sky.sunriseHourAngle = Maths::SunriseHourAngleDeg(latitude, sun.place.declination);
    _sky.isNight = _sky.sunriseHourAngle < std::fabs(_sky.sunHourAngle);
    _sky.apparentSolarTime = Maths::ApparentSolarTime01(_sky.sunHourAngle);
    _sky.normalizedSolarTime = Maths::NormalizedSolarTime01(_sky.sunHourAngle, _sky.sunriseHourAngle);
    return days;
}

// The hour of this date at which the sun stands where it has to: it rises and sets at hours of our own choice.
double TimeOfDay::MapToSun(float fixedSunrise, float fixedSunset) const {
    const double dayLength = 2.0 * _sky.sunriseHourAngle / 15.0;
    const double fixedLength = fixedSunset - fixedSunrise;
    // Day and night are stretched separately. With true sunrise at 6, a day of 12 hours and fixed
    // hours 5 to 21, 13 o'clock is 8 of 16 hours into the day, so 6 of 12, which is true noon. 1
    // o'clock is 4 of 8 hours into the night and lands on true midnight.
    const double sinceSunrise = Maths::Wrap24(hour - fixedSunrise);
    const double sinceTrueSunrise =
        sinceSunrise < fixedLength
            ? dayLength * sinceSunrise / fixedLength
            : dayLength + (24.0 - dayLength) * (sinceSunrise - fixedLength) / (24.0 - fixedLength);
    return Maths::Wrap24(_sky.sunriseHour + sinceTrueSunrise);
}

void TimeOfDay::Compute() {
    double days = ComputeSun(hour);
    // At 10 o'clock with hour angle -30 and sunrise angle 90, sunrise is 10 - 60 / 15 = 6 and
    // sunset 10 + 120 / 15 = 18.
    _sky.sunriseHour = Maths::Wrap24(hour - (_sky.sunHourAngle + _sky.sunriseHourAngle) / 15.0);
    _sky.sunsetHour = Maths::Wrap24(hour - (_sky.sunHourAngle - _sky.sunriseHourAngle) / 15.0);
    const double dayLength = 2.0 * _sky.sunriseHourAngle / 15.0;
    // A day of almost 0 or 24 hours has no usable sunrise to map, so the fixed hours are passed
    // over.
    if (HasFixedSunHours() && dayLength > 0.01 && dayLength < 23.99) {
        // MapToSun reads the true sunrise of the first pass, so the fixed hours may be written
        // only afterwards. The new days make moon and stars follow the shifted sun.
        days = ComputeSun(MapToSun(fixedSunriseHour, fixedSunsetHour));
        _sky.sunriseHour = fixedSunriseHour;
        _sky.sunsetHour = fixedSunsetHour;
    }
    ComputeMoon(days, _sunLongitude);
    _sky.starRotation = Maths::StarRotation(_siderealTime, latitude, northYawDegrees);
}

void TimeOfDay::ComputeMoon(double days, double sunLongitude) {
    if (simpleMoon) {
        _sky.moonPhase = 0.5;
        _sky.moonDirection = -_sky.sunDirection;
        return;
    }
    _sky.moonPhase = Maths::MoonPhase01(Maths::MoonEcliptic(days).longitude, sunLongitude);
    _sky.moonDirection = Maths::HorizontalToDirection(Maths::MoonPosition(days, latitude, longitude), northYawDegrees);
}

Vector3 TimeOfDay::GetMoonLightDirection() {
    const Sky& sky = GetSky();
    if (!moonLightOpposesSun) {
        return sky.moonDirection;
    }
    // A moon at or below the horizon gives 0, the point opposite the sun; from y = 0.15, about 8.6
    // degrees up, it gives 1, the moon's own place.
    const float share = engine::SmoothStep(0.0f, 1.0f, sky.moonDirection.y / 0.15f);
    const Vector3 opposite = -sky.sunDirection;
    const Vector3 blended = opposite + (sky.moonDirection - opposite) * share;
    // Two nearly opposite directions can cancel out halfway, and such a short vector has no
    // direction to normalize.
    return blended.SquareLength() <= 1e-6f ? opposite : blended.Normalized();
}

float TimeOfDay::GetSolarTime() {
    const Sky& sky = GetSky();
    return static_cast<float>(solarTimeMode == SolarTimeMode::Normalized ? sky.normalizedSolarTime
                                                                         : sky.apparentSolarTime);
}

} // namespace sky
