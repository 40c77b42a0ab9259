/*
 * Prepares a finished bus once for contact with walls: low friction and rebound for its colliders,
 * a limit on how fast it is pushed out of a wall, and a BusWallSlide for the boundary layer.
 */
#include "game/vehicle/walls/BusWallSlideInstaller.h"

#include "game/foundation/Layers.h"
#include "game/vehicle/walls/BusWallSlide.h"
#include "game/world/tiles/dressing/Rails.h"

using namespace engine;

namespace vehicle {

static const std::shared_ptr<PhysicsMaterial>& GetChassis() {
    static const auto chassis =
        std::make_shared<PhysicsMaterial>(PhysicsMaterial{.staticFriction = 0.05f,
                                                          .dynamicFriction = 0.05f,
                                                          .bounciness = world::barrierRebound,
                                                          .bounceCombine = FrictionCombine::Minimum});
    return chassis;
}

// The bus must already have its Body and colliders, as later ones keep their own material. A
// second call does no harm: it sets the same values on the same BusWallSlide.
void BusWallSlideInstaller::ConfigurePlayerBus(VehicleController& bus) {
    for (const Ref<Collider>& collider : bus.GetObject().GetComponentsInChildren<Collider>(true)) {
        if (!collider->IsTrigger()) {
            collider->material = GetChassis();
        }
    }
    bus.GetComponent<Body>()->maxDepenetrationSpeed = separationSpeed; // the bus may still be asleep
    bus.GetObject().GetOrAddComponent<BusWallSlide>().barrierLayers =
        foundation::MaskOf({foundation::Layer::BoundryColliders});
}

} // namespace vehicle
