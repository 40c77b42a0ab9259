#pragma once
// AudioClip: a sound in memory, drawn by program (Synthesis.h) or read from a file. Those that the game shares have a
// path in the Resources; any other belongs to whoever made it. Only those with one channel can be placed in the world.
//
// It is kept with 16 bits a sample, and once more for the mixer when it was heard.

#include "engine/core/Object.h"

#include <atomic>
#include <cstdint>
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
    // 16 bits a sample.
    static std::string EncodeWav(std::span<const float> samples, int channels, int rate);

    const std::string& GetName() const { return _name; }
    std::string_view GetDisplayName() const override { return _name; }
    float GetLength() const { return static_cast<float>(GetSampleCount()) / static_cast<float>(_rate); } // seconds
    int GetSampleCount() const { return static_cast<int>(_samples.size()) / _channels; }                 // a channel
    int GetChannels() const { return _channels; }
    int GetRate() const { return _rate; }
    std::vector<float> ReadSamples() const;

    // Of all clips that there are, with the mixer's copies.
    static std::size_t GetBytesInUse() { return _bytesInUse; }

private:
    std::string _name;
    std::vector<std::int16_t> _samples;
    int _channels;
    int _rate;
    mutable unsigned _buffer = 0; // OpenAL's copy, once it was heard
    static inline std::atomic<std::size_t> _bytesInUse = 0;
};

} // namespace engine
