#pragma once
// DrivingStyle: the part of a driver's settings that makes his style, to be taken down, changed for a while and
// restored.

#include "game/ai_vehicles/brain/DriverSettings.h"

namespace ai_vehicles {

struct DrivingStyle {
    float CruiseSpeedKMH = 0.0f;
    float DesiredSpeedRatio = 1.0f;
    bool ObeySpeedLimits = true;
    float SpeedLimitScale = 1.0f;
    float StopGap = 3.5f;
    float EmergencyBrakeDistance = 2.0f;
    float OvertakeSpeedRatio = 0.6f;
    float LaneChangeCooldown = 2.5f;
    float MinRearTTC = 3.0f;
    bool AllowFreeOvertake = true;
    bool AllowFreePassWithDestination = false;
    float PassTargetSpeedRatio = 1.05f;
    float JamResolveTime = 4.0f;
    float HornBlockedTime = 3.0f;
    float PassRetryDelay = 5.0f;

    static DrivingStyle From(const DriverSettings& driver);
    void ApplyTo(DriverSettings& driver) const;
};

} // namespace ai_vehicles
