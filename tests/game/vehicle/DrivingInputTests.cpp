/*
 * Drives a bus by touch, tilt, keyboard and gamepad, and checks the values that its engine and
 * gearbox take over. Input is injected as a device would send it, is read by a provider when the
 * world steps, and is then checked at the provider or by what the bus does. Touch and tilt tests
 * share a fixture with a canvas, two pedals and a wheel. The others have no fixture and clear the
 * world themselves. An injected key or finger stays down until it is let go.
 */
#include "engine/World.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/ui/Theme.h"
#include "game/ui/focus/FocusArea.h"
#include "game/vehicle/GearEngineBraking.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/input/AcceleratorInputController.h"
#include "game/vehicle/input/CustomMobileVehicleInputProvider.h"
#include "game/vehicle/input/DesktopInputProvider.h"
#include "tests/engine/vehicle/TestBus.h"

#include <gtest/gtest.h>

using namespace engine;

namespace vehicle {

class DrivingInputTest : public testing::Test {
protected:
    void SetUp() override {
        canvas = &SceneObject::Create("Controls");
        canvas->AddComponent<Canvas>();
        provider = &canvas->AddComponent<CustomMobileVehicleInputProvider>();
        throttle = &AddControl<CustomMobileInputButton>("Throttle", {1, 0}, {-200, 200});
        brake = &AddControl<CustomMobileInputButton>("Brake", {1, 0}, {-500, 200});
        provider->throttleButton = throttle;
        provider->brakeButton = brake;
        provider->steeringWheel = &AddControl<OnScreenSteeringWheel>("Wheel", {0, 0}, {250, 250});
        World::StepFor(0.1);
    }
    void TearDown() override { World::Clear(); }

    template <class T>
    T& AddControl(const char* name, Vector2 corner, Vector2 place) {
        SceneObject& object = canvas->AddChild(name);
        object.AddComponent<Image>();
        // With the pivot in the middle, the offsets given to GetPixel count from the centre of a
        // control, and 100 units reach its edge.
        object.GetComponent<RectTransform>()->Place(corner, place, {200, 200}).SetPivot({0.5f, 0.5f});
        return object.AddComponent<T>();
    }

    static Vector2 GetPixel(const Component& control, Vector2 offset = {}) {
        const Vector3 place = control.GetObject().TransformPoint({offset.x, offset.y, 0});
        return {place.x, place.y};
    }

    Ref<SceneObject> canvas;
    Ref<CustomMobileVehicleInputProvider> provider;
    Ref<CustomMobileInputButton> throttle;
    Ref<CustomMobileInputButton> brake;
};

TEST_F(DrivingInputTest, PedalAndWheelWorkTogether) {
    Input::InjectTouch(1, TouchPhase::Began, GetPixel(*throttle));
    // Each finger has its own number, so the pedal must keep the first while the second turns the
    // wheel. That one starts at the top of the rim and goes to its right side.
    Input::InjectTouch(2, TouchPhase::Began, GetPixel(*provider->steeringWheel, {0, 80}));
    World::StepFor(0.05);
    EXPECT_EQ(provider->GetThrottle(), 1);
    Input::InjectTouch(2, TouchPhase::Moved, GetPixel(*provider->steeringWheel, {80, 0}));
    World::StepFor(0.05);
    // The wheel gives its full value at 200 degrees, so 90 make 0.45.
    EXPECT_NEAR(provider->GetSteering(), 90.0f / 200.0f, 0.02f); // a quarter turn to the right
    EXPECT_EQ(provider->GetThrottle(), 1);
    Input::InjectTouch(1, TouchPhase::Ended, GetPixel(*throttle));
    Input::InjectTouch(2, TouchPhase::Ended, GetPixel(*provider->steeringWheel));
    World::StepFor(1);
    EXPECT_EQ(provider->GetThrottle(), 0);
    EXPECT_EQ(provider->GetSteering(), 0); // the wheel turns back
}

TEST_F(DrivingInputTest, AProgressivePedalGoesByTheFingersHeight) {
    throttle->SetInputMode(InputMode::Progressive);
    // 50 above the middle is 150 of the pedal's 200 units from its lower edge, hence 0.75.
    Input::InjectTouch(1, TouchPhase::Began, GetPixel(*throttle, {0, 50}));
    World::StepFor(0.05);
    EXPECT_NEAR(provider->GetThrottle(), 0.75f, 0.02f);
    // The finger has left the pedal upwards. It still holds it, and the value stops at 1 instead
    // of rising to 3.
    Input::InjectTouch(1, TouchPhase::Moved, GetPixel(*throttle, {0, 500}));
    World::StepFor(0.05);
    EXPECT_EQ(provider->GetThrottle(), 1);
}

TEST_F(DrivingInputTest, AGearChangeBeginsTheRampAnew) {
    const TestBus bus;
    // The pedal now rises over time and not at once: about 0.55 after 0.6 s. Without a new start
    // it would be at about 0.64 when it is checked again, 0.1 s after the shift.
    throttle->useCurveForInput = true;
    throttle->GetObject().AddComponent<AcceleratorInputController>().SetVehicleController(bus.vehicle);
    World::StepFor(0.1);
    Input::InjectTouch(1, TouchPhase::Began, GetPixel(*throttle));
    World::StepFor(0.6);
    EXPECT_NEAR(provider->GetThrottle(), 0.55f, 0.1f);
    bus.vehicle->transmission.ShiftInto(3);
    World::StepFor(0.1);
    EXPECT_LT(provider->GetThrottle(), 0.15f);
}

TEST_F(DrivingInputTest, TiltSteersAndBrakes) {
    using Provider = CustomMobileVehicleInputProvider;
    provider->steeringInputType = Provider::HorizontalAxisType::Accelerometer;
    provider->verticalInputType = Provider::VerticalAxisType::Accelerometer;
    // Both axes are multiplied by 1.5: 0.5 to the side gives 0.75, and -0.4 gives 0.6 of brake. A
    // negative value brakes and must not reach the throttle.
    Input::InjectAcceleration({0.5f, -0.4f, 0});
    World::Step();
    EXPECT_FLOAT_EQ(provider->GetSteering(), 0.75f);
    EXPECT_FLOAT_EQ(provider->GetBrake(), 0.6f);
    EXPECT_EQ(provider->GetThrottle(), 0);

    LogRecorder log;
    // No buttons were assigned in the fixture, so steering falls back to 0 and says why in the
    // log. The recorder has to exist before the question is asked.
    provider->steeringInputType = Provider::HorizontalAxisType::Button;
    EXPECT_EQ(provider->GetSteering(), 0);
    EXPECT_TRUE(log.Contains("HorizontalAxisType is set to button but buttons have not been assigned."));
}

// Taps a key at 20 and at 60 km/h: the bus turns a little, and drives straight on without swaying.
TEST(DesktopInput, AKeyTurnsTheBusGently) {
    for (const float speed : {20.0f, 60.0f}) {
        World::Clear();
        const TestBus bus;
        bus.vehicle->GetObject().AddComponent<DesktopInputProvider>();
        bus.vehicle->input.isAutomatic = true;
        bus.StartEngine();
        // The bus gets its speed directly, in metres per second: 20 km/h are 5.6 and 60 are 16.7.
        // The half second after it lets the bus settle before its heading is measured.
        bus.vehicle->GetBody()->SetVelocity({0, 0, speed / 3.6f});
        World::StepFor(0.5);
        const auto getHeading = [&bus] {
            const Vector3 forward = bus.vehicle->GetObject().GetForward();
            // 0 is straight along z, and positive angles lie to the right, where key D steers.
            return std::atan2(forward.x, forward.z) * radiansToDegrees;
        };
        const auto press = [](double seconds) {
            Input::InjectKey(Key::D, true);
            World::StepFor(seconds);
            Input::InjectKey(Key::D, false);
        };
        press(0.15);
        World::StepFor(1);
        const float afterTap = getHeading();
        EXPECT_GT(afterTap, 0.1f) << speed;
        EXPECT_LT(afterTap, 1.5f) << speed;
        // Checked throughout this second and not just at its end, so a bus that sways and comes
        // back to the same heading fails too.
        World::StepFor(1, [&] {
            EXPECT_NEAR(getHeading(), afterTap, 0.1f) << speed;
            return false;
        });
        const auto turn = [&](double seconds) {
            const float before = getHeading();
            press(seconds);
            World::StepFor(1);
            return getHeading() - before;
        };
        // Twice the time may give more than twice the turn, as the steering builds up, but not by
        // leaps: if 0.3 s turn the bus by 2 degrees, 0.6 s must stay below 7.
        EXPECT_LT(turn(0.6), 3.5f * turn(0.3)) << "it jumps from too little to too much";
        EXPECT_GT(turn(1), 7) << speed;
        const float before = getHeading();
        press(1);
        const float whenLetGo = getHeading() - before;
        World::StepFor(1);
        // The turn that still comes after the key is let go may add at most 70 percent: from 10
        // degrees at the release to less than 17.
        EXPECT_LT(getHeading() - before, 1.7f * whenLetGo) << "it goes on turning: " << speed;
    }
    World::Clear();
}

// However fast he presses the brake again.
TEST(DesktopInput, WhoBrakesOnceMoreAtStandstillBacksUp) {
    World::Clear();
    const TestBus bus;
    bus.vehicle->GetObject().AddComponent<DesktopInputProvider>();
    bus.vehicle->input.isAutomatic = true;
    bus.StartEngine();
    bus.vehicle->GetBody()->SetVelocity({0, 0, 3});
    // The key is held far beyond the moment at which the bus stands. Reverse has a negative gear,
    // and holding on must not lead there.
    Input::InjectKey(Key::S, true);
    World::StepFor(6);
    EXPECT_GE(bus.vehicle->transmission.GetGear(), 0) << "he may only wait at a light";
    // A pause with the key held down must not make the same press look like a new one when time
    // goes on.
    Time::SetScale(0.0f); // a pause
    World::StepFor(0.2);
    Time::SetScale(1.0f);
    World::StepFor(1);
    EXPECT_GE(bus.vehicle->transmission.GetGear(), 0) << "he holds the brake as before";
    // No step lies between the two, so whoever compares the key only from frame to frame sees it
    // held all along. The release itself has to be noticed.
    Input::InjectKey(Key::S, false);
    Input::InjectKey(Key::S, true); // within a frame
    World::StepFor(2);
    EXPECT_LT(bus.vehicle->GetForwardSpeed(), -0.3f);
    Input::InjectKey(Key::S, false);
    World::Clear();
}

// The button comes up only after the menu is gone.
TEST(DesktopInput, APressForAMenuDoesntPullTheHandbrake) {
    World::Clear();
    DesktopInputProvider& hands = SceneObject::Create("Hands").AddComponent<DesktopInputProvider>();
    Input::InjectGamepad(true);
    const auto hold = [](GamepadButton button, bool isDown) {
        Input::InjectButton(button, isDown);
        World::StepFor(0.2);
    };
    // Without a menu this button is the handbrake. Below, the same button presses the one in the
    // menu.
    hold(GamepadButton::South, true);
    EXPECT_EQ(hands.GetHandbrake(), 1);
    hold(GamepadButton::South, false);
    EXPECT_EQ(hands.GetHandbrake(), 0);

    // A menu can go in two ways, by hiding its group or by switching off its object, and the press
    // must be kept from the handbrake in both.
    for (const bool isHidden : {true, false}) {
        SceneObject& menu = SceneObject::Create("Menu");
        menu.AddComponent<Canvas>();
        menu.AddComponent<ui::FocusArea>();
        CanvasGroup& group = menu.AddComponent<CanvasGroup>();
        ui::AddButton(menu, "Go on").OnClicked.Add(&menu, [&] {
            isHidden ? group.Show(false) : menu.SetActive(false);
        });
        // Another button than the one under test, so that the menu turns to the gamepad without
        // anything being chosen in it.
        hold(GamepadButton::RightStick, true); // the menu sees a gamepad
        hold(GamepadButton::RightStick, false);
        World::StepFor(1);
        ASSERT_TRUE(ui::FocusArea::TakesKeys());
        hold(GamepadButton::South, true);
        EXPECT_FALSE(ui::FocusArea::TakesKeys());
        // The press has closed the menu, which takes no more keys, yet the button is still down.
        // It was used up by the menu and mustn't count again for the bus.
        EXPECT_EQ(hands.GetHandbrake(), 0);
        hold(GamepadButton::South, false);
    }
    World::Clear();
}

TEST(Powertrain, TakesItsValuesFromTheCatalogue) {
    const TestBus bus;
    FuelTank& tank = bus.vehicle->GetObject().AddComponent<FuelTank>();
    PlayerVehicleManager& manager = bus.vehicle->GetObject().AddComponent<PlayerVehicleManager>();
    EngineValues engineValues;
    engineValues.SetPowerIncreasePercentage(0.25f);
    TransmissionValue gearbox;
    gearbox.finalGearRatio = 4;
    *gearbox.gears = {-4.5f, 6.2f, 3.1f, 1.0f};
    manager.UpdateTruckValues(engineValues, gearbox, 1.5f, 300);
    // A quarter more than 120 makes 150.
    EXPECT_FLOAT_EQ(bus.vehicle->engine.maxPower, 150);
    EXPECT_EQ(bus.vehicle->transmission.gears, gearbox.gears);
    EXPECT_EQ(tank.capacity, 300);
    // A larger tank isn't a fuller one: 200 of the 300 units are in it.
    EXPECT_EQ(tank.amount, 200);
    // Shown are the first and the last forward gear. Reverse, with its negative ratio, is left
    // out.
    EXPECT_EQ(gearbox.GetRatiosForDisplay(), "6.20 - 1.00");
    engineValues.SetPowerIncreasePercentage(1.7f);
    engineValues.Apply(bus.vehicle->engine);
    // The increase is held to 1, so the power at most doubles: 240, where 1.7 would give 324. It
    // is reckoned from the 120 again and not from the 150 set before.
    EXPECT_FLOAT_EQ(bus.vehicle->engine.maxPower, 240);

    *gearbox.gears = {-8, 8, 1};
    bus.vehicle->GetObject().AddComponent<GearEngineBraking>().vehicleController = bus.vehicle;
    World::StepFor(0.1);
    EXPECT_FLOAT_EQ(bus.vehicle->brakes.offThrottleIntensity, 0.03f); // neutral
    // Keeps the gearbox from choosing a direction by itself, so that the first gear stays in for
    // the check.
    bus.vehicle->transmission.directionChange = DirectionChange::OnlyByCommand;
    bus.vehicle->transmission.ShiftInto(1, true);
    World::StepFor(0.1);
    EXPECT_NEAR(bus.vehicle->brakes.offThrottleIntensity, 0.105f, 0.001f);
    GearEngineBraking& braking = *bus.vehicle->GetComponent<GearEngineBraking>();
    bus.vehicle->transmission.finalGearRatio = 0; // as a record without values has it
    // Called directly, so that only the braking is updated and the gearbox gets no chance to shift
    // in between. A total ratio of 0 must give the same value as neutral.
    braking.ManagedUpdate(0.02f);
    EXPECT_FLOAT_EQ(bus.vehicle->brakes.offThrottleIntensity, 0.03f);
    // First gear is still in, but there is no ratio left for it. The empty list has to be noticed
    // before it is read.
    gearbox.gears->clear();
    braking.ManagedUpdate(0.02f);
    EXPECT_FLOAT_EQ(bus.vehicle->brakes.offThrottleIntensity, 0.03f);

    Json json;
    std::string error;
    ASSERT_TRUE(Json::TryParse(R"({"finalGearRatio": 4.1, "gears": [-5, 5, 1]})", json, error));
    // The record fills the list that was just emptied, and the displayed range follows it.
    ASSERT_TRUE(FromJson(json, gearbox, error)) << error;
    EXPECT_EQ(gearbox.GetRatiosForDisplay(), "5.00 - 1.00");
    World::Clear();
}

} // namespace vehicle
