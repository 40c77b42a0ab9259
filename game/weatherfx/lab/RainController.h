#pragma once
// RainController: a window that lets it rain and snow, and shapes puddles and their rings. It chooses a weather of its
// own, which the sky then shows as any other.

#include "game/sky/WeatherType.h"
#include "game/weatherfx/lab/NightUI.h"
#include "game/weatherfx/lab/TunedMaterials.h"

namespace weatherfx {

// What rings look like: those of wheels, and those of drops. Its controls stand in the window of the RainController,
// or in one of their own.
class MobileRippleControlGUI : public engine::Component {
    COMPONENT(MobileRippleControlGUI, Component)

public:
    float tyreSize = 0.24f;
    float tyreStrength = 0.21f;
    float rainSize = 0.4f;
    float rainStrength = 1.0f;
    bool showGui = true;
    bool hosted = false; // somebody else shows its controls
    FIELDS(tyreSize, tyreStrength, rainSize, rainStrength, showGui, hosted)

    void Apply();
    void DrawSection(NightUI& window);

private:
    void WhenStarted();
    void WhenDisabled();

    TunedMaterials _rippleMaterials;
    engine::Ref<NightUI> _window;
};

class RainController : public engine::Component {
    COMPONENT(RainController, Component)

public:
    float RainLevel = 0.8f; // 0..1
    float snowLevel = 0.0f; // 0..1; the stronger of both falls
    float particleMaxRate = 500.0f;
    float particleTierScale = 1.0f; // share of all drops that a machine draws
    bool rainRipples = true;
    bool showDebugSlider = true;
    int puddleStyle = 0; // a PuddleStyle
    FIELDS(RainLevel, snowLevel, particleMaxRate, particleTierScale, rainRipples, showDebugSlider, puddleStyle)

    void SetRain(float level);
    void SetSnow(float level);
    void SetRainRipples(bool on);
    void ApplyPuddleStyle() const;

private:
    void WhenStarted();
    void WhenDisabled();
    void EachFrame();
    void ShowWeather();

    sky::WeatherType* _weather = nullptr; // its own
    engine::Ref<NightUI> _window;
    float _shownRain = -1.0f, _shownSnow = -1.0f;
};

} // namespace weatherfx
