/*
 * Checks how loud the game is when several parts want a say in it, then how the ride is mixed and
 * from where it is heard. GameAudioVolume joins the player's preference, ducking, suppression and
 * loading into one volume, which the tests read from the listener. Its state is static, so the
 * fixture resets it before and after each test. Fades move only while the world is stepped, so a
 * check right after a call sees just what changes at once.
 */
#include "engine/World.h"
#include "engine/audio/AudioMixer.h"
#include "engine/audio/AudioSource.h"
#include "game/vehicle/sounds/AudioListenerAnchor.h"
#include "game/vehicle/sounds/AudioManager.h"
#include "game/vehicle/sounds/GameAudioVolume.h"

#include <gtest/gtest.h>

using namespace engine;

namespace vehicle {
namespace {

class AudioVolumeTest : public testing::Test {
protected:
    void SetUp() override { GameAudioVolume::Reset(); }
    void TearDown() override { SetUp(); }

    static float GetHeard() { return AudioListener::GetVolume(); }
};

TEST_F(AudioVolumeTest, RadioLoadingAndPauseAgree) {
    GameAudioVolume::SetPreference(0.8f);
    // The target is 0.8 * 0.5 = 0.4. At a rate of 1 per second the volume has come down from 0.8
    // to 0.6 after 0.2 s.
    GameAudioVolume::SetDucked(true, 0.5f, 1.0f);
    World::StepFor(0.2);
    EXPECT_NEAR(GetHeard(), 0.6f, 0.05f); // on its way
    World::StepFor(0.5);
    EXPECT_NEAR(GetHeard(), 0.4f, 0.01f);
    GameAudioVolume::SetSuppressed(true);
    EXPECT_EQ(GetHeard(), 0);
    GameAudioVolume::SetSuppressed(false);
    GameAudioVolume::SetPreference(0.9f); // counts after the radio
    EXPECT_NEAR(GetHeard(), 0.4f, 0.01f);
    // With 0 as the last argument there is no fade, so the new preference is heard without a step.
    GameAudioVolume::SetDucked(false, 0, 0);
    EXPECT_NEAR(GetHeard(), 0.9f, 0.001f);

    GameAudioVolume::SetLoading(true);
    EXPECT_EQ(GetHeard(), 0);
    World::StepFor(1);
    EXPECT_EQ(GetHeard(), 0);
    GameAudioVolume::SetLoading(false);
    // Loading silences at once but ends in a fade: halfway, 0.45 of 0.9, after a quarter of a
    // second.
    World::StepFor(0.25);
    EXPECT_NEAR(GetHeard(), 0.45f, 0.1f);
    World::StepFor(0.5);
    EXPECT_NEAR(GetHeard(), 0.9f, 0.001f);
}

TEST_F(AudioVolumeTest, WhatThePlayerSetsUnderTheRadioStays) {
    GameAudioVolume::SetDucked(true, 0.45f, 0);
    // The level set now replaces the one kept from before the radio, which would otherwise come
    // back here.
    GameAudioVolume::SetLevel(0.3f);
    GameAudioVolume::SetDucked(false, 0, 0);
    EXPECT_NEAR(GetHeard(), 0.3f, 0.001f);
}

TEST_F(AudioVolumeTest, ARadioThatComesBackWhileTheGameFadesInLeavesItsVolume) {
    GameAudioVolume::SetDucked(true, 0.5f, 0);
    GameAudioVolume::SetDucked(false, 0, 1.0f);
    World::StepFor(0.1);
    // The fade is at about 0.6 by now. If that were taken for the player's volume, the game would
    // stay too quiet after the radio.
    GameAudioVolume::SetDucked(true, 0.5f, 0);
    GameAudioVolume::SetDucked(false, 0, 0);
    EXPECT_NEAR(GetHeard(), 1.0f, 0.001f);
}

TEST_F(AudioVolumeTest, TheRideIsMixedForItsViewAndHeardFromTheBus) {
    AudioManager::RegisterMixes();
    const AudioGroup& engineGroup = AudioGroup::Get("Master/Vehicle/Engine");
    AudioManager& mix = SceneObject::Create("Mix").AddComponent<AudioManager>();
    mix.SetCabinView(true);
    World::StepFor(0.4);
    const float inCabin = engineGroup.GetGain();
    EXPECT_LT(inCabin, 0.9f);
    mix.EnterEndScreen();
    // The view changes after the end screen has begun, and the engine must still stay below half
    // of its cabin gain.
    mix.SetCabinView(false);
    World::StepFor(0.4);
    EXPECT_LT(engineGroup.GetGain(), inCabin * 0.5f);

    SceneObject& camera = SceneObject::Create("Camera");
    camera.AddComponent<AudioListener>();
    camera.SetPose({0, 9, -20}, Quaternion::Euler(20, 90, 0));
    SceneObject& bus = SceneObject::Create("Bus");
    AudioListenerAnchor::Install(&camera, &bus);
    // The bus moves only after the anchor is installed, so the ears have to follow it: 1.5 above
    // the bus, but turned the way the camera looks.
    bus.SetPosition({100, 0, 0});
    World::StepFor(0.1);
    const SceneObject& ears = AudioListener::GetActive()->GetObject();
    EXPECT_LT(Distance(ears.GetPosition(), {100, 1.5f, 0}), 0.001f);
    EXPECT_LT(Angle(ears.GetForward(), camera.GetForward()), 0.1f);
}

} // namespace
} // namespace vehicle
