/*
 * Coroutines that move the listener's volume a step per frame and end by setting the exact amount.
 */
#include "game/foundation/helpers/ListenerFades.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Time.h"

namespace foundation {

using namespace engine;

Routine FadeOutAudioListner(float fadeTime, float amount) {
    const float start = AudioListener::GetVolume();
    for (float volume = start; volume > amount; co_await NextFrame()) {
        // The step is a share of the volume at the start, so going from 0.8 to 0.4 takes half of
        // fadeTime.
        volume -= start * Time::GetDelta() / fadeTime;
        AudioListener::SetVolume(volume);
    }
    AudioListener::SetVolume(amount);
}

Routine FadeInAudioListner(float fadeTime, float amount) {
    for (float volume = 0.0f; volume < amount; co_await NextFrame()) {
        AudioListener::SetVolume(volume);
        volume += 0.2f * Time::GetDelta() / fadeTime;
    }
    AudioListener::SetVolume(amount);
}

} // namespace foundation
