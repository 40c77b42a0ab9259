// What vehicles see of what stands around them.

#include "engine/assets/Resources.h"
#include "engine/vehicle/VehicleController.h"
#include "game/ai_vehicles/senses/VehiclePerceptionManager.h"
#include "tests/game/ai_vehicles/VehicleTest.h"

#include <functional>

namespace ai_vehicles {
namespace {

using engine::infinity;
using engine::Vector3;
using foundation::Layer;
using world::VehicleKind;

class SenseTest : public VehicleTest {
protected:
    // Lets the sensors work for some steps first, as nothing put into the world before them has
    // been looked at yet. The result is a reference, so it has to be read while the car exists.
    static const VehiclePerception& Look(PhysicsVehicleController& car, int frames = 5) {
        Step(frames);
        return car.GetComponent<VehicleSensor>()->GetPerception();
    }
};

// The saloon is 4.3 m long and 1.7 m wide.
TEST_F(SenseTest, EachThingIsSeenWhereItIs) {
    // place puts the thing into the world, distance picks the value to be checked from what the
    // car sees.
    struct Case {
        const char* what;
        std::function<void()> place;
        std::function<float(const VehiclePerception&)> distance;
        float expected;
    };
    const auto ahead = [](const VehiclePerception& seen) { return seen.Forward.Distance; };
    const auto right = [](const VehiclePerception& seen) { return seen.RightDistance; };
    // Distances are from edge to edge. Half a saloon is 2.15 m, so the car at 12.3 is 12.3 - 4.3 =
    // 8 m ahead. The walker is 7.15 - 0.2 - 2.15 = 4.8 m away, the wall 10.15 - 1 - 2.15 = 7 m,
    // and the car beside it 3.5 - 1.7 = 1.8 m.
    const Case cases[] = {
        {"a free road", [] {}, ahead, infinity},
        {"a car ahead", [] { Add(VehicleKind::Saloon, {0, 0, 12.3f}); }, ahead, 8},
        {"a scooter that it touches", [] { Add(VehicleKind::Scooter, {0.5f, 0, 2.9f}); }, ahead, 0.05f},
        {"a car in the next lane", [] { Add(VehicleKind::Saloon, {3.5f, 0, 8}); }, ahead, infinity},
        {"a car beside it", [] { Add(VehicleKind::Saloon, {3.5f, 0, 2}); }, right, 1.8f},
        {"nobody beside it", [] { Add(VehicleKind::Saloon, {-3.5f, 0, 2}); }, right, infinity},
        {"a car behind", [] { Add(VehicleKind::Saloon, {0, 0, -7.3f}); },
         [](const VehiclePerception& seen) { return seen.Rear.Distance; }, 3},
        {"a walker", [] { AddBox(Layer::Pedestrian, {1.5f, 1, 7.15f}, {0.4f, 1.8f, 0.4f}); },
         [](const VehiclePerception& seen) { return seen.Pedestrian.Distance; }, 4.8f},
        {"a wall", [] { AddBox(Layer::Environment, {0, 1, 10.15f}, {8, 2, 2}); },
         [](const VehiclePerception& seen) { return seen.Obstacle.Distance; }, 7},
        {"a wall is no vehicle", [] { AddBox(Layer::Environment, {0, 1, 10.15f}, {8, 2, 2}); }, ahead, infinity},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        // This test removes nothing itself, so it relies on SetUp to begin anew for each case. The
        // test framework has already called it once by then.
        SetUp();
        PhysicsVehicleController& car = Add(VehicleKind::Saloon);
        each.place();
        const float distance = each.distance(Look(car));
        // An infinite distance means that nothing was seen, and can't be checked with a tolerance.
        if (each.expected == infinity) {
            EXPECT_EQ(distance, infinity);
        } else {
            EXPECT_NEAR(distance, each.expected, 0.15f);
        }
    }
}

TEST_F(SenseTest, ItNamesWhoIsAheadAndHowFastHeComes) {
    PhysicsVehicleController& car = Add(VehicleKind::Saloon);
    PhysicsVehicleController& other = Add(VehicleKind::Bus, {0, 0, 25}, 180);
    car.GetComponent<VehicleSensor>()->SetDriveState(0, 1, 30, 0, false, {}, false);
    Command(other, vehicle::DriveCommand::ForwardTo({0, 0, -100}, {0, 0, -200}, 4));
    // The bus gets its speed at once, while the command keeps it going, so it needn't speed up
    // first.
    other.SetVelocity({0, 0, -4}, {});
    const PerceptionHit& hit = Look(car).Forward;
    EXPECT_EQ(hit.Class, ObstacleClass::Vehicle);
    EXPECT_EQ(hit.OtherVehicleId, other.GetVehicleId());
    // The car itself stands, so the bus's 4 m/s are the whole closing speed.
    EXPECT_NEAR(hit.ClosingSpeed, 4, 0.1f);
    EXPECT_LT(hit.Heading.z, -0.99f);

    // Time passes without another SetDriveState. The bus covers less than 3 m of its 25 meanwhile
    // and is still ahead, so it can't be what is then reported behind the car.
    const double until = engine::Time::GetNow() + 0.6;
    while (engine::Time::GetNow() < until) {
        Step();
    }
    EXPECT_EQ(Look(car).Rear.Class, ObstacleClass::Static) << "where nobody looks somebody may stand";
}

TEST_F(SenseTest, NeighboursCountThePlayerAndComeByDistance) {
    const auto data = engine::Resources::Load<foundation::RuntimePlayerData>("Ride/Player");
    // The player's bus is a mere box without a controller. It counts because the player data
    // points to it.
    engine::SceneObject& bus = AddBox(Layer::Player, {20, 1, 0}, {2.5f, 3, 12});
    data->SetPlayer(&bus);
    PhysicsVehicleController& car = Add(VehicleKind::Saloon);
    PhysicsVehicleController& near = Add(VehicleKind::Scooter, {5, 0, 0});
    Add(VehicleKind::Scooter, {0, 0, 200});
    Look(car);
    // There is room for more than are expected, so the count of 2 isn't just the end of the array.
    // The scooter 200 m away is left out.
    std::array<foundation::NearbyEntityHit, 8> hits;
    const SensorId id = car.GetComponent<VehicleSensor>()->GetSensorId();
    EXPECT_EQ(VehiclePerceptionManager::GetInstance()->GetNeighbours(id, hits), 2);
    EXPECT_EQ(hits[0].EntityId, near.GetEntityId());
    // The player's bus goes by its object's instance id, the scooter by its entity id.
    EXPECT_EQ(hits[1].EntityId, bus.GetInstanceId());
    // Other tests load the same asset, and it would go on pointing to this bus.
    data->ResetData();
}

TEST_F(SenseTest, EachHornAsksTheNextVehicleOnItsWay) {
    const auto data = engine::Resources::Load<foundation::RuntimePlayerData>("Ride/Player");
    engine::SceneObject& bus = AddBox(Layer::Player, {0, 1, 0}, {2.5f, 3, 12});
    auto& controller = bus.AddComponent<engine::VehicleController>();
    data->SetPlayer(&bus);
    std::vector<PhysicsVehicleController*> cars;
    // Two cars in the player's lane, the farther one first, and a third in the next lane that is
    // nearest of all but not in the way.
    for (const Vector3 place : {Vector3{0, 0, 25}, Vector3{0.5f, 0, 15}, Vector3{3.5f, 0, 10}}) {
        cars.push_back(&Add(VehicleKind::Saloon, place));
        cars.back()->SetVelocity({0, 0, 5}, {});
        Command(*cars.back(), vehicle::DriveCommand::ForwardTo({place.x, 0, 900}, {place.x, 0, 990}, 5));
    }
    // Sounds the horn for 8 steps, notes who is asked, and lets go for another 8 so that the next
    // call counts as a new one.
    const auto hoot = [&] {
        std::vector<bool> asked;
        for (const bool sounds : {true, false}) {
            for (int i = 0; i < 8; ++i) {
                controller.input.values.horn = sounds;
                Step();
            }
            for (PhysicsVehicleController* car : cars) {
                asked.push_back(car->GetComponent<VehicleSensor>()->GetPerception().NeedToGiveWayForPlayer);
            }
        }
        // Both rounds were noted, 6 answers for 3 cars. The first 3, taken while the horn sounded,
        // are kept.
        asked.resize(cars.size());
        return asked;
    };
    EXPECT_EQ(hoot(), (std::vector<bool>{false, true, false}));
    // The second hoot passes over the car that was asked before and goes to the next one in the
    // lane.
    EXPECT_EQ(hoot(), (std::vector<bool>{true, false, false}));
    data->ResetData();
}

} // namespace
} // namespace ai_vehicles
