#pragma once
// LightningDriver: what one sees of lightning: a bolt before the driver's eyes, clouds that glow from inside, and a
// flicker over the land. Others hear of each strike through SkyWeatherEvents::Lightning.

#include "engine/core/Event.h"
#include "engine/maths/Vector.h"
#include "game/sky/WeatherRandom.h"

#include <cstddef>
#include <future>
#include <vector>

namespace sky {

class SkyWeatherSystem;

enum class BoltShapes {
    Classic,
    Procedural,
    Both
};

class LightningDriver {
public:
    bool isEnabled = true;
    float minStrikeDistance = 150.0f;  // metres
    float maxStrikeDistance = 1200.0f; // metres
    float lightFlashIntensity = 1.2f;  // at night it is as bright as the sun at noon
    float exposureBoost = 0.3f;
    float boltViewAngle = 20.0f; // degrees to each side of where one looks
    BoltShapes boltShapes = BoltShapes::Both;

    void Initialize(SkyWeatherSystem& system);
    void Tick(float deltaTime);
    void Shutdown();

    void Strike(float intensity); // 0..1
    // The light alone, until the next strike.
    void Show(float brightness);

    bool IsFlashing() const { return _flashTime >= 0.0f; }
    float GetFlashValue() const { return _flashValue; }
    engine::Vector3 GetLastStrikePosition() const { return _lastStrikePosition; }
    int GetStrikeCount() const { return _strikeCount; }

private:
    struct Bolt {
        float height = 0.0f; // of its middle
        std::vector<std::byte> pixels;
    };

    void PrepareBolt();
    void ShowBolt();
    engine::Vector3 PickPlace();

    SkyWeatherSystem* _system = nullptr;
    engine::Token _listener = 0;
    WeatherRandom _random;
    std::future<Bolt> _nextBolt; // painted in the background, so that no strike holds up a frame
    engine::Vector3 _direction;  // towards the last one
    engine::Vector3 _lastStrikePosition;
    float _flashTime = -1.0f; // seconds since it struck; below 0 there is no flash
    float _flashPeak = 0.0f;
    float _flashValue = 0.0f;
    int _strikeCount = 0;
};

} // namespace sky
