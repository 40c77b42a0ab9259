#include "game/ai_vehicles/brain/VehicleContext.h"

namespace ai_vehicles {

bool VehicleContext::LaneChangeReady() const { return false; }

bool VehicleContext::LaneChangeDesired() { return false; }

bool VehicleContext::BeginLaneChangeAttempt() { return false; }

VehicleContext::LaneChangeCommit VehicleContext::TickLaneChangeAttempt() { return LaneChangeCommit::Done; }

void VehicleContext::CancelLaneChangeAttempt() {}

bool VehicleContext::TryLaneChange(LaneSide /*side*/, bool /*leavingClosedLane*/) { return false; }

LaneSide VehicleContext::PickPassSide() { return LaneSide::Unknown; }

LaneSide VehicleContext::PickOpenLaneSide() { return LaneSide::Unknown; }

void VehicleContext::RefusalCooldown() {}

bool VehicleContext::LaneClosedAhead(LaneSide /*side*/) { return false; }

bool VehicleContext::KerbLaneBlockedAhead(LaneSide /*kerb*/) const { return false; }

bool VehicleContext::LeadWorthPassing(const PerceptionHit& /*lead*/) const { return false; }

float VehicleContext::PassTriggerDistance() const { return 0; }

float VehicleContext::GraphPassTriggerDistance() const { return 0; }

bool VehicleContext::GraphLeadSlowEnoughToPass() const { return false; }

bool VehicleContext::PassAbandoned() const { return false; }

bool VehicleContext::ControlInPassWindow(const PerceptionHit& /*lead*/) const { return false; }

bool VehicleContext::LeadInQueue(const PerceptionHit& /*lead*/) { return false; }

bool VehicleContext::LeadInControlQueue(const PerceptionHit& /*lead*/) { return false; }

bool VehicleContext::GraphQueuedForControl() const { return false; }

float VehicleContext::RearToCentre(const PerceptionHit& /*lead*/) const { return 0; }

} // namespace ai_vehicles
