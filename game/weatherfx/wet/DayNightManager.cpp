#include "game/weatherfx/wet/DayNightManager.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/render/ShaderValues.h"
#include "game/sky/ShaderGlobals.h"

using namespace engine;

namespace weatherfx {

COMPONENT_CODE(DayNightManager)

void DayNightManager::Apply() {
    if (!externalSun) {
        GetObject().SetRotation(Quaternion::Euler(timeOfDay * 360.0f - 90.0f, sunYaw, 0.0f));
    }
    const SceneObject& sun = externalSun && externalSunPivot ? *externalSunPivot : GetObject();
    const Vector3 towardsSun = -sun.GetForward();
    const float day = SmoothStep(0.0f, 1.0f, (0.06f + towardsSun.y) / 0.36f); // from 3 degrees below the horizon on
    const float ambient = LerpUnclamped(nightAmbient, dayAmbient, day);
    _nightAmount = 1.0f - day;
    const Color light =
        externalSun ? externalSun->color * Clamp01(externalSun->intensity) : ShineByItself(day, ambient);

    engine::ShaderValues& globals = engine::ShaderGlobals::Get();
    globals.SetFloat("_TimeOfDay", timeOfDay);
    globals.SetFloat("_NightAmount", _nightAmount);
    globals.SetFloat("_NightFactor", _nightAmount);
    globals.SetFloat("_AmbientIntensity", ambient);
    globals.SetFloat("_MoonIntensity", moonIntensity);
    globals.SetVector("_SunDirection", towardsSun);
    globals.SetVector("_WeatherSunDir", towardsSun);
    globals.SetColor("_WFX_SunColor", light);
    globals.SetColor("_WeatherSunCol", light);
}

Color DayNightManager::ShineByItself(float day, float ambient) {
    constexpr float noon = 4.7f / 1.25f; // what the land's light calls one of these
    _sun.direction = -GetObject().GetForward();
    const float dusk = Clamp01(1.0f - std::fabs(_sun.direction.y) / 0.28f);
    _sun.color = Lerp(Lerp(moonColor, daySunColor, day), duskSunColor, dusk);
    _sun.intensity = day * dayIntensity;
    SceneLighting& lighting = sky::ShaderGlobals::GetLighting();
    lighting.sunDirection = lighting.sunPlace = _sun.direction;
    lighting.sunColor = _sun.color;
    lighting.sunIntensity = noon * _sun.intensity;
    lighting.ambientIntensity = ambient;
    sky::ShaderGlobals::Publish();
    return _sun.color;
}

void DayNightManager::EachFrame() {
    if (autoSpeed != 0.0f) {
        timeOfDay = Repeat(timeOfDay + autoSpeed / 360.0f * Time::GetDelta(), 1.0f);
    }
    Apply();
}

} // namespace weatherfx
