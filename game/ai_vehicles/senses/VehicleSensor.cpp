/*
 * Holds what a driver tells about his steering, gear, aim and lane, and ties the vehicle to the
 * manager while it is enabled. SetDriveState stores the values that the next look will read, and
 * FollowLane smooths the lane's direction over time. The profile's functions sort layers into
 * classes and turn speed into viewing distance.
 */
#include "game/ai_vehicles/senses/VehicleSensor.h"

#include "engine/core/Time.h"
#include "game/ai_vehicles/physics/BodyMeasure.h"
#include "game/ai_vehicles/senses/VehiclePerceptionManager.h"

#include <algorithm>

namespace ai_vehicles {

using engine::Vector3;

COMPONENT_CODE(VehicleSensor)

ObstacleClass VehicleSensorProfile::Classify(int layer) const {
    const auto isIn = [layer](engine::LayerMask mask) { return (mask >> layer & 1) != 0; };
    // The order decides when a layer is in more than one mask: the first match wins.
    return isIn(pedestrianMask) ? ObstacleClass::Pedestrian
           : isIn(playerMask)   ? ObstacleClass::Player
           : isIn(vehicleMask)  ? ObstacleClass::Vehicle
           : isIn(obstacleMask) ? ObstacleClass::Static
                                : ObstacleClass::None;
}

float VehicleSensorProfile::GetForwardLengthFor(float speed) const {
    // At 10 m/s of 25 the share is 0.4, which gives 12 + 0.4 * 18 = 19.2 m by default.
    const float share = forwardMaxAtSpeed > 0.01f ? engine::Clamp01(speed / forwardMaxAtSpeed) : 0.0f;
    return engine::Lerp(forwardMinLength, forwardMaxLength, share);
}

void VehicleSensor::WhenCreated() { _rb = GetComponent<engine::Body>(); }

void VehicleSensor::WhenEnabled() {
    // Measured before registering, as the origins and widths of the sweeps come from these bounds.
    _bounds = MeasureBody(*_rb);
    VehiclePerceptionManager::GetInstance()->Register(*this);
}

void VehicleSensor::WhenDisabled() {
    // Asks only for an existing manager, so that switching off doesn't create one.
    if (const auto manager = VehiclePerceptionManager::TryGetInstance()) {
        manager->Unregister(GetSensorId());
    }
    _perception = {};
    _trailer = nullptr;
    _drive = {};
    _laneLastTime = -1;
}

void VehicleSensor::SetDriveState(float steerAngle, int gear, float minForwardLength, float aimAngle, bool aimLeads,
                                  Vector3 laneForward, bool rearScanWanted) {
    _drive.SteerAngleDeg = steerAngle;
    _drive.Gear = gear;
    _drive.MinForwardLength = minForwardLength;
    // An aim equal to the steering leaves no lead.
    _drive.AimAngleDeg = std::isnan(aimAngle) ? steerAngle : aimAngle;
    _drive.AimLeadActive = aimLeads;
    _drive.RearScanWanted = rearScanWanted;
    FollowLane(laneForward);
}

void VehicleSensor::FollowLane(Vector3 laneForward) {
    const double now = engine::Time::GetNow();
    if (laneForward.SquareLength() <= 0.01f) {
        _drive.LaneForward = Vector3::Zero();
        _laneLastTime = -1;
        return;
    }
    // The first direction, or one after the clock went back, is taken over at once.
    const bool isFirst = _laneLastTime < 0 || now < _laneLastTime;
    // At 120 degrees a second this allows 30 degrees at most for one call, however long the pause
    // was.
    const auto passed = static_cast<float>(std::min(now - _laneLastTime, 0.25));
    _laneLastTime = now;
    const Vector3 wanted = laneForward.Normalized();
    if (isFirst) {
        _drive.LaneForward = wanted;
        return;
    }
    const float angle = Angle(_drive.LaneForward, wanted), most = passed * LaneTurnRateDegPerSec;
    const engine::Quaternion turn = engine::Quaternion::FromToRotation(_drive.LaneForward, wanted);
    // After 0.1 s it may turn 12 degrees; if the lane is 30 away, it goes 0.4 of the way. The test
    // also keeps an angle of 0 out of the division.
    _drive.LaneForward =
        angle <= most ? wanted : Slerp(engine::Quaternion::Identity(), turn, most / angle) * _drive.LaneForward;
}

} // namespace ai_vehicles
