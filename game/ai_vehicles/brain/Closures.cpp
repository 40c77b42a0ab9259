#include "game/ai_vehicles/brain/VehicleContext.h"

namespace ai_vehicles {

NodeStatus VehicleContext::ClosurePass() { return NodeStatus::Success; }

NodeStatus VehicleContext::ClosureSpeed() { return NodeStatus::Success; }

bool VehicleContext::RouteEndBlocked() const { return false; }

void VehicleContext::ResetClosurePass() {}

void VehicleContext::StartClosureLeg() {}

void VehicleContext::TickClosureLeg() {}

void VehicleContext::EndClosureLeg() {}

void VehicleContext::FailClosure(const std::string& /*why*/) {}

int VehicleContext::FindClosureGoal() { return noWaypoint; }

int VehicleContext::WalkPastClosure(int /*from*/, int /*back*/, bool /*pastClosure*/) const { return noWaypoint; }

bool VehicleContext::WalkEndsBlocked(const std::vector<int>& /*route*/) const { return false; }

bool VehicleContext::DeadEndStub() const { return false; }

bool VehicleContext::RowClosed(int /*waypoint*/) const { return false; }

int VehicleContext::ClosureAt(int /*waypoint*/) const { return 0; }

void VehicleContext::DistanceToClosure(float& /*own*/, float& /*beside*/) const {}

float VehicleContext::ApproachCap(float /*kmh*/, float /*distance*/) const { return 0; }

void VehicleContext::HoldForMandatoryHop() {}

void VehicleContext::PostMergeRequest(int /*landing*/) {}

void VehicleContext::WithdrawMergeRequest() {}

void VehicleContext::YieldToMerger() {}

bool VehicleContext::InLaneOf(int /*landing*/) const { return false; }

} // namespace ai_vehicles
