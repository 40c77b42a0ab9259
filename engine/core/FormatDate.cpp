// Dates and spans of time as text.

#include "engine/core/Format.h"

#include <algorithm>
#include <limits>

namespace engine {

namespace {

// Calls `print(letter, count)` for each run of one letter and copies the text between.
template <class Print>
std::string PrintByLetters(std::string_view pattern, std::string_view letters, Print print) {
    std::string text;
    for (std::size_t i = 0; i < pattern.size();) {
        const char c = pattern[i];
        if (c == '\\' && i + 1 < pattern.size()) {
            text += pattern[i + 1];
            i += 2;
        } else if (c == '\'' || c == '"') {
            const std::size_t end = std::min(pattern.find(c, i + 1), pattern.size());
            text += pattern.substr(i + 1, end - i - 1);
            i = end + 1;
        } else if (letters.find(c) != std::string_view::npos) {
            const std::size_t end = std::min(pattern.find_first_not_of(c, i), pattern.size());
            text += print(c, static_cast<int>(end - i));
            i = end;
        } else {
            text += c;
            ++i;
        }
    }
    return text;
}

std::string Padded(std::int64_t value, int digits) {
    std::string text = std::to_string(value);
    text.insert(0, static_cast<std::size_t>(std::max(digits - static_cast<int>(text.size()), 0)), '0');
    return text;
}

std::string PrintFractionOfSecond(std::int64_t ticks, int digits) {
    return Padded(ticks % TimeSpan::ticksPerSecond, 7).substr(0, static_cast<std::size_t>(std::min(digits, 7)));
}

constexpr std::string_view monthNames[] = {"January", "February", "March",     "April",   "May",      "June",
                                           "July",    "August",   "September", "October", "November", "December"};

} // namespace

std::string FormatDate(DateTime value, std::string_view pattern) {
    if (pattern.empty()) {
        pattern = "yyyy-MM-dd HH:mm:ss";
    }
    return PrintByLetters(pattern, "yMdHhmsft", [value](char letter, int count) -> std::string {
        switch (letter) {
        case 'y':
            return Padded(count == 2 ? value.GetYear() % 100 : value.GetYear(), count);
        case 'M': {
            const std::string_view name = monthNames[value.GetMonth() - 1];
            return count < 3 ? Padded(value.GetMonth(), count) : std::string(count == 3 ? name.substr(0, 3) : name);
        }
        case 'd': {
            const std::string_view name = ToText(value.GetDayOfWeek());
            return count < 3 ? Padded(value.GetDay(), count) : std::string(count == 3 ? name.substr(0, 3) : name);
        }
        case 'H':
            return Padded(value.GetHour(), count);
        case 'h':
            return Padded((value.GetHour() + 11) % 12 + 1, count);
        case 'm':
            return Padded(value.GetMinute(), count);
        case 's':
            return Padded(value.GetSecond(), count);
        case 'f':
            return PrintFractionOfSecond(value.ticks, count);
        default:
            return std::string(value.GetHour() < 12 ? "AM" : "PM").substr(0, count > 1 ? 2 : 1);
        }
    });
}

std::string FormatSpan(TimeSpan value, std::string_view pattern) {
    constexpr TimeSpan smallest{std::numeric_limits<std::int64_t>::min() + 1}; // the one below has no opposite
    const TimeSpan size = value.ticks < 0 ? -std::max(value, smallest) : value;
    if (pattern.empty()) {
        const std::string days = size.GetDays() > 0 ? std::to_string(size.GetDays()) + "." : "";
        return (value.ticks < 0 ? "-" : "") + days + FormatSpan(size, "hh\\:mm\\:ss");
    }
    return PrintByLetters(pattern, "dhmsf", [size](char letter, int count) -> std::string {
        switch (letter) {
        case 'd':
            return Padded(size.GetDays(), count);
        case 'h':
            return Padded(size.GetHours(), count);
        case 'm':
            return Padded(size.GetMinutes(), count);
        case 's':
            return Padded(size.GetSeconds(), count);
        default:
            return PrintFractionOfSecond(size.ticks, count);
        }
    });
}

} // namespace engine
