#include "game/gameflow/ride/StationBay.h"

#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "game/cameras/RideViews.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/cameras/SimCameraRig.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"

#include <algorithm>
#include <utility>

using engine::Vector3;

namespace gameflow {

cameras::SimOrbitView& StationBay::GetOrbit(GameManager& ride) {
    return *ride.rideCamera->GetDirector()->GetRig()->GetComponentInChildren<cameras::SimOrbitView>(true);
}

// Degrees round the bus from which least hides it: pumps, mechanics and the pillars of a roof stand on a platform along
// one of its sides.
static float FindOpenSide(const engine::SceneObject& bus) {
    using foundation::Layer;
    constexpr float views[] = {60.0f, -60.0f}; // also past a gantry before it
    constexpr Vector3 eye{0.0f, 2.5f, -14.0f};
    constexpr float halfBus = 5.5f, post = 0.35f; // metres
    constexpr engine::LayerMask solid =
        foundation::wallLayers | foundation::MaskOf({Layer::Default, Layer::Obstacle, Layer::Facility});
    const auto countHidden = [&](float yaw) {
        const Vector3 from = bus.TransformPoint(engine::Quaternion::Euler(0.0f, yaw, 0.0f) * eye);
        int hidden = 0;
        for (float along = -halfBus; along < halfBus; along += post) {
            const Vector3 to = bus.TransformPoint({0.0f, 1.5f, along});
            hidden += engine::Physics::IsLineBlocked(from, to, {.layers = solid}) ? 1 : 0;
        }
        return hidden;
    };
    return *std::ranges::min_element(views, {}, countHidden);
}

void StationBay::Enter(GameManager& ride, const engine::SceneObject& place, Distraction why) {
    const engine::Ref<engine::Body> body = ride.bus->TruckTransform->GetComponent<engine::Body>();
    body->SetKinematic(true);
    body->Teleport(place.GetPosition(), place.GetRotation());
    ride.checkPoints->OnPlayerRepositioned.Raise();

    _isTaken = true;
    _why = why;
    _viewBefore = ride.rideCamera->GetCurrentCameraAngle();
    ride.rideCamera->SwitchCam(vehicle::CameraAngleEnum::Orbit);
    GetOrbit(ride).LookFrom({.yaw = FindOpenSide(body->GetObject()), .pitch = 12.0f, .zoom = 1.15f, .aside = 15.0f});
    ride.attention->Take(why);
}

void StationBay::Leave(GameManager& ride) {
    if (!std::exchange(_isTaken, false)) {
        return;
    }
    ride.attention->Release(_why);
    GetOrbit(ride).LookAsUsual();
    ride.rideCamera->SwitchCam(_viewBefore);
    ride.bus->TruckTransform->GetComponent<engine::Body>()->SetKinematic(false);
}

} // namespace gameflow
