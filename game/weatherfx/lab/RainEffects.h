#pragma once
// RainEffects: tells each surface of the tiles around how heavily it rains. Only told: how wet ground looks is the
// business of its shaders, and what went into their materials, too, would wet it twice.

#include "engine/scene/SceneObject.h"
#include "game/sky/WeatherType.h"

namespace weatherfx {

GAME_ENUM(RainEffectID, int, Heavy, Light, NoRain)

// Beside each renderer that gets wet.
class RainEffectsApplicator : public engine::Component {
    COMPONENT(RainEffectsApplicator, Component)

public:
    void ApplyEffects(RainEffectID level) { _level = level; }
    RainEffectID GetLevel() const { return _level; }

private:
    RainEffectID _level = RainEffectID::NoRain;
};

class RainEffectsManager : public engine::Component {
    COMPONENT(RainEffectsManager, Component)

public:
    using Applicators = std::vector<engine::Ref<RainEffectsApplicator>>;

    void AddApplicators(const Applicators& applicators);
    void RemoveApplicator(const engine::Ref<RainEffectsApplicator>& applicator);
    void SetRainEffects(RainEffectID level);
    void UpdateEffects(); // forgets those that are gone
    RainEffectID GetLevel() const { return _level; }
    std::size_t GetCount() const { return _applicators.size(); }

private:
    Applicators _applicators;
    RainEffectID _level = RainEffectID::NoRain;
};

// On the root of a tile.
class RainEffectsReference : public engine::Component {
    COMPONENT(RainEffectsReference, Component)

public:
    std::vector<engine::Ref<engine::SceneObject>> _meshRenderersParents;
    FIELDS(_meshRenderersParents)

    void Initialize();
    const RainEffectsManager::Applicators& GetRainEffectsApplicators() const { return _rainEffectsApplicators; }

private:
    RainEffectsManager::Applicators _rainEffectsApplicators;
};

class RainEffectsIntegration : public engine::Component {
    COMPONENT(RainEffectsIntegration, Component)

public:
    struct Entry {
        RainEffectID rainEffectsID = RainEffectID::NoRain;
        engine::Ref<sky::WeatherType> environmentWeatherPreset;
        RECORD(Entry, rainEffectsID, environmentWeatherPreset)
    };

    engine::Ref<RainEffectsManager> _rainEffectsManager;
    std::vector<Entry> rainEffectsIDAndEnvironmentWeatherPresets; // a weather that isn't here brings no rain
    FIELDS(_rainEffectsManager, rainEffectsIDAndEnvironmentWeatherPresets)

    void OnTerrainLoad(engine::SceneObject& tile) const;
    void OnTerrainUnload(engine::SceneObject& tile) const;
    void CheckAndUpdateRainEffects(const engine::Ref<sky::WeatherType>& weather) const;

private:
    void WhenStarted();
};

} // namespace weatherfx
