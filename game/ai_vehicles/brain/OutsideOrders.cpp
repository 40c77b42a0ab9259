#include "game/ai_vehicles/brain/VehicleContext.h"

namespace ai_vehicles {

bool VehicleContext::SeedRoute(int /*startWaypoint*/) { return false; }

bool VehicleContext::SetRoute(const std::vector<int>& /*waypoints*/) { return false; }

bool VehicleContext::SetDestination(int /*waypoint*/, bool /*allowLaneChanges*/) { return false; }

bool VehicleContext::RemainingRouteContains(int /*waypoint*/) const { return false; }

int VehicleContext::GetCurrentWaypoint() const { return noWaypoint; }

bool VehicleContext::StopAndHold(const StopRequest& /*request*/) { return false; }

void VehicleContext::ReleaseHold() {}

bool VehicleContext::ReverseExit(const ReverseRequest& /*request*/) { return false; }

void VehicleContext::CancelAgendaManoeuvres() {}

void VehicleContext::ClearHold(AgendaState& /*agenda*/) {}

void VehicleContext::ClearReverse(AgendaState& /*agenda*/) {}

NodeStatus VehicleContext::AgendaConstraints() { return NodeStatus::Success; }

void VehicleContext::TickAgendaHold(AgendaState& /*agenda*/) {}

void VehicleContext::TickAgendaReverse(AgendaState& /*agenda*/) {}

} // namespace ai_vehicles
