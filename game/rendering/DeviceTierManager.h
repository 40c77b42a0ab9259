#pragma once
// DeviceTierManager: how capable the machine is. Only stands in for that: every machine counts as a middling one.

#include "engine/core/Enum.h"

#include <string>

namespace rendering {

GAME_ENUM(DeviceCategory, int, VeryLow, Low, Mid, High, Ultra, Flagship)

class DeviceTierManager {
public:
    static DeviceCategory GetRecommendedCategory() { return DeviceCategory::Mid; }
    // Frames a second.
    static int TargetFpsFor(DeviceCategory /*category*/) { return 30; }
    // The machine in one line.
    static std::string Describe();

    static void AnnounceStandIn();
};

} // namespace rendering
