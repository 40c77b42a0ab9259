// A player who takes the wheel again while the bus drives by itself.

#include "engine/vehicle/VehicleModules.h"
#include "tests/rides/WholeRide.h"

namespace rides {
namespace {

class HandOver : public WholeRide {
protected:
    // Metres from the bus to the nearest part of a way.
    static float MeasureOff(const std::vector<Vector3>& way) {
        const Vector3 bus = Bus().GetObject().GetPosition();
        float nearest = infinity;
        for (std::size_t i = 1; i < way.size(); ++i) {
            const Vector3 part = way[i] - way[i - 1];
            const float share = Clamp01(Dot(bus - way[i - 1], part) / std::max(Dot(part, part), 0.01f));
            nearest = std::min(nearest, Distance(bus, way[i - 1] + part * share));
        }
        return nearest;
    }
    static bool IsFilmed() { return Ride().attention->IsTakenBy(gameflow::Distraction::Cinematic); }
    // Film it until it drives straight on, and gets faster.
    static void WatchItDrive(gameflow::RideDriver& driver) {
        const VehicleController& bus = *Ride().bus->GetVehicleController();
        PressKey(Key::Y);
        ASSERT_TRUE(IsFilmed());
        Await("the bus drives straight on", 200, [&] {
            return bus.GetForwardSpeed() > 9.0f && std::abs(bus.steering.GetAngle()) < 1.0f &&
                   driver.GetBrake() == 0.0f;
        });
    }
};

TEST_F(HandOver, WhoTouchesTheWheelInABendIsStillOnHisWayWhenHeLooksUp) {
    gameflow::RideDriver& driver = SetOut("ride.curated 1"); // it turns off in its first town
    const VehicleController& bus = *Ride().bus->GetVehicleController();
    Await("the bus is in a bend", 400,
          [&] { return std::abs(bus.steering.GetAngle()) > 8.0f && bus.GetForwardSpeed() > 4.0f; });
    std::vector<Vector3> way{Bus().GetObject().GetPosition()};
    way.insert(way.end(), driver.GetWayAhead().begin(), driver.GetWayAhead().end());
    PressKey(Key::Y);
    ASSERT_TRUE(IsFilmed());
    const Key intoBend = bus.steering.GetAngle() < 0.0f ? Key::A : Key::D;
    Input::InjectKey(intoBend, true);
    Wait(0.3);
    Input::InjectKey(intoBend, false);
    EXPECT_FALSE(IsFilmed());
    EXPECT_FALSE(driver.HasWheel());
    float farthest = 0.0f;
    World::StepFor(3, [&] {
        farthest = std::max(farthest, MeasureOff(way));
        return false;
    });
    EXPECT_LT(farthest, 2.0f);

    Input::InjectKey(Key::A, true);
    Await("the player steers", 2.5, [&] { return !driver.IsActiveAndEnabled(); });
    Input::InjectKey(Key::A, false);
}

TEST_F(HandOver, WhoStepsOnTheThrottleIsNotBrakedForWhatIsAhead) {
    StartGame();
    TakeJob();
    Boot();
    StartEngine();
    gameflow::RideDriver& driver = gameflow::RideDriver::TakeWheel();
    const VehicleController& bus = *Ride().bus->GetVehicleController();
    Await("the bus brakes before the stand", 120,
          [&] { return driver.GetBrake() > 0.2f && bus.GetForwardSpeed() > 2.0f; });
    driver.GiveBack();
    Wait(0.1);
    EXPECT_GT(bus.input.GetBrake(), 0.1f) << "he may not have looked yet";
    Input::InjectKey(Key::W, true);
    Wait(0.3);
    EXPECT_EQ(bus.input.GetBrake(), 0.0f);
    Input::InjectKey(Key::W, false);
}

TEST_F(HandOver, WhoSetsTheCruiseControlAtOnceKeepsIt) {
    gameflow::RideDriver& driver = SetOutOnJob();
    const CruiseControl& cruise = *Bus().GetComponent<CruiseControl>();
    for (const float glance : {0.0f, 2.0f}) { // seconds
        WatchItDrive(driver);
        PressKey(Key::V);
        Wait(glance);
        PressKey(Key::B);
        EXPECT_TRUE(cruise.IsOn());
        Wait(2.0);
        EXPECT_TRUE(cruise.IsOn()) << glance;
    }
}

TEST_F(HandOver, WhoIndicatesAtOnceGoesOnIndicating) {
    gameflow::RideDriver& driver = SetOutOnJob();
    const VehicleLights& lights = *Bus().GetComponent<VehicleLights>();
    Await("the bus indicates", 60, [&] { return lights.BlinksLeft() || lights.BlinksRight(); });
    const bool hisIsLeft = lights.BlinksRight();
    driver.GiveBack();
    PressKey(hisIsLeft ? Key::Z : Key::X);
    Await("the player drives", 20, [&] { return !driver.IsActiveAndEnabled(); });
    EXPECT_TRUE(hisIsLeft ? lights.BlinksLeft() : lights.BlinksRight());
}

TEST_F(HandOver, WhoTurnsTheWheelForAMomentChangesLanesAndTheBusGetsNoFaster) {
    gameflow::RideDriver& driver = SetOutOnJob();
    const VehicleController& bus = *Ride().bus->GetVehicleController();
    WatchItDrive(driver);
    PressKey(Key::V);
    const float speed = bus.GetForwardSpeed();
    Wait(1.0);
    EXPECT_TRUE(driver.IsActiveAndEnabled()) << "he may not have looked yet";
    EXPECT_LT(bus.GetForwardSpeed(), speed + 0.3f);
    Input::InjectKey(Key::D, true);
    Wait(0.4);
    Input::InjectKey(Key::D, false);
    EXPECT_FALSE(driver.IsActiveAndEnabled()) << "it steers back";
}

} // namespace
} // namespace rides
