#pragma once
// Haptics: short vibrations in the player's hand, unless his settings say no.

#include <cstdint>

namespace services {

class Haptics {
public:
    static void LightTap(std::int64_t milliseconds, int amplitude); // 1..255
};

} // namespace services
