// Drives the bus down the street with the keyboard.

#include "engine/World.h"
#include "engine/audio/AudioOutput.h"
#include "engine/core/Log.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/vehicle/VehicleController.h"
#include "game/StartUp.h"
#include "game/cameras/SimCameraDirector.h"
#include "game/street/StreetDriver.h"
#include "game/street/StreetRoads.h"
#include "game/ui/messages/ObjectiveMessageSystem.h"

#include <gtest/gtest.h>

#include <set>

using namespace engine;

namespace {

// The key stays down through every step of StepFor. The closing step runs with the key up again,
// so the world sees the release before the next call and two Holds of V in a row count as two
// presses.
void Hold(Key key, double seconds) {
    Input::InjectKey(key, true);
    World::StepFor(seconds);
    Input::InjectKey(key, false);
    World::Step();
}

// Clearing first keeps leftovers of an earlier ride out, which the test that compares two rides
// depends on. Both start-up waves must have run before the scene loads, and the second of stepping
// lets it settle before anybody looks up the bus.
void StartStreet() {
    World::Clear();
    StartUp::Run(StartUpWave::Registration);
    StartUp::Run(StartUpWave::BeforeFirstScene);
    Scenes::Load("street");
    World::StepFor(1);
}

struct Ride {
    std::vector<Vector3> trace; // where the bus is, every second
    float farthestOffCourse = 0.0f;
    bool hasHalted = false; // at the bus stop
    bool hasArrived = false;
    std::set<std::string> objectives; // that the driver was given
};

// Bends, a hill and a stop, with nobody at the keys.
Ride LetItDrive() {
    StartStreet();
    // The driver is added to the bus's own object, so its position is the bus's and GetComponent
    // finds the controller beside it.
    auto& driver = Scenes::FindFirst<VehicleController>()->GetObject().AddComponent<street::StreetDriver>();
    Ride ride;
    // A bus that never arrives ends the loop after 180 simulated seconds with hasArrived still
    // false, so the test fails instead of hanging.
    for (int second = 0; second < 180 && !ride.hasArrived; ++second) {
        World::StepFor(1);
        ride.trace.push_back(driver.GetObject().GetPosition());
        ride.farthestOffCourse = std::max(ride.farthestOffCourse, std::abs(driver.GetDistanceOffCourse()));
        const bool isAtStop = std::abs(driver.GetDistance() - street::StreetRoads::busStop) < 2.0f;
        // Place and speed must both fit in the same sample, and samples are a second apart: a
        // shorter halt could be missed.
        ride.hasHalted |= isAtStop && driver.GetComponent<VehicleController>()->GetSpeed() < 0.05f;
        ride.hasArrived = driver.HasArrived();
        for (const Ref<ui::ObjectiveMessage>& objective : Scenes::FindAll<ui::ObjectiveMessage>()) {
            // A title that stays up for many seconds is inserted each time but counts once in the
            // set.
            ride.objectives.insert(objective->_messageTitle->GetLayout().plainText);
        }
    }
    World::Clear();
    return ride;
}

} // namespace

TEST(Street, ABusThatDrivesItselfKeepsToItsLane) {
    const LogRecorder log;
    const Ride ride = LetItDrive();
    EXPECT_TRUE(ride.hasHalted);
    EXPECT_TRUE(ride.hasArrived);
    EXPECT_EQ(ride.objectives.size(), 2u);
    EXPECT_LT(ride.farthestOffCourse, 0.6f);
    // This plays the whole ride a second time. The traces must match in length as well as in each
    // position.
    EXPECT_EQ(LetItDrive().trace, ride.trace) << "the same ride must be the same to the last bit";
    EXPECT_EQ(log.CountErrors(), 0);
}

TEST(Street, ThePlayerDrivesAndLooksAround) {
    const LogRecorder log;
    StartStreet();
    const Ref<VehicleController> bus = Scenes::FindFirst<VehicleController>();
    const Ref<cameras::SimCameraDirector> views = Scenes::FindFirst<cameras::SimCameraDirector>();
    const Vector3 start = bus->GetObject().GetPosition();

    Hold(Key::W, 2); // the engine is off
    EXPECT_LT(Distance(bus->GetObject().GetPosition(), start), 1);
    Hold(Key::E, 0.1);
    World::StepFor(1.5);
    AudioOutput::StartRecording();
    Hold(Key::W, 4);
    EXPECT_GT(AudioOutput::MeasureLoudness(AudioOutput::StopRecording(), 0), 0.05f);
    EXPECT_GT(bus->GetForwardSpeed(), 5);
    const Vector3 eye = views->GetRig()->GetCamera()->GetObject().GetPosition();
    // Seen from the bus itself, a z below -10 puts the camera more than ten units behind it, so
    // this is the view from outside.
    EXPECT_LT(bus->GetObject().InverseTransformPoint(eye).z, -10);

    Hold(Key::V, 0.1);
    EXPECT_EQ(views->GetCurrentView(), cameras::SimViewId::Orbit);
    Hold(Key::V, 1.5);
    EXPECT_EQ(views->GetCurrentView(), cameras::SimViewId::Interior);
    Hold(Key::S, 3);
    EXPECT_LT(bus->GetSpeed(), 1);
    EXPECT_EQ(log.CountErrors(), 0);
    World::Clear();
}
