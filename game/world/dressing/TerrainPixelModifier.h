#pragma once
// TerrainPixelModifier: how much of what only adorns the ground a tile gets, by the quality that the player has chosen.
// How far away it is drawn follows from the same choice, see PerformanceBootstrap.

#include "game/foundation/settings/SettingsSaveData.h"

namespace world {

class TerrainPixelModifier {
public:
    // The share of the grass that stays, 0..1.
    static float GetDetailDensity(foundation::QualityPreset preset) {
        return preset == foundation::QualityPreset::Low ? 0.3f : preset == foundation::QualityPreset::Mid ? 0.4f : 1.0f;
    }

    explicit TerrainPixelModifier(float density) : _density(density) {}
    // As the player wants it now.
    TerrainPixelModifier()
        : TerrainPixelModifier(GetDetailDensity(foundation::SettingsSaveData::Instance()->graphicsSaveData.Preset)) {}

    float GetDensity() const { return _density; }

    // Whether the next tuft stays. They are thinned evenly, so that nothing else of a tile changes with the quality.
    bool KeepsNext() {
        _due += _density;
        const bool keeps = _due >= 1.0f;
        _due -= keeps ? 1.0f : 0.0f;
        return keeps;
    }

private:
    const float _density;
    float _due = 0.0f;
};

} // namespace world
