#include "game/ai_vehicles/brain/VehicleContext.h"

namespace ai_vehicles {

void VehicleContext::TickEasedLateralOffset() {}

void VehicleContext::ApplyLateralOffset(LaneSide /*side*/, float /*offset*/) {}

float VehicleContext::KeepSideGoal() { return 0; }

float VehicleContext::ComputeKeepSideGoal() const { return 0; }

float VehicleContext::BendClamped(float /*goal*/) const { return 0; }

bool VehicleContext::TryGetTravelHalfWidths(int /*index*/, float& /*left*/, float& /*right*/) const { return false; }

bool VehicleContext::HasBackEdge(int /*from*/, int /*to*/) const { return false; }

bool VehicleContext::HasLaneLinkAhead(LaneSide /*side*/, bool /*committable*/) const { return false; }

bool VehicleContext::ShortPassAim(LaneSide /*side*/, float& /*aimRange*/) { return false; }

bool VehicleContext::RoutePointAhead(float /*distance*/, Vector3& /*point*/, Vector3& /*direction*/) const {
    return false;
}

bool VehicleContext::SideBlocked(LaneSide /*side*/) const { return false; }

float VehicleContext::SideRoom(LaneSide /*side*/) const { return 0; }

} // namespace ai_vehicles
