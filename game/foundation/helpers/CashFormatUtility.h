#pragma once
// CashFormatUtility: how money is written everywhere: 12,34,567.

#include <string>

namespace foundation {

class CashFormatUtility {
public:
    // To whole numbers, halves away from zero.
    static std::string ToCashFormat(double value);
};

} // namespace foundation
