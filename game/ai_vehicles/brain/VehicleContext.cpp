#include "game/ai_vehicles/brain/VehicleContext.h"

#include "game/ai_vehicles/brain/VehicleManeuverSlot.h"

namespace ai_vehicles {

VehicleContext::VehicleContext() = default;
VehicleContext::~VehicleContext() = default;

void VehicleContext::SetController(Ref<PhysicsVehicleController> /*controller*/) {}

void VehicleContext::SetSensor(Ref<VehicleSensor> /*sensor*/) {}

void VehicleContext::BeginTickPose() {}

Vector3 VehicleContext::GetPosition() const { return {}; }

Vector3 VehicleContext::GetBodyForward() const { return {}; }

Vector3 VehicleContext::GetBodyRight() const { return {}; }

Quaternion VehicleContext::GetBodyRotation() const { return {}; }

VehicleId VehicleContext::GetVehicleId() const { return {}; }

Vector3 VehicleContext::GetLaneForward() const { return {}; }

NodeStatus VehicleContext::Perceive() { return NodeStatus::Success; }

bool VehicleContext::EnsureQuery() { return false; }

Vector3 VehicleContext::WaypointPos(int /*index*/) const { return {}; }

float VehicleContext::AheadOf(int /*waypoint*/) const { return 0; }

Vector3 VehicleContext::WaypointForward(int /*waypoint*/, Vector3 /*fallback*/) const { return {}; }

bool VehicleContext::NodeDisabled(int /*waypoint*/) const { return false; }

bool VehicleContext::NodeClosed(int /*waypoint*/) const { return false; }

bool VehicleContext::FacesAgainstBody(int /*waypoint*/) const { return false; }

float VehicleContext::BodyHalfWidth() const { return 0; }

float VehicleContext::BodyHalfLength() const { return 0; }

float VehicleContext::OwnLength() const { return 0; }

float VehicleContext::AxleAheadOfCentre() const { return 0; }

float VehicleContext::BrakingDeceleration() const { return 0; }

float VehicleContext::CurrentSpeed() { return 0; }

int VehicleContext::BodyInstanceId() { return noWaypoint; }

bool VehicleContext::BodyMoving(const Ref<Body>& /*body*/) { return false; }

bool VehicleContext::PartOf(const Ref<Body>& /*body*/, const Ref<Body>& /*vehicle*/) { return false; }

float VehicleContext::HalfExtentAlong(const Ref<Body>& /*body*/, Vector3 /*direction*/, float /*fallback*/) {
    return 0;
}

} // namespace ai_vehicles
