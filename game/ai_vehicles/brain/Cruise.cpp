#include "game/ai_vehicles/brain/VehicleContext.h"

namespace ai_vehicles {

NodeStatus VehicleContext::Cruise() { return NodeStatus::Success; }

float VehicleContext::SpeedLimitAheadCap(float /*cruise*/) { return 0; }

void VehicleContext::AvoidUnbrakeableBranch() {}

int VehicleContext::AlternativeEdge(int /*index*/, int& /*bestKmh*/) const { return noWaypoint; }

void VehicleContext::RepickBranch(int /*index*/) {}

bool VehicleContext::RoadAheadClear() const { return false; }

bool VehicleContext::ComputePassBlockedByControl() { return false; }

} // namespace ai_vehicles
