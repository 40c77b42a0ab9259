/*
 * Turns times in parts into dates, seconds and short texts. The same parts count differently by
 * their use: as a date they go through the calendar, as a duration ToSeconds gives months and
 * years a fixed length. Sums go through the calendar too.
 */
#include "game/foundation/time/TimeClass.h"

#include "engine/core/Format.h"
#include "engine/maths/Maths.h"

#include <cmath>
#include <stdexcept>

namespace foundation {

using namespace engine;

static const DateTime origin = DateTime::FromDate(1970, 1, 1);

static DateTime AddDuration(DateTime date, const TimeClass& duration) {
    // From the largest unit down, so that the days are counted from the month that was reached.
    return date.AddYears(duration.Year)
        .AddMonths(duration.Month)
        .AddDays(duration.Days)
        .AddHours(duration.Hour)
        .AddMinutes(duration.Minute)
        .AddSeconds(duration.Seconds);
}

TimeClass::TimeClass(DateTime date)
    : TimeClass(date.GetHour(), date.GetMinute(), static_cast<float>(date.GetSecond()), date.GetDay(), date.GetMonth(),
                date.GetYear()) {}

DateTime TimeClass::ToDateTime() const {
    // Cut off, not rounded: 59.9 would become 60, which is no second of a minute.
    return DateTime::FromDate(Year, Month, Days, Hour, Minute, TruncateToInt(Seconds), ClockKind::Local);
}

DateTime TimeClass::GetTime(const TimeClass& time) {
    try {
        return time.ToDateTime();
    } catch (const std::out_of_range&) {
        // So a time that isn't set counts as completed.
        return WallClock::GetNow();
    }
}

bool TimeClass::IsTimeCompleted(DateTime time) { return time <= WallClock::GetNow(); }

double TimeClass::ToFloat(const TimeClass& time) {
    // The test comes first, as all zeros form no date and ToDateTime would throw.
    return time == TimeClass() ? 0.0 : std::floor((time.ToDateTime() - origin).GetTotalSeconds());
}

float TimeClass::ToSeconds() const {
    // In long long, because 69 years are already 2,176,260,000 s, more than an int holds.
    const auto whole = Minute * 60ll + Hour * 3600ll + Days * 86'400ll + Month * 2'628'000ll + Year * 31'540'000ll;
    return Seconds + static_cast<float>(whole);
}

DateTime TimeClass::GetFinaleTime(const TimeClass& duration) {
    return AddDuration(WallClock::GetUtcNow(), duration).ToLocal(); // an hour stays one when summer time ends in it
}

std::string TimeClass::ToString() const {
    const bool isDate = DateTime::IsValidDate(Year, Month, Days);
    return TimeFormat(isDate ? ToFloat(*this) : ToSeconds(), "");
}

std::string TimeClass::TimeFormat(double seconds, std::string_view emptyString) {
    const TimeSpan span = TimeSpan::FromSeconds(seconds);
    if (span.GetDays() >= 1) {
        return span.GetHours() > 0 ? Format("{0}d {1}h {2}m", span.GetDays(), span.GetHours(), span.GetMinutes())
                                   : Format("{0}d", span.GetDays());
    }
    if (span.GetHours() >= 1) {
        // A zero in the second unit ends the text: 3,665 s give "1h 1m 5s", but 3,605 s just "1h".
        return span.GetMinutes() > 0 ? Format("{0}h {1}m {2}s", span.GetHours(), span.GetMinutes(), span.GetSeconds())
                                     : Format("{0}h", span.GetHours());
    }
    if (span.GetMinutes() >= 1) {
        return span.GetSeconds() > 0 ? Format("{0}m {1}s", span.GetMinutes(), span.GetSeconds())
                                     : Format("{0}m", span.GetMinutes());
    }
    return span.GetSeconds() >= 1 ? Format("{0}s", span.GetSeconds()) : std::string(emptyString);
}

TimeClass operator+(const TimeClass& date, const TimeClass& duration) {
    // Throws as ToDateTime does when `date` forms no date.
    return TimeClass(AddDuration(date.ToDateTime(), duration));
}

TimeClass operator+(DateTime date, const TimeClass& duration) {
    // 15 January plus 1 month and 20 days is 4 February, then 4 March. AddDuration goes by 15
    // February to 7 March, outside leap years.
    return TimeClass(date.AddHours(duration.Hour)
                         .AddMinutes(duration.Minute)
                         .AddSeconds(duration.Seconds)
                         .AddDays(duration.Days)
                         .AddMonths(duration.Month)
                         .AddYears(duration.Year));
}

SerializableTimeSpan::operator TimeSpan() const {
    // The parts may exceed 59: 90 minutes make an hour and a half, though ToString prints them as
    // they stand.
    return TimeSpan::FromHours(Hours) + TimeSpan::FromMinutes(Minutes) + TimeSpan::FromSeconds(Seconds);
}

std::string SerializableTimeSpan::ToString() const { return Format("{0:D2}:{1:D2}:{2:D2}", Hours, Minutes, Seconds); }

} // namespace foundation
