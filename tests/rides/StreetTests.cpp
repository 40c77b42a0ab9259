// Drives the bus down the street with the keyboard.

#include "engine/audio/AudioOutput.h"
#include "engine/core/Log.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/scene/World.h"
#include "engine/vehicle/VehicleController.h"
#include "game/StartUp.h"
#include "game/cameras/SimCameraDirector.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

void Hold(Key key, double seconds) {
    Input::InjectKey(key, true);
    World::StepFor(seconds);
    Input::InjectKey(key, false);
    World::Step();
}

} // namespace

TEST(Street, ThePlayerDrivesAndLooksAround) {
    World::Clear();
    StartUp::Run(StartUpWave::Registration);
    StartUp::Run(StartUpWave::BeforeFirstScene);
    const LogRecorder log;
    Scenes::Load("street");
    World::StepFor(1);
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
