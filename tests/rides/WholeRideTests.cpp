// Whole rides, from the menu back to the menu.

#include "tests/rides/WholeRide.h"

namespace rides {
namespace {

// What the first ride leaves behind must not reach the next one.
TEST_F(WholeRide, LeadsFromTheMenuBackToTheMenuAgainAndAgain) {
    const LogRecorder log;
    StartGame();
    for (int ride = 1; ride <= 3; ++ride) {
        Log::Info("[Whole ride] number " + std::to_string(ride));
        TakeJob();
        Boot();
        StartEngine();
        devtools::RideDriver& driver = devtools::RideDriver::TakeWheel();
        Board(driver, ride == 2);
        Drive(driver);
        TakePay();
    }
    EXPECT_EQ(log.CountErrors(), 0);
}

// Doors, steps and lengths differ.
TEST_F(WholeRide, BeginsInEachBusOfTheCatalogue) {
    const LogRecorder log;
    StartGame();
    for (const garage::BusType type : EnumValues<garage::BusType>()) {
        std::vector<Ref<garage::VehicleSO>> models;
        garage::GarageInfo::Get().truckInfo->TryGetTruckSOList(type, models);
        for (const Ref<garage::VehicleSO>& model : models) {
            SCOPED_TRACE(model->vehicleName);
            Log::Info("[Whole ride] in a " + model->vehicleName);
            gameflow::GameData& description = *gameflow::GameData::Load();
            description.BeginRide();
            description.playableRouteData.source = world::TerrainID::Chennai;
            description.playableRouteData.destination = world::TerrainID::Vellore;
            description.vehicleSpawnData.SetBus(model->GenerateBaseTruck());
            description.passengerCount = 5;
            description.HandOver();
            gameflow::BundleSceneLoader::GetInstance()->LoadSingleScene(2);
            Boot();
            StartEngine();
            Board(devtools::RideDriver::TakeWheel());
            Ride().pause->Exit();
            Await("the menu is back", 20, [] { return !GameManager::GetInstance() && Sees("Jobs"); });
        }
    }
    EXPECT_EQ(log.CountErrors(), 0);
}

} // namespace
} // namespace rides
