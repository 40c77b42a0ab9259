/*
 * Draws one steady engine speed as a loop of about three seconds that closes without a seam.
 * MakeDieselLoop hands the settings to a Drawing, which builds exhaust, block, air and fan as
 * layers of equal length and mixes them by loudness. The seam stays shut because the loop holds
 * whole engine cycles, pulses are wrapped round its end, and filters are run in on the last part
 * of the loop before they start at its beginning. The mix is then turned to a common phase,
 * brought to one loudness and rounded off at the peaks.
 */
#include "engine/audio/DieselSynthesis.h"

#include "engine/audio/Synthesis.h"
#include "engine/core/Random.h"
#include "engine/maths/Maths.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace engine {

namespace {

constexpr int rate = 48000;
using Samples = std::vector<float>;

// --- Filters that go round: they begin as they will be at the end ---

template <class Filter>
void RunRound(Samples& samples, Filter filter) {
    // The last half second goes through first, only to fill the filter's memory. That pass must
    // not write, since the second one needs the same samples unfiltered, and both must use the
    // same filter object.
    const std::size_t warmUp = std::min<std::size_t>(samples.size(), rate / 2);
    for (std::size_t i = samples.size() - warmUp; i < samples.size(); ++i) {
        filter(samples[i]);
    }
    for (float& sample : samples) {
        sample = filter(sample);
    }
}

// Second order, so that what isn't wanted goes.
void LowPass(Samples& samples, float frequency, float resonance = 0.7f) {
    // The tangent runs off to infinity at half the rate, so the frequency is held to 21600 Hz.
    const float g = std::tan(pi * std::min(frequency, 0.45f * rate) / rate);
    const float k = 1.0f / resonance;
    RunRound(samples, [g, k, a = 0.0f, b = 0.0f](float in) mutable {
        const float band = (a + g * (in - b)) / (1.0f + g * (g + k));
        const float low = b + g * band;
        a = 2.0f * band - a;
        b = 2.0f * low - b;
        return low;
    });
}

void HighPass(Samples& samples, float frequency) {
    const float g = std::tan(pi * frequency / rate);
    RunRound(samples, [g, a = 0.0f, b = 0.0f](float in) mutable {
        constexpr float k = 1.414f;
        const float high = (in - (g + k) * a - b) / (1.0f + g * (g + k));
        const float band = g * high + a;
        const float low = g * band + b;
        a = g * high + band;
        b = g * band + low;
        return high;
    });
}

// Something that rings at a frequency for so many seconds.
Samples Ring(const Samples& samples, float frequency, float seconds) {
    Samples ringing = samples;
    // e to the power of -4.6 is about 0.01, so the ringing has dropped by 40 dB after the given
    // time. For 0.02 s, or 960 samples, radius is about 0.9952.
    const float radius = std::exp(-4.6f / (seconds * rate));
    const float turn = 2.0f * radius * std::cos(2.0f * pi * frequency / rate);
    RunRound(ringing, [=, last = 0.0f, before = 0.0f](float in) mutable {
        const float out = in * (1.0f - radius) + turn * last - radius * radius * before;
        before = last;
        last = out;
        return out;
    });
    return ringing;
}

// A pipe closed by the valves and open at its end: pulses come back upside down.
void GoThroughPipe(Samples& samples, float metres, float echo) {
    constexpr float soundSpeed = 480.0f; // m/s in hot gas
    // The delay is there and back: 3.4 m make about 680 samples, or 14 ms. It needs at least one
    // sample, so metres may not go below 0.005.
    std::vector<float> pipe(static_cast<std::size_t>(2.0f * metres / soundSpeed * rate), 0.0f);
    // pipe is held by reference and keeps its echoes from the warm-up to the real pass. dull takes
    // some of the high tones away on each round trip.
    RunRound(samples, [&pipe, echo, place = std::size_t{0}, dull = 0.0f](float in) mutable {
        dull += (pipe[place] - dull) * 0.25f;
        const float out = in - echo * dull;
        pipe[place] = out;
        place = (place + 1) % pipe.size();
        return out;
    });
}

// --- Mixing by how loud a layer is, not by how high it peaks ---

float GetPower(const Samples& samples) {
    double sum = 0.0;
    for (const float sample : samples) {
        sum += static_cast<double>(sample) * sample;
    }
    return static_cast<float>(std::sqrt(sum / static_cast<double>(samples.size())));
}

void Add(Samples& mix, const Samples& layer, float decibels) {
    // The layer is first brought to a loudness of 1, so decibels says how loud it ends up,
    // whatever its own scale: -6 gives about 0.5. The floor keeps a silent layer from dividing by
    // zero. layer must be at least as long as mix.
    const float gain = std::pow(10.0f, decibels / 20.0f) / std::max(GetPower(layer), 1e-9f);
    for (std::size_t i = 0; i < mix.size(); ++i) {
        mix[i] += layer[i] * gain;
    }
}

// Holds what the layers of one loop share: cycles, length, the character of each cylinder and a
// single random sequence. A second Draw would go on in that sequence and get other noise.
class Drawing {
public:
    Drawing(const Diesel& diesel, float turnsPerMinute, float load)
        : _diesel(diesel), _load(Clamp01(load)), _rpm(turnsPerMinute),
          _random(static_cast<std::uint64_t>(turnsPerMinute) * 31u + static_cast<std::uint64_t>(diesel.cylinders)) {
        constexpr float seconds = 3.0f; // long enough that nobody hears it come again
        // Four strokes take two turns, hence 120 and not 60. At 600 turns a minute a cycle lasts
        // 0.2 s, so 15 of them fit and _length is 144000. Below 20 turns a minute no whole cycle
        // would be left.
        const float cycle = 120.0f / turnsPerMinute;
        _cycles = static_cast<int>(std::round(seconds / cycle));
        // Halved, rounded and doubled, the count is even, so it is still whole when MakeDieselLoop
        // halves the rate.
        _length = 2 * static_cast<std::size_t>(std::lround(static_cast<float>(_cycles) * cycle * rate / 2.0f));
        Random ofCylinders(static_cast<std::uint64_t>(diesel.cylinders) * 7u); // the same at every speed
        for (int i = 0; i < diesel.cylinders; ++i) {
            _strengths.push_back(1.0f + diesel.uneven * ofCylinders.Range(-1.0f, 1.0f));
            _knocks.push_back(1.0f + 2.5f * diesel.uneven * ofCylinders.Range(-1.0f, 1.0f));
        }
        _strengths.front() *= 1.0f - diesel.misfire;
        _knocks.front() *= 1.0f - diesel.misfire;
    }

    Samples Draw() {
        const float speed = InverseLerp(600.0f, 2300.0f, _rpm);
        // All four take from _random, so their order is part of the sound.
        const Samples exhaust = DrawExhaust();
        const Samples block = DrawBlock();
        const Samples air = DrawAir();
        const Samples fan = DrawFan();
        Samples mix(_length, 0.0f);
        if (_diesel.isInside) {
            Add(mix, exhaust, 0.0f);
            Add(mix, Boom(exhaust), -3.0f);
            // The exhaust stays at 0 dB and the rest is set against it. Under load the knocking
            // falls back from -4 to -7 dB; a clatter of 2 adds 4 dB.
            Add(mix, Muffle(block, 1600.0f), Lerp(-4.0f, -7.0f, _load) + 4.0f * std::log2(_diesel.clatter));
            Add(mix, Muffle(air, 1200.0f), Lerp(-20.0f, -12.0f, _load));
            Add(mix, Muffle(fan, 900.0f), Lerp(-22.0f, -14.0f, speed));
        } else {
            Add(mix, exhaust, 0.0f);
            Add(mix, block, Lerp(-9.0f, -9.0f, _load) + 4.0f * std::log2(_diesel.clatter));
            Add(mix, air, Lerp(-18.0f, -12.0f, _load));
            Add(mix, fan, Lerp(-24.0f, -17.0f, speed));
        }
        if (_diesel.whine > 0.0f) {
            Add(mix, DrawWhine(), Lerp(-30.0f, -19.0f, speed) + 20.0f * std::log10(_diesel.whine));
        }
        if (_diesel.isInside) { // walls and cloth
            const Samples all = mix;
            LowPass(mix, 600.0f, 0.5f);
            // Add sets absolute levels, so the filtered mix is measured first and the unfiltered
            // copy goes in 8 dB beneath it. That leaves a little of what lies above 600 Hz.
            Add(mix, all, 20.0f * std::log10(std::max(GetPower(mix), 1e-9f)) - 8.0f);
        }
        HighPass(mix, 24.0f);
        // Comes last, because the filters shift the phase that it measures.
        KeepStep(mix);
        return mix;
    }

private:
    // Calls it for each time that a cylinder fires: when, as a sample, and which one.
    template <class Do>
    void ForEachFiring(Do&& act) {
        // At 600 turns a minute and six cylinders, 90 firings lie 1600 samples apart, each up to
        // 19 early or late. The first may start before zero, which AddPulse allows.
        const float between = static_cast<float>(_length) / static_cast<float>(_cycles * _diesel.cylinders);
        for (int i = 0; i < _cycles * _diesel.cylinders; ++i) {
            act((static_cast<float>(i) + _random.Range(-0.012f, 0.012f)) * between, i % _diesel.cylinders);
        }
    }

    template <class Shape>
    void AddPulse(Samples& samples, float start, float seconds, float strength, Shape shape) const {
        const auto count = static_cast<int>(seconds * rate);
        // start may lie between two samples: -19.2 begins at sample -19, where time is already 0.2
        // of a sample.
        const int first = static_cast<int>(std::ceil(start));
        const auto length = static_cast<int>(_length);
        for (int i = 0; i < count; ++i) {
            const float time = (static_cast<float>(first + i) - start) / rate;
            // The remainder of a negative number is negative, so length is added before the second
            // one: with 144000 samples, -19 lands on 143981.
            samples[static_cast<std::size_t>(((first + i) % length + length) % length)] += strength * shape(time);
        }
    }

    // Lets the strongest tone begin at its top: two loops of one engine would else put each other out halfway.
    void KeepStep(Samples& samples) const {
        const int firings = _cycles * _diesel.cylinders;
        // Measures one Fourier component, at the firing frequency. Its angle divided by turn is
        // the place of its peak, at most half a firing either way. A negative place moves on by
        // one firing: -400 becomes 1200 when firings are 1600 apart.
        const double turn = 2.0 * 3.14159265358979 * firings / static_cast<double>(_length);
        double across = 0.0;
        double along = 0.0;
        for (std::size_t i = 0; i < _length; ++i) {
            along += std::cos(turn * static_cast<double>(i)) * samples[i];
            across += std::sin(turn * static_cast<double>(i)) * samples[i];
        }
        double late = std::atan2(across, along) / turn; // samples
        late += late < 0.0 ? static_cast<double>(_length) / firings : 0.0;
        std::ranges::rotate(samples, samples.begin() + static_cast<std::ptrdiff_t>(late));
    }

    // The valve opens while the gas still presses, and the piston pushes out the rest.
    Samples DrawExhaust() {
        Samples exhaust(_length, 0.0f);
        const float stroke = 30.0f / _rpm; // seconds
        const float burst = Lerp(0.7f, 1.7f, _load);
        const float rise = Lerp(0.0016f, 0.0010f, _load);
        ForEachFiring([&](float start, int cylinder) {
            const float strength = _strengths[static_cast<std::size_t>(cylinder)] * _random.Range(0.94f, 1.06f);
            // The shape peaks at 1 when time equals rise, so burst is its height. Without load 12
            // ms are 7.5 rises, and about 0.011 is left at the cut.
            AddPulse(exhaust, start, 0.012f, strength * burst,
                     [rise](float time) { return time / rise * std::exp(1.0f - time / rise); });
            AddPulse(exhaust, start, stroke, strength * 0.5f,
                     [stroke](float time) { return std::sin(pi * time / stroke); });
        });
        GoThroughPipe(exhaust, _diesel.pipe, 0.4f);
        Samples bark = exhaust;
        const float muffler = _diesel.muffler * Lerp(0.8f, 1.25f, _load);
        LowPass(exhaust, muffler * 0.45f);
        LowPass(bark, muffler * 2.2f);
        HighPass(bark, muffler * 0.5f);
        // The pulses all push the same way and leave a constant offset, which GetPower would count
        // as loudness.
        HighPass(exhaust, 28.0f);
        Samples both(_length, 0.0f);
        Add(both, exhaust, 0.0f);
        Add(both, bark, Lerp(-11.0f, -2.5f, _load));
        return both;
    }

    Samples DrawBlock() {
        Samples hits(_length, 0.0f);
        const float decay = Lerp(0.0011f, 0.0017f, _load);
        // Each holds 20 ms of noise, more than the 12 ms pulse reads, so own[before + 1] stays
        // inside.
        std::vector<Samples> knocks(static_cast<std::size_t>(_diesel.cylinders), Samples(rate / 50));
        Random ofCylinders(static_cast<std::uint64_t>(_diesel.cylinders) * 13u);
        for (Samples& knock : knocks) {
            std::ranges::generate(knock, [&] { return ofCylinders.Range(-1.0f, 1.0f); });
        }
        ForEachFiring([&](float start, int cylinder) {
            const float strength = _knocks[static_cast<std::size_t>(cylinder)] * _random.Range(0.88f, 1.12f);
            // Each cylinder has its own knock, and never quite repeats it.
            const std::vector<float>& own = knocks[static_cast<std::size_t>(cylinder)];
            AddPulse(hits, start, 0.012f, strength, [&](float time) {
                const float place = std::max(time, 0.0f) * rate;
                const auto before = static_cast<std::size_t>(place);
                const float share = place - static_cast<float>(before);
                const float same = LerpUnclamped(own[before], own[before + 1], share);
                return std::exp(-time / decay) * (same + 0.35f * _random.Range(-1.0f, 1.0f));
            });
            AddPulse(hits, start - 0.0024f * rate, 0.004f, strength * 0.3f, [this](float time) { // the nozzle
                return std::exp(-time / 0.0004f) * _random.Range(-1.0f, 1.0f);
            });
        });
        struct Mode {
            float frequency, seconds, decibels;
        };
        // Add evens out how strongly each mode rings, so these decibels are final levels. A block
        // of 2 turns 310 Hz into 620.
        constexpr std::array<Mode, 7> modes = {{{310, 0.020f, -3},
                                                {560, 0.016f, 0},
                                                {830, 0.013f, -1},
                                                {1270, 0.010f, -3},
                                                {1840, 0.008f, -6},
                                                {2700, 0.005f, -10},
                                                {4100, 0.003f, -17}}};
        Samples block(_length, 0.0f);
        for (const Mode& mode : modes) {
            Add(block, Ring(hits, mode.frequency * _diesel.block, mode.seconds), mode.decibels);
        }
        return block;
    }

    Samples DrawNoise() {
        Samples noise(_length);
        std::ranges::generate(noise, [this] { return _random.Range(-1.0f, 1.0f); });
        return noise;
    }

    // Sucked in and blown out stroke by stroke.
    Samples DrawAir() {
        // A quarter flows at all times, so the noise never stops. With four cylinders the strokes
        // lie end to end; with six, each overlaps the next by a third.
        Samples flow(_length, 0.25f);
        const float stroke = 30.0f / _rpm;
        ForEachFiring([&](float start, int) {
            AddPulse(flow, start, stroke, 1.0f, [stroke](float time) { return std::sin(pi * time / stroke); });
        });
        Samples air = DrawNoise();
        for (std::size_t i = 0; i < _length; ++i) {
            air[i] *= flow[i];
        }
        LowPass(air, 1500.0f);
        HighPass(air, 220.0f);
        return air;
    }

    Samples DrawFan() {
        constexpr int blades = 9;
        Samples fan = DrawNoise();
        LowPass(fan, 1900.0f, 0.5f);
        HighPass(fan, 160.0f);
        const float perSample = 2.0f * pi * static_cast<float>(2 * _cycles * blades) / static_cast<float>(_length);
        for (std::size_t i = 0; i < _length; ++i) {
            fan[i] *= 1.0f + 0.35f * std::sin(perSample * static_cast<float>(i));
        }
        return fan;
    }

    Samples DrawWhine() const {
        constexpr int teeth = 27;
        Samples whine(_length);
        // angle goes round once for each turn of the engine and half of it once a cycle, so every
        // sine here closes with the loop. At 600 turns a minute the teeth sing at 270 Hz.
        const double turn = 2.0 * 3.14159265358979 * 2.0 * _cycles / static_cast<double>(_length);
        for (std::size_t i = 0; i < _length; ++i) {
            const double angle = turn * static_cast<double>(i);
            const double wobble = 1.0 + 0.25 * std::sin(angle) + 0.15 * std::sin(0.5 * angle);
            whine[i] = static_cast<float>(
                wobble * (std::sin(teeth * angle + 0.4 * std::sin(angle)) + 0.35 * std::sin(2 * teeth * angle)));
        }
        return whine;
    }

    // The air in the bus swings along, and the floor with it.
    static Samples Boom(const Samples& samples) {
        Samples boom = Ring(samples, 47.0f, 0.12f);
        Add(boom, Ring(samples, 78.0f, 0.10f), 20.0f * std::log10(std::max(GetPower(boom), 1e-9f)) - 2.0f);
        return boom;
    }

    static Samples Muffle(Samples samples, float frequency) {
        LowPass(samples, frequency, 0.55f);
        return samples;
    }

    // Only a reference: the Diesel must outlive the Drawing.
    const Diesel& _diesel;
    float _load;
    float _rpm;
    Random _random;
    int _cycles;
    std::size_t _length;
    std::vector<float> _strengths;
    std::vector<float> _knocks;
};

} // namespace

std::unique_ptr<AudioClip> MakeDieselLoop(const Diesel& diesel, float turnsPerMinute, float load) {
    constexpr float loudness = 0.16f; // root mean square: leaves room for the pulses
    Samples samples = Drawing(diesel, turnsPerMinute, load).Draw();
    const float gain = loudness / std::max(GetPower(samples), 1e-9f);
    for (float& sample : samples) {
        // Quiet samples pass nearly unchanged and loud ones are bent over: 0.16 becomes 0.158, 1
        // becomes 0.73, and nothing gets past 0.91.
        sample = std::tanh(sample * gain * 1.1f) / 1.1f;
    }
    if (diesel.isInside) { // little is left of its high tones
        return std::make_unique<AudioClip>("Diesel", HalveRate(samples), 1, rate / 2);
    }
    return std::make_unique<AudioClip>("Diesel", std::move(samples), 1, rate);
}

} // namespace engine
