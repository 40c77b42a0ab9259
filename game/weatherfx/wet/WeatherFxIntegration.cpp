#include "game/weatherfx/wet/WeatherFxIntegration.h"

#include "engine/render/ShaderValues.h"
#include "engine/scene/SceneObject.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/weatherfx/spray/WheelSplashDriver.h"

using engine::Ref;
using engine::SceneObject;

namespace weatherfx {

COMPONENT_CODE(WeatherFxIntegration)

Ref<WeatherFxIntegration> WeatherFxIntegration::EnsureInstalled() {
    const Ref<sky::SkyWeatherSystem> sky = sky::SkyWeatherSystem::Active;
    if (!sky) {
        return nullptr;
    }
    const auto found = sky->GetObject().GetComponentInChildren<WeatherFxIntegration>(true);
    return found ? found : Ref(&sky->GetObject().AddChild("WeatherFX").AddComponent<WeatherFxIntegration>());
}

void WeatherFxIntegration::OnModuleStart() {
    WheelSplashDriver::Enable();
    if (_weather) {
        _weather->GetObject().SetActive(true);
    }
    _tiers = _tiers ? std::move(_tiers) : std::make_unique<WeatherFxTierDriver>();
}

void WeatherFxIntegration::OnModuleStop() {
    WheelSplashDriver::Disable();
    engine::ShaderGlobals::SetKeyword("DAMP", false);
    _tiers = nullptr;
    if (_weather && GetObject().IsActive()) {
        _weather->GetObject().SetActive(false);
    }
}

void WeatherFxIntegration::OnModuleTick(float deltaTime) {
    _tiers->Tick(deltaTime);
    WheelSplashDriver::Tick();
    if (!TryCreateManagers()) {
        return;
    }
    BindSun();
    const float target = AfterRainCutoff() ? 0.0f : RainTarget();
    const float seconds = target > _weather->rainAmount ? _rainFillSeconds : _rainDrySeconds;
    _weather->rainAmount =
        seconds > 0.0f ? engine::MoveTowards(_weather->rainAmount, target, deltaTime / seconds) : target;
    _weather->puddleAmount = _puddleAmount;
    _weather->snowAmount = GetSystem()->effects.isEnabled ? GetSystem()->weather.GetState().snowCover : 0.0f;
    _weather->rippleStrength = engine::Clamp01(GetSystem()->weather.GetState().rain / _fullRainAt);
    engine::ShaderValues& globals = engine::ShaderGlobals::Get();
    globals.SetFloat("_WFX_PuddleFadeNear", _puddleFadeNear);
    globals.SetFloat("_WFX_PuddleFadeFar", _puddleFadeFar);
    globals.SetFloat("_WFX_PuddleFarAlpha", _puddleFarAlpha);
    globals.SetFloat("_WFX_ReflMaxWeight", _puddleMirror);
    WetGround();
}

void WeatherFxIntegration::OnSnap() {
    if (!TryCreateManagers()) {
        return;
    }
    BindSun();
    _weather->puddleAmount = _puddleAmount;
    _weather->snowAmount = GetSystem()->effects.isEnabled ? GetSystem()->weather.GetState().snowCover : 0.0f;
    const Ref<sky::WeatherType>& weather = GetSystem()->weather.GetCurrent();
    const bool isAfterRain = weather && weather->rain <= 0.0f && weather->wetnessTarget > 0.0f;
    _weather->SetRainImmediate(AfterRainCutoff() ? 0.0f : isAfterRain ? weather->wetnessTarget : RainTarget());
    WetGround();
}

// Shaders for wet ground are taken only while some is wet.
void WeatherFxIntegration::WetGround() const {
    const bool isDrawn = engine::ShaderGlobals::Get().GetFloat("_WFX_TerrainWeather") > 0.0f;
    sky::ShaderGlobals::GetLighting().wetness = isDrawn ? _weather->GetWetness() : 0.0f;
    const float film = isDrawn ? 0.0f : _weather->GetWetness(); // the lowest quality has a dark, shining road
    engine::ShaderGlobals::Get().SetFloat("_WFX_Film", film);
    engine::ShaderGlobals::SetKeyword("DAMP", film > 0.0f);
}

bool WeatherFxIntegration::AfterRainCutoff() const { return GetSystem()->time.hour >= RainCutoffHour; }

// Dry weather dries the road from its beginning, while the last drops still fall.
float WeatherFxIntegration::RainTarget() const {
    const sky::WeatherController& weather = GetSystem()->weather;
    if (!GetSystem()->effects.isEnabled || (weather.GetCurrent() && weather.GetCurrent()->rain <= 0.0f)) {
        return 0.0f;
    }
    return _rainCurve.Evaluate(engine::Clamp01(weather.GetState().rain / _fullRainAt));
}

bool WeatherFxIntegration::TryCreateManagers() {
    if (_weather) {
        return true;
    }
    SceneObject& managers = GetObject().AddChild("WeatherFX Managers");
    managers.SetActive(false); // until all is set
    _dayNight = &managers.AddComponent<DayNightManager>();
    _dayNight->autoSpeed = 0.0f;
    BindSun();
    _weather = &managers.AddComponent<WeatherManager>();
    _weather->puddleAmount = _puddleAmount;
    managers.SetActive(true);
    return true;
}

void WeatherFxIntegration::BindSun() {
    _sunPivot = _sunPivot ? _sunPivot : Ref(&GetObject().AddChild("WeatherFX Sun Pivot"));
    if (_dayNight->externalSun && !GetSystem()->IsSlowUpdateDue()) {
        return; // each change costs all shaders something
    }
    const engine::Vector3 towardsSun = GetSystem()->time.GetSunDirection();
    if (towardsSun.SquareLength() > 0.0f) {
        _sunPivot->SetRotation(engine::Quaternion::LookRotation(-towardsSun));
    }
    _dayNight->externalSun = &GetSystem()->lighting.GetSunLight();
    _dayNight->externalSunPivot = _sunPivot;
    _dayNight->timeOfDay = GetSystem()->time.GetTime01();
}

} // namespace weatherfx
