// The player's bus runs into a vehicle that can't get out of its way.

#include "game/vehicle/BusSounds.h"
#include "game/vehicle/PlayerBus.h"
#include "tests/game/ai_vehicles/VehicleTest.h"

#include <algorithm>

using namespace engine;
using foundation::Layer;
using world::VehicleKind;

namespace ai_vehicles {
namespace {

struct Crash {
    // Also decides how far back the wall stands, through the length of its box.
    VehicleKind kind;
    float turn;  // degrees
    float aside; // metres
    float kmh;
    float width; // metres, of the wall or tree behind it
};

// Each Crash in the list at the end becomes a test of its own.
class CrashTest : public VehicleTest, public testing::WithParamInterface<Crash> {};

TEST_P(CrashTest, NobodySinksIntoTheRoadAndTheBusBacksOff) {
    const Crash& crash = GetParam();
    vehicle::RegisterBusSounds();
    const auto drive =
        vehicle::MakePlayerBus(world::AddBus(SceneObject::Create("Street"), "Bus")).GetPhysicsController();
    drive->engine.Start();
    float pedals = 0.0f; // throttle, or below 0 the brake
    // The handler holds references to pedals and drive, so a later change of pedals reaches the
    // bus without adding it again. One signed number means that throttle and brake are never
    // pressed together.
    drive->input.OnModify.Add([&] {
        drive->input.values.throttle = std::max(pedals, 0.0f);
        drive->input.values.brake = std::max(-pedals, 0.0f);
    });
    const float length = world::GetVehicleBox(crash.kind).size.z;
    const SceneObject& hit = Add(crash.kind, {crash.aside, 0, 20}, crash.turn).GetObject();
    // Stands 2 m plus the vehicle's length beyond the vehicle's own position, so that it can't
    // simply be pushed away down the road.
    AddBox(Layer::Environment, {0.5f, 3, 22 + length}, {crash.width, 8, 0.5f});
    World::StepFor(2.5);

    const SceneObject& bus = drive->GetObject();
    // Worst values over all presses: a vehicle that sinks and comes up again still fails. They
    // start at upright and road level.
    float steepest = 1.0f, deepest = 0.0f;
    const auto press = [&](float pedal, double seconds) {
        pedals = pedal;
        World::StepFor(seconds, [&] {
            steepest = std::min(steepest, bus.GetUp().y);
            deepest = std::min(deepest, hit.GetPosition().y);
            return false;
        });
    };
    // Sets the speed at once, as the 20 m to the vehicle are short for a run-up; 50 km/h gives
    // 13.9 m/s.
    drive->GetBody()->SetVelocity({0, 0, crash.kmh / 3.6f});
    press(1, 5);
    press(-1, 3);
    press(0, 0.5);
    // A copy taken after the pedals were released, so only the last press counts towards the 10 m
    // backwards.
    const Vector3 crashed = bus.GetPosition();
    press(-1, 5);
    EXPECT_GT(deepest, -0.3f);
    // An up.y of 0.8 is a tilt of about 37 degrees.
    EXPECT_GT(steepest, 0.8f);
    EXPECT_LT(bus.GetPosition().z, crashed.z - 10.0f);
}

INSTANTIATE_TEST_SUITE_P(Crashes, CrashTest,
                         testing::Values(Crash{VehicleKind::ThreeWheeler, 50, 0, 50, 20},
                                         Crash{VehicleKind::Scooter, 50, 0, 30, 20},
                                         Crash{VehicleKind::Van, 0, 0, 70, 0.5f}));

} // namespace
} // namespace ai_vehicles
