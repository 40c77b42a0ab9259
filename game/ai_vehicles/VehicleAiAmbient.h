#pragma once

namespace ai_vehicles {

// What all AI drivers know of the day. Set by whoever lets night fall.
struct VehicleAiAmbient {
    static inline bool NightMode = false;
};

} // namespace ai_vehicles
