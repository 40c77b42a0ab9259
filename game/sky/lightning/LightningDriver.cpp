#include "game/sky/lightning/LightningDriver.h"

#include "engine/core/Workers.h"
#include "engine/render/ShaderValues.h"
#include "engine/render/Texture.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/lightning/BoltShape.h"

#include <algorithm>
#include <cmath>

namespace sky {

using engine::Vector3;

static constexpr float flickerLength = 0.65f; // seconds

static float GetFlicker(float time) {
    return time < 0.07f ? 1.0f : time < 0.13f ? 0.1f : time < 0.2f ? 0.8f : 0.4f * std::exp(-14.0f * (time - 0.2f));
}

void LightningDriver::Initialize(SkyWeatherSystem& system) {
    _system = &system;
    _random = WeatherRandom::FromTime();
    _flashTime = -1.0f;
    _listener = _system->weather.OnLightning.Add(_system, [this](float intensity) { Strike(intensity); });
    Show(0.0f);
}

void LightningDriver::Shutdown() {
    if (_system) {
        Show(0.0f);
        _system->weather.OnLightning.Remove(_listener);
        _system = nullptr;
    }
}

void LightningDriver::PrepareBolt() {
    if (_nextBolt.valid()) {
        return;
    }
    constexpr float classics = 0.34f; // of both kinds
    const bool isClassic =
        boltShapes == BoltShapes::Classic || (boltShapes == BoltShapes::Both && _random.NextFloat() < classics);
    const BoltShape shape = isClassic ? BoltShape::MakeClassic(_random) : BoltShape::MakeProcedural(_random);
    _nextBolt =
        engine::BeginInBackground([shape] { return Bolt{0.5f * (shape.from.y + shape.to.y), PaintBolt(shape)}; });
}

void LightningDriver::ShowBolt() {
    PrepareBolt();
    const Bolt bolt = _nextBolt.get();
    _direction.y = bolt.height;
    auto texture = engine::Texture::Create(boltWidth, boltHeight,
                                           {.format = engine::TextureFormat::R8, .isSrgb = false, .hasMips = false});
    texture->UploadRaw(bolt.pixels);
    engine::ShaderGlobals::Get().SetTexture("_BoltTex", texture);
}

// Ahead of the camera, at its height.
Vector3 LightningDriver::PickPlace() {
    const engine::Ref<engine::Camera> camera = _system->GetTargetCamera();
    const Vector3 eye = camera ? camera->GetObject().GetPosition() : Vector3::Zero();
    const Vector3 ahead = camera ? camera->GetObject().GetForward() : Vector3{0, 0, 1};
    const float heading =
        std::atan2(ahead.z, ahead.x) + _random.Range(-boltViewAngle, boltViewAngle) * engine::degreesToRadians;
    _direction = {std::cos(heading), 0.0f, std::sin(heading)};
    return eye + _direction * _random.Range(minStrikeDistance, std::max(minStrikeDistance, maxStrikeDistance));
}

void LightningDriver::Strike(float intensity) {
    if (!_system || !isEnabled) {
        return;
    }
    const float strength = engine::Clamp01(intensity);
    _flashTime = 0.0f;
    _flashPeak = std::max(strength, _flashValue);
    _lastStrikePosition = PickPlace();
    ++_strikeCount;
    ShowBolt();
    Show(_flashPeak);
    SkyWeatherEvents::Lightning.Raise(_lastStrikePosition, strength);
}

void LightningDriver::Tick(float deltaTime) {
    constexpr float closedSky = 0.9f;
    if (!_system) {
        return;
    }
    if (_system->weather.GetState().cloudCoverage > closedSky) {
        PrepareBolt(); // one may strike soon
    }
    if (_flashTime < 0.0f) {
        return;
    }
    _flashTime += std::max(deltaTime, 0.0f);
    const bool goesOn = isEnabled && _flashTime < flickerLength;
    Show(goesOn ? GetFlicker(_flashTime) * _flashPeak : 0.0f);
    _flashTime = goesOn ? _flashTime : -1.0f;
}

void LightningDriver::Show(float brightness) {
    _flashValue = brightness;
    engine::SceneLighting& lighting = ShaderGlobals::GetLighting();
    lighting.strike = {_direction.x, _direction.y, _direction.z, brightness};
    lighting.strikeLight = lightFlashIntensity * brightness;
    lighting.strikeExposure = 1.0f + exposureBoost * brightness;
}

} // namespace sky
