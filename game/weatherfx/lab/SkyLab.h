#pragma once
// SkyLab: the scene "skylab", in which everything stands that tunes the weather by hand: a street with a bus that
// drives up and down, panes in the rain, a place with fog of its own, and windows for hour, rain, puddles, lamps and
// qualities.

#include "engine/scene/SceneObject.h"
#include "game/weatherfx/lab/NightUI.h"

namespace sky {
class WeatherZone;
}
namespace weather {
class WeatherGenerator;
}

namespace weatherfx {

class RainEffectsIntegration;
class MobileFollowCamera;

class SkyLab : public engine::Component {
    COMPONENT(SkyLab, Component)

public:
    // All made at run time, by the scene.
    engine::Ref<engine::SceneObject> bus;
    engine::Ref<engine::SceneObject> tile;
    engine::Ref<MobileFollowCamera> camera;

    static void RegisterScene();

private:
    void WhenStarted();
    void EachFrame();
    void WhenDisabled();

    void AddWeather();
    void AddPanes();
    void AddLamps();
    void AddGroundLevels();
    void AddRoute();
    void OpenWindow();
    void DriveBus();
    void ShowWeatherOfTiles();

    engine::Ref<sky::WeatherZone> _fogZone;
    engine::Ref<weather::WeatherGenerator> _generator;
    engine::Ref<RainEffectsIntegration> _levels;
    engine::Ref<NightUI> _window;
    std::string _tiles; // their weathers
    float _way = 0.0f;  // metres that the bus has driven
    float _speed = 9.0f;
    bool _hasFogZone = false;
    bool _isGraded = false;
    bool _isFogged = false;
    bool _grabs = false;
};

} // namespace weatherfx
