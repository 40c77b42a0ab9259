#pragma once
// TerrainGroundPresetContainer: says how a tile's land holds and shakes whoever drives on it. Sits on the tile's root.

#include "engine/assets/DataAsset.h"
#include "engine/scene/Component.h"
#include "engine/vehicle/VehicleWheel.h"
#include "game/foundation/Layers.h"

#include <vector>

namespace world {

struct GroundKind {
    foundation::Layer layer = foundation::Layer::Terrain; // of what it is made of
    float grip = 1.0f;                                    // as in engine::GroundSurface
    float drag = 0.0f;
    float roughness = 0.0f;
    RECORD(GroundKind, layer, grip, drag, roughness)
};

class GroundDetectionPreset : public engine::DataAsset {
    DATA_ASSET(GroundDetectionPreset, DataAsset)

public:
    std::vector<GroundKind> kinds;
    FIELDS(kinds)

    std::vector<engine::GroundSurface> GetSurfaces() const;
};

class TerrainGroundPresetContainer : public engine::Component {
    COMPONENT(TerrainGroundPresetContainer, Component)

public:
    engine::Ref<GroundDetectionPreset> groundDetectionPreset;
    FIELDS(groundDetectionPreset)
};

} // namespace world
