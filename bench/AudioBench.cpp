// What a busy street costs to hear: 200 engines and a listener among them, one frame of 1/60 s.

#include "engine/World.h"
#include "engine/audio/AudioOutput.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundRecipes.h"

#include <benchmark/benchmark.h>

using namespace engine;

// Times a frame with 200 looping engines, with and without recording the output, and then the
// making of the engine loop itself. The sources share one clip by plain pointer; the function owns
// it, and World::Clear takes the sources away before the clip goes.
static void HearStreet(benchmark::State& state) {
    World::Clear();
    const std::unique_ptr<AudioClip> engineSound = MakeEngineLoop();
    SceneObject::Create("Ear").AddComponent<AudioListener>();
    for (int i = 0; i < 200; ++i) {
        AudioSource& source = SceneObject::Create("Car").AddComponent<AudioSource>();
        // Twenty columns 6 m apart, each car 1 m further on: car 0 is at x = -60, z = 0, car 199
        // at x = 54, z = 199.
        source.GetObject().SetPosition({static_cast<float>(i % 20 - 10) * 6.0f, 0.0f, static_cast<float>(i)});
        source.clip = engineSound.get();
        source.loops = true;
        source.spatialBlend = 1.0f;
        source.farDistance = 80.0f;
        source.Play();
    }
    const bool isHeard = state.range(0) != 0;
    for (auto _ : state) {
        if (isHeard) {
            AudioOutput::StartRecording(); // begins anew each time, or it would grow
        }
        World::Step();
    }
    World::Clear();
}

BENCHMARK(HearStreet)->ArgName("heard")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

static void MakeEngineSound(benchmark::State& state) {
    for (auto _ : state) {
        benchmark::DoNotOptimize(MakeEngineLoop());
    }
}

BENCHMARK(MakeEngineSound)->Unit(benchmark::kMillisecond);
