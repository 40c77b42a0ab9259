#pragma once
// Luggage: a bag that a passenger carries until he gets in.

#include "engine/assets/DataAsset.h"
#include "engine/scene/Component.h"
#include "game/people/passengers/PassengerStates.h"

namespace people {

GAME_ENUM(LuggageType, int, HandBag, HandTravelBag, ShoulderBag, Trolley)

class Luggage : public engine::Component {
    COMPONENT(Luggage, Component)

public:
    Gender _allowedGender = Gender::Male | Gender::Female;
    LuggageType _luggageType = LuggageType::HandTravelBag;
    FIELDS(_allowedGender, _luggageType)

private:
    void EachLateFrame();
};

class LuggagePoolData : public engine::DataAsset {
    DATA_ASSET(LuggagePoolData, DataAsset)

public:
    std::vector<engine::Ref<Luggage>> luggages; // templates
    FIELDS(luggages)

    // One that this gender carries; none when there is none.
    engine::Ref<Luggage> GetLuggage(Gender gender) const;
};

} // namespace people
