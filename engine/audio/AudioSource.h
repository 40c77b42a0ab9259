#pragma once
// AudioSource: plays sounds from where its object is, or everywhere alike. AudioListener: where the world is heard
// from.
//
//   AudioSource& horn = bus.AddComponent<AudioSource>();
//   horn.clip = Resources::Load<AudioClip>("Sounds/Horn");
//   horn.spatialBlend = 1.0f;
//   horn.Play();
//
// The settings may be changed while it plays. It falls silent when it is disabled or its object deactivated.

#include "engine/audio/AudioClip.h"
#include "engine/scene/Component.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {

class AudioGroup;
struct AudibleSound;
struct ChannelSettings;

// One sound that plays.
struct Voice {
    Ref<AudioClip> clip;
    double time = 0.0;   // seconds into the clip; below 0 it is yet to begin
    float volume = 1.0f; // beside that of its source
    bool isOneShot = false;
    bool isPaused = false;
    std::uint32_t ticket = 0; // for a channel, while it is among the most important sounds
};

class AudioSource : public Component {
    COMPONENT(AudioSource, Component)
    friend class AudioOutput;

public:
    Ref<AudioClip> clip; // a new one is heard from the next Play on
    float volume = 1.0f;
    float pitch = 1.0f; // 2 plays twice as fast and an octave higher
    bool loops = false;
    bool isMuted = false;
    bool playsWhenEnabled = false;
    float spatialBlend = 0.0f; // 0 is heard the same everywhere, 1 where it is
    float nearDistance = 1.0f; // metres up to which it has its full volume
    float farDistance = 50.0f; // metres from which on it is silent; linear between
    bool ignoresPause = false; // goes on while the game's sound is held
    bool ignoresGameVolume = false;
    int priority = 128; // 0 is kept longest when there are too many sounds
    std::string group = "Master";

    // From the start, or from where SetTime has put it while it was silent.
    void Play(float delay = 0.0f);
    void Pause(); // with its one-shots
    void Resume();
    void Stop(); // with its one-shots
    // Beside what plays already.
    void PlayOneShot(Ref<AudioClip> sound, float volumeScale = 1.0f);

    // Whether the clip or a one-shot plays. False while the source is paused, but true while the whole game's sound is.
    bool IsPlaying() const;
    // Seconds into the clip. It stays while the source is paused and is 0 after the end.
    float GetTime() const;
    void SetTime(float seconds);

    FIELDS(clip, volume, pitch, loops, isMuted, playsWhenEnabled, spatialBlend, nearDistance, farDistance, ignoresPause,
           ignoresGameVolume, priority, group)

private:
    void WhenEnabled();
    void WhenDisabled();

    static std::vector<Ref<AudioSource>>& GetPlaying();
    void Begin(Voice voice);
    const AudioGroup& FindGroup() const;
    bool IsHeld(const Voice& voice) const;
    ChannelSettings GetSettings(const Voice& voice) const;
    bool IsStillListed(); // false when it has nothing to play any more
    void CollectAudible(std::vector<AudibleSound>& sounds);
    void Advance(double seconds);

    std::vector<Voice> _voices;
    bool _isListed = false;  // among those that play
    float _startTime = 0.0f; // where the next Play begins
    mutable const AudioGroup* _foundGroup = nullptr;
};

// The one enabled last counts. Without any, what has a place in the world is silent.
class AudioListener : public Component {
    COMPONENT(AudioListener, Component)
    friend class AudioOutput;

public:
    static Ref<AudioListener> GetActive();

    // Of the whole game, 0..1. Sources may ignore it, as a radio does.
    static float GetVolume() { return _volume; }
    static void SetVolume(float volume);

    // Holds all sounds but those that ignore it.
    static bool IsPaused() { return _isPaused; }
    static void SetPaused(bool paused) { _isPaused = paused; }

private:
    void WhenEnabled();
    void WhenDisabled();

    static inline float _volume = 1.0f;
    static inline bool _isPaused = false;
};

} // namespace engine
