#include "game/ai_vehicles/physics/TrailerChoice.h"

#include "engine/core/Random.h"

namespace ai_vehicles {

COMPONENT_CODE(TrailerChoice)

// It stands before the controller, which then never learns of the trailer.
void TrailerChoice::WhenCreated() {
    const auto controller = GetComponent<PhysicsVehicleController>();
    if (engine::Random::Shared().Chance(share)) {
        return;
    }
    engine::SceneObject& trailer = controller->trailerBody->GetObject();
    controller->trailerBody = nullptr;
    GetComponentInChildren<VehicleAppearance>(true)->trailer = nullptr;
    trailer.SetActive(false);
    trailer.Destroy();
}

} // namespace ai_vehicles
