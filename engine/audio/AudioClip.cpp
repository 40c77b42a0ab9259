/*
 * Keeps sounds as 16-bit samples and converts them from and to floats and WAV bytes. A registered
 * sound can begin as an empty clip that shares a Drawing with a background thread. The first
 * GetRecording finishes that drawing or waits for it, moves the result into this clip and lets go
 * of the Drawing, so readers must go through GetRecording and not _recording. The bytes in use are
 * added where samples are first stored and taken off by the clip that holds them last.
 */
#include "engine/audio/AudioClip.h"

#include "engine/assets/Resources.h"
#include "engine/audio/AudioChannels.h"
#include "engine/core/Files.h"
#include "engine/core/FrameBudget.h"
#include "engine/core/Log.h"
#include "engine/core/Workers.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <mutex>
#include <set>
#include <utility>

namespace engine {

static constexpr float fullScale = 32767.0f;

// Clamps before rounding, because a louder sample would not fit 16 bits: 0.5 becomes 16384, and
// 2.0 becomes 32767 just as 1.0 does. The lowest result is -32767.
static std::vector<std::int16_t> ToShorts(std::span<const float> samples) {
    std::vector<std::int16_t> shorts(samples.size());
    std::ranges::transform(samples, shorts.begin(), [](float sample) {
        return static_cast<std::int16_t>(std::lround(std::clamp(sample, -1.0f, 1.0f) * fullScale));
    });
    return shorts;
}

// Whoever comes first draws it: the thread that was asked to, or the one that needs it.
struct AudioClip::Drawing {
    Recipe draw;
    std::once_flag isDrawn;
    std::unique_ptr<AudioClip> clip;

    // After the first call has drawn the clip, later calls return at once. A call that comes
    // during the drawing blocks until it is done, so `clip` is ready for whoever returns from
    // here.
    void Finish() {
        std::call_once(isDrawn, [this] { clip = draw(); });
    }
};

// Channels and rate are forced into range here because GetSampleCount and GetLength divide by
// them.
AudioClip::AudioClip(std::string name, std::vector<float> samples, int channels, int rate)
    : _recording{std::move(name), ToShorts(samples), std::clamp(channels, 1, 2), std::max(rate, 1)} {
    _bytesInUse += _recording.GetSize();
}

AudioClip::AudioClip(std::shared_ptr<Drawing> drawing) : _drawing(std::move(drawing)) {}

AudioClip::~AudioClip() {
    AudioChannels::Forget(*this);
    _bytesInUse -= _recording.GetSize();
}

// The worker and the clip both hold the Drawing, so either may go first. The recipe is copied and
// not moved, which leaves it whole if the resource is made again.
void AudioClip::Register(std::string path, Recipe draw) {
    Resources::Register(std::move(path), [draw = std::move(draw)]() -> std::unique_ptr<Object> {
        if (!FrameBudget::HasLimit()) {
            return draw(); // without a player nobody minds, and each run makes the same objects in the same order
        }
        const auto drawing = std::make_shared<Drawing>();
        drawing->draw = draw;
        RunInBackground([drawing] { drawing->Finish(); });
        // The constructor is private, out of reach for make_unique.
        return std::unique_ptr<AudioClip>(new AudioClip(drawing));
    });
}

const AudioClip::Recording& AudioClip::GetRecording() const {
    if (_drawing) {
        _drawing->Finish();
        // Moving the recording out leaves the drawn clip with no samples. Its destructor then
        // subtracts nothing, and the bytes its constructor counted are subtracted once, by this
        // clip.
        _recording = std::exchange(_drawing->clip->_recording, {});
        _drawing = nullptr;
    }
    return _recording;
}

std::vector<float> AudioClip::ReadSamples() const {
    const std::vector<std::int16_t>& shorts = GetRecording().samples;
    std::vector<float> samples(shorts.size());
    std::ranges::transform(shorts, samples.begin(),
                           [](std::int16_t sample) { return static_cast<float>(sample) / fullScale; });
    return samples;
}

std::unique_ptr<AudioClip> AudioClip::FromFile(const std::string& path) {
    // Without a slash rfind gives npos, and npos + 1 is 0, so the whole path becomes the name.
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
        // A tenth of a second of silence. All three values are set anew, since a failed decoding
        // may already have changed channels and rate.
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

// Whole numbers go into the upper bytes of 32 bits, which keeps their sign and lets one divisor
// serve each width. With 16 bits, 0x4000 becomes 0x40000000, and divided by 2147483648 that is
// 0.5. This relies on the lowest byte coming first in memory.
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

// Walks the chunks until a "data" chunk follows a usable "fmt " chunk; others are skipped. On
// false the output arguments may hold half-read values.
bool AudioClip::TryDecodeWav(std::string_view bytes, std::vector<float>& samples, int& channels, int& rate) {
    if (bytes.size() < 12 || !bytes.starts_with("RIFF") || bytes.substr(8, 4) != "WAVE") {
        return false;
    }
    int bits = 0;
    bool isFloat = false;
    for (std::size_t place = 12; place + 8 <= bytes.size();) {
        const std::string_view name = bytes.substr(place, 4);
        // A size beyond the end is cut to what is there, so a file that breaks off still gives its
        // beginning.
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
            // Rounds down to whole frames: 10 bytes of 16-bit stereo are 5 samples, of which 4 are
            // kept.
            samples.resize(size / width / static_cast<std::size_t>(channels) * static_cast<std::size_t>(channels));
            for (std::size_t i = 0; i < samples.size(); ++i) {
                samples[i] = ReadSample(chunk.data() + i * width, bits, isFloat);
            }
            return true;
        }
        // Chunks start at even places: one of 5 bytes is followed by a filler byte, so the step is
        // 14.
        place += 8 + size + size % 2;
    }
    return false;
}

std::string AudioClip::EncodeWav(std::span<const float> samples, int channels, int rate) {
    std::string bytes;
    // The type of the value decides how many bytes are written, hence the explicit casts below.
    const auto add = [&bytes](auto value) { bytes.append(reinterpret_cast<const char*>(&value), sizeof value); };
    const auto size = static_cast<std::uint32_t>(samples.size() * 2);
    bytes.reserve(size + 44);
    bytes += "RIFF";
    // Counts all that follows this field: the header of 44 bytes without its first 8, plus the
    // samples.
    add(size + 36);
    bytes += "WAVEfmt ";
    add(std::uint32_t{16});
    add(std::uint16_t{1});
    add(static_cast<std::uint16_t>(channels));
    add(static_cast<std::uint32_t>(rate));
    add(static_cast<std::uint32_t>(rate * channels * 2));
    add(static_cast<std::uint16_t>(channels * 2));
    add(std::uint16_t{16});
    bytes += "data";
    add(size);
    for (const std::int16_t sample : ToShorts(samples)) {
        add(sample);
    }
    return bytes;
}

} // namespace engine
