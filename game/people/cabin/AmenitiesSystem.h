#pragma once
// AmenitiesSystem: the amenities of the bus that is driven, and which of them are on. What the bus hasn't got can't be
// switched and counts for nothing. Changes are told by BusEvents::OnAmenityStatusUpdated.

#include "engine/scene/Component.h"
#include "game/people/cabin/AmenityDefinition.h"

#include <string>

namespace garage {
struct VehicleAmenitiesSO;
}

namespace people {

struct Amenities {
    const AmenityDefinition* amenityDefinition = nullptr;
    bool isOn = false;
};

class AmenitiesSystem : public engine::Component {
    COMPONENT(AmenitiesSystem, Component)

public:
    // Once a ride, with what the model may have, and the id of the player's own bus; empty for one that is lent.
    void Initialize(const garage::VehicleAmenitiesSO& model, std::string uniqueBusID);

    // What the model may have, in the order of its table; see IsAmenityBought.
    const std::vector<Amenities>& GetAmenities() const { return _amenities; }
    const Amenities* TryGetAmenity(vehicle::AmenityType type) const; // or null
    bool HasAmenity(vehicle::AmenityType type) const { return TryGetAmenity(type) != nullptr; }
    bool IsAmenityOn(vehicle::AmenityType type) const;
    bool IsAmenityBought(vehicle::AmenityType type) const; // this bus has it

    // False when it isn't in this bus, or has no switch.
    bool ToggleAmenityState(vehicle::AmenityType type) { return SetAmenityState(type, !IsAmenityOn(type)); }
    bool SetAmenityState(vehicle::AmenityType type, bool isOn); // false, too, when it is so already

private:
    void AddAmenity(vehicle::AmenityType type);
    void BroadcastAllAmenityStates() const;

    std::vector<Amenities> _amenities;
    std::string _uniqueBusID;
};

} // namespace people
