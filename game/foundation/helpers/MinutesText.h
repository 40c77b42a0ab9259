#pragma once
// ToMinutesText: how long something takes, to the minute: "42m", "1h 05m". All times are written like that, without a
// blank; all other units have one, as in "42 L".

#include "engine/core/Format.h"

#include <cstdint>

namespace foundation {

inline std::string ToMinutesText(std::int64_t minutes) {
    return minutes < 60 ? engine::Format("{0}m", minutes) : engine::Format("{0}h {1:00}m", minutes / 60, minutes % 60);
}

} // namespace foundation
