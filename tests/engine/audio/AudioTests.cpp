// What the player hears, left and right, after each step.

#include "engine/World.h"
#include "engine/assets/Resources.h"
#include "engine/audio/AudioMixer.h"
#include "engine/audio/AudioOutput.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/DieselSynthesis.h"
#include "engine/audio/SoundRecipes.h"
#include "engine/audio/Synthesis.h"
#include "engine/core/FrameBudget.h"
#include "engine/core/Log.h"
#include "engine/core/Workers.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <future>
#include <thread>

using namespace engine;

namespace {

struct Heard {
    float left;
    float right;
};

// The world is cleared in TearDown, while tone is still alive, so the sources go before the clip
// they play.
class AudioTest : public testing::Test {
protected:
    void SetUp() override {
        listener = &SceneObject::Create("Ears").AddComponent<AudioListener>();
        source = &AddSource("Horn");
        source->clip = tone.get();
        source->loops = true;
    }

    void TearDown() override { World::Clear(); }

    static AudioSource& AddSource(const char* name) { return SceneObject::Create(name).AddComponent<AudioSource>(); }

    // What is heard in the next tenth of a second, once the mixer has taken in what changed just now.
    static Heard Listen() {
        // Each call moves the world on by 0.15 s: 0.05 s to settle and 0.1 s that is measured.
        // Tests that count playing time have to include it.
        AudioOutput::StartRecording();
        World::StepFor(0.05);
        AudioOutput::StartRecording();
        World::StepFor(0.1);
        const std::vector<float> sound = AudioOutput::StopRecording();
        return {AudioOutput::MeasureLoudness(sound, 0), AudioOutput::MeasureLoudness(sound, 1)};
    }

    // 440 whole periods fit into the one second, so the clip can loop without a step at its seam.
    std::unique_ptr<AudioClip> tone = Sound(1.0f).AddTone(440, 0.5f).ToClip("Tone");
    Ref<AudioListener> listener;
    Ref<AudioSource> source;
};

} // namespace

TEST_F(AudioTest, IsHeardWhereItIs) {
    source->spatialBlend = 1;
    source->nearDistance = 5;
    source->farDistance = 105;
    source->GetObject().SetPosition({5, 0, 0});
    EXPECT_EQ(Listen().right, 0);
    source->Play();
    const Heard atRight = Listen();
    EXPECT_GT(atRight.right, 0.3f);
    EXPECT_LT(atRight.left, 0.01f);

    listener->GetObject().SetEulerAngles({0, 90, 0}); // now it is ahead
    const Heard ahead = Listen();
    EXPECT_NEAR(ahead.left, ahead.right, 0.001f);
    source->GetObject().SetPosition({55, 0, 0});
    // Between 5 and 105 the loudness falls in a straight line: at 55 it is (105 - 55) / 100, one
    // half, and at 105 nothing is left.
    EXPECT_NEAR(Listen().left, ahead.left / 2, 0.001f);
    source->GetObject().SetPosition({105, 0, 0});
    EXPECT_EQ(Listen().left, 0);

    source->spatialBlend = 0.5f; // half of it is everywhere
    // The listener still looks along x, so this place is to its left. The half that isn't spatial
    // keeps the right ear from falling silent.
    source->GetObject().SetPosition({0, 0, 5});
    const Heard half = Listen();
    EXPECT_GT(half.left, half.right * 1.5f);
    EXPECT_GT(half.right, 0.05f);
}

TEST_F(AudioTest, PlaysPausesAndEndsOnGameTime) {
    source->loops = false;
    source->Play(0.2f);
    World::StepFor(0.7);
    // Of the 0.7 s the first 0.2 s were the delay, which doesn't count as time within the clip.
    EXPECT_NEAR(source->GetTime(), 0.5f, 0.02f);
    source->Pause();
    EXPECT_FALSE(source->IsPlaying());
    source->PlayOneShot(tone.get(), 0.5f); // is heard all the same
    // The number fits a peak of 0.5 * 0.5 = 0.25, whose root mean square is 0.177, with each ear
    // getting 0.707 of it.
    EXPECT_NEAR(Listen().left, 0.125f, 0.01f);
    EXPECT_NEAR(source->GetTime(), 0.5f, 0.02f);
    source->Resume();
    World::StepFor(0.3);
    EXPECT_GT(Listen().left, 0.1f);
    World::StepFor(0.7);
    EXPECT_FALSE(source->IsPlaying());
    EXPECT_EQ(source->GetTime(), 0);

    // Set while nothing plays, the time is kept and Play begins there, which leaves 0.1 s of the
    // clip.
    source->SetTime(0.9f);
    source->Play();
    World::StepFor(0.05);
    EXPECT_NEAR(source->GetTime(), 0.95f, 0.02f);
    World::StepFor(0.1);
    EXPECT_FALSE(source->IsPlaying());
}

// Whatever its wave is doing then.
TEST_F(AudioTest, SoundsStopAndComeBackWithoutAClick) {
    source->Play();
    Listen();
    AudioOutput::StartRecording();
    // The source loops, so it can't end by itself in between. 0.1103 s is about 48.5 periods of
    // the tone, so the changes aren't tied to the moments when the wave is at zero.
    for (const auto& change : {&AudioSource::Pause, &AudioSource::Resume, &AudioSource::Stop}) {
        World::StepFor(0.1103);
        ((*source).*change)();
    }
    World::StepFor(0.1);
    const std::vector<float> sound = AudioOutput::StopRecording();
    float steepest = 0.0f;
    // Left and right alternate, so the previous sample of the same ear is two places back.
    for (std::size_t i = 2; i < sound.size(); ++i) {
        steepest = std::max(steepest, std::abs(sound[i] - sound[i - 2]));
    }
    // Makes sure that there was a tone at all; silence would pass the upper limit too.
    EXPECT_GT(steepest, 0.01f);
    EXPECT_LT(steepest, 0.05f) << "the tone itself rises by 0.03 from one sample to the next";
    EXPECT_EQ(Listen().left, 0);
}

TEST_F(AudioTest, TheWholeGameIsHeldOrTurnedDownButForWhatIgnoresIt) {
    source->Play();
    AudioListener::SetPaused(true);
    EXPECT_EQ(Listen().left, 0);
    EXPECT_TRUE(source->IsPlaying()); // so that nobody starts it again
    source->ignoresPause = true;
    EXPECT_GT(Listen().left, 0.1f);
    AudioListener::SetVolume(0);
    EXPECT_EQ(Listen().left, 0);
    source->ignoresGameVolume = true;
    EXPECT_GT(Listen().left, 0.1f);
    // Pause and volume zero are still in force and ignored by now, so it is the inactive object
    // alone that silences the source.
    source->GetObject().SetActive(false);
    EXPECT_EQ(Listen().left, 0);
}

TEST_F(AudioTest, GroupsAndPresetsSetTheVolume) {
    AudioMixer::AddPreset("Quiet Bus", {{"Master/Bus", 0.25f, 1.0f}});
    AudioMixer::AddPreset("Muffled Bus", {{"Master/Bus", 1.0f, 0.1f}});
    AudioMixer::AddParameter("busVolume", "Master/Bus");
    source->group = "Master/Bus/Horn";
    source->Play();
    const float full = Listen().left;
    // The change takes 0.3 s. The first Listen ends after 0.15 s, half way, the second at its end,
    // and only the third is measured at a quarter.
    AudioMixer::UsePreset("Quiet Bus", 0.3f);
    EXPECT_GT(Listen().left, full * 0.3f); // on its way
    Listen();
    EXPECT_NEAR(Listen().left, full / 4, full * 0.01f);
    EXPECT_TRUE(AudioMixer::SetParameter("busVolume", 6));
    // 6 decibels are a factor of 10 ^ (6 / 20), nearly 2. The parameter takes the place of the
    // preset's 0.25 and isn't multiplied with it.
    EXPECT_NEAR(Listen().left, full * 2, full * 0.02f);
    AudioMixer::ClearParameter("busVolume");
    float decibels = 0;
    EXPECT_TRUE(AudioMixer::TryGetParameter("busVolume", decibels));
    // Cleared, the parameter shows what the preset says again: 20 * log10(0.25) = -12.04.
    EXPECT_NEAR(decibels, -12.04f, 0.1f);
    EXPECT_FALSE(AudioMixer::SetParameter("noSuchVolume", 0));

    const std::unique_ptr<AudioClip> hiss = Sound(1.0f).AddTone(12000, 0.5f).ToClip("Hiss");
    AudioMixer::UsePreset("Muffled Bus");
    // The muffling takes away high tones only: the 440 Hz of the horn pass almost whole, the 12000
    // Hz of the hiss hardly.
    EXPECT_GT(Listen().left, full * 0.9f);
    source->clip = hiss.get();
    source->Play();
    EXPECT_LT(Listen().left, full * 0.2f);
}

TEST_F(AudioTest, TheLeastImportantSoundsMakeRoomAndComeBack) {
    const std::unique_ptr<AudioClip> silence = Sound(0.5f).AddTone(20, 0.001f).ToClip("Silence");
    source->priority = 200;
    source->Play();
    const float alone = Listen().left;
    AudioSource& crowd = AddSource("Crowd");
    // More sounds than are mixed at once, so the horn with its priority of 200 has to give way.
    // They last 0.5 s, and the horn must be back afterwards without another Play.
    for (int i = 0; i < 500; ++i) {
        crowd.PlayOneShot(silence.get());
    }
    EXPECT_LT(Listen().left, alone / 4);
    World::StepFor(0.5);
    EXPECT_NEAR(Listen().left, alone, alone * 0.01f);
}

TEST_F(AudioTest, AClipThatGoesAwayFallsSilent) {
    source->Play();
    Listen();
    tone.reset();
    EXPECT_EQ(Listen().left, 0);
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(AudioTest, WhatCantBeReadIsSilentAndSaidOnce) {
    LogRecorder log;
    // A missing file still gives a clip with a length, so the result can be used without a check
    // for null.
    EXPECT_GT(AudioClip::FromFile("/nowhere/horn.wav")->GetLength(), 0);
    AudioClip::FromFile("/nowhere/horn.wav");
    EXPECT_EQ(log.CountErrors(), 1);
    std::vector<float> samples;
    int channels = 0;
    int rate = 0;
    // The chunk sizes claim far more than the few bytes there are, so the decoder has to check
    // them against the end of the data before it reads on.
    const std::string broken = "RIFF\xFF\xFF\xFF\x7FWAVEfmt \xFF\xFF\xFF\xFF";
    EXPECT_FALSE(AudioClip::TryDecodeWav(broken, samples, channels, rate));
}

// Where there is a player, no picture waits for a sound that nobody hears yet.
TEST_F(AudioTest, SharedClipsAreDrawnByAnotherThreadUnlessSomebodyNeedsThemBefore) {
    // Static, because the registered function has no captures and may run on another thread after
    // load has returned.
    static std::thread::id drawnBy;
    const auto load = [](const char* path) {
        drawnBy = {};
        AudioClip::Register(path, [] {
            drawnBy = std::this_thread::get_id();
            return Sound(0.1f).AddTone(440, 0.5f).ToClip("Beep");
        });
        return Resources::Load<AudioClip>(path);
    };
    const std::vector<float> beep = load("Beeps/Without a player")->ReadSamples();
    EXPECT_EQ(drawnBy, std::this_thread::get_id());

    FrameBudget::SetLimit(FrameBudget::inPlay);
    const Ref<AudioClip> later = load("Beeps/Later");
    // Without this wait the other thread could still be writing drawnBy while it is read here.
    WaitForBackgroundWork();
    EXPECT_NE(drawnBy, std::this_thread::get_id());
    EXPECT_EQ(later->ReadSamples(), beep);
    EXPECT_EQ(later->GetName(), "Beep");

    const int workers = GetWorkerCount();
    SetWorkerCount(1);
    std::promise<void> end;
    // Keeps the only worker busy until end is set, so ReadSamples has to draw the clip on this
    // thread instead of waiting for its turn. The shared future can be copied along with the
    // closure, which a plain one couldn't.
    RunInBackground([isOver = end.get_future().share()] { isOver.wait(); }); // nobody else has time
    EXPECT_EQ(load("Beeps/At once")->ReadSamples(), beep);
    EXPECT_EQ(drawnBy, std::this_thread::get_id());
    // Before the worker count changes, as the blocked worker can't finish until then.
    end.set_value();
    SetWorkerCount(workers);
}

// The largest step from one sample to the next, within the clip and from its end to its beginning.
static std::pair<float, float> MeasureSteps(const AudioClip& clip) {
    // Neighbours in the list are neighbours in time only if the clip has one channel, and front
    // and back need at least one sample.
    const std::vector<float> samples = clip.ReadSamples();
    float largest = 0;
    for (std::size_t i = 1; i < samples.size(); ++i) {
        largest = std::max(largest, std::abs(samples[i] - samples[i - 1]));
    }
    return {largest, std::abs(samples.front() - samples.back())};
}

TEST(Synthesis, LoopsGoRoundWithoutAClickAndEvenlyLoud) {
    std::vector<std::unique_ptr<AudioClip>> loops;
    // 97 Hz makes whole periods in the 1 s that remains, so what is blended over the seam is in
    // phase and the peak stays at 0.8.
    loops.push_back(Sound(1.1f).AddTone(97, 0.8f).MakeSeamless(0.1f).ToClip("Tone"));
    EXPECT_NEAR(loops[0]->GetLength(), 1, 0.001f);
    EXPECT_NEAR(std::ranges::max(loops[0]->ReadSamples()), 0.8f, 0.01f);
    loops.push_back(MakeHorn());
    loops.push_back(MakeEngineLoop());
    loops.push_back(MakeReverseBeep());
    loops.push_back(MakeReverseMelody({880, 698}, 0.4f));
    for (const std::unique_ptr<AudioClip>& loop : loops) {
        const auto [largest, seam] = MeasureSteps(*loop);
        EXPECT_LE(seam, largest) << loop->GetName();
    }
}

TEST(Synthesis, SoundsOfOnceBeginAndEndInSilence) {
    std::vector<std::unique_ptr<AudioClip>> sounds;
    sounds.push_back(MakeClick());
    sounds.push_back(MakeChime({784, 988, 1319}));
    sounds.push_back(MakeCoins(5));
    sounds.push_back(MakeAirRelease());
    sounds.push_back(MakeStarter());
    sounds.push_back(MakeGearChange());
    sounds.push_back(MakeCrash());
    for (const std::unique_ptr<AudioClip>& sound : sounds) {
        const std::vector<float> samples = sound->ReadSamples();
        EXPECT_LT(std::abs(samples.front()), 0.02f) << sound->GetName();
        EXPECT_LT(std::abs(samples.back()), 0.02f) << sound->GetName();
        // A clip of pure silence would pass the two checks above.
        EXPECT_GT(std::ranges::max(samples), 0.3f) << sound->GetName();
    }
}

// How much of one frequency there is.
static double MeasureTone(const AudioClip& clip, double frequency) {
    // Sums the samples against a cosine and a sine of the frequency. The length of the two
    // together doesn't depend on where in its wave the tone begins. With several channels only the
    // first is read.
    double along = 0;
    double across = 0;
    const std::vector<float> samples = clip.ReadSamples();
    const auto channels = static_cast<std::size_t>(clip.GetChannels());
    for (std::size_t i = 0; i < samples.size(); i += channels) {
        const double angle = 2 * 3.14159265358979 * frequency * static_cast<double>(i / channels) / clip.GetRate();
        along += std::cos(angle) * samples[i];
        across += std::sin(angle) * samples[i];
    }
    return std::hypot(along, across) / static_cast<double>(clip.GetSampleCount());
}

TEST(DieselSynthesis, FiresAsOftenAsItTurnsAndLopesAlittle) {
    for (const int cylinders : {4, 6}) {
        const std::unique_ptr<AudioClip> loop = MakeDieselLoop({.cylinders = cylinders}, 1200, 1);
        // Each cylinder fires once in two turns: 1200 a minute give 40 firings a second with four
        // cylinders and 60 with six. The whole cycle comes 10 times a second, so with four the
        // lope shows at 50 Hz and next to nothing at 45.
        const double firings = 1200.0 / 60 * cylinders / 2;
        const double cycle = 1200.0 / 120; // what one uneven cylinder adds
        EXPECT_GT(MeasureTone(*loop, firings), 5 * MeasureTone(*loop, firings + cycle));
        EXPECT_GT(MeasureTone(*loop, firings + cycle), 3 * MeasureTone(*loop, firings + cycle / 2));
        const auto [largest, seam] = MeasureSteps(*loop);
        EXPECT_LE(seam, largest);
    }
}
