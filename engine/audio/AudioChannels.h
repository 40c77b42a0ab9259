#pragma once
// AudioChannels: the sounds that are really mixed, by OpenAL. AudioOutput chooses them; nobody else comes here.
//
// OpenAL is never given a device of its own, only asked for samples: those go to the loudspeaker, to a recording, or
// nowhere.

#include "engine/maths/Vector.h"

#include <span>

namespace engine {

class AudioClip;
struct Voice;

struct ChannelSettings {
    float volume = 0.0f;
    float pitch = 1.0f;
    float highs = 1.0f; // the share of high tones let through
    bool loops = false;
    Vector3 direction = {}; // from the listener, as he sees it: x right, y up, z ahead
    float spread = 0.0f;    // 0 comes from there, 1 from everywhere
};

struct AudibleSound {
    Voice* voice;
    ChannelSettings settings;
    int priority; // of its source
};

class AudioChannels {
public:
    static constexpr int count = 64;

    // False when OpenAL can't, which is logged once. Harmless when it is open already.
    static bool Open();
    static void Close();

    // Once a frame: exactly these sounds are heard from now on, at most `count`. Others fade out.
    static void Play(std::span<const AudibleSound> sounds);
    static void StopAll(); // at once
    // This one has come to its end, and its last moment may still be on the way to the loudspeaker.
    static void LetFinish(const Voice& voice);
    static void Forget(const AudioClip& clip);

    // Mixes left and right in turns. May run on another thread than the rest.
    static void Render(std::span<float> samples);

private:
    static unsigned GetBuffer(const AudioClip& clip);
};

} // namespace engine
