#include "game/ai_vehicles/brain/VehicleContext.h"

namespace ai_vehicles {

void VehicleContext::AnticipateCutIn() {}

void VehicleContext::PushSafetyEnvelope() {}

bool VehicleContext::ContactGuardHit(Vector3 /*center*/, const VehiclePerception& /*perception*/,
                                     SafetyEnvelopeInput& /*input*/) {
    return false;
}

bool VehicleContext::ResolveGuardBox() { return false; }

bool VehicleContext::TryPlayerBody(Ref<Body>& /*body*/) { return false; }

bool VehicleContext::TryNeighbourBody(int /*entityId*/, Ref<Body>& /*body*/) { return false; }

void VehicleContext::CachePlayer(const Ref<engine::SceneObject>& /*player*/) {}

} // namespace ai_vehicles
