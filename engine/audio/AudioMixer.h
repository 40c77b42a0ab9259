#pragma once
// A tree of volumes: every sound belongs to a group, and is as loud as its group and all above it let it be. Presets
// are named sets of volumes, as "Cabin" and "Exterior".

#include "engine/core/Object.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class AudioGroup final : public Object {
public:
    // "Master/Bus/Cabin": made when it is missing. Lives as long as the game.
    static AudioGroup& Get(std::string_view path);

    const std::string& GetPath() const { return _path; }
    float GetVolume() const { return _volume; } // 0..1
    void SetVolume(float volume);
    void SetPaused(bool paused) { _isPaused = paused; }
    // What the groups above add is counted in.
    bool IsPaused() const;
    float GetGain() const;
    float GetHighs() const; // how much of the high tones passes: 0 muffled, 1 clear

private:
    friend class AudioMixer;
    AudioGroup() = default;

    struct Level {
        float volume = 1.0f;
        float highs = 1.0f;
    };

    std::string _path;
    AudioGroup* _parent = nullptr;
    float _volume = 1.0f;
    Level _shown; // of the presets, on its way to the next one
    Level _from;
    Level _wanted;
    std::optional<float> _override; // by a parameter, in place of the preset's volume
    bool _isPaused = false;
};

class AudioMixer {
public:
    struct Level {
        std::string group;
        float volume = 1.0f;
        float highs = 1.0f;
    };

    static void AddPreset(std::string name, std::vector<Level> levels);
    // Glides there in real time. Groups that the preset doesn't name go back to full. An unknown name is logged.
    static void UsePreset(std::string_view name, float seconds = 0.0f);

    // Single volumes by name, in decibels, that count in place of the preset's. False when the parameter is unknown.
    static void AddParameter(std::string name, std::string group);
    static bool SetParameter(std::string_view name, float decibels);
    static bool ClearParameter(std::string_view name);
    static bool TryGetParameter(std::string_view name, float& decibels);

private:
    friend class AudioOutput;
    static void Update(double seconds);
    static void Reset();
};

} // namespace engine
