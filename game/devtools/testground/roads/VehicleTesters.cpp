#include "game/devtools/testground/roads/VehicleTesters.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"

using namespace engine;

namespace devtools {

COMPONENT_CODE(TrainEngine)
COMPONENT_CODE(TrainCart)
COMPONENT_CODE(TestCarController)
COMPONENT_CODE(TestVehicleSpawnController)

void TrainEngine::EachPhysicsStep() {
    const float way = (Input::IsKeyHeld(Key::W) ? 1.0f : 0.0f) - (Input::IsKeyHeld(Key::S) ? 1.0f : 0.0f);
    GetComponent<Body>()->AddForce(GetObject().GetForward() * (power * way));
}

void TrainCart::EachPhysicsStep() {
    const SplineSample place =
        splineComputer.GetAtDistance(splineComputer.GetNearestDistance(GetObject().GetPosition()));
    GetObject().SetPose(place.position, Quaternion::LookRotation(place.direction));
}

void TestCarController::EachPhysicsStep() {
    const float seconds = Time::physicsStep;
    SceneObject& car = GetObject();
    const Vector3 way = car.GetForward() * (Input::GetAxis("Vertical") * speed * seconds);
    const Quaternion turn = Quaternion::Euler(0, Input::GetAxis("Horizontal") * turnSpeed * seconds, 0);
    car.SetPose(car.GetPosition() + way, car.GetRotation() * turn);
}

void TestVehicleSpawnController::Init() {
    _toggleSpwanLocationButton->OnClicked.Add(this, &TestVehicleSpawnController::MoveOn);
    MoveOn();
}

void TestVehicleSpawnController::MoveOn() { StartRoutine(Move()); }

Routine TestVehicleSpawnController::Move() {
    _toggleSpwanLocationButton->SetInteractable(false);
    _index = (_index + 1) % _spawnPoints.size();
    Body& body = *_vehicleController->GetBody();
    body.SetKinematic(true);
    body.Teleport(_spawnPoints[_index]->GetPosition(), _spawnPoints[_index]->GetRotation());
    co_await NextFrame();
    _vehicleController->GetBody()->SetKinematic(false);
    _toggleSpwanLocationButton->SetInteractable(true);
}

} // namespace devtools
