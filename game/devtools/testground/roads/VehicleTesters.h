#pragma once
// Vehicles without a ride: a train on its line, a body that is driven like a car, and a bus that is put from place to
// place.

#include "engine/maths/Spline.h"
#include "engine/physics/Body.h"
#include "engine/ui/Button.h"
#include "engine/vehicle/VehicleController.h"

#include <vector>

namespace devtools {

// Pushes its body: W forwards, S backwards.
class TrainEngine : public engine::Component {
    COMPONENT(TrainEngine, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::Body>;

    float power = 15.0f; // N
    FIELDS(power)

private:
    void EachPhysicsStep();
};

// Stays on its line, wherever it is pushed, and looks along it.
class TrainCart : public engine::Component {
    COMPONENT(TrainCart, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::Body>;

    engine::Spline splineComputer; // made at run time

private:
    void EachPhysicsStep();
};

// Moves its body by the arrows, without wheels.
class TestCarController : public engine::Component {
    COMPONENT(TestCarController, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::Body>;

    float speed = 10.0f;      // metres a second
    float turnSpeed = 100.0f; // degrees a second
    FIELDS(speed, turnSpeed)

private:
    void EachPhysicsStep();
};

// Puts the vehicle to the next of its places with each press of the button.
class TestVehicleSpawnController : public engine::Component {
    COMPONENT(TestVehicleSpawnController, Component)

public:
    engine::Ref<engine::Button> _toggleSpwanLocationButton;     // can't be pressed while the vehicle is on its way
    std::vector<engine::Ref<engine::SceneObject>> _spawnPoints; // one at least
    engine::Ref<engine::VehicleController> _vehicleController;
    FIELDS(_toggleSpwanLocationButton, _spawnPoints, _vehicleController)

    void Init(); // to the second place, if there is one

private:
    void MoveOn();
    engine::Routine Move();

    std::size_t _index = 0;
};

} // namespace devtools
