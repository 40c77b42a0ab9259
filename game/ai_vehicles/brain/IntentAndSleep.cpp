#include "game/ai_vehicles/brain/VehicleContext.h"

namespace ai_vehicles {

void VehicleContext::PublishIntent() {}

std::uint8_t VehicleContext::CountQueueBehind() const { return 0; }

bool VehicleContext::InQueue(const PerceptionHit& /*lead*/) const { return false; }

bool VehicleContext::CanSleep() { return false; }

bool VehicleContext::WakeSignal() const { return false; }

NodeStatus VehicleContext::TurnSignal() { return NodeStatus::Success; }

float VehicleContext::IntentAngleDeg() const { return 0; }

bool VehicleContext::NeedsRearAwareness() const { return false; }

void VehicleContext::ResetState() {}

void VehicleContext::OnHostDisabled() {}

} // namespace ai_vehicles
