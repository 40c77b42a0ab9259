#include "game/ai_vehicles/brain/VehicleContext.h"

namespace ai_vehicles {

bool VehicleContext::OncomingClear(LaneSide /*side*/, float /*offset*/) const { return false; }

float VehicleContext::EstimatePassTime() const { return 0; }

float VehicleContext::OncomingAssumedSpeed() const { return 0; }

bool VehicleContext::NeighbourNear(Vector3 /*center*/, float /*radius*/) const { return false; }

float VehicleContext::MinTurnRadius() const { return 0; }

bool VehicleContext::CanSteerClear(float /*forwardRoom*/, float /*lateralGap*/, float /*leadHalfWidth*/,
                                   float /*turned*/) const {
    return false;
}

float VehicleContext::ForwardRoomToClear(float /*lateralGap*/, float /*leadHalfWidth*/, float /*turned*/) const {
    return 0;
}

float VehicleContext::PassCreepSpeed(float /*centreGap*/, float /*leadHalfWidth*/) const { return 0; }

void VehicleContext::PassCreep(const PerceptionHit& /*lead*/, float /*lateralGap*/, float /*leadHalfWidth*/,
                               float /*side*/) {}

bool VehicleContext::GraphPassCanStart(float /*spareRoom*/) const { return false; }

float VehicleContext::GraphPassLateralGap() const { return 0; }

float VehicleContext::LateralGapTo(const Ref<Body>& /*body*/, Vector3 /*fallback*/) const { return 0; }

float VehicleContext::GraphPassClearNeed() const { return 0; }

float VehicleContext::LeadHalfWidth() const { return 0; }

bool VehicleContext::PassCreepLead(const PerceptionHit& /*lead*/) const { return false; }

bool VehicleContext::IsFreePassLead(const PerceptionHit& /*lead*/) const { return false; }

bool VehicleContext::FreePassPlayerClear(const PerceptionHit& /*lead*/) const { return false; }

bool VehicleContext::IsGraphPassLeadOfLaneLeft(const PerceptionHit& /*lead*/) const { return false; }

bool VehicleContext::LeadBlocksPassing() const { return false; }

void VehicleContext::StampPassFailure(float /*seconds*/) {}

bool VehicleContext::PullingOut() const { return false; }

void VehicleContext::KeepPasserSlot(const PerceptionHit& /*forward*/) {}

bool VehicleContext::IsFreePassing(VehicleId /*vehicle*/) { return false; }

void VehicleContext::HoldSlotFor(const Ref<Body>& /*passer*/, VehicleId /*passerId*/) {}

Vector3 VehicleContext::BodyVelocity(const Ref<Body>& /*body*/) { return {}; }

} // namespace ai_vehicles
