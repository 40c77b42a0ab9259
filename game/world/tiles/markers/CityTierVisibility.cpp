#include "game/world/tiles/markers/CityTierVisibility.h"

#include "engine/scene/SceneObject.h"

#include <algorithm>

namespace world {

COMPONENT_CODE(CityTierVisibility)

bool CityTierVisibility::IsVisibleIn(TerrainType terrainType) const {
    return std::find(visibleIn.begin(), visibleIn.end(), terrainType) != visibleIn.end();
}

void CityTierVisibility::Apply(TerrainType terrainType) {
    const bool isVisible = IsVisibleIn(terrainType);
    if (GetObject().IsActiveSelf() != isVisible) {
        GetObject().SetActive(isVisible);
    }
}

} // namespace world
