#include "game/ai_vehicles/brain/VehicleContext.h"

namespace ai_vehicles {

bool VehicleContext::FreePassReady() const { return false; }

bool VehicleContext::FreePassDesired() { return false; }

bool VehicleContext::DestinationAllowsFreePass() const { return false; }

bool VehicleContext::BeginFreePassAttempt() { return false; }

bool VehicleContext::TickFreePassAttempt() { return false; }

void VehicleContext::ManageFreeOvertake() {}

LaneSide VehicleContext::PickFreePassSide() { return LaneSide::Unknown; }

float VehicleContext::PassOffsetFor(LaneSide /*side*/) const { return 0; }

float VehicleContext::FreePassStartGap() const { return 0; }

bool VehicleContext::SqueezeWanted() const { return false; }

bool VehicleContext::PickSqueeze(LaneSide& /*side*/, float& /*shift*/) const { return false; }

bool VehicleContext::SqueezeClear(LaneSide /*side*/, float /*shift*/) const { return false; }

bool VehicleContext::GroundLevelWith(Vector3 /*probe*/, Vector3 /*reference*/) { return false; }

bool VehicleContext::HomeLaneAheadClear(LaneSide /*home*/, float /*offset*/) const { return false; }

} // namespace ai_vehicles
