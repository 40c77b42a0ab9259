#include "game/weatherfx/storm/WeatherAmbientAudio.h"

#include "engine/assets/Resources.h"
#include "engine/audio/SoundRecipes.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "game/sky/SkyWeatherSystem.h"

#include <algorithm>

using namespace engine;

namespace weatherfx {

COMPONENT_CODE(WeatherAmbientAudio)

static constexpr int clapCount = 3;

static std::string GetClapPath(int index) { return "Sounds/Weather/Thunder " + std::to_string(index + 1); }

void WeatherAmbientAudio::RegisterSounds() {
    AudioClip::Register("Sounds/Weather/Air", [] { return MakeRush(150.0f, 2500.0f); });
    AudioClip::Register("Sounds/Weather/Rain", [] { return MakeRain(); });
    AudioClip::Register("Sounds/Weather/Storm", [] { return MakeRush(60.0f, 700.0f); });
    for (int i = 0; i < clapCount; ++i) {
        AudioClip::Register(GetClapPath(i), [i] { return MakeThunder(i); });
    }
}

WeatherAmbientAudio& WeatherAmbientAudio::Add(SceneObject& parent) {
    return parent.AddChild("Weather Ambience").AddComponent<WeatherAmbientAudio>();
}

Ref<AudioSource> WeatherAmbientAudio::AddSource(const char* name, const char* clip) {
    auto& source = GetObject().AddChild(name).AddComponent<AudioSource>();
    source.clip = clip ? Resources::Load<AudioClip>(clip) : nullptr;
    source.group = "Master/World/Weather";
    source.loops = clip != nullptr;
    source.volume = clip ? 0.0f : 1.0f;
    return &source;
}

void WeatherAmbientAudio::WhenEnabled() {
    if (!_background) {
        _background = AddSource("Background", "Sounds/Weather/Air");
        _rain = AddSource("Rain", "Sounds/Weather/Rain");
        _storm = AddSource("Storm", "Sounds/Weather/Storm");
        _claps = AddSource("Thunder", nullptr);
        for (int i = 0; i < clapCount; ++i) {
            Resources::LoadAny(GetClapPath(i)); // or the first flashes would stop the picture
        }
    }
    sky::SkyWeatherEvents::Lightning.Add(this, &WeatherAmbientAudio::HearLightning);
}

void WeatherAmbientAudio::WhenDisabled() {
    sky::SkyWeatherEvents::Lightning.Remove(this, &WeatherAmbientAudio::HearLightning);
    _thunder.clear();
}

// `most` is that of the loop: each takes the same time from silence to there.
void WeatherAmbientAudio::Fade(AudioSource& source, float target, float most) const {
    constexpr float silence = 0.001f;
    source.volume = MoveTowards(source.volume, target, most * Time::GetDelta() / std::max(_fadeSeconds, 0.1f));
    if (source.volume > silence && !source.IsPlaying()) {
        source.Play();
    } else if (source.volume <= silence && source.IsPlaying()) {
        source.Stop();
    }
}

void WeatherAmbientAudio::EachFrame() {
    const Ref<sky::SkyWeatherSystem> sky = sky::SkyWeatherSystem::Active;
    const float rain = sky && !sky->effects.IsSnowing() ? sky->effects.GetAmount() : 0.0f; // snow falls silently
    const float lightning = sky ? sky->weather.GetState().lightningProbability : 0.0f;
    Fade(*_background, _backgroundVolume, _backgroundVolume);
    Fade(*_rain, rain * _rainVolume, _rainVolume);
    Fade(*_storm, Clamp01(lightning / std::max(_stormFullAtLightning, 0.01f)) * _stormVolume, _stormVolume);
    const double now = Time::GetNow();
    for (const Thunder& thunder : _thunder) {
        if (thunder.due <= now) {
            PlayThunder(thunder.volume);
        }
    }
    std::erase_if(_thunder, [now](const Thunder& thunder) { return thunder.due <= now; });
}

void WeatherAmbientAudio::HearLightning(Vector3 place, float intensity) {
    constexpr float speedOfSound = 343.0f; // metres a second
    const Ref<Camera> camera = Camera::GetMain();
    const float away = camera ? Distance(camera->GetObject().GetPosition(), place) : 0.0f;
    const float strength = Lerp(_weakStrikeVolume, 1.0f, intensity);
    const float nearness = Lerp(1.0f, _farStrikeVolume, away / std::max(_farStrikeMetres, 1.0f));
    _thunder.push_back(
        {Time::GetNow() + std::min(away / speedOfSound, _maxThunderDelay), _thunderVolume * strength * nearness});
}

void WeatherAmbientAudio::PlayThunder(float volume) {
    int clap = Random::Shared().Range(0, clapCount);
    clap = clap == _lastClap ? (clap + 1) % clapCount : clap;
    _lastClap = clap;
    _claps->pitch = Random::Shared().Range(0.92f, 1.05f);
    _claps->PlayOneShot(Resources::Load<AudioClip>(GetClapPath(clap)), volume);
}

} // namespace weatherfx
