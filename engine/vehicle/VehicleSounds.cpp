/*
 * Plays a vehicle's sounds from its state, as single shots or as held loops. Each frame the
 * starter, horn, reverse beep and engine are checked; gear changes and collisions come in as
 * events and play single shots. Sources are made on first use and kept. The engine loop gets its
 * pitch and volume from smoothed revs and load, and an overdriven copy of it runs alongside,
 * louder with more load.
 */
#include "engine/vehicle/VehicleSounds.h"

#include "engine/audio/Synthesis.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/vehicle/VehicleController.h"

#include <algorithm>
#include <cmath>

namespace engine {

COMPONENT_CODE(VehicleSounds)

// --- Sources ---

AudioSource& VehicleSounds::CreateSource(std::string name, std::string group, bool loops) {
    AudioSource& source = GetObject().AddChild(std::move(name)).AddComponent<AudioSource>();
    source.group = std::move(group);
    source.loops = loops;
    source.spatialBlend = 1.0f;
    source.nearDistance = 14.0f;
    source.farDistance = 150.0f;
    source.priority = 100; // traffic falls silent before whoever drives doesn't hear his own horn
    return source;
}

Ref<AudioSource> VehicleSounds::Prepare(VehicleSound& sound, const char* name, bool loops) {
    // Empty entries go first, so that the random choice and the loop's first clip find a real one.
    std::erase(sound.clips, nullptr);
    if (!sound.isEnabled || sound.clips.empty()) {
        return {};
    }
    if (!sound.source) {
        // The kind is recognised by its address. Looping is fixed when the source is made, so a
        // kind must stay either a single shot or a held loop.
        sound.source = &CreateSource(name, &sound == &engineRunning ? engineGroup : otherGroup, loops);
    }
    return sound.source;
}

void VehicleSounds::PlayOnce(VehicleSound& sound, const char* name, float volume) {
    if (const Ref<AudioSource> source = Prepare(sound, name, false)) {
        const int choice = Random::Shared().Range(0, static_cast<int>(sound.clips.size()));
        source->volume = masterVolume * sound.baseVolume;
        source->PlayOneShot(sound.clips[static_cast<std::size_t>(choice)], volume);
    }
}

void VehicleSounds::Hold(VehicleSound& sound, const char* name, bool isOn) {
    if (!isOn || !sound.isEnabled) {
        if (sound.source && sound.source->IsPlaying()) { // a loop that breaks off would click
            constexpr float fade = 0.025f;
            // The exponential makes the fade independent of the frame rate: from 0.5 it takes
            // about 0.13 s to fall below 0.003.
            sound.source->volume *= std::exp(-Time::GetDelta() / fade);
            // Once disabled, no further frames would finish the fade, so it stops at once.
            if (sound.source->volume < 0.003f || !IsActiveAndEnabled()) {
                sound.source->Stop();
            }
        }
        return;
    }
    if (const Ref<AudioSource> source = Prepare(sound, name, true)) {
        constexpr float rise = 0.05f; // seconds; air needs them to fill a horn
        const float full = masterVolume * sound.baseVolume;
        // At 0.01 s a frame the volume gains a fifth of the full value each time. A loop that is
        // still fading out rises again from where it is.
        source->volume = std::min(source->volume + full * Time::GetDelta() / rise, full);
        if (!source->IsPlaying()) {
            source->volume = 0.02f * full;
            source->clip = sound.clips.front();
            source->Play();
        }
    }
}

// --- What happens ---

void VehicleSounds::WhenStarted() {
    _vehicle = GetComponent<VehicleController>();
    if (_vehicle) {
        _vehicle->transmission.OnShifted.Add(this, [this](int) { PlayOnce(gearChange, "Gear Change Sound"); });
    }
}

void VehicleSounds::WhenDisabled() {
    for (VehicleSound* sound : {static_cast<VehicleSound*>(&engineRunning), &horn, &reverseBeep}) {
        Hold(*sound, "", false);
    }
    if (_roughSource) {
        _roughSource->Stop();
    }
}

void VehicleSounds::EachFrame() {
    if (!_vehicle) {
        return;
    }
    const bool isStarting = _vehicle->engine.IsStarterActive();
    // Only the frame in which the starter engages plays the sound, not each frame that it turns.
    if (isStarting && !_wasStarting) {
        PlayOnce(engineStart, "Engine Start Sound");
    }
    _wasStarting = isStarting;
    Hold(horn, "Horn Sound", _vehicle->input.values.horn);
    Hold(reverseBeep, "Reverse Beep", _vehicle->engine.IsRunning() && _vehicle->transmission.GetGear() < 0);
    FollowEngine();
}

void VehicleSounds::FollowEngine() {
    const VehicleEngine& engine = _vehicle->engine;
    // With an idle of 600 rpm, 300 rpm gives 0.5, which halves the volume and takes the pitch down
    // to 0.7 of its value.
    const float turning = Clamp01(engine.GetRpm() / std::max(engine.idleRpm, 1.0f)); // below 1 as it runs down
    const bool isRunningDown = !engine.IsIgnitionOn() && turning > 0.1f;
    const bool isHeard = engineRunning.isEnabled && (engine.IsRunning() || isRunningDown);
    Hold(engineRunning, "Engine Sound", isHeard);
    if (!engineRunning.source) {
        return;
    }
    // Returning here leaves the volume to the fade in Hold; setting it below would undo that.
    if (!isHeard) {
        FollowRoughness(0.0f);
        return;
    }
    // The share of the gap closed in this frame: with 0.08 s of smoothing and a frame of 0.02 s,
    // about 22%.
    const float follow = 1.0f - std::exp(-Time::GetDelta() / std::max(engineRunning.smoothing, 0.001f));
    _rpmShare += (InverseLerp(engine.idleRpm, engine.revLimiterRpm, engine.GetRpm()) - _rpmShare) * follow;
    _load += (engine.GetLoad() - _load) * follow;
    AudioSource& source = *engineRunning.source;
    const float pitch = 1.0f + engineRunning.pitchOffset + engineRunning.pitchRange * _rpmShare;
    source.pitch = std::max(pitch * LerpUnclamped(0.4f, 1.0f, turning), 0.1f);
    source.volume = masterVolume * (engineRunning.baseVolume + engineRunning.volumeRange * _load) * turning;
    // Must come after pitch and volume are set, since the rough copy takes over both.
    FollowRoughness(_load * Clamp01(engineRunning.maxDistortion));
}

void VehicleSounds::FollowRoughness(float share) {
    const AudioSource& clean = *engineRunning.source;
    if (!clean.IsPlaying() || share < 0.01f) {
        if (_roughSource) {
            _roughSource->Stop();
        }
        return;
    }
    // Processing the clip is costly, so it is done again only when the engine's clip has changed.
    if (!(_roughOf == clean.clip)) {
        _roughOf = clean.clip;
        _roughClip = Sound(*clean.clip).Drive(12.0f).Normalize().ToClip("Rough " + clean.clip->GetName());
    }
    if (!_roughSource) {
        _roughSource = &CreateSource("Rough Engine Sound", engineGroup, true);
    }
    _roughSource->volume = clean.volume * share;
    _roughSource->pitch = clean.pitch;
    if (!_roughSource->IsPlaying()) {
        _roughSource->clip = _roughClip.get();
        // Starts at the same place in the clip, and with the same pitch, so that both copies run
        // in step.
        _roughSource->SetTime(clean.GetTime());
        _roughSource->Play();
    }
}

void VehicleSounds::WhenTouched(const Contact& contact) {
    constexpr float quietest = 0.4f; // m/s that the vehicle loses
    constexpr float loudest = 6.0f;
    const float mass = _vehicle ? _vehicle->GetBody()->mass : 0.0f;
    // Impulse over mass is the change of speed, so heavy and light vehicles are judged alike.
    // 32000 N s on 10000 kg is 3.2 m/s, halfway between the limits, and plays at 0.65. Without a
    // vehicle the result is 0 and nothing is heard.
    const float lost = mass > 0.0f ? contact.impulse.Length() / mass : 0.0f;
    if (lost > quietest) {
        PlayOnce(crash, "Crash Sound", 0.3f + 0.7f * InverseLerp(quietest, loudest, lost));
    }
}

} // namespace engine
