#include "game/vehicle/collisions/VehicleCollisionHandler.h"

#include "game/foundation/Layers.h"

namespace vehicle {

COMPONENT_CODE(VehicleCollisionHandler)

float GetImpact(const engine::Contact& collision) {
    constexpr float rebound = 0.5f; // of the speed
    const bool isRail = collision.otherObject->GetLayer() == static_cast<int>(foundation::Layer::BoundryColliders);
    return collision.impulse.Length() / (isRail ? 1.0f + rebound : 1.0f);
}

} // namespace vehicle
