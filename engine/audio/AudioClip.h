#pragma once
// AudioClip: a sound in memory, drawn by program (Synthesis.h) or read from a file. Those that the game shares have a
// path in the Resources; any other belongs to whoever made it. Only those with one channel can be placed in the world.
//
// It is kept with 16 bits a sample, and once more for the mixer when it was heard.
//
//   AudioClip::Register("Sounds/Click", [] { return MakeClick(); }); // Resources::Load<AudioClip>("Sounds/Click")

#include "engine/core/Object.h"

#include <atomic>
#include <cstdint>
#include <functional>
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

    // Shares a sound under a path of the Resources. Its first use doesn't wait until it is drawn: another thread does
    // that, unless somebody wants to hear it before.
    using Recipe = std::function<std::unique_ptr<AudioClip>()>;
    static void Register(std::string path, Recipe draw);

    // WAV. An unreadable one is logged once and comes as silence.
    static std::unique_ptr<AudioClip> FromFile(const std::string& path);
    static bool TryDecodeWav(std::string_view bytes, std::vector<float>& samples, int& channels, int& rate);
    // 16 bits a sample.
    static std::string EncodeWav(std::span<const float> samples, int channels, int rate);

    const std::string& GetName() const { return GetRecording().name; }
    std::string_view GetDisplayName() const override { return GetName(); }
    float GetLength() const { return static_cast<float>(GetSampleCount()) / static_cast<float>(GetRate()); } // seconds
    int GetSampleCount() const { return static_cast<int>(GetRecording().samples.size()) / GetChannels(); } // a channel
    int GetChannels() const { return GetRecording().channels; }
    int GetRate() const { return GetRecording().rate; }
    std::vector<float> ReadSamples() const;

    // Of all clips that there are, with the mixer's copies.
    static std::size_t GetBytesInUse() { return _bytesInUse; }

private:
    struct Recording {
        std::string name;
        std::vector<std::int16_t> samples;
        int channels = 1;
        int rate = 48000;

        std::size_t GetSize() const { return samples.size() * sizeof(std::int16_t); }
    };
    struct Drawing;

    explicit AudioClip(std::shared_ptr<Drawing> drawing);
    const Recording& GetRecording() const;

    mutable Recording _recording;
    mutable std::shared_ptr<Drawing> _drawing; // null once it is there
    mutable unsigned _buffer = 0;              // OpenAL's copy, once it was heard
    static inline std::atomic<std::size_t> _bytesInUse = 0;
};

} // namespace engine
