#include "game/ai_vehicles/brain/VehicleContext.h"

namespace ai_vehicles {

bool VehicleContext::PassSideSafe(LaneSide /*side*/, float /*offset*/) const { return false; }

bool VehicleContext::PassLaneGains(LaneSide /*side*/) const { return false; }

bool VehicleContext::AdjacentLaneLead(LaneSide /*side*/, float /*range*/, float& /*distance*/, float& /*speed*/) const {
    return false;
}

bool VehicleContext::FreePassSideUsable(LaneSide /*side*/) { return false; }

bool VehicleContext::LaneConnectionAhead(LaneSide /*side*/) const { return false; }

bool VehicleContext::FreePassCorridorOk(LaneSide /*side*/) { return false; }

bool VehicleContext::OwnRouteNear(Vector3 /*point*/) const { return false; }

bool VehicleContext::AdjacentLeadFollowable(LaneSide /*side*/, float& /*entrySpeed*/) const { return false; }

float VehicleContext::BrakeGap(float /*closingSpeed*/, float /*deceleration*/) const { return 0; }

bool VehicleContext::PredictedLaneEntryClear(LaneSide /*side*/, float /*offset*/) const { return false; }

bool VehicleContext::SidestepStripProven(LaneSide /*side*/) const { return false; }

bool VehicleContext::SidestepDesired() { return false; }

bool VehicleContext::BeginSidestepAttempt() { return false; }

void VehicleContext::CancelFreePassAttempt() {}

} // namespace ai_vehicles
