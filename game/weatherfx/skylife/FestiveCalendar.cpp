#include "game/weatherfx/skylife/FestiveCalendar.h"

#include "game/sky/SunMoonMath.h"

#include <algorithm>
#include <cmath>

using engine::DateTime;

namespace weatherfx {

namespace {

// Within one month.
struct Days {
    int month;
    int first;
    int last;

    bool Hold(DateTime day) const { return day.GetMonth() == month && day.GetDay() >= first && day.GetDay() <= last; }
};

constexpr Days everyYear[] = {{1, 1, 1}, {1, 13, 16}, {1, 26, 26}, {8, 15, 15}, {12, 24, 26}, {12, 31, 31}};

// How many days it is away from that phase: 0 is the new moon, 0.5 the full one.
float GetDaysFromPhase(DateTime day, double phase) {
    constexpr double month = 29.53;
    const double days = sky::SunMoonMath::DaysSinceJ2000(day.GetYear(), day.GetMonth(), day.GetDay(), 12.0, 5.5);
    const double shown = sky::SunMoonMath::MoonPhase01(sky::SunMoonMath::MoonEcliptic(days).longitude,
                                                       sky::SunMoonMath::SunEquatorial(days).eclipticLongitude);
    const double away = std::fabs(shown - phase);
    return static_cast<float>(std::min(away, 1.0 - away) * month);
}

} // namespace

bool FestiveCalendar::IsFestive(DateTime day) {
    constexpr float holiDays = 1.0f, diwaliDays = 2.5f; // before and after
    const int ofYear = 100 * day.GetMonth() + day.GetDay();
    const bool isSpring = ofYear >= 226 && ofYear <= 327;
    const bool isAutumn = ofYear >= 1015 && ofYear <= 1114;
    return std::ranges::any_of(everyYear, [day](const Days& days) { return days.Hold(day); }) ||
           (isSpring && GetDaysFromPhase(day, 0.5) <= holiDays) || (isAutumn && GetDaysFromPhase(day, 0) <= diwaliDays);
}

} // namespace weatherfx
