// The cabin of the player's bus: how warm it gets, which amenities count, and what the passengers say of both.

#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/people/cabin/ACSystem.h"
#include "game/people/cabin/AmenitiesSystem.h"
#include "game/people/cabin/HeatSimulationSystem.h"
#include "tests/game/career/CareerTest.h"

namespace people {
namespace {

using engine::SceneObject;
using garage::GarageSaveData;
using garage::VehicleID;
using vehicle::AmenityType;
using vehicle::BusEvents;
using vehicle::CabinTemperatureStatus;
using vehicle::Weather;

// The three systems share one object and know nothing of a bus until Begin is called, so a test
// has to call that first.
class CabinTest : public career::CareerTest {
protected:
    CabinTest() {
        SceneObject& cabin = SceneObject::Create("Cabin");
        amenities = &cabin.AddComponent<AmenitiesSystem>();
        airConditioning = &cabin.AddComponent<ACSystem>();
        climate = &cabin.AddComponent<HeatSimulationSystem>();
    }

    // A new bus of the player, as a ride begins with it.
    void Begin(VehicleID id, float outside) {
        engine::Ref<garage::VehicleSO> model;
        garage::GarageInfo::Get().truckInfo->TryGetTruckSO(id, model);
        // Fills in the id of the new bus, by which its bought amenities are looked up later. Begin
        // returns void because ASSERT_TRUE demands it.
        ASSERT_TRUE(GarageSaveData::CreateTruckSaveData(model->GenerateBaseTruck(), bus));
        const garage::VehicleAmenitiesSO* offer = nullptr;
        garage::GarageInfo::Get().vehicleAmenitiesInfo->TryGetVehicleAmenitiesSO(id, offer);
        // Comes first, because the air conditioning is told in the next line whether there is one,
        // and the amenities know that only now.
        amenities->Initialize(*offer, bus);
        airConditioning->Initialize(amenities->HasAmenity(AmenityType::AC));
        climate->Initialize(Weather::Summer, outside);
    }

    std::string bus;
    engine::Ref<AmenitiesSystem> amenities;
    engine::Ref<ACSystem> airConditioning;
    engine::Ref<HeatSimulationSystem> climate;
};

TEST_F(CabinTest, AirConditioningCoolsUntilItIsSwitchedOff) {
    Begin(VehicleID::SELO_AC_Semi_Sleeper, 37.0f);
    std::vector<CabinTemperatureStatus> felt;
    // Added after Begin, so the state at the start isn't recorded. At 37 degrees that is TooHot,
    // and the list therefore begins with Hot.
    BusEvents::OnCabinTemperatureStatusChanged.Add(climate.Get(),
                                                   [&](CabinTemperatureStatus status) { felt.push_back(status); });
    engine::World::StepFor(30);
    // Compared exactly: with the air conditioning off, nothing may drift in 30 seconds.
    EXPECT_EQ(climate->GetInsideTemperature(), 37.0f) << "as outside";
    EXPECT_TRUE(amenities->ToggleAmenityState(AmenityType::AC));
    const auto isCold = [this] { return climate->GetCurrentStatus() == CabinTemperatureStatus::TooCold; };
    EXPECT_TRUE(engine::World::StepFor(1200, isCold));
    // The order matters as much as the content: cooling passes through each state once, without
    // skipping one or flickering back at a limit.
    EXPECT_EQ(felt,
              (std::vector{CabinTemperatureStatus::Hot, CabinTemperatureStatus::Warm, CabinTemperatureStatus::Normal,
                           CabinTemperatureStatus::Cold, CabinTemperatureStatus::TooCold}));
    amenities->ToggleAmenityState(AmenityType::AC);
    engine::World::StepFor(1200);
    // It must stop exactly at the outside temperature and not come near it or go beyond.
    EXPECT_EQ(climate->GetInsideTemperature(), 37.0f);
}

TEST_F(CabinTest, OnlyWhatTheBusHasCanBeSwitched) {
    Begin(VehicleID::Bharat_Brenn_1624_SemiSleeper, 30.0f);
    // Having an amenity means that the model offers it. Switching it needs this bus to have bought
    // it, so the first toggle fails and the one after the purchase works.
    EXPECT_TRUE(amenities->HasAmenity(AmenityType::AC)) << "the model may have one";
    EXPECT_FALSE(amenities->ToggleAmenityState(AmenityType::AC));
    EXPECT_FALSE(airConditioning->IsACOn());
    GarageSaveData::SetAmenityAsBought(bus, AmenityType::AC);
    EXPECT_TRUE(amenities->ToggleAmenityState(AmenityType::AC));
    EXPECT_TRUE(airConditioning->IsACOn());
    // The return value tells whether something changed, so asking for the present state gives
    // false.
    EXPECT_FALSE(amenities->SetAmenityState(AmenityType::AC, true)) << "it is on already";
    EXPECT_FALSE(amenities->ToggleAmenityState(AmenityType::RecliningSeats)) << "has no switch";
}

// Needs no bus and no career, so it doesn't use the fixture and clears the world itself at the
// end.
TEST(Climate, IsFeltByItsLimits) {
    const auto& climate = SceneObject::Create("Cabin").AddComponent<HeatSimulationSystem>();
    // The limits belong to the outer state: 36.0 is already TooHot and 28.0 Warm, while 22.0 is
    // already Cold and 18.0 TooCold. Normal lies strictly between 22 and 28.
    const std::pair<float, CabinTemperatureStatus> cases[] = {
        {36.0f, CabinTemperatureStatus::TooHot}, {35.9f, CabinTemperatureStatus::Hot},
        {28.0f, CabinTemperatureStatus::Warm},   {27.9f, CabinTemperatureStatus::Normal},
        {22.1f, CabinTemperatureStatus::Normal}, {22.0f, CabinTemperatureStatus::Cold},
        {18.0f, CabinTemperatureStatus::TooCold}};
    for (const auto& [temperature, status] : cases) {
        EXPECT_EQ(climate.EvaluateStatus(temperature), status) << temperature;
    }
    engine::World::Clear();
}

} // namespace
} // namespace people
