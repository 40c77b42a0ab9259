#pragma once
// WeatherAmbientAudio: how the weather sounds: air around a ride, rain, the wind of a storm, and thunder that comes as
// much later as the lightning was far away.

#include "engine/audio/AudioSource.h"
#include "engine/core/Random.h"
#include "engine/scene/SceneObject.h"

#include <vector>

namespace weatherfx {

class WeatherAmbientAudio : public engine::Component {
    COMPONENT(WeatherAmbientAudio, Component)

public:
    static void RegisterSounds();
    static WeatherAmbientAudio& Add(engine::SceneObject& parent);

    // Of the loops where they are loudest, and of the nearest and strongest thunder.
    float _backgroundVolume = 0.05f;
    float _rainVolume = 0.35f;
    float _stormVolume = 0.4f;
    float _thunderVolume = 1.0f;
    float _stormFullAtLightning = 0.25f; // strikes a second
    float _fadeSeconds = 3.0f;
    float _maxThunderDelay = 4.0f;    // seconds
    float _farStrikeMetres = 1200.0f; // from there on thunder is quietest
    float _farStrikeVolume = 0.6f;
    float _weakStrikeVolume = 0.6f;
    FIELDS(_backgroundVolume, _rainVolume, _stormVolume, _thunderVolume, _stormFullAtLightning, _fadeSeconds,
           _maxThunderDelay, _farStrikeMetres, _farStrikeVolume, _weakStrikeVolume)

    std::size_t GetPendingThunder() const { return _thunder.size(); }

private:
    struct Thunder {
        double due = 0.0; // game time
        float volume = 0.0f;
    };

    void WhenEnabled();
    void WhenDisabled();
    void EachFrame();
    engine::Ref<engine::AudioSource> AddSource(const char* name, const char* clip);
    void Fade(engine::AudioSource& source, float target, float most) const;
    void HearLightning(engine::Vector3 place, float intensity);
    void PlayThunder(float volume);

    engine::Ref<engine::AudioSource> _background; // made at run time, as all of these
    engine::Ref<engine::AudioSource> _rain;
    engine::Ref<engine::AudioSource> _storm;
    engine::Ref<engine::AudioSource> _claps;
    std::vector<Thunder> _thunder;
    int _lastClap = -1;
};

} // namespace weatherfx
