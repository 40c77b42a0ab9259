#pragma once
// AmenityDefinition: what an amenity means to those who ride: whether the driver can switch it, and what they say about
// it. All stand in the data asset "People/Amenities".

#include "game/people/voices/DialogueLine.h"
#include "game/vehicle/BusEvents.h"

namespace people {

GAME_ENUM(AmenityCategory, int, None, Toggleable, Passive)
GAME_ENUM(AmenityReactionCondition, int, None, TurnedOn, TurnedOff, DesiredButOff, Overused, PositiveUse)

// How it is when somebody might say something.
struct AmenityReactionContext {
    vehicle::ZELAreaType areaType = vehicle::ZELAreaType::None;
    vehicle::Weather weather = vehicle::Weather::None;
    vehicle::CabinTemperatureStatus cabinStatus = vehicle::CabinTemperatureStatus::None;
};

struct AmenityReaction {
    AmenityReactionCondition condition = AmenityReactionCondition::None;
    std::int32_t priority = 20;
    float cooldown = 20.0f; // seconds
    // An empty list accepts everything.
    std::vector<vehicle::ZELAreaType> validAreas;
    std::vector<vehicle::Weather> validWeathers;
    std::vector<vehicle::CabinTemperatureStatus> validCabinStatuses;
    DialogueLines dialogueLines; // without one it is never chosen
    RECORD(AmenityReaction, condition, priority, cooldown, validAreas, validWeathers, validCabinStatuses, dialogueLines)

    bool IsValidForContext(const AmenityReactionContext& context) const;
};

struct AmenityDefinition {
    vehicle::AmenityType amenityType = vehicle::AmenityType::None;
    AmenityCategory amenityCategory = AmenityCategory::Passive;
    bool defaultState = false; // on when a ride begins
    std::vector<AmenityReaction> reactions;
    RECORD(AmenityDefinition, amenityType, amenityCategory, defaultState, reactions)

    bool IsToggleable() const { return amenityCategory == AmenityCategory::Toggleable; }
    // The most important one, the first of equals; null when nobody has anything to say.
    const AmenityReaction* GetBestReaction(AmenityReactionCondition condition,
                                           const AmenityReactionContext& context) const;
};

class AmenityDefinitionInfo : public engine::DataAsset {
    DATA_ASSET(AmenityDefinitionInfo, DataAsset)

public:
    std::vector<AmenityDefinition> amenityDefinitions;
    FIELDS(amenityDefinitions)

    static const AmenityDefinitionInfo& Get();

    const AmenityDefinition* TryGetAmenityDefinition(vehicle::AmenityType type) const; // or null
};

} // namespace people
