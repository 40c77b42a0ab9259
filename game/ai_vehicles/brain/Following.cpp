#include "game/ai_vehicles/brain/VehicleContext.h"

namespace ai_vehicles {

NodeStatus VehicleContext::FollowOrStop() { return NodeStatus::Success; }

NodeStatus VehicleContext::YieldPedestrian() { return NodeStatus::Success; }

float VehicleContext::BrakeNoticeDistance(float /*gap*/) const { return 0; }

bool VehicleContext::HitOffPath(Vector3 /*point*/, float /*hitDistance*/, float /*limit*/) const { return false; }

bool VehicleContext::LaneLeadAlongRoute(float /*offset*/, float /*range*/, bool /*withPlayer*/, float& /*distance*/,
                                        float& /*speed*/, engine::Hit& /*leadHit*/) const {
    return false;
}

void VehicleContext::FollowRouteLead(const PerceptionHit& /*forward*/) {}

void VehicleContext::GuardUnseenGraphPassLead(const PerceptionHit& /*forward*/) {}

void VehicleContext::BrakeForStaticInPath() {}

void VehicleContext::SteerAwayFromStatic(Vector3 /*point*/, float /*half*/) {}

bool VehicleContext::PlayerStopStands(const PerceptionHit& /*hit*/) const { return false; }

void VehicleContext::ConsiderSoft(const PerceptionHit& /*hit*/) {}

bool VehicleContext::LateralManeuverActive() const { return false; }

float VehicleContext::SegDistXZ(Vector3 /*point*/, Vector3 /*from*/, Vector3 /*to*/) { return 0; }

float VehicleContext::DistXZ(Vector3 /*a*/, Vector3 /*b*/) { return 0; }

} // namespace ai_vehicles
