// Numbers as text.

#include "engine/core/Format.h"

#include "engine/core/Text.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

namespace engine {

namespace {

// A number by its decimal digits: 0.digits times ten to the power of `exponent`.
struct Decimal {
    bool isNegative = false;
    std::string digits; // no zero in front; empty for 0
    int exponent = 0;

    template <class Number>
    static Decimal From(Number value) {
        char text[64];
        Decimal decimal;
        if constexpr (std::is_integral_v<Number>) {
            const auto end = std::to_chars(text, text + sizeof text, value).ptr;
            decimal.digits.assign(text, end);
            decimal.isNegative = value < 0;
            decimal.digits.erase(0, decimal.isNegative);
            decimal.exponent = static_cast<int>(decimal.digits.size());
        } else { // the shortest text that reads back as the same number: "-1.25e+03"
            const auto end = std::to_chars(text, text + sizeof text, value, std::chars_format::scientific).ptr;
            std::string_view shown(text, static_cast<std::size_t>(end - text));
            decimal.isNegative = shown.front() == '-';
            shown.remove_prefix(decimal.isNegative);
            const std::size_t e = shown.find('e');
            const std::size_t plus = shown[e + 1] == '+';
            std::from_chars(shown.data() + e + 1 + plus, shown.data() + shown.size(), decimal.exponent);
            decimal.exponent += 1;
            for (const char c : shown.substr(0, e)) {
                if (c != '.') {
                    decimal.digits += c;
                }
            }
        }
        if (decimal.digits == "0") {
            decimal.digits.clear();
            decimal.exponent = 0;
        }
        return decimal;
    }

    void RoundTo(int decimals) {
        const int kept = exponent + decimals;
        if (kept >= static_cast<int>(digits.size())) {
            return;
        }
        const bool goesUp = kept >= 0 && digits[static_cast<std::size_t>(kept)] >= '5';
        digits.resize(static_cast<std::size_t>(std::max(kept, 0)));
        if (goesUp) {
            auto last = digits.rbegin();
            for (; last != digits.rend() && *last == '9'; ++last) {
                *last = '0';
            }
            if (last != digits.rend()) {
                ++*last;
            } else {
                digits.insert(digits.begin(), '1');
                ++exponent;
            }
        }
        if (digits.find_first_not_of('0') == std::string::npos) {
            digits.clear();
            exponent = 0;
        }
    }

    // The digit that stands for ten to the power of `place`.
    char GetDigit(int place) const {
        const int index = exponent - 1 - place;
        return index >= 0 && index < static_cast<int>(digits.size()) ? digits[static_cast<std::size_t>(index)] : '0';
    }

    std::string GetWhole(int fewestDigits, bool isGrouped) const {
        std::string text;
        for (int place = std::max(exponent, fewestDigits) - 1; place >= 0; --place) {
            text += GetDigit(place);
            if (isGrouped && place > 0 && place % 3 == 0) {
                text += ',';
            }
        }
        return text;
    }

    std::string GetFraction(int fewestDigits, int mostDigits) const {
        std::string text;
        for (int place = 1; place <= mostDigits; ++place) {
            text += GetDigit(-place);
        }
        while (static_cast<int>(text.size()) > fewestDigits && text.back() == '0') {
            text.pop_back();
        }
        return text;
    }
};

std::string PrintFixed(Decimal value, int decimals, bool isGrouped) {
    value.RoundTo(decimals);
    std::string text = value.isNegative && !value.digits.empty() ? "-" : "";
    text += value.GetWhole(1, isGrouped);
    if (decimals > 0) {
        text += "." + value.GetFraction(decimals, decimals);
    }
    return text;
}

// --- Pictures: "#,##0.0#", with other text around and up to three sections ---

struct PictureLook {
    int wholePlaces = 0;
    int fewestWhole = 0;
    int fewestFraction = 0;
    int mostFraction = 0;
    bool isGrouped = false;
    bool isPercent = false;
};

// Calls `visit(sign, isText)` for each letter of a picture, with quotes and escapes taken off.
template <class Visit>
void VisitPicture(std::string_view picture, Visit visit) {
    char quote = '\0';
    for (std::size_t i = 0; i < picture.size(); ++i) {
        const char c = picture[i];
        if (quote != '\0') {
            if (c == quote) {
                quote = '\0';
            } else {
                visit(c, true);
            }
        } else if (c == '\'' || c == '"') {
            quote = c;
        } else if (c == '\\' && i + 1 < picture.size()) {
            visit(picture[++i], true);
        } else {
            visit(c, false);
        }
    }
}

bool IsPlace(char c) { return c == '0' || c == '#'; }

PictureLook Look(std::string_view picture) {
    PictureLook look;
    bool isInFraction = false;
    bool wasPlace = false;
    VisitPicture(picture, [&](char c, bool isText) {
        if (isText) {
            return;
        }
        if (c == '.') {
            isInFraction = true;
        } else if (c == '%') {
            look.isPercent = true;
        } else if (c == ',') {
            look.isGrouped |= wasPlace && !isInFraction;
        } else if (IsPlace(c) && isInFraction) {
            ++look.mostFraction;
            look.fewestFraction = c == '0' ? look.mostFraction : look.fewestFraction;
        } else if (IsPlace(c)) {
            ++look.wholePlaces;
            look.fewestWhole += c == '0' || look.fewestWhole > 0;
        }
        wasPlace = IsPlace(c);
    });
    return look;
}

// "positive;negative;zero", where the first one stands for those that are left out.
struct Sections {
    std::string_view positive;
    std::string_view negative;
    std::string_view zero;
};

Sections SplitSections(std::string_view picture) {
    std::array<std::string_view, 3> parts;
    for (std::string_view& part : parts) {
        char quote = '\0';
        std::size_t end = 0;
        for (; end < picture.size() && (quote != '\0' || picture[end] != ';'); ++end) {
            const char c = picture[end];
            if (quote == '\0' && (c == '\'' || c == '"')) {
                quote = c;
            } else if (c == quote) {
                quote = '\0';
            }
        }
        part = picture.substr(0, end);
        picture.remove_prefix(std::min(end + 1, picture.size()));
    }
    const auto orFirst = [&parts](std::string_view part) { return part.empty() ? parts[0] : part; };
    return {parts[0], orFirst(parts[1]), orFirst(parts[2])};
}

std::string PrintPicture(Decimal value, std::string_view picture) {
    const auto round = [](Decimal number, const PictureLook& look) {
        number.exponent += look.isPercent && !number.digits.empty() ? 2 : 0;
        number.RoundTo(look.mostFraction);
        return number;
    };
    const Sections sections = SplitSections(picture);
    std::string_view section = value.isNegative ? sections.negative : sections.positive;
    if (round(value, Look(section)).digits.empty()) {
        section = sections.zero;
    }
    const PictureLook look = Look(section);
    const Decimal shown = round(value, look);

    std::string text;
    if (shown.isNegative && !shown.digits.empty() && section.data() == sections.positive.data()) {
        text += '-';
    }
    // Each place before the point shows its own digit, so that other signs may stand between them ("0:00"); the first
    // one also shows all that lie before it.
    int place = look.wholePlaces;
    int nextDigit = std::max(shown.exponent, look.fewestWhole) - 1;
    bool isPointPassed = false;
    const auto showWhole = [&](int downTo) {
        for (; nextDigit >= downTo; --nextDigit) {
            text += shown.GetDigit(nextDigit);
            if (look.isGrouped && nextDigit > 0 && nextDigit % 3 == 0) {
                text += ',';
            }
        }
    };
    VisitPicture(section, [&](char c, bool isText) {
        if (isText || (!IsPlace(c) && c != '.' && c != ',')) {
            text += c;
        } else if (c == '.') {
            showWhole(0);
            const std::string fraction = shown.GetFraction(look.fewestFraction, look.mostFraction);
            text += isPointPassed || fraction.empty() ? "" : "." + fraction;
            isPointPassed = true;
        } else if (IsPlace(c) && !isPointPassed) {
            showWhole(--place);
        }
    });
    return text;
}

// "N2" -> 'N' and 2; nothing for pictures.
bool IsShortPattern(std::string_view pattern, char& kind, int& digits) {
    if (pattern.empty() || !std::isalpha(static_cast<unsigned char>(pattern.front())) || pattern.size() > 3) {
        return false;
    }
    kind = static_cast<char>(std::toupper(static_cast<unsigned char>(pattern.front())));
    const std::string_view rest = pattern.substr(1);
    digits = -1;
    return rest.empty() || (std::ranges::all_of(rest, [](unsigned char c) { return std::isdigit(c); }) &&
                            std::from_chars(rest.data(), rest.data() + rest.size(), digits).ec == std::errc());
}

template <class Number>
std::string PrintNumber(Number value, std::string_view pattern) {
    char kind = '\0';
    int digits = -1;
    if (!IsShortPattern(pattern, kind, digits)) {
        return PrintPicture(Decimal::From(value), pattern);
    }
    Decimal decimal = Decimal::From(value);
    switch (kind) {
    case 'N':
        return PrintFixed(std::move(decimal), digits < 0 ? 2 : digits, true);
    case 'F':
        return PrintFixed(std::move(decimal), digits < 0 ? 2 : digits, false);
    case 'P':
        decimal.exponent += decimal.digits.empty() ? 0 : 2;
        return PrintFixed(std::move(decimal), digits < 0 ? 2 : digits, true) + "%";
    case 'D':
        return (decimal.isNegative ? "-" : "") + decimal.GetWhole(std::max(digits, 1), false);
    default:
        return PrintPicture(std::move(decimal), pattern);
    }
}

std::string PrintHex(std::uint64_t value, std::string_view pattern) {
    char text[24];
    const auto end = std::to_chars(text, text + sizeof text, value, 16).ptr;
    std::string digits(text, end);
    char kind = '\0';
    int fewest = -1;
    IsShortPattern(pattern, kind, fewest);
    digits.insert(0, static_cast<std::size_t>(std::max(0, fewest - static_cast<int>(digits.size()))), '0');
    return pattern.front() == 'X' ? ToUpper(digits) : digits;
}

template <class Real>
std::string PrintReal(Real value, std::string_view pattern) {
    if (std::isnan(value)) {
        return "NaN";
    }
    if (std::isinf(value)) {
        return value < 0 ? "-Infinity" : "Infinity";
    }
    const bool isShortest = pattern.empty() || pattern == "R" || pattern == "r" || pattern == "G" || pattern == "g";
    return isShortest ? ShortestText(value) : PrintNumber(value, pattern);
}

template <class Real>
std::string PrintShortest(Real value) {
    if (!std::isfinite(value)) {
        return PrintReal(value, {});
    }
    const Decimal decimal = Decimal::From(value);
    constexpr int longestPlain = sizeof(Real) == 4 ? 9 : 15;
    if (decimal.exponent > longestPlain || decimal.exponent < -3) {
        std::string text = decimal.isNegative ? "-" : "";
        text += decimal.digits.substr(0, 1);
        if (decimal.digits.size() > 1) {
            text += "." + decimal.digits.substr(1);
        }
        const int exponent = decimal.exponent - 1;
        const std::string size = std::to_string(std::abs(exponent));
        return text + (exponent < 0 ? "E-" : "E+") + (size.size() < 2 ? "0" : "") + size;
    }
    const std::string fraction =
        decimal.GetFraction(0, std::max(0, static_cast<int>(decimal.digits.size()) - decimal.exponent));
    return (decimal.isNegative ? "-" : "") + decimal.GetWhole(1, false) + (fraction.empty() ? "" : "." + fraction);
}

} // namespace

std::string ShortestText(float value) { return PrintShortest(value); }
std::string ShortestText(double value) { return PrintShortest(value); }

std::string FormatNumber(float value, std::string_view pattern) { return PrintReal(value, pattern); }
std::string FormatNumber(double value, std::string_view pattern) { return PrintReal(value, pattern); }

std::string FormatNumber(std::int64_t value, std::string_view pattern) {
    if (pattern.empty() || pattern == "G" || pattern == "R") {
        return std::to_string(value);
    }
    return pattern.front() == 'X' || pattern.front() == 'x' ? PrintHex(static_cast<std::uint64_t>(value), pattern)
                                                            : PrintNumber(value, pattern);
}

} // namespace engine
