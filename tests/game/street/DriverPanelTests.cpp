/*
 * Plays the street as a newcomer would, with injected taps, touches and keys, and checks that the
 * advice on the panel keeps up with the bus: start the engine, drive off, then nothing.
 */
#include "engine/World.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Label.h"
#include "engine/vehicle/VehicleController.h"
#include "game/street/StreetScene.h"
#include "game/vehicle/input/CustomMobileVehicleInputProvider.h"

#include <gtest/gtest.h>

namespace street {
namespace {

using namespace engine;

Vector2 GetPixel(const Component& control) {
    // The control's own origin in the world serves as its place on the screen, which is where a
    // finger has to be injected.
    const Vector3 place = control.GetObject().TransformPoint({});
    return {place.x, place.y};
}

// Empty when there is none.
std::string ReadAdvice() {
    const Ref<SceneObject> advice = Scenes::FindObject("Driver Panel")->FindChild("Advice");
    return advice->IsActive() ? advice->GetComponentInChildren<Label>()->GetText() : "";
}

TEST(DriverPanel, LeadsANewcomerFromStandingStillToDriving) {
    World::Clear();
    RegisterScenes();
    Scenes::Load("street");
    World::StepFor(0.2);
    const auto bus = VehicleController::GetActive();
    const auto controls = Scenes::FindFirst<vehicle::CustomMobileVehicleInputProvider>();
    EXPECT_TRUE(ReadAdvice().starts_with("Start the engine"));
    Input::InjectTap(GetPixel(*controls->engineStartStopButton));
    // Starting takes a while, and the advice changes once the engine runs.
    World::StepFor(1.5);
    EXPECT_TRUE(bus->engine.IsRunning());
    EXPECT_TRUE(ReadAdvice().starts_with("Drive off"));
    // Held until Ended is injected below, so the bus gathers speed all the while.
    Input::InjectTouch(1, TouchPhase::Began, GetPixel(*controls->throttleButton));
    World::StepFor(4);
    EXPECT_GT(bus->GetSpeed(), 3.0f);
    EXPECT_EQ(ReadAdvice(), "");
    Input::InjectTouch(1, TouchPhase::Ended, GetPixel(*controls->throttleButton));

    Input::InjectKey(Key::S, true); // the pedals give way to the keys, and nothing invisible takes a finger
    World::StepFor(1);
    Input::InjectTouch(1, TouchPhase::Began, GetPixel(*controls->throttleButton));
    World::StepFor(0.2);
    // The finger rests where the pedal was, but a hidden pedal must not answer.
    EXPECT_EQ(controls->GetThrottle(), 0.0f);
    World::Clear();
}

} // namespace
} // namespace street
