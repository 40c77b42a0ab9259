#include "game/world/tiles/markers/TerrainGroundPresetContainer.h"

namespace world {

DATA_ASSET_CODE(GroundDetectionPreset)
COMPONENT_CODE(TerrainGroundPresetContainer)

std::vector<engine::GroundSurface> GroundDetectionPreset::GetSurfaces() const {
    std::vector<engine::GroundSurface> surfaces;
    for (const GroundKind& kind : kinds) {
        surfaces.push_back({foundation::MaskOf({kind.layer}), kind.grip, kind.drag, kind.roughness});
    }
    return surfaces;
}

} // namespace world
