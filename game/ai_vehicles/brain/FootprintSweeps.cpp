#include "game/ai_vehicles/brain/VehicleContext.h"

namespace ai_vehicles {

bool VehicleContext::FootprintSweepHits(Vector3 /*from*/, Vector3 /*to*/, Vector3 /*laneForward*/, float /*early*/,
                                        Vector3 /*startLag*/) const {
    return false;
}

bool VehicleContext::BoxHits(Vector3 /*center*/, Vector3 /*halfExtents*/, Quaternion /*rotation*/) const {
    return false;
}

bool VehicleContext::IsRoadEdge(const Ref<engine::Collider>& /*collider*/) { return false; }

bool VehicleContext::SettleHits(Vector3 /*landing*/, Vector3 /*laneForward*/, Vector3 /*fromLanding*/) const {
    return false;
}

Vector3 VehicleContext::SettleLagAt(int /*index*/, float /*extra*/) const { return {}; }

bool VehicleContext::HopClear(int /*takeoff*/, int /*landing*/, Vector3 /*takeoffLag*/, bool /*settle*/) const {
    return false;
}

bool VehicleContext::HopPathBlocked(Vector3 /*lanePosition*/) const { return false; }

bool VehicleContext::EarlyHopCornerHits(Vector3 /*lanePosition*/) const { return false; }

Vector3 VehicleContext::FootprintHalfExtents() const { return {}; }

float VehicleContext::SettleDecay() const { return 0; }

} // namespace ai_vehicles
