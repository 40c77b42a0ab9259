#include "game/ai_vehicles/physics/Underside.h"

#include "engine/physics/Body.h"
#include "game/foundation/Layers.h"

#include <utility>

namespace ai_vehicles {

COMPONENT_CODE(Underside)

// The hull once more, on a layer that meets the ground and is seen by nobody.
void Underside::WhenTouched(const engine::Contact& contact) {
    if (!contact.otherBody || std::exchange(_isOut, true)) {
        return;
    }
    const auto hull = GetComponent<engine::BoxCollider>();
    engine::SceneObject& plate = GetObject().AddChild("Underside");
    plate.SetLayer(static_cast<int>(foundation::Layer::IgnoreRaycast));
    plate.AddComponent<engine::BoxCollider>().SetBox(hull->GetCenter(), hull->GetSize());
}

} // namespace ai_vehicles
