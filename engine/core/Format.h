#pragma once
// Numbers, dates and enumerations as text, in one fixed culture for the whole game: "." as decimal mark, "," between
// groups, dates written from the year down.
//
//   Format("{0} of {1:N0} km", 3, 12500)       "3 of 12,500 km"
//   Format("{0,-10}|{1,6:F1}", "fuel", 7.25)   "fuel      |   7.3"
//   FormatNumber(0.5, "P0")                    "50%"
//
// Patterns for numbers: N F D P X R with digits, and pictures like "0.##", "00", "#,##0", "+0.#;-0.#;0", "00s". A
// number is rounded as it is read: 0.15 to one digit is 0.2, and halves go away from zero. For dates and spans: yyyy MM
// dd HH hh mm ss fff tt ddd MMM, with quoted or escaped text between: "mm\\:ss". Vectors read "(1.00, 0.50, 2.00)".

#include "engine/core/DateTime.h"
#include "engine/core/Enum.h"

#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>

namespace engine {

// One value to be printed.
class FormatValue {
public:
    FormatValue(bool value) : _value(value) {}
    FormatValue(float value) : _value(value) {}
    FormatValue(double value) : _value(value) {}
    FormatValue(std::string_view value) : _value(value) {}
    FormatValue(const char* value) : _value(std::string_view(value)) {}
    FormatValue(const std::string& value) : _value(std::string_view(value)) {}

    // One character, as text.
    FormatValue(const char& value) : _value(std::string_view(&value, 1)) {}
    FormatValue(DateTime value) : _value(value) {}
    FormatValue(TimeSpan value) : _value(value) {}

    template <class T>
        requires(std::is_integral_v<T> && !std::is_same_v<T, bool>)
    FormatValue(T value) : _value(static_cast<std::int64_t>(value)) {}

    FormatValue(const void*) = delete; // would print as true

    // Vectors, by their parts.
    template <class V>
        requires requires(const V& vector) { vector.Length() + vector.x + vector.y; }
    FormatValue(const V& vector) : _value(Parts{{vector.x, vector.y}, 2}) {
        if constexpr (requires { vector.z; }) {
            _value = Parts{{vector.x, vector.y, vector.z}, 3};
        }
    }

    // By its name; by its number when it has none.
    template <NamedEnum E>
    FormatValue(E value) : _value(static_cast<std::int64_t>(value)) {
        if (!ToText(value).empty()) {
            _value = ToText(value);
        }
    }

    std::string Print(std::string_view pattern) const;

private:
    struct Parts {
        float values[3];
        int count;
    };

    std::variant<bool, std::int64_t, float, double, std::string_view, DateTime, TimeSpan, Parts> _value;
};

std::string FormatList(std::string_view text, std::initializer_list<FormatValue> values);

// Replaces {index}, {index,width} and {index:pattern}; "{{" and "}}" stand for braces. A place without a value throws
// std::invalid_argument.
template <class... Values>
std::string Format(std::string_view text, const Values&... values) {
    return FormatList(text, {FormatValue(values)...});
}

std::string FormatNumber(float value, std::string_view pattern);
std::string FormatNumber(double value, std::string_view pattern);
std::string FormatNumber(std::int64_t value, std::string_view pattern);
std::string FormatDate(DateTime value, std::string_view pattern);
std::string FormatSpan(TimeSpan value, std::string_view pattern);

// The shortest text that reads back as the same number: "0.1", "1E+20", "-0".
std::string ShortestText(float value);
std::string ShortestText(double value);

} // namespace engine
