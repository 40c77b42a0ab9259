#pragma once
// SkyWeatherSystem: the sky over a scene: one clock, one weather, and all that follows from them. Each outdoor scene
// has one, and takes it along when it ends:
//
//   AddSky(scene.AddObject("Sky"), {.hour = 16.2f, .weather = "Cloudy"});
//
// Eight drivers tick in the order in which they stand here, then the modules, and at last shaders get what has changed.
// Code that only wants to know or order something asks WeatherBridge.

#include "engine/maths/Matrix4x4.h"
#include "engine/render/Camera.h"
#include "game/sky/FogDriver.h"
#include "game/sky/LightingDriver.h"
#include "game/sky/PrecipitationDriver.h"
#include "game/sky/QualityController.h"
#include "game/sky/ShaderGlobals.h"
#include "game/sky/SkyRenderer.h"
#include "game/sky/SkyWeatherEvents.h"
#include "game/sky/TimeOfDay.h"
#include "game/sky/WeatherController.h"
#include "game/sky/WindDriver.h"

#include <array>
#include <string>
#include <vector>

namespace sky {

class SkyWeatherSystem : public engine::Component {
    COMPONENT(SkyWeatherSystem, Component)

public:
    static constexpr int executionOrder = -100;
    static constexpr bool isOnePerObject = true;

    static inline engine::Ref<SkyWeatherSystem> Active; // the one that was enabled last

    // With which the scene begins.
    float startHour = 9.0f;
    std::string startWeather = "Clear"; // a file in content/Sky/Weather

    engine::Ref<engine::Camera> targetCamera; // none is the main one
    bool useUnscaledTime = false;             // the sky moves on while the game is held

    FIELDS(startHour, startWeather, targetCamera, useUnscaledTime, _maxDeltaTime, _slowUpdateInterval)

    // Drivers, all made at run time.
    TimeOfDay time;
    WeatherController weather;
    WindDriver wind;
    SkyRenderer sky;
    LightingDriver lighting;
    FogDriver fog;
    PrecipitationDriver effects;
    QualityController quality;

    std::array<ISkyWeatherModule*, 8> GetDrivers() {
        return {&time, &weather, &wind, &sky, &lighting, &fog, &effects, &quality};
    }

    engine::Ref<engine::Camera> GetTargetCamera() const;
    void SetMaxDeltaTime(float seconds); // the longest time that a tick may cover; 0 is any
    int GetSlowUpdateInterval() const { return _slowUpdateInterval; }
    void SetSlowUpdateInterval(int frames); // 1..8
    // Whether what changes slowly, as colours by the hour, is worked out in this tick.
    bool IsSlowUpdateDue() const { return _isSlowUpdateDue; }
    bool IsInitialized() const { return _isInitialized; }
    float GetLastDeltaTime() const { return _lastDeltaTime; }
    int GetLastPublishedPropertyCount() const { return _lastPublishedPropertyCount; }

    void Tick(float deltaTime);
    void InvalidateAll(); // all is worked out anew with the next tick
    void Refresh();       // and that is now
    void SnapToCurrentWeather();

    void RegisterModule(SkyWeatherModule& module);
    void UnregisterModule(SkyWeatherModule& module);
    const std::vector<engine::Ref<SkyWeatherModule>>& GetModules() const { return _modules; }
    int NextModulePhase() { return _nextModulePhase++; }

    // The first one of its kind, or none.
    template <class T>
    engine::Ref<T> GetModule() const {
        for (const engine::Ref<SkyWeatherModule>& module : _modules) {
            if (const engine::Ref<T> found = module.As<T>()) {
                return found;
            }
        }
        return nullptr;
    }

    // Whether the camera is in the bus, and the box within it that stays dry.
    static inline bool InteriorView = false;
    static void SetInteriorBox(const engine::Matrix4x4& worldToBox, engine::Vector3 halfExtents);
    static void ClearInteriorBox();

private:
    void WhenEnabled();
    void WhenDisabled();
    void WhenPaused(bool isPaused);
    void EachFrame();

    void Initialize();
    void Shutdown();
    bool FindSlowUpdateDue() const;
    void TickModules(float deltaTime);
    void HandleWeatherChanged(engine::Ref<WeatherType>, engine::Ref<WeatherType>) { InvalidateAll(); }
    void HandleTransitionCompleted(engine::Ref<WeatherType>) { InvalidateAll(); }
    void HandleTierChanged(engine::Ref<QualityTier> tier, int tierIndex);
    void HandleLowMemory();
    void TakeInterval(const engine::Ref<QualityTier>& tier);

    float _maxDeltaTime = 0.25f;
    int _slowUpdateInterval = 1;
    bool _isInitialized = false;
    bool _isSlowUpdateDue = true;
    bool _isSlowUpdateForced = true;
    float _lastDeltaTime = 0.0f;
    int _lastPublishedPropertyCount = 0;
    float _lastTickHour = -1.0f;
    int _lastTickDay = -1;
    std::vector<engine::Ref<SkyWeatherModule>> _modules; // by their order
    int _nextModulePhase = 0;
};

struct SkyStart {
    float hour = 9.0f;
    std::string weather = "Clear";
};

SkyWeatherSystem& AddSky(engine::SceneObject& object, const SkyStart& start = {});

} // namespace sky
