#pragma once
// DayNightManager: hour, night and sun as the shaders of wet things and lamps read them. It follows the sky's sun; in a
// scene without a sky it has one of its own, which lights the land.

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "game/sky/LightingDriver.h"

namespace weatherfx {

class DayNightManager : public engine::Component {
    COMPONENT(DayNightManager, Component)

public:
    static constexpr int executionOrder = -100;

    float timeOfDay = 0.6667f; // 0..1, 0.5 is noon
    float autoSpeed = 0.0f;    // degrees that its own sun goes on in a second
    float sunYaw = 170.0f;
    engine::Ref<engine::SceneObject> externalSunPivot; // looks where the sky's sunlight goes
    float dayIntensity = 1.25f;
    engine::Color daySunColor{1.0f, 0.96f, 0.9f, 1.0f};
    engine::Color duskSunColor{1.0f, 0.55f, 0.26f, 1.0f};
    engine::Color moonColor{0.55f, 0.62f, 0.8f, 1.0f};
    float moonIntensity = 0.35f;
    float dayAmbient = 1.0f;
    float nightAmbient = 0.25f;

    FIELDS(timeOfDay, autoSpeed, sunYaw, externalSunPivot, dayIntensity, daySunColor, duskSunColor, moonColor,
           moonIntensity, dayAmbient, nightAmbient)

    // The sky's, made at run time; null for its own.
    const sky::SunLight* externalSun = nullptr;

    float GetNightAmount() const { return _nightAmount; } // 0..1
    void Apply();

private:
    void WhenEnabled() { Apply(); }
    void EachFrame();
    engine::Color ShineByItself(float day, float ambient);

    float _nightAmount = 0.0f;
    sky::SunLight _sun;
};

} // namespace weatherfx
