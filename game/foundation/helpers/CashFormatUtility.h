#pragma once
// CashFormatUtility: how money is written everywhere: 12,34,567.
// CashFormatUtility: how every amount of money is written: 12,34,567.

#include "engine/core/Format.h"

#include <cmath>
#include <concepts>
#include <string>

namespace foundation {

class CashFormatUtility {
public:
    // To whole numbers, halves away from zero.
    static std::string ToCashFormat(double value) { return engine::FormatIndian(std::llround(value)); }
    static std::string ToCashFormat(std::integral auto value) { return engine::FormatIndian(value); }
    // Halves go away from zero.
    static std::string ToCashFormat(float value) { return engine::FormatIndian(std::llround(value)); }
};

} // namespace foundation
