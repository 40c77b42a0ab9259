#include "game/sky/SkyRenderer.h"

#include "engine/maths/Flat.h"
#include "engine/render/ShaderValues.h"
#include "game/sky/SkyGradient.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/WeatherRandom.h"
#include "game/sky/land/HorizonLandGenerator.h"

#include <algorithm>
#include <cmath>

namespace sky {

using engine::Color;
using engine::SceneLighting;
using engine::SmoothStep;
using engine::Vector3;

SkyRenderer::SkyRenderer() = default;
SkyRenderer::~SkyRenderer() = default;

void SkyRenderer::Shutdown() {
    _system = nullptr;
    _landBake.reset();
}

void SkyRenderer::OnQualityTierApplied(const QualityTier& tier, int /*tierIndex*/) {
    _hasClouds = tier.HasClouds();
    _hasLayers = _hasClouds && tier.cloudLayers;
    _isVolumetric = tier.UsesVolumetricClouds();
    _cloudResolutionDivisor = tier.cloudResolutionDivisor;
    _isCloudTemporal = tier.cloudTemporal;
    engine::ShaderGlobals::SetKeyword("JOURNEY", tier.cloudMode == CloudMode::Journey);
    engine::ShaderGlobals::Get().SetFloat("_CloudMode", static_cast<float>(tier.cloudMode));
}

bool SkyRenderer::CloudsReadyForExternalPass() const { return profile && _isVolumetric && _cloudResolutionDivisor > 1; }

void SkyRenderer::RegenerateLand(int seed, bool hasPalms) {
    _landBake = HorizonLandGenerator::Schedule(seed, hasPalms);
}

void SkyRenderer::PollLand() {
    if (_landBake && _landBake->IsCompleted()) {
        engine::ShaderGlobals::Get().SetTexture("_LandTex", _landBake->CreateTexture());
        _landBake.reset();
    }
}

void SkyRenderer::Tick(float deltaTime) {
    if (!_system) {
        return;
    }
    PollLand();
    TimeOfDay& time = _system->time;
    _sunKey = profile ? profile->KeyFor(time.GetSunDirection(), time.GetSolarTime()) : time.GetSolarTime();
    DriftClouds(deltaTime);
    if (profile && _system->IsSlowUpdateDue()) {
        PublishSlow();
    }
}

void SkyRenderer::BeginDrift(std::uint32_t seed) {
    WeatherRandom random(seed);
    _cloudOffset.x = random.NextFloat();
    _cloudOffset.y = random.NextFloat();
}

// All that drifts does so in whole multiples of this way, so that nothing jumps when it begins anew.
void SkyRenderer::DriftClouds(float deltaTime) {
    constexpr float metresRoundTheSky = 4000.0f;
    const WeatherState& weather = _system->weather.GetState();
    const engine::Vector2 way = weather.GetWindDirectionXZ() * (weather.windSpeed * deltaTime / metresRoundTheSky);
    _cloudOffset = {engine::Repeat(_cloudOffset.x + way.x, 1.0f), engine::Repeat(_cloudOffset.y + way.y, 1.0f)};
    _cloudTime += deltaTime;
    ShaderGlobals::SetCloudWind(_cloudOffset, weather.windSpeed, _cloudTime);
}

void SkyRenderer::PublishSlow() {
    TimeOfDay& time = _system->time;
    const WeatherState& weather = _system->weather.GetState();
    SceneLighting& lighting = ShaderGlobals::GetLighting();
    ShowColors(lighting);
    ShowStars(lighting);
    ShowClouds(lighting);
    ShowDiscs();
    ShowShapes();
    ShaderGlobals::SetSunDirection(time.GetSunDirection());
    ShaderGlobals::SetMoonDirection(time.GetMoonDirection());
    ShaderGlobals::SetSolarTime(_sunKey);
    ShaderGlobals::SetSunColor(profile->EvaluateSunColor(_sunKey, time.hour),
                               profile->EvaluateSunLightIntensity(_sunKey) * weather.sunIntensityMultiplier);
    ShaderGlobals::SetCloudParams(weather.cloudCoverage, weather.cloudDensity, weather.cloudType,
                                  weather.cloudAltitude);
}

// Rain clouds shine less.
static float GetCloudsInRain(const SkyProfile& profile, float rain) {
    const float share = engine::Clamp01(rain / std::max(profile.cloudRainFullAt, 0.01f));
    return engine::Lerp(1.0f, profile.cloudRainBrightness, share);
}

void SkyRenderer::ShowColors(SceneLighting& lighting) const {
    const WeatherState& weather = _system->weather.GetState();
    const SkyGradient gradient = SkyGradient::For(*profile, _sunKey);
    lighting.skyZenith = gradient.zenith;
    lighting.skyMiddle = gradient.middle;
    lighting.skyHorizon = gradient.horizon;
    lighting.skySunward = gradient.sunward;
    lighting.cloudLight = profile->EvaluateCloudSunColor(_sunKey);
    lighting.cloudLightIntensity =
        profile->EvaluateCloudLightIntensity(_sunKey) * GetCloudsInRain(*profile, weather.rain);
    const Vector3 sun = _system->time.GetSunDirection();
    if (sun.x < 0.0f) { // the dust of the day makes the evening redder than the morning
        const float red = engine::Clamp01(1.0f - std::fabs(std::asin(sun.y) / 1.15f - 0.03f) / 0.22f);
        lighting.skySunward = Lerp(lighting.skySunward, Color::FromHex(0xFF7C2C), 0.62f * red);
        lighting.skyMiddle = Lerp(lighting.skyMiddle, Color::FromHex(0xD07C8C), 0.55f * red);
        lighting.skyZenith = Lerp(lighting.skyZenith, Color::FromHex(0x34488C), 0.45f * red);
        lighting.cloudLight = Lerp(lighting.cloudLight, Color::FromHex(0xFF7048), 0.6f * red);
    }
    const Color tint = profile->skyTint * weather.skyTint;
    const float exponent = profile->skyExponent * weather.skyExponent;
    for (Color* color : {&lighting.skyZenith, &lighting.skyMiddle, &lighting.skyHorizon, &lighting.skySunward}) {
        const Color tinted = *color * tint;
        *color = {std::pow(tinted.r, exponent), std::pow(tinted.g, exponent), std::pow(tinted.b, exponent), color->a};
    }
}

// The moon stands half as high as it does, where a driver sees it.
void SkyRenderer::ShowStars(SceneLighting& lighting) {
    TimeOfDay& time = _system->time;
    const Vector3 sun = time.GetSunDirection(), moon = time.GetMoonDirection();
    const float height = 0.5f * std::asin(engine::Clamp(moon.y, -1.0f, 1.0f));
    const Vector3 level = Flat(moon).Normalized() * std::cos(height);
    const float stars = profile->EvaluateStarIntensity(_sunKey);
    lighting.moonPlace = {level.x, std::sin(height), level.z, stars};
    const float phase = time.GetMoonPhase() * 2.0f * engine::pi;
    const float lit = 0.5f - 0.5f * std::cos(phase); // its right side first
    lighting.moonShape = {0.94f * std::sin(phase), -0.34f * std::sin(phase), -std::cos(phase), 0.25f + 0.75f * lit};
    ShaderGlobals::SetStarIntensity(stars * (1.0f - _system->weather.GetState().cloudCoverage));

    const engine::Quaternion toStars = time.GetStarRotation().Inverse();
    engine::ShaderGlobals::Get().SetMatrix("_StarRotation", engine::Matrix4x4::Trs({}, toStars, Vector3::One()));

    // Clouds shine in the light of the sun for as long as it is near the horizon, then in that of the moon.
    const bool isMoonUp = moon.y > 0.0f;
    const float share = isMoonUp ? SmoothStep(0, 1, (-sun.y - 0.2f) / 0.1f) : 0.0f;
    const Vector3 shown{lighting.moonPlace.x, lighting.moonPlace.y, lighting.moonPlace.z};
    lighting.sunPlace = (sun + (shown - sun) * share).Normalized();
    const float moonKey = profile->KeyFor(moon, time.GetSolarTime());
    lighting.cloudLight = Lerp(lighting.cloudLight, profile->EvaluateCloudMoonColor(moonKey), share);
}

// Only the hue of a disc's colour counts.
static engine::Vector4 GetHue(Color color) {
    const Color light = color.ToLinear();
    const float brightest = std::max({light.r, light.g, light.b, 1e-4f});
    return {light.r / brightest, light.g / brightest, light.b / brightest, 0.0f};
}

// What clouds get from the sky around them, as a share of what all else gets.
static engine::Vector4 GetCloudAmbient(const SkyProfile& profile, float sunKey) {
    const Color clouds = profile.EvaluateCloudAmbientColor(sunKey).ToLinear();
    const Color others = profile.EvaluateLutRow(SkyLutRow::AmbientSky, sunKey).ToLinear();
    const auto share = [](float a, float b) { return b > 1e-5f ? a / b : 1.0f; };
    return {share(clouds.r, others.r), share(clouds.g, others.g), share(clouds.b, others.b), 0.0f};
}

static engine::Vector4 GetSunGlow(const SkyProfile& profile, float sunKey) {
    constexpr float haze = 0.74f, mie = 0.42f; // what a strength of 1 adds
    const float narrowness = std::min(profile.mieG, 0.93f);
    const float focus = 1.55f * narrowness - 0.55f * narrowness * narrowness * narrowness;
    return {haze * std::max(profile.horizonHaze, 0.0f), mie * profile.EvaluateMie(sunKey), focus, 1.0f - focus};
}

// How much of the sun's disc clouds let through.
static float GetSunThroughClouds(const SkyProfile& profile, const WeatherState& weather) {
    const float cover = std::max(weather.flatCloudOvercast, SmoothStep(0, 1, (weather.cloudCoverage - 0.8f) / 0.2f));
    const float shown = 1.0f - engine::Clamp01(profile.sunOvercastHide) * cover;
    return shown * shown;
}

void SkyRenderer::ShowDiscs() const {
    const float sunRadius = 0.5f * profile->EvaluateSunDiscSize(_sunKey) * engine::degreesToRadians;
    const float softness = std::max(profile->sunDiscSoftness, 0.01f) * engine::degreesToRadians;
    const float moonRadius = 0.5f * profile->EvaluateMoonDiscSize(_sunKey) * engine::degreesToRadians;
    engine::ShaderValues& globals = engine::ShaderGlobals::Get();
    globals.SetVector("_SunDisc", engine::Vector4{std::cos(sunRadius + softness), std::cos(sunRadius),
                                                  std::max(profile->sunDiscIntensity, 0.0f),
                                                  GetSunThroughClouds(*profile, _system->weather.GetState())});
    globals.SetVector("_SunDiscHue", GetHue(profile->EvaluateSunDiscColor(_sunKey)));
    globals.SetVector("_MoonDiscHue", GetHue(profile->EvaluateMoonDiscColor(_sunKey)));
    globals.SetVector("_NightLights",
                      engine::Vector4{std::max(moonRadius, 1e-3f), 0.19f * std::max(profile->starBrightness, 0.0f),
                                      profile->EvaluateGalaxyIntensity(_sunKey), 0.0f});
}

// What sky.glsl draws over the colours.
void SkyRenderer::ShowShapes() const {
    constexpr float landPerHeight = 0.07f;
    const Color land = profile->landColor.ToLinear();
    const float landHeight = profile->landSilhouette ? landPerHeight * profile->landHeight : 0.0f;
    engine::ShaderValues& globals = engine::ShaderGlobals::Get();
    globals.SetVector("_SunGlow", GetSunGlow(*profile, _sunKey));
    globals.SetVector("_CloudAmbient", GetCloudAmbient(*profile, _sunKey));
    globals.SetVector("_LandLook", engine::Vector4{land.r, land.g, land.b, std::max(landHeight, 1e-4f)});
}

CloudLayers SkyRenderer::GetEffectiveLayers() const {
    CloudLayers layers = CloudLayers::Scale(_system->weather.GetState().cloudLayers, LayerVariety);
    if (!_hasLayers) {
        return {};
    }
    for (const int first : {0, 3}) { // one high and one middle kind at a time
        int best = first;
        for (int i = first + 1; i < first + 3; ++i) {
            best = layers[i] > layers[best] ? i : best;
        }
        for (int i = first; i < first + 3; ++i) {
            layers[i] = i == best ? layers[i] : 0.0f;
        }
    }
    return layers;
}

void SkyRenderer::ShowClouds(SceneLighting& lighting) const {
    const CloudLayers layers = GetEffectiveLayers();
    const float shown = _hasClouds ? engine::Clamp01(LayerVariety.GetSum()) : 0.0f; // all fade out before they move
    lighting.flocks = shown * (0.3f + 0.8f * std::max(layers.cirrocumulus, layers.altocumulus));
    lighting.streaks = shown * (0.34f + 0.4f * layers.cirrus + 0.2f * layers.cirrostratus);
    lighting.cloudSeed = LayerSeed;
}

} // namespace sky
