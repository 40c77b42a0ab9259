/*
 * Turns dates into ticks counted from 1 January of the year 1 and back, reads and writes them as
 * ISO text, and tells the time. Calendar work goes through ToDays and FromDays. Conversions
 * between UTC and local time hold their results on the calendar, while sums and dates made from
 * parts throw when they leave it. The clock is the system's until WallClock::Set; from then on it
 * runs from the given moment with Time::GetRealNow, until UseSystemClock.
 */
#include "engine/core/DateTime.h"

#include "engine/core/ElapsedTime.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <chrono>
#include <cmath>
#include <ctime>
#include <fstream>
#include <stdexcept>

namespace engine {

namespace {

// 719'162 days, in ticks of a ten-millionth of a second.
constexpr std::int64_t ticksAtUnixStart = 621'355'968'000'000'000;

struct CalendarDate {
    int year;
    int month;
    int day;
};

// Days since 1 January of the year 1, by years that begin in March, so that the leap day comes last.
std::int64_t ToDays(int year, int month, int day) {
    const std::int64_t y = year - (month <= 2);
    const std::int64_t era = y / 400;
    const std::int64_t yearOfEra = y - era * 400;
    // (153 * m + 2) / 5 is the number of days before month m, counted from March as 0: 31 for
    // April, 61 for May.
    const std::int64_t dayOfYear = (153 * (month + (month > 2 ? -3 : 9)) + 2) / 5 + day - 1;
    // 306 days lie between 1 March and the next 1 January, so 1 January of the year 1 comes out as
    // 0.
    return era * 146'097 + yearOfEra * 365 + yearOfEra / 4 - yearOfEra / 100 + dayOfYear - 306;
}

CalendarDate FromDays(std::int64_t days) {
    days += 306;
    const std::int64_t era = days / 146'097;
    const std::int64_t dayOfEra = days - era * 146'097;
    // Takes out the leap days before dividing. Day 1460, the first 29 February, gives (1460 - 1) /
    // 365 = 3; a bare 1460 / 365 would give 4, a year too late.
    const std::int64_t yearOfEra = (dayOfEra - dayOfEra / 1460 + dayOfEra / 36'524 - dayOfEra / 146'096) / 365;
    const std::int64_t dayOfYear = dayOfEra - (365 * yearOfEra + yearOfEra / 4 - yearOfEra / 100);
    // Undoes the month formula of ToDays: day 30 gives 152 / 153 = 0, March, and day 31 gives 157
    // / 153 = 1, April.
    const std::int64_t monthFromMarch = (5 * dayOfYear + 2) / 153;
    const int month = static_cast<int>(monthFromMarch + (monthFromMarch < 10 ? 3 : -9));
    return {static_cast<int>(yearOfEra + era * 400 + (month <= 2)), month,
            static_cast<int>(dayOfYear - (153 * monthFromMarch + 2) / 5 + 1)};
}

// From the start of the year 1 to the end of the year 9999. A file may hold any number.
std::int64_t HoldOnCalendar(std::int64_t ticks) {
    constexpr std::int64_t ticksOfAllYears = 3'652'059 * TimeSpan::ticksPerDay;
    return std::clamp<std::int64_t>(ticks, 0, ticksOfAllYears - 1);
}

CalendarDate GetCalendarDate(DateTime time) { return FromDays(HoldOnCalendar(time.ticks) / TimeSpan::ticksPerDay); }

// What the clock here is ahead of UTC at this moment.
std::int64_t GetLocalOffset(std::int64_t unixSeconds) {
    const auto seconds = static_cast<std::time_t>(unixSeconds);
    std::tm local{};
    localtime_r(&seconds, &local);
    return local.tm_gmtoff * TimeSpan::ticksPerSecond;
}

bool isWallClockSet = false;
DateTime setWallClock; // UTC
double realTimeWhenItWasSet = 0.0;
TimeSpan turnedBy; // without that time has passed

} // namespace

TimeSpan TimeSpan::FromSeconds(double seconds) {
    const double ticks = seconds * static_cast<double>(ticksPerSecond);
    constexpr double limit = 9.2e18;
    // Written as a negation so that NaN throws too. The limit lies just below 2^63, as converting
    // a larger double to int64 is undefined.
    if (!(std::abs(ticks) < limit)) {
        throw std::out_of_range("a span of time is longer than time is counted");
    }
    return {static_cast<std::int64_t>(std::nearbyint(ticks))};
}

int DateTime::GetDaysInMonth(int year, int month) {
    constexpr std::array days{31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
    const bool isLeapYear = year % 4 == 0 && (year % 100 != 0 || year % 400 == 0);
    return month == 2 && isLeapYear ? 29 : days.at(static_cast<std::size_t>(month - 1));
}

bool DateTime::IsValidDate(int year, int month, int day) {
    // The month is checked before GetDaysInMonth, which throws for one outside 1 to 12.
    return year >= 1 && year <= 9999 && month >= 1 && month <= 12 && day >= 1 && day <= GetDaysInMonth(year, month);
}

DateTime DateTime::FromDate(int year, int month, int day, int hour, int minute, int second, ClockKind kind) {
    const bool isTimeOfDay = hour >= 0 && hour < 24 && minute >= 0 && minute < 60 && second >= 0 && second < 60;
    if (!IsValidDate(year, month, day) || !isTimeOfDay) {
        throw std::out_of_range("there is no such date");
    }
    const std::int64_t ticks = ToDays(year, month, day) * TimeSpan::ticksPerDay + hour * TimeSpan::ticksPerHour +
                               minute * TimeSpan::ticksPerMinute + second * TimeSpan::ticksPerSecond;
    return {ticks, kind};
}

DateTime DateTime::FromUnixSeconds(std::int64_t seconds) {
    constexpr std::int64_t mostSeconds = 400'000'000'000; // more than the calendar has
    // Held before multiplying, which could overflow: 4e11 seconds are 4e18 ticks, below the 9.2e18
    // that fit.
    const std::int64_t held = std::clamp(seconds, -mostSeconds, mostSeconds);
    return {HoldOnCalendar(ticksAtUnixStart + held * TimeSpan::ticksPerSecond), ClockKind::Utc};
}

int DateTime::GetYear() const { return GetCalendarDate(*this).year; }
int DateTime::GetMonth() const { return GetCalendarDate(*this).month; }
int DateTime::GetDay() const { return GetCalendarDate(*this).day; }

int DateTime::GetDayOfYear() const {
    return static_cast<int>(ticks / TimeSpan::ticksPerDay - ToDays(GetYear(), 1, 1)) + 1;
}

// Day 0 was a Monday and gets the value 1.
DayOfWeek DateTime::GetDayOfWeek() const { return static_cast<DayOfWeek>((ticks / TimeSpan::ticksPerDay + 1) % 7); }

DateTime DateTime::AddMonths(int months) const {
    const CalendarDate date = GetCalendarDate(*this);
    // 31 January 2023 plus 1 month: 2023 * 12 + 0 + 1 = 24277, which is year 2023 and month 2, and
    // the day shrinks to 28. A negative count gives a year below 1 and throws before its month is
    // used.
    const int monthsSinceYearZero = date.year * 12 + date.month - 1 + months;
    const int year = monthsSinceYearZero / 12;
    const int month = monthsSinceYearZero % 12 + 1;
    if (year < 1 || year > 9999) {
        throw std::out_of_range("there is no such year");
    }
    const int day = std::min(date.day, GetDaysInMonth(year, month));
    return {ToDays(year, month, day) * TimeSpan::ticksPerDay + GetTimeOfDay().ticks, kind};
}

DateTime DateTime::operator+(TimeSpan span) const {
    std::int64_t sum = 0;
    if (__builtin_add_overflow(ticks, span.ticks, &sum) || sum != HoldOnCalendar(sum)) {
        throw std::out_of_range("there is no such date");
    }
    return {sum, kind};
}

DateTime DateTime::ToUtc() const {
    if (kind == ClockKind::Utc) {
        return *this;
    }
    // The offset depends on UTC itself, so it is asked for twice around the change to summer time.
    const std::int64_t held = HoldOnCalendar(ticks);
    // Takes the local time for UTC to get a first guess. With +1 turning to +2 at 01:00 UTC, local
    // 01:30 guesses +2; asked again at 23:30 UTC the offset is +1, which gives the right 00:30.
    const std::int64_t seconds = (held - ticksAtUnixStart) / TimeSpan::ticksPerSecond;
    const std::int64_t guess = GetLocalOffset(seconds);
    return {HoldOnCalendar(held - GetLocalOffset(seconds - guess / TimeSpan::ticksPerSecond)), ClockKind::Utc};
}

DateTime DateTime::ToLocal() const {
    if (kind == ClockKind::Local) {
        return *this;
    }
    // An unspecified time counts as UTC here, but as local in ToUtc.
    const std::int64_t held = HoldOnCalendar(ticks);
    const std::int64_t offset = GetLocalOffset((held - ticksAtUnixStart) / TimeSpan::ticksPerSecond);
    return {HoldOnCalendar(held + offset), ClockKind::Local};
}

std::string DateTime::ToIsoText() const {
    std::string text = FormatDate(*this, "yyyy-MM-ddTHH:mm:ss.fffffff");
    if (kind == ClockKind::Utc) {
        text += "Z";
    } else if (kind == ClockKind::Local) {
        const TimeSpan offset{ticks - ToUtc().ticks};
        text += (offset.ticks < 0 ? "-" : "+") + FormatSpan(offset, "hh\\:mm");
    }
    return text;
}

namespace {

// Takes a date's text apart from the front.
struct DateReader {
    // What can't be taken stays: Take and TakeNumber leave rest alone when they fail.
    std::string_view rest;

    bool Take(char sign) {
        const bool isThere = rest.starts_with(sign);
        rest.remove_prefix(isThere);
        return isThere;
    }

    bool TakeNumber(std::size_t digits, int& number) {
        const std::string_view taken = rest.substr(0, digits);
        // Checked first, as from_chars would accept a minus sign and stop at a letter without
        // complaint.
        if (taken.size() < digits || taken.find_first_not_of("0123456789") != std::string_view::npos) {
            return false;
        }
        std::from_chars(taken.data(), taken.data() + digits, number);
        rest.remove_prefix(digits);
        return true;
    }

    std::int64_t TakeFractionOfSecond() {
        std::int64_t ticks = 0;
        std::int64_t worth = TimeSpan::ticksPerSecond / 10;
        // For "25" this adds 2 * 1'000'000 and 5 * 100'000 ticks. Past the seventh digit worth is
        // 0, so more digits are read but add nothing.
        for (int digit = 0; TakeNumber(1, digit); worth /= 10) {
            ticks += digit * worth;
        }
        return ticks;
    }

    // "+05:30", as ticks.
    bool TakeOffset(std::int64_t& offset) {
        const std::int64_t sign = rest.starts_with('-') ? -1 : 1;
        int hours = 0;
        int minutes = 0;
        if (!(Take('+') || Take('-')) || !TakeNumber(2, hours) || !Take(':') || !TakeNumber(2, minutes)) {
            return false;
        }
        offset = sign * (hours * TimeSpan::ticksPerHour + minutes * TimeSpan::ticksPerMinute);
        return true;
    }
};

} // namespace

bool DateTime::TryParse(std::string_view text, DateTime& result) {
    DateReader reader{text};
    int year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0;
    // The date is required; the time, its seconds, a fraction and a zone may be left out. The
    // result is written only on success.
    if (!reader.TakeNumber(4, year) || !reader.Take('-') || !reader.TakeNumber(2, month) || !reader.Take('-') ||
        !reader.TakeNumber(2, day)) {
        return false;
    }
    const bool hasTime = reader.Take('T') || reader.Take(' ');
    if (hasTime && (!reader.TakeNumber(2, hour) || !reader.Take(':') || !reader.TakeNumber(2, minute))) {
        return false;
    }
    if (hasTime && reader.Take(':') && !reader.TakeNumber(2, second)) {
        return false;
    }
    const std::int64_t fraction = hasTime && reader.Take('.') ? reader.TakeFractionOfSecond() : 0;
    std::int64_t offset = 0;
    const bool isUtc = reader.Take('Z');
    const bool hasOffset = !isUtc && !reader.rest.empty();
    if (hasOffset && !reader.TakeOffset(offset)) {
        return false;
    }
    // Checked here because FromDate throws, while this reports false.
    if (!reader.rest.empty() || !IsValidDate(year, month, day) || hour > 23 || minute > 59 || second > 59) {
        return false;
    }
    const DateTime read = FromDate(year, month, day, hour, minute, second);
    if (!isUtc && !hasOffset) {
        result = {read.ticks + fraction, ClockKind::Unspecified};
        return true;
    }
    const DateTime utc{HoldOnCalendar(read.ticks + fraction - offset), ClockKind::Utc};
    result = isUtc ? utc : utc.ToLocal(); // an offset means a local time, and here it is this device's
    return true;
}

void WallClock::Set(DateTime utc) {
    isWallClockSet = true;
    setWallClock = utc.ToUtc();
    realTimeWhenItWasSet = Time::GetRealNow();
}

void WallClock::UseSystemClock() {
    isWallClockSet = false;
    turnedBy = {};
}

double GetElapsedTime() {
    if (isWallClockSet) {
        // Turning the clock by an hour moves both the time and turnedBy by an hour, so the elapsed
        // time stays the same.
        return (WallClock::GetUtcNow() - turnedBy - DateTime()).GetTotalSeconds();
    }
    timespec now{};
    // Counts from the machine's start, through its sleep, and isn't moved when the system's clock
    // is set.
    clock_gettime(CLOCK_BOOTTIME, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

std::string GetRunOfMachine() {
    std::string run;
    // The kernel makes a new one at each start, which tells whether two elapsed times count from
    // the same beginning.
    std::ifstream("/proc/sys/kernel/random/boot_id") >> run;
    return isWallClockSet ? "set" : run;
}

void TurnWallClock(TimeSpan by) {
    // Set goes first: if the sum leaves the calendar it throws, and turnedBy stays as it was. From
    // here on the system clock is no longer followed.
    WallClock::Set(WallClock::GetUtcNow() + by);
    turnedBy = TimeSpan{turnedBy.ticks + by.ticks};
}

DateTime WallClock::GetUtcNow() {
    if (isWallClockSet) {
        return setWallClock.AddSeconds(Time::GetRealNow() - realTimeWhenItWasSet);
    }
    using Ticks = std::chrono::duration<std::int64_t, std::ratio<1, TimeSpan::ticksPerSecond>>;
    const auto sinceUnixStart = std::chrono::system_clock::now().time_since_epoch();
    return {ticksAtUnixStart + std::chrono::duration_cast<Ticks>(sinceUnixStart).count(), ClockKind::Utc};
}

DateTime WallClock::GetNow() { return GetUtcNow().ToLocal(); }

} // namespace engine
