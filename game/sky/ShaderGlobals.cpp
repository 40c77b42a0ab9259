#include "game/sky/ShaderGlobals.h"

#include <bit>
#include <iterator>

namespace sky {

using engine::Color;
using engine::SceneLighting;
using engine::ShaderValue;
using engine::Texture;
using engine::Vector3;
using engine::Vector4;

namespace {

struct Global {
    const char* name;
    ShaderValue value;
    Vector4 SceneLighting::* forEachFrame = nullptr; // where it travels instead of under its name
};

// In the order of their flags.
Global* GetGlobals() {
    static const std::shared_ptr<Texture> none;
    static Global globals[] = {
        {"_SW_SunDir", Vector4{0, 1, 0, 0}},
        {"_SW_MoonDir", Vector4{0, -1, 0, 0}},
        {"_SW_SunColor", Vector4{1, 0.96f, 0.9f, 1}},
        {"_SW_MoonColor", Vector4{0.55f, 0.65f, 0.9f, 0.05f}},
        {"_SW_SolarTime", 0.5f},
        {"_SW_FogParams", Vector4{0.002f, 120, 0, 0}},
        {"_SW_FogColorBlend", Vector4{1, 1, 1, 0}},
        {"_SW_CloudParams", Vector4{0.15f, 0.3f, 0.2f, 1500}},
        {"_SW_CloudWind", Vector4{}, &SceneLighting::cloudWind},
        {"_SW_CloudTex", none},
        {"_SW_WeatherBlend", 1.0f},
        {"_SW_Wetness", 0.0f},
        {"_SW_Snow", 0.0f},
        {"_SW_StarIntensity", 0.0f},
        {"_SW_StarsCube", none},
        {"_SW_Exposure", 1.0f},
        {"_SW_HeightFog", Vector4{}},
        {"_SW_HeightFog2", Vector4{0, 0, 1, 0}},
        {"_SW_TreeWind", ShaderGlobals::DefaultTreeWind, &SceneLighting::treeWind},
        {"_SW_TreeWindEnabled", 0.0f},
        {"_SW_MorningFog", Vector4{}},
    };
    return globals;
}

constexpr int globalCount = 21;

struct Sender {
    const char* name;

    void operator()(float value) const { engine::ShaderGlobals::Get().SetFloat(name, value); }

    void operator()(const Vector4& value) const { engine::ShaderGlobals::Get().SetVector(name, value); }

    void operator()(const std::shared_ptr<Texture>& value) const {
        engine::ShaderGlobals::Get().SetTexture(name, value);
    }

    template <class T>
    void operator()(const T&) const {} // the sky has none of these
};

Vector4 WithW(Color color, float w) { return {color.r, color.g, color.b, w}; }

} // namespace

ShaderValue& ShaderGlobals::GetValue(Dirty which) {
    return GetGlobals()[std::countr_zero(static_cast<std::uint32_t>(which))].value;
}

void ShaderGlobals::SetSunDirection(Vector3 direction) {
    Set(Dirty::SunDir, Vector4{direction.x, direction.y, direction.z, 0});
}

void ShaderGlobals::SetMoonDirection(Vector3 direction) {
    Set(Dirty::MoonDir, Vector4{direction.x, direction.y, direction.z, 0});
}

void ShaderGlobals::SetSunColor(Color color, float intensity) { Set(Dirty::SunColor, WithW(color, intensity)); }

void ShaderGlobals::SetMoonColor(Color color, float intensity) { Set(Dirty::MoonColor, WithW(color, intensity)); }

void ShaderGlobals::SetFogParams(float density, float heightFalloff, float baseHeight, float startDistance) {
    Set(Dirty::FogParams, Vector4{density, heightFalloff, baseHeight, startDistance});
}

void ShaderGlobals::SetFogColorBlend(Color tint, float blend) { Set(Dirty::FogColorBlend, WithW(tint, blend)); }

void ShaderGlobals::SetMorningFog(Color color, float weight) { Set(Dirty::MorningFog, WithW(color, weight)); }

void ShaderGlobals::SetCloudParams(float coverage, float density, float type, float altitude) {
    Set(Dirty::CloudParams, Vector4{coverage, density, type, altitude});
}

void ShaderGlobals::SetCloudWind(engine::Vector2 offset, float speed, float time) {
    Set(Dirty::CloudWind, Vector4{offset.x, offset.y, speed, time});
}

int ShaderGlobals::Publish() {
    int count = 0;
    for (int i = 0; i < globalCount && _dirty != 0; ++i) {
        if ((_dirty >> i & 1) == 0) {
            continue;
        }
        const Global& global = GetGlobals()[i];
        if (global.forEachFrame) {
            _lighting.*global.forEachFrame = std::get<Vector4>(global.value);
        } else {
            std::visit(Sender{global.name}, global.value);
        }
        ++count;
    }
    _dirty = 0;
    SceneLighting& shown = SceneLighting::Get();
    const float shadowDistance = shown.shadowDistance; // how far one looks is the camera's business
    shown = _lighting;
    shown.shadowDistance = shadowDistance;
    return count;
}

} // namespace sky
