/*
 * Puts the player's bus on a given place, holds it there and turns the orbit view to the side from
 * which the least of it is hidden, then undoes this. Enter moves the body first, so that
 * FindOpenSide judges the views from the new place. That tries a fixed list of angles, and
 * CountHidden tells for each how much of the bus is covered. _isTaken, _why and _viewBefore carry
 * what Leave needs to give the ride back as it was.
 */
#include "game/gameflow/ride/StationBay.h"

#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "game/cameras/LensSight.h"
#include "game/cameras/RideViews.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/cameras/SimCameraRig.h"
#include "game/cameras/SimCameraTarget.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"

#include <algorithm>
#include <utility>

using engine::Vector3;

namespace gameflow {

cameras::SimOrbitView& StationBay::GetOrbit(GameManager& ride) {
    return *ride.rideCamera->GetDirector()->GetRig()->GetComponentInChildren<cameras::SimOrbitView>(true);
}

// Pumps, mechanics and the pillars of a roof stand on a platform along one of its sides.
static int CountHidden(const engine::SceneObject& bus, Vector3 eye, const cameras::LensSight& sight) {
    using foundation::Layer;
    constexpr float halfBus = 5.5f, post = 0.35f; // metres
    constexpr engine::LayerMask solid =
        foundation::wallLayers | foundation::MaskOf({Layer::Default, Layer::Obstacle, Layer::Facility});
    int hidden = 0;
    // Points lie every 0.35 m from -5.5 m to 5.35 m, 32 along the bus at each of two heights, so
    // the result goes from 0 to 64. With wider steps a thin post could slip between two points.
    for (float along = -halfBus; along < halfBus; along += post) {
        for (const float height : {0.5f, 1.5f}) {
            const Vector3 place = bus.TransformPoint({0.0f, height, along});
            const bool isHidden =
                engine::Physics::IsLineBlocked(eye, place, {.layers = solid}) || sight.IsBehindTrunk(place, eye);
            hidden += isHidden ? 1 : 0;
        }
    }
    return hidden;
}

// Where least hides the bus: no tree either, and nobody who drives past.
static cameras::SimOrbitView::Place FindOpenSide(const engine::SceneObject& bus) {
    constexpr Vector3 behind{0.0f, 4.7f, -13.4f};                              // as the view stands there
    constexpr float sides[] = {60, -60, 46, -46, 74, -74, 32, -32, 130, -130}; // degrees; also past a gantry before it
    // Has to stay above the 64 that CountHidden can return. An angle with 3 hidden points and its
    // eye under a tree gets 103 and loses to a good one with 64.
    constexpr int unbearable = 100;
    const cameras::LensSight sight(bus.GetPosition());
    const cameras::FilmedBus filmed = cameras::FilmedBus::Of(*bus.GetComponent<cameras::SimCameraTarget>());
    const auto judge = [&](float yaw) {
        const Vector3 eye = bus.TransformPoint(engine::Quaternion::Euler(0.0f, yaw, 0.0f) * behind);
        const bool isGood = sight.Sees(eye, filmed) && !sight.IsUnderTree(eye) && !IsInTheWay(eye);
        return CountHidden(bus, eye, sight) + (isGood ? 0 : unbearable);
    };
    // On a tie the angle listed first wins, so the order of sides is a preference. When all are
    // unbearable, the least hidden one is still taken.
    return {.yaw = *std::ranges::min_element(sides, {}, judge), .pitch = 12.0f, .zoom = 1.15f, .aside = 15.0f};
}

void StationBay::Enter(GameManager& ride, const engine::SceneObject& place, Distraction why) {
    const engine::Ref<engine::Body> body = ride.bus->TruckTransform->GetComponent<engine::Body>();
    body->SetKinematic(true);
    body->Teleport(place.GetPosition(), place.GetRotation());
    ride.checkPoints->OnPlayerRepositioned.Raise();

    _isTaken = true;
    _why = why;
    // Has to be read before SwitchCam, or Leave would go back to the orbit view.
    _viewBefore = ride.rideCamera->GetCurrentCameraAngle();
    ride.rideCamera->SwitchCam(vehicle::CameraAngleEnum::Orbit);
    GetOrbit(ride).LookFrom(FindOpenSide(body->GetObject()));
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
