#pragma once
// ContrailModule: now and then an aircraft crosses a clear sky and leaves a line. Places are kilometres around the
// observer, x right and y forward; the sky ends where 80 of them do.

#include "engine/maths/Vector.h"
#include "engine/render/Material.h"
#include "engine/scene/SceneObject.h"
#include "game/sky/SkyWeatherModule.h"
#include "game/sky/WeatherRandom.h"
#include "game/sky/WeatherType.h"

#include <array>
#include <memory>

namespace sky {

class ContrailModule : public SkyWeatherModule {
    COMPONENT(ContrailModule, SkyWeatherModule)

public:
    static constexpr int MaxTrails = 4;
    static constexpr float SkyRadiusKm = 80.0f;

    std::uint32_t seed = 0;            // 0 is another one each time
    float meanIntervalSeconds = 75.0f; // in the clearest weather
    float speedKmPerSecond = 0.3f;
    engine::Vector2 trailLengthKm{15, 70};
    engine::Vector2 spread{0.002f, 0.007f}; // how much wider it gets with each kilometre
    float prewarmChance = 0.6f;             // that some are there from the start
    int maxAircraft = 1;
    engine::Vector2 closestApproachKm{23, 50};

    FIELDS(seed, meanIntervalSeconds, speedKmPerSecond, trailLengthKm, spread, prewarmChance, maxAircraft,
           closestApproachKm)

    int GetActiveCount() const;
    bool SpawnNow(bool alreadyFlying); // false when the sky is full

private:
    struct Trail {
        bool active = false;
        engine::Vector2 head;
        engine::Vector2 heading;
        float travelled = 0.0f;
        float maxLength = 0.0f;
        float spread = 0.0f;
        float opacity = 0.0f; // fades in
        float fadeOut = 1.0f;
    };

    void OnModuleStart() override;
    void OnModuleStop() override;
    void OnModuleTick(float deltaTime) override;
    void OnSnap() override { Restart(); }
    void HandleWeatherChanged(engine::Ref<WeatherType> previous, engine::Ref<WeatherType> current);

    void Restart();
    void Prewarm();
    void ScheduleNext();
    void Fly(Trail& trail, float deltaTime);
    void Publish();
    float GetAmount() const; // of the weather
    engine::SceneObject& GetView();

    std::array<Trail, MaxTrails> _trails;
    WeatherRandom _random;
    float _nextSpawn = 0.0f;
    engine::Ref<engine::SceneObject> _view; // draws them
    std::shared_ptr<engine::Material> _material;
};

} // namespace sky
