#pragma once
// DateTime: a moment on the calendar, counted in ticks of 100 ns since the start of the year 1, and whose clock it is.

#include "engine/core/Enum.h"
#include "engine/core/Fields.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

GAME_ENUM(ClockKind, int, Unspecified, Utc, Local)
GAME_ENUM(DayOfWeek, int, Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday)

struct TimeSpan {
    static constexpr std::int64_t ticksPerMillisecond = 10'000;
    static constexpr std::int64_t ticksPerSecond = 10'000'000;
    static constexpr std::int64_t ticksPerMinute = 60 * ticksPerSecond;
    static constexpr std::int64_t ticksPerHour = 60 * ticksPerMinute;
    static constexpr std::int64_t ticksPerDay = 24 * ticksPerHour;

    std::int64_t ticks = 0;

    static TimeSpan FromSeconds(double seconds);
    static TimeSpan FromMinutes(double minutes) { return FromSeconds(minutes * 60.0); }
    static TimeSpan FromHours(double hours) { return FromSeconds(hours * 3600.0); }
    static TimeSpan FromDays(double days) { return FromSeconds(days * 86400.0); }

    // The parts of "3 days, 04:05:06.007"; below 0 for negative spans.
    int GetDays() const { return static_cast<int>(ticks / ticksPerDay); }
    int GetHours() const { return static_cast<int>(ticks / ticksPerHour % 24); }
    int GetMinutes() const { return static_cast<int>(ticks / ticksPerMinute % 60); }
    int GetSeconds() const { return static_cast<int>(ticks / ticksPerSecond % 60); }
    int GetMilliseconds() const { return static_cast<int>(ticks / ticksPerMillisecond % 1000); }

    // The whole span in one unit.
    double GetTotalDays() const { return static_cast<double>(ticks) / ticksPerDay; }
    double GetTotalHours() const { return static_cast<double>(ticks) / ticksPerHour; }
    double GetTotalSeconds() const { return static_cast<double>(ticks) / ticksPerSecond; }
    constexpr auto operator<=>(const TimeSpan&) const = default;

    RECORD(TimeSpan, ticks)
};

constexpr TimeSpan operator+(TimeSpan a, TimeSpan b) { return {a.ticks + b.ticks}; }
constexpr TimeSpan operator-(TimeSpan a, TimeSpan b) { return {a.ticks - b.ticks}; }
constexpr TimeSpan operator-(TimeSpan a) { return {-a.ticks}; }

struct DateTime {
    std::int64_t ticks = 0;
    ClockKind kind = ClockKind::Unspecified;

    // Throws std::out_of_range for a day that the calendar doesn't have.
    static DateTime FromDate(int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
                             ClockKind kind = ClockKind::Unspecified);
    static bool IsValidDate(int year, int month, int day);
    static int GetDaysInMonth(int year, int month);
    // Seconds since 1970 UTC; beyond the calendar its first or last moment.
    static DateTime FromUnixSeconds(std::int64_t seconds);

    int GetYear() const;
    int GetMonth() const; // 1..12
    int GetDay() const;   // 1..31
    int GetHour() const { return static_cast<int>(ticks / TimeSpan::ticksPerHour % 24); }
    int GetMinute() const { return static_cast<int>(ticks / TimeSpan::ticksPerMinute % 60); }
    int GetSecond() const { return static_cast<int>(ticks / TimeSpan::ticksPerSecond % 60); }
    int GetDayOfYear() const;
    DayOfWeek GetDayOfWeek() const;

    // Midnight of the same day, and the time since then.
    DateTime GetDate() const { return {ticks - ticks % TimeSpan::ticksPerDay, kind}; }
    TimeSpan GetTimeOfDay() const { return {ticks % TimeSpan::ticksPerDay}; }
    DateTime AddSeconds(double seconds) const { return *this + TimeSpan::FromSeconds(seconds); }
    DateTime AddMinutes(double minutes) const { return *this + TimeSpan::FromMinutes(minutes); }
    DateTime AddHours(double hours) const { return *this + TimeSpan::FromHours(hours); }
    DateTime AddDays(double days) const { return *this + TimeSpan::FromDays(days); }

    // Keep the day where the month has it, else take the month's last.
    DateTime AddMonths(int months) const;
    DateTime AddYears(int years) const { return AddMonths(years * 12); }
    DateTime ToUtc() const;
    DateTime ToLocal() const;

    // "yyyy-MM-ddTHH:mm:ss.fffffff" with "Z" for UTC and the offset for local times.
    std::string ToIsoText() const;
    // Reads that and shorter forms: "2026-12-22", "2026-12-22 10:30".
    static bool TryParse(std::string_view text, DateTime& result);

    // Throws std::out_of_range beyond the years 1 to 9999.
    DateTime operator+(TimeSpan span) const;
    DateTime operator-(TimeSpan span) const { return *this + -span; }
    TimeSpan operator-(DateTime other) const { return {ticks - other.ticks}; }
    auto operator<=>(const DateTime& other) const { return ticks <=> other.ticks; }
    bool operator==(const DateTime& other) const { return ticks == other.ticks; }

    RECORD(DateTime, ticks, kind)
};

// The clock on the wall. Tests set it; it then goes on with the game's real time.
class WallClock {
public:
    static DateTime GetNow(); // local
    static DateTime GetUtcNow();
    static DateTime GetToday() { return GetNow().GetDate(); }
    static void Set(DateTime utc);
    static void UseSystemClock();
};

} // namespace engine
