#include "engine/audio/AudioClip.h"

#include "engine/audio/AudioChannels.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"

#include <algorithm>
#include <cstring>
#include <set>

namespace engine {

AudioClip::AudioClip(std::string name, std::vector<float> samples, int channels, int rate)
    : _name(std::move(name)), _samples(std::move(samples)), _channels(std::clamp(channels, 1, 2)),
      _rate(std::max(rate, 1)) {}

AudioClip::~AudioClip() { AudioChannels::Forget(*this); }

std::unique_ptr<AudioClip> AudioClip::FromFile(const std::string& path) {
    const std::string name = path.substr(path.rfind('/') + 1);
    const std::optional<std::string> bytes = Files::Read(path);
    std::vector<float> samples;
    int channels = 1;
    int rate = 48000;
    if (!bytes || !TryDecodeWav(*bytes, samples, channels, rate)) {
        static std::set<std::string> complainedAbout;
        if (complainedAbout.insert(path).second) {
            Log::Error("The sound " + path + " can't be read and stays silent.");
        }
        samples.assign(4800, 0.0f);
        channels = 1;
        rate = 48000;
    }
    return std::make_unique<AudioClip>(name, std::move(samples), channels, rate);
}

namespace {

template <class T>
T ReadAt(std::string_view bytes, std::size_t place) {
    T value{};
    std::memcpy(&value, bytes.data() + place, sizeof value);
    return value;
}

float ReadSample(const char* place, int bits, bool isFloat) {
    if (isFloat) {
        float value = 0.0f;
        std::memcpy(&value, place, sizeof value);
        return value;
    }
    std::int32_t value = 0; // the sample in the highest bytes
    std::memcpy(reinterpret_cast<char*>(&value) + (32 - bits) / 8, place, static_cast<std::size_t>(bits / 8));
    return static_cast<float>(value) / 2147483648.0f;
}

} // namespace

bool AudioClip::TryDecodeWav(std::string_view bytes, std::vector<float>& samples, int& channels, int& rate) {
    if (bytes.size() < 12 || !bytes.starts_with("RIFF") || bytes.substr(8, 4) != "WAVE") {
        return false;
    }
    int bits = 0;
    bool isFloat = false;
    for (std::size_t place = 12; place + 8 <= bytes.size();) {
        const std::string_view name = bytes.substr(place, 4);
        const std::size_t size =
            std::min<std::size_t>(ReadAt<std::uint32_t>(bytes, place + 4), bytes.size() - place - 8);
        const std::string_view chunk = bytes.substr(place + 8, size);
        if (name == "fmt " && size >= 16) {
            const auto kind = ReadAt<std::uint16_t>(chunk, 0);
            channels = ReadAt<std::uint16_t>(chunk, 2);
            rate = static_cast<int>(ReadAt<std::uint32_t>(chunk, 4));
            bits = ReadAt<std::uint16_t>(chunk, 14);
            isFloat = kind == 3 && bits == 32;
            const bool isKnown = isFloat || ((kind == 1 || kind == 0xFFFE) && (bits == 16 || bits == 24 || bits == 32));
            if (!isKnown || channels < 1 || channels > 2 || rate < 1000 || rate > 384000) {
                return false;
            }
        } else if (name == "data" && bits > 0) {
            const auto width = static_cast<std::size_t>(bits / 8);
            samples.resize(size / width / static_cast<std::size_t>(channels) * static_cast<std::size_t>(channels));
            for (std::size_t i = 0; i < samples.size(); ++i) {
                samples[i] = ReadSample(chunk.data() + i * width, bits, isFloat);
            }
            return true;
        }
        place += 8 + size + size % 2;
    }
    return false;
}

} // namespace engine
