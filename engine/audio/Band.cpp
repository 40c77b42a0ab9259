/*
 * Makes music by calculation. A player works out the samples of a note or a phrase and gives them
 * to Add, which lays them into a left and a right track and, weaker, into two more that feed the
 * room. Mix comes last and once: it adds the room's echoes to the tracks in place, sets the
 * loudness and returns a clip. Chance comes from one shared source, so an added or moved call
 * changes what later calls draw.
 */
#include "engine/audio/Band.h"

#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace engine {

namespace {

constexpr int rate = 44100;

// Key 69 is 440 Hz and 12 keys are an octave: 57 gives 220, 81 gives 880. Fractions are welcome,
// as slides and vibrato need them.
float ToFrequency(float key) { return 440.0f * std::exp2((key - 69.0f) / 12.0f); }

// One swing of a steady tone, by the strengths of its partials.
template <class Strength>
std::array<float, 2049> DrawTable(int partials, Strength strength) {
    // One swing takes 2048 steps; the entry after them repeats the first, so that Read can look
    // one ahead without wrapping.
    std::array<float, 2049> table{};
    for (int partial = 1; partial <= partials; ++partial) {
        for (std::size_t i = 0; i < table.size(); ++i) {
            table[i] +=
                strength(partial) * std::sin(2.0f * pi * static_cast<float>(partial * static_cast<int>(i)) / 2048.0f);
        }
    }
    // The peak becomes 1 whatever the strengths are, so that volumes mean the same for different
    // tables.
    const float highest = std::ranges::max(table);
    for (float& value : table) {
        value /= highest;
    }
    return table;
}

float Read(const std::array<float, 2049>& table, double phase) {
    // The phase counts whole swings, of which the fraction matters: 3.25 leads to place 512. The
    // index is at most 2047, and its neighbour is still in the table.
    const double place = (phase - std::floor(phase)) * 2048.0;
    const auto index = static_cast<std::size_t>(place);
    const auto share = static_cast<float>(place - static_cast<double>(index));
    return table[index] + (table[index + 1] - table[index]) * share;
}

// Lets through what is near one frequency.
class Formant {
public:
    Formant(float frequency, float width) : _k(width) { Tune(frequency); }
    // The tangent grows without bound towards half the rate, so the frequency is capped at 0.45 of
    // it.
    void Tune(float frequency) { _g = std::tan(pi * std::min(frequency, 0.45f * rate) / rate); }
    float operator()(float in) {
        // Two memories, _a and _b, carry the filter from one sample to the next, so it has to be
        // called once a sample, in order. The band part peaks at 1 / _k; the factor at the end
        // brings the middle frequency back to its full strength. The low part of the same step is
        // kept for GetLow.
        const float band = (_a + _g * (in - _b)) / (1.0f + _g * (_g + _k));
        const float low = _b + _g * band;
        _a = 2.0f * band - _a;
        _b = 2.0f * low - _b;
        _low = low;
        return band * _k;
    }
    float GetLow() const { return _low; }

private:
    float _g = 0.0f, _k, _a = 0.0f, _b = 0.0f, _low = 0.0f;
};

// Half a cosine from 0 to 1, without a corner at either end: 0.5 at half the time. Below 0 it
// would climb again, as a cosine is even, so callers cut negative times to 0.
float Rise(float time, float seconds) { return time >= seconds ? 1.0f : 0.5f - 0.5f * std::cos(pi * time / seconds); }

} // namespace

// 16 beats at 120 a minute are 8 s, so the four tracks have 352800 samples each.
Band::Band(float beatsPerMinute, float beats, bool loops, float tonic)
    : _beatsPerMinute(beatsPerMinute), _tonic(tonic), _loops(loops),
      _length(static_cast<std::size_t>(beats * 60.0f / beatsPerMinute * rate)), _left(_length), _right(_length),
      _roomLeft(_length), _roomRight(_length), _random(7) {}

int Band::ToSample(float beat) const {
    // Counted from the beginning and not from the last note, so that rounding doesn't add up: beat
    // 2 at 120 a minute is sample 44100.
    return static_cast<int>(
        std::lround(static_cast<double>(beat) * 60.0 / static_cast<double>(_beatsPerMinute) * rate));
}

void Band::Add(float beat, const Samples& sound, float volume, float side, float echo) {
    const int late = static_cast<int>(_random.Range(0.0f, 0.009f) * rate); // people aren't clocks
    const auto length = static_cast<int>(_length);
    // A side from -1 to 1 becomes a quarter turn, and cosine and sine keep the power alike
    // wherever the sound is. In the middle both are 0.707, which 1.41 brings back to about 1; at
    // -1 the left gets 1.41 and the right nothing. The beat must not be negative, as places are
    // counted from 0.
    const float angle = (side + 1.0f) * 0.25f * pi;
    const float left = std::cos(angle) * volume * 1.41f;
    const float right = std::sin(angle) * volume * 1.41f;
    const int start = ToSample(beat) + late;
    for (std::size_t i = 0; i < sound.size(); ++i) {
        int place = start + static_cast<int>(i);
        if (place >= length) {
            if (!_loops) {
                break;
            }
            // What rings past the end of a loop goes on at its beginning, as it will when the loop
            // comes round: of 352800 samples, place 352900 becomes 100. Without a loop it is cut
            // off.
            place %= length;
        }
        const auto at = static_cast<std::size_t>(place);
        _left[at] += sound[i] * left;
        _right[at] += sound[i] * right;
        _roomLeft[at] += sound[i] * left * echo;
        _roomRight[at] += sound[i] * right * echo;
    }
}

// --- Players ---

// Hammers on tines: a round tone, brighter when struck hard, with a small bell at its beginning.
void Band::PlayPiano(float beat, float beats, std::span<const float> keys, float strength) {
    const float held = GetSeconds(beats);
    float roll = 0.0f; // the hand comes down from the left
    float side = -0.35f;
    for (const float key : keys) {
        const float frequency = ToFrequency(key);
        // Higher keys die away sooner: 2.6 s at 220 Hz, about 1.6 s at 880.
        const float ring = 2.6f * std::pow(220.0f / frequency, 0.35f);
        Samples tone(static_cast<std::size_t>((held + 0.35f) * rate));
        const float touch = strength * _random.Range(0.9f, 1.05f);
        for (std::size_t i = 0; i < tone.size(); ++i) {
            const float time = static_cast<float>(i) / rate;
            const float angle = 2.0f * pi * frequency * time;
            // Three envelopes: the string's own decay, the damper during the last 0.35 s, which
            // ends the tone at 0, and a start of 4 ms, so that nothing clicks.
            const float fade = std::exp(-time / ring) * Clamp01((held + 0.35f - time) / 0.35f) * Rise(time, 0.004f);
            // How far the tone bends its own phase, and so how many partials it has. It falls from
            // 1.12 to 0.22 of the touch: bright at first, then nearly round.
            const float bite = touch * (0.9f * std::exp(-time * 5.0f) + 0.22f);
            const float bell =
                frequency < 600.0f ? 0.05f * touch * std::exp(-time * 14.0f) * std::sin(angle * 7.0f) : 0.0f;
            tone[i] = fade * (std::sin(angle + bite * std::sin(angle)) + 0.12f * std::sin(2.003f * angle) + bell);
        }
        Add(beat + roll, tone, 0.105f * touch, side, 0.35f);
        // Later keys come 0.012 beats apart and step from -0.35 to 0.35, three of them by 0.35
        // each. For a single key the maximum avoids a division by 0.
        roll += 0.012f;
        side += 0.7f / static_cast<float>(std::max<std::size_t>(keys.size() - 1, 1));
    }
}

void Band::PlayStrings(float beat, float beats, std::span<const float> keys, float strength) {
    static const Table table =
        DrawTable(9, [](int n) { return 1.0f / (static_cast<float>(n) * (1.0f + 0.09f * static_cast<float>(n * n))); });
    const float held = GetSeconds(beats);
    constexpr float leave = 0.9f;
    for (const float key : keys) {
        // Three players to a key, up to about 0.06 of a key apart, each with a phase and a vibrato
        // of its own. Were they alike, they would add up to one louder player.
        for (const float side : {-0.8f, 0.0f, 0.8f}) {
            const double frequency =
                static_cast<double>(ToFrequency(key + 0.055f * side + _random.Range(-0.015f, 0.015f)));
            double phase = _random.Value();
            const float shake = _random.Range(4.6f, 5.6f);
            Samples tone(static_cast<std::size_t>((held + leave) * rate));
            for (std::size_t i = 0; i < tone.size(); ++i) {
                const float time = static_cast<float>(i) / rate;
                // The phase is summed up, as the frequency changes from sample to sample; time
                // multiplied by frequency would jump about.
                phase += frequency * (1.0 + 0.0018 * static_cast<double>(std::sin(2.0f * pi * shake * time))) / rate;
                tone[i] = Read(table, phase) * Rise(time, 0.55f) * Rise(std::max(held + leave - time, 0.0f), leave);
            }
            Add(beat, tone, 0.028f * strength, side, 0.5f);
        }
    }
}

void Band::PlayBass(float beat, float beats, float key, float strength) {
    const float frequency = ToFrequency(key);
    const float held = GetSeconds(beats);
    Samples tone(static_cast<std::size_t>((held + 0.08f) * rate));
    for (std::size_t i = 0; i < tone.size(); ++i) {
        const float time = static_cast<float>(i) / rate;
        const float angle = 2.0f * pi * frequency * time;
        // The upper partials fade with it within a fraction of a second, which leaves a rounder
        // tone than the attack.
        const float pluck = std::exp(-time * 6.0f);
        const float sound = std::sin(angle) + (0.28f + 0.3f * pluck) * std::sin(2.0f * angle) +
                            (0.08f + 0.22f * pluck) * std::sin(3.0f * angle) + 0.10f * pluck * std::sin(5.0f * angle);
        tone[i] = sound * std::exp(-time * 0.9f) * Rise(time, 0.007f) * Clamp01((held + 0.08f - time) / 0.08f);
    }
    Add(beat, tone, 0.15f * strength, 0.0f, 0.04f);
}

// A string between finger and bridge: what was plucked runs to and fro and loses its edges. The finger slides and
// pulls.
void Band::PlayPluck(float beat, float beats, float key, float strength, float from, float side) {
    const float held = GetSeconds(beats);
    // Room for the longest swing the tone can need: the lowest key of the slide and 0.6 below it,
    // which covers the vibrato of 0.16. Key 57 without a slide takes 207 samples, and 4 to spare.
    const float longest = rate / ToFrequency(key + std::min(from, 0.0f) - 0.6f);
    Samples string(static_cast<std::size_t>(longest) + 4, 0.0f);
    const std::size_t size = string.size();
    float soft = 0.0f;
    const float period = rate / ToFrequency(key + from);
    const auto pickedAt = static_cast<std::size_t>(period * 0.21f);
    for (std::size_t i = 0; i < size; ++i) {
        // Smoothed noise is the pluck. A stronger one is smoothed less and so is brighter.
        soft += (_random.Range(-1.0f, 1.0f) - soft) * (0.18f + 0.35f * strength);
        string[i] = soft;
    }
    // The copy is needed: the loop subtracts what the string was 0.21 of a swing earlier, not what
    // it has already changed. This thins out some partials, as the place of the finger does.
    const Samples picked = string;
    for (std::size_t i = pickedAt; i < size; ++i) {
        string[i] -= 0.85f * picked[i - pickedAt];
    }
    Samples tone(static_cast<std::size_t>((held + 0.5f) * rate));
    Formant body(210.0f, 0.7f);
    Formant wood(520.0f, 0.8f);
    float last = 0.0f;
    constexpr float dull = 0.3f; // how much of its edge it loses each time
    // The loss of one trip, chosen so that a thousandth is left after 9 s. At 220 Hz that is 1980
    // trips, each keeping about 0.9965.
    const float keep = std::pow(0.001f, 1.0f / (ToFrequency(key) * 9.0f));
    for (std::size_t i = 0; i < tone.size(); ++i) {
        const float time = static_cast<float>(i) / rate;
        // Notes held for more than 0.9 s get a vibrato, which sets in after 0.35 s.
        const float pulled =
            held > 0.9f ? 0.16f * Rise(std::max(time - 0.35f, 0.0f), 0.3f) * std::sin(2.0f * pi * 5.2f * time) : 0.0f;
        // Stays at the key it slides from for 0.05 s and arrives 0.11 s later.
        const float now = key + from * (1.0f - Rise(std::max(time - 0.05f, 0.0f), 0.11f)) + pulled;
        const float delay = rate / ToFrequency(now) - dull; // which the filter takes
        // Four lengths of the ring are added so that the place isn't negative in the first
        // samples; they vanish in the remainder.
        const double place = static_cast<double>(i + 4 * size) - static_cast<double>(delay);
        const auto before = static_cast<std::size_t>(place);
        const auto share = static_cast<float>(place - static_cast<double>(before));
        const float back = string[before % size] + (string[(before + 1) % size] - string[before % size]) * share;
        // Mixes in some of the sample before, which dulls the tone a little more on each trip, so
        // high partials die first.
        const float out = keep * LerpUnclamped(back, last, dull);
        last = back;
        // Written after the reading, over the oldest sample of the ring.
        string[i % size] = out;
        const float damped = Clamp01((held + 0.5f - time) / 0.5f);
        tone[i] = (0.55f * out + 0.9f * body(out) + 0.5f * wood(out)) * damped * Rise(time, 0.002f);
    }
    Add(beat, tone, 0.6f * strength, side, 0.4f);
}

void Band::PlayLine(std::span<const Note> phrase, float volume, const Table& table, float breath, float wobble,
                    float side) {
    if (phrase.empty()) {
        return;
    }
    // The phrase is one tone from its first note to the end of its last, so pitch, loudness and
    // phase run on from note to note. The notes have to be in the order of their beats.
    const float start = phrase.front().beat;
    const float length = GetSeconds(phrase.back().beat + phrase.back().beats - start);
    constexpr float leave = 0.3f;
    Samples line(static_cast<std::size_t>((length + leave) * rate));
    std::size_t current = 0;
    double phase = 0.0;
    float key = phrase.front().key + phrase.front().from;
    float loud = 0.0f;
    Formant air(1000.0f, 0.35f);
    for (std::size_t i = 0; i < line.size(); ++i) {
        const float time = static_cast<float>(i) / rate;
        // Moves on by more than one note if several are due; the last one stays to the end.
        while (current + 1 < phrase.size() && time >= GetSeconds(phrase[current + 1].beat - start)) {
            ++current;
        }
        const Note& note = phrase[current];
        const float into = time - GetSeconds(note.beat - start);
        const float held = GetSeconds(note.beats);
        const float slide = note.from == 0.0f ? 0.0f : note.from * (1.0f - Rise(std::max(into - 0.04f, 0.0f), 0.17f));
        // The pitch follows its goal within some 16 ms, so that a new note is bound to the old one
        // and doesn't jump.
        key += (note.key + slide - key) * (1.0f - std::exp(-1.0f / (0.016f * rate)));
        // The vibrato waits 0.28 s in a note and takes 0.5 s to grow, so short notes stay plain.
        const float shaking = Rise(std::max(into - 0.28f, 0.0f), 0.5f);
        const float shake = std::sin(2.0f * pi * 5.1f * time);
        // Lets go 0.02 s early, so that two notes on the same key are heard as two.
        const bool isSounding = into < held - 0.02f;
        const float wanted = isSounding ? note.strength * (0.82f + 0.18f * Rise(into, 0.25f)) : 0.0f;
        // Swells faster than it dies: 28 ms against 55 ms.
        loud += (wanted - loud) * (1.0f - std::exp(-1.0f / ((isSounding ? 0.028f : 0.055f) * rate)));
        const float frequency = ToFrequency(key + wobble * shaking * shake);
        phase += static_cast<double>(frequency) / rate;
        // The tangent in Tune is costly, and in 64 samples, 1.5 ms, the pitch hardly moves.
        if (i % 64 == 0) {
            air.Tune(frequency * 2.0f);
        }
        // The noise of breath or bow starts at 3.5 times its strength and settles within about a
        // tenth of a second.
        const float chiff = breath * (1.0f + 2.5f * std::exp(-into * 30.0f));
        line[i] = loud * Clamp01((length + leave - time) / 0.1f) *
                  (Read(table, phase) * (1.0f + 0.09f * shaking * shake) + chiff * air(_random.Range(-1.0f, 1.0f)));
    }
    Add(start, line, volume, side, 0.6f);
}

void Band::PlayFlute(std::span<const Note> phrase, float strength) {
    // Drawn at the first call and shared from then on. The number of partials must match the list,
    // which is read from n - 1.
    static const Table bamboo = DrawTable(6, [](int n) {
        constexpr float partials[] = {1.0f, 0.30f, 0.16f, 0.05f, 0.025f, 0.01f};
        return partials[n - 1];
    });
    PlayLine(phrase, 0.19f * strength, bamboo, 0.16f, 0.17f, 0.12f);
}

void Band::PlayViolin(std::span<const Note> phrase, float strength) {
    static const Table bowed = DrawTable(12, [](int n) {
        constexpr float partials[] = {0.9f,  0.75f, 0.52f, 0.42f,  0.26f, 0.2f,
                                      0.15f, 0.08f, 0.06f, 0.045f, 0.03f, 0.02f};
        return partials[n - 1];
    });
    PlayLine(phrase, 0.25f * strength, bowed, 0.035f, 0.24f, -0.12f);
}

// --- Drums ---

Band::Samples Band::MakeDrum(Stroke stroke) {
    const float high = ToFrequency(_tonic); // its skin is loaded so that its partials are in tune
    const float low = high / 4.0f;
    Samples drum(static_cast<std::size_t>(0.8f * rate), 0.0f);
    // Adds one falling or steady tone to the drum. e to the -4.6 is about 0.01, so "seconds" is
    // the time until a hundredth is left.
    const auto ring = [&](float from, float to, float glide, float seconds, float volume) {
        double phase = 0.0;
        for (std::size_t i = 0; i < drum.size(); ++i) {
            const float time = static_cast<float>(i) / rate;
            phase += static_cast<double>(to + (from - to) * std::exp(-time / glide)) / rate;
            drum[i] += volume * std::exp(-4.6f * time / seconds) * Rise(time, 0.0015f) *
                       static_cast<float>(std::sin(2.0 * 3.14159265358979 * phase));
        }
    };
    // Adds the noise of the hand, filtered around one frequency, with the same measure of time.
    const auto slap = [&](float frequency, float seconds, float volume) {
        Formant hand(frequency, 0.8f);
        for (std::size_t i = 0; i < drum.size(); ++i) {
            drum[i] +=
                volume * hand(_random.Range(-1.0f, 1.0f)) * std::exp(-4.6f * static_cast<float>(i) / rate / seconds);
        }
    };
    switch (stroke) {
    case Stroke::Thom:
        ring(low * 1.6f, low, 0.04f, 0.5f, 1.0f); // the heel of the hand lets go
        ring(low * 3.2f, low * 2.0f, 0.03f, 0.18f, 0.25f);
        slap(420.0f, 0.03f, 0.5f);
        break;
    case Stroke::Dhin:
        ring(high, high, 1.0f, 0.55f, 0.5f);
        ring(high * 2.0f, high * 2.0f, 1.0f, 0.34f, 0.28f);
        ring(high * 3.0f, high * 3.0f, 1.0f, 0.16f, 0.12f);
        ring(low * 1.3f, low, 0.04f, 0.4f, 0.55f);
        slap(1500.0f, 0.02f, 0.35f);
        break;
    case Stroke::Ta:
        ring(high * 2.0f, high * 2.0f, 1.0f, 0.16f, 0.35f);
        ring(high * 3.0f, high * 3.0f, 1.0f, 0.11f, 0.28f);
        ring(high * 4.0f, high * 4.0f, 1.0f, 0.06f, 0.12f);
        slap(2300.0f, 0.018f, 0.6f);
        break;
    case Stroke::Ki:
        slap(900.0f, 0.035f, 1.0f);
        ring(190.0f, 150.0f, 0.02f, 0.06f, 0.3f);
        break;
    case Stroke::Shake:
        for (std::size_t i = 0; i < drum.size(); ++i) {
            const float time = static_cast<float>(i) / rate;
            drum[i] = _random.Range(-1.0f, 1.0f) * Rise(time, 0.012f) * std::exp(-time / 0.022f);
        }
        Formant rattle(6800.0f, 0.9f);
        // Goes through the samples in order, as the filter remembers the last ones.
        std::ranges::for_each(drum, [&](float& sample) { sample = rattle(sample); });
        break;
    }
    return drum;
}

void Band::PlayDrum(float beat, Stroke stroke, float strength) {
    // Made once for each stroke and kept, as its tones hang on the band's tonic alone. Later
    // strokes differ in strength and in the delay that Add draws.
    Samples& drum = _drums[static_cast<std::size_t>(stroke)];
    if (drum.empty()) {
        drum = MakeDrum(stroke);
    }
    const bool isShaker = stroke == Stroke::Shake;
    Add(beat, drum, (isShaker ? 0.10f : 0.20f) * strength * _random.Range(0.9f, 1.05f), isShaker ? 0.45f : -0.2f,
        0.22f);
}

// --- The drone ---

// Its flat bridge lets each string buzz: the partials bloom one after the other.
void Band::PlayDrone(float beat, float beats, float strength) {
    const auto pluck = [](float key) {
        Samples tone(static_cast<std::size_t>(4.5f * rate), 0.0f);
        for (int partial = 1; partial <= 16; ++partial) {
            const float frequency = ToFrequency(key) * static_cast<float>(partial);
            // The swell below reaches 1 just at this time: after 0.095 s for the first partial,
            // after 0.92 s for the sixteenth.
            const float bloom = 0.04f + 0.055f * static_cast<float>(partial); // seconds
            const double step = 2.0 * 3.14159265358979 * static_cast<double>(frequency) / rate;
            // The next value of a sine follows from the last two: 2 cos(step) times now, less
            // last. This spares a sine for each of 198450 samples in 16 partials; doubles keep the
            // error small.
            const double turn = 2.0 * std::cos(step);
            double last = 0.0;
            double now = std::sin(step);
            for (std::size_t i = 0; i < tone.size(); ++i) {
                const float time = static_cast<float>(i) / rate;
                const float swell = time / bloom * std::exp(1.0f - time / bloom);
                tone[i] += static_cast<float>(now) * (0.75f * swell + 0.25f * std::exp(-time * 1.4f)) /
                           std::pow(static_cast<float>(partial), 0.8f) * Clamp01((4.5f - time) / 0.8f);
                last = std::exchange(now, turn * now - last);
            }
        }
        return tone;
    };
    const std::array<Samples, 3> strings = {pluck(_tonic - 17.0f), pluck(_tonic - 12.0f), pluck(_tonic - 24.0f)};
    // The fifth, twice the octave below the tonic, then the one below that, a string a beat. A
    // string rings for 4.5 s, over those that follow.
    constexpr std::array<int, 4> order = {0, 1, 1, 2};
    for (int i = 0; static_cast<float>(i) < beats; ++i) {
        Add(beat + static_cast<float>(i), strings[static_cast<std::size_t>(order[static_cast<std::size_t>(i % 4)])],
            0.028f * strength, i % 2 == 0 ? -0.5f : 0.5f, 0.3f);
    }
}

// --- The room ---

void Band::AddRoom() {
    // Echoes of different lengths run side by side, so that they seldom fall together; then three
    // short ones in a row blur them. The right side's are longer by 23 samples before scaling, so
    // the two sides differ and the room sounds wide.
    constexpr std::array<int, 6> combs = {1557, 1617, 1491, 1422, 1277, 1356};
    constexpr std::array<int, 3> passes = {556, 441, 341};
    for (const bool isRight : {false, true}) {
        const Samples& dry = isRight ? _roomRight : _roomLeft;
        const Samples& other = isRight ? _roomLeft : _roomRight;
        Samples& out = isRight ? _right : _left;
        const int spread = isRight ? 23 : 0;
        std::vector<Samples> echoes;
        std::vector<float> dull(combs.size(), 0.0f);
        std::vector<Samples> blurs;
        for (const int size : combs) {
            echoes.emplace_back(static_cast<std::size_t>(size + spread) * 5 / 4, 0.0f);
        }
        for (const int size : passes) {
            blurs.emplace_back(static_cast<std::size_t>(size + spread), 0.0f);
        }
        Formant rumble(180.0f, 1.4f);
        // A loop's room must already ring with its end when it begins. So up to 4 s of the end run
        // through first, unheard: with 352800 samples, step 0 reads at 176400 and step 176400 is
        // sample 0, the first one written.
        const std::size_t warmUp = _loops ? std::min<std::size_t>(_length, 4 * rate) : 0;
        // 980 samples, or 22 ms. The piece must be at least that long, or the source below would
        // fall under 0.
        constexpr std::size_t before = rate / 45; // until the first wall answers
        for (std::size_t step = 0; step < _length + warmUp; ++step) {
            const std::size_t i = (step + _length - warmUp) % _length;
            const std::size_t source = (i + _length - before) % _length;
            // Without a loop nothing sounded before the beginning; the remainder would fetch the
            // end of the piece.
            const bool isEarly = !_loops && i < before;
            float in = isEarly ? 0.0f : 0.75f * dry[source] + 0.25f * other[source];
            // Called for its low part, which is then taken out, so that the bass doesn't boom in
            // the room.
            rumble(in);
            in -= rumble.GetLow();
            float sum = 0.0f;
            for (std::size_t k = 0; k < echoes.size(); ++k) {
                float& place = echoes[k][step % echoes[k].size()];
                // Goes back in duller and at 0.84, so an echo loses its highs first and dies out.
                // At 1 or more it would not.
                dull[k] += (place - dull[k]) * 0.55f;
                sum += place;
                place = in + dull[k] * 0.84f;
            }
            for (Samples& blur : blurs) {
                float& place = blur[step % blur.size()];
                // Kept, because the place is overwritten before the old value is used for the last
                // time.
                const float late = place;
                place = sum + late * 0.5f;
                sum = late - sum * 0.5f;
            }
            if (step >= warmUp) {
                out[i] += sum * 0.055f;
            }
        }
    }
}

std::unique_ptr<AudioClip> Band::Mix(std::string name, float loudness) {
    AddRoom();
    double power = 0.0;
    for (std::size_t i = 0; i < _length; ++i) {
        power += static_cast<double>(_left[i]) * _left[i] + static_cast<double>(_right[i]) * _right[i];
    }
    // One gain for both sides keeps their balance: at a measured 0.05, a wanted 0.15 gives 3. The
    // small floor stands in for the 0 of a silent piece.
    const float gain =
        loudness / std::max(static_cast<float>(std::sqrt(power / 2.0 / static_cast<double>(_length))), 1e-6f);
    std::vector<float> both(_length * 2);
    for (std::size_t i = 0; i < _length; ++i) {
        // A piece that doesn't loop fades over its last 1.5 s; 0.75 s before the end it is at
        // half.
        const float end = _loops ? 1.0f : Clamp01(static_cast<float>(_length - i) / (1.5f * rate));
        // Bends peaks instead of cutting them: 0.2 stays about 0.197, while 2 becomes 0.964.
        both[2 * i] = std::tanh(_left[i] * gain * end);
        both[2 * i + 1] = std::tanh(_right[i] * gain * end);
    }
    return std::make_unique<AudioClip>(std::move(name), std::move(both), 2, rate);
}

} // namespace engine
