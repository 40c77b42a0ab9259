#include "game/gameflow/ride/StationBay.h"

#include "engine/physics/Body.h"
#include "game/cameras/RideViews.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/cameras/SimCameraRig.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"

#include <utility>

namespace gameflow {

cameras::SimOrbitView& StationBay::GetOrbit(GameManager& ride) {
    return *ride.rideCamera->GetDirector()->GetRig()->GetComponentInChildren<cameras::SimOrbitView>(true);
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
    GetOrbit(ride).LookFrom(60.0f); // past what stands on the platform, and past a gantry
    ride.attention->Take(why);
}

void StationBay::Leave(GameManager& ride) {
    if (!std::exchange(_isTaken, false)) {
        return;
    }
    ride.attention->Release(_why);
    GetOrbit(ride).LookFrom({});
    ride.rideCamera->SwitchCam(_viewBefore);
    ride.bus->TruckTransform->GetComponent<engine::Body>()->SetKinematic(false);
}

} // namespace gameflow
