/*
 * Turns what game code asks of a source into voices, and tells the output how loud and from where
 * they are heard. Begin puts the source on the shared playing list; from then on AudioOutput calls
 * CollectAudible and later Advance on it, until it has no voices left. A source has at most one
 * voice for its own clip, beside its one-shots. Time runs on for voices too quiet to be heard, but
 * stands still for those that are held.
 */
#include "engine/audio/AudioSource.h"

#include "engine/audio/AudioChannels.h"
#include "engine/audio/AudioMixer.h"

#include <algorithm>
#include <cmath>

namespace engine {

COMPONENT_CODE(AudioSource)
COMPONENT_CODE(AudioListener)

namespace {

constexpr float inaudible = 0.0005f; // -66 dB

std::vector<Ref<AudioListener>> enabledListeners; // the newest last

} // namespace

// --- What game code asks for ---

void AudioSource::Play(float delay) {
    std::erase_if(_voices, [](const Voice& voice) { return !voice.isOneShot; });
    if (clip) {
        // A delay of 0.5 becomes a time of -0.5, which Advance counts up to 0. It takes the place
        // of the start time, so a delayed clip begins at its beginning.
        Begin({.clip = clip, .time = delay > 0.0f ? -delay : _startTime});
    }
    _startTime = 0.0f;
}

void AudioSource::PlayOneShot(Ref<AudioClip> sound, float volumeScale) {
    if (sound) {
        Begin({.clip = sound, .volume = volumeScale, .isOneShot = true});
    }
}

void AudioSource::Begin(Voice voice) {
    if (!IsActiveAndEnabled()) {
        return;
    }
    // Listed once, or it would be advanced twice a frame.
    if (!_isListed) {
        _isListed = true;
        GetPlaying().emplace_back(this);
    }
    _voices.push_back(std::move(voice));
}

void AudioSource::Pause() {
    for (Voice& voice : _voices) {
        voice.isPaused = true;
    }
}

void AudioSource::Resume() {
    for (Voice& voice : _voices) {
        voice.isPaused = false;
    }
}

void AudioSource::Stop() {
    _voices.clear();
    _startTime = 0.0f;
}

bool AudioSource::IsPlaying() const { return std::ranges::count(_voices, false, &Voice::isPaused) > 0; }

float AudioSource::GetTime() const {
    const auto own = std::ranges::find(_voices, false, &Voice::isOneShot);
    // While a delay runs, the time is below 0 and is given as 0.
    return own == _voices.end() ? _startTime : std::max(static_cast<float>(own->time), 0.0f);
}

void AudioSource::SetTime(float seconds) {
    const auto own = std::ranges::find(_voices, false, &Voice::isOneShot);
    if (own == _voices.end()) {
        _startTime = std::max(seconds, 0.0f);
    } else {
        own->time = std::max(seconds, 0.0f);
        own->ticket = 0; // it starts anew from there
    }
}

void AudioSource::WhenEnabled() {
    if (playsWhenEnabled) {
        Play();
    }
}

void AudioSource::WhenDisabled() { Stop(); }

// --- What is heard ---

std::vector<Ref<AudioSource>>& AudioSource::GetPlaying() {
    static std::vector<Ref<AudioSource>> playing;
    return playing;
}

const AudioGroup& AudioSource::FindGroup() const {
    // Compares the path anew, as game code may change the group between calls.
    if (!_foundGroup || _foundGroup->GetPath() != group) {
        _foundGroup = &AudioGroup::Get(group);
    }
    return *_foundGroup;
}

bool AudioSource::IsHeld(const Voice& voice) const {
    // ignoresPause counts against the listener's pause, not against that of a group.
    return voice.isPaused || (AudioListener::IsPaused() && !ignoresPause) || FindGroup().IsPaused();
}

ChannelSettings AudioSource::GetSettings(const Voice& voice) const {
    // The factors multiply: 0.8 of the source, 0.5 of the voice and a gain of 0.5 make 0.2. The
    // pitch has the same floor as in Advance, so that the time and what is heard agree.
    const AudioGroup& mixed = FindGroup();
    ChannelSettings settings{.volume = isMuted ? 0.0f : volume * voice.volume * mixed.GetGain(),
                             .pitch = std::max(pitch, 0.01f),
                             .highs = mixed.GetHighs(),
                             .loops = loops && !voice.isOneShot,
                             .spread = 1.0f};
    if (!ignoresGameVolume) {
        settings.volume *= AudioListener::GetVolume();
    }
    if (spatialBlend <= 0.0f) {
        return settings;
    }
    const Ref<AudioListener> listener = AudioListener::GetActive();
    if (!listener) {
        // What has no place in the world is left: a blend of 0.25 keeps 0.75 of the volume.
        settings.volume *= 1.0f - Clamp01(spatialBlend);
        return settings;
    }
    const Vector3 way = GetObject().GetPosition() - listener->GetObject().GetPosition();
    // Between 1 and 50 m, 25.5 m is halfway and gives 0.5, of which a blend of 0.5 makes 0.75. The
    // 0.01 keeps the range from being empty when far isn't beyond near.
    const float loudness = 1.0f - InverseLerp(nearDistance, std::max(farDistance, nearDistance + 0.01f), way.Length());
    settings.volume *= Lerp(1.0f, loudness, spatialBlend);
    // In the listener's own directions, so that turning it moves the sound around it.
    settings.direction = listener->GetObject().InverseTransformDirection(way.Normalized());
    settings.spread = 1.0f - Clamp01(spatialBlend);
    return settings;
}

bool AudioSource::IsStillListed() {
    // Lowers the flag as well, so whoever gets false must take the source off the list; the next
    // Begin puts it back.
    _isListed = !_voices.empty();
    return _isListed;
}

void AudioSource::CollectAudible(std::vector<AudibleSound>& sounds) {
    for (Voice& voice : _voices) {
        if (!voice.clip || voice.time < 0.0 || IsHeld(voice)) {
            continue;
        }
        const ChannelSettings settings = GetSettings(voice);
        if (settings.volume > inaudible) {
            sounds.push_back({&voice, settings, priority});
        }
    }
}

void AudioSource::Advance(double seconds) {
    for (Voice& voice : _voices) {
        if (IsHeld(voice)) {
            continue;
        }
        const bool isWaiting = voice.time < 0.0;
        // A delay runs in plain seconds, whatever the pitch.
        voice.time += isWaiting ? seconds : seconds * std::max(pitch, 0.01f);
        const double length = voice.clip ? voice.clip->GetLength() : 0.0;
        if (voice.time < length) {
            continue;
        }
        if (loops && !voice.isOneShot && length > 0.0) {
            // 2.1 s into a clip of 2 s goes on at 0.1, and a step longer than the clip is covered,
            // too. A length of 0 can't be divided by and ends below.
            voice.time = std::fmod(voice.time, length);
        } else {
            AudioChannels::LetFinish(voice);
            // Marks the voice for the line after the loop, since erasing here would disturb the
            // iteration.
            voice.clip = nullptr;
        }
    }
    std::erase_if(_voices, [](const Voice& voice) { return !voice.clip; });
}

// --- The listener ---

Ref<AudioListener> AudioListener::GetActive() {
    return enabledListeners.empty() ? Ref<AudioListener>() : enabledListeners.back();
}

void AudioListener::SetVolume(float volume) { _volume = Clamp01(volume); }

void AudioListener::WhenEnabled() { enabledListeners.emplace_back(this); }

// The listener enabled before it takes over, if there is one.
void AudioListener::WhenDisabled() { std::erase(enabledListeners, Ref<AudioListener>(this)); }

} // namespace engine
