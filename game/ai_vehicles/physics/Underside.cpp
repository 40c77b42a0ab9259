#include "game/ai_vehicles/physics/Underside.h"

#include "engine/physics/Body.h"
#include "game/foundation/Layers.h"

namespace ai_vehicles {

COMPONENT_CODE(Underside)

// The hull once more, on a layer that meets the ground and is seen by nobody.
void Underside::WhenTouched(const engine::Contact& contact) {
    if (!contact.otherBody || _plate) {
        return;
    }
    const auto hull = GetComponent<engine::BoxCollider>();
    _plate = &GetObject().AddChild("Underside");
    _plate->SetLayer(static_cast<int>(foundation::Layer::IgnoreRaycast));
    _plate->AddComponent<engine::BoxCollider>().SetBox(hull->GetCenter(), hull->GetSize());
}

// Another vehicle that nobody has touched begins as this object.
void Underside::WhenDisabled() {
    if (_plate) {
        _plate->Destroy();
        _plate = nullptr;
    }
}

} // namespace ai_vehicles
