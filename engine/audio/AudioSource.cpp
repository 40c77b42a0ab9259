#include "engine/audio/AudioSource.h"

#include "engine/audio/AudioEngine.h"

namespace engine {

COMPONENT_CODE(AudioSource)
COMPONENT_CODE(AudioListener)

void AudioSource::WhenEnabled() {
    if (playsWhenEnabled) {
        Play();
    }
}

void AudioSource::WhenDisabled() { Stop(); }

void AudioSource::Play(float delay) {
    _isPaused = false;
    if (IsActiveAndEnabled()) {
        AudioEngine::Play(*this, clip, 1.0f, false, delay);
    }
}

void AudioSource::PlayOneShot(std::shared_ptr<AudioClip> sound, float volumeScale) {
    if (IsActiveAndEnabled()) {
        AudioEngine::Play(*this, std::move(sound), volumeScale, true, 0.0f);
    }
}

void AudioSource::Pause() { _isPaused = true; }
void AudioSource::Resume() { _isPaused = false; }

void AudioSource::Stop() {
    _isPaused = false;
    AudioEngine::Stop(*this, true);
}

bool AudioSource::IsPlaying() const { return !_isPaused && AudioEngine::IsPlaying(*this); }
float AudioSource::GetTime() const { return AudioEngine::GetTime(*this); }
void AudioSource::SetTime(float seconds) { AudioEngine::SetTime(*this, seconds); }

} // namespace engine
