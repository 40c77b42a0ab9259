#include "game/ai_vehicles/brain/VehicleContext.h"

namespace ai_vehicles {

VehicleContext::BlockerClass VehicleContext::ClassifyBlocker() const { return {}; }

NodeStatus VehicleContext::RecoveryWatchdog() { return NodeStatus::Success; }

bool VehicleContext::RecoveryBusy() const { return false; }

bool VehicleContext::TickRecoveryLadder() { return false; }

void VehicleContext::AbandonRecoveryLadder() {}

void VehicleContext::StartReverse(RecoveryState& /*recovery*/, float /*durationScale*/) {}

void VehicleContext::RequestReverse() {}

bool VehicleContext::BackUpPermittedHere() const { return false; }

bool VehicleContext::PassViableAfterBackup() { return false; }

void VehicleContext::BeginBackUpBurst() {}

bool VehicleContext::UnreachableForward(Vector3 /*point*/) const { return false; }

} // namespace ai_vehicles
