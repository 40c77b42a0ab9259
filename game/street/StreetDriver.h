#pragma once
// StreetDriver: takes the bus down the street by itself: on the left, slower in bends, with a halt at the bus stop, to
// the other end. "street.drive" puts it on the seat, for pictures and for tests.

#include "engine/vehicle/VehicleInput.h"

namespace engine {
class VehicleController;
}

namespace street {

class StreetDriver : public engine::VehicleInputProvider {
    COMPONENT(StreetDriver, VehicleInputProvider)

public:
    using RequiredComponents = engine::ComponentList<engine::VehicleController>;

    float topSpeed = 13.0f; // m/s

    bool HasArrived() const;
    float GetDistance() const { return _distance; }           // metres along the road
    float GetDistanceOffCourse() const { return _offCourse; } // metres beside the lane's middle

    float GetThrottle() override { return _throttle; }
    float GetBrake() override { return _brake; }
    float GetSteering() override { return _steering; }
    bool GetEngineStartStop() override;

    FIELDS(topSpeed)

private:
    void EachPhysicsStep();
    void Steer();
    float GetSafeSpeed() const;
    void WaitAtHalt();

    float _distance = 0.0f;
    float _offCourse = 0.0f;
    float _throttle = 0.0f;
    float _brake = 0.0f;
    float _steering = 0.0f;
    std::size_t _nextHalt = 0;
    float _timeAtHalt = 0.0f;
};

} // namespace street
