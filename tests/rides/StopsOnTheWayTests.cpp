// Halts between the first stand and the last one: fuel and rest. Every price is compared with the wallet.

#include "engine/vehicle/VehicleModules.h"
#include "game/facilities/fuel/PetrolBunkController.h"
#include "game/gameflow/ride/DetourSystem.h"
#include "tests/rides/WholeRide.h"

namespace rides {
namespace {

using foundation::CashFormatUtility;

class StopsOnTheWay : public WholeRide {
protected:
    // In a lent bus, over a road with a place to rest.
    static void BeginRide() {
        StartGame();
        gameflow::GameData& ride = *gameflow::GameData::Load();
        ride.BeginRide();
        ride.playableRouteData.source = world::TerrainID::Chennai;
        ride.playableRouteData.destination = world::TerrainID::Vellore;
        ride.playableRouteData.needToVisitRestStop = true;
        ride.passengerCount = 8;
        ride.levelRewardData.baseCash = 9000;
        ride.HandOver();
        gameflow::BundleSceneLoader::GetInstance()->LoadSingleScene(2);
        Boot();
        StartEngine();
    }

    static FuelTank& Tank() { return *Ride().bus->TruckTransform->GetComponent<FuelTank>(); }

    static void FillUp() {
        AwaitWords("Fuel station", 400);
        const int before = GetCash();
        Tap("Full");
        const facilities::PetrolBunkUI& screen = *Ride().detours->_petrolBunkController->_petrolBunkUI;
        const int price = screen.GetCashFromPetrolSlider();
        EXPECT_NEAR(price, (Tank().capacity - Tank().amount) * 50.0f, 10.0f); // the engine runs meanwhile
        Tap(CashFormatUtility::ToCashFormat(price));
        Tap(CashFormatUtility::ToCashFormat(price)); // an impatient player
        Await("the tank is full", 5, [] { return !Ride().detours->IsServing(); });
        EXPECT_EQ(GetCash(), before - price);
        EXPECT_EQ(Ride().detours->_petrolBunkController->GetMoneySpentedInFuel(), price);
        EXPECT_GT(Tank().GetShare(), 0.99f);
    }
};

TEST_F(StopsOnTheWay, AFullTankAndARestArePaidOnce) {
    const LogRecorder log;
    BeginRide();
    const int cash = GetCash();
    Tank().amount = 0.25f * Tank().capacity;
    devtools::RideDriver& driver = devtools::RideDriver::TakeWheel();
    Board(driver);
    AwaitWords("Go To The Nearest Fuel Station", 10);
    Tap("No"); // first a break
    const int commission = Rest(driver);
    AwaitWords("Go To The Nearest Fuel Station", 10);
    Tap("Yes");
    FillUp();
    Drive(driver);
    AwaitWords("Collect", 40);
    const int spent = cash - GetCash();
    EXPECT_EQ(spent, Ride().detours->_petrolBunkController->GetMoneySpentedInFuel());
    TakePay(9000 + commission);
    EXPECT_EQ(log.CountErrors(), 0);
}

} // namespace
} // namespace rides
