/*
 * Listens to a bus through its life: silent, idling, pulling, hooting, switched off and crashing.
 * Loudness is compared between recordings of one drive, so the order of the steps matters, and the
 * world moves on during each recording.
 */
#include "engine/audio/AudioOutput.h"
#include "engine/audio/SoundRecipes.h"
#include "engine/vehicle/VehicleSounds.h"
#include "tests/engine/vehicle/TestBus.h"

#include <gtest/gtest.h>

using namespace engine;

static float Listen(double seconds) {
    // Recording runs while the world steps, and the loudness of both channels is added up.
    AudioOutput::StartRecording();
    World::StepFor(seconds);
    const std::vector<float> heard = AudioOutput::StopRecording();
    return AudioOutput::MeasureLoudness(heard, 0) + AudioOutput::MeasureLoudness(heard, 1);
}

TEST(VehicleSounds, TellWhatTheVehicleDoes) {
    // The sounds get plain pointers to these clips, so the clips must outlive the objects that
    // play them.
    const std::unique_ptr<AudioClip> hum = MakeEngineLoop();
    const std::unique_ptr<AudioClip> horn = MakeHorn();
    const std::unique_ptr<AudioClip> crash = MakeCrash();
    const TestBus bus;
    SceneObject& object = bus.vehicle->GetObject();
    object.AddComponent<AudioListener>();
    VehicleSounds& sounds = object.AddComponent<VehicleSounds>();
    sounds.engineRunning.clips = {hum.get()};
    sounds.horn.clips = {horn.get()};
    sounds.horn.baseVolume = 1;
    sounds.crash.clips = {crash.get()};

    World::StepFor(1);
    EXPECT_EQ(Listen(0.5), 0);
    bus.StartEngine();
    const float idle = Listen(0.5);
    EXPECT_GT(idle, 0.05f);
    EXPECT_NEAR(sounds.engineRunning.source->pitch, 1, 0.05f);
    bus.Press(1, 0);
    World::StepFor(3);
    EXPECT_GT(Listen(0.5), idle * 1.3f);
    EXPECT_GT(sounds.engineRunning.source->pitch, 1.5f);
    bus.Press(0, 0);
    World::StepFor(0.5);
    // A new reference with the pedal up, so that the horn is compared with the bus as it sounds
    // now.
    const float rolling = Listen(0.5);
    bus.vehicle->input.values.horn = true;
    EXPECT_GT(Listen(0.5), rolling * 1.5f);
    bus.vehicle->input.values.horn = false;

    bus.vehicle->engine.Stop(); // and runs down
    World::StepFor(2);
    EXPECT_EQ(Listen(0.2), 0);
    SceneObject& wall = SceneObject::Create("Wall");
    // The bus reaches 6 ahead of its middle and the wall's face is at 11.5. It still rolls without
    // its engine and has 1.5 seconds to cover the 5.5 between.
    wall.SetPosition(bus.GetPosition() + Vector3{0, 2, 12});
    wall.AddComponent<BoxCollider>().SetBox({}, {20, 4, 1});
    EXPECT_GT(Listen(1.5), 0.05f);
    // Empties the world while the clips still exist, as this test has no fixture to do it.
    World::Clear();
}
