#pragma once
// What a vehicle may have besides: a tank, a cruise control. Each sits beside the VehicleController.

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace engine {

class VehicleController;

class FuelTank : public Component {
    COMPONENT(FuelTank, Component)

public:
    static constexpr bool isOnePerObject = true;
    static constexpr float reserve = 0.01f; // of the tank

    float capacity = 200.0f; // litres
    float amount = 200.0f;
    float consumptionMultiplier = 1.0f; // not for the reserve: a few kilometres are to be had from it

    float GetShare() const { return capacity > 0.0f ? amount / capacity : 0.0f; } // 0..1
    // The engine stops with it and doesn't start again before there is fuel.
    Event<> OnEmpty;

    FIELDS(capacity, amount, consumptionMultiplier)

private:
    void WhenStarted();
    void EachPhysicsStep();

    Ref<VehicleController> _vehicle;
};

// Holds a speed with throttle and brake until the driver brakes. The driver's switch sets it to how fast he goes: while
// he brakes, to how fast he goes after that.
class CruiseControl : public Component {
    COMPONENT(CruiseControl, Component)

public:
    static constexpr bool isOnePerObject = true;

    float targetSpeed = 0.0f; // m/s

    bool IsOn() const { return _isOn; }
    void SetOn(bool on);
    Event<bool> OnSwitched;
    Event<> OnRefused; // the driver's switch: the vehicle is too slow

    FIELDS(targetSpeed)

private:
    void WhenStarted();
    void Switch();
    bool IsHeldUp() const;
    void ModifyInput();

    Ref<VehicleController> _vehicle;
    bool _isOn = false;
    bool _isWanted = false; // as soon as nobody brakes
    bool _wasThrottleFull = false;
    float _trim = 0.0f; // throttle that holds the speed on this slope
};

} // namespace engine
