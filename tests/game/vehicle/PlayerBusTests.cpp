// The player's bus as it is built, on a plane: its doors, its stops and what it runs into.

#include "game/foundation/Layers.h"
#include "game/vehicle/PlayerBus.h"

#include "engine/World.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"
#include "engine/vehicle/VehicleLights.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/BusSounds.h"
#include "game/vehicle/BusTextScroller.h"
#include "game/vehicle/collisions/PlayerCollisionCounter.h"
#include "game/vehicle/collisions/VehicleCollisionHandler.h"
#include "game/vehicle/passengers/BusPassengerBridgeBase.h"
#include "game/vehicle/passengers/PassengerModuleWrapper.h"
#include "game/vehicle/wipers/WiperRotation.h"
#include "game/world/GivesWay.h"
#include "game/world/vehicles/VehicleClasses.h"

#include <gtest/gtest.h>

using namespace engine;

namespace vehicle {
namespace {

class Rider : public Component, public IPassenger {
    COMPONENT(Rider, Component)
};

COMPONENT_CODE(Rider)

// Knows a stop that puts the bus 5 m ahead.
class StopBridge : public BusPassengerBridgeBase {
    COMPONENT(StopBridge, BusPassengerBridgeBase)

public:
    void SetBusPosition(SceneObject& bus) override { bus.SetPosition(bus.GetPosition() + Vector3{0, 0, 5}); }
};

COMPONENT_CODE(StopBridge)

class PlayerBusTest : public testing::Test {
protected:
    void SetUp() override {
        RegisterBusSounds();
        SceneObject& ground = SceneObject::Create("Ground");
        ground.SetLayer(static_cast<int>(foundation::Layer::Road));
        ground.AddComponent<BoxCollider>().SetBox({0, -0.5f, 0}, {1000, 1, 1000});
        Make({});
    }

    void TearDown() override { World::Clear(); }

    void Make(const world::BusDesign& design) {
        manager = &MakePlayerBus(world::AddBus(SceneObject::Create("Street"), "Bus", {}, design));
        Find();
        World::StepFor(1);
        drive->input.isAutomatic = true;
        drive->input.OnModify.Add([this] {
            drive->input.values.throttle = throttle;
            drive->input.values.brake = brake;
        });
    }

    void Find() {
        bus = manager->busController;
        drive = manager->GetPhysicsController();
        bridge = bus->GetComponentInChildren<BusPassengerBridgeBase>();
        button = bus->GetComponentInChildren<PassengerModuleWrapper>();
    }

    void SetState(BusState state) { bridge->SetBusState(state); }

    float GetLeafTurn() const { return bus->GetObject().FindChild("Body/Front Door/Leaf 1")->GetLocalEulerAngles().y; }

    Ref<PlayerVehicleManager> manager;
    Ref<BusController> bus;
    Ref<VehicleController> drive;
    Ref<BusPassengerBridgeBase> bridge;
    Ref<PassengerModuleWrapper> button;
    float throttle = 0.0f;
    float brake = 0.0f;
};

TEST_F(PlayerBusTest, TheButtonTurnsTheLeavesAndCopiesHaveDoorsOfTheirOwn) {
    manager = &Instantiate(*manager, nullptr);
    const SceneObject& original = bus->GetObject();
    Find();
    manager->GetObject().SetPosition({20, 0, 0});
    World::StepFor(0.5);
    button->OnDoorBtnClicked();
    EXPECT_TRUE(bus->IsDoorOpen()); // from the moment at which it begins to open
    EXPECT_TRUE(bus->HasState(BusState::DoorOpened));
    World::StepFor(0.7);
    EXPECT_GT(GetLeafTurn(), 10);
    EXPECT_LT(GetLeafTurn(), 70);
    World::StepFor(1);
    EXPECT_NEAR(GetLeafTurn(), 82, 0.5f);
    EXPECT_NEAR(original.FindChild("Body/Front Door/Leaf 1")->GetLocalEulerAngles().y, 0, 0.1f);
    bridge->CloseDoor();
    World::StepFor(2);
    EXPECT_FALSE(bus->IsDoorOpen());
    EXPECT_NEAR(GetLeafTurn(), 0, 0.5f);
    EXPECT_TRUE(bus->_doorAudioSource->clip);
}

TEST_F(PlayerBusTest, DoorsObeyTheStop) {
    using enum BusState;
    const Ref<IPassenger> rider = &SceneObject::Create("Rider").AddComponent<Rider>();
    struct Case {
        const char* name;
        BusState state;
        bool canOpen;       // closed, on a marker
        bool canCloseEmpty; // open, one passenger wanted
        bool mustCloseEmpty;
        bool canCloseFull;
        bool mustCloseFull;
    };
    const Case cases[] = {
        {"on the road", None, false, true, true, true, true},
        {"departure", AtStopPoint | AtDeparturePoint, true, false, false, true, true},
        {"terminus", AtStopPoint | AtTerminusPoint, true, true, false, false, false},
        {"on the way", AtStopPoint | AtIntermediatePoint, true, true, true, true, true},
        {"rest stop", AtReststop, true, false, false, false, false},
        {"after the rest", AtReststop | ReadyToLeaveReststop, false, false, false, true, true},
    };
    bus->SetRequiredPassengersCount(1);
    EXPECT_FALSE(bus->CanOpenDoor()) << "away from all markers";
    for (const Case& stop : cases) {
        SCOPED_TRACE(stop.name);
        SetState(stop.state);
        bus->isPassengerDoorOpen = false;
        bus->HandleOnBusStoppedAtStop(true);
        EXPECT_EQ(bus->CanOpenDoor(), stop.canOpen);
        EXPECT_FALSE(bus->CanCloseDoor());
        bus->isPassengerDoorOpen = true;
        EXPECT_FALSE(bus->CanOpenDoor());
        EXPECT_EQ(bus->CanCloseDoor(), stop.canCloseEmpty);
        EXPECT_EQ(bus->NeedToCloseDoor(), stop.mustCloseEmpty);
        bridge->AddPassenger(rider);
        bridge->AddPassenger(rider); // is aboard already
        EXPECT_EQ(bus->GetCurrentPassengerCount(), 1);
        EXPECT_EQ(bus->CanCloseDoor(), stop.canCloseFull);
        EXPECT_EQ(bus->NeedToCloseDoor(), stop.mustCloseFull);
        bridge->RemovePassenger(rider);
    }
    SetState(AtStopPoint);
    bus->isPassengerDoorOpen = false;
    drive->GetBody()->SetVelocity({0, 0, 1.9f / 3.6f});
    EXPECT_TRUE(bus->CanOpenDoor());
    drive->GetBody()->SetVelocity({0, 0, 2.1f / 3.6f});
    EXPECT_FALSE(bus->CanOpenDoor());
}

TEST_F(PlayerBusTest, IsHeldAtItsStopUntilAPedalIsPressedWithTheDoorClosed) {
    drive->engine.Start();
    World::StepFor(2);
    SetState(BusState::AtStopPoint);
    bus->OnBusParkedAtStop(true);
    button->OnDoorBtnClicked();
    throttle = 1;
    World::StepFor(2);
    EXPECT_TRUE(bus->IsHeldAtStop());
    EXPECT_LT(drive->GetSpeed(), 0.001f) << "drives with its doors open";
    throttle = 0;
    button->OnDoorBtnClicked();
    World::StepFor(1);
    EXPECT_TRUE(bus->IsHeldAtStop());
    EXPECT_TRUE(drive->engine.IsRunning());

    brake = 1; // either pedal ends it; the brake doesn't mean backward
    World::StepFor(1);
    EXPECT_FALSE(bus->IsHeldAtStop());
    EXPECT_GE(drive->transmission.GetGear(), 0);
    brake = 0;
    throttle = 1;
    World::StepFor(3);
    EXPECT_GT(drive->GetForwardSpeed(), 1);
}

// It also sells tickets, and he may press it before their page is there.
TEST_F(PlayerBusTest, TheGamepadSwitchesTheEngineOffOnlyWithTheDoorClosed) {
    drive->engine.Start();
    World::StepFor(3);
    Input::InjectGamepad(true);
    for (const bool isOpen : {true, false}) {
        bus->isPassengerDoorOpen = isOpen;
        Input::InjectButton(GamepadButton::North, true);
        World::StepFor(0.1);
        Input::InjectButton(GamepadButton::North, false);
        World::StepFor(0.5);
        EXPECT_EQ(drive->engine.IsIgnitionOn(), isOpen);
    }
    Input::InjectGamepad(false);
}

TEST_F(PlayerBusTest, WipersSweepUntilTheyAreSwitchedOffAndComeToRest) {
    auto& wipers = *bus->GetComponentInChildren<WiperReference>();
    ASSERT_EQ(wipers._wiperAnimations.size(), 2u);
    const SceneObject& arm = *wipers._wiperAnimations.front()->Wiper;
    const Vector3 resting = arm.GetForward(), along = arm.GetUp();
    const auto getTurn = [&] { return Angle(along, arm.GetUp()); };
    const float stroke = wipers._wiperAnimations.front()->WiperSpeed;
    wipers.SwitchOn(true);
    float farthest = 0.0f, least = 180.0f;
    for (float time = 0.0f; time < 6 * stroke; time += 0.05f) {
        World::StepFor(0.05);
        farthest = std::max(farthest, getTurn());
        least = time > 1.5f * stroke ? std::min(least, getTurn()) : least;
    }
    EXPECT_NEAR(farthest, 90.0f, 3.0f);
    EXPECT_LT(least, 6.0f) << "it has come back on its way";
    wipers.SwitchOn(false);
    World::StepFor(stroke + 0.1);
    EXPECT_LT(getTurn(), 0.1f);
    EXPECT_GT(Dot(resting, arm.GetForward()), 0.999f) << "it stays on the glass";
}

TEST_F(PlayerBusTest, HeadLampsGoOutWithTheEngineAndComeBackWithIt) {
    VehicleLights& lights = *bus->GetComponent<VehicleLights>();
    const VehicleLamp& lamp = *lights.lowBeams.lamps.front();
    drive->engine.Start();
    World::StepFor(2);
    EXPECT_GT(lamp.GetLevel(), 0.0f) << "glows by day";
    EXPECT_LT(lamp.GetLevel(), 0.5f);
    lights.lowBeams.SetOn(true);
    EXPECT_FLOAT_EQ(lamp.GetLevel(), 1.0f);
    drive->engine.Stop();
    World::StepFor(0.1);
    EXPECT_FLOAT_EQ(lamp.GetLevel(), 0.0f);
    drive->engine.Start();
    World::StepFor(2);
    EXPECT_FLOAT_EQ(lamp.GetLevel(), 1.0f);
}

TEST_F(PlayerBusTest, IsPutIntoItsPlaceOnceAndNeverLeftFrozen) {
    bridge->Destroy();
    World::Step();
    bus->busPassengerBridge = &bus->GetObject().FindChild("Passengers")->AddComponent<StopBridge>();
    const float start = bus->GetObject().GetPosition().z;
    LogRecorder log;
    bus->SetBusPosition();
    bus->SetBusPosition();
    EXPECT_TRUE(log.Contains("SetBusPosition() called while a move is already running - ignored."));
    World::StepFor(0.5);
    EXPECT_NEAR(bus->GetObject().GetPosition().z, start + 5, 0.01f);
    EXPECT_TRUE(bus->IsHeldAtStop());

    bus->SetEnabled(false); // lets go
    bus->SetEnabled(true);
    bus->SetBusPosition();
    bus->StopAllRoutines();
    World::Step();
    EXPECT_FALSE(drive->GetBody()->IsKinematic());
    button->OnDoorBtnClicked();
    EXPECT_TRUE(bus->IsDoorOpen()) << "dead doors after it was switched off and on";
}

TEST_F(PlayerBusTest, OnlyWhatThePlayerRunsIntoCounts) {
    std::vector<int> layers;
    manager->playerCollisionCounter->OnPlayerCollisionEvent.Add([&](int layer) { layers.push_back(layer); });
    Contact contact; // the last one
    // Each time another car, which looks where it drives.
    const auto touch = [&](float z, Vector3 normal, Vector3 busVelocity, Vector3 carVelocity) {
        SceneObject& car = SceneObject::Create("Car");
        car.SetLayer(static_cast<int>(foundation::Layer::AIVehicle));
        const Ref<Body> carBody = &car.AddComponent<Body>();
        if (carVelocity.Length() > 0) {
            car.SetRotation(Quaternion::LookRotation(carVelocity));
        }
        throttle = busVelocity.Length() > 0 ? 0.5f : 0.0f;
        World::StepFor(0.1);
        drive->GetBody()->SetVelocity(busVelocity);
        carBody->SetVelocity(carVelocity);
        contact = {};
        contact.otherBody = carBody;
        contact.otherObject = &car;
        contact.relativeVelocity = carVelocity - busVelocity;
        contact.points.push_back({bus->GetObject().TransformPoint({0, 1, z}), normal});
        manager->vehicleCollisionHandler->OnCollisionEnterHandler.Raise(contact);
        return layers.size();
    };
    const Vector3 ahead = Vector3::Forward();
    EXPECT_EQ(touch(-6, ahead, {}, ahead * 10), 0u) << "hit from behind";
    EXPECT_EQ(touch(6, -ahead, {}, -ahead * 10), 0u) << "hit while standing";
    contact.otherBody->SetVelocity({});
    drive->GetBody()->SetVelocity(ahead * 2);
    manager->vehicleCollisionHandler->OnCollisionEnterHandler.Raise(contact);
    EXPECT_TRUE(layers.empty()) << "he drives on past who has run into him";
    EXPECT_EQ(touch(6, -ahead, ahead * 10, {}), 1u);
    EXPECT_EQ(touch(6, -ahead, ahead * 10, {}), 1u) << "counts twice within five seconds";
    drive->GetBody()->SetVelocity({});
    World::StepFor(5.2);
    EXPECT_EQ(touch(6, -ahead, ahead * 10, {}), 2u);
    drive->GetBody()->SetVelocity({});
    World::StepFor(5.2);
    const Vector3 toTheLeft{-1, 0, 0};
    EXPECT_EQ(touch(6, toTheLeft, {0.3f, 0, 10}, -ahead * 10), 2u) << "a lorry that comes along brushes by";
    EXPECT_EQ(touch(6, {1, 0, -0.04f}, ahead * 0.9f, ahead * 5), 2u) << "somebody scrapes past him as he halts";
    EXPECT_EQ(layers, std::vector<int>(2, static_cast<int>(foundation::Layer::AIVehicle)));
}

TEST_F(PlayerBusTest, LightThingsGiveWay) {
    SceneObject& scooter = SceneObject::Create("Scooter");
    scooter.SetLayer(static_cast<int>(foundation::Layer::Environment));
    scooter.AddComponent<BoxCollider>().SetBox({0, 0.6f, 0}, {0.7f, 1.1f, 1.8f});
    scooter.SetPosition({0, 0, 14});
    scooter.AddComponent<world::GivesWay>().mass = 110;
    drive->engine.Start();
    World::StepFor(2);
    drive->GetBody()->SetVelocity({0, 0, 8});
    throttle = 0.5f;
    float fastest = 0.0f;
    World::StepFor(3, [&] {
        fastest = std::max(fastest, drive->GetForwardSpeed());
        return false;
    });
    EXPECT_GT(scooter.GetPosition().z, 20);
    EXPECT_GT(drive->GetForwardSpeed(), 6);
    EXPECT_LT(fastest, 10) << "the hit drives it on";
}

// Else a key that brakes the one gently throws the passengers of the other down.
TEST_F(PlayerBusTest, LightAndHeavyBusesBrakeAlike) {
    std::vector<float> braked; // m/s²
    for (const float mass : {7'600.0f, 14'600.0f}) {
        manager->GetObject().Destroy();
        Make({.name = Format("Bus of {0} kg", mass), .mass = mass});
        drive->engine.Start();
        throttle = 1.0f;
        ASSERT_TRUE(World::StepFor(60, [this] { return drive->GetSpeed() > 12.0f; }));
        throttle = 0.0f;
        brake = 0.6f;
        World::StepFor(0.3);
        const float before = drive->GetSpeed();
        World::StepFor(1);
        braked.push_back(before - drive->GetSpeed());
        brake = 0.0f;
    }
    EXPECT_GT(braked[0], 3.0f);
    EXPECT_NEAR(braked[0], braked[1], 0.6f);
}

TEST_F(PlayerBusTest, ParkedVehiclesDontTurnTheBusOver) {
    struct Parked {
        world::VehicleKind kind;
        float turn; // degrees
    };
    drive->engine.Start();
    for (const Parked& parked : {Parked{world::VehicleKind::Van, 90}, Parked{world::VehicleKind::Bus, 0},
                                 Parked{world::VehicleKind::Truck, 20}}) {
        const Vector3 ahead = bus->GetObject().GetPosition() + Vector3{-0.6f, 0, 18};
        SceneObject& lorry = SceneObject::Create("Lorry");
        lorry.SetLayer(static_cast<int>(foundation::Layer::Environment));
        lorry.SetPose({ahead.x, 0, ahead.z}, Quaternion::Euler(0, parked.turn, 0));
        const world::ColliderBox box = world::GetVehicleBox(parked.kind);
        lorry.AddComponent<BoxCollider>().SetBox(box.center, box.size);
        lorry.AddComponent<world::GivesWay>().mass = world::VehicleClasses::Get(parked.kind).mass;
        drive->GetBody()->SetVelocity({0, 0, 85 / 3.6f});
        float steepest = 1.0f;
        World::StepFor(6, [&] {
            steepest = std::min(steepest, bus->GetObject().GetUp().y);
            return false;
        });
        EXPECT_GT(steepest, 0.8f) << ToText(parked.kind);
        lorry.Destroy();
        drive->GetBody()->Teleport({}, Quaternion::Identity());
    }
}

// It comes in from the edge that it runs away from, and is never gone for longer than the gap.
TEST_F(PlayerBusTest, TextRunsAlongTheSignInBothDirections) {
    BusTextScroller& sign = BusTextScroller::Of(bus->GetObject());
    for (const float direction : {-1.0f, 0.0f}) {
        sign.SetDirection(direction);
        sign.SetText("CHENNAI – SALEM");
        const float start = sign.GetPlace();
        EXPECT_EQ(start == sign.displayWidth, direction < 0) << "else it lies before the left edge";
        World::StepFor(1);
        const float way = sign.GetPlace() - start;
        EXPECT_NEAR(way, direction < 0 ? -0.6f : 0.6f, 0.05f);
        sign.SetPaused(true);
        const float halted = sign.GetPlace();
        World::StepFor(0.5);
        EXPECT_EQ(sign.GetPlace(), halted);
        sign.SetPaused(false);
        sign.SetSpeed(-3); // a speed has no direction
        int wraps = 0;
        for (float last = sign.GetPlace(); wraps < 3; last = sign.GetPlace()) {
            World::Step();
            ASSERT_LT(std::abs(sign.GetPlace()), 5);
            wraps += (sign.GetPlace() > last) == (direction < 0) ? 1 : 0;
        }
        sign.SetSpeed(0.6f);
    }
    EXPECT_EQ(&BusTextScroller::Of(bus->GetObject()), &sign);
}

} // namespace
} // namespace vehicle
