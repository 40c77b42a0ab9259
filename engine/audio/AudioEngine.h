#pragma once
// AudioEngine: what plays now, and the sound library behind it. Game code uses AudioSource; this is the room below.

#include "engine/audio/AudioSource.h"

namespace engine {

class AudioEngine {
public:
    // Starts a voice of a source. A source has one voice for its clip and any number for its one-shots.
    static void Play(AudioSource& source, std::shared_ptr<AudioClip> clip, float volumeScale, bool isOneShot,
                     float delay);
    static void Stop(const AudioSource& source, bool withOneShots);
    static bool IsPlaying(const AudioSource& source);
    static float GetTime(const AudioSource& source);
    static void SetTime(const AudioSource& source, float seconds);

    static void ReleaseBuffer(unsigned buffer);

private:
    friend class World;
    // Once a frame, after everything has moved: places and volumes of all voices, then the sound of the frame.
    static void Update(double seconds);
    static void Clear();
};

} // namespace engine
