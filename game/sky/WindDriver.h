#pragma once
// WindDriver: the wind in the trees. It follows the weather until somebody sets it by hand.

#include "engine/maths/Vector.h"
#include "game/sky/SkyWeatherModule.h"

namespace sky {

class WindDriver : public ISkyWeatherModule {
public:
    static constexpr float strongest = 3.0f;

    bool useWeather = true;
    float strengthPerMetrePerSecond = 0.1f;
    engine::Vector3 manualDirection{0, 0, 1};
    float manualStrength = 0.2f;
    float gustAmount = 0.5f;     // share of the strength by which it comes and goes,
    float gustFrequency = 0.15f; // so many times a second

    void Initialize(SkyWeatherSystem& system) override { _system = &system; }
    void Tick(float deltaTime) override;
    void Shutdown() override;

    // Level, of length 1; and 0..3, without gusts.
    engine::Vector3 GetDirection() const { return _direction; }
    float GetStrength() const { return _strength; }

    void SetDirection(engine::Vector3 worldDirection);
    void SetStrength(float strength);
    void UseWeather();

private:
    float GetGust() const;
    void EnterManualMode(); // the wind stays as it was

    SkyWeatherSystem* _system = nullptr;
    engine::Vector3 _direction{0, 0, 1};
    float _strength = 0.0f;
    float _time = 0.0f; // seconds
};

} // namespace sky
