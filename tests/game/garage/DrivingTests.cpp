// The buses of the catalogue, each built by its id and driven over a plane.

#include "engine/World.h"
#include "engine/physics/Collider.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/foundation/Layers.h"
#include "game/garage/GarageHelper.h"
#include "game/garage/VehicleBuilder.h"
#include "game/vehicle/PlayerVehicleManager.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>

using namespace engine;

namespace garage {
namespace {

// Half a minute with the foot down, and then on the reserve for as long as it lasts.
struct Trial {
    float secondsTo40 = 0.0f;  // km/h
    float topSpeed = 0.0f;     // km/h
    float fuelShare = 0.0f;    // of the tank
    float wayOnReserve = 0.0f; // metres
};

Trial Drive(const VehicleSO& model) {
    World::Clear();
    SceneObject& ground = SceneObject::Create("Ground");
    ground.SetLayer(static_cast<int>(foundation::Layer::Road));
    // The box is 1 high and its centre is at -0.5, which puts the surface at height 0.
    ground.AddComponent<BoxCollider>().SetBox({0, -0.5f, 0}, {100, 1, 20000});
    VehicleBuilder& builder = SceneObject::Create("Yard").AddComponent<VehicleBuilder>();
    const VehicleBuildSaveData build = model.GenerateBaseTruck();
    EXPECT_TRUE(builder.Build(TruckResourcePathManager::GenerateTruckBuilderInput(build)));
    VehicleValues values;
    GarageHelper::SetEngingeAndTransmissionValues(build, values);
    auto& bus = *builder.GetLoadedTruck()->GetComponent<vehicle::PlayerVehicleManager>();
    // Engine, gearbox and tank get the values of the catalogue's build here. It comes before the
    // tank is filled, as the amount is taken from the capacity.
    bus.UpdateTruckValues(values.engineValues, values.transmissionValue, values.fuelConsumptionMultiplier,
                          values.tankCapacity);
    VehicleController& drive = *bus.GetPhysicsController();
    FuelTank& tank = *drive.GetComponent<FuelTank>();
    tank.amount = tank.capacity;
    drive.input.isAutomatic = true;
    float allowed = infinity; // m/s
    // Captures `allowed` by reference, so the later change to 16 takes effect without another
    // listener. While it is infinite the throttle stays fully open; after that it opens and closes
    // around the allowed speed.
    drive.input.OnModify.Add([&] { drive.input.values.throttle = drive.GetSpeed() < allowed ? 1.0f : 0.0f; });
    drive.engine.Start();
    Trial run;
    for (int tenth = 0; tenth < 300; ++tenth) {
        World::StepFor(0.1);
        // 0 stands for "not reached yet", so only the first time counts. A bus that never gets to
        // 40 km/h keeps the 0 and fails the lower bound of 4 seconds in the test.
        if (run.secondsTo40 == 0 && drive.GetSpeed() > 40 / 3.6f) {
            run.secondsTo40 = 0.1f * static_cast<float>(tenth);
        }
    }
    run.topSpeed = drive.GetSpeed() * 3.6f;
    run.fuelShare = 1.0f - tank.GetShare();

    tank.amount = FuelTank::reserve * tank.capacity;
    // 16 m/s is 57.6 km/h, a steady pace instead of full throttle for the way on the reserve.
    allowed = 16.0f;
    const Vector3 begin = drive.GetObject().GetPosition();
    // Ends as soon as the engine stops for want of fuel, and after ten minutes at the latest. At
    // 16 m/s that is about 9.6 kilometres, well above the 2000 metres asked for.
    World::StepFor(600, [&] { return !drive.engine.IsRunning(); });
    run.wayOnReserve = Distance(drive.GetObject().GetPosition(), begin);
    World::Clear();
    return run;
}

TEST(Driving, EveryBusOfTheCatalogueDrivesAndDearerClassesAreQuicker) {
    std::map<BusType, float> slowest; // seconds
    for (const Ref<VehicleSO>& model : GarageInfo::Get().truckInfo->vehicleSOs) {
        SCOPED_TRACE(model->vehicleName);
        const Trial trial = Drive(*model);
        EXPECT_GT(trial.secondsTo40, 4);
        EXPECT_LT(trial.secondsTo40, 12);
        EXPECT_GT(trial.topSpeed, 62);
        EXPECT_LT(trial.fuelShare, 0.05f) << "a tank doesn't last for a ride";
        EXPECT_GT(trial.wayOnReserve, 2000) << "whoever has run dry does so again before a station comes";
        // A class that isn't in the map yet starts at 0, so the first trial always replaces it.
        slowest[model->truckType] = std::max(slowest[model->truckType], trial.secondsTo40);
    }
    // Asserted, because reading a missing class with `[]` would add it with 0 seconds and make the
    // comparisons below meaningless. They compare the slowest bus of each class, so a quick model
    // can't hide a slow one.
    ASSERT_EQ(slowest.size(), 4u);
    EXPECT_GT(slowest[BusType::Economy], slowest[BusType::Comfort]);
    EXPECT_GT(slowest[BusType::Comfort], slowest[BusType::Premium]);
    EXPECT_GT(slowest[BusType::Premium], slowest[BusType::Luxury]);
}

} // namespace
} // namespace garage
