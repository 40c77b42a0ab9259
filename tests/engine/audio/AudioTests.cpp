#include "engine/audio/AudioMixer.h"
#include "engine/audio/AudioOutput.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/Synthesis.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "engine/scene/World.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

struct Heard {
    float left;
    float right;
};

class AudioTest : public testing::Test {
protected:
    void SetUp() override {
        World::Clear();
        listener = &SceneObject::Create("Ears").AddComponent<AudioListener>();
        source = &SceneObject::Create("Horn").AddComponent<AudioSource>();
        source->clip = Sound(1.0f).AddTone(440, 0.5f).ToClip("Tone");
    }
    void TearDown() override { World::Clear(); }

    // What is heard in the next tenth of a second.
    static Heard Listen() {
        AudioOutput::StartRecording();
        World::StepFor(0.1);
        const std::vector<float> sound = AudioOutput::StopRecording();
        return {AudioOutput::MeasureLoudness(sound, 0), AudioOutput::MeasureLoudness(sound, 1)};
    }

    Ref<AudioListener> listener;
    Ref<AudioSource> source;
};

} // namespace

TEST_F(AudioTest, IsHeardWhereItIs) {
    EXPECT_EQ(Listen().left, 0);
    source->spatialBlend = 1;
    source->loops = true;
    source->nearDistance = 5;
    source->farDistance = 105;
    source->GetObject().SetPosition({5, 0, 0});
    source->Play();
    Listen();
    const Heard atRight = Listen();
    EXPECT_GT(atRight.right, 5 * atRight.left);
    listener->GetObject().SetEulerAngles({0, 90, 0}); // now it is ahead
    Listen();
    const Heard ahead = Listen();
    EXPECT_NEAR(ahead.left, ahead.right, 0.02f);
    source->GetObject().SetPosition({55, 0, 0});
    Listen();
    EXPECT_NEAR(Listen().left, ahead.left / 2, 0.03f);
    source->GetObject().SetPosition({200, 0, 0});
    Listen();
    EXPECT_LT(Listen().left, 0.001f);
}

TEST_F(AudioTest, PlaysPausesAndEndsOnGameTime) {
    source->Play();
    World::StepFor(0.5);
    EXPECT_NEAR(source->GetTime(), 0.5f, 0.05f);
    source->Pause();
    EXPECT_FALSE(source->IsPlaying());
    World::StepFor(1);
    EXPECT_NEAR(source->GetTime(), 0.5f, 0.05f);
    source->Resume();
    World::StepFor(0.3);
    EXPECT_TRUE(source->IsPlaying());
    World::StepFor(0.4);
    EXPECT_FALSE(source->IsPlaying());
    EXPECT_EQ(source->GetTime(), 0);
}

TEST_F(AudioTest, HoldsAllButWhatIgnoresThePause) {
    source->loops = true;
    source->Play();
    AudioListener::SetPaused(true);
    Listen();
    EXPECT_EQ(Listen().left, 0);
    source->ignoresPause = true;
    Listen();
    EXPECT_GT(Listen().left, 0.1f);
    AudioListener::SetVolume(0);
    Listen();
    EXPECT_EQ(Listen().left, 0);
}

TEST_F(AudioTest, GroupsAndPresetsSetTheVolume) {
    AudioMixer::AddPreset("Quiet Bus", {{"Master/Bus", 0.25f, 1.0f}});
    AudioMixer::AddPreset("Open Bus", {});
    AudioMixer::AddParameter("busVolume", "Master/Bus");
    source->group = "Master/Bus/Horn";
    source->loops = true;
    source->Play();
    Listen();
    const float full = Listen().left;
    AudioMixer::UsePreset("Quiet Bus", 0.2f);
    EXPECT_GT(Listen().left, full * 0.3f); // on its way
    Listen();
    Listen();
    EXPECT_NEAR(Listen().left, full / 4, full * 0.05f);
    EXPECT_TRUE(AudioMixer::SetParameter("busVolume", 0));
    Listen();
    EXPECT_NEAR(Listen().left, full, full * 0.05f);
    AudioMixer::ClearParameter("busVolume");
    float decibels = 0;
    EXPECT_TRUE(AudioMixer::TryGetParameter("busVolume", decibels));
    EXPECT_NEAR(decibels, -12.04f, 0.1f);
    EXPECT_FALSE(AudioMixer::SetParameter("noSuchVolume", 0));
}

TEST_F(AudioTest, TooManySoundsCostTheLeastImportant) {
    source->priority = 10;
    source->loops = true;
    source->Play();
    AudioSource& noise = SceneObject::Create("Noise").AddComponent<AudioSource>();
    noise.priority = 200;
    for (int i = 0; i < 500; ++i) {
        noise.PlayOneShot(source->clip, 0.01f);
    }
    World::Step();
    EXPECT_TRUE(source->IsPlaying());
}

TEST_F(AudioTest, WhatCantBeReadIsSilentAndSaidOnce) {
    LogRecorder log;
    EXPECT_GT(AudioClip::FromFile("/nowhere/horn.wav")->GetLength(), 0);
    AudioClip::FromFile("/nowhere/horn.wav");
    EXPECT_EQ(log.CountErrors(), 1);
    std::vector<float> samples;
    int channels = 0;
    int rate = 0;
    const std::string broken = "RIFF\xFF\xFF\xFF\x7FWAVEfmt \xFF\xFF\xFF\xFF";
    EXPECT_FALSE(AudioClip::TryDecodeWav(broken, samples, channels, rate));
}

TEST(Synthesis, MakesLoopsWithoutAClick) {
    const auto clip = Sound(0.5f).AddTone(97, 0.8f).AddNoise(0.05f).MakeSeamless().ToClip("Loop");
    const auto samples = clip->GetSamples();
    EXPECT_NEAR(clip->GetLength(), 0.4f, 0.001f);
    EXPECT_LT(std::abs(samples.front() - samples.back()), 0.15f);
}
