#pragma once
// MinMax: the two ends of a range.

#include "engine/core/Fields.h"

namespace foundation {

template <class T>
struct MinMax {
    T minValue{};
    T maxValue{};

    RECORD(MinMax, minValue, maxValue)
};

} // namespace foundation
