#pragma once
// Synthesis: sounds made by program. A Sound is drawn in layers, shaped, and becomes a clip.
//
//   AudioClip::Register("Sounds/Click", [] {
//       return Sound(0.05f).AddTone(1800, 0.5f).Fade(0.001f, 0.04f).ToClip("Click");
//   });
//
// The same calls give the same samples, everywhere.

#include "engine/audio/AudioClip.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {

enum class Wave {
    Sine,
    Triangle,
    Square,
    Saw
};

class Sound {
public:
    static constexpr int rate = 48000;

    explicit Sound(float seconds);
    // To change a clip that is there; of two channels the left one.
    explicit Sound(const AudioClip& clip);

    float GetLength() const { return static_cast<float>(_samples.size()) / rate; }

    // All add to what is there. Frequencies in hertz, volumes 0..1.
    Sound& AddTone(float frequency, float volume, Wave wave = Wave::Sine);
    // A tone that glides from one frequency to another.
    Sound& AddSweep(float from, float to, float volume, Wave wave = Wave::Sine);
    // A reed that air drives, as in a trumpet: its pitch, loudness and edge waver with the pressure. Loops of two
    // seconds close when the frequency is a multiple of a half. `from` lets two of them waver each for itself.
    Sound& AddReed(float frequency, float volume, float from = 0.0f);
    Sound& AddNoise(float volume, std::uint32_t seed = 1);
    Sound& Add(const Sound& other, float atSecond = 0.0f, float volume = 1.0f);
    // The same in a loop: what reaches beyond the end goes on at the beginning.
    Sound& AddRound(const Sound& other, float atSecond, float volume = 1.0f);

    // Rises and falls away at its ends.
    Sound& Fade(float rise, float fall);
    // Dies away to a hundredth in this time, as struck things do.
    Sound& Decay(float seconds);
    Sound& LowPass(float frequency);
    Sound& HighPass(float frequency);
    // Overdriven: warm at 1, harsh at 10.
    Sound& Drive(float amount);
    // Swings evenly about 0, with this as its highest value.
    Sound& Normalize(float peak = 0.9f);
    // Mixes its end into its beginning, so that it can be played round and round without a click. It gets shorter by
    // the overlap. Tones stay clean when they swing a whole number of times in what is left.
    Sound& MakeSeamless(float overlap = 0.1f);

    std::unique_ptr<AudioClip> ToClip(std::string name) const;
    // Takes half the memory: for loops without tones above 10 kHz.
    std::unique_ptr<AudioClip> ToHalfRateClip(std::string name) const;

private:
    std::vector<float> _samples;
};

// Every second sample of a loop, with what would be heard wrongly then taken out.
std::vector<float> HalveRate(const std::vector<float>& loop);

} // namespace engine
