#include "game/ai_vehicles/brain/VehicleContext.h"

namespace ai_vehicles {

NodeStatus VehicleContext::ObeyTrafficControl() { return NodeStatus::Success; }

NodeStatus VehicleContext::GiveWay() { return NodeStatus::Success; }

NodeStatus VehicleContext::IntersectionSpace() { return NodeStatus::Success; }

void VehicleContext::ReportSignalDemand(traffic::TrafficRuleSystem& /*rules*/) {}

void VehicleContext::JoinContest(traffic::UncontrolledIntersection& /*junction*/) {}

void VehicleContext::LeaveContest() {}

void VehicleContext::ResolveJunctionMovement(const traffic::UncontrolledIntersection& /*junction*/,
                                             int /*entryWaypoint*/, int /*entryIndex*/) {}

void VehicleContext::RebuildClaim() {}

bool VehicleContext::ConfirmClaim(const foundation::Request& /*request*/) const { return false; }

bool VehicleContext::HeldAtStopLine(Vector3 /*stopPosition*/, float /*gap*/) const { return false; }

bool VehicleContext::InOpposingHalf() const { return false; }

void VehicleContext::LeaveBox() {}

bool VehicleContext::IsStopHeld(int /*waypoint*/) const { return false; }

} // namespace ai_vehicles
