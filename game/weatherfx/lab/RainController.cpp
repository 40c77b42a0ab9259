/*
 * Turns two levels, rain and snow, into one weather asset that the sky is told to show at once.
 * Sliders write the fields directly; each frame compares them with the values last shown and
 * rebuilds the weather only on a difference. The looks of rings and puddles take another way: they
 * go straight to materials, a shader value and the WeatherManager, at the moment a control
 * changes. The rings' controls join the rain window if their component exists when that window is
 * built.
 */
#include "game/weatherfx/lab/RainController.h"

#include "engine/core/Format.h"
#include "engine/maths/Maths.h"
#include "engine/render/ShaderValues.h"
#include "engine/scene/Scene.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/weatherfx/wet/WeatherManager.h"

#include <algorithm>

using namespace engine;

namespace weatherfx {

COMPONENT_CODE(RainController)
COMPONENT_CODE(MobileRippleControlGUI)

// --- Rings ---

void MobileRippleControlGUI::WhenStarted() {
    Apply();
    // Whoever hosts the controls has to set hosted before this runs, or a second window opens.
    if (showGui && !hosted) {
        _window = &NightUI::RunWindow("Ripples", {12, 700}, 300);
        DrawSection(*_window);
    }
}

void MobileRippleControlGUI::WhenDisabled() {
    NightUI::Close(_window);
    _rippleMaterials.Release();
}

void MobileRippleControlGUI::Apply() {
    constexpr float leastSize = 0.05f, usual = 0.85f;
    _rippleMaterials.Find({"_RippleColWidth"});
    _rippleMaterials.Set("_RippleColWidth", tyreSize);
    _rippleMaterials.Set("_RippleColStrength", tyreStrength);
    // Scale is the inverse of size: 0.4 gives 0.85 / 0.4 = 2.125, and 0.85 gives 1. The floor of
    // 0.05 keeps a size of zero from dividing by zero and holds the scale to 17 at most.
    _rippleMaterials.Set("_RippleScale", usual / std::max(rainSize, leastSize));
    _rippleMaterials.Set("_RippleStrength", rainStrength);
}

void MobileRippleControlGUI::DrawSection(NightUI& window) {
    const auto apply = [this] { Apply(); };
    window.Section("Ripples");
    window.Slider("Tyre Size", tyreSize, 0.1f, 1.5f, apply);
    window.Slider("Tyre Strength", tyreStrength, 0, 2, apply);
    window.Slider("Rain Size", rainSize, 0.15f, 1.2f, apply);
    window.Slider("Rain Strength", rainStrength, 0, 2, apply);
}

// --- Rain ---

void RainController::SetRain(float level) { RainLevel = Clamp01(level); }
void RainController::SetSnow(float level) { snowLevel = Clamp01(level); }

// Setting the field alone doesn't reach the shaders, so the toggle calls this with the value it
// has just changed.
void RainController::SetRainRipples(bool on) {
    rainRipples = on;
    ShaderGlobals::Get().SetFloat("_RainRippleR", on ? 1.0f : 0.0f);
}

void RainController::ApplyPuddleStyle() const {
    if (const Ref<WeatherManager> weather = Scenes::FindFirst<WeatherManager>()) {
        weather->roadPuddleStyle = weather->terrainPuddleStyle = static_cast<PuddleStyle>(puddleStyle);
    }
}

void RainController::WhenStarted() {
    _weather = &CreateAsset<sky::WeatherType>("Rain Control");
    _weather->weatherName = "Rain Control";
    _weather->transitionSeconds = 0.0f;
    if (!showDebugSlider) {
        return;
    }
    // The place in this list becomes the number that ApplyPuddleStyle casts, so the order has to
    // be that of PuddleStyle: "Streaks" is 2.
    static const std::vector<std::string> styles = {"Patchy",       "Defined Pools", "Streaks",        "Wheel Ruts",
                                                    "Edge Gutters", "Uniform",       "Veins",          "Drizzle",
                                                    "Mottled",      "Voronoi",       "Center Channel", "Marbled",
                                                    "Speckle",      "Heavy Flood",   "Ruts+Patchy"};
    _window = &NightUI::RunWindow("Rain Control", {12, 12}, 300);
    _window->Section("Rain");
    _window->Slider("Rain", RainLevel, 0, 1);
    _window->Slider("Snow", snowLevel, 0, 1);
    _window->Toggle("Rain Ripples", rainRipples, [this] { SetRainRipples(rainRipples); });
    _window->Label([] { return Format("Wetness (lagged): {0:0.00}", ShaderGlobals::Get().GetFloat("_Wetness")); });
    if (const Ref<MobileRippleControlGUI> rings = Scenes::FindFirst<MobileRippleControlGUI>()) {
        rings->hosted = true;
        rings->DrawSection(*_window);
    }
    _window->Section("Puddle Style");
    _window->List(
        styles, [this] { return puddleStyle; },
        [this](int style) {
            puddleStyle = style;
            ApplyPuddleStyle();
        },
        2);
}

void RainController::WhenDisabled() {
    NightUI::Close(_window);
    if (_weather && !sky::SkyWeatherSystem::Active) {
        DestroyAsset(*_weather); // a sky that is still there goes on showing it
        _weather = nullptr;
    }
}

void RainController::EachFrame() {
    constexpr float dropsForRate = 3.0f;
    ShaderGlobals::Get().SetFloat("_WindshieldRainEnabled", 1.0f);
    const Ref<sky::SkyWeatherSystem> sky = sky::SkyWeatherSystem::Active;
    if (!sky) {
        return;
    }
    sky->effects.particleBudget = RoundToInt(dropsForRate * particleMaxRate * particleTierScale);
    if (RainLevel != _shownRain || snowLevel != _shownSnow) {
        // The clamped level goes into both the field and its shown copy. A field of 1.5 becomes 1
        // in both, so the next frame finds no difference. Both copies start at -1, which makes the
        // first frame with a sky show the weather.
        SetRain(_shownRain = Clamp01(RainLevel));
        SetSnow(_shownSnow = Clamp01(snowLevel));
        ShowWeather();
    }
}

// Clouds close before it rains, and take the light away.
void RainController::ShowWeather() {
    const float falls = std::max(RainLevel, snowLevel);
    // Doubled, so clouds are fully closed at half strength. Rain 0.3 with snow 0.1 gives falls 0.3
    // and closed 0.6: cloud coverage 0.74 and sunlight 0.472.
    const float closed = Clamp01(2.0f * falls);
    _weather->rain = _weather->wetnessTarget = RainLevel;
    _weather->snow = _weather->snowTarget = snowLevel;
    _weather->cloudCoverage = Lerp(0.35f, 1.0f, closed);
    _weather->flatCloudOvercast = closed;
    // Wind follows the fall itself and so goes on rising after the clouds have closed: 5.5 at
    // half, 9 at full.
    _weather->windSpeed = Lerp(2.0f, 9.0f, falls);
    _weather->sunIntensityMultiplier = Lerp(1.0f, 0.12f, closed);
    _weather->ambientIntensityMultiplier = Lerp(1.0f, 0.85f, closed);
    // Relies on EachFrame having found an active sky.
    sky::SkyWeatherSystem::Active->weather.SetWeatherInstant(_weather);
}

} // namespace weatherfx
