#include "game/ai_vehicles/brain/VehicleContext.h"

namespace ai_vehicles {

bool VehicleContext::PlanTo(int /*destination*/, bool /*allowLaneChanges*/, int /*startOverride*/) { return false; }

void VehicleContext::PlaceHopsClear() {}

bool VehicleContext::TryShiftHop(int /*index*/, LaneSide /*side*/, bool /*settle*/) { return false; }

bool VehicleContext::TryShiftHopEarlier(int /*index*/, LaneSide /*side*/, int /*by*/, bool /*settle*/) { return false; }

bool VehicleContext::TryShiftHopLater(int /*index*/, LaneSide /*side*/, int /*by*/, bool /*settle*/) { return false; }

bool VehicleContext::LaneChain(int /*from*/, int /*to*/, int /*count*/, std::vector<int>& /*chain*/) const {
    return false;
}

bool VehicleContext::StraightChain(int /*from*/, int /*count*/, std::vector<int>& /*chain*/) const { return false; }

int VehicleContext::StraightestSuccessor(int /*waypoint*/, int /*back*/, Vector3 /*direction*/) const {
    return noWaypoint;
}

int VehicleContext::OpenSuccessorToward(int /*waypoint*/, int /*target*/) const { return noWaypoint; }

bool VehicleContext::IsTravelEdge(int /*from*/, int /*to*/) const { return false; }

bool VehicleContext::LaneStepAhead() const { return false; }

} // namespace ai_vehicles
