#pragma once
// VehicleCommandArbiter: makes one command of the many wishes of a driver.
//
//   arbiter.Begin();
//   arbiter.Submit(DrivingIntent::StopAt(IntentPriority::TrafficControl, stopLine, 1.0f, "red light"));
//   arbiter.Submit(DrivingIntent::CruiseTo(next, afterNext, 14.0f));
//   if (arbiter.Resolve(position, command)) ...
//
// The lowest speed and the nearest stop win, whoever asks for them. Priority decides only where to steer, and the gear.

#include "engine/core/Enum.h"
#include "game/vehicle/driving/DriveCommand.h"

#include <vector>

namespace vehicle {

GAME_ENUM(IntentPriority, int, Cruise = 10, Follow = 20, LaneChange = 30, TrafficControl = 40, PedestrianYield = 50,
          Recovery = 60, EmergencyBrake = 100)

// One wish. What its flags leave out isn't wished for.
struct DrivingIntent {
    IntentPriority Priority{};
    bool HasTarget = false;
    engine::Vector3 Target = {};
    engine::Vector3 NextTarget = {};
    bool HasSpeedCap = false;
    float MaxSpeed = 0.0f; // m/s
    bool HasStop = false;
    engine::Vector3 StopPosition = {};
    float StopGap = 0.0f; // metres to keep short of it
    bool HasGear = false;
    int Gear = 0; // 1 forward, -1 reverse
    bool HasSteerOverride = false;
    float SteerPercent = 0.0f; // of the full steering angle

    const char* reason = ""; // for those who watch the traffic

    static DrivingIntent CruiseTo(engine::Vector3 target, engine::Vector3 next, float maxSpeed);
    static DrivingIntent SpeedCap(IntentPriority priority, float maxSpeed, const char* reason = "");
    static DrivingIntent StopAt(IntentPriority priority, engine::Vector3 position, float gap, const char* reason = "");
    static DrivingIntent GearOverride(IntentPriority priority, int gear);
    static DrivingIntent Steer(IntentPriority priority, float steerPercent);
};

class VehicleCommandArbiter {
public:
    VehicleCommandArbiter() { _intents.reserve(8); }

    // Traffic control has asked for a stop since `Begin`.
    bool HasControlStop = false;

    void Begin();
    void Submit(const DrivingIntent& intent);
    // The first stop of this priority since `Begin`; null for none.
    const DrivingIntent* FindStop(IntentPriority priority) const;

    // False, with an empty command, when nobody wishes to go anywhere. The wishes stay until the next `Begin`.
    bool Resolve(engine::Vector3 vehiclePosition, DriveCommand& command);

    // The reasons for the speed and the stop of the last command; empty for none.
    const char* GetSpeedReason() const { return _speedReason; }
    const char* GetStopReason() const { return _stopReason; }

private:
    std::vector<DrivingIntent> _intents;
    const char* _speedReason = "";
    const char* _stopReason = "";
};

} // namespace vehicle
