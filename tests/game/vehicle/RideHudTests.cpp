// The HUD of a ride as its player uses it, on a plane.

#include "game/foundation/Layers.h"
#include "game/vehicle/hud/RideHud.h"

#include "engine/core/Time.h"
#include "engine/device/Window.h"
#include "engine/physics/Physics.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "engine/vehicle/VehicleLights.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/ui/Theme.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/messages/RideMessages.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/BusDials.h"
#include "game/vehicle/BusEvents.h"
#include "game/vehicle/PlayerBus.h"
#include "game/vehicle/hud/BoardingScreenController.h"
#include "game/vehicle/hud/BusHUDController.h"
#include "game/vehicle/hud/CameraUIController.h"
#include "game/vehicle/hud/CityWelcome.h"
#include "game/vehicle/hud/CruiseControlManager.h"
#include "game/vehicle/hud/GPSUIController.h"
#include "game/vehicle/hud/GearKnob.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/HudSpriteLoader.h"
#include "game/vehicle/hud/PassengerDetailsController.h"
#include "game/vehicle/hud/TimerController.h"
#include "game/vehicle/hud/TimerUI.h"
#include "game/vehicle/input/CustomMobileVehicleInputProvider.h"
#include "game/vehicle/lights/CabinLightManager.h"
#include "game/vehicle/mirrors/MirrorRefereces.h"
#include "game/vehicle/passengers/BusPassengerBridgeBase.h"
#include "tests/game/ui/Player.h"

using namespace engine;
using player::GetMiddle;
using player::Sees;
using player::Wait;

namespace vehicle {
namespace {

class Traveller : public Component, public IPassenger {
    COMPONENT(Traveller, Component)
};

COMPONENT_CODE(Traveller)

void Press(Key key) {
    Input::InjectKey(key, true);
    World::Step();
    World::Step();
    Input::InjectKey(key, false);
    Wait();
}

class RideHudTest : public testing::Test {
protected:
    void SetUp() override {
        Scenes::Register({.buildIndex = 901, .name = "hud", .build = [](Scene& scene) {
                              SceneObject& ground = scene.AddObject("Ground");
                              ground.SetLayer(static_cast<int>(foundation::Layer::Road));
                              ground.AddComponent<BoxCollider>().SetBox({0, -0.5f, 0}, {1000, 1, 1000});
                              MakePlayerBus(world::AddBus(scene.AddObject("Street"), "Bus"));
                              AddRideHud(scene);
                              ui::AddRideMessages(scene);
                          }});
        Scenes::Load("hud");
        Wait(1);
        hud = Scenes::FindFirst<HUDController>();
        way = Scenes::FindFirst<BusHUDController>();
        boarding = Scenes::FindFirst<BoardingScreenController>();
        bus = Scenes::FindFirst<BusController>();
        drive = bus->GetComponent<VehicleController>();
        EXPECT_FALSE(Sees("km/h")) << "shows something before there is a ride";
        BeginRide(
            *hud, *drive,
            {.source = "Chennai", .destination = "Salem", .distance = 4200, .duration = 100, .passengerCount = 2});
    }

    void TearDown() override { World::Clear(); }

    // As a stand does it.
    void StopAtStand() {
        bus->AddBusState(BusState::AtStopPoint | BusState::AtDeparturePoint);
        bus->SetRequiredPassengersCount(2);
        bus->HandleOnBusStoppedAtStop(true);
    }

    void BuildWallAhead() {
        SceneObject& wall = SceneObject::Create("Wall");
        wall.SetLayer(static_cast<int>(foundation::Layer::Environment));
        wall.AddComponent<BoxCollider>().SetBox({0, 2, 0}, {8, 4, 1});
        wall.SetPosition(drive->GetObject().GetPosition() + drive->GetObject().GetForward() * 9.0f);
    }

    void Board() { bus->busPassengerBridge->AddPassenger(&SceneObject::Create("Traveller").AddComponent<Traveller>()); }

    Ref<HUDController> hud;
    Ref<BusHUDController> way;
    Ref<BoardingScreenController> boarding;
    Ref<BusController> bus;
    Ref<VehicleController> drive;
};

TEST_F(RideHudTest, TheStartButtonStandsAloneUntilAnythingStartsTheEngine) {
    int starts = 0;
    hud->OnInitialEngineStart.Add([&starts] { ++starts; });
    for (const bool byKey : {false, true}) {
        SCOPED_TRACE(byKey ? "key" : "button");
        starts = 0;
        drive->engine.Stop();
        hud->SetHUDStatus(HUDStatus::OnlyEngineStartBtnShow);
        hud->SetHUDStatus(false); // a pause
        EXPECT_FALSE(Sees("Start engine"));
        hud->SetHUDStatus(true);
        Wait();
        EXPECT_TRUE(Sees("Start engine"));
        EXPECT_FALSE(Sees("km/h"));
        byKey ? Press(Key::E) : player::Tap("Start engine");
        Wait(1.5);
        EXPECT_TRUE(drive->engine.IsRunning());
        EXPECT_FALSE(Sees("Start engine"));
        EXPECT_TRUE(Sees("km/h"));
        drive->engine.Stop();
        drive->engine.Start();
        Wait(1.5);
        EXPECT_EQ(starts, 1);
    }
}

TEST_F(RideHudTest, OnlyWhoDoesntDriveOffIsToldHow) {
    StopAtStand();
    hud->SetHUDStatus(HUDStatus::OnlyEngineStartBtnShow);
    player::Tap("Start engine");
    Wait(6);
    EXPECT_FALSE(Sees("Drive off")) << "his passengers wait for the door";
    Board();
    Board();
    Wait(6);
    EXPECT_TRUE(Sees("Drive off")) << "all are in, and he may not know the pedals";
    bus->HandleOnBusStoppedAtStop(false);
    for (const bool waits : {false, true}) {
        SCOPED_TRACE(waits ? "waits" : "rolls into his stand and stops");
        drive->engine.Stop();
        hud->SetHUDStatus(HUDStatus::OnlyEngineStartBtnShow);
        player::Tap("Start engine");
        for (const Key key : {Key::W, Key::S}) {
            Input::InjectKey(key, !waits);
            Wait(1.5);
            Input::InjectKey(key, false);
        }
        Wait(4);
        EXPECT_EQ(Sees("Drive off"), waits);
    }
}

// He may have touched a switch without noticing, or have pressed once more than he had to.
TEST_F(RideHudTest, WhoeverIsHeldHearsByWhatAndWhichKeyReleasesIt) {
    struct Hands {
        std::function<void(bool isDown)> accelerator, engine, handbrake;
        const char *engineOff, *handbrakeSet;
    };
    const auto key = [](Key which) { return [which](bool isDown) { Input::InjectKey(which, isDown); }; };
    const auto button = [](GamepadButton which) {
        return [which](bool isDown) { Input::InjectButton(which, isDown); };
    };
    const Hands both[] = {{key(Key::W), key(Key::E), key(Key::Space), "Start it: E", "Release it: Space"},
                          {[](bool isDown) { Input::InjectAxis(GamepadAxis::RightTrigger, isDown ? 1.0f : 0.0f); },
                           button(GamepadButton::North), button(GamepadButton::South), "Start it: Y", "Release it: A"}};
    const auto hold = [](const auto& control, double seconds) {
        control(true);
        Wait(seconds);
        control(false);
        Wait(0.5);
    };
    for (const Hands& hands : both) {
        SCOPED_TRACE(hands.engineOff);
        Input::InjectGamepad(&hands != both);
        hold(hands.engine, 0.1);
        hold(hands.engine, 0.1); // he can't wait
        Wait(1);
        hold(hands.engine, 0.1); // he has only now read what to press
        hold(hands.accelerator, 2);
        EXPECT_FALSE(Sees("Start it") || Sees("Release it"));
        hold(hands.engine, 0.1);
        EXPECT_TRUE(drive->engine.IsRunning()) << "switched off on the road";

        hud->ToggleHandbrake();
        for (const bool isObeying : {false, true}) { // he gets out, and comes back
            way->SwitchState(isObeying);
            Wait(0.5);
        }
        EXPECT_TRUE(hud->IsHandbrakeSet());
        Wait(5);
        EXPECT_FALSE(Sees(hands.handbrakeSet)) << "said at once, and it stays for ever";
        hold(hands.accelerator, 0.5);
        EXPECT_TRUE(Sees(hands.handbrakeSet));
        hold(hands.handbrake, 0.1);
        EXPECT_FALSE(Sees(hands.handbrakeSet));
        EXPECT_FALSE(hud->IsHandbrakeSet());

        hold(hands.engine, 0.1);
        EXPECT_TRUE(Sees(hands.engineOff)) << "at once";
        Wait(5);
        hold(hands.accelerator, 0.5);
        EXPECT_TRUE(Sees(hands.engineOff));
        EXPECT_LT(drive->GetSpeed(), 0.1f);
    }
    Input::InjectGamepad(false);
}

TEST_F(RideHudTest, WhoPushesAgainstAWallHearsHowToGetAwayFromIt) {
    BuildWallAhead();
    drive->engine.Start();
    Wait(1.5);
    int tows = 0;
    hud->OnTowClicked.Add([&tows] { ++tows; });
    Input::InjectKey(Key::W, true);
    Wait(1);
    EXPECT_FALSE(Sees("Stuck?"));
    EXPECT_TRUE(World::StepFor(6, [] { return Sees("Stuck?"); }));
    EXPECT_TRUE(World::StepFor(5, [] { return Sees("Esc: Back to the road"); })) << "it is free";
    Input::InjectKey(Key::W, false);
    Press(Key::T); // with its drawer shut
    EXPECT_EQ(tows, 1);
    Input::InjectKey(Key::S, true);
    Wait(2);
    Input::InjectKey(Key::S, false);
    EXPECT_FALSE(Sees("Back to the road"));
}

TEST_F(RideHudTest, WhoDrivesToAndFroWhereHeHasCrashedHearsOfTheWayBack) {
    BuildWallAhead();
    drive->engine.Start();
    Wait(1.5);
    const auto goesToAndFro = [] {
        bool isTold = false;
        for (const Key pedal : {Key::W, Key::S, Key::W, Key::S}) {
            Input::InjectKey(pedal, true);
            isTold = World::StepFor(3, [] { return Sees("Back to the road"); }) || isTold;
            Input::InjectKey(pedal, false);
        }
        return isTold;
    };
    EXPECT_FALSE(goesToAndFro()) << "he only turns round";
    BusEvents::OnAccident.Raise();
    EXPECT_TRUE(goesToAndFro());
    Body& body = *drive->GetComponent<Body>();
    body.SetKinematic(true); // back on the road, right beside
    Wait(1);
    body.SetKinematic(false);
    EXPECT_FALSE(goesToAndFro()) << "he is out of it";
}

TEST_F(RideHudTest, PedalsDriveAndGiveWayToKeys) {
    const Ref<CustomMobileVehicleInputProvider> controls = hud->GetComponent<CustomMobileVehicleInputProvider>();
    drive->engine.Start();
    Input::InjectTap({10, 10}); // whoever played before held keys
    Wait(1.5);
    Input::InjectTouch(1, TouchPhase::Began, GetMiddle(*controls->throttleButton));
    Wait(4);
    EXPECT_GT(drive->GetSpeed(), 3.0f);
    EXPECT_LT(controls->throttleButton->targetImage->GetObject().GetLocalScale().x, 0.9f) << "it doesn't look pressed";
    EXPECT_EQ(hud->_speedText->GetText(), std::to_string(std::lrint(drive->GetSpeed() * 3.6f)));
    Input::InjectTouch(1, TouchPhase::Ended, GetMiddle(*controls->throttleButton));
    Press(Key::S);
    Input::InjectTouch(1, TouchPhase::Began, GetMiddle(*controls->throttleButton));
    World::Step();
    World::Step();
    EXPECT_EQ(controls->GetThrottle(), 0.0f) << "something invisible took a finger";
}

TEST_F(RideHudTest, WheelAndPedalsAreThoseOfTheBusAndMayBeOnlyEdges) {
    HudSpriteLoader& look = *hud->GetComponent<HudSpriteLoader>();
    const auto countParts = [&look] {
        Wait();
        return look._steeringWheelImage->GetObject().GetChildCount();
    };
    const int town = countParts();
    look.Init({.floor = 1.3f});
    EXPECT_EQ(countParts(), town + 1) << "a coach's wheel has a fourth spoke";
    EXPECT_GT(look._brakeImage->box.top.a, 0.5f);
    foundation::SettingsSaveData::Change([](auto& settings) { settings.isTransparentHUD = true; });
    EXPECT_LT(look._brakeImage->box.top.a, 0.2f);
    foundation::SettingsSaveData::Change([](auto& settings) { settings.isTransparentHUD = false; });
    EXPECT_EQ(countParts(), town + 1) << "still the coach's";
}

TEST_F(RideHudTest, TheBusHoldsTheSpeedThatTheDriverChooses) {
    CruiseControlManager& cruise = *hud->GetComponent<CruiseControlManager>();
    const auto getShown = [&] { return cruise._container->alpha > 0.0f ? cruise._targetSpeed->GetText() : "none"; };
    drive->engine.Start();
    Press(Key::B);
    EXPECT_EQ(getShown(), "none");
    EXPECT_TRUE(Sees("from 20 km/h on"));
    Input::InjectKey(Key::W, true);
    World::StepFor(40, [this] { return drive->GetSpeed() * 3.6f > 43.0f; });
    Press(Key::B); // with the foot still on the pedal
    Input::InjectKey(Key::W, false);
    EXPECT_EQ(getShown(), "45");
    Press(Key::Minus);
    Press(Key::Minus);
    const auto press = [](GamepadButton button) {
        for (const bool isDown : {true, false}) {
            Input::InjectButton(button, isDown);
            World::StepFor(0.1);
        }
    };
    press(GamepadButton::RightShoulder);
    EXPECT_EQ(getShown(), "40");
    press(GamepadButton::LeftShoulder);
    World::StepFor(20);
    EXPECT_EQ(getShown(), "35");
    EXPECT_NEAR(drive->GetSpeed() * 3.6f, 35.0f, 2.0f);
    for (int i = 0; i < 30; ++i) {
        cruise.DecreaseCruiseControlSpeed();
    }
    EXPECT_EQ(getShown(), "20") << "the slowest";
    Input::InjectKey(Key::W, true);
    World::StepFor(2);
    Input::InjectKey(Key::W, false);
    World::Step();
    EXPECT_EQ(getShown(), "none") << "the driver has taken over";
    Wait(0.5);
    EXPECT_TRUE(Sees("Cruise control off"));
}

TEST_F(RideHudTest, SteersAsTheSettingsSay) {
    using foundation::ControllerType;
    const auto choose = [](ControllerType type) {
        foundation::SettingsSaveData::Change([type](auto& settings) { settings.controllerType = type; });
        Wait();
    };
    CustomMobileVehicleInputProvider& controls = *hud->GetComponent<CustomMobileVehicleInputProvider>();
    Input::InjectTap(GetMiddle(*way->_speedometerHighLighter)); // so that there is something for fingers
    choose(ControllerType::Button);
    EXPECT_FALSE(controls.steeringWheel->GetObject().IsActive());
    Input::InjectTouch(1, TouchPhase::Began, GetMiddle(*controls.steerRightButton));
    Wait(0.1);
    EXPECT_EQ(controls.GetSteering(), 1.0f);
    Input::InjectTouch(1, TouchPhase::Ended, GetMiddle(*controls.steerRightButton));
    choose(ControllerType::Tilt);
    EXPECT_TRUE(controls.steeringWheel->GetObject().IsActive()) << "nothing feels how it is tilted";
    Input::InjectAcceleration({-0.2f, -1.0f, 0.0f});
    choose(ControllerType::Tilt);
    EXPECT_FALSE(controls.steeringWheel->GetObject().IsActive());
    EXPECT_FALSE(controls.steerRightButton->GetObject().IsActive());
    EXPECT_LT(controls.GetSteering(), -0.1f);
    Input::InjectAcceleration({0.0f, -1.0f, 0.0f});
    choose(ControllerType::Steering);
    EXPECT_TRUE(controls.steeringWheel->GetObject().IsActive());

    const float authored = controls.steeringWheel->maxAngle;
    for (const auto& [sensitivity, reach] :
         {std::pair(0.0f, 1.5f), {0.25f, 1.25f}, {0.75f, 0.75f}, {1.0f, 0.5f}, {0.5f, 1.0f}}) {
        foundation::SettingsSaveData::Change(
            [value = sensitivity](auto& settings) { settings.steeringSensitivityPercent = value; });
        EXPECT_NEAR(controls.steeringWheel->maxAngle, authored * reach, 1e-3f) << sensitivity;
    }
    EXPECT_EQ(controls.GetSteering(), 0.0f);

    const Vector2 wheel = GetMiddle(*controls.steeringWheel);
    const Vector2 throttle = GetMiddle(*controls.throttleButton);
    ASSERT_LT(wheel.x, throttle.x);
    const auto chooseLayout = [](foundation::LayOutType layout) {
        foundation::SettingsSaveData::Change([layout](auto& settings) { settings.layOutType = layout; });
        Wait();
    };
    chooseLayout(foundation::LayOutType::Layout2);
    const float width = Window::GetSize().x;
    EXPECT_NEAR(GetMiddle(*controls.steeringWheel).x, width - wheel.x, 1.0f);
    EXPECT_NEAR(GetMiddle(*controls.hornButton).x, width - wheel.x, 1.0f);
    EXPECT_NEAR(GetMiddle(*controls.throttleButton).x, width - throttle.x, 1.0f);
    chooseLayout(foundation::LayOutType::Layout1);
    EXPECT_EQ(GetMiddle(*controls.steeringWheel), wheel);
    EXPECT_EQ(GetMiddle(*controls.throttleButton), throttle);
}

TEST_F(RideHudTest, AManualGearboxDrivesAsItsKnobStands) {
    const auto choose = [](foundation::TransmissionMode mode) {
        foundation::SettingsSaveData::Change([mode](auto& settings) { settings.transmissionMode = mode; });
        Wait();
    };
    choose(foundation::TransmissionMode::Manual);
    drive->engine.Start();
    Wait(1.5);
    Press(Key::Comma);
    EXPECT_TRUE(Sees("R"));
    Input::InjectKey(Key::W, true);
    Wait(3);
    EXPECT_LT(drive->GetForwardSpeed(), -1.0f);
    player::Tap("R");
    EXPECT_EQ(hud->GetComponent<GearKnob>()->GetGearMode(), VehicleGearMode::Reverse) << "changed while it rolls";
    Input::InjectKey(Key::W, false);
    Input::InjectKey(Key::S, true);
    Wait(4);
    EXPECT_LT(drive->GetSpeed(), 0.1f) << "the brake doesn't brake";
    Input::InjectKey(Key::S, false);
    Wait(1);
    EXPECT_EQ(drive->transmission.GetGear(), 0);
    player::Tap("R");
    EXPECT_TRUE(Sees("D"));
    Press(Key::Comma);
    EXPECT_TRUE(Sees("R"));
    hud->GetComponent<GearKnob>()->SetDrivenByItself(true);
    Input::InjectKey(Key::W, true);
    Wait(3);
    EXPECT_GT(drive->GetForwardSpeed(), 1.0f) << "a bus that drives itself goes backwards";
    Input::InjectKey(Key::W, false);
    hud->GetComponent<GearKnob>()->SetDrivenByItself(false);
    EXPECT_TRUE(Sees("D"));
    choose(foundation::TransmissionMode::Automatic);
    Input::InjectKey(Key::W, true);
    Wait(3);
    EXPECT_GT(drive->GetForwardSpeed(), 1.0f);
    Input::InjectKey(Key::W, false);
    World::Step();
}

TEST_F(RideHudTest, TheDoorOpensForWhoPressesAsHeStillRollsIn) {
    drive->engine.Start();
    Wait(1.5);
    Press(Key::F);
    EXPECT_FALSE(bus->IsDoorOpen());
    StopAtStand();
    Wait(0.2);
    EXPECT_TRUE(bus->IsDoorOpen());
    EXPECT_FALSE(way->_doorBtn->IsFlashing()) << "it refuses no more";
    bus->RemoveBusState(BusState::AtDeparturePoint); // elsewhere it may be shut at any time
    Press(Key::F);
    EXPECT_TRUE(bus->IsDoorOpen()) << "he pressed again as it opened, or wants to answer whoever gets in";
    Wait(3);
    Press(Key::F);
    EXPECT_FALSE(bus->IsDoorOpen());
}

TEST_F(RideHudTest, PeopleBoardAndTheTripStarts) {
    Press(Key::F);
    EXPECT_FALSE(bus->IsDoorOpen()) << "on the road";
    EXPECT_TRUE(way->_doorBtn->IsFlashing());
    Wait(2);
    EXPECT_FALSE(way->_doorBtn->IsFlashing());

    drive->engine.Start();
    Wait(7); // so long ago he didn't mean this stand
    StopAtStand();
    EXPECT_TRUE(way->_doorBtn->IsFlashing());
    Wait();
    EXPECT_TRUE(Sees("Open the door"));
    Press(Key::F);
    ASSERT_TRUE(bus->IsDoorOpen());
    bus->OnBusParkedAtStop(true);
    bus->TriggerBusDoorOpenedAtStop();
    Wait();
    EXPECT_TRUE(Sees("0 of 2 on board"));
    EXPECT_FALSE(Sees("km/h"));
    hud->SetHUDStatus(false);
    hud->SetHUDStatus(true);
    Wait();
    EXPECT_FALSE(Sees("km/h")) << "a pause brought the driver's things over the boarding screen";
    Board();
    EXPECT_EQ(boarding->_passengerDetailsController->CountSeats(SeatStatus::Guaranteed), 1);
    Wait();
    EXPECT_TRUE(Sees("Leaves in"));
    Press(Key::E);
    EXPECT_TRUE(drive->engine.IsRunning()) << "the bus obeys keys that belong to the screen";
    EXPECT_FALSE(Sees("Start trip"));
    Wait(boarding->_departTimer);
    EXPECT_TRUE(Sees("Wait For Passengers"));
    Board();
    Wait();
    Press(Key::W);
    EXPECT_FALSE(Sees("Close the door")) << "its key does nothing yet";
    Press(Key::F); // as whoever wants to shut the door
    EXPECT_FALSE(boarding->IsOpen());
    EXPECT_TRUE(Sees("2 / " + std::to_string(way->_passengerDetailsController->GetTotalSeats())));
    EXPECT_FALSE(Sees("Close the door"));
    Press(Key::W);
    EXPECT_TRUE(Sees("Close the door"));
    Press(Key::F);
    EXPECT_FALSE(bus->IsDoorOpen());
    Wait(5);
    bus->HandleOnBusStoppedAtStop(false);
    bus->HandleOnBusStoppedAtStop(true);
    Wait();
    EXPECT_FALSE(Sees("Open the door")) << "everybody is on board";
    EXPECT_FALSE(way->_doorBtn->IsFlashing());
    Press(Key::E);
    EXPECT_FALSE(drive->engine.IsRunning());

    boarding->HandleOnPassengerUpdated(5); // three more have got in on the way
    boarding->SetResting(true);
    boarding->HandleOnPassengerUpdated(4);
    EXPECT_NE(boarding->_passengersTxt->GetText().find("of 5 on board"), std::string::npos);
}

TEST_F(RideHudTest, WhoHasSkippedTheBoardingMayPressOnBeforeHeSeesTheButton) {
    for (const Key key : {Key::Enter, Key::F}) {
        for (const bool hasSkipped : {false, true}) {
            boarding->HandleOnPassengerUpdated(0);
            boarding->Open();
            Wait();
            if (hasSkipped) {
                boarding->Skip();
            }
            Press(key);
            EXPECT_TRUE(boarding->IsOpen());
            boarding->HandleOnPassengerUpdated(2);
            Wait(1);
            EXPECT_EQ(boarding->IsOpen(), !hasSkipped) << ToText(key);
            boarding->Close();
        }
    }
}

// Pumps lie behind a rest stop. Whoever turned round has them farther ahead, while the bar waits for him.
TEST_F(RideHudTest, TheKilometresToAPlaceAreThoseByWhichTheBarGoesOn) {
    way->journey.SetRoad(3000, {{1900}, world::Journey::Halt::Passed(1400)});
    const auto driveTo = [](float roadLeft) { BusEvents::OnTripProgressUpdated.Raise(1.0f - roadLeft / 3000.0f); };
    const auto getLeft = [this] { return 4200.0f * (1.0f - way->_routeLine->GetShare()); };
    for (const float roadLeft : {2900.0f, 2000.0f, 1900.0f, 1600.0f}) {
        driveTo(roadLeft);
        const float left = getLeft(), toPumps = way->ToJourney(roadLeft - 1400.0f);
        EXPECT_NEAR(toPumps + way->journey.GetLeft(1400), left, 1.0f) << roadLeft;
    }
    const float toPumps = way->ToJourney(200), left = getLeft();
    driveTo(1800);
    EXPECT_GT(way->ToJourney(400), toPumps);
    EXPECT_NEAR(way->ToJourney(-100), way->journey.GetLeft(1900) - way->journey.GetLeft(1800), 0.1f);
    EXPECT_FLOAT_EQ(getLeft(), left);
    driveTo(1400);
    EXPECT_NEAR(left - getLeft(), toPumps, 1.0f);
}

TEST_F(RideHudTest, ShowsTheWayThatIsLeft) {
    EXPECT_TRUE(Sees("Salem"));
    EXPECT_TRUE(Sees("4.2 km"));
    EXPECT_TRUE(Sees("01:40"));
    BusEvents::OnTripProgressUpdated.Raise(0.5f);
    BusEvents::OnTripProgressUpdated.Raise(0.25f); // a bus that turned round
    EXPECT_FLOAT_EQ(way->_routeLine->GetShare(), 0.5f);
    way->SetDistanceToStop(994);
    EXPECT_TRUE(Sees("990 m"));
    Wait(5);
    EXPECT_TRUE(Sees("01:40")) << "time runs before the engine";
    hud->SetHUDStatus(HUDStatus::OnlyEngineStartBtnShow);
    Press(Key::E);
    TimerController& timer = *hud->GetComponent<TimerController>();
    timer.ResetStartTime();
    Wait(10);
    EXPECT_NEAR(way->GetTimeLeft(), 90, 0.5f);
    const float taken = timer.GetElapsedSinceStart();
    timer.SetHeld(true);
    Wait(30);
    timer.SetHeld(false);
    EXPECT_NEAR(way->GetTimeLeft(), 90, 0.5f) << "time runs while he is served";
    EXPECT_NEAR(timer.GetElapsedSinceStart(), taken, 0.1f);
    Wait(100);
    EXPECT_TRUE(Sees("00:00"));
}

TEST_F(RideHudTest, TheRidesClockCountsFromItsStartToItsLastStop) {
    TimerController& timer = *hud->GetComponent<TimerController>();
    timer.ResetStartTime();
    struct Case {
        double seconds; // from the start
        const char* text;
    };
    const double start = Time::GetNow();
    for (const Case& stop : {Case{59, "0 m"}, {119, "1 m"}, {3599, "59 m"}, {5405, "1 h : 30 m"}}) {
        Time::SetScale(100);
        World::StepFor((start + stop.seconds - Time::GetNow()) / 100);
        Time::SetScale(1);
        timer.SetTimerRunningStatus(false);
        EXPECT_EQ(timer.GetTotalElapsedTime(), stop.text);
    }
    Wait(2);
    EXPECT_NEAR(timer.GetElapsedSinceStart() - timer.GetTotalTimeInSeconds(), 2, 0.1f);
    timer.SetHeld(true);
    Wait(20);
    timer.SetTimerRunningStatus(false); // the last stop, while people get out
    timer.SetHeld(false);
    EXPECT_NEAR(timer.GetTotalTimeInSeconds(), timer.GetElapsedSinceStart(), 0.1f);
}

TEST_F(RideHudTest, ACountdownSuitsTheWayAndBlinksRedBeforeItsEnd) {
    TimerController& timer = *hud->GetComponent<TimerController>();
    Label& text = ui::AddText(hud->GetObject(), "");
    TimerUI& display = text.GetObject().AddComponent<TimerUI>();
    display._timerTextConatiner = &text.GetObject();
    display._timerText = &text;
    timer._timerUI = &display;
    timer.Init(83'667);
    EXPECT_NEAR(timer.GetTimeRemaining(), 300, 0.01f);
    EXPECT_FALSE(text.GetObject().IsActive());
    timer.MyUpdate();
    EXPECT_NEAR(timer.GetTimeRemaining(), 300, 0.01f) << "it stands still until it is told to run";

    const Color red{1, 0, 0, 1};
    const std::tuple<float, const char*, bool> shown[] = {{3700, "01:40", false},
                                                          {10.7f, "00:10", false},
                                                          {9.7f, "00:09", true},
                                                          {9.3f, "00:09", false},
                                                          {-1, "", false}};
    for (const auto& [seconds, words, isRed] : shown) {
        display.SetTime(seconds);
        EXPECT_EQ(text.GetText(), words);
        EXPECT_EQ(text.GetColor() == red, isRed) << seconds;
    }

    int ends = 0;
    timer.OnTimeOver.Add(&timer, [&ends] { ++ends; });
    timer.Init(0);
    timer.AddTimeInSeconds(0.5f);
    timer.SetTimerRunningStatus(true);
    for (int i = 0; i < 60; ++i) {
        World::Step();
        timer.MyUpdate();
    }
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(timer.IsTimerRunning());
}

TEST_F(RideHudTest, ASecondCityTakesTheFirstOnesPlace) {
    CityWelcome& welcome = *hud->GetComponent<CityWelcome>();
    welcome.Show("Salem", false);
    Wait(2);
    welcome.Show("Madurai", false);
    Wait(2.5);
    EXPECT_TRUE(Sees("Welcome to Madurai"));
    Wait(1);
    EXPECT_FALSE(Sees("Welcome to"));
}

TEST_F(RideHudTest, TheViewFromAroundTheBusSaysThatItCanBeTurned) {
    hud->SetHUDStatus(HUDStatus::ShowHUD);
    constexpr const char* hint = "Drag to look around the bus";
    const Ref<CameraUIController> camera = hud->GetComponent<CameraUIController>();
    const auto change = [&](CameraAngleEnum angle, double seconds) {
        camera->OnCameraChanged(angle);
        Wait(seconds);
        return Sees(hint);
    };
    EXPECT_FALSE(change(CameraAngleEnum::Follow, 1));
    EXPECT_TRUE(change(CameraAngleEnum::Orbit, 1));
    EXPECT_FALSE(change(CameraAngleEnum::Cabin, 0.1)) << "gone at once";
    EXPECT_TRUE(change(CameraAngleEnum::Orbit, 3)) << "from its beginning";
    Wait(1.5);
    EXPECT_FALSE(Sees(hint));
    Input::InjectGamepad(true);
    Input::InjectButton(GamepadButton::East, true);
    Wait(0.1);
    Input::InjectButton(GamepadButton::East, false);
    EXPECT_FALSE(change(CameraAngleEnum::Orbit, 1));
    EXPECT_TRUE(Sees("Right stick: look around the bus"));
    Press(Key::H);
    change(CameraAngleEnum::Orbit, 1);
    EXPECT_FALSE(camera->IsOpen()) << "no key turns it";
}

TEST_F(RideHudTest, AKeyPressesOnlyWhatAFingerCould) {
    const Ref<PassengerDetailsController> map = way->_passengerDetailsController;
    Press(Key::P);
    EXPECT_TRUE(map->IsOpen());
    hud->SetHUDStatus(false);
    Press(Key::P);
    EXPECT_TRUE(map->IsOpen()) << "hidden";
    hud->SetHUDStatus(true);
    Wait();
    SceneObject& popup = SceneObject::Create("Pop-up");
    popup.AddComponent<Canvas>().order = 100;
    popup.AddComponent<Image>();
    Press(Key::P);
    EXPECT_TRUE(map->IsOpen()) << "covered";
    popup.Destroy();
    World::Step();
    Press(Key::P);
    EXPECT_FALSE(map->IsOpen());
}

TEST_F(RideHudTest, WhoSellsNoSeatsOnTheWayIsOfferedNoSeatMap) {
    BeginRide(*hud, *drive, {.source = "Chennai", .destination = "Salem", .sellsSeats = false});
    Press(Key::P);
    EXPECT_FALSE(way->_passengerDetailsController->IsOpen());
    EXPECT_FALSE(Sees("P")) << "a key that does nothing";
}

TEST_F(RideHudTest, MenusTakeTheArrowsThatArePressedInThemAndNoFootFromTheBrake) {
    Input::InjectKey(Key::Down, true);
    Wait(1);
    EXPECT_GT(drive->input.values.brake, 0.5f);
    SceneObject& menu = SceneObject::Create("Menu");
    menu.AddComponent<Canvas>().order = 100;
    menu.AddComponent<ui::FocusArea>();
    ui::AddButton(menu, "Pay");
    Wait(1);
    EXPECT_TRUE(ui::FocusArea::TakesKeys());
    EXPECT_GT(drive->input.values.brake, 0.5f) << "the bus rolls on";
    Input::InjectKey(Key::Down, false);
    Wait(1);
    Input::InjectKey(Key::Down, true);
    Wait(1);
    EXPECT_EQ(drive->input.values.brake, 0.0f);
    Input::InjectKey(Key::Down, false);
}

TEST_F(RideHudTest, MirrorsShowWhoComesUpBehindOnHisOwnSide) {
    const auto paint = Material::Create("lit", "Red");
    paint->values.SetColor("_Color", Color::FromHex(0xFF0000));
    MeshData car;
    car.AddBox({}, {1.8f, 1.4f, 4.0f});
    SceneObject& follower = SceneObject::Create("Follower"); // in the next lane on the right
    follower.SetPosition({3.5f, 0.8f, -10});
    follower.AddComponent<MeshRenderer>().SetMesh(Mesh::Create(std::move(car)), paint);
    // Of the left mirror, then of the right one: how much of each half is red.
    const auto countRed = [] {
        const Picture shown = Renderer::TakePicture(960, 540);
        std::array<int, 4> red{};
        for (std::size_t half = 0; half < red.size(); ++half) {
            const int left = (half < 2 ? 188 : 700) + 36 * static_cast<int>(half % 2);
            const int low = half < 2 ? 370 : 317; // buttons stand over the right one
            for (int x = left; x < left + 36; ++x) {
                for (int y = low; y < low + 130; ++y) {
                    const Color pixel = shown.GetPixel(x, y);
                    red[half] += pixel.r > 0.4f && pixel.g < 0.2f;
                }
            }
        }
        return red;
    };
    Wait();
    EXPECT_EQ(countRed(), (std::array<int, 4>{}));
    Press(Key::N);
    const std::array<int, 4> red = countRed();
    EXPECT_EQ(red[0] + red[1], 0);
    EXPECT_GT(red[3], 20);
    EXPECT_GT(red[3], 2 * red[2]) << "it is in the outer half";
    EXPECT_TRUE(foundation::SettingsSaveData::Instance()->mirrorsOn);
    Press(Key::N);
    EXPECT_EQ(countRed(), (std::array<int, 4>{}));
    for (const Ref<Camera>& mirror : drive->GetComponent<PlayerVehicleManager>()->mirrorReference->GetMirrorCameras()) {
        EXPECT_FALSE(mirror->IsEnabled());
    }
}

TEST_F(RideHudTest, LampsDashboardAndSwitchesAgree) {
    const VehicleLights& lights = *drive->GetComponent<VehicleLights>();
    const auto readLamps = [this] { return drive->GetComponent<BusDials>()->instruments->values.GetInt("_Lamps"); };
    constexpr int low = 1, high = 2, left = 128, right = 256;
    drive->engine.Start();
    Wait(2);
    // What is lit in the first half second after each press.
    struct Case {
        Key key;
        int lamps;
        IndicatorState indicators;
    };
    using enum IndicatorState;
    const Case cases[] = {{Key::L, low, None},  {Key::L, low | high, None}, {Key::L, 0, None},
                          {Key::Z, left, Left}, {Key::X, right, Right},     {Key::C, left | right, Hazard},
                          {Key::Z, left, Left}, {Key::Z, 0, None}};
    for (const Case& each : cases) {
        SCOPED_TRACE(ToText(each.key));
        Input::InjectKey(each.key, true);
        Wait(0.1);
        Input::InjectKey(each.key, false);
        Wait(0.1);
        EXPECT_EQ(readLamps() & (low | high | left | right), each.lamps);
        EXPECT_EQ(lights.GetIndicators(), each.indicators);
        EXPECT_EQ(lights.leftBlinkers.lamps.front()->GetLevel() > 0, (each.lamps & left) != 0);
        EXPECT_EQ(lights.lowBeams.lamps.front()->GetLevel() > 0.5f, (each.lamps & low) != 0);
    }
    Time::SetScale(0.0f); // as behind the pause menu
    Input::InjectKey(Key::Z, true);
    World::Step();
    Input::InjectKey(Key::Z, false);
    World::Step();
    Time::SetScale(1.0f);
    EXPECT_EQ(lights.GetIndicators(), None);
}

TEST_F(RideHudTest, TheSwitchOfAnIndicatorLooksOnBetweenItsFlashes) {
    const VehicleLights& lights = *drive->GetComponent<VehicleLights>();
    const SceneObject& left = hud->GetComponent<CustomMobileVehicleInputProvider>()->leftBlinkerButton->GetObject();
    drive->engine.Start();
    Wait(2);
    Press(Key::Z);
    bool wasDark = false;
    for (int tenths = 0; tenths < 10; ++tenths) {
        Wait(0.1);
        wasDark |= !lights.leftBlinkers.IsLit();
        EXPECT_EQ(left.GetChild(0).GetComponent<Image>()->GetColor(), ui::colors::leaf);
    }
    EXPECT_TRUE(wasDark);
}

TEST_F(RideHudTest, CabinLightComesOnOnceInTheEvening) {
    const Ref<CabinLightManager> cabin = drive->GetComponentInChildren<CabinLightManager>();
    auto& sky = SceneObject::Create("Sky").AddComponent<sky::SkyWeatherSystem>();
    const auto wait = [&sky](float hour) {
        sky.time.SetTimeOfDay(hour);
        Wait(0.1);
    };
    wait(17.9f);
    EXPECT_FALSE(cabin->IsOn());
    wait(18.1f);
    EXPECT_TRUE(cabin->IsInteriorOn());
    cabin->SetMode(CabinLightMode::Off);
    wait(19);
    wait(12);
    wait(20);
    EXPECT_FALSE(cabin->IsOn()) << "the driver has switched it off";
}

TEST_F(RideHudTest, GamepadsReachTheSwitchesOfTheDrawer) {
    const auto press = [](GamepadButton button) {
        Input::InjectButton(button, true);
        Wait(0.1);
        Input::InjectButton(button, false);
        Wait(2.2); // he looks at the road meanwhile; an indicator would be lit then
    };
    Input::InjectGamepad(true);
    const Ref<VehicleLights> lights = drive->GetComponent<VehicleLights>();
    const Ref<CabinLightManager> cabin = drive->GetComponentInChildren<CabinLightManager>();
    std::string requests;
    hud->OnFuelClicked.Add([&requests] { requests += "fuel "; });
    hud->OnRestClicked.Add([&requests] { requests += "rest "; });
    press(GamepadButton::Down); // opens it, on self-driving
    press(GamepadButton::Right);
    press(GamepadButton::South);
    press(GamepadButton::Left);
    press(GamepadButton::Left);
    press(GamepadButton::South);
    EXPECT_EQ(requests, "rest fuel ");
    press(GamepadButton::Down); // over the engine to the cabin's light
    press(GamepadButton::Down);
    press(GamepadButton::South);
    EXPECT_EQ(cabin->GetMode(), CabinLightMode::Cabin);
    press(GamepadButton::South);
    EXPECT_TRUE(lights->cabinLights.IsOn());
    press(GamepadButton::Left);
    EXPECT_FALSE(lights->leftBlinkers.IsOn()) << "the cross is the drawer's";
    press(GamepadButton::East);
    EXPECT_FALSE(ui::FocusArea::TakesKeys());
    press(GamepadButton::Left);
    EXPECT_TRUE(lights->leftBlinkers.IsOn());
    Input::InjectGamepad(false);
}

TEST_F(RideHudTest, TheDrawerTakesTheFirstPressAfterADeparture) {
    const auto press = [](GamepadButton button) {
        Input::InjectButton(button, true);
        Wait(0.1);
        Input::InjectButton(button, false);
        Wait(0.2);
    };
    bool wantsRest = false;
    hud->OnRestClicked.Add([&wantsRest] { wantsRest = true; });
    Input::InjectGamepad(true);
    StopAtStand();
    bus->OnBusParkedAtBusStopUpdated.Raise(true);
    Board();
    Board();
    Wait(3);
    press(GamepadButton::South);
    ASSERT_FALSE(boarding->IsOpen());
    Wait(3);
    for (const GamepadButton button : {GamepadButton::Down, GamepadButton::Right, GamepadButton::South}) {
        press(button);
    }
    EXPECT_TRUE(wantsRest);
    Input::InjectGamepad(false);
}

TEST(GPSUIControllerTest, ClockKnowsNoonMidnightAndTheNextDay) {
    const std::tuple<float, const char*, const char*> cases[] = {
        {0.0f, "12:00 <size=70%>AM</size>", "00:00"},   {12.0f, "12:00 <size=70%>PM</size>", "12:00"},
        {23.99f, "11:59 <size=70%>PM</size>", "23:59"}, {25.5f, "1:30 <size=70%>AM</size>", "01:30"},
        {-0.5f, "11:30 <size=70%>PM</size>", "23:30"},
    };
    for (const auto& [hour, twelve, full] : cases) {
        EXPECT_EQ(GPSUIController::GetClock(hour, true), twelve);
        EXPECT_EQ(GPSUIController::GetClock(hour, false), full);
    }
}

} // namespace
} // namespace vehicle
