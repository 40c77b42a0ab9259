#include "game/people/cabin/AmenitiesSystem.h"

#include "game/garage/catalogue/VehicleEquipment.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/vehicle/BusEvents.h"

#include <algorithm>

namespace people {

using vehicle::AmenityType;
using vehicle::BusEvents;

COMPONENT_CODE(AmenitiesSystem)

void AmenitiesSystem::Initialize(const garage::VehicleAmenitiesSO& model, std::string uniqueBusID) {
    _amenities.clear();
    _uniqueBusID = std::move(uniqueBusID);
    std::ranges::for_each(model.defaultAmenities, [this](AmenityType type) { AddAmenity(type); });
    std::ranges::for_each(model.additionalAmenities, [this](AmenityType type) { AddAmenity(type); });
    BroadcastAllAmenityStates();
}

void AmenitiesSystem::AddAmenity(AmenityType type) {
    const AmenityDefinition* definition = AmenityDefinitionInfo::Get().TryGetAmenityDefinition(type);
    if (definition && !HasAmenity(type)) {
        _amenities.push_back({definition, definition->defaultState});
    }
}

void AmenitiesSystem::BroadcastAllAmenityStates() const {
    for (const Amenities& amenity : _amenities) {
        const AmenityType type = amenity.amenityDefinition->amenityType;
        if (IsAmenityBought(type)) {
            BusEvents::OnAmenityStatusUpdated.Raise(type, amenity.isOn);
        }
    }
}

const Amenities* AmenitiesSystem::TryGetAmenity(AmenityType type) const {
    const auto found = std::ranges::find_if(
        _amenities, [type](const Amenities& each) { return each.amenityDefinition->amenityType == type; });
    return found != _amenities.end() ? &*found : nullptr;
}

bool AmenitiesSystem::IsAmenityOn(AmenityType type) const {
    const Amenities* amenity = TryGetAmenity(type);
    return amenity && amenity->isOn;
}

bool AmenitiesSystem::IsAmenityBought(AmenityType type) const {
    const auto bus = garage::GarageSaveData::TryGetTruckSaveData(_uniqueBusID);
    const garage::VehicleAmenitiesSaveItem* item = bus ? bus->TryGetAmenity(type) : nullptr;
    return item && item->isBought;
}

bool AmenitiesSystem::SetAmenityState(AmenityType type, bool isOn) {
    const Amenities* amenity = TryGetAmenity(type);
    if (!amenity || !amenity->amenityDefinition->IsToggleable() || amenity->isOn == isOn || !IsAmenityBought(type)) {
        return false;
    }
    _amenities[static_cast<std::size_t>(amenity - _amenities.data())].isOn = isOn;
    BusEvents::OnAmenityStatusUpdated.Raise(type, isOn);
    return true;
}

} // namespace people
