#pragma once
// AudioClip: a sound in memory, drawn by program (Synthesis.h) or read from a file. Those that the game shares have a
// path in the Resources; any other belongs to whoever made it. Only those with one channel can be placed in the world.

#include "engine/core/Object.h"

#include <memory>
#include <span>
#include <string>
#include <vector>

namespace engine {

class AudioClip final : public Object {
    friend class AudioChannels;

public:
    // Samples lie within -1..1; those of two channels take turns.
    AudioClip(std::string name, std::vector<float> samples, int channels = 1, int rate = 48000);
    ~AudioClip() override;

    // WAV. An unreadable one is logged once and comes as silence.
    static std::unique_ptr<AudioClip> FromFile(const std::string& path);
    static bool TryDecodeWav(std::string_view bytes, std::vector<float>& samples, int& channels, int& rate);

    const std::string& GetName() const { return _name; }
    std::string_view GetDisplayName() const override { return _name; }
    float GetLength() const { return static_cast<float>(GetSampleCount()) / static_cast<float>(_rate); } // seconds
    int GetSampleCount() const { return static_cast<int>(_samples.size()) / _channels; }                 // a channel
    int GetChannels() const { return _channels; }
    int GetRate() const { return _rate; }
    std::span<const float> GetSamples() const { return _samples; }

private:
    std::string _name;
    std::vector<float> _samples;
    int _channels;
    int _rate;
    mutable unsigned _buffer = 0; // OpenAL's copy, once it was heard
};

} // namespace engine
