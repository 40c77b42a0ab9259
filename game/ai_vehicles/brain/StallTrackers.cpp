#include "game/ai_vehicles/brain/VehicleContext.h"

namespace ai_vehicles {

void VehicleContext::TickStillBlocked() {}

void VehicleContext::TickSlowLead() {}

void VehicleContext::TickWedge() {}

void VehicleContext::TickGraphPassStall() {}

float VehicleContext::HeldFollowRange() const { return 0; }

bool VehicleContext::MovingOpposite(const PerceptionHit& /*lead*/) const { return false; }

bool VehicleContext::AtRestBehindStoppedLead() const { return false; }

bool VehicleContext::PinnedBehindStoppedLead() const { return false; }

bool VehicleContext::LeadWedgedForPass() { return false; }

bool VehicleContext::RearIsClear() const { return false; }

bool VehicleContext::GraphPassProgressing() const { return false; }

bool VehicleContext::BodyNotYetPassed(const Ref<Body>& /*lead*/, float /*halfLength*/) const { return false; }

} // namespace ai_vehicles
