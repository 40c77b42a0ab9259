#include "game/people/cabin/ACSystem.h"

#include "game/vehicle/BusEvents.h"

namespace people {

using vehicle::AmenityType;
using vehicle::BusEvents;

COMPONENT_CODE(ACSystem)

void ACSystem::Initialize(bool isEnabled) {
    _isFitted = isEnabled;
    _isACOn = false;
    BusEvents::OnACCoolingUpdated.Raise(GetCoolingStrength());
}

void ACSystem::WhenEnabled() { BusEvents::OnAmenityStatusUpdated.Add(this, &ACSystem::HandleAmenityStatusUpdated); }

void ACSystem::WhenDisabled() { BusEvents::OnAmenityStatusUpdated.Remove(this, &ACSystem::HandleAmenityStatusUpdated); }

void ACSystem::HandleAmenityStatusUpdated(AmenityType type, bool isOn) {
    if (type == AmenityType::AC && _isFitted && isOn != _isACOn) {
        _isACOn = isOn;
        BusEvents::OnACCoolingUpdated.Raise(GetCoolingStrength());
    }
}

} // namespace people
