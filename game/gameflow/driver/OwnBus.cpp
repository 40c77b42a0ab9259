#include "game/gameflow/driver/OwnBus.h"

#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/ride/AsksForRoom.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/world/builders/BusBuilder.h"

using namespace engine;

namespace gameflow {

float OwnBus::GetNose() const { return _driver.GetComponent<vehicle::PlayerVehicleManager>()->model->measures.front; }

float OwnBus::GetAskedFor() const { return _driver.GetComponent<AsksForRoom>()->GetSeconds(); }

LaneSpot OwnBus::GetSpot(float distance) const {
    const Vector3 place = _driver.GetPlace(distance);
    return {place, (_driver.GetPlace(distance + 1.0f) - place).Normalized()};
}

std::span<Ref<Collider>> OwnBus::FindVehicles(Vector3 middle, Vector3 half, std::span<Ref<Collider>> found) const {
    const SceneObject& bus = GetObject();
    return found.first(Physics::OverlapBox(bus.TransformPoint(middle), half, bus.GetRotation(), found,
                                           {.layers = foundation::MaskOf({foundation::Layer::AIVehicle})}));
}

bool OwnBus::IsHeld() const { return _isResting || _driver.GetComponent<vehicle::BusController>()->IsDoorOpen(); }

void OwnBus::CountWaiting() {
    constexpr float drivesOn = 3.0f; // m/s
    _waited = IsWaiting() ? _waited + Time::GetDelta() : 0.0f;
    _heldUpFor = GetSpeed() < drivesOn && !IsHeld() ? _heldUpFor + Time::GetDelta() : 0.0f;
}

} // namespace gameflow
