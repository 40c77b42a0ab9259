#pragma once
// ShaderGlobals: what the sky tells all shaders. Its drivers set values whenever they like; at the end of a tick
// Publish sends those that have changed, once. Nobody else writes engine::SceneLighting.
//
// What changes with every frame travels in SceneLighting, as one upload serves all shaders; the rest stands among the
// engine's global values under its _SW_ name, where each change makes every shader take all its values again.

#include "engine/maths/Color.h"
#include "engine/render/SceneLighting.h"
#include "engine/render/ShaderValues.h"

#include <cstdint>

namespace sky {

class ShaderGlobals {
public:
    enum class Dirty : std::uint32_t {
        None = 0,
        SunDir = 1u << 0,
        MoonDir = 1u << 1,
        SunColor = 1u << 2,
        MoonColor = 1u << 3,
        SolarTime = 1u << 4,
        FogParams = 1u << 5,
        FogColorBlend = 1u << 6,
        CloudParams = 1u << 7,
        CloudWind = 1u << 8,
        CloudTex = 1u << 9,
        WeatherBlend = 1u << 10,
        Wetness = 1u << 11,
        Snow = 1u << 12,
        StarIntensity = 1u << 13,
        StarsCube = 1u << 14,
        Exposure = 1u << 15,
        HeightFog = 1u << 16,
        HeightFog2 = 1u << 17,
        TreeWind = 1u << 18,
        TreeWindEnabled = 1u << 19,
        MorningFog = 1u << 20,
        All = ~0u
    };

    static constexpr engine::Vector4 DefaultTreeWind{1, 0, 0, 0};

    // The light on all surfaces. The lighting driver fills it; Publish hands it over when it has changed.
    static engine::SceneLighting& GetLighting() { return _lighting; }

    // Towards the two, of length 1.
    static void SetSunDirection(engine::Vector3 direction);
    static void SetMoonDirection(engine::Vector3 direction);
    static void SetSunColor(engine::Color color, float intensity);
    static void SetMoonColor(engine::Color color, float intensity);
    static void SetSolarTime(float key) { Set(Dirty::SolarTime, key); }
    static void SetFogParams(float density, float heightFalloff, float baseHeight, float startDistance);
    static void SetFogColorBlend(engine::Color tint, float blend);
    static void SetMorningFog(engine::Color color, float weight);
    static void SetHeightFog(engine::Vector4 densitiesAndFalloffs) { Set(Dirty::HeightFog, densitiesAndFalloffs); }
    static void SetHeightFog2(engine::Vector4 heightsAndBlend) { Set(Dirty::HeightFog2, heightsAndBlend); }
    static void SetCloudParams(float coverage, float density, float type, float altitude);
    static void SetCloudWind(engine::Vector2 offset, float speed, float time);
    static void SetCloudTex(const std::shared_ptr<engine::Texture>& atlas) { Set(Dirty::CloudTex, atlas); }
    static void SetTreeWind(engine::Vector4 directionAndStrength) { Set(Dirty::TreeWind, directionAndStrength); }
    static void SetTreeWindEnabled(float enabled) { Set(Dirty::TreeWindEnabled, enabled); }
    static void SetWeatherBlend(float blend) { Set(Dirty::WeatherBlend, blend); }
    static void SetWetness(float wetness) { Set(Dirty::Wetness, wetness); }
    static void SetSnow(float cover) { Set(Dirty::Snow, cover); }
    static void SetStarIntensity(float intensity) { Set(Dirty::StarIntensity, intensity); }
    static void SetStarsCube(const std::shared_ptr<engine::Texture>& stars) { Set(Dirty::StarsCube, stars); }
    static void SetExposure(float exposure) { Set(Dirty::Exposure, exposure); }

    // As they were set last, sent or not.
    static engine::Vector4 GetMoonDirection() { return Get<engine::Vector4>(Dirty::MoonDir); }
    static engine::Vector4 GetSunColor() { return Get<engine::Vector4>(Dirty::SunColor); }
    static engine::Vector4 GetCloudWind() { return Get<engine::Vector4>(Dirty::CloudWind); }
    static float GetExposure() { return Get<float>(Dirty::Exposure); }

    // Returns how many of the values above were sent.
    static int Publish();
    static void MarkAllDirty() { _dirty = static_cast<std::uint32_t>(Dirty::All); }
    static void ResetStatics() { MarkAllDirty(); }

private:
    template <class T>
    static void Set(Dirty which, const T& value) {
        T& cached = std::get<T>(GetValue(which));
        if (!(cached == value)) {
            cached = value;
            _dirty |= static_cast<std::uint32_t>(which);
        }
    }

    template <class T>
    static T Get(Dirty which) {
        return std::get<T>(GetValue(which));
    }

    static engine::ShaderValue& GetValue(Dirty which);

    static inline std::uint32_t _dirty = static_cast<std::uint32_t>(Dirty::All);
    static inline engine::SceneLighting _lighting;
};

} // namespace sky
