/*
 * Draws sounds as one channel of float samples and turns them into clips. The drawing calls add
 * layers to `_samples`, the shaping calls change what has been added so far, and both hand back
 * the same Sound so that they chain. Order therefore matters: a layer added after a filter stays
 * unfiltered. Loops are drawn a little too long, closed by MakeSeamless, and only then halved in
 * rate, because HalveRate reads round the ends.
 */
#include "engine/audio/Synthesis.h"

#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace engine {

namespace {

// Takes the edge off a jump of 2 downwards at share 0, where it would ring with tones that nobody asked for. `step` is
// the share of a swing from one sample to the next.
float SoftenJump(float share, float step) {
    if (share < step) {
        // Runs from -1 at the jump to 0 one step later; the other branch climbs from 0 to 1 just
        // before it. A saw comes to 1 - 1 = 0 on one side and -1 + 1 = 0 on the other, so both
        // meet in the middle. A step of 0 enters neither branch, so nothing is divided by it.
        const float t = share / step;
        return t + t - t * t - 1.0f;
    }
    if (share > 1.0f - step) {
        const float t = (share - 1.0f) / step;
        return t * t + t + t + 1.0f;
    }
    return 0.0f;
}

float GetWave(Wave wave, float share, float step) {
    switch (wave) {
    case Wave::Sine:
        return std::sin(share * 2.0f * pi);
    case Wave::Triangle:
        return 1.0f - 4.0f * std::abs(share - 0.5f);
    case Wave::Square:
        // The square jumps up at share 0 and down at 0.5, hence one correction added and one
        // subtracted, the latter half a swing on.
        return (share < 0.5f ? 1.0f : -1.0f) + SoftenJump(share, step) - SoftenJump(Repeat(share + 0.5f, 1.0f), step);
    case Wave::Saw:
        return 2.0f * share - 1.0f - SoftenJump(share, step);
    }
    return 0.0f;
}

// How alike two stretches of sound are: 1 the same, 0 nothing in common.
float Compare(std::span<const float> a, std::span<const float> b) {
    double both = 0.0;
    double ofA = 0.0;
    double ofB = 0.0;
    for (std::size_t i = 0; i < a.size(); ++i) {
        both += static_cast<double>(a[i]) * b[i];
        ofA += static_cast<double>(a[i]) * a[i];
        ofB += static_cast<double>(b[i]) * b[i];
    }
    // Silence on either side counts as nothing in common, and so do stretches that swing against
    // each other. MakeSeamless needs a result that is not negative: its divisor then stays at 0.7
    // or more.
    return ofA > 0.0 && ofB > 0.0 ? static_cast<float>(std::max(both / std::sqrt(ofA * ofB), 0.0)) : 0.0f;
}

} // namespace

Sound::Sound(float seconds) : _samples(static_cast<std::size_t>(std::max(seconds, 0.0f) * rate), 0.0f) {}

Sound::Sound(const AudioClip& clip) : Sound(clip.GetLength()) {
    const std::vector<float> samples = clip.ReadSamples();
    const double step = static_cast<double>(clip.GetRate()) / rate;
    for (std::size_t i = 0; i < _samples.size(); ++i) {
        // Takes the nearest earlier frame, without blending. From 44100 a second the step is
        // 0.91875, so sample 100 reads frame 91.
        const int frame = std::min(static_cast<int>(static_cast<double>(i) * step), clip.GetSampleCount() - 1);
        _samples[i] = samples[static_cast<std::size_t>(frame * clip.GetChannels())];
    }
}

Sound& Sound::AddTone(float frequency, float volume, Wave wave) { return AddSweep(frequency, frequency, volume, wave); }

Sound& Sound::AddSweep(float from, float to, float volume, Wave wave) {
    double phase = 0.0;
    for (std::size_t i = 0; i < _samples.size(); ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(_samples.size());
        const float step = LerpUnclamped(from, to, share) / rate;
        _samples[i] += GetWave(wave, static_cast<float>(phase), step) * volume;
        // Adding up the phase lets the pitch glide without a jump; `share * frequency * time`
        // would bend it wrongly. Whole swings are dropped since GetWave expects 0..1.
        phase += step;
        phase -= std::floor(phase);
    }
    return *this;
}

Sound& Sound::AddReed(float frequency, float volume, float from) {
    constexpr float pitch = 0.004f, loudness = 0.2f, edge = 0.06f; // how much of each follows the pressure
    double swing = 0.0;
    for (std::size_t i = 0; i < _samples.size(); ++i) {
        const float turn = 2.0f * pi * static_cast<float>(i) / rate;
        // In two seconds these waver 9 and 23 whole times, which is what lets such a loop close.
        const float pressure = 0.5f * (std::sin(4.5f * turn + from) + std::sin(11.5f * turn + 3.0f * from));
        swing += static_cast<double>(frequency * (1.0f + pitch * pressure)) / rate;
        // All of its overtones at once, each weaker than the one below it by the same share.
        const float angle = 2.0f * pi * static_cast<float>(swing - std::floor(swing));
        const float share = 0.8f + edge * pressure;
        // The closed form of the endless sum of share^n * sin(n * angle). Its peak is share / (1 -
        // share * share), so with the factors below a share of 0.8 peaks at about 0.98 of the
        // volume.
        const float tones = share * std::sin(angle) / (1.0f - 2.0f * share * std::cos(angle) + share * share);
        _samples[i] += volume * (1.0f + loudness * pressure) * 2.2f * (1.0f - share) * tones;
    }
    return *this;
}

Sound& Sound::AddNoise(float volume, std::uint32_t seed) {
    // A state of 0 would stay 0 for good; the 1 keeps seed 0 from that.
    std::uint32_t state = seed * 2654435761u + 1u;
    for (float& sample : _samples) {
        state ^= state << 13;
        state ^= state >> 17;
        state ^= state << 5;
        // The upper 24 bits fit a float exactly and land in -1 up to just below 1.
        sample += (static_cast<float>(state >> 8) / 8388608.0f - 1.0f) * volume;
    }
    return *this;
}

Sound& Sound::Add(const Sound& other, float atSecond, float volume) {
    const auto start = static_cast<std::size_t>(std::max(atSecond, 0.0f) * rate);
    for (std::size_t i = 0; i < other._samples.size() && start + i < _samples.size(); ++i) {
        _samples[start + i] += other._samples[i] * volume;
    }
    return *this;
}

Sound& Sound::AddRound(const Sound& other, float atSecond, float volume) {
    const auto start = static_cast<std::size_t>(std::max(atSecond, 0.0f) * rate);
    // An empty loop has to stop here, as the remainder by its size would divide by 0.
    for (std::size_t i = 0; i < other._samples.size() && !_samples.empty(); ++i) {
        _samples[(start + i) % _samples.size()] += other._samples[i] * volume;
    }
    return *this;
}

Sound& Sound::Fade(float rise, float fall) {
    const float length = GetLength();
    for (std::size_t i = 0; i < _samples.size(); ++i) {
        const float time = static_cast<float>(i) / rate;
        // A time of 0 leaves that end as it is. Where rise and fall overlap in a short sound they
        // multiply, so it doesn't reach full volume.
        const float up = rise > 0.0f ? Clamp01(time / rise) : 1.0f;
        const float down = fall > 0.0f ? Clamp01((length - time) / fall) : 1.0f;
        _samples[i] *= up * down;
    }
    return *this;
}

Sound& Sound::Decay(float seconds) {
    for (std::size_t i = 0; i < _samples.size(); ++i) {
        // exp(-4.6) is about 0.01; at half the time a tenth is left. `seconds` must be above 0.
        _samples[i] *= std::exp(-4.6f * static_cast<float>(i) / rate / seconds);
    }
    return *this;
}

Sound& Sound::LowPass(float frequency) {
    const float share = 1.0f - std::exp(-2.0f * pi * frequency / rate);
    // Starts from silence, not from the loop's end, so filter a loop before MakeSeamless. At 1000
    // Hz the share is about 0.12 of the way to each new sample.
    float passed = 0.0f;
    for (float& sample : _samples) {
        passed += (sample - passed) * share;
        sample = passed;
    }
    return *this;
}

Sound& Sound::HighPass(float frequency) {
    // What LowPass takes away is the result, so the samples are kept before it overwrites them.
    const std::vector<float> all = _samples;
    LowPass(frequency);
    std::ranges::transform(all, _samples, _samples.begin(), std::minus());
    return *this;
}

Sound& Sound::Drive(float amount) {
    for (float& sample : _samples) {
        // Dividing by tanh(amount) keeps 1 at 1, while quieter samples rise: 0.5 becomes about
        // 0.61 at amount 1 and nearly 1 at 10. The result depends on how loud the sound is
        // beforehand.
        sample = std::tanh(sample * amount) / std::tanh(std::max(amount, 0.01f));
    }
    return *this;
}

Sound& Sound::Normalize(float peak) {
    const double sum = std::accumulate(_samples.begin(), _samples.end(), 0.0);
    const auto middle = static_cast<float>(sum / static_cast<double>(std::max<std::size_t>(_samples.size(), 1)));
    float highest = 0.0f;
    for (float& sample : _samples) {
        sample -= middle;
        highest = std::max(highest, std::abs(sample));
    }
    // Measured after the middle is taken off, since that moves the peak. Silence stays silence.
    if (highest > 0.0f) {
        for (float& sample : _samples) {
            sample *= peak / highest;
        }
    }
    return *this;
}

Sound& Sound::MakeSeamless(float overlap) {
    // At most half, so that the tail read below is never part of the beginning already rewritten.
    // 2.5 seconds with an overlap of 0.5 leave 96000 samples, or 2 seconds.
    const std::size_t count = std::min(static_cast<std::size_t>(overlap * rate), _samples.size() / 2);
    const std::size_t kept = _samples.size() - count;
    const std::span<const float> all(_samples);
    const float likeness = Compare(all.subspan(0, count), all.subspan(kept, count));
    for (std::size_t i = 0; i < count; ++i) {
        const float in = static_cast<float>(i) / static_cast<float>(count);
        const float out = 1.0f - in;
        // Equal stretches add up to 1 by themselves, but unrelated ones such as noise sink to 0.71
        // halfway, and dividing by this lifts them back. At i = 0 the result is the old sample
        // `kept`, the very one that followed the new last sample.
        const float loudness = std::sqrt(in * in + out * out + 2.0f * in * out * likeness);
        _samples[i] = (_samples[i] * in + _samples[kept + i] * out) / loudness;
    }
    _samples.resize(kept);
    return *this;
}

std::unique_ptr<AudioClip> Sound::ToClip(std::string name) const {
    return std::make_unique<AudioClip>(std::move(name), _samples);
}

std::unique_ptr<AudioClip> Sound::ToHalfRateClip(std::string name) const {
    // Suits loops only: at its ends the filter mixes in samples from the other end.
    return std::make_unique<AudioClip>(std::move(name), HalveRate(_samples), 1, rate / 2);
}

std::vector<float> HalveRate(const std::vector<float>& loop) {
    const std::size_t count = loop.size();
    std::vector<float> half(count / 2);
    for (std::size_t i = 0; i < half.size(); ++i) {
        // Adding `count` keeps `middle - 3` from falling below 0 at the start, and the remainder
        // brings it round to the loop's end. The weights sum to 1, so loudness holds for low
        // tones, and they cancel a tone at half the old rate.
        const std::size_t middle = 2 * i + count;
        const auto at = [&](std::size_t place) { return loop[place % count]; };
        half[i] = 0.5f * at(middle) + 0.28125f * (at(middle - 1) + at(middle + 1)) -
                  0.03125f * (at(middle - 3) + at(middle + 3));
    }
    return half;
}

} // namespace engine
