#pragma once
// WeatherFxIntegration: lets the ground follow the sky. In rain puddles fill within seconds, and they take longer to
// dry.
//
//   WeatherFxIntegration::EnsureInstalled();

#include "engine/maths/Curve.h"
#include "engine/maths/Maths.h"
#include "game/sky/SkyWeatherModule.h"
#include "game/weatherfx/wet/DayNightManager.h"
#include "game/weatherfx/wet/WeatherFxTiers.h"
#include "game/weatherfx/wet/WeatherManager.h"

#include <memory>

namespace weatherfx {

class WeatherFxIntegration : public sky::SkyWeatherModule {
    COMPONENT(WeatherFxIntegration, sky::SkyWeatherModule)

public:
    // From this hour on roads stay dry, whatever the sky does. For rides whose weather nobody has chosen.
    static inline float RainCutoffHour = engine::infinity;

    // The one of the present sky. Null without a sky.
    static engine::Ref<WeatherFxIntegration> EnsureInstalled();

    FIELDS(_rainCurve, _fullRainAt, _rainFillSeconds, _rainDrySeconds, _puddleAmount, _puddleFadeNear, _puddleFadeFar,
           _puddleFarAlpha, _puddleMirror)

protected:
    void OnModuleStart() override;
    void OnModuleStop() override;
    void OnModuleTick(float deltaTime) override;
    void OnSnap() override;

private:
    bool TryCreateManagers();
    void BindSun();
    bool AfterRainCutoff() const;
    float RainTarget() const; // 0..1
    void WetGround() const;

    engine::Curve _rainCurve = engine::Curve::Linear(0, 0, 1, 1);
    float _fullRainAt = 0.7f;
    float _rainFillSeconds = 10.0f;
    float _rainDrySeconds = 30.0f;
    float _puddleAmount = 0.8f;
    float _puddleFadeNear = 20.0f; // metres from the eye; from there on puddles blend with the road,
    float _puddleFadeFar = 90.0f;  // and from here on so much of them is left:
    float _puddleFarAlpha = 0.2f;
    float _puddleMirror = 0.8f; // most that one mirrors

    // Made at run time.
    engine::Ref<DayNightManager> _dayNight;
    engine::Ref<WeatherManager> _weather;
    engine::Ref<engine::SceneObject> _sunPivot;
    std::unique_ptr<WeatherFxTierDriver> _tiers;
};

} // namespace weatherfx
