#pragma once
// TimeClass: a time in parts, either a local date or a duration that is added to one. All zero means "not set".

#include "engine/core/DateTime.h"
#include "engine/core/Fields.h"

#include <string>
#include <string_view>

namespace foundation {

struct TimeClass {
    int Hour = 0;
    int Minute = 0;
    float Seconds = 0.0f;
    int Days = 0; // of the month, for dates
    int Month = 0;
    int Year = 0;

    constexpr TimeClass() = default;
    constexpr TimeClass(int hour, int minute, float seconds, int days = 0, int month = 0, int year = 0)
        : Hour(hour), Minute(minute), Seconds(seconds), Days(days), Month(month), Year(year) {}
    explicit TimeClass(engine::DateTime date);

    bool operator==(const TimeClass&) const = default;

    // --- Dates ---

    // Throws std::out_of_range when the parts form no date.
    engine::DateTime ToDateTime() const;
    // Now, when the parts form no date.
    static engine::DateTime GetTime(const TimeClass& time);
    static bool IsTimeCompleted(const TimeClass& time) { return IsTimeCompleted(GetTime(time)); }
    static bool IsTimeCompleted(engine::DateTime time);
    // Whole seconds since 1970, by the same clock; 0 when it is not set.
    static double ToFloat(const TimeClass& time);

    // --- Durations ---

    // A month counts 2,628,000 s and a year 31,540,000 s.
    float ToSeconds() const;
    // The moment when the duration, begun now, is over.
    static engine::DateTime GetFinaleTime(const TimeClass& duration);
    static TimeClass AddTime(const TimeClass& duration) { return TimeClass(GetFinaleTime(duration)); }

    // As TimeFormat.
    std::string ToString() const;

    // The two largest units that count: "1d 1h 1m", "3h", "5m 10s". `emptyString` for less than a second.
    static std::string TimeFormat(double seconds, std::string_view emptyString);

    RECORD(TimeClass, Hour, Minute, Seconds, Days, Month, Year)
};

TimeClass operator+(const TimeClass& date, const TimeClass& duration);
// Here the small units are added first: it matters at the end of a month.
TimeClass operator+(engine::DateTime date, const TimeClass& duration);

// A duration as a scene or a table states it.
struct SerializableTimeSpan {
    int Hours = 0;
    int Minutes = 0;
    int Seconds = 0;

    operator engine::TimeSpan() const;
    std::string ToString() const; // "01:02:03"

    RECORD(SerializableTimeSpan, Hours, Minutes, Seconds)
};

} // namespace foundation
