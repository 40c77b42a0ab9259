#include "game/ai_vehicles/brain/VehicleContext.h"

namespace ai_vehicles {

bool VehicleContext::LaneChangeAllowedHere() const { return false; }

bool VehicleContext::RearApproachSafe(LaneSide /*side*/, float /*offset*/, bool /*predict*/) const { return false; }

bool VehicleContext::LaneClearBehind(LaneSide /*side*/, float /*distance*/, float /*offset*/,
                                     const Ref<Body>& /*ignored*/) const {
    return false;
}

float VehicleContext::PullOutClearance() const { return 0; }

NodeStatus VehicleContext::LaneStepDue() { return NodeStatus::Failure; }

NodeStatus VehicleContext::CommitLaneStep() { return NodeStatus::Success; }

void VehicleContext::DisarmLaneStep() {}

NodeStatus VehicleContext::GiveWayForPlayer() { return NodeStatus::Success; }

bool VehicleContext::HornSideSafe(LaneSide /*side*/) const { return false; }

} // namespace ai_vehicles
