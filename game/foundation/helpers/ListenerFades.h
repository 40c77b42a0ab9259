#pragma once
// ListenerFades: everything that is heard grows quieter or louder, as routines of whoever asks for it.

#include "engine/audio/AudioSource.h"
#include "engine/core/Time.h"

namespace foundation {

// From the present volume down to `amount`; a fade to 0 takes `fadeTime` seconds.
inline engine::Routine FadeOutAudioListner(float fadeTime, float amount) {
    const float start = engine::AudioListener::GetVolume();
    for (float volume = start; volume > amount; co_await engine::NextFrame()) {
        volume -= start * engine::Time::GetDelta() / fadeTime;
        engine::AudioListener::SetVolume(volume);
    }
    engine::AudioListener::SetVolume(amount);
}

// From silence up to `amount`, by 0.2 in `fadeTime` seconds.
inline engine::Routine FadeInAudioListner(float fadeTime, float amount) {
    for (float volume = 0.0f; volume < amount; co_await engine::NextFrame()) {
        engine::AudioListener::SetVolume(volume);
        volume += 0.2f * engine::Time::GetDelta() / fadeTime;
    }
    engine::AudioListener::SetVolume(amount);
}

} // namespace foundation
