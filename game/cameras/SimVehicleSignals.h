#pragma once
// What the ride camera knows of how its target moves, and who tells it.

#include "engine/scene/Component.h"

namespace engine {
class VehicleController;
}

namespace cameras {

class ISimVehicleSignals {
public:
    virtual float GetSpeed() const = 0; // m/s; 0 means parked
    virtual int GetGear() const = 0;    // below 0 reverse, 0 neutral
    virtual bool IsShifting() const = 0;

protected:
    ~ISimVehicleSignals() = default;
};

// A parked vehicle: what is used when nobody tells.
class SimVehicleSignals final : public engine::Object, public ISimVehicleSignals {
public:
    static SimVehicleSignals& Null();

    float GetSpeed() const override { return 0.0f; }
    int GetGear() const override { return 0; }
    bool IsShifting() const override { return false; }
};

// Signals set by hand, to try views without a vehicle.
class SimManualVehicleSignals : public engine::Component, public ISimVehicleSignals {
    COMPONENT(SimManualVehicleSignals, Component)

public:
    static constexpr bool isOnePerObject = true;

    float GetSpeed() const override { return _speed; }
    void SetSpeed(float speed) { _speed = speed; }
    int GetGear() const override { return _gear; }
    void SetGear(int gear) { _gear = gear; }
    bool IsGrounded() const { return _isGrounded; }
    void SetGrounded(bool isGrounded) { _isGrounded = isGrounded; }
    bool IsShifting() const override { return _isShifting; }
    void SetShifting(bool isShifting) { _isShifting = isShifting; }
    float GetThrottle() const { return _throttle; }
    void SetThrottle(float throttle) { _throttle = throttle; }

    FIELDS(_speed, _gear, _isGrounded, _isShifting, _throttle, _claimTargetOnAwake)

private:
    void WhenCreated();

    float _speed = 0.0f;
    int _gear = 1;
    bool _isGrounded = true;
    bool _isShifting = false;
    float _throttle = 0.0f;
    bool _claimTargetOnAwake = true;
};

// Reads the player's bus.
class DrivetrainSignals : public engine::Component, public ISimVehicleSignals {
    COMPONENT(DrivetrainSignals, Component)

public:
    static constexpr bool isOnePerObject = true;

    float GetSpeed() const override;
    int GetGear() const override;
    bool IsShifting() const override;
    bool IsGrounded() const;   // with every wheel
    float GetThrottle() const; // 0..1

    FIELDS(_vehicleController, _movingThreshold)

private:
    void WhenCreated();

    engine::Ref<engine::VehicleController> _vehicleController; // found on or below the object when it isn't set
    float _movingThreshold = 0.5f;                             // m/s; slower counts as standing
};

} // namespace cameras
