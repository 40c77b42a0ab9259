#include "game/ai_vehicles/brain/VehicleContext.h"

namespace ai_vehicles {

NodeStatus VehicleContext::NeedsRoute() { return NodeStatus::Success; }

NodeStatus VehicleContext::AcquireRoute() { return NodeStatus::Success; }

NodeStatus VehicleContext::ReachedTarget() { return NodeStatus::Success; }

NodeStatus VehicleContext::AdvanceOrLoop() { return NodeStatus::Success; }

bool VehicleContext::GraphChanged() { return false; }

int VehicleContext::StartWaypointAheadOf(int /*start*/) const { return noWaypoint; }

int VehicleContext::FirstIndexAhead() const { return noWaypoint; }

int VehicleContext::ClosureSafeStart() const { return noWaypoint; }

int VehicleContext::OpenStartFrom(int /*waypoint*/) const { return noWaypoint; }

int VehicleContext::OpenLaneBeside(int /*waypoint*/) const { return noWaypoint; }

void VehicleContext::ExtendRoute() {}

void VehicleContext::ClearDestination() {}

bool VehicleContext::RefreshRouteTarget() { return false; }

bool VehicleContext::TargetIsBehind() const { return false; }

void VehicleContext::SupersedeManoeuvresForNewRoute() {}

void VehicleContext::ReplanAfterMissedLaneStep() {}

bool VehicleContext::TryReplanPastMissedHop(int /*destination*/) { return false; }

void VehicleContext::RaiseWaypointReached(int /*waypoint*/) {}

void VehicleContext::RaiseAgendaEvent(const AgendaEvent& /*event*/) {}

bool VehicleContext::IsStopHeld(int /*waypoint*/) const { return false; }

bool VehicleContext::WantsDespawn() const { return false; }

NodeStatus VehicleContext::FailAcquire() { return NodeStatus::Success; }

} // namespace ai_vehicles
