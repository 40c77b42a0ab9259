#include "game/weatherfx/lab/KestroLightManager.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/render/PostEffects.h"
#include "engine/render/Renderer.h"
#include "engine/render/SceneLighting.h"
#include "game/sky/WeatherBridge.h"

#include <cmath>
#include <utility>

using namespace engine;
using foundation::PipelineFx;

namespace weatherfx {

DATA_ASSET_CODE(KestroLightProfile)
COMPONENT_CODE(KestroVehicleLights)
COMPONENT_CODE(KestroLightManager)

// --- What the hours look like ---

// Level at each key.
static Curve MakeCurve(std::initializer_list<std::pair<float, float>> keys) {
    Curve curve;
    for (const auto& [hour, value] : keys) {
        curve.keys.push_back({hour, value, 0, 0});
    }
    return curve;
}

KestroLightProfile::KestroLightProfile() {
    postExposure = MakeCurve({{0, -0.4f},
                              {6, -0.1f},
                              {8, 0.15f},
                              {12, 0.2f},
                              {14, 0.2f},
                              {16, 0.18f},
                              {18, 0.05f},
                              {20, -0.25f},
                              {24, -0.4f}});
    saturation = MakeCurve({{0, 5}, {6, -3}, {8, -2}, {12, -3}, {14, -2}, {16, 0}, {18, 5}, {20, 8}, {24, 5}});
    contrast = MakeCurve({{0, 5}, {6, 10}, {8, 12}, {12, 12}, {16, 14}, {18, 18}, {20, 10}, {24, 5}});
    bloomIntensity = MakeCurve(
        {{0, 0.3f}, {6, 0.5f}, {8, 0.4f}, {12, 0.35f}, {14, 0.35f}, {17, 0.55f}, {19, 0.5f}, {21, 0.4f}, {24, 0.3f}});
    bloomThreshold = MakeCurve({{0, 0.7f}, {6, 0.9f}, {12, 1.1f}, {18, 0.8f}, {24, 0.7f}});
    vignetteIntensity = MakeCurve({{0, 0.32f}, {6, 0.25f}, {12, 0.18f}, {18, 0.22f}, {21, 0.3f}, {24, 0.32f}});
    shadowDistance = MakeCurve({{0, 30}, {6, 35}, {8, 50}, {12, 70}, {16, 60}, {18, 40}, {21, 30}, {24, 30}});
    colorFilter.keys = {
        {0, {0.7f, 0.78f, 1.0f, 1}},       {0.21f, {0.85f, 0.85f, 1.05f, 1}}, {0.27f, {1.2f, 0.85f, 0.7f, 1}},
        {0.33f, {1.05f, 0.97f, 0.92f, 1}}, {0.5f, {1.05f, 1.0f, 0.92f, 1}},   {0.66f, {1.1f, 0.95f, 0.85f, 1}},
        {0.75f, {1.2f, 0.75f, 0.55f, 1}},  {0.83f, {0.9f, 0.7f, 0.85f, 1}},   {1, {0.7f, 0.78f, 1.0f, 1}}};
    liftColor.keys = {{0, {0.95f, 0.97f, 1.05f, 1}}, {0.5f, {0.98f, 0.99f, 1.04f, 1}}, {1, {0.95f, 0.97f, 1.05f, 1}}};
    gainColor.keys = {{0, Color::White()},
                      {0.33f, {1.05f, 1.02f, 0.95f, 1}},
                      {0.5f, {1.05f, 1.02f, 0.95f, 1}},
                      {0.75f, {1.15f, 1.0f, 0.85f, 1}},
                      {1, Color::White()}};
}

// --- A vehicle's lamps ---

void KestroVehicleLights::WhenStarted() {
    for (const Ref<Light>& lamp : headlights) {
        if (lamp) {
            lamp->color = headlightColor;
            lamp->intensity = headlightIntensity;
        }
    }
    SetOn(false);
}

void KestroVehicleLights::SetOn(bool on) {
    _on = on;
    for (const Ref<Light>& lamp : headlights) {
        if (lamp) {
            lamp->SetEnabled(on);
        }
    }
    const auto glow = [&](const std::vector<Ref<MeshRenderer>>& renderers, Color color) {
        for (const Ref<MeshRenderer>& renderer : renderers) {
            if (renderer) {
                renderer->GetOverrides().SetColor(emissionProperty, on ? color : Color::Black());
            }
        }
    };
    glow(headlightGlowRenderers, headlightEmission);
    glow(tailLightRenderers, tailLightEmission);
}

// --- The scene ---

void KestroLightManager::SetProfile(std::shared_ptr<foundation::PostFxProfile> postFxProfile) {
    _postFxProfile = std::move(postFxProfile);
    _bloomBefore = -1.0f;
    Grade();
}

void KestroLightManager::WhenEnabled() {
    Instance = this;
    Grade();
}

void KestroLightManager::WhenDisabled() {
    if (_camera) {
        _camera->OnHook(RenderHook::AfterPostEffects).Remove(this, &KestroLightManager::Draw);
    }
    _camera = nullptr;
    PostEffects::Get().bloomThreshold = PostEffects::plainThreshold;
    Instance = Instance == this ? nullptr : Instance;
}

void KestroLightManager::EachFrame() {
    if (!_camera && (_camera = Camera::GetMain())) {
        _grading = Material::Create("grading", "Grading");
        _camera->OnHook(RenderHook::AfterPostEffects).Add(this, &KestroLightManager::Draw);
    }
    _timer += Time::GetUnscaledDelta();
    if (_timer < updateInterval) {
        return;
    }
    _timer = 0.0f;
    Grade();
    DriveWetness();
    SwitchLamps();
    if (extraEffectObject) {
        extraEffectObject->SetActive(foundation::SettingsSaveData::Instance()->graphicsSaveData.Preset >=
                                     minTierForExtraEffect);
    }
}

void KestroLightManager::Grade() {
    if (float hour = 0.0f; useEnvironmentTime && sky::WeatherBridge::TryGetTimeOfDayHours(hour)) {
        _currentHour = hour;
    } else {
        _currentHour = manualHour;
    }
    DriveBloom();
    if (profile && driveShadowDistance) {
        SceneLighting::Get().shadowDistance = profile->shadowDistance.Evaluate(_currentHour);
    }
}

void KestroLightManager::DriveBloom() {
    if (!profile || !_postFxProfile) {
        return;
    }
    const auto bloom = _postFxProfile->effects.find(PipelineFx::Bloom);
    if (bloom != _postFxProfile->effects.end()) {
        float& strength = bloom->second.strength;
        if (driveBloom) {
            _bloomBefore = _bloomBefore < 0.0f ? strength : _bloomBefore;
            strength = profile->bloomIntensity.Evaluate(_currentHour);
        } else if (_bloomBefore >= 0.0f) {
            strength = std::exchange(_bloomBefore, -1.0f);
        }
    }
    if (const auto rim = _postFxProfile->effects.find(PipelineFx::Vignette); rim != _postFxProfile->effects.end()) {
        rim->second.strength = profile->vignetteIntensity.Evaluate(_currentHour);
    }
    foundation::PostFxVolume::Refresh();
    PostEffects::Get().bloomThreshold =
        driveBloom ? profile->bloomThreshold.Evaluate(_currentHour) : PostEffects::plainThreshold;
}

void KestroLightManager::DriveWetness() {
    if (!profile || !driveWetness || profile->wetnessShaderProperty.empty()) {
        return;
    }
    float target = 0.0f;
    sky::WeatherBridge::TryGetWetness(target);
    _wetness = MoveTowards(_wetness, target * profile->wetnessOnRainStrength,
                           profile->wetnessTransitionSpeed * updateInterval);
    ShaderGlobals::Get().SetFloat(profile->wetnessShaderProperty, _wetness);
}

bool KestroLightManager::IsWithin(float hour, float on, float off) {
    if (std::fabs(on - off) < 1e-5f) {
        return false;
    }
    return on < off ? hour >= on && hour < off : hour >= on || hour < off;
}

void KestroLightManager::SwitchLamps() {
    if (!profile) {
        return;
    }
    const bool drives = IsWithin(_currentHour, profile->vehicleHeadlightsOnHour, profile->vehicleHeadlightsOffHour);
    if (std::exchange(_vehicleLightsOn, drives) != drives) {
        for (const Ref<KestroVehicleLights>& lamps : vehicleLights) {
            if (lamps) {
                lamps->SetOn(drives);
            }
        }
    }
    const bool isDark = IsWithin(_currentHour, profile->streetlightsOnHour, profile->streetlightsOffHour);
    if (std::exchange(_streetlightsOn, isDark) != isDark) {
        for (const Ref<Light>& lamp : streetlights) {
            if (lamp) {
                lamp->SetEnabled(isDark);
            }
        }
    }
}

// How far it is from grey, and a little brighter or darker.
static Vector4 GetTint(Color color, float strength, float brighter) {
    const float grey = 0.30f * color.r + 0.59f * color.g + 0.11f * color.b;
    const auto tint = [&](float part) { return strength * (part - grey) + brighter; };
    return {tint(color.r), tint(color.g), tint(color.b), 0};
}

void KestroLightManager::Draw(RenderContext& context) {
    if (!profile) {
        return;
    }
    _grading->values.SetTexture("_MainTex", context.CopyColor());
    _grading->values.SetVector("_Grading", Vector4{std::exp2(profile->postExposure.Evaluate(_currentHour)),
                                                   1.0f + 0.01f * profile->saturation.Evaluate(_currentHour),
                                                   1.0f + 0.01f * profile->contrast.Evaluate(_currentHour), 0});
    const float day = _currentHour / 24.0f;
    _grading->values.SetColor("_ColorFilter", profile->colorFilter.Evaluate(day));
    _grading->values.SetVector("_Lift", GetTint(profile->liftColor.Evaluate(day), 0.15f, -0.02f));
    _grading->values.SetVector("_Gain", GetTint(profile->gainColor.Evaluate(day), 0.8f, 0.02f));
    context.DrawFullScreen(*_grading);
    _grading->values.Remove("_MainTex");
}

} // namespace weatherfx
