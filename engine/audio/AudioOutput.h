#pragma once
// AudioOutput: the mixed sound. The loudspeaker plays it when there is one. Without, it is made on game time, and only
// while somebody records it, so that tests can say what was heard and long rides cost nothing:
//
//   AudioOutput::StartRecording();
//   World::StepFor(0.5);
//   const std::vector<float> heard = AudioOutput::StopRecording();
//   EXPECT_GT(AudioOutput::MeasureLoudness(heard, 1), 0.1f);      // on the right

#include <memory>
#include <span>
#include <vector>

namespace engine {

class AudioFeed;

class AudioOutput {
    friend class World;

public:
    static constexpr int rate = 48000; // frames a second, each with a left and a right sample

    // For a game with a player. False when there is no device, which is no error.
    static bool OpenDevice();
    static void CloseDevice();
    static bool HasDevice();
    static bool IsHeard(); // by somebody with a loudspeaker, or a recording

    // Heard from now on, at its own volume, as long as somebody else holds it.
    static void Add(const std::shared_ptr<AudioFeed>& feed);

    static void StartRecording();
    static std::vector<float> StopRecording();

    // Root mean square: 0 is silence, 0.71 a full sine. Channel 0 is left, 1 right.
    static float MeasureLoudness(std::span<const float> recording, int channel);

private:
    // Once a frame, after everything has moved.
    static void Update(double seconds);
    static void Clear();
    // On the loudspeaker's own thread, if there is one.
    static void Render(std::span<float> samples);
};

} // namespace engine
