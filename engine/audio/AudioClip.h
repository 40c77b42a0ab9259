#pragma once
// AudioClip: a sound in memory. Only those with one channel can be placed in the world.

#include "engine/core/Object.h"

#include <memory>
#include <span>
#include <string>
#include <vector>

namespace engine {

class AudioClip final : public Object {
public:
    // Samples lie within -1..1; those of several channels take turns.
    static std::shared_ptr<AudioClip> Create(std::string name, std::vector<float> samples, int channels = 1,
                                             int rate = 48000);
    // WAV. An unreadable one is logged once and comes as silence.
    static std::shared_ptr<AudioClip> FromFile(const std::string& path);
    static bool TryDecodeWav(std::string_view bytes, std::vector<float>& samples, int& channels, int& rate);
    ~AudioClip() override;

    const std::string& GetName() const { return _name; }
    float GetLength() const { return static_cast<float>(GetSampleCount()) / static_cast<float>(_rate); } // seconds
    int GetSampleCount() const { return static_cast<int>(_samples.size()) / _channels; }                 // a channel
    int GetChannels() const { return _channels; }
    int GetRate() const { return _rate; }
    std::span<const float> GetSamples() const { return _samples; }

private:
    friend class AudioEngine;
    AudioClip() = default;

    std::string _name;
    std::vector<float> _samples;
    int _channels = 1;
    int _rate = 48000;
    unsigned _buffer = 0; // of the sound library, once it was played
};

} // namespace engine
