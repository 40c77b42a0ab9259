#pragma once
// ACSystem: makes the air conditioning's switch a cooling strength, told by BusEvents::OnACCoolingUpdated.

#include "engine/scene/Component.h"
#include "game/vehicle/passengers/Comfort.h"

namespace people {

class ACSystem : public engine::Component {
    COMPONENT(ACSystem, Component)

public:
    float _coolingStrength = 0.09f; // degrees a second
    FIELDS(_coolingStrength)

    // Once a ride; off at first.
    void Initialize(bool isEnabled);

    bool IsACOn() const { return _isACOn; }
    float GetCoolingStrength() const { return _isACOn ? _coolingStrength : 0.0f; }

private:
    void WhenEnabled();
    void WhenDisabled();
    void HandleAmenityStatusUpdated(vehicle::AmenityType type, bool isOn);

    bool _isFitted = true; // the bus has one
    bool _isACOn = false;
};

} // namespace people
