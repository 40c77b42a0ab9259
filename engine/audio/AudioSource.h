#pragma once
// AudioSource: plays sounds where its object is. AudioListener: where the world is heard from.

#include "engine/audio/AudioClip.h"
#include "engine/scene/Component.h"

#include <memory>
#include <string>

namespace engine {

class AudioSource : public Component {
    COMPONENT(AudioSource, Component)
    friend class AudioEngine;

public:
    std::shared_ptr<AudioClip> clip;
    float volume = 1.0f;
    float pitch = 1.0f;
    bool loops = false;
    bool isMuted = false;
    bool playsWhenEnabled = false;
    float spatialBlend = 0.0f; // 0 is heard the same everywhere, 1 where it is
    float nearDistance = 1.0f; // metres with full volume
    float farDistance = 50.0f; // metres from which on it is silent; linear between
    bool ignoresPause = false; // goes on while the game's sound is paused
    int priority = 128;        // 0 is kept longest when there are too many
    std::string group = "Master";

    void Play(float delay = 0.0f); // from the start
    void Pause();
    void Resume();
    void Stop(); // with its one-shots
    // Beside what plays already.
    void PlayOneShot(std::shared_ptr<AudioClip> sound, float volumeScale = 1.0f);

    // While it is paused it is not playing, and the position stays.
    bool IsPlaying() const;
    float GetTime() const; // seconds into the clip; 0 after its end
    void SetTime(float seconds);

    FIELDS(clip, volume, pitch, loops, isMuted, playsWhenEnabled, spatialBlend, nearDistance, farDistance, ignoresPause,
           priority, group)

private:
    void WhenEnabled();
    void WhenDisabled();

    bool _isPaused = false;
};

// The one enabled last counts.
class AudioListener : public Component {
    COMPONENT(AudioListener, Component)

public:
    static Ref<AudioListener> GetActive();

    // Over everything, 0..1.
    static float GetVolume();
    static void SetVolume(float volume);
    // Holds all sounds but those that ignore it.
    static bool IsPaused();
    static void SetPaused(bool paused);

private:
    friend class AudioEngine;
    void WhenEnabled();
    void WhenDisabled();
};

} // namespace engine
