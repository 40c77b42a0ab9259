/*
 * Blends loops recorded at several speeds into one engine sound that follows rpm, load and wear.
 * Each frame smooths these speeds and loads, moves the cycle count on, and weighs the loops on
 * both sides of the heard speed. Play then makes, starts, fades and stops the source of each loop,
 * and FollowCharger does the same for the whistle. The shared cycle count decides where a loop
 * enters, which keeps them in step.
 */
#include "engine/vehicle/EngineSoundSet.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>

namespace engine {

COMPONENT_CODE(EngineSoundSet)

static float Approach(float value, float wanted, float seconds) {
    // After the given seconds about 37 % of the gap is left, however many frames that took: from 0
    // towards 100, it stands near 63.
    return wanted + (value - wanted) * std::exp(-Time::GetDelta() / seconds);
}

void EngineSoundSet::WhenDisabled() {
    _share = 0.0f;
    for (std::vector<EngineLoop>* loops : {&turning, &pulling}) {
        for (const EngineLoop& loop : *loops) {
            if (loop.source) {
                loop.source->Stop();
            }
        }
    }
    for (const Ref<AudioSource>& source : {worn.source, _whistle}) {
        if (source) {
            source->Stop();
        }
    }
}

void EngineSoundSet::EachFrame() {
    // A set that has been silent takes the speed as it is; gliding there from an old one would be
    // heard as a false rev.
    _rpm = isHeard && _share == 0.0f ? rpm : Approach(_rpm, rpm, 0.11f);
    // A cycle is two turns, so 1200 rpm makes 10 a second. Wrapping at a whole number keeps the
    // fraction, which is all that Play uses.
    _cycles = std::fmod(_cycles + static_cast<double>(_rpm / 120.0f * Time::GetDelta()), 1e6);
    _share = MoveTowards(_share, isHeard && rpm > 40.0f ? 1.0f : 0.0f, Time::GetDelta() / fadeSeconds);
    _load = Approach(_load, load, load > _load ? 0.10f : 0.18f);
    // The two lists are paired by index, and front and back need at least one loop.
    if (turning.empty() || turning.size() != pulling.size()) {
        return;
    }
    const float speed = InverseLerp(turning.front().turnsPerMinute, turning.back().turnsPerMinute, _rpm);
    const float running = Clamp01(_rpm / turning.front().turnsPerMinute); // less while it starts and runs down
    // With the default values, no load gives -9 dB at the lowest speed and -5 at the highest; full
    // load gives -4 and 0.
    const float decibels =
        std::min(idleDecibels + speedDecibels * speed + (-idleDecibels - speedDecibels) * _load, 0.0f);
    const float gain = volume * _share * running * std::pow(10.0f, decibels / 20.0f);
    const float sound = gain * (worn.clip ? 1.0f - 0.6f * wear : 1.0f); // what is left of its even run
    for (std::size_t i = 0; i < turning.size(); ++i) {
        const auto nearness = [&](std::size_t other) {
            const float own = std::log(turning[i].turnsPerMinute);
            // Measured in logarithms, so equal ratios count as equal steps: between loops at 1000
            // and 2000, about 1414 rpm gives each of them one half.
            return 1.0f - Clamp01(std::abs((std::log(std::max(_rpm, 1.0f)) - own) /
                                           (std::log(turning[other].turnsPerMinute) - own)));
        };
        const bool isBelow = _rpm < turning[i].turnsPerMinute;
        const bool isAtEnd = isBelow ? i == 0 : i + 1 == turning.size();
        // Looks at the neighbour on the side where the speed lies, so loops farther off get 0.
        // Beyond either end the outermost loop plays alone.
        const float share = isAtEnd ? 1.0f : nearness(isBelow ? i - 1 : i + 1);
        // Pulses keep step and add up, air doesn't: in between.
        Play(turning[i], std::pow(share * (1.0f - _load), 0.75f), sound);
        Play(pulling[i], std::pow(share * _load, 0.75f), sound);
    }
    if (worn.clip) {
        Play(worn, wear, gain);
    }
    FollowCharger(gain);
}

void EngineSoundSet::Play(EngineLoop& loop, float share, float gain) {
    constexpr float audible = 0.003f;
    const bool isWanted = share * gain >= audible;
    if (!isWanted && (!loop.source || !loop.source->IsPlaying())) {
        return;
    }
    if (!loop.source) {
        loop.source = &CreateSource("Engine Loop", loop.clip);
    }
    // In a few frames: whatever begins or breaks off at once clicks.
    const float before = loop.source->IsPlaying() ? loop.source->volume : 0.0f;
    loop.source->volume = isWanted ? Approach(before, share * gain, 0.02f) : before * 0.3f;
    // A loop at 0.5 that is no longer wanted falls to 0.15, 0.045 and so on, and stops in the
    // sixth frame.
    if (!isWanted && loop.source->volume < audible * 0.3f) {
        loop.source->Stop();
        return;
    }
    loop.source->pitch = std::max(_rpm / loop.turnsPerMinute, 0.1f);
    if (!loop.source->IsPlaying()) {
        const double cycle = 120.0 / loop.turnsPerMinute;
        // Enters the clip at the engine's present point in the cycle: a loop at 600 rpm has cycles
        // of 0.2 s, so a quarter of a cycle starts it at 0.05 s.
        loop.source->SetTime(static_cast<float>((_cycles - std::floor(_cycles)) * cycle));
        // Begins almost silent; the next frame reads this volume and raises it from there.
        loop.source->volume = audible * 0.3f;
        loop.source->Play();
    }
}

// It takes a breath to speed up, and sings on for a while.
void EngineSoundSet::FollowCharger(float gain) {
    // Needs a loop in turning, which EachFrame has checked before it calls.
    const float speed = InverseLerp(turning.front().turnsPerMinute, turning.back().turnsPerMinute, _rpm);
    const float wanted = Clamp01(0.15f + 0.35f * speed + 0.5f * _load * (0.4f + 0.6f * speed));
    _charge = Approach(_charge, wanted, wanted > _charge ? 0.7f : 0.45f);
    if (!charger) {
        return;
    }
    if (!_whistle) {
        _whistle = &CreateSource("Charger", charger);
    }
    // Silent up to a charge of 0.3, then squared below: 0.65 gives 0.5 here and a quarter of the
    // full volume.
    const float heard = Clamp01((_charge - 0.3f) / 0.7f);
    _whistle->volume = chargerVolume * volume * heard * heard * (gain > 0.0f ? _share : 0.0f);
    _whistle->pitch = 0.35f + 0.65f * _charge;
    // The comparison with 0 binds first, so the source is switched only where playing and being
    // audible disagree.
    if (_whistle->IsPlaying() != _whistle->volume > 0.0f) {
        _whistle->IsPlaying() ? _whistle->Stop() : _whistle->Play();
    }
}

AudioSource& EngineSoundSet::CreateSource(const std::string& name, Ref<AudioClip> clip) {
    AudioSource& source = GetObject().AddChild(name).AddComponent<AudioSource>();
    source.clip = clip;
    source.group = group;
    source.loops = true;
    source.spatialBlend = 1.0f;
    source.nearDistance = 14.0f;
    source.farDistance = 150.0f;
    source.priority = 20;
    return source;
}

} // namespace engine
