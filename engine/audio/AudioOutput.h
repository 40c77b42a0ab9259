#pragma once
// AudioOutput: the mixed sound. The device plays it when one is open; otherwise it is rendered on game time, so that
// tests can say what was heard.

#include <span>
#include <vector>

namespace engine {

class AudioOutput {
public:
    static constexpr int rate = 48000; // frames a second, each with a left and a right sample

    // For a game with a player. False when there is no device, which is no error.
    static bool OpenDevice();
    static void CloseDevice();
    static bool HasDevice();

    // Keeps what is rendered from now on, without a device.
    static void StartRecording();
    static std::vector<float> StopRecording();

    // Root mean square: 0 is silence. Channel 0 is left, 1 right.
    static float MeasureLoudness(std::span<const float> recording, int channel);
};

} // namespace engine
