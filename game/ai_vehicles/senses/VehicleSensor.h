#pragma once
// VehicleSensor: the eyes of whoever drives a vehicle. He says where he steers and wants to go;
// VehiclePerceptionManager looks there a few times a second, and what it finds is in GetPerception():
//
//   if (sensor->GetPerception().NearestAhead().Distance < 5) ...
//
// It measures the vehicle by the colliders of its body.

#include "game/ai_vehicles/senses/VehicleSensorProfile.h"

#include "engine/scene/SceneObject.h"

#include <cmath>
#include <limits>

namespace ai_vehicles {

class VehicleSensor : public engine::Component {
    COMPONENT(VehicleSensor, Component)

public:
    static constexpr bool isOnePerObject = true;
    using RequiredComponents = engine::ComponentList<engine::Body>;
    static constexpr float LaneTurnRateDegPerSec = 120.0f;

    VehicleSensorProfile profile;
    FIELDS(profile)

    const VehiclePerception& GetPerception() const { return _perception; }
    const VehicleSensorProfile& GetProfile() const { return profile; }
    SensorId GetSensorId() const { return SensorId{GetInstanceId()}; }
    engine::Ref<engine::Body> GetBody() const { return _rb; }

    // Degrees to the right; gears below 0 are backwards. `minForwardLength` is how far he has to see at least, and
    // `aimAngle` where he wants to go: not a number for where he steers. `aimLeads` while he moves sideways. The lane's
    // direction may be zero.
    void SetDriveState(float steerAngle, int gear, float minForwardLength, float aimAngle, bool aimLeads,
                       engine::Vector3 laneForward, bool rearScanWanted);
    // What he tows isn't in his way.
    void SetTrailerBody(engine::Ref<engine::Body> trailer) { _trailer = trailer; }
    engine::Ref<engine::Body> GetTrailerBody() const { return _trailer; }

    const engine::Bounds& GetBounds() const { return _bounds; } // of the vehicle's colliders, in its own space
    // On the surface of the vehicle.
    engine::Vector3 GetFrontOrigin() const { return GetPlace(0, _bounds.GetMax().z); }
    engine::Vector3 GetRearOrigin() const { return GetPlace(0, _bounds.GetMin().z); }
    engine::Vector3 GetLeftOrigin() const { return GetPlace(_bounds.GetMin().x, _bounds.center.z); }
    engine::Vector3 GetRightOrigin() const { return GetPlace(_bounds.GetMax().x, _bounds.center.z); }
    float GetForwardHalfWidth() const { return _bounds.extents.x + profile.bodyWidthMargin; }
    float GetRearHalfWidth() const { return GetForwardHalfWidth(); }
    float GetSideHalfLength() const { return _bounds.extents.z + profile.sideEndOverhang; }

private:
    friend class SenseTick;
    friend class VehiclePerceptionManager;

    struct DriveState {
        float SteerAngleDeg = 0.0f;
        int Gear = 1;
        float MinForwardLength = 0.0f;
        float AimAngleDeg = 0.0f;
        bool AimLeadActive = false;
        engine::Vector3 LaneForward; // turns softly after the lane
        bool RearScanWanted = true;
    };

    void WhenCreated();
    void WhenEnabled();
    void WhenDisabled();

    engine::Vector3 GetPlace(float x, float z) const {
        return GetObject().TransformPoint({x, profile.originHeight, z});
    }
    void FollowLane(engine::Vector3 laneForward);

    engine::Ref<engine::Body> _rb;
    engine::Ref<engine::Body> _trailer;
    engine::Bounds _bounds;
    DriveState _drive;
    double _laneLastTime = -1.0; // when the lane's direction was last told; below 0 for never
    VehiclePerception _perception;
};

} // namespace ai_vehicles
