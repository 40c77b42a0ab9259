#include "game/vehicle/DrivingSounds.h"

#include "engine/audio/AudioOutput.h"
#include "engine/vehicle/VehicleLights.h"
#include "game/vehicle/BusSounds.h"
#include "tests/engine/vehicle/TestBus.h"

#include <gtest/gtest.h>

using namespace engine;

namespace vehicle {

static float Listen(double seconds) {
    AudioOutput::StartRecording();
    World::StepFor(seconds);
    return AudioOutput::MeasureLoudness(AudioOutput::StopRecording(), 0);
}

TEST(DrivingSounds, TellWhatTheBusDoesBesideItsEngine) {
    RegisterBusSounds();
    const TestBus bus;
    SceneObject& object = bus.vehicle->GetObject();
    object.AddComponent<AudioListener>();
    object.AddComponent<VehicleLights>();
    object.AddComponent<DrivingSounds>();
    World::StepFor(1);
    EXPECT_EQ(Listen(0.5), 0);
    bus.vehicle->input.values.leftBlinker = true;
    EXPECT_GT(Listen(1), 0.001f);
    bus.vehicle->input.values.leftBlinker = true;
    World::StepFor(1);
    EXPECT_EQ(Listen(0.5), 0);

    bus.StartEngine(); // without a sound of its own here
    bus.Press(1, 0);
    bus.MeasureTimeTo(30);
    const float slow = Listen(0.3);
    EXPECT_GT(slow, 0.003f);
    bus.MeasureTimeTo(60);
    EXPECT_GT(Listen(0.3), slow * 1.5f);

    bus.Press(0, 1);
    World::StepFor(10);
    EXPECT_EQ(Listen(0.3), 0);
    bus.Press(0, 0); // lets the air out
    EXPECT_GT(Listen(0.3), 0.005f);
    World::Clear();
}

} // namespace vehicle
