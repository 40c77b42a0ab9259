#pragma once
// CabinSystem: how the passengers fare in the bus: what it offers them, how warm it is, and what they say.

#include "game/gameflow/ride/RideSystem.h"
#include "game/gameflow/score/RideSoFar.h"

#include <optional>

namespace people {
class ACSystem;
class AmenitiesSystem;
class HeatSimulationSystem;
class PassengerVoiceSystem;
} // namespace people
namespace vehicle {
class AmenitiesOptionsUI;
class BusPassengerBridgeBase;
} // namespace vehicle

namespace gameflow {

class CabinSystem : public RideSystem {
    COMPONENT(CabinSystem, RideSystem)

public:
    // Made at run time, once there is a bus.
    engine::Ref<people::AmenitiesSystem> amenities;
    engine::Ref<people::ACSystem> airConditioning;
    engine::Ref<people::HeatSimulationSystem> climate;
    engine::Ref<people::PassengerVoiceSystem> voices;

protected:
    void Bind() override;
    void Unbind() override;
    void Tick() override;
    void Keep(CheckPointSaveDataItem& left) const override;
    void Resume(const CheckPointSaveDataItem& left) override;

private:
    void FitOut();
    void LetPassengersSpeak();
    void InitializeAmenities();
    void ShowSwitches(vehicle::AmenitiesOptionsUI& panel);
    void Switch(vehicle::AmenityType type);
    void KeepCool();
    const vehicle::BusPassengerBridgeBase& GetPassengers() const;

    int _hourOutside = -1;                               // whose warmth the cabin takes on
    std::optional<people::PassengerNeeds> _neededBefore; // until those who felt so are aboard
};

} // namespace gameflow
