#pragma once
// Numbers that somebody has written:
//
//   ParseNumber<int>("12")             12; nothing for "12a", "" and what an int can't hold
//   ParseNumber<float>("nan")          nothing: "nan" and "inf" are words
//   ReadNumber<float>(arguments, 1)    the second word of a console command
//   ReadNumber<int>(arguments, 1, 40)  the same, or 40 when the command has fewer words

#include <charconv>
#include <cmath>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace engine {

template <class Number>
std::optional<Number> ParseNumber(std::string_view text) {
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    const bool isRead = error == std::errc() && end == text.data() + text.size();
    return isRead && std::isfinite(number) ? std::optional(number) : std::nullopt;
}

// Throws what the console prints when there is no such word, or when it is no number.
template <class Number>
Number ReadNumber(const std::vector<std::string>& arguments, std::size_t place) {
    if (place >= arguments.size()) {
        throw std::invalid_argument("needs one more number.");
    }
    if (const std::optional<Number> number = ParseNumber<Number>(arguments[place])) {
        return *number;
    }
    throw std::invalid_argument("\"" + arguments[place] +
                                (std::is_integral_v<Number> ? "\" is no whole number." : "\" is no number."));
}

template <class Number>
Number ReadNumber(const std::vector<std::string>& arguments, std::size_t place,
                  std::type_identity_t<Number> otherwise) {
    return place < arguments.size() ? ReadNumber<Number>(arguments, place) : otherwise;
}

} // namespace engine
