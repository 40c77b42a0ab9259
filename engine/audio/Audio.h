#pragma once
// Sound: clips, sources in the world, one listener, and a tree of gains.

#include "engine/core/Object.h"
#include "engine/maths/Vector.h"
#include "engine/scene/Component.h"

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A sound in memory. Only those with one channel can be placed in the world.
class AudioClip final : public Object {
public:
    static std::shared_ptr<AudioClip> Create(std::string name, std::vector<float> samples, int channels = 1,
                                             int rate = 48000);
    // WAV. An unreadable one is logged once and comes as silence.
    static std::shared_ptr<AudioClip> FromFile(const std::string& path);
    ~AudioClip() override;

    const std::string& GetName() const { return _name; }
    float GetLength() const; // seconds
    int GetSampleCount() const { return static_cast<int>(_samples.size()) / _channels; }
    int GetChannels() const { return _channels; }
    int GetRate() const { return _rate; }
    std::span<const float> GetSamples() const { return _samples; }

private:
    friend class AudioEngine;
    AudioClip() = default;

    std::string _name;
    std::vector<float> _samples;
    int _channels = 1;
    int _rate = 48000;
    unsigned _buffer = 0;
};

// A group of sounds with a gain of its own, below another group.
class AudioGroup final : public Object {
public:
    // "Master/Bus/Cabin": made when it is missing.
    static AudioGroup& Get(std::string_view path);
    const std::string& GetPath() const { return _path; }

    float GetVolume() const { return _volume; } // 0..1

    void SetVolume(float volume);
    // Muffles everything in the group: 1 lets all through.
    void SetHighs(float share);
    void SetPaused(bool paused);
    // Its own gain with those of all groups above.
    float GetGain() const;

private:
    friend class AudioMixer;
    friend class AudioEngine;
    AudioGroup() = default;

    std::string _path;
    AudioGroup* _parent = nullptr;
    float _volume = 1.0f;
    float _presetVolume = 1.0f;
    float _highs = 1.0f;
    bool _isPaused = false;
};

// Named sets of volumes for the groups, as "Cabin", "Exterior", "End Screen".
class AudioMixer {
public:
    struct Level {
        std::string group;
        float volume = 1.0f;
        float highs = 1.0f;
    };

    static void AddPreset(std::string name, std::vector<Level> levels);
    static bool HasPreset(std::string_view name);
    // Glides there in real time; groups that the preset doesn't name go back to their own volume.
    static void UsePreset(std::string_view name, float seconds = 0.0f);

    // Single values in decibels that override the preset's. False when the parameter is unknown.
    static void AddParameter(std::string name, std::string group);
    static bool SetParameter(std::string_view name, float decibels);
    static bool ClearParameter(std::string_view name);
    static bool TryGetParameter(std::string_view name, float& decibels);
};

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

    int _voice = -1;
};

// Where the world is heard from; the one enabled last counts.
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
    void WhenEnabled();
    void WhenDisabled();
};

// The mixed sound. Played by the device when there is one; without a window it is rendered on game time, so that tests
// can say what was heard.
class AudioOutput {
public:
    static bool HasDevice();

    // Keeps what is rendered from now on: left and right in turns, 48,000 frames a second.
    static void StartRecording();
    static std::vector<float> StopRecording();

    // Root mean square, as a measure of how loud a recording is; channel 0 left, 1 right.
    static float MeasureLoudness(std::span<const float> recording, int channel);

private:
    friend class World;
    static void Update(double seconds);
    static void Clear();
};

} // namespace engine
