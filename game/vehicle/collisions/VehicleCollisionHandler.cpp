/*
 * Measures how hard a touch was by its impulse, less the rebound of a rail.
 */
#include "game/vehicle/collisions/VehicleCollisionHandler.h"

#include "game/foundation/Layers.h"
#include "game/world/tiles/dressing/Rails.h"

namespace vehicle {

COMPONENT_CODE(VehicleCollisionHandler)

float GetImpact(const engine::Contact& collision) {
    const bool isRail = collision.otherObject->GetLayer() == static_cast<int>(foundation::Layer::BoundryColliders);
    // With a rebound of 0.5, an impulse of 1500 from a rail would count as 1000.
    return collision.impulse.Length() / (isRail ? 1.0f + world::barrierRebound : 1.0f);
}

} // namespace vehicle
