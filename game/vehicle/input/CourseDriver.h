#pragma once
// CourseDriver: takes a vehicle along a course by itself, slower in bends and to a halt where it is to stop, and backs
// off from what it is wedged at: for pictures, tests and measurements. A class based on it says where the course runs.

#include "engine/vehicle/VehicleController.h"
#include "engine/vehicle/VehicleInput.h"

namespace vehicle {

class CourseDriver : public engine::VehicleInputProvider {
    COMPONENT(CourseDriver, VehicleInputProvider)

public:
    using RequiredComponents = engine::ComponentList<engine::VehicleController>;

    float topSpeed = 13.0f; // m/s
    FIELDS(topSpeed)

    float GetDistance() const { return _place.distance; }
    float GetDistanceOffCourse() const { return _place.across; }
    // Where it will be after so many metres.
    engine::Vector3 GetLaneAhead(float metres) const { return GetLane(_place.distance + metres); }
    // How far to the right of that its rear axle will come by there: in bends it cuts across.
    float GetCutAhead(float metres) const;

    float GetThrottle() override { return _throttle; }
    float GetBrake() override { return _brake; }
    float GetHandbrake() override { return _handbrake; }
    int GetShiftInto() override;
    bool GetEngineStartStop() override;

    // Slowly, so many metres, or until it gets no farther. `steering` is a share of the full angle, to the right.
    void BackUp(float metres, float steering);
    void StopBackingUp() { _backway = 0.0f; }
    bool IsBackingUp() const { return _backway > 0.0f; }
    void FindItself(); // on a course that has just changed

protected:
    struct Place {
        float distance = 0.0f; // metres along the course
        float across = 0.0f;   // beside it
    };

    virtual Place FindPlace(engine::Vector3 position) = 0;
    virtual engine::Vector3 GetLane(float distance) const = 0; // the middle of the lane
    virtual float GetNextHalt() const = 0;                     // metres along the course
    virtual void WhileAtHalt() {}                              // in each physics step in which it stands there
    virtual void HoldWheel();                                  // after all others who want to drive the vehicle

    // It pushes, and nothing moves. Backs off with the wheels turned the other way, so that the nose comes towards the
    // lane.
    virtual void WhenWedged() { BackUp(4.0f, -_steering); }
    virtual bool IsFreeBehind() const { return true; } // else it waits

    void WhenStarted();
    void EachPhysicsStep();

private:
    void Steer();
    engine::Vector3 FindTrail(float distance) const;
    void HoldByHand();
    void NoticeWedge();
    void DriveBackwards();
    float GetBend(float distance) const;
    float GetSafeSpeed() const;

    float _frontAxle = 3.35f; // metres before the middle
    float _rearAxle = -2.9f;
    Place _place;
    float _throttle = 0.0f;
    float _brake = 0.0f;
    float _handbrake = 0.0f;
    float _steering = 0.0f;
    float _wedgedFor = 0.0f; // seconds in which the pedal moved nothing
    float _backway = 0.0f;   // metres that are left to back up
    float _backSteering = 0.0f;
};

} // namespace vehicle
