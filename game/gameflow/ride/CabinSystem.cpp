#include "game/gameflow/ride/CabinSystem.h"

#include "engine/assets/Resources.h"
#include "game/career/player/PlayerData.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideClock.h"
#include "game/gameflow/ride/RideWeather.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/AmenitiesSO.h"
#include "game/people/cabin/ACSystem.h"
#include "game/people/cabin/AmenitiesSystem.h"
#include "game/people/cabin/HeatSimulationSystem.h"
#include "game/people/voices/PassengerVoiceSystem.h"
#include "game/ui/messages/Toast.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/hud/AmenitiesOptionsUI.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/SlideInOptionsUI.h"
#include "game/vehicle/passengers/BusPassengerBridgeBase.h"

#include <algorithm>
#include <utility>

using vehicle::AmenityType;

namespace gameflow {

COMPONENT_CODE(CabinSystem)

void CabinSystem::Bind() { GetRide().OnPlayerBusReady.Add(this, &CabinSystem::FitOut); }

void CabinSystem::Unbind() { GetRide().OnPlayerBusReady.Remove(this, &CabinSystem::FitOut); }

void CabinSystem::FitOut() {
    amenities = &GetObject().AddComponent<people::AmenitiesSystem>();
    airConditioning = &GetObject().AddComponent<people::ACSystem>();
    climate = &GetObject().AddComponent<people::HeatSimulationSystem>();
    LetPassengersSpeak();
    InitializeAmenities();
    const GameWeatherData& outside = GetRide().weather->GetGameWeatherData();
    climate->Initialize(outside._weather, outside.temperature);
}

void CabinSystem::LetPassengersSpeak() {
    constexpr float toRead = 3.5f; // seconds
    voices = &GetObject().AddComponent<people::PassengerVoiceSystem>();
    voices->audioSource = &GetObject().AddComponent<engine::AudioSource>();
    voices->reactionPack = engine::Resources::Load<people::ReactionPack>("People/Passengers/Reactions");
    voices->_amenitiesSystem = amenities;
    voices->_defaultWaitDuration = toRead;
    voices->IsEnabled = career::PlayerData::Instance()->noOfTripFinishCount > 0; // a newcomer has enough to read
    voices->Initialize(*GetRide().bus->TruckTransform->GetComponent<vehicle::BusController>());
}

// --- What the bus has ---

void CabinSystem::InitializeAmenities() {
    const SpawnData& spawn = GetRide()._gameData->vehicleSpawnData;
    const garage::VehicleAmenitiesSO* model = nullptr;
    if (!spawn.truckBuildSaveData || !garage::GarageInfo::Get().vehicleAmenitiesInfo->TryGetVehicleAmenitiesSO(
                                         spawn.truckBuildSaveData->truckID, model)) {
        return GetRide().Degrade("No amenities are known for this bus.");
    }
    amenities->Initialize(*model, spawn.uniqueID);
    airConditioning->Initialize(amenities->HasAmenity(AmenityType::AC));
    if (GetRide().hudController) {
        ShowSwitches(*GetRide().hudController->GetComponent<vehicle::AmenitiesOptionsUI>());
    }
}

// A bus that is only lent shows no more than it has: nobody can buy anything for it.
void CabinSystem::ShowSwitches(vehicle::AmenitiesOptionsUI& panel) {
    const bool isOwn =
        bool(garage::GarageSaveData::TryGetTruckSaveData(GetRide()._gameData->vehicleSpawnData.uniqueID));
    std::vector<vehicle::AmenitySwitch> switches;
    for (const people::Amenities& amenity : amenities->GetAmenities()) {
        const AmenityType type = amenity.amenityDefinition->amenityType;
        const bool isBought = amenities->IsAmenityBought(type);
        if (amenity.amenityDefinition->IsToggleable() && (isBought || isOwn)) {
            const jobs::Amenity* const known = jobs::AmenitiesSO::Get().TryGetAmenity(type);
            const std::string name = type == AmenityType::MobileChargingPort ? "Charging" // a switch is small
                                                                             : jobs::GetPlainName(engine::ToText(type));
            switches.push_back({type, name, known ? known->_hudIcon : nullptr, isBought && amenity.isOn, !isBought});
        }
    }
    panel.Initialize(switches);
    panel.OnAmenityButtonClicked.Add(this, &CabinSystem::Switch);
}

void CabinSystem::Switch(AmenityType type) {
    if (amenities->IsAmenityBought(type)) {
        amenities->ToggleAmenityState(type);
    } else {
        vehicle::SlideInOptionsUI::CloseAny(); // messages wait behind it
        ui::ShowToast("Back in the yard, My buses sells this under Amenities.");
    }
}

// --- While the bus drives itself ---

// The switches are hidden then, and nobody looks at the thermometer.
void CabinSystem::KeepCool() {
    constexpr float fresh = 24.0f; // °C
    const float inside = climate->GetInsideTemperature();
    const bool isOn = amenities->IsAmenityOn(AmenityType::AC);
    if (isOn ? inside < fresh : inside > climate->_warmThreshold) {
        amenities->SetAmenityState(AmenityType::AC, !isOn);
    }
}

// --- A ride that was left ---

const vehicle::BusPassengerBridgeBase& CabinSystem::GetPassengers() const {
    return *GetRide().bus->TruckTransform->GetComponent<vehicle::BusController>()->busPassengerBridge;
}

void CabinSystem::Keep(CheckPointSaveDataItem& left) const {
    CabinSoFar& soFar = left.soFar.cabin;
    soFar.temperature = climate->GetInsideTemperature();
    soFar.switchedOn.clear();
    for (const people::Amenities& amenity : amenities->GetAmenities()) {
        if (amenity.isOn) {
            soFar.switchedOn.push_back(amenity.amenityDefinition->amenityType);
        }
    }
    soFar.needs = _neededBefore.value_or(people::PassengerNeeds::Measure(GetPassengers()));
}

void CabinSystem::Resume(const CheckPointSaveDataItem& left) {
    const CabinSoFar& soFar = left.soFar.cabin;
    if (soFar.temperature < 0.0f) {
        return;
    }
    climate->Initialize(climate->GetCurrentWeather(), climate->GetOutsideTemperature(), soFar.temperature);
    for (const people::Amenities& amenity : amenities->GetAmenities()) {
        const AmenityType type = amenity.amenityDefinition->amenityType;
        amenities->SetAmenityState(type, std::ranges::find(soFar.switchedOn, type) != soFar.switchedOn.end());
    }
    _neededBefore = soFar.needs;
}

void CabinSystem::Tick() {
    if (_neededBefore && GetPassengers().IsThereAnyPassengerIn()) {
        _neededBefore->ApplyTo(GetPassengers());
        _neededBefore.reset();
    }
    if (GetRide().attention->IsOnlyFilmed()) {
        KeepCool();
    }
    const float hour = GetRide().clock->GetHour();
    if (climate && std::exchange(_hourOutside, static_cast<int>(hour)) != static_cast<int>(hour)) {
        climate->SetOutsideTemperature(GetRide().weather->GetGameWeatherData(hour).temperature);
    }
}

} // namespace gameflow
