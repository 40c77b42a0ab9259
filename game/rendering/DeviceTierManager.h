#pragma once
// DeviceTierManager: how capable the machine is. Only stands in for that: every machine counts as a middling one.

#include "game/foundation/settings/SettingsSaveData.h"

#include <string>

namespace rendering {

using foundation::DeviceCategory;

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
