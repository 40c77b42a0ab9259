#include "game/ai_vehicles/brain/VehicleContext.h"

namespace ai_vehicles {

bool VehicleContext::TryPlanLaneWalk(LaneSide /*side*/, std::vector<int>& /*walk*/, bool /*leavingClosedLane*/) {
    return false;
}

int VehicleContext::FindLaneAnchor(LaneSide /*side*/, bool& /*sawBlocked*/, bool /*leavingClosedLane*/,
                                   float /*pastAhead*/) const {
    return noWaypoint;
}

bool VehicleContext::TryWalkFrom(int /*anchor*/, std::vector<int>& /*walk*/, float /*mustReach*/) const {
    return false;
}

bool VehicleContext::OpenLaneUsable(LaneSide /*side*/) { return false; }

} // namespace ai_vehicles
