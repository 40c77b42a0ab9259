#include "game/ai_vehicles/brain/VehicleContext.h"

namespace ai_vehicles {

NodeStatus VehicleContext::Maneuvers() { return NodeStatus::Success; }

NodeStatus VehicleContext::Headlights() { return NodeStatus::Success; }

NodeStatus VehicleContext::HornControl() { return NodeStatus::Success; }

NodeStatus VehicleContext::Apply() { return NodeStatus::Success; }

Vector3 VehicleContext::SideNudge() const { return {}; }

bool VehicleContext::GateHorn(bool /*isWanted*/) { return false; }

} // namespace ai_vehicles
