#include "game/foundation/helpers/CashFormatUtility.h"

#include <cmath>

namespace foundation {

// The last three digits, and then pairs of two.
std::string CashFormatUtility::ToCashFormat(double value) {
    std::string text = std::to_string(std::llround(std::abs(value)));
    const bool isNegative = value < 0 && text != "0";
    for (std::ptrdiff_t place = std::ssize(text) - 3; place > 0; place -= 2) {
        text.insert(static_cast<std::size_t>(place), 1, ',');
    }
    return isNegative ? "-" + text : text;
}

} // namespace foundation
