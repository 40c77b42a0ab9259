/*
 * Gives a vehicle a new random paint whenever a spawn event reports it, provided it has a
 * VehicleAppearance.
 */
#include "game/ai_vehicles/paint/AIVehiclePaint.h"

#include "engine/core/Random.h"
#include "game/ai_vehicles/looks/VehicleAppearance.h"
#include "game/traffic/spawning/ActiveAgent.h"

namespace ai_vehicles {

void AIVehiclePaint::Apply(const engine::SceneObject& vehicle) {
    if (const auto appearance = vehicle.GetComponentInChildren<VehicleAppearance>()) {
        appearance->Paint(engine::Random::Shared().NextBits());
    }
}

void AIVehiclePaint::Register() {
    // Being static, the token is made once, so further calls add no second listener.
    [[maybe_unused]] static const engine::Token listener =
        traffic::TraffciSpawnEvent::OnSpawned.Add([](const traffic::ActiveAgent& agent) { Apply(*agent.obj); });
}

} // namespace ai_vehicles
